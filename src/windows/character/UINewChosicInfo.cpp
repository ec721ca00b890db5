/*
 * Draws the skills of one technique as a grid of cells and turns clicks on them into requests.
 * Load binds the controls and makes the cells, then Refresh reads the book by reference and brings
 * icons, level texts and buttons in line with it. Nothing here changes the book: RequestLevel only
 * sends, and the result shows at a Refresh after the book has changed. Icon presses arrive through
 * ReceiveMessage and either light up a cell for a while or pick the skill up in the state shared
 * with the item windows.
 */
#include "windows/character/UINewChosicInfo.h"

#include "base/Clock.h"
#include "base/CodeSet.h"
#include "base/Math.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/TechniqueCommands.h"
#include "ui/ChildBinder.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UISkillItem.h"
#include "windows/items/UIItemWndBase.h"

#include <fmt/format.h>

#include <cmath>

namespace
{
constexpr int32_t kTextExperience = 162;
constexpr int32_t kTextTitle = 396;
constexpr int32_t kTextPoints = 397;
constexpr int32_t kUITextHint = 214;

constexpr const char* kLockedLayout = "ui\\notuseskillitem.uif";
constexpr Color kHighlightColour = 0xFF00FF00;
constexpr float kHighlightSeconds = 5;

// White below half the maximum, amber from there on, red at the maximum. With a maximum of 10,
// levels 0 to 4 are white, 5 to 9 amber and 10 red. The half is rounded down, so with 11 amber
// also starts at 5.
Color LevelColour(const LearnedSkill& skill)
{
    if (skill.level < skill.maxLevel / 2)
        return kWhite;
    return skill.level < skill.maxLevel ? 0xFFD6AC02 : 0xFFCF0000;
}

// How far it is from one point to the next, in per cent. The n-th point is earned at 2000 n².
float PointRate(int64_t experience)
{
    // Worked example: 10000 experience is 5 whole steps, whose root cut to a whole number is 2
    // points. The span then runs from 8000 to 18000, and the result is 20 per cent.
    constexpr int64_t kStep = 2000;
    experience = std::max<int64_t>(experience, 0);
    const int64_t wholeSteps = experience / kStep;
    const double earned = std::trunc(std::sqrt(static_cast<double>(wholeSteps)));
    const auto low = static_cast<float>(earned * earned * kStep);
    const auto high = static_cast<float>((earned + 1) * (earned + 1) * kStep);
    // For very large values both ends can round to the same float, and the check then avoids a
    // division by zero.
    return high > low ? (static_cast<float>(experience) - low) * 100 / (high - low) : 0;
}
}  // namespace

// The book and the technique are kept as references, so the book must outlive the panel, and
// Refresh sees changes without being handed them.
CUINewChosicInfo::CUINewChosicInfo(const SkillBook& book, int row)
    : m_book(book), m_technique(book.techniques.at(row)), m_row(row)
{}

CUINewChosicInfo::~CUINewChosicInfo() = default;

void CUINewChosicInfo::Release()
{
    // An empty list of cells is what marks the panel as not loaded: GetIcon then returns null and
    // Refresh does nothing.
    m_cells.clear();
    m_highlighted.reset();
    CJ8UIBase::Release();
}

bool CUINewChosicInfo::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUINewChosicInfo");
    const auto areas = bind.Controls<kCellCount>("Area_%d");
    const auto backgrounds = bind.Controls<kCellCount>("Image_Slot_%d");
    const auto levels = bind.Texts<kCellCount>("String_%d");
    // The buttons are numbered in pairs, the even one to raise and the odd one to lower. Button 5
    // lowers the skill of cell 2.
    const auto buttons = bind.Buttons<2 * kCellCount>("Button_Inc_%d").OnEachClick([this](int button) {
        RequestLevel(button / 2, button % 2 == 0);
    });
    m_cells.clear();
    for (int cell = 0; cell < kCellCount; ++cell)
        m_cells.push_back({nullptr, areas[cell], backgrounds[cell], levels[cell], buttons[2 * cell],
                           buttons[2 * cell + 1]});

    m_rateBar = bind.Progress("Progress_PointRate");
    m_rateBar->SetRange(0, 100);
    m_rateText = bind.Text("String_PointRate");
    m_pointText = bind.Text("String_Point");
    bind.Text("String_Title").Caption(GetTableString(kTextTitle));
    bind.Text("String_Point_Title").Caption(GetTableString(kTextPoints));
    bind.Optional().Text("uitext_0").Caption(GetUIString(kUITextHint));
    bind.Button("Button_Close").OnClick([this] { SetVisible(false); });
    return true;
}

void CUINewChosicInfo::Highlight(int cell, bool off)
{
    CUISkillItem* icon = GetIcon(cell);
    if (icon)
        icon->SetImageColor(off ? kWhite : kHighlightColour);

    // Switching off also has to work when the icon has gone in the meantime. Without the
    // comparison with the cell, the highlight would never be forgotten and Tick would try again
    // each time. Switching on an empty cell changes nothing.
    if (cell < 0 || (off && (icon || m_highlighted == cell)))
        m_highlighted.reset();
    else if (icon)
    {
        m_highlighted = cell;
        m_highlightTime = GetElapsedTime();
    }
}

// ---- Showing

CUISkillItem* CUINewChosicInfo::GetIcon(int cell) const
{
    return cell >= 0 && cell < std::ssize(m_cells) ? m_cells[cell].icon.get() : nullptr;
}

void CUINewChosicInfo::ShowPointRate()
{
    const float rate = PointRate(m_book.experience);
    m_rateText->SetString(fmt::format("{} {:.2f}%", GetTableString(kTextExperience), rate));
    m_rateBar->SetValues(ToInt(rate));
    m_pointText->SetNumber(m_book.availablePoints);
}

void CUINewChosicInfo::Refresh()
{
    if (!m_cells.empty())
        ShowPointRate();
    // The icon comes first, because UpdateControls shows or hides the cell's controls by whether
    // there is an icon. Before Load there are no cells, and the loop doesn't run.
    for (int cell = 0; cell < std::ssize(m_cells); ++cell)
    {
        UpdateIcon(cell);
        UpdateControls(cell);
    }
}

// Keeps the icon as long as the skill's id stays the same, and makes a new one when it differs. An
// id of 0, or one that the skill table doesn't know, leaves the cell empty.
void CUINewChosicInfo::UpdateIcon(int cell)
{
    const LearnedSkill& skill = m_technique.skills[cell];
    const SkillTableRow* row = skill.id != 0 ? SkillTable::Find(skill.id) : nullptr;
    UIPtr<CUISkillItem>& icon = m_cells[cell].icon;
    if (!row)
    {
        icon.reset();
        return;
    }

    if (!icon || icon->learned.id != skill.id)
    {
        icon = MakeUI<CUISkillItem>();
        icon->SetSkill({.itemId = skill.id, .slot = static_cast<uint16_t>(cell)}, skill.level,
                       IconKind::Skill);
        icon->otherCharacter = !IsOwn();
        icon->learned.unlocked = true;  // as its picture has it
        icon->SetParent(this);
        icon->SetPos(m_cells[cell].area->GetPos());
        // Refresh also runs while the panel is hidden, so a new icon takes the panel's present
        // state.
        icon->SetVisible(IsVisible());
    }
    // Only a change of the lock swaps the picture. A new icon counts as unlocked, so a locked
    // skill gets its locked layout right here.
    if (icon->learned.unlocked != skill.unlocked)
        icon->ShowLayout(skill.unlocked ? row->iconFile : kLockedLayout);
    // The old state is needed to see what changed. A new cool-down takes precedence, so a level
    // gained in the same refresh doesn't flash, and a lowered level never does.
    const LearnedSkill before = std::exchange(icon->learned, skill);
    if (before.coolDown != skill.coolDown)
        icon->delay.SetState(OverlayOf(skill.coolDown));
    else if (skill.level > before.level)
        icon->Flash();
}

void CUINewChosicInfo::UpdateControls(int cell)
{
    const LearnedSkill& skill = m_technique.skills[cell];
    const Cell& controls = m_cells[cell];
    for (CJ8UIBase* control :
         std::initializer_list<CJ8UIBase*>{controls.area, controls.background, controls.levelText,
                                           controls.raiseButton, controls.lowerButton})
        control->SetVisible(controls.icon != nullptr);

    controls.levelText->SetNumber(skill.level);
    controls.levelText->SetColor(LevelColour(skill));
    // Another character's panel still shows the buttons, but unusable. In the player's own,
    // raising also needs a point to spend and a skill that isn't mastered.
    const bool changeable = IsOwn() && skill.unlocked;
    controls.raiseButton->SetUsable(changeable && m_book.availablePoints > 0 && !skill.IsMastered());
    controls.lowerButton->SetUsable(changeable && skill.level > 0);
}

void CUINewChosicInfo::SetVisible(bool visible)
{
    // Showing or hiding the panel drops a picked skill, whichever window it came from.
    if (CUIItemWndBase::s_iPickMode == PickMode::Skill)
        CUIItemWndBase::CancelPickedItem();
    for (const Cell& cell : m_cells)
        if (cell.icon)
            cell.icon->SetVisible(visible);

    if (visible)
        Refresh();
    else if (m_highlighted)
        Highlight(*m_highlighted, true);
    CJ8UIBase::SetVisible(visible);
}

void CUINewChosicInfo::Tick()
{
    if (IsVisible() && m_highlighted && GetElapsedTime() - m_highlightTime > kHighlightSeconds)
        Highlight(*m_highlighted, true);
    CJ8UIBase::Tick();
}

// ---- Input

MouseResult CUINewChosicInfo::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;
    // While a message box is in the way, the panel swallows the mouse over itself, so that nothing
    // beneath it reacts.
    if (IsMessageInTheWay() && IsHit(point))
        return kMouseTaken;

    if (CUIItemWndBase::IsItemPicked())
        CUIItemWndBase::s_pPickedIcon->SetCenter(point.x, point.y);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

bool CUINewChosicInfo::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    if (IsMessageInTheWay())
        return true;

    // Clicks reach the handlers bound in Load only while nothing is held. With an item in hand
    // they go to the loop instead, where OnIconPress ignores them, so the level buttons do nothing
    // until it is put down.
    if (IsOneOf(message, UIMessage::Click, UIMessage::SecondClick) && !CUIItemWndBase::IsItemPicked())
        CJ8UIBase::ReceiveMessage(sender, message);
    else
        for (int cell = 0; cell < std::ssize(m_cells); ++cell)
            if (sender && sender == GetIcon(cell))
                OnIconPress(cell, message);
    return true;
}

// A right press highlights the cell, unless something is held or a highlight is still running. A
// left press drops what is held, or else picks up the skill if it is the player's own, unlocked,
// at its minimum level for use and not a fury skill.
void CUINewChosicInfo::OnIconPress(int cell, UIMessage message)
{
    const bool holding = CUIItemWndBase::IsItemPicked();
    if (message == UIMessage::IconRightPress && !holding && !m_highlighted)
        Highlight(cell, false);
    if (message != UIMessage::IconLeftPress)
        return;

    const LearnedSkill& skill = m_technique.skills[cell];
    const SkillTableRow* row = SkillTable::Find(skill.id);
    if (holding)
        CUIItemWndBase::CancelPickedItem();
    else if (IsOwn() && row && skill.unlocked && skill.level >= row->minUseLevel && !IsFurySkill(*row))
        CUIItemWndBase::PickUpItem(GetIcon(cell), PickMode::Skill);
}

// The level is checked again before sending, but the points to spend are looked at only in
// UpdateControls. The request names the skill by its row and cell, not by its id.
void CUINewChosicInfo::RequestLevel(int cell, bool raise)
{
    const LearnedSkill& skill = m_technique.skills[cell];
    if (IsOwn() && (raise ? skill.level < skill.maxLevel : skill.level > 0))
        Send(Request(Command::Technique, raise ? TechniqueSub::RaiseSkill : TechniqueSub::LowerSkill)
                 .U8(static_cast<uint8_t>(m_row))
                 .U8(static_cast<uint8_t>(cell)));
}
