/*
 * Runs a window with areas for embedded web pages and buttons that open a page in the separate web
 * page window. Showing it starts a clock in m_openedAt; Tick moves the pages along with the window
 * and, after a second, plays the loading frames for as long as that clock is set. ShowPages stops
 * the clock, and hiding destroys the pages.
 */
#include "windows/community/UIMunpaBoard.h"

#include "base/Changed.h"
#include "base/Clock.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/items/UIWebPage.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WebAddress.h"
#include "world/OwnGuild.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextButtons[] = {469, 492, 18};
constexpr int32_t kTextLabels[] = {307, 178, 178, 144, 307};
constexpr int kBoardPage = 12;
constexpr Size kPageSize{456, 210};
constexpr float kSecondsUntilLoading = 1;
constexpr float kFramesPerSecond = 60;
}  // namespace

bool CUIMunpaBoard::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMunpaBoard");
    m_areas = bind.Controls<kPageCount>("area_board_%d");
    m_loading = {bind.Controls<kFrameCount>("image_loding_%d").Hide(),
                 bind.Controls<kFrameCount>("image_loding_1_%d").Hide()};
    // The first buttons open pages counted from 12, so button 0 opens page 12. A button past the
    // last page closes the window.
    const auto buttons = bind.Buttons<4>("btn_%d").OnClick([this](int button) {
        if (button < static_cast<int>(kPageCount))
            OpenPage(kBoardPage + button);
        else
            SetVisible(false);
    });
    // There are three texts for four buttons; the last gets no text here.
    for (size_t i = 0; i < std::size(kTextButtons); ++i)
        buttons[i]->SetText(GetUIString(kTextButtons[i]));
    const auto labels = bind.Texts<std::size(kTextLabels)>("sz_%d");
    for (size_t i = 0; i < labels.size(); ++i)
        labels[i]->SetString(GetUIString(kTextLabels[i]));
    return true;
}

void CUIMunpaBoard::SetVisible(bool visible)
{
    // Without a portal nothing would ever load. The page itself says so.
    const bool hasPages = g_OwnGuild.id != OwnGuild::kNone && !GetWebSetting(web_setting::kPortal).empty();
    // Returns before the base class is told, so this window is not shown and the web page window
    // opens in its place.
    if (visible && !hasPages)
        return OpenPage(kBoardPage);

    if (visible)
        m_openedAt = GetElapsedTime();
    else
    {
        for (CWebCtrl& page : m_pages)
            page.Destroy();
        // The flag is cleared as it is read. The web page window is hidden only if it was opened
        // from here.
        if (std::exchange(m_hasOpenedPage, false))
            g_pUIHandler->HideExisting<CUIWebPage>();
    }
    CJ8UIBase::SetVisible(visible);
}

void CUIMunpaBoard::OpenPage(int kind)
{
    g_pUIHandler->GetUIWebPage()->OpenEventPage(kind);
    m_hasOpenedPage = true;
    // Hides the embedded pages and stops the loading clock too.
    ShowPages(false);
}

void CUIMunpaBoard::ShowPages(bool show)
{
    for (CWebCtrl& page : m_pages)
        page.Show(show);
    m_openedAt.reset();
}

void CUIMunpaBoard::Tick()
{
    if (!IsVisible())
        return;
    // Dying closes the window, and its pages with it.
    if (g_pMyPlayer->IsDyingOrDead())
        return SetVisible(false);

    // The pages do not follow the window by themselves, so they are moved whenever its position
    // changes.
    if (Changed(m_placedFor, GetPos()))
        PlacePages();
    if (m_openedAt && GetElapsedTime() - *m_openedAt > kSecondsUntilLoading)
        ShowLoading(GetElapsedTime() - *m_openedAt);
    CJ8UIBase::Tick();
}

void CUIMunpaBoard::PlacePages()
{
    for (size_t i = 0; i < kPageCount; ++i)
        m_pages[i].MoveTo(Rect::At(m_areas[i]->GetPos(), kPageSize));
}

// The frames come one after the other, and go together.
void CUIMunpaBoard::ShowLoading(float seconds)
{
    // The cycle has one step more than there are frames, and in that step all are hidden. With 8
    // frames, 1.5 seconds give 90, and 90 % 9 is 0: the first frame alone. Step 7 shows all eight,
    // step 8 none.
    const size_t last = ToInt<size_t>(seconds * kFramesPerSecond) % (kFrameCount + 1);
    for (const auto& frames : m_loading)
        for (size_t frame = 0; frame < kFrameCount; ++frame)
            frames[frame]->SetVisible(frame <= last && last < kFrameCount);
}
