#pragma once

#include "ui/J8UIBase.h"
#include "ui/ScrolledPane.h"
#include "world/overhead/ChatTypes.h"

#include <deque>

class CJ8UIScrollBar;
class CJ8UIString;
class CUIChatList;
class CUIChatListRow;
struct ItemInstance;

// A scrolling box with the chat lines that its filter lets through. Clicks on its background go to the world,
// but not while the player types.
class CUIChatListWnd : public CJ8UIBase
{
public:
    static constexpr int kMainWindow = 0;
    static constexpr int kKeepFilter = -1;

    using DisplayLine = std::vector<CUIChatListRow*>;

    explicit CUIChatListWnd(int number);
    ~CUIChatListWnd() override;

    bool Load(LoadContext& file) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    bool MoveOffset(int dx, int dy, bool keepClip = false) override;
    void Tick() override;

    int GetNumber() const { return m_number; }
    int GetFilterMask() const;
    void HideSettings();
    // Empties the window and makes it grow to the right and upwards, as far as it may.
    void SetLayout(int addedWidth, int addedHeight, int filterMask);

    // ---- Its lines (UIChatListWndRows.cpp)

    void AddChatLine(ChatLineKind kind, std::string text, Color colour);
    void ClearRows();
    // Scrolls there if lines of that kind appear in this window.
    void ShowEnd(ChatLineKind kind);
    // The oldest first.
    const std::deque<DisplayLine>& GetLines() const { return m_lines; }

private:
    struct RightPress
    {
        std::string name;  // on which the button went down; empty for none
        Point at;
    };

    bool IsMain() const { return m_number == kMainWindow; }
    void BindButtons();
    void ToggleSettings();
    void ChangeFontHeight(int change);
    void PlaceControls(const Rect& area);
    void EndRightPress(Point point);
    Point Corner() const;
    bool TrackResizeHandle(MouseFlags flags, Point point);
    bool TrackDrag(MouseFlags flags, Point point);

    int LineStep() const;
    // What goes on with a chat line is indented, so that it cannot pass for another player's.
    void NewDisplayLine(int indent = 0);
    void DropLine(std::deque<DisplayLine>::iterator line);
    int RoomOnLine() const;
    CUIChatListRow& AddRow(std::string_view text, Color colour, bool clickable);
    void AddPrefix(ChatLineKind kind, std::string& text, Color colour);
    std::string_view TakeLinePiece(std::string_view& text) const;
    void AddWrappedText(std::string_view text, Color colour);
    void AddLink(const ItemInstance& item);

    int m_number;
    std::deque<DisplayLine> m_lines;
    ChatLineKind m_addedKind = ChatLineKind::Normal;  // of the line that is being added
    int m_indent = 0;                                 // of the last display line
    ScrolledPane m_pane{ScrolledPane::Bar::Always};
    UIPtr<CUIChatList> m_filter;

    CJ8UIBase* m_body = nullptr;
    CJ8UIBase* m_resizeHandle = nullptr;
    CJ8UIBase* m_settingsButton = nullptr;
    std::vector<CJ8UIBase*> m_topButtons;
    CJ8UIScrollBar* m_scrollBar = nullptr;
    CJ8UIString* m_textArea = nullptr;  // hidden; it lends the rows its place and font

    RightPress m_rightPress;
    bool m_movedByDrag = false;
    std::optional<Point> m_resizeGrip;  // from the pointer that holds the handle to the corner
};
