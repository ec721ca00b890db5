/*
 * Opens sockets in gear or changes its options, with one window laid out anew for either mode.
 * Items come in through FindCell and Put; OnOK or OnCancel starts the effect, SendRequest writes
 * what the mode and the stone call for, and OnResult uses up what lay beside the gear. After a
 * stone of sub-kind 0, OnResult sets m_awaitsDecision: until the player keeps the new options or
 * takes them back, no item is let in, closing is refused and the two buttons change their meaning.
 * ShowItems ends that wait.
 */
#include "windows/crafting/UIItemUpgradeSocket.h"

#include "base/Changed.h"
#include "base/Clock.h"
#include "data/CommonMessages.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/CraftingCommands.h"
#include "ui/Attention.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/CommonTexts.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kMessageTakesNoSockets = 53010;
constexpr int32_t kMessageNoMoreChoices = 53101;
constexpr int32_t kMessageDecideFirst = 53102;
constexpr int32_t kMessageChooseOptions = 53105;

constexpr int32_t kTextKeep = 17;
constexpr int32_t kTextOpenSocket = 612;
constexpr int32_t kTextChangeOptions = 616;
constexpr int32_t kTextTool = 619;
constexpr int32_t kTextHint = 621;
constexpr int32_t kTextUnknownOption = 623;
constexpr int32_t kTextTakeBack = 1046;
constexpr std::array<int32_t, 3> kTextsOpenSocket{613, 614, 615};
constexpr std::array<int32_t, 3> kTextsChangeOptions{622, 617, 618};
constexpr std::array<int32_t, 3> kCaptionsChangeOptions{620, kTextTool, 1047};

constexpr Color kPlainColour = 0xFFEBECA8;
constexpr Color kChosenColour = 0xFFFF8000;
constexpr Color kDecisionColour = 0xFF0080FF;
constexpr Color kDecisionTextColour = 0xFFFFFF00;

// Indexed by cell. The first entry merely fills the gear's place, since gear is judged by
// IsBaseItem.
constexpr std::array<uint8_t, 4> kKindsForOptions{0, item_kind::kChangeOptions, item_kind::kOptionPowder,
                                                  item_kind::kKeepOptions};
// Stones of these sub-kinds let the player choose what stays. With sub-kind 0 the player decides afterwards.
constexpr CodeSet kChoosingStones{{1, 3}};
// This byte holds how many options the gear has; their ids follow from byte 16 on.
constexpr size_t kOptionCountByte = 15;
constexpr int kDiscountBonus = 2;

constexpr float kAnswerPatience = 5;

constexpr int kWorkFrames = 15;
constexpr int kWorkFrameOffset = 33;
constexpr int kSocketGap = 15;
constexpr int kOptionGap = 10;

bool IsGear(const ItemTableRow& row)
{
    using namespace item_slot;
    return kGear.Holds(row.equipPos) || kCostume.Holds(row.equipPos) || kCharms.Holds(row.equipPos);
}

bool IsBaseItem(const ItemTableRow& row)
{
    return IsGear(row) && row.socketRule > 0;
}
}  // namespace

CUIItemUpgradeSocket::CUIItemUpgradeSocket() : CraftingWnd(kCellCount) {}

bool CUIItemUpgradeSocket::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemUpgradeSocket");
    m_title = bind.Text("String_0");
    m_origin = bind.Control("area_oripos");
    m_frames = bind.Controls<kCellCount>("base_item_%d");
    m_descriptions = bind.Texts<kCellCount>("Text_%d");
    m_descriptions.back()->SetString(GetUIString(kTextHint));
    m_boxes = bind.Images<kOptionCount>("Image_Box_%d");
    m_backgrounds = bind.Images<2>("BackIcon_%d");
    m_optionTexts = bind.Texts<kOptionCount>("String_option_%d").On(UIMessage::TextLeftPress, [this](int i) {
        ToggleOption(i);
    });
    for (CJ8UIString* text : m_optionTexts)
        text->SetClickable(true);
    m_optionButtons = bind.Buttons<kOptionCount>("btn_option_%d").OnClick([this](int i) { ToggleOption(i); });
    m_ok = bind.Button("Button_OK");
    m_cancel = bind.Button("Button_Cancel");
    BindControls(bind, kTextChangeOptions);

    std::array<CJ8UIBase*, kCellCount> areas{};
    for (size_t i = 0; i < kCellCount; ++i)
    {
        // The frames use the same child names, so each is searched by itself. The gear's frame
        // gets no caption, hence m_captions[0] belongs to cell 1.
        const ChildBinder frame = bind.Within(*m_frames[i]);
        areas[i] = frame.Control("Area_Inven");
        if (i > 0)
            m_captions[i - 1] = frame.Text("Text");
    }
    BindAreas(areas);

    const auto work = bind.Within("base_effect").Images<kWorkFrames>("Img_Effect0_%d");
    m_workFrames.assign(work.begin(), work.end());
    AddEffectRow(0, 0.06f, work);
    for (size_t i = 0; i < kOptionCount; ++i)
    {
        // This fills in the first number and leaves the second for the frames: socket 0 gets the
        // pictures of Img_Effect2.
        const std::string row = ChildBinder::NumberedID("Img_Effect%d_%d", static_cast<int>(i) + 2);
        m_sockets[i] = bind.Images<kSocketFrames>(row);
        AddEffectRow(1, 0.08f, m_sockets[i]);
    }
    ShowMode();
    return true;
}

// ---- The two modes

void CUIItemUpgradeSocket::SetMode(int mode)
{
    // The new options stay, unless they are being taken back.
    m_awaitsDecision = m_awaitsDecision && IsBusy();
    // Being busy during a decision means that OnCancel has started to take the options back; that
    // work is left to run.
    if (!m_awaitsDecision)
        BreakOff();
    m_mode = static_cast<Mode>(mode);
    ShowMode();
}

void CUIItemUpgradeSocket::ShowMode()
{
    const bool opening = m_mode == Mode::OpenSocket;
    ArrangeLayout();
    m_title->SetString(GetUIString(opening ? kTextOpenSocket : kTextChangeOptions));
    for (size_t i = 0; i < kTextsOpenSocket.size(); ++i)
    {
        m_descriptions[i]->SetString(GetUIString(opening ? kTextsOpenSocket[i] : kTextsChangeOptions[i]));
        m_captions[i]->SetString(GetUIString(opening ? kTextTool : kCaptionsChangeOptions[i]));
    }
    for (CJ8UIImage* box : m_boxes)
        box->SetVisible(opening);
    m_backgrounds[0]->SetVisible(opening);
    m_backgrounds[1]->SetVisible(!opening);
    UpdateCostSoon();
}

void CUIItemUpgradeSocket::ArrangeLayout()
{
    const auto moveTo = [](CJ8UIBase& control, int x) { control.SetPos(x, control.GetPos().y); };
    const int left = m_origin->GetPos().x;
    for (CJ8UIImage* frame : m_workFrames)
        frame->SetPos(left - kWorkFrameOffset, m_workFrames[0]->GetPos().y);

    const bool opening = m_mode == Mode::OpenSocket;
    moveTo(*m_frames[0], left);
    // Every frame is placed by the right edge of the one before, so the order from left to right
    // matters. After a frame that ends at 140 the next begins at 155 when opening sockets and at
    // 150 otherwise. Opening needs just the gear and one tool, so the later frames are hidden.
    for (size_t i = 1; i < kCellCount; ++i)
    {
        moveTo(*m_frames[i], m_frames[i - 1]->GetRegion().right + (opening ? kSocketGap : kOptionGap));
        m_frames[i]->SetVisible(i == 1 || !opening);
    }
}

void CUIItemUpgradeSocket::SetVisible(bool visible)
{
    // Where no answer comes, the window can be closed again after a while.
    const bool willDecide = m_willAsk && GetElapsedTime() - m_askedAt < kAnswerPatience;
    // Closing is refused while a decision is open, and also while an answer that will ask for one
    // may still come. If that answer arrives after the window has closed, OnResult asks nothing.
    if (!visible && (m_awaitsDecision || willDecide))
    {
        // Where the player has been carried off, this comes in every frame.
        const bool wasReminded = std::exchange(m_isReminded, true);
        // The first refusal is always told. Later ones stay silent while OthersAct::Now() holds,
        // or the message would come again and again.
        if (!wasReminded || !OthersAct::Now())
            Refuse(kMessageDecideFirst);
        return;
    }
    if (visible && !IsVisible())
        g_Attention.Renew(*this, false, false);  // the last decision needs no time for reading any more
    CraftingWnd::SetVisible(visible);
    // The marks of chosen options are cleared on opening, but not during work, when SendRequest
    // may still have to read them.
    if (!visible || IsBusy())
        return;
    ResetOptions();
    UpdateButtons();
}

void CUIItemUpgradeSocket::Tick()
{
    // The buff that lowers the price can begin or end while the window is open, so the cost is
    // worked out again when its bonus changes.
    if (Changed(m_discountShown, g_pMyPlayer->GetBuffBonus(kDiscountBonus)))
        UpdateCostSoon();
    CraftingWnd::Tick();
}

void CUIItemUpgradeSocket::ForgetRequest()
{
    if (IsBusy() || !m_awaitsDecision)
        return CraftingWnd::ForgetRequest();
    // The player has left the smith behind without a word, so the new options stay.
    ShowItems();
    // This works only after ShowItems, which clears the two flags that make SetVisible refuse to
    // close.
    SetVisible(false);
}

// ---- What may lie where

bool CUIItemUpgradeSocket::IsFitting(const CUIItemIcon& icon, int cell) const
{
    return m_mode == Mode::OpenSocket ? KindOf(icon.GetItemKind()).Is(item_trait::kOpensSockets)
                                      : icon.GetItemKind() == kKindsForOptions[static_cast<size_t>(cell)];
}

int CUIItemUpgradeSocket::FindCell(const CUIItemIcon& icon, const CJ8UIBase* area)
{
    // The gear and its new options must stay as they are until the player has decided, so nothing
    // is let in.
    if (m_awaitsDecision)
        Refuse(kMessageDecideFirst);
    if (m_awaitsDecision || !RequireUnlocked(icon.item))
        return kKeepPicked;
    if (!icon.GetRow())
        return kNoCell;

    if (!area)
    {
        // Without an area, gear goes to the empty main cell, and anything else to the first empty
        // cell that fits its kind. When opening sockets, cell 1 is the only one beside the gear.
        if (!ItemIn(kMain) && IsBaseItem(*icon.GetRow()))
            return kMain;
        const int last = m_mode == Mode::OpenSocket ? 1 : kOptionStone;
        for (int cell = 1; cell <= last; ++cell)
            if (!ItemIn(cell) && IsFitting(icon, cell))
                return cell;
        return kNoCell;
    }

    const int cell = FindArea(area);
    // Gear that already lies there is not replaced by a drop.
    if (cell < 0 || (cell == kMain && ItemIn(kMain)))
        return kKeepPicked;
    if (cell == kMain ? IsBaseItem(*icon.GetRow()) : IsFitting(icon, cell))
        return cell;
    Refuse(cell == kMain ? kMessageTakesNoSockets : kMessageDoesNotGoThere);
    // Gear that takes no sockets stays picked up after the refusal; other things that do not fit
    // get kNoCell.
    return cell == kMain && IsGear(*icon.GetRow()) ? kKeepPicked : kNoCell;
}

bool CUIItemUpgradeSocket::Put(const CUIItemIcon& icon, int cell)
{
    if (!PutInCell(icon, cell))
        return false;
    if (cell == kMain && IsItemPicked())
        PlayOwnItemSound(icon.item.itemId);
    return true;
}

MouseResult CUIItemUpgradeSocket::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const CUIItemIcon* gear = Cell(kMain).Icon();
    // A right press on the gear is swallowed during a decision, because the request to take the
    // options back names the slot of the gear in this cell.
    if (m_awaitsDecision && (flags & mouse::kRightPress) && TakesMouse() && gear && gear->IsIn(point))
    {
        Refuse(kMessageDecideFirst);
        return kMouseTaken;
    }
    return CraftingWnd::MouseProc(flags, point, previous);
}

// ---- The options, and which of them are to stay

int CUIItemUpgradeSocket::CountOptions() const
{
    const ItemInstance* gear = ItemIn(kMain);
    // The count comes from the item's data and is cut to kOptionCount, as it decides how far the
    // texts and buttons are filled.
    return gear ? std::min<int>(gear->options[kOptionCountByte], kOptionCount) : 0;
}

int CUIItemUpgradeSocket::CountChoices() const
{
    const ItemTableRow* stone = RowIn(kOptionStone);
    // The stone's sub-kind is itself the number of options that may be chosen: 3 allows up to
    // three, 0 leaves nothing to choose beforehand.
    return ItemIn(kMain) && stone ? stone->subKind : 0;
}

void CUIItemUpgradeSocket::UpdateCost()
{
    // Without the gear there is nothing to decide, and the window could never be closed.
    if (m_awaitsDecision && !ItemIn(kMain))
        ShowItems();
    CraftingWnd::UpdateCost();
    const auto idIn = [this](int cell) { return ItemIn(cell) ? ItemIn(cell)->itemId : 0; };
    // A choice holds for one gear and one stone, so another item id in either cell clears it. A
    // change in the other cells leaves it alone.
    if (Changed(m_choiceFor, std::array{idIn(kMain), idIn(kOptionStone)}))
        ResetOptions();
    ShowSockets();
    ShowOptions();
}

void CUIItemUpgradeSocket::ShowSockets()
{
    for (size_t i = 0; i < kOptionCount; ++i)
        for (CJ8UIImage* frame : m_sockets[i])
            frame->SetVisible(m_mode == Mode::OpenSocket && static_cast<int>(i) >= CountOptions());
}

void CUIItemUpgradeSocket::ShowOptions()
{
    const int shown = m_mode == Mode::ChangeOptions ? CountOptions() : 0;
    for (int i = 0; i < static_cast<int>(kOptionCount); ++i)
    {
        const auto at = static_cast<size_t>(i);
        m_optionTexts[at]->SetVisible(i < shown);
        m_optionButtons[at]->SetVisible(i < shown && CountChoices() > 0);
        if (i >= shown)
            continue;
        // CountOptions gives 0 without gear, so there is an item whenever this line is reached.
        // The first option's id is in byte 16, and an id without a row gets a text of its own.
        const ItemTableRow* option = ItemTable::Find(ItemIn(kMain)->options[kOptionCountByte + 1 + at]);
        m_optionTexts[at]->SetString(option ? option->optionText : GetUIString(kTextUnknownOption));
    }
}

void CUIItemUpgradeSocket::ToggleOption(int option)
{
    const auto at = static_cast<size_t>(option);
    if (CountChoices() > 0 && !IsBusy())
    {
        // The limit holds only for adding. With a stone of sub-kind 1 and one option chosen, a
        // click on a second is refused, while a click on the chosen one sets it free.
        if (!m_chosen[at] && std::ranges::count(m_chosen, true) >= CountChoices())
            Refuse(kMessageNoMoreChoices);
        else
            m_chosen[at] = !m_chosen[at];
    }
    // This runs even when nothing has changed, so that the button's state agrees with m_chosen
    // after every click.
    ShowChoice(at);
}

void CUIItemUpgradeSocket::ShowChoice(size_t option)
{
    const Color colour = m_chosen[option] ? kChosenColour : kPlainColour;
    m_optionTexts[option]->SetColor(colour);
    m_optionButtons[option]->SetColor(colour);
    m_optionButtons[option]->SetState(m_chosen[option] ? UIState::Down : UIState::Normal);
}

void CUIItemUpgradeSocket::ResetOptions()
{
    m_chosen = {};
    for (size_t i = 0; i < kOptionCount; ++i)
        ShowChoice(i);
}

// ---- The work

int64_t CUIItemUpgradeSocket::GetCost() const
{
    const ItemTableRow* gear = RowIn(kMain);
    if (!gear)
        return 0;
    // A factor of 20 and a base value of 5000 cost 100000; a bonus of 0.25 makes that 75000. The
    // bonus counts only for changing options, and fractions are cut off.
    const int64_t cost = uint32_t{gear->costFactor} * gear->baseValue;
    const float discount = m_mode == Mode::ChangeOptions ? g_pMyPlayer->GetBuffBonus(kDiscountBonus) : 0;
    return discount > 0 ? static_cast<int64_t>((1.0 - discount) * static_cast<double>(cost)) : cost;
}

void CUIItemUpgradeSocket::OnOK()
{
    if (!ItemIn(kMain) || IsBusy())
        return;

    // This comes before the price, so keeping the new options costs nothing.
    if (m_awaitsDecision)
        ShowItems();  // the new options stay, which needs no request
    else if (GetCost() > g_pMyPlayer->m_llMoney)
        Refuse(kMessageServiceTooExpensive);
    else if (CountChoices() > 0 && std::ranges::count(m_chosen, true) == 0)
        Refuse(kMessageChooseOptions);
    else
        StartEffect(kCellCount, m_mode == Mode::OpenSocket ? 2 : 1);
}

void CUIItemUpgradeSocket::OnCancel()
{
    // During a decision this button takes the options back, by way of the effect and the first
    // branch of SendRequest. Otherwise it closes the window, which OnClose leaves undone while
    // work is going on.
    if (m_awaitsDecision && !IsBusy())
        StartEffect(kCellCount, 1);
    else
        OnClose();
}

void CUIItemUpgradeSocket::OnClose()
{
    if (!IsBusy())
        SetVisible(false);
}

void CUIItemUpgradeSocket::SendRequest()
{
    // Cleared for every request; only a change with a stone of sub-kind 0 sets it again below.
    m_willAsk = false;
    if (m_awaitsDecision)
    {
        Send(Request(Command::ItemCraft, ItemCraftSub::TakeOptionsBack).U16(SlotIn(kMain)));
        return;
    }
    if (m_mode == Mode::OpenSocket)
    {
        Send(Request(Command::ItemCraft, ItemCraftSub::OpenSocket).U16(SlotIn(kMain)).U16(SlotIn(1)));
        return;
    }

    ByteWriter request = Request(Command::ItemCraft, ItemCraftSub::ChangeOptions);
    for (int cell = kMain; cell <= kOptionStone; ++cell)
        request.U16(SlotIn(cell));
    const ItemTableRow* stone = RowIn(kOptionStone);
    // Only these stones add a byte for each option, 1 for those that are to stay. Other stones
    // send the slots alone.
    if (stone && kChoosingStones.Holds(stone->subKind))
        for (const bool chosen : m_chosen)
            request.U8(chosen);
    m_willAsk = stone && stone->subKind == 0;
    m_isReminded = false;
    // From here SetVisible measures how long it refuses to close while the answer is awaited.
    m_askedAt = GetElapsedTime();
    Send(request);
}

void CUIItemUpgradeSocket::OnResult()
{
    // The gear is left out, since a decision may still be needed about it.
    for (int cell = 1; cell <= kOptionStone; ++cell)
        Cell(cell).Consume();
    // A window that was closed all the same cannot ask any more.
    m_awaitsDecision = std::exchange(m_willAsk, false) && IsVisible();
    ResetOptions();
    EndWork();
    UpdateButtons();
    if (!m_awaitsDecision)
        return;
    g_Attention.Renew(*this);  // a click that was on its way decides nothing
    g_Attention.TakeCare(*this);
}

void CUIItemUpgradeSocket::ShowItems()
{
    // Nothing is sent here, so the new options stay. The flag has to fall before UpdateButtons,
    // which takes captions and colours from it.
    m_awaitsDecision = false;
    m_willAsk = false;
    ResetOptions();
    EndWork();
    UpdateButtons();
}

void CUIItemUpgradeSocket::UpdateButtons()
{
    const int32_t service = m_mode == Mode::OpenSocket ? kTextOpenSocket : kTextChangeOptions;
    // The same two buttons serve both purposes, so caption and colour must change together
    // whenever m_awaitsDecision does.
    m_ok->SetText(GetUIString(m_awaitsDecision ? kTextKeep : service));
    m_cancel->SetText(GetUIString(m_awaitsDecision ? kTextTakeBack : kTextCancel));
    for (CJ8UIButton* button : {m_ok, m_cancel})
    {
        button->SetColor(m_awaitsDecision ? kDecisionColour : kWhite);
        button->SetTextColor(m_awaitsDecision ? kDecisionTextColour : kWhite, CJ8UIButton::Look::Normal);
        button->SetState(UIState::Normal);
    }
}
