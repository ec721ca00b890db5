/*
 * Shows the play switches and the two volumes, and carries them between the controls and the
 * option manager. ReadFromSettings copies the settings into m_on, the ticks and the sliders
 * whenever the window is shown. A click changes just m_on and its tick until SaveOptions writes
 * them back, while a slider writes its volume straight away. The server keeps its own idea of
 * itemView, so the paths that may change that setting also call TellServer.
 */
#include "windows/character/UIGameOption.h"

#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/ItemCommands.h"
#include "settings/OptionMgr.h"
#include "ui/ChildBinder.h"
#include "windows/character/UIOption.h"

namespace
{
constexpr int32_t kTextTitle = 172;
constexpr int32_t kTextPlay = 173;
constexpr int32_t kTextSound = 140;
constexpr int32_t kTextEffects = 141;
constexpr int32_t kTextMusic = 142;

// A switch's index in kSwitches is also its index in m_on and m_ticks, and it decides where the
// row is drawn.
struct Switch
{
    int32_t label;
    bool Options::*value;
    bool byDefault;
};
constexpr Switch kSwitches[] = {
    {137, &Options::mouseMove, true},    {174, &Options::chatHelp, true},
    {139, &Options::tradePermit, true},  {443, &Options::pvpPermit, true},
    {444, &Options::omockPermit, true},  {498, &Options::autoCamera, false},
    {637, &Options::itemView, false},    {718, &Options::summonRefuse, false},
    {725, &Options::uiValueView, false},
};

constexpr int kRowsPerColumn = 7;
// Relative to the window's own position; Load adds the rows from here downwards, then to the
// right.
constexpr Point kFirstSwitch{31, 77};
constexpr Point kSwitchStep{133, 30};

constexpr int kLoudest = 10;
constexpr float kDefaultEffects = 1.0f;
constexpr float kDefaultMusic = 0.6f;

// A volume of 0.6 gives position 6. The cast cuts off the rest, so 0.55 gives 5.
int ToSlider(float volume)
{
    return static_cast<int>(volume * kLoudest);
}

// Whether others may look at what the player wears.
void TellServer()
{
    SendCommand(Request(Command::OtherItems, OtherItemsSub::Permit).U8(g_pOptionMgr->itemView));
}
}  // namespace

bool CUIGameOption::Load(LoadContext& file)
{
    // The header sizes m_on and m_ticks by kSwitchCount, so a new table entry must raise that
    // number too.
    static_assert(std::size(kSwitches) == kSwitchCount);
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIGameOption");
    const auto buttons = bind.Buttons<4>("Ctrl%d");
    buttons[0]->SetText(GetUIString(option_text::kDefaults));
    Listen(*buttons[0], UIMessage::Click, [this] { RestoreDefaults(); });
    buttons[1]->SetText(GetUIString(option_text::kApply));
    Listen(*buttons[1], UIMessage::Click, [this] { SaveOptions(); });
    BindWayOut(*this, *buttons[2], *buttons[3]);

    m_volumes = bind.GetAll<CJ8UIScrollBar, 2>("scroll_%d").On(UIMessage::Scrolled, [this](int slider) {
        SetVolumeFromSlider(slider);
    });
    for (CJ8UIScrollBar* volume : m_volumes)
    {
        volume->SetRange(0, kLoudest);
        volume->SetPageStep(1);
    }

    const ChildBinder labels = bind.Optional();
    labels.Text("String_title_0").Caption(GetUIString(kTextTitle));
    labels.Text("String_title_1").Caption(GetUIString(kTextPlay));
    labels.Text("String_title_2").Caption(GetUIString(kTextSound));
    labels.Text("String_Sound_0").Caption(GetUIString(kTextEffects));
    labels.Text("String_Sound_1").Caption(GetUIString(kTextMusic));
    for (int index = 0; index < static_cast<int>(kSwitchCount); ++index)
        AddOptionRow(labels, index);
    return true;
}

// Each is a copy of the four controls that the layout has for one.
void CUIGameOption::AddOptionRow(const ChildBinder& bind, int index)
{
    // Index 8 falls in column 1, row 1, so its corner is 31 + 133 = 164 across and 77 + 30 = 107
    // down from the window's position.
    const Point corner =
        GetPos() + kFirstSwitch +
        Point{kSwitchStep.x * (index / kRowsPerColumn), kSwitchStep.y * (index % kRowsPerColumn)};
    const auto copy = [&](std::string_view id, Point offset) -> CJ8UIBase& {
        CJ8UIBase& control = CreateCopy(*bind.Control(id).Hide());
        control.SetPos(corner + offset);
        return control;
    };
    copy("img_option_base_0", {0, 0});
    copy("img_option_base_1_0", {19, 0});
    // The tick is kept because it shows the state and is also the area that MouseProc tests for
    // clicks.
    m_ticks[static_cast<size_t>(index)] = &copy("image_Check_0", {4, 4});
    if (auto* label = dynamic_cast<CJ8UIString*>(&copy("string_option_0", {22, 5})))
        label->SetString(GetUIString(kSwitches[index].label));
}

void CUIGameOption::SetVisible(bool visible)
{
    // The controls are filled before the window appears. Hiding a window that is already hidden
    // must not drop anything, hence the test of IsVisible.
    if (visible)
        ReadFromSettings();
    else if (IsVisible())
        DropChanges();
    CJ8UIBase::SetVisible(visible);
}

void CUIGameOption::ReadFromSettings()
{
    for (size_t i = 0; i < kSwitchCount; ++i)
    {
        m_on[i] = g_pOptionMgr->*kSwitches[i].value;
        m_ticks[i]->SetVisible(m_on[i]);
    }
    m_volumes[0]->SetCurrentPos(ToSlider(g_pOptionMgr->GetSfxVolume()));
    m_volumes[1]->SetCurrentPos(ToSlider(g_pOptionMgr->GetBgmVolume()));
}

void CUIGameOption::DropChanges()
{
    // RestoreDefaults tells the server about itemView before anything is applied. If itemView was
    // on, the defaults turn it off and say so; dropping them turns it on again, and the server has
    // to hear that as well.
    const bool told = g_pOptionMgr->itemView;
    g_pOptionMgr->DropChanges();
    if (g_pOptionMgr->itemView != told)
        TellServer();
}

MouseResult CUIGameOption::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    // The index of the tick that was hit is the index of the switch, since both follow kSwitches.
    const auto hit =
        std::ranges::find_if(m_ticks, [point](const CJ8UIBase* tick) { return tick->IsIn(point); });
    if (!(flags & mouse::kLeftPress) || hit == m_ticks.end())
        return CJ8UIBase::MouseProc(flags, point, previous);
    ToggleOption(static_cast<size_t>(hit - m_ticks.begin()));
    return kMouseTaken;
}

void CUIGameOption::ToggleOption(size_t index)
{
    m_on[index] = !m_on[index];
    m_ticks[index]->SetVisible(m_on[index]);
}

void CUIGameOption::SetVolumeFromSlider(int slider)
{
    // Position 6 gives 0.6. The cast comes before the division, which would otherwise be done in
    // whole numbers and give 0 for anything below 10.
    const float volume =
        static_cast<float>(m_volumes[static_cast<size_t>(slider)]->GetCurrentPos()) / kLoudest;
    if (slider == 0)
        g_pOptionMgr->SetSfxVolume(volume);
    else
        g_pOptionMgr->SetBgmVolume(volume);
}

// The volumes are not copied here, because SetVolumeFromSlider has already put them into the
// option manager.
void CUIGameOption::SaveOptions()
{
    for (size_t i = 0; i < kSwitchCount; ++i)
        g_pOptionMgr->*kSwitches[i].value = m_on[i];
    g_pOptionMgr->Save();
    TellServer();
}

// Writes the defaults into the option manager without saving them, so they still need "Apply" to
// outlast the window.
void CUIGameOption::RestoreDefaults()
{
    for (const Switch& entry : kSwitches)
        g_pOptionMgr->*entry.value = entry.byDefault;
    g_pOptionMgr->SetSfxVolume(kDefaultEffects);
    g_pOptionMgr->SetBgmVolume(kDefaultMusic);
    TellServer();
    // Brings m_on up to date as well as the controls. Without it the next "Apply" would write the
    // old switches over the defaults.
    ReadFromSettings();
}
