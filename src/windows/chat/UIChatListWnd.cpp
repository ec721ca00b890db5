/*
 * Runs one chat window: its buttons, its size and place, and the clicks on names and links. Mouse
 * events go first to the resize handle, the wheel and the drag, and only then to the children;
 * rows report presses back through ReceiveMessage. SetLayout is the one way to a new size, and it
 * leaves the window empty, so whoever calls it has to fill it again. The main window also carries
 * the chat input and the alarm message along, while added windows can be dragged and removed.
 */
#include "windows/chat/UIChatListWnd.h"

#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "input/LocalInput.h"
#include "net/PacketFields.h"
#include "net/commands/FriendCommands.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIManager.h"
#include "ui/J8UITooltip.h"
#include "ui/Question.h"
#include "ui/SubWindow.h"
#include "ui/UIScreen.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/UIChatInput.h"
#include "windows/chat/UIChatList.h"
#include "windows/chat/UIChatListRow.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/UIAlramMsg.h"
#include "windows/shell/UIHandler.h"
#include "world/Friends.h"
#include "world/items/ItemKinds.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr std::string_view kClassName = "CUIChatListWnd";

// Both limits are for the text area alone, without the scroll bar and the buttons above it.
constexpr Size kSmallestArea{350, 158};
constexpr Size kLargestArea{500, 300};
constexpr int kSmallestFont = 5;
constexpr int kLargestFont = 25;

constexpr int32_t kUIStringLarger = 522;
constexpr int32_t kUIStringSmaller = 523;
constexpr int32_t kUIStringSettings = 524;
constexpr int32_t kUIStringAddWindow = 728;
constexpr int32_t kUIStringRemoveWindow = 729;

constexpr int32_t kMessageAlreadyFriend = 70;
constexpr int32_t kMessageBlocked = 71;
constexpr int32_t kMessageAskToBlock = 72;

void ShowLinkedItem(CUIChatListRow& link)
{
    // A channel prefix without a sender is clickable too and gets here with item id 0; an id that
    // the table lacks shows nothing.
    const ItemTableRow* row = ItemTable::Find(link.item.itemId);
    if (!row)
        return;

    g_pChatMgr->ShowItemLink(link.item, IconKindOf(*row));
    // The tooltip lasts while the pointer stays on the link.
    g_pUITooltip->SetOwner(&link);
}

void OfferToBlock(const std::string& name)
{
    if (name == g_pMyPlayer->GetName())
        return;

    // A name already on either list only brings a message. The question keeps its own copy of the
    // name, because the reference leads to a local variable of EndRightPress.
    if (g_Friends.Holds(name, FriendKind::Friend))
        g_pMsgMgr->ShowMessage(kMessageAlreadyFriend);
    else if (g_Friends.Holds(name, FriendKind::Blocked))
        g_pMsgMgr->ShowMessage(kMessageBlocked);
    else
        AskYesNo(Asker::Player, kMessageAskToBlock, name, [name] {
            Send(Request(Command::Friends, FriendSub::Add).Text8(name).U8(FriendKind::Blocked));
        });
}
}  // namespace

CUIChatListWnd::CUIChatListWnd(int number) : m_number(number) {}

// Defined here, where CUIChatList is a complete type; the header only declares it.
CUIChatListWnd::~CUIChatListWnd() = default;

bool CUIChatListWnd::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, kClassName);
    m_body = bind.Control("img_body");
    m_body->SetEnabled(false);
    m_resizeHandle = bind.Control("img_expantion").Hide();
    m_textArea = bind.Text("text_area").Hide();
    m_scrollBar = bind.ScrollBar("scrollBar");
    // LineStep reads the font of m_textArea, so the text area must be bound before this. Likewise
    // BindButtons must come before the drag rectangle is taken from the settings button.
    m_pane.Attach(*this, *m_textArea, *m_scrollBar, LineStep());
    BindButtons();
    SetDragRect(m_settingsButton->GetRegion());
    ClearRows();

    // Adding lines, reading the mask and SetLayout with a mask all go through m_filter, so they
    // have to wait until Load is done.
    m_filter = OpenSubWindow<CUIChatList>("UI\\ui_chatlist.uif", UIAnchor::None, *this);
    return true;
}

void CUIChatListWnd::BindButtons()
{
    const ChildBinder bind(*this, kClassName);
    const auto captioned = [&bind](std::string_view id, int32_t caption) {
        return bind.Button(id).Caption(GetUIString(caption));
    };
    m_settingsButton = captioned("button_setting", kUIStringSettings).OnClick([this] { ToggleSettings(); });
    CJ8UIBase* larger = captioned("button_up", kUIStringLarger).OnEachClick([this] { ChangeFontHeight(1); });
    CJ8UIBase* smaller =
        captioned("button_down", kUIStringSmaller).OnEachClick([this] { ChangeFontHeight(-1); });

    CJ8UIBase* add = bind.Button("button_add").OnClick([this] {
        HideSettings();
        g_pChatMgr->AddChatListWindow(0, 0);
    });
    add->SetTooltipText(GetUIString(kUIStringAddWindow));
    add->SetVisible(IsMain());

    CJ8UIBase* remove = bind.Button("button_del").OnClick([this] {
        HideSettings();
        g_pChatMgr->RemoveChatListWindow(m_number);
    });
    remove->SetTooltipText(GetUIString(kUIStringRemoveWindow));
    remove->SetVisible(!IsMain());
    // PlaceControls moves the buttons in this list along with the top edge; one left out would
    // stay behind on a resize.
    m_topButtons = {m_settingsButton, larger, smaller, add, remove};

    bind.Button("button_scrolldown").OnClick([this] { m_pane.ScrollToEnd(); });
    bind.Button("button_left").Hide();
    bind.Button("button_right").Hide();
}

int CUIChatListWnd::GetFilterMask() const
{
    return m_filter->GetFilterMask();
}

void CUIChatListWnd::HideSettings()
{
    m_filter->SetVisible(false);
}

void CUIChatListWnd::ToggleSettings()
{
    m_filter->SetVisible(!m_filter->IsVisible());
    if (!m_filter->IsVisible())
        return;
    // Above the button, or below it where there is no room.
    const Rect& button = m_settingsButton->GetRegion();
    // With the button's top at 100 and a filter 150 high this gives -50, so the filter opens below
    // the button instead.
    const int above = button.top - m_filter->GetHeight();
    m_filter->SetPos(button.left, above >= 0 ? above : button.bottom);
}

void CUIChatListWnd::ChangeFontHeight(int change)
{
    m_textArea->SetFontHeight(
        std::clamp(m_textArea->GetFont().GetHeight() + change, kSmallestFont, kLargestFont));
    // Rows take their font, width and line breaks when they are made, so a new font needs new
    // rows.
    g_pChatMgr->RebuildChatList(*this);
}

void CUIChatListWnd::SetLayout(int addedWidth, int addedHeight, int filterMask)
{
    ClearRows();
    if (filterMask != kKeepFilter)
        m_filter->SetFilterMask(filterMask);

    Rect area = m_textArea->GetRegion();
    // The lower left corner stays fixed: the right side follows from left and width, the top from
    // bottom and height. At a width of 350, an added -20 still gives 350, and at 490 an added 30
    // gives 500.
    const int width = std::clamp(area.Width() + addedWidth, kSmallestArea.width, kLargestArea.width);
    const int height = std::clamp(area.Height() + addedHeight, kSmallestArea.height, kLargestArea.height);
    area.right = std::min(area.left + width, g_UIScreen.size.width);
    // The top stops one button height below the screen's edge, which leaves room for the buttons
    // above the area.
    area.top = std::max(area.bottom - height, m_settingsButton->GetHeight());

    PlaceControls(area);
    ClearRows();  // the pane takes the new size
    // Only the main window has the chat input and the alarm message to line up with it.
    if (!IsMain())
        return;
    g_pChatMgr->GetChatInput()->AlignRight(area.right);
    if (CUIAlramMsg* alarm = g_pUIHandler->IfVisible<CUIAlramMsg>())
        alarm->PlaceAboveChat();
}

void CUIChatListWnd::PlaceControls(const Rect& area)
{
    m_textArea->SetRegion(area);
    m_body->SetRegion(area);
    m_resizeHandle->SetPos(area.right - m_resizeHandle->GetWidth(), area.top);

    // Only the top moves, so the bar grows or shrinks with the area while its bottom stays.
    Rect bar = m_scrollBar->GetRegion();
    bar.top = area.top;
    m_scrollBar->SetRegion(bar);

    for (CJ8UIBase* button : m_topButtons)
        button->SetPos(button->GetPos().x, area.top - button->GetHeight());
    // The settings button has just moved, and an added window is grabbed by this rectangle.
    SetDragRect(m_settingsButton->GetRegion());
    // The window's own region takes in the scroll bar on the left but not the buttons above.
    SetRegion({area.left - bar.Width(), area.top, area.right, area.bottom});
}

bool CUIChatListWnd::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    // Anything but a row is left to the base. A right press on a name is only noted here;
    // EndRightPress decides at the release whether it was a click.
    auto* row = dynamic_cast<CUIChatListRow*>(sender);
    if (!row)
        return CJ8UIBase::ReceiveMessage(sender, message);

    if (row->sender.empty())
    {
        if (message == UIMessage::TextLeftPress)
            ShowLinkedItem(*row);
    }
    else if (message == UIMessage::TextLeftPress)
        g_pChatMgr->SetWhisperTarget(row->sender);
    else if (message == UIMessage::TextRightPress)
        m_rightPress = {row->sender, g_pJ8UIManager->GetPointer()};
    return true;
}

MouseResult CUIChatListWnd::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // The order matters, as the first to take the event ends the chain. The resize handle comes
    // first so that it can appear and vanish with each event, and while it is held it takes them
    // all.
    if (TrackResizeHandle(flags, point) || m_pane.TakeWheel(point) || TrackDrag(flags, point))
        return kMouseTaken;
    // Who types and misses a name does not want to walk away.
    const bool isMiss = (flags & mouse::kLeftPress) && m_textArea->IsIn(point) && g_pChatMgr->IsInputActive();
    if (flags & mouse::kRightPress)
        m_rightPress = {};  // the last one may have ended elsewhere
    // The old press has to be cleared before this, since a row may report a new one from within,
    // and the release is judged after it.
    const MouseResult result = MouseProcChildren(flags, point, previous);
    if (flags & mouse::kRightRelease)
        EndRightPress(point);
    return isMiss ? kMouseTaken : result;
}

// A drag that has begun on a name has turned the view.
void CUIChatListWnd::EndRightPress(Point point)
{
    constexpr int kSlack = 3;
    // Taking the press out makes it count for one release only. A pointer that moved by 3 and -3
    // still clicks; one that moved by 4 on either axis does not.
    const RightPress press = std::exchange(m_rightPress, {});
    const Point moved = point - press.at;
    if (!press.name.empty() && std::abs(moved.x) <= kSlack && std::abs(moved.y) <= kSlack)
        OfferToBlock(press.name);
}

Point CUIChatListWnd::Corner() const
{
    return {m_textArea->GetRegion().right, m_textArea->GetRegion().top};
}

bool CUIChatListWnd::TrackResizeHandle(MouseFlags flags, Point point)
{
    m_resizeHandle->SetVisible(m_resizeGrip || m_resizeHandle->IsIn(point));
    // With the corner at (400, 100) and the pointer at (395, 104) the grip is (5, -4). Tick adds
    // it to the pointer, so the corner does not jump to the pointer on the press.
    if (m_resizeHandle->IsVisible() && (flags & mouse::kLeftPress))
        m_resizeGrip = Corner() - point;
    return m_resizeGrip.has_value();
}

// An added window is dragged by its settings button, which is still clicked when nothing has moved.
bool CUIChatListWnd::TrackDrag(MouseFlags flags, Point point)
{
    if (GetState() != UIState::Dragged)
    {
        // The press is not taken, so that the settings button receives it as well.
        if (!IsMain() && (flags & mouse::kLeftPress) && GetDragRect().Contains(point))
            Grab(point);
        return false;
    }
    if (!(flags & mouse::kLeftHeld))
    {
        SetState(UIState::None);
        // After a real move the release is taken, which keeps it from the settings button;
        // otherwise it passes on and can end a click.
        return std::exchange(m_movedByDrag, false);
    }
    if (!DragTo(point))
        return false;

    HideSettings();
    m_movedByDrag = true;
    return true;
}

// Its buttons lie above it. Off the screen they could neither be pressed nor drag it back.
bool CUIChatListWnd::MoveOffset(int dx, int dy, bool keepClip)
{
    // The button is null until BindButtons has run. With it at y 10, a dy of -30 becomes -10.
    if (m_settingsButton)
        dy = std::max(dy, -m_settingsButton->GetPos().y);
    return CJ8UIBase::MoveOffset(dx, dy, keepClip);
}

void CUIChatListWnd::Tick()
{
    if (!m_resizeGrip)
        return;

    // The button is polled here, so the resize goes on or ends even when no mouse event reaches
    // this window.
    if (g_pLocalInput->GetMouseFlags() & (mouse::kLeftPress | mouse::kLeftHeld))
    {
        // A side that can go no further waits there for the pointer.
        const Point growth = g_pLocalInput->MousePos() + *m_resizeGrip - Corner();
        HideSettings();
        SetLayout(growth.x, -growth.y, kKeepFilter);
        return;
    }
    m_resizeGrip.reset();
    m_resizeHandle->SetVisible(false);
    // SetLayout has emptied the window on each tick of the resize; the lines come back only now,
    // once, at the final size.
    g_pChatMgr->RebuildChatList(*this);
}
