#pragma once

#include "tests/support/TestWorld.h"
#include "ui/J8UIBase.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

#include <gtest/gtest.h>

// A world with items in the bag, which go into the windows of a workshop.
class WorkshopTest : public testing::Test
{
protected:
    static constexpr int kFirst = 11;  // the bag's first slot

    // Into the bag's slots from 11 on, which is 0B.
    void Have(const std::vector<ItemInstance>& items)
    {
        int slot = kFirst;
        for (ItemInstance item : items)
        {
            item.slot = static_cast<uint16_t>(slot++);
            g_pMyPlayer->UpdateInvenItem(item);
        }
        world.TakeRequests();
    }

    // As by a right press in the bag.
    static void Send(CUIItemWndBase& window, std::initializer_list<int> slots)
    {
        for (const int slot : slots)
            window.TakeItem(*OwnIconAt(slot));
    }

    static void DropOn(CUIItemWndBase& window, std::string_view area)
    {
        window.ReceiveMessage(window.GetChildByID(area), UIMessage::IconLeftPress);
    }

    static void Drop(CUIItemWndBase& window, int slot, std::string_view area)
    {
        g_pUIHandler->PickUpItem(OwnIconAt(slot));
        DropOn(window, area);
    }

    static void Press(CJ8UIBase& window, std::string_view button)
    {
        window.ReceiveMessage(window.GetChildByID(button), UIMessage::Click);
    }

    TestWorld world;
};
