#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"
#include "world/player/SkillBook.h"

class CJ8UIButton;
class CJ8UIString;
class CUISkillItem;
class J8UIProgress;

// The skills of one technique, beside the skill book's window, which owns it and tells it of changes.
class CUINewChosicInfo : public CJ8UIBase
{
public:
    static constexpr int kCellCount = kSkillsPerUkung;

    // Only a panel of the local player's book sends requests and lets skills be picked up.
    CUINewChosicInfo(const SkillBook& book, int row);
    ~CUINewChosicInfo() override;

    // For five seconds. A negative cell only forgets the highlight.
    void Highlight(int cell, bool off);
    // Shows what the book now holds.
    void Refresh();

    // Null for an empty cell.
    CUISkillItem* GetIcon(int cell) const;

    void Release() override;
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    struct Cell
    {
        UIPtr<CUISkillItem> icon;
        CJ8UIBase* area = nullptr;
        CJ8UIBase* background = nullptr;
        CJ8UIString* levelText = nullptr;
        CJ8UIButton* raiseButton = nullptr;
        CJ8UIButton* lowerButton = nullptr;
    };

    bool IsOwn() const { return &m_book == &g_SkillBook; }
    void ShowPointRate();
    void UpdateIcon(int cell);
    void UpdateControls(int cell);
    void RequestLevel(int cell, bool raise);
    void OnIconPress(int cell, UIMessage message);

    const SkillBook& m_book;
    const LearnedTechnique& m_technique;
    const int m_row;

    std::vector<Cell> m_cells;  // empty until it is loaded
    J8UIProgress* m_rateBar = nullptr;
    CJ8UIString* m_rateText = nullptr;
    CJ8UIString* m_pointText = nullptr;
    std::optional<int> m_highlighted;
    TimePoint m_highlightTime;
};
