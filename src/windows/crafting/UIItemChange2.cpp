/*
 * Lets a change item, known by its table row, decide which items may be placed in the window, and
 * sends the change. Open gives back what was placed, reads the sub-kind and the charm flag from
 * the row and shows the window; Judge then measures each offered item against those two. A charm
 * asks first and has a request of its own, while other change items go straight through
 * SendChange.
 */
#include "windows/crafting/UIItemChange2.h"

#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "data/rows/ItemRows.h"
#include "net/EntryWait.h"
#include "net/PacketFields.h"
#include "net/commands/CraftingCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"

namespace
{
constexpr int32_t kMessageAskCharm = 53217;
constexpr int32_t kMessageCharmUsed = 53218;

// The first of three lines each.
constexpr int32_t kTextExplanation = 494;
constexpr int32_t kTextHolidayExplanation = 956;
constexpr int32_t kTextCharmExplanation = 1098;
constexpr int32_t kTextCharm = 1097;

constexpr Color kTextColor = 0xFFECDAB2;
constexpr Color kCharmColor = 0xFF00FF00;

constexpr uint16_t kNoSlot = 0xFFFF;

// Sub-kinds of change items.
enum : uint8_t
{
    kForBoundItems = 0,
    kForAnything = 1,
    kForAnythingToo = 2,
    kForHolidayGear = 3,
    kForFirstJewel = 4,  // and the four after it: one for each sort of jewel
    kForLastJewel = 8,
};

// These are changed by a ticket of their own, and by nothing else.
constexpr SlotRange kHolidayItems[] = {{15'710'386, 15'710'401}, {17'700'358, 17'700'373}};

bool IsHolidayItem(int32_t itemId)
{
    return std::ranges::any_of(kHolidayItems, [=](const SlotRange& ids) { return ids.Holds(itemId); });
}
}  // namespace

bool CUIItemChange2::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;
    BindControls(ChildBinder(*this, "CUIItemChange2"), PlacedItem::Hold::Whole);
    return true;
}

void CUIItemChange2::SetVisible(bool visible)
{
    if (!visible)
    {
        // Reset and not set to 0, because 0 is a sub-kind of its own, kForBoundItems. Judge
        // refuses everything while there is none.
        m_subKind.reset();
        m_isCharm = false;
        for (CJ8UIString* text : m_texts)
            text->SetString("");
    }
    ItemChangeWnd::SetVisible(visible);
}

void CUIItemChange2::Open(const ItemTableRow& row)
{
    // It may be open with what only another change item takes.
    GiveAllBack();
    SetItem(row);
    g_pUIHandler->GetInventory()->Dock(*this);
    SetVisible(true);
}

void CUIItemChange2::SetItem(const ItemTableRow& row)
{
    m_subKind = row.subKind;
    m_isCharm = row.kind == item_kind::kChangeCharm;
    m_texts[0]->SetString(m_isCharm ? GetUIString(kTextCharm) : row.name);
    int32_t textId = m_isCharm                        ? kTextCharmExplanation
                     : row.subKind == kForHolidayGear ? kTextHolidayExplanation
                                                      : kTextExplanation;
    for (size_t line = 1; line < m_texts.size(); ++line)
        m_texts[line]->SetString(GetUIString(textId++));
    m_texts[2]->SetColor(m_isCharm ? kCharmColor : kTextColor);
}

// ---- What it takes

bool CUIItemChange2::CanAccept(const ItemInstance& item, const ItemTableRow& row)
{
    const Verdict verdict = Judge(item, row);
    m_namesTarget = verdict == Verdict::AcceptedByAppraisal;
    return verdict != Verdict::Refused;
}

CUIItemChange2::Verdict CUIItemChange2::Judge(const ItemInstance& item, const ItemTableRow& row) const
{
    // Holiday items and holiday change items go only with each other, so a mismatch either way is
    // refused: item 15710390 with sub-kind 1 compares true with false and is out. A charm skips
    // this test.
    if (!m_subKind || (!m_isCharm && IsHolidayItem(row.id) != (m_subKind == kForHolidayGear)))
        return Verdict::Refused;

    const bool isAppraised = GetItemJudgeState(item) == JudgeState::Appraised;
    const bool isChangeable = row.changeAllowed != 0;
    switch (*m_subKind)
    {
    case kForBoundItems:
        // Leaving the switch is not yet a refusal: an unlocked or rare item can still pass at the
        // end as appraised gear.
        if ((item.state != ItemState::Locked && !IsExempt(row)) || item.grade == item_grade::kRare)
            break;
        if (m_isCharm && isAppraised)
            return Verdict::AcceptedByAppraisal;
        if (!m_isCharm && isChangeable)
            return Verdict::Accepted;
        break;
    case kForAnything:
    case kForAnythingToo:
        if (isChangeable)
            return Verdict::Accepted;
        break;
    case kForHolidayGear:
        if (isChangeable &&
            IsOneOf(row.equipPos, item_slot::kHead, item_slot::kFace, item_slot::kClothes, item_slot::kBoots))
            return Verdict::Accepted;
        break;
    default: break;
    }

    // Sub-kinds 4 to 8 stand for jewel sub-kinds 1 to 5. A change item of sub-kind 6 takes jewels
    // of sub-kind 3, as 6 - 4 + 1 = 3.
    if (row.kind == item_kind::kJewel && *m_subKind >= kForFirstJewel && *m_subKind <= kForLastJewel &&
        row.subKind == *m_subKind - kForFirstJewel + 1)
        return Verdict::Accepted;
    const bool isGear = item_slot::kGear.Holds(row.equipPos) || item_slot::kCharms.Holds(row.equipPos);
    return isAppraised && isGear ? Verdict::AcceptedByAppraisal : Verdict::Refused;
}

// ---- The change

void CUIItemChange2::OnOK()
{
    if (m_isCharm)
        AskYesNo(*this, kMessageAskCharm, {}, IfStillThere(m_cells, [this] { UseCharm(); }));
    else
        SendChange(Command::ItemChange2);
}

void CUIItemChange2::UseCharm()
{
    // It may have left the bag since the player was asked.
    if (!m_isCharm || !m_charm.Item())
        return;
    // The target's slot goes first, or 0xFFFF if the target is not to be named, and the charm's
    // own slot second. If sending fails, the window stays open and no message is shown.
    if (!SendCommand(Request(Command::ItemCraft, ItemCraftSub::UseChangeCharm)
                         .U16(m_namesTarget ? Target()->slot : kNoSlot)
                         .U16(m_charm.Item()->slot)))
        return;
    g_pMsgMgr->ShowMessage(kMessageCharmUsed);
    SetVisible(false);
}
