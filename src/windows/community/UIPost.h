#pragma once

#include "ui/J8UIBase.h"
#include "ui/Pager.h"
#include "ui/Pending.h"
#include "world/Mailbox.h"

#include <array>

class CJ8UIImage;
class CJ8UIString;

// The mail box: the player's letters, and on a second tab what events have sent, a page at a time. A letter
// is read and written in a window beside it.
class CUIPost : public CJ8UIBase
{
public:
    enum class Tab
    {
        Letters,
        Events,
    };

    CUIPost();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

    // Beside the bag, or else at the screen's edge.
    void UpdatePos();
    // Opens it with that tab.
    void ShowTab(Tab tab);
    // The page as it is now. Nothing on it stays marked.
    void ShowPage();
    // Asks for the list, with which the window opens.
    void Open();
    // Asks for it again.
    void Refresh();

    // ---- What the server says

    // Opens the window, unless that was open when it asked and has been closed since.
    void ShowLetters(std::vector<MailEntry> letters);
    void RemoveLetter(int32_t id);
    // Everything that the letter held has been taken.
    void MarkEmptied(int32_t id);

private:
    static constexpr size_t kRowCount = 8;

    struct Row
    {
        CJ8UIString* time = nullptr;
        CJ8UIString* sender = nullptr;
        CJ8UIString* title = nullptr;
        CJ8UIString* eventDate = nullptr;
        CJ8UIString* eventTime = nullptr;
        CJ8UIBase* mark = nullptr;
        CJ8UIBase* area = nullptr;
        CJ8UIBase* icon = nullptr;  // null in an empty row
    };

    bool ReleaseAt(Point point);
    void FillRow(Row& row, const MailEntry& letter);
    void FillRow(Row& row, const EventMail& mail);
    void SetIcon(Row& row, size_t look);
    void MarkAll(bool marked);
    void ToggleMark(const Row& row);
    void OpenRow(size_t row);
    void DeleteMarked();
    void Write(const std::string& recipient = {});

    Tab m_tab = Tab::Letters;
    Pending m_refresh;  // of the list
    Pager m_pages{.perPage = static_cast<int>(kRowCount)};
    std::array<Row, kRowCount> m_rows;
    std::array<CJ8UIImage*, 5> m_looks{};  // of a row's icon
    CJ8UIBase* m_markAll = nullptr;
    CJ8UIBase* m_markOfOpened = nullptr;  // while it stands there only because that letter was opened
    CJ8UIBase* m_next = nullptr;
    CJ8UIBase* m_previous = nullptr;
    CJ8UIBase* m_deleteButton = nullptr;
    CJ8UIBase* m_lettersTab = nullptr;
    CJ8UIBase* m_eventsTab = nullptr;
    CJ8UIBase* m_eventsFrame = nullptr;
    CJ8UIBase* m_write = nullptr;
    CJ8UIString* m_timeTitle = nullptr;
    CJ8UIString* m_pageText = nullptr;
};
