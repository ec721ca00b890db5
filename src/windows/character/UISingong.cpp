/*
 * Keeps a window in step with a skill book by comparing the book with a copy of what was last
 * shown. Tick and SetVisible call FollowBook, which on a difference runs Refresh and then stores
 * the new copy. Refresh first makes or drops icons and panels, then sets texts and buttons by
 * them. For the local player's book, the buttons send requests and leave the book as it is, so
 * their effect appears once the book itself changes. Another character's book is a constant copy
 * held by the window, and its request buttons are not bound.
 */
#include "windows/character/UISingong.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/TechniqueCommands.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIManager.h"
#include "ui/Question.h"
#include "ui/SubWindow.h"
#include "windows/character/UINewChosicInfo.h"
#include "windows/character/UISkillItem.h"
#include "windows/shell/OpenWithBag.h"
#include "windows/shell/UIHandler.h"

#include <fmt/format.h>

namespace
{
constexpr const char* kPanelLayoutFile = "UI\\ui_chosicinfo.uif";
constexpr int32_t kMessageForget = 19013;
constexpr int32_t kTextTitle = 395;
constexpr int32_t kTextFirstPointTip = 400;
constexpr int32_t kUITextFirstPoint = 68;

constexpr uint8_t kPassiveTechnique = 162;

// The caption comes from the UI strings and the tooltip from the string table, so the two numbers
// belong to different lists. A tooltip of 0 means none.
struct Label
{
    const char* id;
    int32_t uiText;
    int32_t tooltip = 0;
};

constexpr Label kLabels[] = {
    {"uitext_0", 214},
    {"string_0", 65},
    {"ui_add_point", 1025, 3063},
    {"ui_point_level", 1026, 3064},
    {"ui_total_point", 1027, 3065},
};

// Returns the text so that BindRow can show and hide it together with the row's other controls.
CJ8UIString* SetLabel(const ChildBinder& bind, const Label& label)
{
    CJ8UIString* text = bind.Optional().Text(label.id).Caption(GetUIString(label.uiText));
    if (label.tooltip != 0)
        text->SetTooltipText(GetTableString(label.tooltip));
    return text;
}

// White up to level 4, amber from 5 to 11, red from 12. Unlike the colours in the panels of
// skills, these don't depend on a maximum.
Color ArtLevelColour(int level)
{
    return level <= 4 ? kWhite : level <= 11 ? 0xFFD6AC02 : 0xFFFF0000;
}

// A technique that the table doesn't know counts as not passive.
bool IsPassive(int32_t techniqueId)
{
    const UkungTableRow* row = UkungTable::Find(techniqueId);
    return row && row->kind == kPassiveTechnique;
}

bool IsRow(int row)
{
    return row >= 0 && row < SkillBook::kTechniqueCount;
}

uint8_t Byte(int value)
{
    return static_cast<uint8_t>(value);
}
}  // namespace

// Refers to the global book itself, and IsOwn recognises the player's window by that address. The
// book held by the window stays unused.
CUISingong::CUISingong()
    : CJ8UIBase(Escape::Closes), m_book(g_SkillBook),
      m_onClose([] { g_pUIHandler->SetInfo(InfoButton::Singong, false); })
{}

// The reference is to the window's own copy, which works because that member is declared, and so
// initialised, before the reference. The copy is const, so after the first fill there is nothing
// more to follow.
CUISingong::CUISingong(SkillBook book, std::function<void()> onClose)
    : m_otherBook(std::move(book)), m_book(m_otherBook), m_onClose(std::move(onClose))
{}

CUISingong::~CUISingong() = default;

// ---- Loading

void CUISingong::Release()
{
    // The rows own the icons and panels, which go before the base class releases the rest.
    m_rows = {};
    m_artSlots = {};
    m_furySlots = {};
    // A null here tells FollowBook that there are no controls to write to.
    m_totalPoints = nullptr;
    CJ8UIBase::Release();
}

bool CUISingong::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUISingong");
    bind.Button("Button_Close").OnClick(m_onClose);
    for (int row = 0; row < SkillBook::kTechniqueCount; ++row)
        BindRow(bind, row);
    BindSlots(bind);
    BindLabels(bind);
    // Without this the buttons of another character's book would send requests about the local
    // player's.
    if (IsOwn())
        BindRequests();
    return true;
}

void CUISingong::BindRow(const ChildBinder& bind, int index)
{
    const auto id = [index](std::string_view pattern) { return ChildBinder::NumberedID(pattern, index); };
    constexpr int kKinds = TechniquePoints::kKindCount;

    Row& row = m_rows[index];
    row.area = bind.Control(id("Area_Mugong_%d"));
    row.passiveMark = bind.Control(id("PassiveImage_%d"));
    row.panelButton = bind.Button(id("Button_Chosic_%d")).OnClick([this, index] { OpenPanel(index); });
    row.removeButton = bind.Button(id("Button_Delete_%d"));
    row.pointButtons = bind.Buttons<kKinds>(id("Button_%d%d"));
    // One text more than there are kinds: the last one shows the points left to spend.
    row.pointTexts = bind.Texts<kKinds + 1>(id("String_Point_%d%d"));

    // Assigned and not appended, so that loading again starts a new list. RefreshRow shows or
    // hides everything in it at once.
    row.pointControls = {bind.Optional().Control(id("bg_%d"))};
    row.pointControls.insert(row.pointControls.end(), row.pointButtons.begin(), row.pointButtons.end());
    row.pointControls.insert(row.pointControls.end(), row.pointTexts.begin(), row.pointTexts.end());
    for (int kind = 0; kind < kKinds; ++kind)
    {
        // The row comes first and the kind second. Kind 1 of row 2 is string_21, with UI text 69
        // and tooltip 401. The string has to outlive the call, as the label only points into it.
        const std::string name = fmt::format("string_{}{}", index, kind);
        row.pointControls.push_back(
            SetLabel(bind, {name.c_str(), kUITextFirstPoint + kind, kTextFirstPointTip + kind}));
    }
}

// Areas and remove buttons are numbered through both groups, the arts first, so fury slot i is
// found at kCount + i. Only the arts have levels, and so buttons to change them.
void CUISingong::BindSlots(const ChildBinder& bind)
{
    constexpr int kCount = SkillBook::kSlotCount;
    const auto areas = bind.Controls<2 * kCount>("Area_Singong_%d");
    const auto removeButtons = bind.Buttons<2 * kCount>("Btn%d2");
    const auto raiseButtons = bind.Buttons<kCount>("Btn%d0");
    const auto lowerButtons = bind.Buttons<kCount>("Btn%d1");
    const auto levels = bind.Texts<kCount>("string_level_%d");
    for (int i = 0; i < kCount; ++i)
    {
        m_artSlots[i] = {{nullptr, areas[i], removeButtons[i]}, raiseButtons[i], lowerButtons[i], levels[i]};
        m_furySlots[i] = {nullptr, areas[kCount + i], removeButtons[kCount + i]};
    }
}

void CUISingong::BindLabels(const ChildBinder& bind)
{
    bind.Optional().Text("string_title").Caption(GetTableString(kTextTitle));
    for (const Label& label : kLabels)
        SetLabel(bind, label);

    m_lockImages = {{{bind.Control("img_lock0"), bind.Control("img_lock0_1")},
                     {bind.Control("img_lock1"), bind.Control("img_lock1_1")}}};
    m_totalPoints = bind.Text("string_total_point");
    m_addedPoints = bind.Text("string_add_point");
    m_pointLevel = bind.Text("string_point_level");
}

// The handlers capture only the row or slot and look up the id when clicked, so they stay right
// when the book changes.
void CUISingong::BindRequests()
{
    const auto onClick = [this](CJ8UIButton* button, const std::function<void()>& handler) {
        // Both messages are bound so that the second of two quick clicks counts as well, for
        // instance when spending several points in a row.
        for (const UIMessage message : {UIMessage::Click, UIMessage::SecondClick})
            Listen(*button, message, handler);
    };

    for (int row = 0; row < SkillBook::kTechniqueCount; ++row)
    {
        onClick(m_rows[row].removeButton, [this, row] { AskRemoveRow(row); });
        for (int kind = 0; kind < TechniquePoints::kKindCount; ++kind)
            onClick(m_rows[row].pointButtons[kind], [this, row, kind] { RequestPoint(row, kind); });
    }
    for (int slot = 0; slot < SkillBook::kSlotCount; ++slot)
    {
        onClick(m_artSlots[slot].raiseButton, [this, slot] { RequestSlotLevel(slot, true); });
        onClick(m_artSlots[slot].lowerButton, [this, slot] { RequestSlotLevel(slot, false); });
        onClick(m_artSlots[slot].removeButton,
                [this, slot] { AskRemoveSlot(SkillBook::CodeOfArtSlot(slot), m_book.arts[slot].id); });
        onClick(m_furySlots[slot].removeButton,
                [this, slot] { AskRemoveSlot(art_code::kFirstFury + slot, m_book.furyArts[slot].id); });
    }
}

UIPtr<CUISkillItem> CUISingong::CreateIcon(IconKind kind, int slot, const LearnedSkill& entry,
                                           CJ8UIBase& area)
{
    UIPtr<CUISkillItem> icon = MakeUI<CUISkillItem>();
    icon->SetSkill({.itemId = entry.id, .slot = static_cast<uint16_t>(slot)}, entry.level, kind);
    icon->learned = entry;
    icon->otherCharacter = !IsOwn();
    icon->SetParent(this);
    icon->SetPos(area.GetPos());
    icon->SetVisible(true);
    // Nothing has been shown yet during the first fill, so the icons flash only when they appear
    // later.
    if (m_shown)
        icon->Flash();
    return icon;
}

CUISkillItem* CUISingong::GetRowIcon(int row) const
{
    return IsRow(row) ? m_rows[row].icon.get() : nullptr;
}

CUINewChosicInfo* CUISingong::GetPanel(int row) const
{
    return IsRow(row) ? m_rows[row].panel.get() : nullptr;
}

// ---- Showing

void CUISingong::SetVisible(bool visible)
{
    // Brings the window up to date before it is seen. Hiding takes the panels along, and showing
    // the window again doesn't reopen them.
    if (visible)
        FollowBook();
    else
        for (const Row& row : m_rows)
            if (row.panel)
                row.panel->SetVisible(false);
    CJ8UIBase::SetVisible(visible);
}

void CUISingong::OpenPanel(int row)
{
    // A row without a technique has no panel. Otherwise the one open before is hidden first, so
    // that one panel shows at a time. Pressing the button of the open panel leaves it open.
    if (!m_rows[row].panel)
        return;

    if (m_openPanel)
        m_openPanel->SetVisible(false);
    m_openPanel = m_rows[row].panel.get();
    PlacePanel();
    m_openPanel->SetVisible(true);
}

void CUISingong::PlacePanel()
{
    m_openPanel->PlaceNextTo(*this, ui_side::kLeft | ui_side::kCentreY);
}

void CUISingong::MakeRoomForBag()
{
    const Point place = GetPos();
    KeepOffBag(*this);
    // A hidden panel needn't be moved, since OpenPanel places it anew.
    if (GetPos() != place && m_openPanel && m_openPanel->IsVisible())
        PlacePanel();
}

void CUISingong::Tick()
{
    FollowBook();
    CJ8UIBase::Tick();
}

void CUISingong::FollowBook()
{
    // The copy is empty at first and so differs from any book, which makes the first call after
    // loading fill the window.
    if (!m_totalPoints || m_shown == m_book)
        return;
    Refresh();
    // Stored only after Refresh, because CreateIcon uses the empty copy to tell the first fill
    // from a change.
    m_shown = m_book;
}

void CUISingong::Refresh()
{
    for (int row = 0; row < SkillBook::kTechniqueCount; ++row)
    {
        // The order matters: RefreshRow, and RefreshSlots further down, decide by the icons that
        // UpdateRow and UpdateArt have just made or dropped.
        UpdateRow(row);
        RefreshRow(row);
    }
    for (int slot = 0; slot < SkillBook::kSlotCount; ++slot)
    {
        UpdateArt(m_artSlots[slot], SkillBook::CodeOfArtSlot(slot), m_book.arts[slot]);
        UpdateArt(m_furySlots[slot], art_code::kFirstFury + slot, m_book.furyArts[slot]);
    }
    RefreshSlots();
    ShowPoints();
    // Lock level 0 shows both pairs of images, 1 only the second, and 2 or more neither.
    for (size_t lock = 0; lock < m_lockImages.size(); ++lock)
        for (CJ8UIBase* image : m_lockImages[lock])
            image->SetVisible(m_book.lockLevel <= lock);
}

// Icon and panel live as long as the row holds the same technique. Another id replaces both, and
// an id of 0 drops them, which makes GetPanel return null for the row.
void CUISingong::UpdateRow(int index)
{
    const LearnedTechnique& technique = m_book.techniques[index];
    Row& row = m_rows[index];
    if (technique.id == 0)
    {
        row.icon.reset();
        row.panel.reset();
        return;
    }

    if (!row.icon || row.icon->learned.id != technique.id)
    {
        row.icon = CreateIcon(IconKind::SkillEntry, index, {.id = technique.id}, *row.area);
        row.panel = OpenSubWindow<CUINewChosicInfo>(kPanelLayoutFile, GetAnchor(), m_book, index);
        row.panel->SetLayer(GetLayer());
    }
    row.icon->learned.points = technique.points;
    // Needed even when the technique is the same, because its skills or the points to spend may
    // have changed.
    row.panel->Refresh();
}

void CUISingong::UpdateArt(Slot& slot, int code, const LearnedSkill& art)
{
    if (art.id == 0)
        slot.icon.reset();
    else if (!slot.icon || slot.icon->learned.id != art.id)
        slot.icon = CreateIcon(IconKind::Shinkung, code, art, *slot.area);
    else if (std::exchange(slot.icon->learned.level, art.level) != art.level)
        slot.icon->Flash();
}

// The added points are the sum of the rows from 0 up to and including the level count: with a
// count of 2 and rows of 1, 1 and 2 points, it shows 4. If the table has no row for the count
// itself, both the sum and the point level show 0. A gap further down is merely skipped.
void CUISingong::ShowPoints()
{
    const UkungExpPlusRow* next = g_pTableMgr->ukungExpPlus.Find(m_book.levelCount);
    int64_t added = 0;
    for (int level = 0; next && level <= m_book.levelCount; ++level)
        if (const UkungExpPlusRow* step = g_pTableMgr->ukungExpPlus.Find(level))
            added += step->addedPoints;
    m_addedPoints->SetNumber(added);
    m_pointLevel->SetNumber(next ? next->pointLevel : 0);
    m_totalPoints->SetNumber(m_book.availablePoints);
}

void CUISingong::RefreshRow(int index)
{
    const Row& row = m_rows[index];
    const LearnedTechnique& technique = m_book.techniques[index];
    const bool passive = row.icon && IsPassive(technique.id);
    // Points already spent keep the controls in sight even when the allowance is 0. A passive
    // technique hides them in any case.
    const bool hasPoints = technique.allowance != 0 || technique.points.Total() != 0;

    row.passiveMark->SetVisible(passive);
    for (CJ8UIBase* control : row.pointControls)
        control->SetVisible(hasPoints && !passive);
    for (int kind = 0; kind < TechniquePoints::kKindCount; ++kind)
    {
        row.pointTexts[kind]->SetNumber(technique.points.Get(kind));
        row.pointButtons[kind]->SetUsable(technique.PointsLeft() > 0);
    }
    row.pointTexts.back()->SetNumber(technique.PointsLeft());
    // A technique can be removed only once all its skills are back at level 0. AskRemoveRow checks
    // the same again.
    row.removeButton->SetUsable(row.icon && technique.SumOfLevels() == 0);
    row.panelButton->SetUsable(row.icon != nullptr);
}

void CUISingong::RefreshSlots()
{
    for (int i = 0; i < SkillBook::kSlotCount; ++i)
    {
        const ArtSlot& slot = m_artSlots[i];
        const int level = m_book.arts[i].level;
        slot.raiseButton->SetUsable(slot.icon && m_book.availablePoints != 0);
        // Lowering needs a level above 0 and removing needs exactly 0, so an art has to be brought
        // down before it can go. A fury art has no such condition.
        slot.lowerButton->SetUsable(slot.icon && level > 0);
        slot.removeButton->SetUsable(slot.icon && level == 0);
        slot.levelText->SetVisible(slot.icon != nullptr);
        slot.levelText->SetNumber(level);
        slot.levelText->SetColor(ArtLevelColour(level));
        m_furySlots[i].removeButton->SetUsable(m_furySlots[i].icon != nullptr);
    }
}

// ---- Requests

void CUISingong::RequestPoint(int row, int kind)
{
    SendCommand(Request(Command::Technique, TechniqueSub::SpendPoint)
                    .U8(Byte(row))
                    .U8(Byte(kind))
                    .I32(m_book.techniques[row].id));
}

void CUISingong::RequestSlotLevel(int slot, bool raise)
{
    // The slot travels as its code, not its index, as it does in AskRemoveSlot.
    SendCommand(Request(Command::TechniqueEquip, raise ? TechniqueEquipSub::Raise : TechniqueEquipSub::Lower)
                    .U8(Byte(SkillBook::CodeOfArtSlot(slot))));
}

void CUISingong::AskRemoveRow(int row)
{
    const LearnedTechnique& technique = m_book.techniques[row];
    if (technique.id == 0 || technique.SumOfLevels() != 0)
        return;

    // The id is captured when the question is asked, so a yes is about the technique the player
    // saw, even if the row has changed since.
    AskYesNo(*this, kMessageForget, {}, [row, id = technique.id] {
        SendCommand(Request(Command::Technique, TechniqueSub::Remove).U8(Byte(row)).I32(id));
    });
}

// Serves arts and fury arts alike, told apart by the code. An empty slot asks nothing. Here the id
// is written before the code, while the request to remove a row has the row first.
void CUISingong::AskRemoveSlot(int code, int32_t id)
{
    if (id == 0)
        return;

    AskYesNo(*this, kMessageForget, {}, [code, id] {
        SendCommand(Request(Command::TechniqueEquip, TechniqueEquipSub::Remove).I32(id).U8(Byte(code)));
    });
}
