/*
 * Lets the player set drawing quality, drawing switches and a few sliders, each group driven by a
 * table whose order matches the arrays of controls. Showing the window copies the settings into
 * m_levels, m_on and the sliders. Clicks on levels and switches change those copies, which
 * SaveOptions writes back, whereas the sliders write to the option manager as they move. Hiding
 * the window drops what was not saved. The name switch has a second copy in the life entity
 * manager, so FollowNameSetting has to run after each path that may change it.
 */
#include "windows/character/UIGraphicOption.h"

#include "data/Texts.h"
#include "settings/OptionMgr.h"
#include "ui/ChildBinder.h"
#include "ui/Tabs.h"
#include "windows/character/UIOption.h"
#include "world/characters/LifeEntityMgr.h"

#include <cmath>

namespace
{
constexpr int32_t kTextTitle = 116;

// The label is a UI string, and the tip a table string.
struct Quality
{
    // The name pattern of the row's buttons; the number put into it is the level that the button
    // selects.
    std::string_view buttons;
    int32_t label;
    int32_t tip;
    int Options::*level;  // null for the textures, which are coarse or fine
    int byDefault;
};
constexpr Quality kQualities[] = {
    {"bglevel_%d", 119, 10000, &Options::sightLevel, 2},
    {"chrlevel_%d", 120, 10001, &Options::characterSightLevel, 2},
    {"buildinglevel_%d", 121, 10002, &Options::shapeLevel, 2},
    {"texturlevel_%d", 122, 10003, nullptr, 1},
    {"grasslevel_%d", 123, 10004, &Options::grassLevel, 1},
    {"afterimage_%d", 366, 10012, &Options::motionBlurLevel, 2},
};
// Textures know just the levels 0 and 1, so BindQualities turns off the third button of their row.
constexpr int kNoTextureLevel = 2;

struct Switch
{
    int32_t label;
    int32_t tip;
    bool Options::*value;
};
constexpr Switch kSwitches[] = {
    {124, 10005, &Options::voiceOn},          {6, 10019, &Options::showNames},
    {125, 10006, &Options::characterShadows}, {128, 10009, &Options::effects},
    {127, 10008, &Options::edgeTurning},      {1147, 3158, &Options::skillShaking},
};

// Positions run from 0 to maximum. The two functions must undo each other, or a slider would jump
// when the window is opened again.
struct Slider
{
    int32_t label;
    int32_t tip;
    int maximum;
    // For brightness, 0.1 reads as 10 + 1 = 11, and position 11 writes 0.1 again, so 0 to 20
    // covers -1.0 to 1.0. For contrast, 1.0 reads as 5, and 0 to 15 covers 0.5 to 2.0. Rounding
    // keeps a float just under a whole tenth from losing a step. A camera speed of 240 reads as
    // 120.
    int (*read)(const COptionMgr&);
    void (*write)(COptionMgr&, int position);
};
// Brightness and contrast go in tenths.
constexpr Slider kSliders[] = {
    {129, 10010, 20,
     [](const COptionMgr& o) { return 10 + static_cast<int>(std::lround(o.GetBrightness() * 10)); },
     [](COptionMgr& o, int position) { o.SetBrightness(static_cast<float>(position - 10) / 10); }},
    {130, 10011, 15,
     [](const COptionMgr& o) { return static_cast<int>(std::lround(o.GetContrast() * 10)) - 5; },
     [](COptionMgr& o, int position) { o.SetContrast(static_cast<float>(position + 5) / 10); }},
    {126, 10017, 35, [](const COptionMgr& o) { return o.GetBloom(); },
     [](COptionMgr& o, int position) { o.SetBloom(position); }},
    {349, 10018, 240, [](const COptionMgr& o) { return o.cameraSpeed - 120; },
     [](COptionMgr& o, int position) { o.cameraSpeed = position + 120; }},
};
constexpr size_t kColorSliders = 2;  // the first ones, which work in full screen only

// The bloom slider, with a maximum of 35, moves by 35 / 10 = 3 for a press, and the camera slider
// by 24. A maximum below 10 would give a step of 0.
constexpr int kPressesPerSlider = 10;  // beside its thumb

constexpr float kDefaultBrightness = 0.1f;
constexpr float kDefaultContrast = 1.0f;
constexpr int kDefaultBloom = 25;
constexpr int kDefaultCameraSpeed = 240;

constexpr uint8_t kDimmed = 125;
constexpr uint8_t kOpaque = 255;

void Describe(CJ8UIString& label, int32_t text, int32_t tip)
{
    label.SetString(GetUIString(text));
    label.SetTooltipText(GetTableString(tip));
}

// Copies the setting to where the names are drawn from. The manager may not exist yet, and then
// there is nothing to update.
void FollowNameSetting()
{
    if (g_pLifeEntityMgr)
        g_pLifeEntityMgr->m_bShowNames = g_pOptionMgr->showNames;
}
}  // namespace

bool CUIGraphicOption::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIGraphicOption");
    bind.Text("text_title").Caption(GetUIString(kTextTitle));
    bind.Button("button_close").OnClick([this] { SetVisible(false); });

    const auto buttons = bind.Buttons<4>("Ctrl_%d");
    buttons[0]->SetText(GetUIString(option_text::kDefaults));
    Listen(*buttons[0], UIMessage::Click, [this] { RestoreDefaults(); });
    buttons[1]->SetText(GetUIString(option_text::kApply));
    Listen(*buttons[1], UIMessage::Click, [this] { SaveOptions(); });
    BindWayOut(*this, *buttons[2], *buttons[3]);

    BindQualities(bind);
    BindSwitches(bind);
    BindSliders(bind);
    return true;
}

void CUIGraphicOption::BindQualities(const ChildBinder& bind)
{
    // The tables live in this file and the array sizes in the header; this check and the two like
    // it keep them equal.
    static_assert(std::size(kQualities) == kQualityCount);
    const auto labels = bind.Texts<kQualityCount>("text_Leveloption_%d");
    for (size_t i = 0; i < kQualityCount; ++i)
    {
        Describe(*labels[i], kQualities[i].label, kQualities[i].tip);
        // The quality index i is captured by value because the handler runs long after the loop
        // has ended.
        m_levelButtons[i] = bind.Buttons<kLevelCount>(kQualities[i].buttons).OnClick([this, i](int level) {
            SelectLevel(i, level);
        });
        if (!kQualities[i].level)
            m_levelButtons[i][kNoTextureLevel]->SetUsable(false);
    }
}

void CUIGraphicOption::BindSwitches(const ChildBinder& bind)
{
    static_assert(std::size(kSwitches) == kSwitchCount);
    const auto labels = bind.Texts<kSwitchCount>("text_Onoption_%d");
    m_boxes = bind.Controls<kSwitchCount>("baseimage_%d");
    m_ticks = bind.Controls<kSwitchCount>("checkimage_%d");
    bind.Controls<kSwitchCount>("baseimage_1_%d");
    for (size_t i = 0; i < kSwitchCount; ++i)
        Describe(*labels[i], kSwitches[i].label, kSwitches[i].tip);
}

void CUIGraphicOption::BindSliders(const ChildBinder& bind)
{
    static_assert(std::size(kSliders) == kSliderCount);
    const auto labels = bind.Texts<kSliderCount>("text_scrollbar_%d");
    // The handler gets the slider's index and looks up both the table entry and the control with
    // it, so kSliders must keep the order of the "Scroll_%d" controls.
    m_sliders =
        bind.GetAll<CJ8UIScrollBar, kSliderCount>("Scroll_%d").On(UIMessage::Scrolled, [this](int slider) {
            const auto index = static_cast<size_t>(slider);
            kSliders[index].write(*g_pOptionMgr, m_sliders[index]->GetCurrentPos());
        });
    for (size_t i = 0; i < kSliderCount; ++i)
    {
        Describe(*labels[i], kSliders[i].label, kSliders[i].tip);
        m_sliders[i]->SetRange(0, kSliders[i].maximum);
        m_sliders[i]->SetPageStep(kSliders[i].maximum / kPressesPerSlider);
    }
}

void CUIGraphicOption::SetVisible(bool visible)
{
    if (visible)
    {
        ReadFromSettings();
        for (size_t i = 0; i < kColorSliders; ++i)
        {
            // Looked up at each showing, so a change between window and full screen takes effect
            // when this window is next opened.
            m_sliders[i]->SetAlpha(g_pOptionMgr->windowed ? kDimmed : kOpaque);
            m_sliders[i]->SetEnabled(!g_pOptionMgr->windowed);
        }
    }
    else if (IsVisible())
    {
        // Dropping may turn the names back on or off, so the life entity manager is updated after
        // it and not before.
        g_pOptionMgr->DropChanges();
        FollowNameSetting();
    }
    CJ8UIBase::SetVisible(visible);
}

void CUIGraphicOption::ReadFromSettings()
{
    const COptionMgr& options = *g_pOptionMgr;
    // The textures have no level member; their coarse or fine setting serves as the level instead.
    for (size_t i = 0; i < kQualityCount; ++i)
        SelectLevel(i, kQualities[i].level ? options.*kQualities[i].level : options.fineTextures);
    for (size_t i = 0; i < kSwitchCount; ++i)
    {
        m_on[i] = options.*kSwitches[i].value;
        m_ticks[i]->SetVisible(m_on[i]);
    }
    for (size_t i = 0; i < kSliderCount; ++i)
        m_sliders[i]->SetCurrentPos(kSliders[i].read(options));
}

// Changes the copy and the marked button but not the option itself, so ReadFromSettings and a
// click can share it.
void CUIGraphicOption::SelectLevel(size_t quality, int level)
{
    m_levels[quality] = level;
    SelectTab(m_levelButtons[quality], level);
}

MouseResult CUIGraphicOption::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // A press toggles at most one switch, and it still goes on to the base class afterwards,
    // unlike one that is taken here.
    for (size_t i = 0; TakesMouse() && (flags & mouse::kLeftPress) && i < kSwitchCount; ++i)
    {
        // Visibility is asked of the box, not of the tick, because the tick is hidden while the
        // switch is off and could then never be turned on.
        if (!m_boxes[i]->IsVisible() || !m_ticks[i]->IsIn(point))
            continue;
        ToggleOption(i);
        break;
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIGraphicOption::ToggleOption(size_t index)
{
    m_on[index] = !m_on[index];
    m_ticks[index]->SetVisible(m_on[index]);
}

void CUIGraphicOption::SaveOptions()
{
    COptionMgr& options = *g_pOptionMgr;
    for (size_t i = 0; i < kQualityCount; ++i)
    {
        // A null level marks the textures, which are set through a call and not through a member.
        if (kQualities[i].level)
            options.*kQualities[i].level = m_levels[i];
        else
            options.SetTexture(m_levels[i]);
    }
    for (size_t i = 0; i < kSwitchCount; ++i)
        options.*kSwitches[i].value = m_on[i];
    // Must follow the loop above, which has just written showNames.
    FollowNameSetting();
    options.Save();
}

// Changes the option manager but does not save, so closing the window without "Apply" takes the
// defaults back.
void CUIGraphicOption::RestoreDefaults()
{
    COptionMgr& options = *g_pOptionMgr;
    for (const Quality& quality : kQualities)
    {
        if (quality.level)
            options.*quality.level = quality.byDefault;
        else
            options.SetTexture(quality.byDefault);
    }
    // The shaking belongs to the account.
    for (const Switch& entry : kSwitches)
        if (entry.value != &Options::skillShaking)
            options.*entry.value = true;
    options.SetBrightness(kDefaultBrightness);
    options.SetContrast(kDefaultContrast);
    options.SetBloom(kDefaultBloom);
    options.cameraSpeed = kDefaultCameraSpeed;
    FollowNameSetting();
    // Refills the copies that SaveOptions writes. A click on the shaking switch that was not
    // applied is lost here, since its old setting is read again.
    ReadFromSettings();
}
