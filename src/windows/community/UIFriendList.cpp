/*
 * Shows the entries of g_Friends that belong to the open tab and turns clicks into requests. When
 * the revision of g_Friends changes, Tick calls Refresh, which collects the ids in m_listed;
 * m_list pages through them and FillRow looks each one up again. The selection is an id too, so it
 * outlasts scrolling and a rebuilt list, and FollowSelected moves the highlight and menu after it.
 * The memo field belongs to the selected entry, so it has to be closed or refilled whenever the
 * selection changes.
 */
#include "windows/community/UIFriendList.h"

#include "base/Changed.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/IrcClient.h"
#include "net/commands/DungeonCommands.h"
#include "net/commands/FriendCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Tabs.h"
#include "windows/chat/ChatMgr.h"
#include "windows/community/UIPostSub.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"

namespace
{
constexpr int32_t kTextTitle = 94;
constexpr int32_t kTextTabs[] = {564, 99};
constexpr int32_t kTextAdd = 565;
constexpr int32_t kTextDelete = 108;
constexpr int32_t kTextInvite = 447;
constexpr int32_t kTextWriteLetter = 100;
constexpr int32_t kTextWhisper = 24;
constexpr int32_t kTextMemo = 507;
constexpr int32_t kTextSaveMemo = 275;
constexpr int32_t kTextMessenger = 168;

constexpr int kNameLength = 20;
constexpr int kMemoLength = 50;

constexpr Color kOnline = 0xFFF5EACA;
constexpr Color kOffline = 0xFF878578;
}  // namespace

CUIFriendList::CUIFriendList() : CJ8UIBase(Escape::Closes) {}

bool CUIFriendList::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIFriendList");
    const auto title = bind.Text("String_0").Caption(GetUIString(kTextTitle));
    // The index of the button is cast to FriendKind, so the buttons and kTextTabs have to keep the
    // order of that enumeration.
    m_tabs = bind.Buttons<2>("Button_%d").OnClick([this](int tab) { ShowTab(static_cast<FriendKind>(tab)); });
    for (size_t i = 0; i < m_tabs.size(); ++i)
        m_tabs[i]->SetText(GetUIString(kTextTabs[i]));
    const auto add = bind.Button("Button_2").Caption(GetUIString(kTextAdd)).OnClick([this] { Add(); });
    bind.Button("Button_3").Caption(GetUIString(kTextDelete)).OnClick([this] { Remove(); });
    bind.Button("Button_4").OnClick([this] { Close(); });
    m_menu = {
        bind.Button("Button_5").Caption(GetUIString(kTextInvite)).OnClick([this] { Invite(); }),
        bind.Button("Button_6").Caption(GetUIString(kTextWriteLetter)).OnClick([this] { WriteLetter(); }),
        bind.Button("Button_7").Caption(GetUIString(kTextWhisper)).OnClick([this] { Whisper(); })};

    // Layouts have no button for the messenger.
    m_messengerButton = &CreateCopyAs<CJ8UIButton>(*add);
    m_messengerButton->SetID("Button_Messenger");
    m_messengerButton->SetText(GetUIString(kTextMessenger));
    m_messengerButton->SetPos(m_tabs[0]->GetPos().x, title->GetPos().y);
    Listen(*m_messengerButton, UIMessage::Click, [this] { ToggleMessenger(); });

    // A left press copies the name into the edit field, which is where Remove takes it from. A
    // right press selects the entry and opens the menu.
    const auto names =
        bind.Texts<kRowCount>("String_%d", 1)
            .On(UIMessage::TextLeftPress,
                [this](int row) { m_name->SetString(m_rows[static_cast<size_t>(row)].name->GetString()); })
            .On(UIMessage::TextRightPress, [this](int row) {
                // Blocked players and empty rows get no menu.
                if (m_tab != FriendKind::Friend || !EntryInRow(row))
                    return;
                // SaveMemo writes to whoever is selected. Were the memo left open here, its text
                // could be saved to the newly selected friend.
                CloseMemo();
                Select(*EntryInRow(row));
                ShowMenu(true);
            });
    const auto memos = bind.Buttons<kRowCount>("Btn_%d").OnClick([this](int row) { ToggleMemo(row); });
    for (size_t i = 0; i < kRowCount; ++i)
    {
        m_rows[i] = {names[i], memos[i]};
        names[i]->SetClickable(true);
    }
    m_name = bind.Edit("edit_0").On(UIMessage::EditEnter, [this] { Add(); });
    m_name->SetMaxLength(kNameLength);
    m_name->TakeName();
    m_memo = bind.Edit("edit_1").On(UIMessage::EditEnter, [this] { SaveMemo(); }).Hide();
    m_memo->SetMaxLength(kMemoLength);
    m_highlight = bind.Image("Image_0").Hide();
    m_scrollFrame = bind.Image("Image_1").Hide();
    const auto scrollBar = bind.ScrollBar("Scroll_0").Hide();
    m_scrollBar = scrollBar;
    // Goes from item to id to entry. An id that is no longer in g_Friends gives null, and its row
    // stays blank.
    m_list.Attach(*this, *scrollBar, kRowCount, [this](int row, std::optional<int> item) {
        FillRow(m_rows[static_cast<size_t>(row)],
                item ? g_Friends.Find(m_listed[static_cast<size_t>(*item)]) : nullptr);
    });
    // These come last, because they reach the name and memo fields, the highlight, the menu and
    // the row list, all of which are bound above.
    ShowMenu(false);
    ShowTab(m_tab);
    return true;
}

void CUIFriendList::SetVisible(bool visible)
{
    CUIGameInfo::OnFriendWindowShown(visible);
    // The settings are loaded anew at each showing. Without an address the messenger's button
    // cannot be used.
    if (visible)
        m_messengerButton->SetUsable(!MessengerSettings::Load().address.empty());
    else
    {
        m_name->KillFocus();
        // Closes the memo as well; text that was not saved is dropped.
        Deselect();
    }
    CJ8UIBase::SetVisible(visible);
}

void CUIFriendList::Tick()
{
    // Visibility is asked first, so a change that arrives while the window is hidden is still new
    // at the next showing. The -1 at the start makes the first comparison differ from a count that
    // begins at 0.
    if (IsVisible() && Changed(m_shownRevision, g_Friends.revision))
        Refresh();
    // Runs on each tick because scrolling moves the selected entry to another row or out of sight.
    FollowSelected();
    CJ8UIBase::Tick();
}

// ---- The list

void CUIFriendList::ShowTab(FriendKind tab)
{
    // Set before Refresh, which filters by it. The selection goes in between, as it belonged to
    // the tab being left.
    m_tab = tab;
    SelectTab(m_tabs, static_cast<int>(tab));
    m_name->KillFocus();
    Deselect();
    Refresh();
}

void CUIFriendList::Refresh()
{
    m_listed.clear();
    for (const FriendEntry& entry : g_Friends.entries)
        if (entry.kind == m_tab)
            m_listed.push_back(entry.id);

    // m_listed has to be complete by now, since FillRow indexes into it. The scroll bar and its
    // frame appear from 16 entries on.
    m_list.SetItemCount(static_cast<int>(m_listed.size()));
    for (CJ8UIBase* control : {m_scrollBar, m_scrollFrame})
        control->SetVisible(m_listed.size() > kRowCount);
    // The selected entry may have been removed. Without this its memo would stay open with no row
    // to belong to.
    if (m_selectedId && std::ranges::count(m_listed, *m_selectedId) == 0)
        Deselect();
}

void CUIFriendList::FillRow(const Row& row, const FriendEntry* entry)
{
    row.name->SetString(entry ? entry->name : "");
    ShowNote(row, entry);
    row.name->SetColor(entry && entry->online ? kOnline : kOffline);
    // An empty selection equals no id, so at most the row with the open memo offers to save.
    const bool editing = entry && entry->id == m_selectedId && m_memo->IsVisible();
    row.memo->SetText(GetUIString(editing ? kTextSaveMemo : kTextMemo));
    row.memo->SetVisible(entry != nullptr);
}

// As a tooltip, which would lie over the menu.
void CUIFriendList::ShowNote(const Row& row, const FriendEntry* entry) const
{
    // The menu's buttons are shown and hidden together, so the first one speaks for all three.
    row.name->SetTooltipText(entry && !m_menu[0]->IsVisible() ? entry->memo : "", true);
}

// Null for an empty row or an entry that is gone. Use the pointer at once and keep the id instead,
// since Remove erases from the same entries.
FriendEntry* CUIFriendList::EntryInRow(int row) const
{
    const std::optional<int> item = m_list.ItemInRow(row);
    return item ? g_Friends.Find(m_listed[static_cast<size_t>(*item)]) : nullptr;
}

// If the edit field holds a name known in this tab, it is replaced by the selected one, so that
// Remove acts on the entry marked. A name not in the list is taken as typing in progress and left
// alone.
void CUIFriendList::Select(const FriendEntry& entry)
{
    m_selectedId = entry.id;
    // "Delete" is for whoever is marked. What is being typed stays.
    if (g_Friends.Holds(m_name->GetString(), m_tab))
        m_name->SetString(entry.name);
    FollowSelected();
}

void CUIFriendList::Deselect()
{
    CloseMemo();
    ShowMenu(false);
    m_selectedId.reset();
    // With the id reset nothing is found in m_listed, which hides the highlight.
    FollowSelected();
}

void CUIFriendList::FollowSelected()
{
    // There is no row if nothing is selected, if the entry is not in this tab or if it is scrolled
    // out of view. The menu closes then too.
    const auto item = std::ranges::find(m_listed, m_selectedId);
    const std::optional<int> row =
        item == m_listed.end() ? std::nullopt : m_list.RowOfItem(static_cast<int>(item - m_listed.begin()));
    m_highlight->SetVisible(row.has_value());
    if (!row)
        return ShowMenu(false);

    const Rect& place = m_rows[static_cast<size_t>(*row)].name->GetRegion();
    m_highlight->SetPos(place.left, place.top);
    // The menu hangs from the right end of the name, one button's height below its top. For a name
    // with top 100 and right 210 and buttons of 80 by 20, the corners are at x 130 and y 120, 140
    // and 160.
    Point corner{place.right - m_menu[0]->GetWidth(), place.top + m_menu[1]->GetHeight()};
    for (CJ8UIButton* button : m_menu)
    {
        button->SetPos(corner);
        corner.y += button->GetHeight();
    }
}

// ---- Adding and deleting

void CUIFriendList::Add()
{
    ShowMenu(false);
    const std::string name = m_name->GetString();
    // A name in either list is refused, so a blocked player has to be removed before becoming a
    // friend.
    if (name.empty() || g_Friends.Holds(name, FriendKind::Friend) ||
        g_Friends.Holds(name, FriendKind::Blocked))
        return;
    // The open tab decides whether the player becomes a friend or is blocked. If the request
    // cannot be sent, the name stays in the field. No entry is made here; the row appears once
    // g_Friends has changed.
    if (!SendCommand(Request(Command::Friends, FriendSub::Add).Text8(name).U8(m_tab)))
        return;
    m_name->SetString("");
    m_name->KillFocus();
    Deselect();
}

void CUIFriendList::Remove()
{
    ShowMenu(false);
    // Looks for the name in the edit field, not for m_selectedId, so a typed name can be deleted
    // without a selection.
    const auto entry = std::ranges::find_if(g_Friends.entries, [this](const FriendEntry& known) {
        return known.kind == m_tab && known.name == m_name->GetString();
    });
    if (entry == g_Friends.entries.end() ||
        !SendCommand(Request(Command::Friends, FriendSub::Remove).I32(entry->id)))
        return;
    // Erased without waiting for an answer, but only after the request was sent with its id. The
    // higher revision makes Tick rebuild m_listed, which holds the old id until then.
    g_Friends.entries.erase(entry);
    ++g_Friends.revision;
    m_name->SetString("");
    m_name->KillFocus();
    Deselect();
}

// ---- Memos

void CUIFriendList::ToggleMemo(int row)
{
    FriendEntry* entry = EntryInRow(row);
    if (!entry)
        return;

    // The second click on the same row saves. A click on another row replaces the open text
    // without saving it.
    if (m_memo->IsVisible() && entry->id == m_selectedId)
        return SaveMemo();

    ShowMenu(false);
    m_memo->SetString(entry->memo);
    m_memo->SetVisible(true);
    m_memo->SetFocus();
    Select(*entry);
    // Follows both the selection and the showing of the field, as FillRow needs the two to choose
    // the button's text.
    m_list.Refresh();
}

void CUIFriendList::SaveMemo()
{
    if (FriendEntry* entry = m_selectedId ? g_Friends.Find(*m_selectedId) : nullptr)
    {
        const std::string& memo = m_memo->GetString();
        // If sending fails, the field stays open and keeps what was typed.
        if (!SendCommand(Request(Command::Friends, FriendSub::Memo).I32(entry->id).Text8(memo)))
            return;
        // The revision is not raised for this. CloseMemo refills the rows, and that brings the new
        // memo into the tooltip.
        entry->memo = memo;
    }
    CloseMemo();
}

void CUIFriendList::CloseMemo()
{
    // Hides without saving. The rows are refilled so that the button goes back from saving to its
    // usual text.
    m_memo->SetVisible(false);
    m_list.Refresh();
}

// ---- What can be done with a friend

void CUIFriendList::ShowMenu(bool show)
{
    for (CJ8UIButton* button : m_menu)
        button->SetVisible(show);
    // The tooltips depend on whether the menu is open, so they are set again for all rows after
    // the buttons have changed.
    for (int i = 0; const Row& each : m_rows)
        ShowNote(each, EntryInRow(i++));
}

std::string CUIFriendList::TakeChosenName()
{
    m_name->KillFocus();
    ShowMenu(false);
    // The selection itself stays. If its entry is gone, the name is empty.
    const FriendEntry* entry = m_selectedId ? g_Friends.Find(*m_selectedId) : nullptr;
    return entry ? entry->name : "";
}

void CUIFriendList::ToggleMessenger()
{
    CUIMessanger& messenger = *g_pUIHandler->GetUIMessanger();
    messenger.SetVisible(!messenger.IsVisible());
}

void CUIFriendList::Invite()
{
    Send(Request(Command::Dungeon, DungeonSub::Invite).Text8(TakeChosenName()));
}

void CUIFriendList::WriteLetter()
{
    g_pUIHandler->GetUIPostSub()->OpenWrite(TakeChosenName());
}

void CUIFriendList::Whisper()
{
    // Taken first, because it removes the focus from the name field before the chat's input is
    // switched on.
    const std::string name = TakeChosenName();
    g_pUIHandler->GetChatMgr()->SetInputActive(true);
    g_pUIHandler->GetChatMgr()->SetWhisperTarget(name);
}
