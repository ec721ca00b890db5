/*
 * Builds the chat's windows, passes lines to them and keeps the history from which a list can be
 * filled again. A new line goes to the speaker's balloon, then to the list windows, then into the
 * history. The constructor makes the main list first, because the other windows are placed from it
 * and because the front of m_lists is taken to be the main window throughout. The layouts of the
 * lists are read from the options at the end of construction and written back on destruction.
 * Typing and whisper targets are passed on to the input and the list of names.
 */
#include "windows/chat/ChatMgr.h"

#include "settings/OptionMgr.h"
#include "ui/J8UIManager.h"
#include "ui/SubWindow.h"
#include "ui/UIScreen.h"
#include "windows/chat/ChatTags.h"
#include "windows/chat/UIChatID.h"
#include "windows/chat/UIChatInput.h"
#include "windows/chat/UIChatListWnd.h"
#include "windows/chat/UIChatMode.h"
#include "windows/chat/UIChatNotice.h"
#include "windows/chat/UIShout.h"
#include "windows/items/UIItemIcon.h"
#include "world/characters/HumanEntity.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int kMaxHistory = 100;  // of each kind, or a hunt would push the whispers out

constexpr int kNoticeLayer = 1;
constexpr int kWhisperIDLayer = 4;
constexpr int kListLayer = 6;

constexpr int kMainListLeft = 5;
constexpr int kRoomBelowMainList = 100;
constexpr int kShoutTop = 40;
constexpr int kScreenMargin = 10;
constexpr int kCascadeStep = 24;
// Saved sizes count from this one.
constexpr Size kBaseListSize{369, 181};

template <class Window, class... Args>
UIPtr<Window> MakeWindow(std::string_view layout, int layer, UIAnchor anchor, Args... args)
{
    UIPtr<Window> window = MakeUI<Window>(args...);
    window->Init(g_pJ8UIManager);
    window->LoadFromFile(layout);
    window->SetLayer(layer);
    window->SetAnchor(anchor);
    return window;
}

// On a screen 800 wide, a window of 369 may start at up to 431. A start of 700 lies beyond that
// and becomes 421, which leaves the margin; a start of -5 becomes 0.
int KeptOnScreen(int start, int length, int screenLength)
{
    start = std::max(start, 0);
    return start > screenLength - length ? screenLength - length - kScreenMargin : start;
}

void ShowBalloon(CLifeEntity& speaker, std::string_view text, ChatLineKind kind)
{
    auto* human = dynamic_cast<CHumanEntity*>(&speaker);
    if (human && text.starts_with(chat_tags::WithSender(speaker.GetName(), "")))
        human->ShowChatBoard(chat_tags::StripTags(text), static_cast<int>(kind));
}
}  // namespace

CChatMgr::CChatMgr()
{
    g_pChatMgr = this;
    const Size screen = g_UIScreen.size;

    // Must come before the rest: the input sits under this list, and the mode window and the
    // whisper names are placed from the input.
    CUIChatListWnd& list = CreateListWindow(CUIChatListWnd::kMainWindow);
    list.SetPos(kMainListLeft, screen.height - list.GetHeight() - kRoomBelowMainList);

    m_input = MakeWindow<CUIChatInput>("UI\\ui_chatinput.uif", kDefaultLayer, UIAnchor::Bottom);
    m_input->SetPos(list.GetRegion().left, list.GetRegion().bottom);

    m_mode = MakeWindow<CUIChatMode>("UI\\ui_chatmode.uif", kDefaultLayer, UIAnchor::Bottom);
    m_mode->SetPos(m_input->GetModeImagePos() +
                   Point{0, m_input->GetModeImageHeight() - m_mode->GetHeight()});
    m_mode->SetVisible(false);

    m_notice = MakeWindow<CUIChatNotice>("UI\\ui_chatnotice.uif", kNoticeLayer, UIAnchor::None);

    m_shout = MakeWindow<CUIShout>("UI\\ui_Shout.uif", kDefaultLayer, UIAnchor::CentreX);
    m_shout->SetPos((screen.width - m_shout->GetWidth()) / 2, kShoutTop);

    m_whisperIDs = MakeWindow<CUIChatID>("UI\\ui_chatid.uif", kWhisperIDLayer, UIAnchor::Bottom);
    m_whisperIDs->SetVisible(false);
    m_whisperIDs->SetPos(m_input->GetPos() - Point{0, m_whisperIDs->GetHeight()});

    // Relies on the main list being in m_lists already, as the first saved setting is applied to
    // it.
    RestoreListWindows();
}

CChatMgr::~CChatMgr()
{
    SaveListWindows();
    g_pChatMgr = nullptr;
}

void CChatMgr::InitWindows()
{
    m_mode->SelectMode(ChatMode::Normal);
    m_notice->Layout();
}

void CChatMgr::AddChatLine(ChatLineKind kind, std::string text, Color colour, CLifeEntity* speaker)
{
    if (speaker)
        ShowBalloon(*speaker, text, kind);
    for (const UIPtr<CUIChatListWnd>& list : m_lists)
        list->AddChatLine(kind, text, colour);
    // The text is moved away here, so this has to stay the last use of it.
    AddHistory({std::move(text), colour, kind});
}

void CChatMgr::AddHistory(ChatHistoryLine line)
{
    // Lines are added at the back, so the first one found of this kind is its oldest. The 101st
    // combat line pushes out the first combat line and leaves the other kinds alone. One removal
    // is enough, since lines come in one at a time.
    if (std::ranges::count(m_history, line.kind, &ChatHistoryLine::kind) == kMaxHistory)
        m_history.erase(std::ranges::find(m_history, line.kind, &ChatHistoryLine::kind));
    m_history.push_back(std::move(line));
}

void CChatMgr::AddNoticeLine(std::string_view text)
{
    m_notice->AddLine(CUIChatNotice::eNoticeMsg, text, chat_colour::kNotice);
}

void CChatMgr::TraceSent(const std::string& line)
{
    if (m_tracing)
        AddChatLine(ChatLineKind::System, line, kWhite);
}

CUIChatListWnd& CChatMgr::CreateListWindow(int number)
{
    return *m_lists.emplace_back(
        MakeWindow<CUIChatListWnd>("UI\\ui_chatview.uif", kListLayer, UIAnchor::Bottom, number));
}

CUIChatListWnd* CChatMgr::AddChatListWindow(int x, int y)
{
    if (std::ssize(m_lists) >= COptionMgr::kMaxChatWindows)
        return nullptr;

    // Takes the lowest free number: with 0, 1 and 3 in use the new window gets 2. Numbers of
    // removed windows are thus used again.
    int number = 0;
    while (std::ranges::any_of(m_lists, [&](const auto& list) { return list->GetNumber() == number; }))
        ++number;

    CUIChatListWnd& list = CreateListWindow(number);
    const Size screen = g_UIScreen.size;
    // The new window is already in m_lists. Next to the main window alone it makes two, so the
    // step is 0 and it stays in the middle; the next ones are moved by 24 and 48 both ways.
    if (x == 0 && y == 0)
    {
        // Beside the last one, which it would otherwise cover.
        const int step = kCascadeStep * static_cast<int>(m_lists.size() - 2);
        CentreOnScreen(list);
        list.MoveOffset(step, step);
    }
    else
        list.SetPos(KeptOnScreen(x, list.GetWidth(), screen.width),
                    KeptOnScreen(y, list.GetHeight(), screen.height));
    // Offsets of 0 mean the base size. The history is then played into the window, so that it also
    // shows what was said before it was opened.
    list.SetLayout(0, 0, CUIChatListWnd::kKeepFilter);
    RebuildChatList(list);
    return &list;
}

void CChatMgr::RemoveChatListWindow(int number)
{
    // The main window stays whatever is asked, because RestoreListWindows and GetFirstListPos use
    // the front of m_lists without checking for an empty list.
    if (number != CUIChatListWnd::kMainWindow)
        std::erase_if(m_lists, [number](const auto& list) { return list->GetNumber() == number; });
}

void CChatMgr::RestoreListWindows()
{
    const std::vector<ChatWindowSetting> settings = g_pOptionMgr->GetChatWindows();
    for (size_t i = 0; i < settings.size(); ++i)
    {
        // The first setting belongs to the main window, of which only size and filter are
        // restored; its place comes from the constructor. The others are created at their saved
        // place, and settings beyond the limit are skipped, as AddChatListWindow then gives null.
        const ChatWindowSetting& saved = settings[i];
        if (CUIChatListWnd* list = i == 0 ? m_lists.front().get() : AddChatListWindow(saved.x, saved.y))
            list->SetLayout(saved.widthOffset, saved.heightOffset, saved.filter);
    }
}

void CChatMgr::SaveListWindows() const
{
    std::vector<ChatWindowSetting> settings;
    for (const UIPtr<CUIChatListWnd>& list : m_lists)
    {
        // The saved y is the top that a window of base height would have with the same bottom
        // edge. A list with its top at 300 and a height of 231 ends at 531, so y is 350 and the
        // height offset 50.
        const Rect& region = list->GetRegion();
        settings.push_back({region.left, region.bottom - kBaseListSize.height,
                            region.Width() - kBaseListSize.width, region.Height() - kBaseListSize.height,
                            list->GetFilterMask()});
    }
    g_pOptionMgr->SetChatWindows(std::move(settings));
}

void CChatMgr::RebuildChatList(CUIChatListWnd& window) const
{
    window.ClearRows();
    for (const ChatHistoryLine& line : m_history)
        window.AddChatLine(line.kind, line.text, line.colour);
}

void CChatMgr::HideListSettings()
{
    for (const UIPtr<CUIChatListWnd>& list : m_lists)
        list->HideSettings();
}

void CChatMgr::SetChatVisible(bool show)
{
    for (const UIPtr<CUIChatListWnd>& list : m_lists)
        list->SetVisible(show);
    if (show)
        return;
    HideListSettings();
    if (IsInputActive())
        SetInputActive(false);
}

Point CChatMgr::GetFirstListPos() const
{
    return m_lists.front()->GetPos();
}

void CChatMgr::SetInputActive(bool active)
{
    m_input->SetActive(active);
}

bool CChatMgr::IsInputActive() const
{
    return m_input->IsActive();
}

void CChatMgr::OpenWithSlash()
{
    m_input->OpenWithSlash();
}

void CChatMgr::SetWhisperTarget(const std::string& name)
{
    if (!IsInputActive() || name == g_pMyPlayer->GetName())
        return;

    m_input->SetWhisperPrefix(name);
    m_whisperIDs->AddID(name);
}

void CChatMgr::WhisperToSelectedID()
{
    m_input->SetWhisperPrefix(m_whisperIDs->GetSelectedID());
}

void CChatMgr::AddItemLink(std::string_view link)
{
    m_input->AddItemLink(link);
}

void CChatMgr::ShowItemLink(const ItemInstance& item, IconKind kind)
{
    // Made on first use and then kept. The icon itself stays hidden and only provides the tooltip,
    // so it has to outlive this call.
    if (!m_linkIcon)
        m_linkIcon = MakeUI<CUIItemIcon>();
    m_linkIcon->SetItem(item, kind);
    m_linkIcon->SetParent(g_pJ8UIManager);
    m_linkIcon->SetVisible(false);
    m_linkIcon->ShowTooltip();
}
