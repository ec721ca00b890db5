/*
 * Reads or writes one letter, as m_mode says. Begin clears everything for a new mode, and hiding
 * the window returns it to None. What the player does is sent as a request, and the On... methods
 * take the answers, which may come after the window has moved on: m_waits holds back further steps
 * meanwhile, m_asked names the cell concerned, and m_written gives each beginning a number by
 * which sent letters are told apart. A letter closed while being written becomes a draft in
 * KeepDraft, and OpenWrite and AttachAgain bring it back, its items one answer at a time.
 */
#include "windows/community/UIPostSub.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/commands/MailCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "ui/SubWindow.h"
#include "windows/community/UIPost.h"
#include "windows/community/UIPostCheck.h"
#include "windows/items/OwnIcons.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/Money.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "world/AutoHunt.h"
#include "world/Mailbox.h"
#include "world/WordFilter.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextSystem = 26;
constexpr int32_t kTextMail = 93;
constexpr int32_t kTextDelete = 108;
constexpr int32_t kTextSend = 159;
constexpr int32_t kTextWrite = 492;
constexpr int32_t kTextLetters = 501;
constexpr int32_t kTextCaptionRead = 505;
constexpr int32_t kTextTitle = 506;
constexpr int32_t kTextText = 507;
constexpr int32_t kTextMoney = 508;
constexpr int32_t kTextName = 509;
constexpr int32_t kTextReply = 510;
constexpr int32_t kTextPostage = 511;
constexpr int32_t kTextRead = 512;
constexpr int32_t kTextCaptionWrite = 513;
constexpr int32_t kTextReturn = 515;
constexpr int32_t kTextReport = 739;
constexpr int32_t kTextTake = 1105;

constexpr int32_t kMessageNoRecipientOrTitle = 2134;
constexpr int32_t kMessageAskSending = 2136;
constexpr int32_t kMessageAskReturn = 2137;
constexpr int32_t kMessageNothingInIt = 9015;
constexpr int32_t kMessageBannedWord = 53215;
constexpr int32_t kMessageTakeByButton = 53232;

constexpr int64_t kPostagePerItem = 1000;
// One for each of the Edit_ controls, in the order of their numbers; Load walks both together.
constexpr int kFieldLengths[] = {20, 30, 200};

// Replaces character for character, so the length stays the same: it's becomes it"s.
std::string WithDoubleQuotes(std::string text)
{
    std::ranges::replace(text, '\'', '"');
    return text;
}

bool IsOver(const CJ8UIBase* control, Point point)
{
    return control->IsVisible() && control->IsIn(point);
}
}  // namespace

CUIPostSub::CUIPostSub() : ItemPlacingWnd(kCellCount) {}

CUIPostSub::~CUIPostSub() = default;

// ---- Loading

bool CUIPostSub::Load(LoadContext& file)
{
    if (!ItemPlacingWnd::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIPostSub");
    BindTexts(bind);
    m_areas = bind.Controls<kCellCount>("Area_%d");
    m_fields = bind.GetAll<CJ8UIEdit, kFieldCount>("Edit_%d").On(
        UIMessage::EditTab, [this](int field) { FocusNextField(field); });
    for (size_t i = 0; i < kFieldCount; ++i)
        m_fields[i]->SetMaxLength(kFieldLengths[i]);
    m_fields[kRecipient]->TakeName();

    m_replyButton = bind.Button("Btn_0").Caption(GetUIString(kTextReply)).OnClick([this] { Reply(); });
    m_returnButton = bind.Button("Btn_1").Caption(GetUIString(kTextReturn)).OnClick([this] { AskReturn(); });
    // One button for two tasks. The mode is looked up at the click, and Begin sets the matching
    // caption.
    m_mainButton = bind.Button("Btn_2").OnClick([this] { m_mode == Mode::Write ? RequestSend() : Delete(); });
    bind.Button("Btn_3").OnClick([this] { SetVisible(false); });
    m_recentButtons = bind.Buttons<kRecentCount>("Btn_%d", 4).OnClick([this](int index) {
        SetRecipient(m_recentButtons[static_cast<size_t>(index)]->GetText());
        ShowRecent(false);
    });
    m_takeButton =
        bind.Button("Btn_9").Caption(GetUIString(kTextTake)).OnClick([this] { TakeAttachments(); });
    bind.Button("Btn_Bug").Caption(GetUIString(kTextReport)).Hide();
    bind.Image("icon_0").Hide();

    // Sending takes two agreements: the button of this window only asks a question, and the yes to
    // that calls Send.
    m_check = OpenSubWindow<CUIPostCheck>("ui\\ui_postcheck.uif", UIAnchor::Centre, [this] {
        AskYesNo(*this, kMessageAskSending, {}, [this] { Send(); });
    });
    // Has to stay behind the bindings, since it sets the texts and visibility of nearly everything
    // bound above.
    Begin(Mode::None);
    return true;
}

void CUIPostSub::BindTexts(const ChildBinder& bind)
{
    m_caption = bind.Text("String_0");
    bind.Text("String_1").Caption(GetUIString(kTextTitle));
    bind.Text("String_2").Caption(GetUIString(kTextText));
    bind.Text("String_3").Caption(GetUIString(kTextName));
    bind.Text("String_4").Caption(GetUIString(kTextMoney));
    bind.Text("String_6").Caption(GetUIString(kTextMail));
    m_texts = bind.Texts<3>("String_%d", 9);
    m_money = bind.Text("String_12");
    m_postage = bind.Text("String_13");
    m_toLetters = bind.Text("String_14").Caption(GetUIString(kTextLetters));
    m_toEvents = bind.Text("String_15").Caption(GetUIString(kTextSystem));
    m_openRecent = bind.Image("Image_0");
    m_closeRecent = bind.Image("Image_1");
    m_eventsFrame = bind.Image("Image_6");

    // Begin shows and hides each of these groups as a whole. The event tab and its frame are in
    // neither, because they also depend on there being events.
    m_readParts = {bind.Image("Image_2"), bind.Text("String_7").Caption(GetUIString(kTextRead))};
    m_writeParts = {bind.Text("String_5").Caption(GetUIString(kTextPostage)),
                    bind.Text("String_8").Caption(GetUIString(kTextWrite)),
                    bind.Image("Image_3"),
                    bind.Image("Image_4"),
                    bind.Image("Image_5"),
                    m_postage,
                    m_toLetters};
}

// ---- Opening and closing

void CUIPostSub::OpenRead(int32_t letterId, bool isFromEvent)
{
    // Begin empties the fields. Closing first lets KeepDraft save them and tells the server that
    // writing has stopped.
    if (m_mode == Mode::Write)
        SetVisible(false);
    m_letterId = letterId;
    m_isFromEvent = isFromEvent;
    Begin(Mode::Read);
    SetVisible(true);
}

// Sends whatever id OpenRead stored last. An answer is expected only if the request went out, as
// OnLetter would otherwise count one that cannot come.
void CUIPostSub::RequestLetter()
{
    if (SendMail(Request(Command::Mail, MailSub::Read).I32(m_letterId)))
        m_awaited.OnAsked();
}

// Starts a letter, from the draft if that fits. With a draft to abc, an empty recipient or abc
// brings it back, while xyz starts an empty letter and leaves the draft alone. A draft whose
// sending has not been answered is not offered, or the same letter could go out twice.
void CUIPostSub::OpenWrite(const std::string& recipient)
{
    if (g_AutoHunt.running)
        return void(Refuse(kMessageNotWhileAutoHunting));
    if (m_mode == Mode::Write)
        SetVisible(false);
    Begin(Mode::Write);
    SetVisible(true);
    // SetVisible can refuse. Leaving here keeps the draft whole, as the loop below would empty it.
    if (!IsVisible())
        return;
    const bool isForDraft = !m_draftSent && (recipient.empty() || recipient == m_draft[kRecipient]);
    if (isForDraft && !m_draft[kText].empty())
    {
        // Takes each text out of the draft while filling the field. AttachAgain depends on this:
        // it does nothing while m_draft still has a text.
        for (size_t i = 0; i < kFieldCount; ++i)
            m_fields[i]->SetString(std::exchange(m_draft[i], {}));
        // The player may have spent some since: a draft with 5000 and a purse of 3000 gives 3000.
        SetMoney(std::min(m_draftMoney, g_pMyPlayer->m_llMoney));
        AttachAgain();
    }
    else
        SetRecipient(recipient.empty() && !m_recent.empty() ? m_recent.back() : recipient);
}

// Resets the window without showing or hiding it. The letter and the cells are emptied before
// UpdateTexts and UpdateFee, which read them. Callers that leave a letter in progress have to hide
// the window first, because the fields are cleared here without being saved.
void CUIPostSub::Begin(Mode mode)
{
    EndQuestions();
    m_mode = mode;
    // A new number, so that an answer to an earlier letter is not taken for one to this.
    ++m_written;
    m_letter = {};
    m_waits.End();
    GiveAllBack();
    UpdateTexts();
    UpdateFee();

    const bool writes = mode == Mode::Write;
    const bool reads = mode == Mode::Read;
    for (CJ8UIEdit* field : m_fields)
    {
        field->SetString("");
        field->SetVisible(writes);
    }
    for (CJ8UIString* text : m_texts)
        text->SetVisible(reads);
    for (CJ8UIBase* part : m_readParts)
        part->SetVisible(reads);
    for (CJ8UIBase* part : m_writeParts)
        part->SetVisible(writes);
    for (CJ8UIBase* part : {m_toEvents, m_eventsFrame})
        part->SetVisible(writes && !g_Mailbox.events.empty());

    m_caption->SetString(GetUIString(writes ? kTextCaptionWrite : kTextCaptionRead));
    m_mainButton->SetText(GetUIString(writes ? kTextSend : kTextDelete));
    // For a letter being read, the button stays hidden until ShowLetter knows that it may be
    // deleted.
    m_mainButton->SetVisible(writes);
    for (CJ8UIBase* button : {m_replyButton, m_returnButton, m_takeButton})
        button->SetVisible(false);  // until the letter has come
    ShowRecent(false);
}

// Closing saves the draft, and showing chooses the place. The mode must be set before showing,
// since it decides between taking over the box's place and standing next to it.
void CUIPostSub::SetVisible(bool visible)
{
    CUIHandler& ui = *g_pUIHandler;
    if (visible && !RequireFreeRightPress(this))
    {
        // Begin has already set a mode; without this, a window that never appeared would pass for
        // one in use.
        m_mode = Mode::None;
        return;
    }

    if (!visible)
    {
        m_waits.End();
        // An answer about an item that comes after this finds no cell and changes nothing.
        m_asked.reset();
        m_check->SetVisible(false);
        ShowRecent(false);
        for (CJ8UIEdit* field : m_fields)
            field->KillFocus();
        // The mode is cleared in the same step, so hiding a second time neither saves a draft nor
        // tells the server again.
        if (std::exchange(m_mode, Mode::None) == Mode::Write)
        {
            KeepDraft();
            SendMail(Request(Command::Mail, MailSub::StopWriting));
        }
    }
    else if (CUIPost* box = ui.IfVisible<CUIPost>(); box && m_mode == Mode::Write)
    {
        // While writing, the letter replaces the box and does not stand beside it.
        SetPos(box->GetPos());
        box->SetVisible(false);
    }
    else
        UpdatePos();
    ItemPlacingWnd::SetVisible(visible);
}

void CUIPostSub::KeepDraft()
{
    // While no draft is kept, m_draftItems are what the open letter was still to get.
    const bool isKept = !m_draft[kText].empty();
    const bool isWorthKeeping = !m_fields[kText]->GetString().empty();
    // Four cases. Both texts exist: the new letter replaces the old draft. Neither does: the items
    // still to be attached are dropped. Only the old one exists: it stays untouched, as the method
    // returns below. Only the new one exists: the items that were still to be attached stay and
    // become part of its draft.
    if (isKept == isWorthKeeping)
        ForgetDraft();
    if (!isWorthKeeping)
        return;
    for (size_t i = 0; i < kFieldCount; ++i)
        m_draft[i] = m_fields[i]->GetString();
    m_draftMoney = m_letter.money;
    for (size_t i = 0; i < kCellCount; ++i)
        if (const ItemInstance* item = m_cells[i].Item())
            m_draftItems[i].Follow(*this, *item);
    // Ties the draft to the sent letter, if it was sent. OnSent then forgets it when the letter
    // was accepted or frees it for OpenWrite when refused.
    m_draftOf = m_written;
    m_draftSent = IsOnItsWay(m_written);
}

// m_draftMoney may keep its old value: OpenWrite reads it only beside a draft text, and KeepDraft
// sets the two together.
void CUIPostSub::ForgetDraft()
{
    m_draft = {};
    for (PlacedItem& item : m_draftItems)
        item.GiveBack();
}

// What is still in the bag, one by one: each has to be accepted.
void CUIPostSub::AttachAgain()
{
    if (!m_draft[kText].empty())
        return;  // they belong to another letter
    for (PlacedItem& item : m_draftItems)
    {
        // TakeItem ends in a request that sets m_waits, so the rest of the loop passes over the
        // remaining items. OnAttached calls this method again, and three items thus take three
        // answers.
        if (!item.Icon() || m_waits)
            continue;
        // Read before GiveBack, after which the item is no longer there to ask.
        const int slot = item.Item()->slot;
        const CUIItemIcon* own = item_slot::IsInBag(slot) ? OwnIconAt(slot) : nullptr;
        item.GiveBack();
        // An item that has left the bag, or that the player is just holding, is dropped from the
        // letter without a message.
        if (own && own != s_pPickSource)
            TakeItem(*own);
    }
}

// When reading, the box stays in place, the letter goes to its left and the bag docks to the box.
// In the other cases the letter takes the box's part: the bag docks to it, or it moves to the
// right edge of the screen.
void CUIPostSub::UpdatePos()
{
    constexpr uint32_t kOnItsLeft = ui_side::kLeft | ui_side::kCentreY;
    CUIChrInventory_New& bag = *g_pUIHandler->GetInventory();
    CUIPost* box = g_pUIHandler->IfVisible<CUIPost>();
    if (box && m_mode == Mode::Read)
    {
        if (bag.IsVisible())
            bag.Dock(*box);
        PlaceNextTo(*box, kOnItsLeft);
    }
    else if (bag.IsVisible())
        bag.Dock(*this);
    else
        SetPos(g_UIScreen.size.width - GetWidth(), GetPos().y);
}

// ---- What it shows

void CUIPostSub::ShowLetter(Letter letter)
{
    // The window may have been closed or turned to writing since the letter was asked for.
    if (m_mode != Mode::Read)
        return;
    m_letter = std::move(letter);
    // Items and cells share an index in the loop below, so there must not be more items than
    // cells.
    if (m_letter.items.size() > kCellCount)
        m_letter.items.resize(kCellCount);
    GiveAllBack();
    // Holds nothing, unlike Put: these items come with the letter and not out of the player's bag.
    for (size_t i = 0; i < m_letter.items.size(); ++i)
        if (m_cells[i].Put(*m_areas[i], m_letter.items[i].item, PlacedItem::Hold::Nothing))
            UpdateAppraisalMark(*m_cells[i].Icon());
    UpdateTexts();

    // Mail from an event can only be emptied, not deleted or answered here. A letter that has come
    // back once cannot be returned again.
    m_mainButton->SetVisible(!m_isFromEvent);
    m_replyButton->SetVisible(!m_isFromEvent);
    m_returnButton->SetVisible(!m_isFromEvent && !m_letter.returned);
    m_takeButton->SetVisible(true);
}

// It may come when the player has already gone on to another, or to what an event has sent.
void CUIPostSub::OnLetter(std::optional<Letter> letter)
{
    // Arrives stands first so that the answer is counted even when it brings no letter or is not
    // shown.
    if (m_awaited.Arrives() && letter && !m_isFromEvent)
        ShowLetter(std::move(*letter));
}

// For event mail m_letterId holds an event's number, which must not be compared with that of a
// letter.
void CUIPostSub::OnRemoved(int32_t letterId)
{
    if (m_mode == Mode::Read && !m_isFromEvent && m_letterId == letterId)
        SetVisible(false);
}

void CUIPostSub::UpdateTexts()
{
    m_texts[kRecipient]->SetString(m_letter.sender);
    m_texts[kTitle]->SetString(m_letter.returned ? MarkReturned(m_letter.title) : m_letter.title);
    m_texts[kText]->SetString(m_letter.text);
    m_money->SetString(FormatMoney(m_letter.money));
}

// Counts only visible icons, which are those the server has accepted. The least is one item's
// postage: none or one cost 1000, three cost 3000.
void CUIPostSub::UpdateFee()
{
    const int64_t items = std::ranges::count_if(
        m_cells, [](const PlacedItem& cell) { return cell.Icon() && cell.Icon()->IsVisible(); });
    m_postage->SetString(FormatMoney(kPostagePerItem * std::max<int64_t>(items, 1)));
}

void CUIPostSub::SetRecipient(const std::string& name)
{
    m_fields[kRecipient]->SetString(name);
}

// An amount that arrives after writing has ended is ignored, so it cannot change the sum shown for
// a letter being read.
void CUIPostSub::SetMoney(int64_t amount)
{
    if (m_mode != Mode::Write)
        return;
    m_letter.money = amount;
    UpdateTexts();
}

// Exactly one of the two arrows is visible while writing, and ReleaseAt reads from it whether the
// list is open. In other modes the arrows and names are all hidden.
void CUIPostSub::ShowRecent(bool show)
{
    const bool writes = m_mode == Mode::Write;
    m_openRecent->SetVisible(writes && !show);
    m_closeRecent->SetVisible(writes && show);
    for (size_t i = 0; i < kRecentCount; ++i)
    {
        m_recentButtons[i]->SetText(i < m_recent.size() ? m_recent[i] : "");
        m_recentButtons[i]->SetVisible(writes && show);
    }
}

// ---- The mouse

MouseResult CUIPostSub::MouseProc(MouseFlags flags, Point point, Point previous)
{
    constexpr MouseFlags kAnyRight = mouse::kRightPress | mouse::kRightRelease;
    // The right button is taken on press as well, though only its release removes an item;
    // otherwise the press would reach the base class.
    if (TakesMouse() && (flags & kAnyRight) && IsIn(point))
    {
        if (flags & mouse::kRightRelease)
            Detach(point);
        return kMouseTaken;
    }
    const bool isClick = (flags & mouse::kLeftRelease) && GetState() != UIState::Dragged;
    // While an answer is due, the controls handled in ReleaseAt do not react, and the click goes
    // on to the base class.
    if (TakesMouse() && !m_waits && isClick && ReleaseAt(point))
        return kMouseTaken;
    return ItemPlacingWnd::MouseProc(flags, point, previous);
}

bool CUIPostSub::ReleaseAt(Point point)
{
    if (IsOver(m_openRecent, point) || IsOver(m_closeRecent, point))
        ShowRecent(IsOver(m_openRecent, point));
    else if (IsOver(m_toLetters, point) || IsOver(m_toEvents, point))
        g_pUIHandler->GetUIPost()->ShowTab(IsOver(m_toLetters, point) ? CUIPost::Tab::Letters
                                                                      : CUIPost::Tab::Events);
    else if (m_money->IsIn(point) && m_mode == Mode::Write)
        OpenMoneyKeypad();
    else if (m_mode == Mode::Read && HasSmallCellAt(point))
        Refuse(kMessageTakeByButton);
    else
        return false;
    return true;
}

void CUIPostSub::OpenMoneyKeypad()
{
    CJ8UIEdit::ReleaseAllFocus();
    g_pUIHandler->GetUICalculation()->Ask(*this, KeypadMode::MailMoney);
}

// Wraps around: with three fields, 2 is followed by 3 % 3 = 0.
void CUIPostSub::FocusNextField(int field)
{
    m_fields[static_cast<size_t>(field)]->KillFocus();
    m_fields[static_cast<size_t>(field + 1) % m_fields.size()]->SetFocus();
}

// ---- Items that go with it

int CUIPostSub::FindCell(const CUIItemIcon& icon, const CJ8UIBase* area)
{
    // Returns a cell's index, kNoCell after a refusal, or kKeepPicked when the item stays where
    // the player has it.
    if (m_mode != Mode::Write)
    {
        if (!area)
            Refuse(item_message::kCloseItemWindows);
        return kKeepPicked;
    }
    if (IsOnClosedTab(icon.item.slot))
    {
        Refuse(kMessageSecondTabClosed);
        return kNoCell;
    }
    if (!RequireUnlocked(icon.item))
        return kNoCell;
    // Without an area the first free cell is taken; with one, only that cell and only if it is
    // empty.
    for (size_t i = 0; i < kCellCount; ++i)
        if (!m_cells[i].Icon() && (!area || area == m_areas[i]))
            return static_cast<int>(i);
    if (!area)
        Refuse(item_message::kCloseItemWindows);
    return kKeepPicked;
}

// It is not seen here before the server has accepted it.
bool CUIPostSub::Put(const CUIItemIcon& icon, int cell)
{
    const auto index = static_cast<size_t>(cell);
    const ItemInstance item = icon.item;
    PlacedItem& place = m_cells[index];
    if (!place.Put(*m_areas[index], item, PlacedItem::Hold::Whole))
        return false;
    // Hidden means not yet accepted: UpdateFee does not count such an icon and Detach passes over
    // it.
    place.Icon()->SetVisible(false);
    if (!SendMail(Request(Command::Mail, MailSub::Attach).U16(item.slot).I32(item.itemId)))
    {
        // No answer will come for a request that was not sent, so the cell has to be freed at
        // once.
        place.GiveBack();
        return false;
    }
    m_waits = true;
    // The answer says only yes or no, and this tells OnAttached which cell it is about.
    m_asked = index;
    return true;
}

// Only asks. The item stays in its cell until OnDetached hears that the server agrees, and nothing
// can be removed while another answer is due.
void CUIPostSub::Detach(Point point)
{
    if (m_mode != Mode::Write || m_waits)
        return;
    for (size_t i = 0; i < kCellCount; ++i)
    {
        const CUIItemIcon* icon = m_cells[i].Icon();
        if (!icon || !icon->IsVisible() || !m_areas[i]->IsIn(point))
            continue;
        m_waits =
            SendMail(Request(Command::Mail, MailSub::Detach).U16(icon->item.slot).I32(icon->item.itemId));
        m_asked = i;
        return;
    }
}

// Shows the item or frees its cell, then goes on with the next one of a draft. It goes on after a
// refusal too, so one refused item does not hold up the others.
void CUIPostSub::OnAttached(bool accepted)
{
    m_waits.End();
    const std::optional<size_t> cell = std::exchange(m_asked, std::nullopt);
    CUIItemIcon* icon = cell ? m_cells[*cell].Icon() : nullptr;
    if (!icon)
        return;
    if (accepted)
    {
        icon->SetVisible(true);
        UpdateAppraisalMark(*icon);
        // The first accepted item lends its name to a letter without a title; a title that the
        // player has typed stays.
        if (m_fields[kTitle]->GetString().empty())
            m_fields[kTitle]->SetString(icon->GetRow()->name);
        UpdateFee();
    }
    else
        m_cells[*cell].GiveBack();
    AttachAgain();
}

// After a refusal the item keeps its cell and still counts for the postage.
void CUIPostSub::OnDetached(bool accepted)
{
    m_waits = false;
    const std::optional<size_t> cell = std::exchange(m_asked, std::nullopt);
    if (!cell || !accepted)
        return;
    m_cells[*cell].GiveBack();
    UpdateFee();
}

// ---- What can be done with a letter

void CUIPostSub::Reply()
{
    // A copy is needed: OpenWrite takes a reference, and the Begin it calls empties m_letter
    // before the name is used.
    OpenWrite(std::string(m_letter.sender));
}

void CUIPostSub::AskReturn()
{
    // The id is captured by value, so a yes concerns the letter that was asked about.
    AskYesNo(*this, kMessageAskReturn, {}, [this, letterId = m_letterId] {
        m_waits = SendMail(Request(Command::Mail, MailSub::Return).I32(letterId));
    });
}

void CUIPostSub::Delete() const
{
    if (m_letter.IsEmpty())
        AskDeletion(*this, {m_letterId});
    else
        Refuse(kMessageTakeOutFirst);
}

void CUIPostSub::TakeAttachments()
{
    if (m_letter.IsEmpty())
    {
        Refuse(kMessageNothingInIt);
        return;
    }

    if (m_isFromEvent)
        SendMail(Request(Command::MailNotice, EventMailSub::Take).I32(m_letterId));
    else
    {
        // The letter's id, a byte with the number of items, then key and itemId for each of them.
        ByteWriter request = Request(Command::Mail, MailSub::TakeAttachments).I32(m_letterId);
        request.U8(static_cast<uint8_t>(m_letter.items.size()));
        for (const Letter::Item& attached : m_letter.items)
            request.I32(attached.key).I32(attached.item.itemId);
        // Notes which answers to expect. Two items without money wait for the one about items
        // only.
        if (SendMail(request))
            Await({m_letterId, !m_letter.items.empty(), m_letter.money != 0});
    }
    // Closes without waiting for the answers; OnTaken passes the outcome on to the box.
    SetVisible(false);
}

void CUIPostSub::Await(const Taken& taken)
{
    // What has not been answered until now never will be.
    if (!m_taking)
        m_taken.clear();
    m_taken.push_back(taken);
    m_taking.Restart();
}

// An answer names no letter, only whether it is about items or money, so it goes to the earliest
// one still waiting for that part. A letter is settled when neither part is open. If the items
// were taken but the money was refused, emptied is false, and the letter is neither shown as empty
// nor offered for deletion.
void CUIPostSub::OnTaken(bool Taken::*part, bool accepted)
{
    const auto taken = std::ranges::find(m_taken, true, part);
    if (taken == m_taken.end())
        return;
    (*taken).*part = false;
    taken->emptied &= accepted;
    if (taken->items || taken->money)
        return;
    // Copied, because erase ends the life of the entry that is used below.
    const Taken done = *taken;
    m_taken.erase(taken);
    if (!done.emptied)
        return;
    g_pUIHandler->GetUIPost()->MarkEmptied(done.letterId);
    // The question belongs to the box, as this window was hidden when the request went out.
    AskDeletion(*g_pUIHandler->GetUIPost(), {done.letterId});
}

// ---- Sending

void CUIPostSub::RequestSend()
{
    // Title and recipient are required, while the text may be empty.
    const std::string& title = m_fields[kTitle]->GetString();
    if (title.empty() || m_fields[kRecipient]->GetString().empty())
        Refuse(kMessageNoRecipientOrTitle);
    else if (g_pWordFilter->Check(title) || g_pWordFilter->Check(m_fields[kText]->GetString()))
        g_pMsgMgr->ShowString(DisplayKind::Box, GetMessageText(kMessageBannedWord));
    else
    {
        CJ8UIEdit::ReleaseAllFocus();
        CentreOnScreen(*m_check);
        m_check->SetVisible(true);
        g_pJ8UIManager->Raise(*m_check);  // the press may have put the letter in front of it
    }
}

void CUIPostSub::Send()
{
    // It may have been given up while the question was on the screen.
    if (m_mode != Mode::Write || m_waits)
        return;
    const std::string recipient = m_fields[kRecipient]->GetString();
    m_waits = SendMail(Request(Command::Mail, MailSub::Send)
                           .Text16(WithDoubleQuotes(m_fields[kTitle]->GetString()))
                           .Text16(WithDoubleQuotes(m_fields[kText]->GetString()))
                           .I64(m_letter.money)
                           .Text16(WithDoubleQuotes(recipient)));
    // Only letters that went out are queued. OnSent takes them from the front, so the order must
    // be that of sending.
    if (m_waits)
        m_onTheirWay.push_back(m_written);
    RememberRecipient(recipient);
}

// Settles the oldest letter on its way, which need not be the open one: that may have been closed,
// kept as a draft and followed by another. The draft is dealt with first, then the window.
void CUIPostSub::OnSent(bool accepted)
{
    if (m_onTheirWay.empty())
        return;
    const int letter = m_onTheirWay.front();
    m_onTheirWay.pop_front();
    if (letter == m_draftOf)
    {
        if (accepted)
            ForgetDraft();
        m_draftSent.End();
    }
    // Asked after the answered letter has left the queue, so it tells whether the open one is
    // itself still waiting.
    const bool isAwaited = IsOnItsWay(m_written);  // what becomes of the open one
    if (m_mode != Mode::Write || (letter != m_written && !isAwaited))
        return;
    // After a refusal of the open letter the player may change it and send again. If the refusal
    // was for an earlier one, the open letter goes on waiting for its own answer.
    if (!accepted)
        return isAwaited ? void() : m_waits.End();

    // One that still awaits its own answer closes as well, or its money could be sent again. Its text may
    // yet come back.
    if (letter != m_written)
        KeepDraft();
    // With an empty text the KeepDraft called on closing saves nothing: it leaves a draft kept
    // just above untouched and does not turn a letter already accepted into a new one.
    m_fields[kText]->SetString("");
    SetVisible(false);
}

// Oldest first, without duplicates: adding a to a, b, c gives b, c, a. OpenWrite offers the last
// as the default, and the first goes when there are more than kRecentCount.
void CUIPostSub::RememberRecipient(const std::string& name)
{
    if (name.empty())
        return;
    std::erase(m_recent, name);
    m_recent.push_back(name);
    if (m_recent.size() > kRecentCount)
        m_recent.erase(m_recent.begin());
}
