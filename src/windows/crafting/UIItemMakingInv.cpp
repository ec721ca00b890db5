/*
 * Looks up the melting row of the one item that is put in and has the server melt it. OnOK checks
 * the item and then starts the effect, at once or, for an item with options, after a question.
 * SendRequest names the item and the tool by their slots, and OnMeltingDone gives both back before
 * it shows what came out. While results are shown there is no cost and OnOK refuses.
 */
#include "windows/crafting/UIItemMakingInv.h"

#include "data/CommonMessages.h"
#include "data/TableMgr.h"
#include "net/PacketFields.h"
#include "net/commands/CraftingCommands.h"
#include "ui/Question.h"
#include "windows/items/OwnItems.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kMessageCannotBeMelted = 4201;
constexpr int32_t kMessageTooExpensive = 4205;
constexpr int32_t kMessagePutOneItemIn = 4207;
constexpr int32_t kMessageNeedsRoom = 4209;
constexpr int32_t kTextMelt = 242;
constexpr std::array<int32_t, 5> kTableTextsDescription{439, 440, 441, 431, 432};
constexpr int kFrameCount = 14;
constexpr int kHighRank = 30;

const ItemMeltingRow* FindMelting(const ItemInstance* item)
{
    return item ? g_pTableMgr->itemMeltings.Find(item->itemId) : nullptr;
}
}  // namespace

CUIItemMakingInv::CUIItemMakingInv() : TakeApartWnd(kMessagePutOneItemIn) {}

bool CUIItemMakingInv::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemMakingInv");
    BindParts<kFrameCount>(bind, kTextMelt);
    const auto descriptions = bind.Texts<kTableTextsDescription.size()>("Text_%d");
    for (size_t i = 0; i < descriptions.size(); ++i)
        descriptions[i]->SetString(GetTableString(kTableTextsDescription[i]));
    return true;
}

bool CUIItemMakingInv::IsFitting(const ItemTableRow& row) const
{
    constexpr int kOldGear = 255;
    using namespace item_slot;
    return kGear.Holds(row.equipPos) || kCharms.Holds(row.equipPos) || kJewels.Holds(row.equipPos) ||
           row.equipPos == kOldGear;
}

int64_t CUIItemMakingInv::GetCost() const
{
    // Without a melting row the cost is 0, so in OnOK such an item gets past the comparison with
    // the player's money and is refused as one that cannot be melted.
    const ItemMeltingRow* melting = HasResults() ? nullptr : FindMelting(ItemIn(kMain));
    return melting ? melting->cost : 0;
}

void CUIItemMakingInv::OnOK()
{
    if (!ItemIn(kMain) || IsBusy() || HasResults())
    {
        Refuse(kMessagePutOneItemIn);
        return;
    }

    const ItemMeltingRow* melting = FindMelting(ItemIn(kMain));
    if (GetCost() > g_pMyPlayer->m_llMoney)
        Refuse(kMessageTooExpensive);
    else if (!melting)
        Refuse(kMessageCannotBeMelted);
    else if (!HasRoomForResults())
        Refuse(kMessageNeedsRoom);
    else if (ItemIn(kMain)->options != ItemOptions{})
        AskAboutStones();
    else if (melting->classRule >= kHighRank && g_pMyPlayer->m_iJob < kHighRank)
        Refuse(kMessageRankTooLow);
    else
        StartEffect();
}

void CUIItemMakingInv::AskAboutStones()
{
    // The answer comes later, so the callback is tied to m_cells and looks at IsBusy again: work
    // that began while the question stood open must not be started twice.
    AskYesNo(*this, kMessageAskMeltStones, {}, IfStillThere(m_cells, [this] {
        if (!IsBusy())
            StartEffect();
    }));
}

void CUIItemMakingInv::SendRequest()
{
    Send(Request(Command::ItemCraft, ItemCraftSub::Melt).U16(SlotIn(kMain)).U16(SlotIn(kTool)));
}

void CUIItemMakingInv::OnMeltingDone(const Results& results)
{
    Cell(kMain).GiveBack();
    Cell(kTool).GiveBack();
    ShowResults(results);
    EndWork();
}
