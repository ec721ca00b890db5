/*
 * Runs a window with two layouts: in one an item takes the look of another for a dye, in the other
 * an item gets its own look back. Open picks the layout, FindCell and Accepts decide which item
 * may go into which of the four places, and Tick keeps the preview or the cost up to date. Ask
 * leads through a question to SendRequest; while that request is out, the window neither opens
 * anew nor hides, and OnReply ends it. The result place has two uses: it holds the item to
 * restore, or shows the finished one.
 */
#include "windows/crafting/UIItemChangeDress.h"

#include "base/Changed.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/Placeholder.h"
#include "data/Texts.h"
#include "data/rows/ItemRows.h"
#include "net/PacketFields.h"
#include "net/commands/CraftingCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/Money.h"
#include "windows/shell/OpenWithBag.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextExplanation = 655;
constexpr int32_t kTextCost = 859;
constexpr int32_t kTextRestoreTitle = 923;

constexpr int32_t kTableTextTakeTitle = 3029;
constexpr int32_t kTableTextTakeLine = 10021;
constexpr int32_t kTableTextTakeSecondLine = 10022;
constexpr int32_t kTableTextLook = 10024;
constexpr int32_t kTableTextItem = 10025;
constexpr int32_t kTableTextDye = 10026;
constexpr int32_t kTableTextResult = 10027;
constexpr int32_t kTableTextRestoreLine = 10030;

constexpr int32_t kMessageLookFixed = 53036;
constexpr int32_t kMessageLookTaken = 53037;
constexpr int32_t kMessageLookIsBorrowed = 53048;
constexpr int32_t kMessageAskToTakeLook = 53050;
constexpr int32_t kMessageAskToRestoreLook = 53185;
constexpr int32_t kMessageHasOwnLook = 53186;
constexpr int32_t kMessageLookRestored = 53187;
constexpr int32_t kMessageNotRestored = 53188;

constexpr int64_t kRestoringCost = 5'000'000;

// The result lies above the first text, or below it.
constexpr int kResultAboveText = 96;
constexpr int kGap = 10;
constexpr int kSecondExplanationHeight = 112;
constexpr int kEdge = 15;

constexpr float kFlashLength = 0.7f;
constexpr float kFlashDelay = 0.1f;

bool HasLook(int equipPos)
{
    return (item_slot::kGear.Holds(equipPos) && !item_slot::kJewellery.Holds(equipPos)) ||
           item_slot::kPetEquipment.Holds(equipPos);
}

// The end keeps its height.
void Stretch(const std::array<CJ8UIBase*, 2>& parts, int bottom)
{
    // The end moves as a whole and the upper part is stretched to meet it. With an end from 200 to
    // 220 and a new bottom of 300, the end lies at 280 to 300 and the upper part reaches down to
    // 280. The top has to be shifted first, since the shift is taken from the old bottom.
    Rect end = parts[1]->GetRegion();
    end.top += bottom - end.bottom;
    end.bottom = bottom;
    parts[1]->SetRegion(end);
    Rect upper = parts[0]->GetRegion();
    upper.bottom = end.top;
    parts[0]->SetRegion(upper);
}

void Flash(CUIItemIcon* icon)
{
    if (icon)
        icon->delay.StartFlash(kFlashLength, kFlashDelay);
}
}  // namespace

CUIItemChangeDress::CUIItemChangeDress() : ItemPlacingWnd(kPlaceCount) {}

bool CUIItemChangeDress::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemChangeDress");
    m_itemPanel = bind.Control("base_itemRegister");
    m_resultPanel = bind.Control("base_result");
    const ChildBinder items = bind.Within(*m_itemPanel);
    items.Text("String_0").Caption(GetTableString(kTableTextItem));
    items.Text("String_1").Caption(GetTableString(kTableTextLook));
    items.Text("String_2").Caption(GetTableString(kTableTextDye));
    const ChildBinder result = bind.Within(*m_resultPanel);
    m_areas = {items.Control("Area_0"), items.Control("Area_1"), items.Control("Area_2"),
               result.Control("Area_0")};
    m_resultTitle = result.Text("String_0");

    m_texts = bind.Texts<6>("String_%d");
    for (size_t i = 0; i < 2; ++i)
        m_texts[3 + i]->SetString(fmt::format("{} {}.", GetUIString(kTextExplanation), i + 1));
    m_explanation = {bind.Image("Image_explan1_0"), bind.Image("Image_explan1_1")};
    m_secondExplanation = bind.Image("Image_explan2");
    m_background = {bind.Image("Image_bg_0"), bind.Image("Image_bg_1")};

    bind.Button("Button_0").OnClick([this] { SetVisible(false); });
    m_confirm = bind.Button("Button_1").Caption(GetUIString(kTextOk)).OnClick([this] { Ask(); });
    m_cancel =
        bind.Button("Button_2").Caption(GetUIString(kTextCancel)).OnClick([this] { SetVisible(false); });
    return true;
}

void CUIItemChangeDress::Open(Mode mode)
{
    // A switch now would change m_mode under the request, and OnReply shows a result only if its
    // mode is still the current one.
    if (m_request.IsOut())
        return;
    m_mode = mode;
    GiveAllBack();
    ApplyMode();
    OpenWithBag(*this);
}

void CUIItemChangeDress::SetVisible(bool visible)
{
    // The placed items have to stay while the request is out, because ShowResultIcon reads the
    // changed item's slot from them.
    if (!visible && m_request.IsOut())
        return;
    // The preview is kept apart from the cells, so it is given back on its own. Tick builds it
    // again if it is still wanted.
    m_preview.GiveBack();
    ItemPlacingWnd::SetVisible(visible);
}

// The player has left the tailor behind, but the request held the window open.
void CUIItemChangeDress::ForgetRequest()
{
    SetVisible(false);
}

// ---- The two layouts

void CUIItemChangeDress::ApplyMode()
{
    const bool takes = m_mode == Mode::TakeLook;
    const Rect line = m_texts[1]->GetRegion();
    m_itemPanel->SetVisible(takes);
    // With the first text at 200 to 220, the panel goes to 230 when a look is taken and to 104
    // when it is restored.
    m_resultPanel->SetPos(m_resultPanel->GetPos().x,
                          takes ? line.bottom + kGap : line.top - kResultAboveText);
    m_resultTitle->SetString(GetTableString(takes ? kTableTextResult : kTableTextItem));
    m_texts[0]->SetString(takes ? GetTableString(kTableTextTakeTitle) : GetUIString(kTextRestoreTitle));
    m_texts[1]->SetString(GetTableString(takes ? kTableTextTakeLine : kTableTextRestoreLine));
    m_texts[2]->SetString(GetTableString(kTableTextTakeSecondLine));
    for (CJ8UIBase* part : std::initializer_list<CJ8UIBase*>{m_texts[2], m_texts[4], m_secondExplanation})
        part->SetVisible(takes);

    // Both layouts are measured from the cost line, which is not moved here, so switching to and
    // fro does not add up. With the line at 300 to 320, taking a look ends the explanation at 300
    // and puts the buttons at 412; restoring gives 330 and 335.
    const Rect cost = m_texts[5]->GetRegion();
    m_texts[5]->SetVisible(!takes);
    SetCostText(0);
    if (takes)
        EndExplanationAt(cost.top, cost.top + kSecondExplanationHeight);
    else
        EndExplanationAt(cost.bottom + kGap, cost.bottom + kGap + kGap / 2);
}

void CUIItemChangeDress::EndExplanationAt(int bottom, int buttonTop)
{
    Stretch(m_explanation, bottom);
    for (CJ8UIBase* button : {m_confirm, m_cancel})
        button->SetPos(button->GetPos().x, buttonTop);
    // The buttons must have been moved by now: the bottom of the confirm button sets the end of
    // both the background and the window.
    const int end = m_confirm->GetRegion().bottom + kEdge;
    Stretch(m_background, end);
    Rect region = GetRegion();
    region.bottom = end;
    SetRegion(region);
}

void CUIItemChangeDress::SetCostText(int64_t money)
{
    m_texts[5]->SetString(fmt::format("{} : {}", GetUIString(kTextCost), FormatMoney(money)));
}

// ---- Putting in

int CUIItemChangeDress::PlaceOf(const CJ8UIBase* control) const
{
    // A place is named by its area or by the icon lying in it, and the preview's icon counts as
    // the result. The control must not be null, or it would match the first empty cell; FindCell
    // sees to that.
    for (size_t place = 0; place < kPlaceCount; ++place)
        if (control == m_areas[place] || control == m_cells[place].Icon())
            return static_cast<int>(place);
    return control == m_preview.Icon() ? kResult : kNoCell;
}

int CUIItemChangeDress::FindCell(const CUIItemIcon& icon, const CJ8UIBase* area)
{
    const int place = area ? PlaceOf(area) : kNoCell;
    // No place is chosen for the player: without an area, or with one that is no place, the item
    // stays picked. kNoCell is the answer when a place turns the icon down.
    if (place == kNoCell)
        return kKeepPicked;
    return IsOwnIcon(icon) && Accepts(icon, place) ? place : kNoCell;
}

bool CUIItemChangeDress::Accepts(const CUIItemIcon& icon, int place) const
{
    // The first test that fails decides which message the player sees, so the order of the tests
    // matters.
    const ItemTableRow* row = icon.GetRow();
    if (!RequireUnlocked(icon.item))
        return false;
    if (row && item_slot::kJewellery.Holds(row->equipPos))
        return Refuse(kMessageLookFixed);
    if (place == kDye)
    {
        if (row && row->kind != item_kind::kChangeMaterial)
            return Refuse(kMessageDoNotGoTogether);
        // A dye without a row or without a fitting equipPos is turned down here with no message.
        return row && HasLook(row->equipPos);
    }
    if (!row || !HasLook(row->equipPos))
        return Refuse(kMessageLookFixed);
    // An appearanceId of 0 means that the item wears its own look, so there is nothing to restore.
    if (m_mode == Mode::RestoreLook)
        return icon.item.appearanceId != 0 || Refuse(kMessageHasOwnLook);
    // Only the item that lends its look must wear its own. The one to be changed may have a
    // borrowed look already, which the new one replaces.
    if (place == kLook && icon.item.appearanceId != 0)
        return Refuse(kMessageLookIsBorrowed);
    // Nothing is put into the result by hand when a look is taken. Item and look are checked
    // against each other, whichever of them comes first.
    return place != kResult && MatchesOther(icon, m_cells[place == kItem ? kLook : kItem].Icon());
}

bool CUIItemChangeDress::MatchesOther(const CUIItemIcon& icon, const CUIItemIcon* other) const
{
    if (!other)
        return true;
    // The same slot means the same item, which cannot lend its look to itself.
    if (icon.item.slot == other->item.slot)
        return Refuse(item_message::kItemInUse);

    const ItemTableRow& row = *icon.GetRow();
    const ItemTableRow& otherRow = *other->GetRow();
    // Paired weapons must also agree in pairMatch, which is not looked at for other kinds.
    const bool matches = row.kind == otherRow.kind && row.classReq == otherRow.classReq &&
                         (row.kind != item_kind::kPairedWeapon || row.pairMatch == otherRow.pairMatch);
    return matches || Refuse(kMessageDoNotGoTogether);
}

bool CUIItemChangeDress::Put(const CUIItemIcon& icon, int cell)
{
    // A result that is still shown makes room for the next work.
    Cell(kResult).GiveBack();
    // An item that is already in the cell is given back first, so putting in another one exchanges
    // them.
    Cell(cell).GiveBack();
    return Cell(cell).Put(*m_areas[static_cast<size_t>(cell)], icon.item, PlacedItem::Hold::Whole);
}

void CUIItemChangeDress::Tick()
{
    ItemPlacingWnd::Tick();
    if (!IsVisible())
        return;
    if (m_mode == Mode::RestoreLook)
        SetCostText(ItemIn(kResult) ? kRestoringCost : 0);
    else
        ShowPreview();
}

// The item with the look that it is going to have.
void CUIItemChangeDress::ShowPreview()
{
    // Stays as constructed unless both places are filled; the test of itemId below then leaves the
    // preview empty.
    ItemInstance item;
    if (ItemIn(kItem) && ItemIn(kLook))
    {
        item = *ItemIn(kItem);
        item.appearanceId = ItemIn(kLook)->itemId;
    }
    // Without this the icon would be built anew and start to flash in every tick. Changed is asked
    // first, so the comparison is made even while there is no icon.
    if (!Changed(m_previewed, item) && m_preview.Icon())
        return;
    m_preview.GiveBack();
    if (item.itemId != 0 && m_preview.Put(*m_areas[kResult], item, PlacedItem::Hold::Nothing))
        Flash(m_preview.Icon());
}

// ---- The change

void CUIItemChangeDress::Ask()
{
    if (m_mode == Mode::TakeLook)
        AskToTakeLook();
    else
        AskToRestoreLook();
}

void CUIItemChangeDress::AskToTakeLook()
{
    const std::string& question = GetMessageText(kMessageAskToTakeLook);
    // The dye is not needed for the question. SendRequest looks for it and refuses if it is
    // missing.
    if (question.empty() || !ItemIn(kItem) || !ItemIn(kLook))
        return;
    AskYesNo(*this, FillAfterBrackets(question, {RowIn(kItem)->name, RowIn(kLook)->name}),
             IfStillThere(m_cells, [this] { SendRequest(); }));
}

void CUIItemChangeDress::AskToRestoreLook()
{
    const CUIItemIcon* icon = m_cells[kResult].Icon();
    if (!icon)
        return;
    // A restored item is put back into the result place wearing its own look, so a second press of
    // the button ends here.
    if (icon->item.appearanceId == 0)
        Refuse(kMessageHasOwnLook);
    else
        AskYesNo(*this, kMessageAskToRestoreLook, icon->GetRow()->name,
                 IfStillThere(m_cells, [this] { SendRequest(); }));
}

void CUIItemChangeDress::SendRequest()
{
    const bool takes = m_mode == Mode::TakeLook;
    const bool isReady = takes ? ItemIn(kItem) && ItemIn(kLook) && ItemIn(kDye) : ItemIn(kResult) != nullptr;
    if (!isReady)
    {
        Refuse(kMessageNoMaterials);
        return;
    }
    // Begun only after the test for materials: a request marked as out without being sent would
    // keep the window from closing.
    if (!m_request.Begin())
        return;
    if (takes)
        Send(Request(Command::ItemCraft, ItemCraftSub::TakeLook)
                 .U16(SlotIn(kItem))
                 .U16(SlotIn(kLook))
                 .U16(SlotIn(kDye)));
    else
        Send(Request(Command::ItemCraft, ItemCraftSub::RestoreLook).U16(SlotIn(kResult)));
}

void CUIItemChangeDress::OnReply(Mode mode, bool changed)
{
    // Ended first and whatever the answer is, so that the window can be used and closed again
    // after a failure too.
    m_request.End();
    // A reply for the other mode leaves the cells alone but still gets its message below.
    if (changed && mode == m_mode)
        ShowResultIcon();
    if (mode == Mode::TakeLook)
        g_pMsgMgr->ShowWarning(changed ? kMessageLookTaken : kMessageLookFixed);
    else
        g_pMsgMgr->ShowWarning(changed ? kMessageLookRestored : kMessageNotRestored);
}

// The item as the bag has it now.
void CUIItemChangeDress::ShowResultIcon()
{
    const ItemInstance* changed = ItemIn(m_mode == Mode::TakeLook ? kItem : kResult);
    // The slot has to be read before GiveAllBack empties the cells. The item is then fetched from
    // the bag by that slot, because the placed one still shows the state before the change.
    const int slot = changed ? changed->slot : item_slot::kNone;
    GiveAllBack();
    Flash(OwnIconAt(slot));
    const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot);
    // After a look was taken, an appearanceId of 0 means that the bag's item does not have it, and
    // nothing is put in. After a restoration 0 is to be expected, so it is not tested.
    if (item && (m_mode == Mode::RestoreLook || item->appearanceId != 0) && IsVisible() &&
        Cell(kResult).Put(*m_areas[kResult], *item, PlacedItem::Hold::Whole))
        Flash(Cell(kResult).Icon());
}
