#pragma once

#include "ui/Blink.h"
#include "ui/J8UIBase.h"

#include <array>
#include <vector>

class CJ8UIImage;
class CJ8UIString;
class CUIMSNTalk;

// A small dock for talk windows that are minimised or have not been opened yet. It blinks when one of them
// has something new to say, and lists them when it is clicked.
class CUIMSNTalkCenter : public CJ8UIBase
{
public:
    void AddTalk(CUIMSNTalk& talk, bool blink);
    // For a talk window that may be hidden; a new one gets a place here.
    void AddLine(CUIMSNTalk& talk, std::string_view sender, std::string_view text, bool isNew);
    void RemoveTalk(const CUIMSNTalk& talk);
    void Clear();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase*, UIMessage) override { return true; }
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr size_t kRowCount = 9;

    struct Entry
    {
        UIRef<CUIMSNTalk> talk;
        bool marked = false;
    };

    Entry* FindEntry(const CUIMSNTalk& talk);
    size_t ShownCount() const { return std::min(m_entries.size(), kRowCount); }
    void OpenList();
    void CloseList();
    void ShowRows();
    void Highlight(size_t row);
    void Restore(size_t row);

    std::vector<Entry> m_entries;
    bool m_listOpen = false;
    size_t m_selected = 0;
    Blink m_blink;

    CJ8UIImage* m_button = nullptr;
    CJ8UIImage* m_mark = nullptr;
    CJ8UIImage* m_background = nullptr;
    CJ8UIImage* m_selection = nullptr;
    std::array<CJ8UIString*, kRowCount> m_rows{};
    std::array<CJ8UIImage*, kRowCount> m_rowMarks{};
};
