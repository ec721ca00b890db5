/*
 * Declares the list window that decides which kinds of items may become rags and keeps track of
 * its request.
 */
#pragma once

#include "ui/Pending.h"
#include "windows/crafting/ItemListWnd.h"

// Turns items into rags.
class CUIItemRags : public ItemListWnd
{
public:
    CUIItemRags();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;

    Pending request;

protected:
    bool MayList(uint8_t kind) const override;
    void OnOK() override;
};
