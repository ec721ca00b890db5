/*
 * Takes stones out of gear for a price and with a tool. FindLastStones reads the gear's option
 * bytes, and from its answer come both the price and the permission. OnOK checks money, stones and
 * room in that order and starts the effect; SendRequest names the gear and the tool, and OnResult
 * uses up the tool and shows the stones.
 */
#include "windows/crafting/UIItemUpgradeInv.h"

#include "data/CommonMessages.h"
#include "data/TableMgr.h"
#include "net/PacketFields.h"
#include "net/commands/CraftingCommands.h"
#include "windows/items/OwnItems.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

#include <cmath>

namespace
{
constexpr int32_t kMessageNothingToTakeOut = 4302;
constexpr int32_t kMessageTakeStonesFirst = 4304;
constexpr int32_t kTextTakeStonesOut = 243;
constexpr int32_t kTableTextDescription = 428;
constexpr size_t kDescriptionCount = 5;
constexpr int kFrameCount = 15;

// The last stones of all and of the upgrades proper. Null without one.
struct LastStones
{
    const ItemTableRow* any = nullptr;
    const ItemTableRow* upgrade = nullptr;
};

// Empty as soon as one is unknown.
LastStones FindLastStones(const ItemInstance& item)
{
    LastStones last;
    // Later bytes overwrite earlier ones, so each pointer ends at the highest filled byte in its
    // range. With bytes 0, 1 and kUsualSocketCount filled, upgrade is the stone of byte 1 and any
    // is the one after the usual sockets.
    for (size_t i = 0; i < item.options.size(); ++i)
    {
        if (item.options[i] == 0)
            continue;
        last.any = ItemTable::Find(item.options[i]);
        if (!last.any)
            return {};
        if (i < kUsualSocketCount)
            last.upgrade = last.any;
    }
    return last;
}

bool CanBeTakenOut(const LastStones& stones)
{
    // The last upgrade stone alone decides; those before it are not asked.
    return stones.upgrade && stones.upgrade->subKind == item_sub_kind::kExtractable;
}
}  // namespace

CUIItemUpgradeInv::CUIItemUpgradeInv() : TakeApartWnd(kMessageTakeStonesFirst) {}

bool CUIItemUpgradeInv::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemUpgradeInv");
    BindParts<kFrameCount>(bind, kTextTakeStonesOut);
    const auto descriptions = bind.Texts<kDescriptionCount>("Text_%d");
    for (size_t i = 0; i < kDescriptionCount; ++i)
        descriptions[i]->SetString(GetTableString(kTableTextDescription + static_cast<int32_t>(i)));
    return true;
}

bool CUIItemUpgradeInv::IsFitting(const ItemTableRow& row) const
{
    return item_slot::kGear.Holds(row.equipPos) || item_slot::kCharms.Holds(row.equipPos);
}

int64_t CUIItemUpgradeInv::GetCost() const
{
    const ItemInstance* item = ItemIn(kMain);
    const LastStones stones = item && !HasResults() ? FindLastStones(*item) : LastStones{};
    if (!CanBeTakenOut(stones))
        return 0;
    // The price follows the last stone of all, which is set whenever an upgrade stone is. A base
    // value of 100 gives a worth of 1000, and with barterCount 50 the cost is 1000 * 50 / 100 =
    // 500.
    const auto worth = static_cast<float>(std::pow(static_cast<int32_t>(stones.any->baseValue), 1.5));
    return static_cast<int64_t>(worth) * RowIn(kMain)->barterCount / 100;
}

void CUIItemUpgradeInv::OnOK()
{
    if (!ItemIn(kMain) || IsBusy() || !CheckNoResults())
        return;

    // Where nothing can be taken out the cost is 0, so that case gets past the money and reaches
    // its own message.
    if (GetCost() > g_pMyPlayer->m_llMoney)
        Refuse(kMessageServiceTooExpensive);
    else if (!CanBeTakenOut(FindLastStones(*ItemIn(kMain))))
        Refuse(kMessageNothingToTakeOut);
    else if (!HasRoomForResults())
        Refuse(kMessageNeedsFreePlaces);
    else
        StartEffect();
}

void CUIItemUpgradeInv::SendRequest()
{
    Send(Request(Command::ItemCraft, ItemCraftSub::TakeStonesOut).U16(SlotIn(kMain)).U16(SlotIn(kTool)));
}

void CUIItemUpgradeInv::OnResult(const Results& stones)
{
    Cell(kTool).Consume();
    ShowResults(stones);
    EndWork();
}
