#pragma once

#include "base/Color.h"
#include "ui/ScrolledPane.h"

#include <string_view>
#include <vector>

class ChildBinder;
class CJ8UIBase;
class CJ8UIButton;
class CJ8UIEdit;
class CJ8UIImage;
class CJ8UIString;

// A frame with what the layout puts on it. Nothing here is null.
struct CharStatGroup
{
    CJ8UIBase* container = nullptr;
    std::vector<CJ8UIString*> strings;
    std::vector<CJ8UIImage*> images;
    std::vector<CJ8UIButton*> buttons;
    std::vector<CJ8UIEdit*> edits;
};

// The five groups of values that both character windows scroll beside the equipment. They label themselves,
// and the windows fill in the values.
class StatGroups
{
public:
    // The groups, in their order.
    enum Group
    {
        kGauges,
        kAttributes,
        kCombat,
        kElements,
        kAgainstPlayers,
        kCount,
    };

    enum class Page
    {
        Character,
        Pet,  // without the last value of the fight
    };

    // For the window's Load.
    void Attach(CJ8UIBase& window, const ChildBinder& bind);
    void LayOut(Page page);
    // For the window's MouseProc.
    void TakeWheel(Point point) { m_pane.TakeWheel(point); }

    const CharStatGroup& operator[](Group group) const { return m_groups[group]; }
    CJ8UIString& Text(Group group, int index) const;
    // A colour of 0 leaves it as it is.
    void Set(Group group, int index, std::string_view text, Color color = 0) const;
    void SetColors(Group group, int first, int last, Color color) const;
    // With the tooltips.
    void Clear(Group group, int first, int last) const;
    void ClearValues() const;
    // The buttons that spend points.
    void ShowPointButtons(bool show) const;

private:
    void Bind(Group group, const ChildBinder& bind);
    void SetLabels(Group group) const;
    void Stack();

    std::array<CharStatGroup, kCount> m_groups;
    std::array<int, kCount> m_fileHeights{};
    std::array<Color, 4> m_lateLabelColours{};  // as the layout has them
    CJ8UIBase* m_area = nullptr;
    CJ8UIScrollBar* m_scrollBar = nullptr;
    ScrolledPane m_pane{ScrolledPane::Bar::Always};
};
