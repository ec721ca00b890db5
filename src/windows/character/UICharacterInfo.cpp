/*
 * Runs the window with the player's equipment, values and figure, and its second page for the pet.
 * Tick drives it: FollowLook and ShowValuesOfPage take fresh snapshots of the player and redo the
 * figure or the values only where these differ from the last ones. ShowPage throws the stored
 * values away, so that the next comparison fills the page anew. The look toggles and stat points
 * merely send requests, and the display follows once the player's data has changed.
 */
#include "windows/character/UICharacterInfo.h"

#include "base/Changed.h"
#include "base/Clock.h"
#include "base/CodeSet.h"
#include "base/Text.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "engine/core/ScreenDraw.h"
#include "net/EntryWait.h"
#include "net/commands/GameCommands.h"
#include "net/commands/ItemCommands.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIManager.h"
#include "ui/Question.h"
#include "windows/character/UIChr_View.h"
#include "windows/character/UIMemorial.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/items/UIJewel.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemRequests.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

namespace
{
// These are positions in m_buttons, which Load binds by number and OnButton receives. The order
// therefore has to match the layout file.
enum Button
{
    kClose,
    kCalendar,
    kSwapWeapons,
    kLooks,
    kPage,
    kJewels,
};

constexpr int32_t kTipClose = 18;
constexpr int32_t kTipCalendar = 417;
constexpr int32_t kTipSwapWeapons = 221;
constexpr int32_t kTipJewels = 717;
constexpr int32_t kTipShowPet = 703;
constexpr int32_t kTipShowCharacter = 702;
constexpr int32_t kTipLooksPlain = 340;  // these two in the string table
constexpr int32_t kTipLooksChanged = 341;
constexpr int32_t kTextDaysBefore = 437;
constexpr int32_t kTextDaysAfter = 438;

constexpr int32_t kMessageAskPoints = 10133;
constexpr std::array<int32_t, 6> kStatNames{29, 30, 31, 379, 380, 381};

constexpr int32_t kLookSound = 9000;

// The numbers are sent to the server by SendLook.
enum class LookKind : uint8_t
{
    Costumes = 1,
    Hat = 2,
    Mask = 3,
};

struct LookToggle
{
    const char* id;
    LookKind kind;
    // Zero for hat and mask, which makes them drop out when OnLookToggle puts the mask together.
    uint8_t bit = 0;  // of the costume mask
};
// The position in this table is also the position in m_lookToggles.
constexpr LookToggle kLookToggles[] = {
    {"headview", LookKind::Hat},
    {"faceview", LookKind::Mask},
    {"decoheadview", LookKind::Costumes, 0x01},
    {"decofaceview", LookKind::Costumes, 0x02},
    {"decoarmorview", LookKind::Costumes, 0x04},
    {"decomunpaarmorview", LookKind::Costumes, 0x08},
    {"decobootsview", LookKind::Costumes, 0x10},
};

// The values of the fight that a point for each stat raises, by their labels. The last three count only
// later.
constexpr std::array<std::array<int, 4>, 6> kRaisedValues{
    {{1, 2, 5}, {3, 4, 6, 7}, {2, 4}, {1, 2, 3, 4}, {1, 2, 3, 4}, {1, 2, 3, 4}}};
// Also parts the two pools in PointsFor: stats 0 to 2 draw on the first, 3 to 5 on the second.
constexpr int kFirstLateStat = 3;
// The level has to be above this: at 100 the late stats raise nothing yet, at 101 they do.
constexpr int kLevelOfLateStats = 100;
constexpr Color kLabelColour = 0xFFFF8000;

bool SendLook(LookKind kind, uint8_t value)
{
    return SendCommand(Request(Command::ItemAction, ItemSub::Look).U8(static_cast<uint8_t>(kind)).U8(value));
}

bool IsLookOn(const LookToggle& toggle)
{
    const CMyPlayer& me = *g_pMyPlayer;
    switch (toggle.kind)
    {
    case LookKind::Hat: return me.m_bShowsHat;
    case LookKind::Mask: return me.m_bShowsMask;
    default: return (me.m_byCostumeMask & toggle.bit) != 0;
    }
}

// The two pools pay for three stats each.
int PointsFor(int stat)
{
    return g_pMyPlayer->m_info.statPoints[stat < kFirstLateStat ? 0 : 1];
}

// The pages' pictures lie below each other in one file.
void ShowPagePicture(const CJ8UIButton& button, bool pet)
{
    for (CJ8UIBase* child : button.GetChildren())
        if (auto* image = dynamic_cast<CJ8UIImage*>(child))
        {
            UVRect uv = image->GetUVRect();
            // The two slices meet at 0.210938. Only top and bottom are set, so left and right stay
            // as the layout has them.
            uv.top = pet ? 0.140625f : 0.210938f;
            uv.bottom = pet ? 0.210938f : 0.28125f;
            image->SetUVRect(uv);
        }
}
}  // namespace

bool CUICharacterInfo::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind = ChildBinder(*this, "CUICharacterInfo").Optional();
    m_titles = {bind.Text("String_0").Caption(""), bind.Text("String_1").Caption(""),
                bind.Text("String_2").Caption(""), bind.Text("String_3").Caption("")};
    m_calendarText = bind.Text("String_4").Caption("");
    m_buttons = bind.Buttons<6>("Button_%d").OnClick([this](int button) { OnButton(button); });
    bind.Button("Button_6").Hide();  // of the window for other players, which has the same layout
    bind.Image("Image_2").Hide();
    m_weaponFrame = bind.Image("Image_1");
    m_areas.Bind(bind);
    m_groups.Attach(*this, bind);

    for (size_t i = 0; i < kLookCount; ++i)
    {
        m_lookToggles[i] = bind.Button(kLookToggles[i].id).Hide().OnClick([this, i] { OnLookToggle(i); });
        // The check state alone tells whether a look is on, so each toggle needs pictures for it.
        m_lookToggles[i]->SetCheckStates(UIState::Down, UIState::Highlighted);
    }
    m_buttons[kLooks]->SetCheckStates(UIState::Down, UIState::Highlighted);

    const CharStatGroup& attributes = m_groups[StatGroups::kAttributes];
    // The position of a button is the number of its stat. It picks the pool and the name, and it
    // is what the server gets.
    for (int stat = 0; stat < std::ssize(attributes.buttons); ++stat)
        Listen(*attributes.buttons[static_cast<size_t>(stat)], UIMessage::Click,
               [this, stat] { StartPointEdit(stat); });
    // One edit field serves all the stats. StartPointEdit moves it to the button that was pressed
    // and notes the stat.
    m_pointEdit.Bind(*this, nullptr, *attributes.edits[0],
                     [this](const std::string& text) { ConfirmPoints(text); });

    m_buttons[kClose]->SetTooltipText(GetUIString(kTipClose));
    m_buttons[kCalendar]->SetTooltipText(GetUIString(kTipCalendar));
    m_buttons[kSwapWeapons]->SetTooltipText(GetUIString(kTipSwapWeapons));
    m_buttons[kJewels]->SetTooltipText(GetUIString(kTipJewels));

    m_view = &CUIChr_View::CreateIn(*bind.Image("Image_0"), bind.Control("Area_Chr_View")->GetRegion(),
                                    "CUICharacterInfo()");
    m_view->SetBackgroundFill(true, 0);
    m_view->SetPage(CharacterPage::Character);
    return true;
}

void CUICharacterInfo::SetVisible(bool visible)
{
    // Has to be read before the base class changes the visibility.
    const bool opens = visible && !IsVisible();
    CJ8UIBase::SetVisible(visible);
    // Without a view nothing has been bound yet, so the controls below must not be touched.
    if (!m_view)
        return;
    if (!visible)
    {
        m_pointEdit.End();
        m_view->SetVisible(false);
        return;
    }

    // Only a real opening folds the toggles away. A repeated call while the window is open leaves
    // them as they are.
    if (opens)
        ShowLookToggles(false);
    // While an item from some other kind of window is carried, the marked target is left as it is.
    if (!CUIItemWndBase::IsItemPicked() ||
        IsOneOf(CUIItemWndBase::s_iPickMode, PickMode::Bag, PickMode::SecondInventory))
        ShowEquipTarget(CUIItemWndBase::s_pPickedIcon.get());
    RefreshEquipSlots();

    // The transient page does not last: showing the window again leads back to the character.
    if (GetPage() == CharacterPage::Transient)
        SetPage(CharacterPage::Character);
    m_view->ShowMyCharacter();
    m_view->UpdatePet();
    m_view->SetVisible(true);
    // The view has just been brought up to date. Taking the snapshot here keeps the next Tick from
    // refreshing it a second time.
    m_look = Look::OfMyPlayer();
    ShowPage();
}

// ---- Pages

CharacterPage CUICharacterInfo::GetPage() const
{
    return m_view ? m_view->GetPage() : CharacterPage::Character;
}

void CUICharacterInfo::SetPage(CharacterPage page)
{
    if (m_view)
        m_view->SetPage(page);
}

void CUICharacterInfo::TogglePage()
{
    m_view->ResetCamera();
    // From any page but the character's, the button leads back to the character.
    SetPage(GetPage() == CharacterPage::Character ? CharacterPage::Pet : CharacterPage::Character);
    m_view->UpdatePet();
    ShowPage();
}

void CUICharacterInfo::ShowPage()
{
    const bool isPet = GetPage() == CharacterPage::Pet;
    ShowPagePicture(*m_buttons[kPage], isPet);
    m_buttons[kPage]->SetTooltipText(GetUIString(isPet ? kTipShowCharacter : kTipShowPet), true);
    // The field stands beside a button of the page being left.
    m_pointEdit.End();
    m_groups.LayOut(isPet ? StatGroups::Page::Pet : StatGroups::Page::Character);
    m_groups.ShowPointButtons(!isPet);
    m_groups.ClearValues();
    // Without stored values the comparison in ShowValuesOfPage must find a difference. Otherwise
    // the texts just cleared would stay empty until some value changed.
    m_values.reset();
    m_pet.reset();
    ShowValuesOfPage();
}

void CUICharacterInfo::ShowValuesOfPage()
{
    if (GetPage() == CharacterPage::Pet)
    {
        // When Changed reports a difference, it has already stored the new values in its first
        // argument, so that can be read at once.
        if (Changed(m_pet, PetValues::OfMyPet()))
            ShowPet(*m_pet, m_titles, m_groups);
    }
    else if (Changed(m_values, CharacterValues::OfMyPlayer()))
    {
        ShowValues(*m_values, m_titles, m_groups);
        // The stat counts along with the buttons. Stats of one pool become usable together.
        for (int stat = 0; CJ8UIButton * button : m_groups[StatGroups::kAttributes].buttons)
            button->SetUsable(PointsFor(stat++) > 0);
    }
}

void CUICharacterInfo::SetCalendarText(int days, bool show)
{
    m_calendarText->SetString(
        show ? fmt::format("{} {} {}", GetUIString(kTextDaysBefore), days, GetUIString(kTextDaysAfter)) : "");
    m_calendarText->SetVisible(show);
}

// ---- Buttons

void CUICharacterInfo::OnButton(int button)
{
    switch (button)
    {
    case kClose: return Close();
    case kCalendar:
        // An open memorial window is closed. Otherwise only its list is asked for, and nothing
        // opens here.
        if (g_pUIHandler->IsAnyVisible<CUIMemorial>())
            g_pUIHandler->HideExisting<CUIMemorial>();
        else
            SendCommand(Request(Command::Memorial, MemorialSub::List));
        return;
    case kSwapWeapons: return RequestOtherWeapon();
    // The click has changed the check state before this runs, so it already says what the player
    // wants.
    case kLooks: return ShowLookToggles(m_buttons[kLooks]->IsChecked());
    case kPage: return TogglePage();
    case kJewels: return ToggleJewels();
    }
}

void CUICharacterInfo::ToggleJewels()
{
    CUIJewel& jewels = *g_pUIHandler->GetUIJewel();
    jewels.PlaceNextTo(*this, ui_side::kLeft | ui_side::kTop);
    jewels.SetVisible(!jewels.IsVisible());
}

// ---- Looks

void CUICharacterInfo::ShowLookToggles(bool show)
{
    m_buttons[kLooks]->SetChecked(show);
    for (CJ8UIButton* toggle : m_lookToggles)
        toggle->SetVisible(show);
    SetLookToggles();
}

void CUICharacterInfo::SetLookToggles()
{
    for (size_t i = 0; i < kLookCount; ++i)
        m_lookToggles[i]->SetChecked(IsLookOn(kLookToggles[i]));
}

// The player changes when the server has agreed.
void CUICharacterInfo::OnLookToggle(size_t toggle)
{
    const LookToggle& look = kLookToggles[toggle];
    const bool shown = m_lookToggles[toggle]->IsChecked();
    if (look.kind != LookKind::Costumes)
    {
        // Hat and mask are sent one at a time as on or off, unlike the costume parts, which share
        // one mask.
        m_lookRequest = SendLook(look.kind, shown);
        return;
    }
    // Nothing is sent for a transformed player. The check mark that the click has set goes back in
    // FollowLook, as long as no request is out.
    if (g_pMyPlayer->IsTransformed())
        return;

    // With what earlier clicks have asked for and the server has yet to answer.
    uint8_t mask = g_pMyPlayer->m_byCostumeMask;
    // Each bit is set or cleared after its button. From a mask of 0x05, checking 0x02 and
    // unchecking 0x01 gives 0x06. Bits that no toggle stands for pass through unchanged.
    for (size_t i = 0; i < kLookCount; ++i)
    {
        const uint8_t bit = kLookToggles[i].bit;
        mask = static_cast<uint8_t>(m_lookToggles[i]->IsChecked() ? mask | bit : mask & ~bit);
    }
    m_lookRequest = SendLook(look.kind, mask);
    g_pMsgMgr->PlaySound(kLookSound);
}

void CUICharacterInfo::HideLookToggles(const ChildBinder& bind)
{
    for (const LookToggle& toggle : kLookToggles)
        bind.Button(toggle.id).Hide();
}

// Gathers what the figure depends on, so that one comparison tells whether it must be refreshed.
// Something that alters the figure but is missing here would not show until another part changes.
CUICharacterInfo::Look CUICharacterInfo::Look::OfMyPlayer()
{
    const CMyPlayer& me = *g_pMyPlayer;
    Look look{.headAndFace = {me.m_iHeadId, me.m_iFaceId},
              .weaponSlot = me.m_iActiveWeaponSlot,
              .costumeMask = me.m_byCostumeMask,
              .showsHat = me.m_bShowsHat,
              .showsMask = me.m_bShowsMask,
              .combatStance = me.m_bCombatStance};
    // The pieces are in the order of EquipAreas::Slots(). An empty slot keeps the default piece,
    // so taking an item off counts as a change too.
    for (size_t i = 0; i < look.pieces.size(); ++i)
    {
        const int slot = EquipAreas::Slots()[i];
        const ItemInstance* item = me.GetInvenItem(slot);
        const ItemTableRow* row = item ? ItemTable::Find(item->itemId) : nullptr;
        // A pet keeps other things in those bytes.
        if (row)
            look.pieces[i] = {item->itemId, item->appearanceId,
                              slot == item_slot::kPet ? 0 : GetOptionCount(*item, *row)};
    }
    return look;
}

void CUICharacterInfo::FollowLook()
{
    if (Changed(m_look, Look::OfMyPlayer()))
        m_view->RefreshMyLook();
    // While a request is out, the buttons keep what the player has clicked. Setting them back now
    // would undo the click on screen and also lose it for the mask that OnLookToggle builds from
    // them.
    if (!m_lookRequest.IsOut())
        SetLookToggles();
    // The frame moves only when another weapon becomes active. m_look can be read here because the
    // comparison above has filled it.
    if (Changed(m_framedSlot, m_look->weaponSlot))
        m_areas.Frame(*m_weaponFrame, m_look->weaponSlot);
    m_buttons[kLooks]->SetTooltipText(
        GetTableString(m_look->costumeMask == 0 ? kTipLooksPlain : kTipLooksChanged));
}

// ---- Points for the stats

void CUICharacterInfo::StartPointEdit(int stat)
{
    if (PointsFor(stat) <= 0)
        return;
    const CharStatGroup& group = m_groups[StatGroups::kAttributes];
    const CJ8UIButton& button = *group.buttons[static_cast<size_t>(stat)];
    // The field stands to the right of the button, with the width of string 9 between them: a
    // right edge at 100 and a width of 40 put it at 140.
    group.edits[0]->SetPos(button.GetRegion().right + group.strings[9]->GetWidth(), button.GetPos().y);
    m_editedStat = stat;
    m_pointEdit.Begin("");
}

void CUICharacterInfo::ConfirmPoints(const std::string& text) const
{
    // Text that is no number counts as zero and is dropped without a message, as is more than the
    // pool holds. The pool is looked at again because it may have changed since the field opened.
    const int points = ParseNumber<int>(text).value_or(0);
    if (points <= 0 || points > PointsFor(m_editedStat))
        return;

    const std::string& name = GetTableString(kStatNames[static_cast<size_t>(m_editedStat)]);
    // The stat and the points are copied into the answer, since m_editedStat may belong to another
    // stat by the time the player says yes.
    AskYesNo(*this, kMessageAskPoints, fmt::format("{}({})", name, text), [stat = m_editedStat, points] {
        Send(Request(Command::StatPoints, static_cast<uint8_t>(stat)).U16(static_cast<uint16_t>(points)));
    });
}

// A press anywhere else counts as Enter.
void CUICharacterInfo::EndPointEditOutside(Point point)
{
    const CharStatGroup& group = m_groups[StatGroups::kAttributes];
    const auto isUnderPointer = [point](const CJ8UIBase* control) { return control->IsIn(point); };
    // A press in the field itself goes on with typing, and one on a stat button is left to that
    // button's own handler.
    if (!m_pointEdit.IsOpen() || isUnderPointer(group.edits[0]) ||
        std::ranges::any_of(group.buttons, isUnderPointer))
        return;
    // The text is taken before the edit ends, while the field is sure to hold it.
    const std::string text = group.edits[0]->GetString();
    m_pointEdit.End();
    ConfirmPoints(text);
}

// Shows which values a point for the stat under the pointer would raise.
void CUICharacterInfo::BlinkRaisedValues()
{
    constexpr float kHalfPeriod = 0.2f;
    const auto& buttons = m_groups[StatGroups::kAttributes].buttons;
    // A hidden button does not count, so nothing blinks on the pet's page, where the point buttons
    // are hidden.
    const auto hovered = std::ranges::find_if(buttons, [](const CJ8UIButton* button) {
        return button->IsVisible() && g_pJ8UIManager->IsHovered(*button);
    });
    std::optional<int> stat;
    if (hovered != buttons.end())
        stat = static_cast<int>(hovered - buttons.begin());
    if (Changed(m_hoveredStat, stat))
    {
        // All seven labels go back to their colour, or one left while lit would stay white. The
        // clock starts anew, so each blinking begins unlit.
        m_groups.SetColors(StatGroups::kCombat, 1, 7, kLabelColour);
        m_hoveredSince = GetElapsedTime();
    }
    if (!stat || (*stat >= kFirstLateStat && g_pMyPlayer->GetLevel() <= kLevelOfLateStats))
        return;

    // One round takes 0.4 seconds, the second half of it lit: after 0.5 seconds the remainder is
    // 0.1 and the labels are unlit, after 0.7 it is 0.3 and they are white.
    const bool lit = std::fmod(GetElapsedTime() - m_hoveredSince, 2 * kHalfPeriod) >= kHalfPeriod;
    // Zeros only fill up the shorter lists.
    for (const int label : kRaisedValues[static_cast<size_t>(*stat)])
        if (label != 0)
            m_groups.SetColors(StatGroups::kCombat, label, label, lit ? kWhite : kLabelColour);
}

// ---- The control

bool CUICharacterInfo::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    auto* const icon = dynamic_cast<CUIItemIcon*>(sender);
    // A left press is handled even if the sender is no item icon, and the pointer is null then. A
    // right press needs an icon, and without one it goes to the base class.
    if (message == UIMessage::IconLeftPress)
        OnIconPress(icon);
    else if (message == UIMessage::IconRightPress && icon)
        OnIconRightPress(*icon);
    else
        return CJ8UIBase::ReceiveMessage(sender, message);
    return true;
}

MouseResult CUICharacterInfo::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // While items are being exchanged, the window takes no part in the mouse at all.
    if (!TakesMouse() || g_pUIHandler->IsAnyVisible<CUIItemExchange>())
        return kMouseIgnored;

    // Found before dragging, which needs to know whether a slot lies under the item. Render
    // outlines the same slot later.
    m_slotUnderItem = CUIItemWndBase::IsItemPicked() ? m_areas.SlotAt(point) : std::nullopt;
    CUIItemWndBase::DragPickedItem(point, m_slotUnderItem.has_value());
    m_groups.TakeWheel(point);
    // Comes before the base class, so that points typed so far are dealt with before the press
    // reaches another control.
    if (flags & mouse::kLeftPress)
        EndPointEditOutside(point);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUICharacterInfo::Tick()
{
    if (!IsVisible())
        return;
    // Comes first because it renews the figure and the toggles; the values below keep snapshots of
    // their own. Nothing is followed while the window is hidden, and SetVisible catches up when it
    // opens.
    FollowLook();
    ShowValuesOfPage();
    BlinkRaisedValues();
    CJ8UIBase::Tick();
}

void CUICharacterInfo::Render()
{
    constexpr Color kUnderItem = 0x22FFFFFF;
    constexpr int kTargetMargin = 2;
    if (!IsVisible())
        return;

    CJ8UIBase::Render();
    // The slot is renewed only by the mouse, and the item may have been put down since, so the
    // pick is checked again. Both outlines are drawn after the controls in order to lie on top.
    if (m_slotUnderItem && CUIItemWndBase::IsItemPicked())
        DrawRectOutline(m_areas.AreaOf(*m_slotUnderItem)->GetRegion(), kUnderItem);
    // Shrinking by a negative margin widens the frame by two pixels, which keeps it apart from the
    // outline of the slot under the item.
    if (m_target)
        DrawRectOutline(m_target->area->GetRegion().Shrunk(-kTargetMargin), m_target->color);
}
