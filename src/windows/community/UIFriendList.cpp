#include "windows/community/UIFriendList.h"

#include "base/Changed.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/DungeonCommands.h"
#include "net/commands/FriendCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Tabs.h"
#include "ui/WindowId.h"
#include "windows/chat/ChatMgr.h"
#include "windows/community/UIPostSub.h"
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

constexpr int kNameLength = 20;
constexpr int kMemoLength = 50;

constexpr Color kOnline = 0xFFF5EACA;
constexpr Color kOffline = 0xFF878578;
}  // namespace

CUIFriendList::CUIFriendList() : CJ8UIBase(WindowId::FriendList) {}

bool CUIFriendList::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIFriendList");
    bind.Text("String_0").Caption(GetUIString(kTextTitle));
    m_tabs = bind.Buttons<2>("Button_%d").OnClick([this](int tab) { ShowTab(static_cast<FriendKind>(tab)); });
    for (size_t i = 0; i < m_tabs.size(); ++i)
        m_tabs[i]->SetText(GetUIString(kTextTabs[i]));
    bind.Button("Button_2").Caption(GetUIString(kTextAdd)).OnClick([this] { Add(); });
    bind.Button("Button_3").Caption(GetUIString(kTextDelete)).OnClick([this] { Remove(); });
    bind.Button("Button_4").OnClick([] { g_pUIHandler->SetInfo(InfoButton::Friends, false); });
    m_menu = {
        bind.Button("Button_5").Caption(GetUIString(kTextInvite)).OnClick([this] { Invite(); }),
        bind.Button("Button_6").Caption(GetUIString(kTextWriteLetter)).OnClick([this] { WriteLetter(); }),
        bind.Button("Button_7").Caption(GetUIString(kTextWhisper)).OnClick([this] { Whisper(); })};

    const auto names =
        bind.Texts<kRowCount>("String_%d", 1)
            .On(UIMessage::TextLeftPress,
                [this](int row) { m_name->SetString(m_rows[static_cast<size_t>(row)].name->GetString()); })
            .On(UIMessage::TextRightPress, [this](int row) {
                if (m_tab != FriendKind::Friend || !EntryInRow(row))
                    return;
                CloseMemo();
                Select(row);
                ShowMenu(true);
            });
    const auto memos = bind.Buttons<kRowCount>("Btn_%d").OnClick([this](int row) { ToggleMemo(row); });
    for (size_t i = 0; i < kRowCount; ++i)
    {
        m_rows[i] = {names[i], memos[i]};
        names[i]->SetClickable(true);
    }
    m_name = bind.Edit("edit_0");
    m_name->SetMaxLength(kNameLength);
    m_memo = bind.Edit("edit_1").Hide();
    m_memo->SetMaxLength(kMemoLength);
    m_highlight = bind.Image("Image_0").Hide();
    m_scrollFrame = bind.Image("Image_1").Hide();
    m_scrollBar = bind.ScrollBar("Scroll_0").Hide();
    m_list.Attach(*this, *bind.ScrollBar("Scroll_0"), kRowCount, [this](int row, std::optional<int> item) {
        FillRow(m_rows[static_cast<size_t>(row)],
                item ? g_Friends.Find(m_listed[static_cast<size_t>(*item)]) : nullptr);
    });
    ShowMenu(false);
    ShowTab(m_tab);
    return true;
}

void CUIFriendList::SetVisible(bool visible)
{
    CUIGameInfo::OnFriendWindowShown(visible);
    if (!visible)
    {
        m_name->KillFocus();
        CloseMemo();
        ShowMenu(false);
        m_highlight->SetVisible(false);
    }
    CJ8UIBase::SetVisible(visible);
}

void CUIFriendList::Tick()
{
    if (IsVisible() && Changed(m_shownRevision, g_Friends.revision))
        Refresh();
    CJ8UIBase::Tick();
}

// ---- The list

void CUIFriendList::ShowTab(FriendKind tab)
{
    m_tab = tab;
    SelectTab(m_tabs, static_cast<int>(tab));
    m_name->KillFocus();
    m_highlight->SetVisible(false);
    ShowMenu(false);
    Refresh();
}

void CUIFriendList::Refresh()
{
    CloseMemo();
    m_listed.clear();
    for (const FriendEntry& entry : g_Friends.entries)
        if (entry.kind == m_tab)
            m_listed.push_back(entry.id);

    m_list.SetItemCount(static_cast<int>(m_listed.size()));
    for (CJ8UIBase* control : {m_scrollBar, m_scrollFrame})
        control->SetVisible(m_listed.size() > kRowCount);
}

void CUIFriendList::FillRow(const Row& row, const FriendEntry* entry)
{
    m_memo->SetVisible(false);  // its row may hold another entry now
    row.name->SetString(entry ? entry->name : "");
    row.name->SetTooltipText(entry ? entry->memo : "");
    row.name->SetColor(entry && entry->online ? kOnline : kOffline);
    row.memo->SetText(GetUIString(kTextMemo));
    row.memo->SetVisible(entry != nullptr);
}

FriendEntry* CUIFriendList::EntryInRow(int row) const
{
    const std::optional<int> item = m_list.ItemInRow(row);
    return item ? g_Friends.Find(m_listed[static_cast<size_t>(*item)]) : nullptr;
}

void CUIFriendList::Select(int row)
{
    m_selectedRow = row;
    m_highlight->SetPos(m_rows[static_cast<size_t>(row)].name->GetPos());
    m_highlight->SetVisible(true);
}

// ---- Adding and deleting

void CUIFriendList::Add()
{
    ShowMenu(false);
    const std::string name = m_name->GetString();
    if (name.empty() || g_Friends.Holds(name, FriendKind::Friend) ||
        g_Friends.Holds(name, FriendKind::Blocked))
        return;
    SendCommand(Request(Command::Friends, FriendSub::Add).Text8(name).U8(m_tab));
    m_name->SetString("");
    m_name->KillFocus();
    m_highlight->SetVisible(false);
}

void CUIFriendList::Remove()
{
    ShowMenu(false);
    const auto entry = std::ranges::find_if(g_Friends.entries, [this](const FriendEntry& known) {
        return known.kind == m_tab && known.name == m_name->GetString();
    });
    if (entry == g_Friends.entries.end())
        return;
    SendCommand(Request(Command::Friends, FriendSub::Remove).I32(entry->id));
    g_Friends.entries.erase(entry);
    ++g_Friends.revision;
    m_name->SetString("");
    m_name->KillFocus();
    m_highlight->SetVisible(false);
}

// ---- Memos

void CUIFriendList::ToggleMemo(int row)
{
    FriendEntry* entry = EntryInRow(row);
    if (!entry)
        return;

    const bool saves = m_memo->IsVisible() && row == m_selectedRow;
    if (saves)
    {
        entry->memo = m_memo->GetString();
        SendCommand(Request(Command::Friends, FriendSub::Memo).I32(entry->id).Text8(entry->memo));
        m_rows[static_cast<size_t>(row)].name->SetTooltipText(entry->memo);
    }
    CloseMemo();
    if (saves)
        return;

    Select(row);
    ShowMenu(false);
    m_name->KillFocus();
    m_memo->SetString(entry->memo);
    m_memo->SetVisible(true);
    m_rows[static_cast<size_t>(row)].memo->SetText(GetUIString(kTextSaveMemo));
}

void CUIFriendList::CloseMemo()
{
    if (m_memo->IsVisible())
        m_rows[static_cast<size_t>(m_selectedRow)].memo->SetText(GetUIString(kTextMemo));
    m_memo->SetVisible(false);
}

// ---- What can be done with a friend

void CUIFriendList::ShowMenu(bool show)
{
    if (show)
        CloseMemo();
    const Rect& row = m_rows[static_cast<size_t>(m_selectedRow)].name->GetRegion();
    Point place{row.right - m_menu[0]->GetWidth(), row.top + m_menu[1]->GetHeight()};
    for (CJ8UIButton* button : m_menu)
    {
        button->SetVisible(show);
        button->SetPos(place);
        place.y += button->GetHeight();
    }
}

std::string CUIFriendList::TakeChosenName()
{
    m_name->KillFocus();
    ShowMenu(false);
    const FriendEntry* entry = EntryInRow(m_selectedRow);
    return entry ? entry->name : "";
}

void CUIFriendList::Invite()
{
    Send(Request(Command::Dungeon, DungeonSub::Invite).Text8(TakeChosenName()));
}

void CUIFriendList::WriteLetter()
{
    const std::string name = TakeChosenName();
    g_pUIHandler->GetUIPostSub()->OpenWrite();
    g_pUIHandler->GetUIPostSub()->SetRecipient(name);
}

void CUIFriendList::Whisper()
{
    const std::string name = TakeChosenName();
    g_pUIHandler->GetChatMgr()->SetInputActive(true);
    g_pUIHandler->GetChatMgr()->SetWhisperTarget(name);
}
