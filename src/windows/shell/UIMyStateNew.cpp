/*
 * Shows the local player's name, level and the health, mana, potency and fury bars, and keeps them
 * current by polling. Load binds the controls and empties m_shown; from then on Tick compares the
 * player with m_shown and rewrites a name, level or bar when it differs, while a loose fury is
 * redrawn on each visible Tick. A value text shows while its bar is pinned, or for one frame when
 * MouseProc finds the pointer on the bar and Render hides it again after drawing. MouseProc also
 * hands presses to the room menu, which belongs to the same class and stretches the window's
 * region.
 */
#include "windows/shell/UIMyStateNew.h"

#include "base/Changed.h"
#include "base/Clock.h"
#include "base/CodePage.h"
#include "data/Texts.h"
#include "settings/OptionMgr.h"
#include "ui/ChildBinder.h"
#include "ui/UIScreen.h"
#include "windows/character/UIFuryNew.h"
#include "windows/items/UIHurtEffect.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/RankTexts.h"
#include "world/player/MyPlayer.h"

#include <algorithm>
#include <fmt/format.h>

namespace
{
constexpr int32_t kTextPotency = 84;
constexpr int32_t kTextFury = 3028;

constexpr int kMaxPotency = 6'000'000;
constexpr int kHurtPotency = 4'200'000;
constexpr uint8_t kBarBackgroundAlpha = 83;

// On the small screen
constexpr int kSpaceBelow = 13;  // up to the pet's window or the strip of states
constexpr int kSmallFontHeight = 8;
constexpr int kSmallValueShift = -25;
constexpr size_t kLongestSmallName = 16;
constexpr size_t kCutNameLength = 12;

bool IsSmallScreen()
{
    return g_UIScreen.size.width == Options::kSmallWidth;
}

// Takes the control as far as scaling the screen takes the point.
void MoveLike(CJ8UIBase& control, Point point)
{
    // The offset is the way the point itself would go: with a ScaleX of 0.75, x 200 belongs at
    // 150, so the control moves by -50.
    control.MoveOffset(ToInt((g_UIScreen.ScaleX() - 1) * static_cast<float>(point.x)),
                       ToInt((g_UIScreen.ScaleY() - 1) * static_cast<float>(point.y)));
}
}  // namespace

bool CUIMyStateNew::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    ChildBinder bind(*this, "CUIMyStateNew");
    m_pTextLevel = bind.Text("Text_Level");
    m_pTextName = bind.Text("Text_Name");
    m_pImageBG = bind.Control("Image_BG");
    m_pTextValue = bind.Texts<kBarCount>("Text_Value_%d");
    m_pProgress = bind.GetAll<J8UIProgress, kBarCount>("Progress_%d");
    for (CJ8UIBase* background : bind.Controls<kBarCount>("bg_%d"))
        background->SetAlpha(kBarBackgroundAlpha);
    m_pFuryOnBar = bind.Progress("progress_furyon").Hide();
    m_pTextTitle = {bind.Text("Text_Title").Caption(GetTableString(kTextPotency)),
                    bind.Text("Text_Title2").Caption(GetTableString(kTextFury))};
    // Clear, at the end of Load, writes to the menu's controls, so they must be bound by then.
    BindMenu(bind);
    bind.Control("image_pk").Hide();

    m_pProgress[kPotency]->SetRange(0, kMaxPotency);
    m_pProgress[kFury]->SetRange(0, Fury::kFull);
    m_pProgress[kFury]->SetVisible(false);
    m_pFuryOnBar->SetRange(0, Fury::kFull);
    // Storing the option here keeps Tick from seeing a change until the option really changes.
    ShowAllValueTexts(m_showsValues = g_pOptionMgr->uiValueView);
    // Forgetting what was shown makes the next Tick with a player write the bars afresh. The
    // defaults of -1 differ even from a first reading of 0.
    m_shown = {};
    Clear();
    return true;
}

// The texts are moved one by one and keep their sizes, while Rescale shrinks the rest. The moves
// start from the present places, so a second call would move and shrink everything again.
void CUIMyStateNew::LayoutForScreen()
{
    if (!IsSmallScreen())
        return;

    for (CJ8UIString* title : m_pTextTitle)
    {
        title->SetFontHeight(kSmallFontHeight);
        MoveLike(*title, title->GetPos());
    }
    for (CJ8UIString* value : m_pTextValue)
    {
        value->SetFontHeight(kSmallFontHeight);
        // The shift comes before the scaling, and so is scaled too: at x 225 and a ScaleX of 0.5
        // the text goes to 200, then to 100.
        value->MoveOffset(kSmallValueShift, 0);
        MoveLike(*value, value->GetPos());
    }
    // Scaled by its centre, so that a text of unchanged size stays in the middle of its smaller
    // place.
    const Rect& level = m_pTextLevel->GetRegion();
    MoveLike(*m_pTextLevel, {(level.left + level.right) / 2, (level.top + level.bottom) / 2});
    MoveLike(*m_pTextName, m_pTextName->GetPos());

    // These have their places now, and keep their sizes. The frame takes the rest along.
    std::vector<CJ8UIBase*> placed{m_pTextLevel, m_pTextName};
    placed.insert(placed.end(), m_pTextTitle.begin(), m_pTextTitle.end());
    placed.insert(placed.end(), m_pTextValue.begin(), m_pTextValue.end());
    // Rescale would change these children as well, so their regions are noted before it and put
    // back after it.
    std::vector<Rect> places;
    std::ranges::transform(placed, std::back_inserter(places), &CJ8UIBase::GetRegion);
    Rescale(kUIScale, kUIScale);
    for (size_t i = 0; i < placed.size(); ++i)
        placed[i]->SetRegion(places[i]);
}

int CUIMyStateNew::GetFrameHeight() const
{
    // The window's own height would not do, as SetBottom changes it with the menu.
    return m_pImageBG->GetHeight() + kSpaceBelow;
}

void CUIMyStateNew::Tick()
{
    if (!IsVisible())
        return;

    CloseOutdatedMenu();
    if (Changed(m_showsValues, g_pOptionMgr->uiValueView))
        ShowAllValueTexts(m_showsValues);
    // The Update methods use the player without a check of their own.
    if (g_pMyPlayer)
    {
        UpdateName();
        UpdateLevel();
        UpdateValues();
    }
    CJ8UIBase::Tick();
}

void CUIMyStateNew::UpdateName()
{
    if (m_shown.name == g_pMyPlayer->GetName())
        return;

    m_shown.name = g_pMyPlayer->GetName();
    // Sizes are in bytes: a name of 17 is cut to at most 12 and gets three dots, 15 in all. A
    // cp949 character may take two bytes, hence Cut and no plain substr.
    if (IsSmallScreen() && m_shown.name.size() > kLongestSmallName)
        m_pTextName->SetString(std::string(cp949::Cut(m_shown.name, kCutNameLength)) + "...");
    else
        m_pTextName->SetString(m_shown.name);
}

void CUIMyStateNew::UpdateLevel()
{
    if (m_shown.level == g_pMyPlayer->GetLevel() && m_shown.characterClass == g_pMyPlayer->m_iClass)
        return;

    m_shown.level = g_pMyPlayer->GetLevel();
    m_shown.characterClass = g_pMyPlayer->m_iClass;
    m_pTextLevel->SetString(FormatLevelText(m_shown.level));
}

void CUIMyStateNew::UpdateValues()
{
    const CMyPlayer& me = *g_pMyPlayer;
    UpdatePoints(kHealth, {me.GetHP(), me.GetMaxHP(), me.m_iExtraHP});
    UpdatePoints(kMana, {me.GetMP(), me.GetMaxMP(), me.m_iExtraMP});
    UpdatePotency();
    UpdateFury();
}

void CUIMyStateNew::UpdatePoints(Bar bar, const Points& points)
{
    if (std::exchange(m_shown.points[bar], points) == points)
        return;

    m_pProgress[bar]->SetRange(0, points.maximum);
    // Added in 64 bits, so that the value and its extra cannot overflow an int.
    m_pProgress[bar]->SetValues(points.value, 0, 0, int64_t{points.value} + points.extra);
    m_pTextValue[bar]->SetString(fmt::format("{} / {}", points.value, points.maximum));
}

void CUIMyStateNew::UpdatePotency()
{
    const int potency = g_pMyPlayer->m_info.potency;
    if (std::exchange(m_shown.potency, potency) == potency)
        return;

    // 4,200,000 of 6,000,000 reads 70.00%, which is where the hurt effect begins. Each further
    // change at or above that calls Start again.
    const double share = static_cast<double>(potency) / kMaxPotency;
    m_pProgress[kPotency]->SetValues(potency);
    m_pTextValue[kPotency]->SetString(fmt::format("{:.2f}%", share * 100));
    if (potency >= kHurtPotency)
        g_pUIHandler->GetUIHurtEffect()->Start();
    else
        g_pUIHandler->GetUIHurtEffect()->Stop();
}

void CUIMyStateNew::UpdateFury()
{
    if (g_pMyPlayer->m_fury.IsLoose())
        return ShowLooseFury();

    // The values beyond full are the forms of a fury that is let loose.
    const int fury = std::clamp(g_pMyPlayer->m_iFuryState, 0, Fury::kFull);
    // A loose fury leaves m_shown.fury empty, which differs from any number, so the normal bar and
    // its text return on the first update after it.
    if (!Changed(m_shown.fury, fury))
        return;

    const bool full = fury == Fury::kFull;
    g_pUIHandler->GetUIFuryNew()->SetVisible(full);
    m_pFuryOnBar->SetValues(Fury::kFull);
    m_pFuryOnBar->SetVisible(full);
    m_pProgress[kFury]->SetValues(fury);
    m_pProgress[kFury]->SetVisible(!full);
    // The division rounds down, so 100 % appears only when the fury is full.
    m_pTextValue[kFury]->SetString(fmt::format("{} %", fury * 100 / Fury::kFull));
}

void CUIMyStateNew::ShowLooseFury()
{
    const Fury& fury = g_pMyPlayer->m_fury;
    // Only the first update of a loose fury can find a value here, be it 0, so the fury window is
    // hidden once and not on each frame.
    if (std::exchange(m_shown.fury, std::nullopt))
        g_pUIHandler->GetUIFuryNew()->SetVisible(false);
    m_pFuryOnBar->SetVisible(true);
    m_pTextValue[kFury]->SetString(fmt::format("{} ", ToInt(fury.SecondsLeft()) + 1));
    // The bar drains with time: with 3 of 12 seconds left it is a quarter full.
    m_pFuryOnBar->SetValues(ToInt(fury.SecondsLeft() * Fury::kFull / fury.Seconds()));
}

// ---- The value texts

void CUIMyStateNew::ShowAllValueTexts(bool on)
{
    // With false passed below, each text follows its pin alone. Pins set by clicking are lost
    // here.
    m_bPinned.fill(on);
    for (size_t bar = 0; bar < kBarCount; ++bar)
        SetValueTextVisible(bar, false);
}

void CUIMyStateNew::SetValueTextVisible(size_t bar, bool show)
{
    const bool visible = show || m_bPinned[bar];
    m_pTextValue[bar]->SetVisible(visible);
    // Only the last two bars have titles: bar 2 uses title 0, and bar 3 title 1.
    if (bar >= kPotency)
        m_pTextTitle[bar - kPotency]->SetVisible(visible);
    m_iHovered = show ? std::optional(bar) : std::nullopt;
}

// A text that is shown for the pointer lasts one frame.
void CUIMyStateNew::Render()
{
    CJ8UIBase::Render();
    // MouseProc has to ask for the text again before the next frame. A pinned one stays visible.
    if (m_iHovered)
        SetValueTextVisible(*m_iHovered, false);
}

MouseResult CUIMyStateNew::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse() || !IsIn(point))
        return CJ8UIBase::MouseProc(flags, point, previous);

    // Done before the press is matched, as the buttons may still be those of a room that has
    // changed since.
    CloseOutdatedMenu();
    if ((flags & mouse::kLeftPress) && OnMenuPress(point))
        return kMouseTaken;
    if ((flags & mouse::kRightPress) && m_bMenuOpen)
        Clear();
    else if (flags & mouse::kRightPress)
        OpenMenu();

    // With the option on, all texts are pinned already, so neither hovering nor clicking changes
    // them.
    for (size_t bar = 0; bar < kBarCount && !g_pOptionMgr->uiValueView; ++bar)
    {
        if (!m_pProgress[bar]->IsIn(point))
            continue;
        if (flags & mouse::kLeftPress)
            m_bPinned[bar] = !m_bPinned[bar];
        // Also after a click that takes the pin off, so the text stays until Render has drawn it
        // once more.
        SetValueTextVisible(bar, true);
        return kMouseTaken;
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}
