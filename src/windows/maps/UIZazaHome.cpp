/*
 * Shows the figures of both sides of a war and opens, places and closes the windows that go with
 * it. Load binds the texts that Update later fills, and Update is also what brings this window
 * back after it was hidden. The score windows take its place, so opening either one hides it.
 * HideScore keeps them for the next report, while ForgetScore destroys them together with the
 * remembered time. Tick closes the fight window and keeps this one clear of the notice.
 */
#include "windows/maps/UIZazaHome.h"

#include "base/Clock.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "ui/Attention.h"
#include "ui/ChildBinder.h"
#include "ui/SubWindow.h"
#include "windows/maps/UIMineralScore.h"
#include "windows/shell/UIAlramMsgNotice.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTipTime = 3134;
constexpr int32_t kPlayTips[] = {3132, 3136};
constexpr int32_t kNumberTips[] = {3133, 3135};
constexpr int32_t kScoreTips[] = {3137, 3138};

constexpr int kZoneWithScores = 249;
constexpr float kFightSeconds = 2;

// What a war shows in place of the state of the factions.
void PlaceAtTop(CJ8UIBase& window)
{
    window.SetPos((g_UIScreen.size.width - window.GetWidth()) / 2, 0);
    window.SetVisible(true);
}
}  // namespace

CUIZazaHome::CUIZazaHome() = default;

// The header only declares CUIMineralScore; its full type is known here, where the owning pointers
// are destroyed.
CUIZazaHome::~CUIZazaHome() = default;

void CUIZazaHome::Release()
{
    m_start.reset();
    m_result.reset();
    m_fight.reset();
    m_mineralScore.reset();
    m_unlimitedWar.reset();
    CJ8UIBase::Release();
}

bool CUIZazaHome::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIZazaHome");
    for (size_t i = 0; i < m_sides.size(); ++i)
    {
        // Play and number count their controls from 1 and the scores count from 0, so the first
        // side binds text_playdat1 and String_f0.
        m_sides[i] = {
            .play = bind.Text(fmt::format("text_playdat{}", i + 1)),
            .number = bind.Text(fmt::format("text_numdat{}", i + 1)),
            .score = bind.Optional().Text(fmt::format("String_f{}", i)).Hide(),
            .scoreImage = bind.Optional().Control(fmt::format("img_f{}", i)).Hide(),
        };
        m_sides[i].play->SetTooltipText(GetTableString(kPlayTips[i]));
        m_sides[i].number->SetTooltipText(GetTableString(kNumberTips[i]));
        m_sides[i].scoreImage->SetTooltipText(GetTableString(kScoreTips[i]));
    }
    m_time = bind.Text("text_time");
    m_time->SetTooltipText(GetTableString(kTipTime));
    // StayBelowNotice returns to this height, since its SetPos overwrites the one from the layout.
    m_loadedTop = GetRegion().top;
    return true;
}

void CUIZazaHome::SetVisible(bool visible)
{
    // The scores go with the window, so that a later Update decides by the zone whether to show
    // them again.
    if (!visible)
        ShowScores(false);
    CJ8UIBase::SetVisible(visible);
}

void CUIZazaHome::Update(const WarStatus& status)
{
    for (size_t i = 0; i < m_sides.size(); ++i)
    {
        m_sides[i].play->SetNumber(status.sides[i].play);
        m_sides[i].number->SetNumber(status.sides[i].number);
        m_sides[i].score->SetNumber(status.sides[i].score);
    }
    m_time->SetNumber(status.time);
    // The zone is looked at only when the window goes from hidden to visible; a report to a
    // visible window changes the figures alone.
    if (IsVisible())
        return;

    SetVisible(true);
    ShowScores(g_pMyPlayer->GetZoneId() == kZoneWithScores);
}

void CUIZazaHome::ShowScores(bool show)
{
    for (const SideTexts& side : m_sides)
    {
        side.score->SetVisible(show);
        side.scoreImage->SetVisible(show);
    }
}

void CUIZazaHome::Tick()
{
    // m_fight is tested first because m_fightShown means nothing before a fight window was opened.
    if (m_fight && GetElapsedTime() - m_fightShown > kFightSeconds)
        m_fight.reset();
    if (IsVisible())
        StayBelowNotice();
    CJ8UIBase::Tick();
}

void CUIZazaHome::StayBelowNotice()
{
    const CJ8UIBase* notice = g_pUIHandler->IfVisible<CUIAlramMsgNotice>();
    SetPos(GetPos().x, notice ? notice->GetRegion().bottom : m_loadedTop);
}

// ---- The windows of a war

void CUIZazaHome::ShowStartWindow(const WarAims& aims)
{
    m_start = OpenSubWindow<CUIZazaWarStart>("UI\\ui_zeltwar_start.uif");
    CentreOnScreen(*m_start);
    m_start->SetAims(aims);
    m_start->SetVisible(true);
}

void CUIZazaHome::ShowFightWindow()
{
    m_fight = OpenSubWindow("UI\\ui_zeltwar_fight.uif");
    CentreOnScreen(*m_fight);
    m_fight->SetVisible(true);
    m_fightShown = GetElapsedTime();
}

CUIZazaWarEnd& CUIZazaHome::ShowResultWindow()
{
    // The score windows go first, and a time kept for this unlimited war must not reach the next
    // one.
    ForgetScore();
    m_result = OpenSubWindow<CUIZazaWarEnd>("UI\\ui_zeltwar_end.uif", UIAnchor::Middle);
    CentreOnScreen(*m_result);
    m_result->SetVisible(true);
    g_Attention.Renew(*m_result);
    return *m_result;
}

// The server waits for that, and then takes the player out of the war.
bool CUIZazaHome::CloseResult()
{
    // A refusal sends nothing and keeps the window, so the click can be repeated.
    if (!m_result || !g_Attention.CouldRead(*m_result))
        return false;
    Send(Request(Command::Portal, 0));
    DestroyResultWindow();
    return true;
}

void CUIZazaHome::SetResultTitle(std::string_view text)
{
    if (m_result)
        m_result->SetTitleText(text);
}

void CUIZazaHome::ShowMineralScore()
{
    SetVisible(false);
    m_mineralScore = OpenSubWindow<CUIMineralScore>("UI\\ui_mineralscore.uif");
    PlaceAtTop(*m_mineralScore);
}

void CUIZazaHome::UpdateMineralScore(int frame, int32_t score)
{
    // After ForgetScore there is no window, and a late report does not open one; that is left to
    // ShowMineralScore.
    if (!m_mineralScore)
        return;
    m_mineralScore->Update(frame, score);
    m_mineralScore->SetVisible(true);
}

void CUIZazaHome::ShowUnlimitedWar(const std::vector<UnlimitedWarRow>& rows)
{
    SetVisible(false);
    m_unlimitedWar = OpenSubWindow<CUIMunpaUnLimitWar>("UI\\ui_muhanwar.uif", UIAnchor::CentreX);
    m_unlimitedWar->SetRows(rows);
    // A time that came before this window is applied now; otherwise it would be missing until the
    // next SetUnlimitedWarTime.
    if (m_unlimitedWarTime)
        m_unlimitedWar->SetTime(*m_unlimitedWarTime);
    PlaceAtTop(*m_unlimitedWar);
}

void CUIZazaHome::SetUnlimitedWarTime(int32_t time)
{
    m_unlimitedWarTime = time;
    if (!m_unlimitedWar)
        return;
    m_unlimitedWar->SetTime(time);
    m_unlimitedWar->SetVisible(true);
}

void CUIZazaHome::HideScore()
{
    if (m_mineralScore)
        m_mineralScore->SetVisible(false);
    if (m_unlimitedWar)
        m_unlimitedWar->SetVisible(false);
}

void CUIZazaHome::ForgetScore()
{
    m_mineralScore.reset();
    m_unlimitedWar.reset();
    m_unlimitedWarTime.reset();
}
