/*
 * Binds the controls of five groups from a window's layout, moves them into one scrolled pane and
 * stacks them when they outgrow it. The table kPlans drives this: how many controls a group has,
 * which texts label it and on which row each string stands. Attach must run before the other
 * methods, as they reach through the pointers it fills. LayOut then switches between the character
 * and the pet page, and the windows write their values by group and string number.
 */
#include "windows/character/StatGroups.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"

#include <fmt/format.h>

#include <numeric>
#include <span>

namespace
{
constexpr int kRowHeight = 17;
constexpr int kGroupGap = 3;
constexpr int kStepsPerRange = 5;

// The labels that are coloured for a promoted character.
constexpr int kFirstLateLabel = 5;
constexpr int kLastCombatLabel = 7;
constexpr int kLastCombatValue = 14;

// Strings that stand below each other.
struct TextColumn
{
    // A last below first makes an empty column, as {0, -1, 0} does in the plans. String i stands
    // on row + i - first.
    int first;
    int last;
    int row;
};

struct Plan
{
    int strings;
    int32_t header;
    std::array<int32_t, 8> labels;  // ids of UI strings, from string 1 on
    std::array<TextColumn, 4>
        columns;  // the header and the labels, the values, and two that change with them
    int firstHidden;
    int images = 0;
    int buttons = 0;
    int edits = 0;
};

constexpr int32_t kTextAttack = 49;
constexpr int32_t kTextDefence = 51;

// The columns of a plan together have to cover its strings from 0 to the count less one, or Stack
// would leave some behind. In the second plan string 10 stands on row 2, and so does its bonus,
// string 17.
constexpr std::array<Plan, StatGroups::kCount> kPlans{{
    {16, 23, {678, 679, 680, 685, 38}, {{{0, 5, 0}, {6, 10, 1}, {11, 15, 1}, {0, -1, 0}}}, 11},
    {23,
     68,
     {41, 43, 44, 45, 42, 46, 47, 48},
     {{{0, 8, 0}, {9, 16, 1}, {17, 19, 2}, {20, 22, 6}}},
     17,
     2,
     6,
     1},
    {21, kTextAttack, {49, 50, 51, 52, 53, 54, 780}, {{{0, 7, 0}, {8, 14, 1}, {15, 20, 1}, {0, -1, 0}}}, 15},
    {19, 700, {59, 55, 57, 60, 56, 58}, {{{0, 6, 0}, {7, 12, 1}, {13, 18, 1}, {0, -1, 0}}}, 13},
    {19, 738, {49, 50, 51, 52, 924, 925}, {{{0, 6, 0}, {7, 12, 1}, {13, 18, 1}, {0, -1, 0}}}, 13},
}};

template <class T>
std::vector<T*> BindAll(const ChildBinder& bind, std::string_view name, int group, int count)
{
    std::vector<T*> controls;
    controls.reserve(static_cast<size_t>(count));
    // The index in the vector is the last number of the control's name: string 9 of group 1 is
    // StringGroup_1_9.
    for (int i = 0; i < count; ++i)
        controls.push_back(bind.Get<T>(fmt::format("{}Group_{}_{}", name, group, i)));
    return controls;
}

template <class T>
void MoveInto(CJ8UIBase& parent, std::span<T* const> controls)
{
    for (T* control : controls)
        control->SetParent(&parent);
}

template <class T>
void MoveBy(int dy, std::span<T* const> controls)
{
    for (T* control : controls)
        control->MoveOffset(0, dy, true);
}
}  // namespace

void StatGroups::Attach(CJ8UIBase& window, const ChildBinder& bind)
{
    const ChildBinder optional = bind.Optional();
    m_area = optional.Control("Area_Status_Wheel");
    m_scrollBar = optional.ScrollBar("Scrollbar");
    // The pane has to be attached before the loop, because Bind moves the controls into its
    // content.
    m_pane.Attach(window, *m_area, *m_scrollBar, 1);
    for (int group = 0; group < kCount; ++group)
        Bind(static_cast<Group>(group), optional);
    // Read before the first LayOut, which writes these colours back; the other way round, labels 5
    // to 8 would get zeros.
    for (int i = 0; Color & colour : m_lateLabelColours)
        colour = Text(kAttributes, kFirstLateLabel + i++).GetColor();
    LayOut(Page::Character);
}

void StatGroups::Bind(Group group, const ChildBinder& bind)
{
    const Plan& plan = kPlans[group];
    CharStatGroup& bound = m_groups[group];
    bound.container = bind.Control(fmt::format("ImageGroup_{}", static_cast<int>(group)));
    bound.strings = BindAll<CJ8UIString>(bind, "String", group, plan.strings);
    bound.images = BindAll<CJ8UIImage>(bind, "Image", group, plan.images);
    bound.buttons = BindAll<CJ8UIButton>(bind, "Button", group, plan.buttons);
    bound.edits = BindAll<CJ8UIEdit>(bind, "Edit", group, plan.edits);
    // LayOut shortens the fight group for a pet, so it needs the original height to start from.
    m_fileHeights[group] = bound.container->GetHeight();

    CJ8UIBase& content = m_pane.Content();
    bound.container->SetParent(&content);
    MoveInto<CJ8UIString>(content, bound.strings);
    MoveInto<CJ8UIImage>(content, bound.images);
    MoveInto<CJ8UIButton>(content, bound.buttons);
    MoveInto<CJ8UIEdit>(content, bound.edits);
    for (CJ8UIEdit* edit : bound.edits)
        edit->SetVisible(false);
    SetLabels(group);
}

void StatGroups::SetLabels(Group group) const
{
    const Plan& plan = kPlans[group];
    std::string header = "- " + GetUIString(plan.header);
    if (group == kCombat)
        header += " / " + GetUIString(kTextDefence);
    Set(group, 0, header);

    const TextColumn& labels = plan.columns[0];
    for (int i = 1; i <= labels.last; ++i)
        Set(group, i, GetUIString(plan.labels[static_cast<size_t>(i - 1)]));
    // Text that the layout put into the value strings goes. Those from firstHidden on also stay
    // out of sight until a caller shows them.
    Clear(group, labels.last + 1, plan.strings - 1);
    for (int i = plan.firstHidden; i < plan.strings; ++i)
        Text(group, i).SetVisible(false);
}

void StatGroups::LayOut(Page page)
{
    const CharStatGroup& combat = m_groups[kCombat];
    const bool isPet = page == Page::Pet;
    // One row, measured between the last two values. It comes off the stored height, not the
    // present one, so repeated calls don't add up: 140 with a row of 17 gives 123 each time.
    const int lastRow =
        isPet ? Text(kCombat, kLastCombatValue).GetPos().y - Text(kCombat, kLastCombatValue - 1).GetPos().y
              : 0;
    combat.container->SetSize(combat.container->GetWidth(), m_fileHeights[kCombat] - lastRow);
    Text(kCombat, kLastCombatLabel).SetVisible(!isPet);
    if (isPet)
        Clear(kCombat, kLastCombatValue, kLastCombatValue);
    for (int i = 0; const Color colour : m_lateLabelColours)
        Text(kAttributes, kFirstLateLabel + i++).SetColor(colour);
    for (CJ8UIImage* line : m_groups[kAttributes].images)
        line->SetVisible(!isPet);

    const int height = std::accumulate(m_groups.begin(), m_groups.end(), 0, [](int sum, const auto& group) {
        return sum + group.container->GetHeight() + kGroupGap;
    });
    if (height > m_area->GetHeight())
        Stack();
    m_pane.SetContentHeight(height);
    // A fifth of the range, but at least 1, since a range below 5 would divide down to 0.
    m_scrollBar->SetStep(std::max(1, m_scrollBar->GetMaxPos() / kStepsPerRange));
}

// One below the other, from the place of the first on.
void StatGroups::Stack()
{
    int top = m_groups[kGauges].container->GetPos().y;
    for (int number = 0; number < kCount; ++number)
    {
        const CharStatGroup& group = m_groups[static_cast<size_t>(number)];
        // Images, buttons and edits move as far as their container and so keep their place in it,
        // while strings are set by row and keep only their x. With the top at 50, string 10 of the
        // attributes lands at 50 + 17 * 2 = 84.
        const int moved = top - group.container->GetPos().y;
        group.container->MoveOffset(0, moved, true);
        MoveBy<CJ8UIImage>(moved, group.images);
        MoveBy<CJ8UIButton>(moved, group.buttons);
        MoveBy<CJ8UIEdit>(moved, group.edits);
        for (const TextColumn& column : kPlans[static_cast<size_t>(number)].columns)
            for (int i = column.first; i <= column.last; ++i)
            {
                CJ8UIString& text = Text(static_cast<Group>(number), i);
                text.SetPos(text.GetPos().x, top + kRowHeight * (column.row + i - column.first));
            }
        top += group.container->GetHeight() + kGroupGap;
    }
}

CJ8UIString& StatGroups::Text(Group group, int index) const
{
    // at() throws for a number past the bound strings, and for a negative one, which becomes a
    // huge size_t.
    return *m_groups[group].strings.at(static_cast<size_t>(index));
}

void StatGroups::Set(Group group, int index, std::string_view text, Color color) const
{
    CJ8UIString& string = Text(group, index);
    string.SetString(text);
    if (color != 0)
        string.SetColor(color);
}

void StatGroups::SetColors(Group group, int first, int last, Color color) const
{
    for (int i = first; i <= last; ++i)
        Text(group, i).SetColor(color);
}

void StatGroups::Clear(Group group, int first, int last) const
{
    for (int i = first; i <= last; ++i)
    {
        CJ8UIString& text = Text(group, i);
        text.SetString("");
        text.SetTooltipText("");
    }
}

void StatGroups::ClearValues() const
{
    // Starts after the last label, so the header and the labels keep their texts.
    for (int group = 0; group < kCount; ++group)
        Clear(static_cast<Group>(group), kPlans[group].columns[0].last + 1, kPlans[group].strings - 1);
}

void StatGroups::ShowPointButtons(bool show) const
{
    // The attributes are the one group whose plan has buttons.
    for (CJ8UIButton* button : m_groups[kAttributes].buttons)
        button->SetVisible(show);
}
