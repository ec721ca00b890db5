#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"
#include "windows/maps/UIMunpaUnLimitWar.h"
#include "windows/maps/UIZazaWarEnd.h"
#include "windows/maps/UIZazaWarStart.h"

#include <array>
#include <optional>

class CJ8UIString;
class CUIMineralScore;

// How a war between the two factions stands.
struct WarStatus
{
    struct Side
    {
        int32_t play = 0;
        int32_t number = 0;
        int32_t score = 0;
    };

    std::array<Side, 2> sides;
    int32_t time = 0;
};

// The state of the war at the top of the screen. It also owns the windows that a war opens, each of which is
// made anew for every showing.
class CUIZazaHome : public CJ8UIBase
{
public:
    CUIZazaHome();
    ~CUIZazaHome() override;

    // Also shows the window.
    void Update(const WarStatus& status);

    void ShowStartWindow(const WarAims& aims);
    // "Fight!", for two seconds.
    void ShowFightWindow();
    void ShowMineralScore();
    void UpdateMineralScore(int frame, int32_t score);
    bool HasMineralScore() const { return m_mineralScore != nullptr; }
    void ShowUnlimitedWar(const std::vector<UnlimitedWarRow>& rows);
    void SetUnlimitedWarTime(int32_t time);
    // Null while there is none.
    CUIMunpaUnLimitWar* GetMunpaUnLimitWar() const { return m_unlimitedWar.get(); }
    // Gives the window that the caller fills with a ranking.
    CUIZazaWarEnd& ShowResultWindow();
    void SetResultTitle(std::string_view text);

    void DestroyStartWindow() { m_start.reset(); }
    // The player has read it. False when there is none.
    bool CloseResult();
    void DestroyResultWindow() { m_result.reset(); }
    // The next report shows it again.
    void HideScore();
    // Of a war that is over, or that the player has left.
    void ForgetScore();

    void Release() override;
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;

private:
    struct SideTexts
    {
        CJ8UIString* play = nullptr;
        CJ8UIString* number = nullptr;
        CJ8UIString* score = nullptr;
        CJ8UIBase* scoreImage = nullptr;
    };

    void ShowScores(bool show);
    void StayBelowNotice();

    std::array<SideTexts, 2> m_sides;
    CJ8UIString* m_time = nullptr;
    int m_loadedTop = 0;

    UIPtr<CUIZazaWarStart> m_start;
    UIPtr<CJ8UIBase> m_fight;
    TimePoint m_fightShown;
    UIPtr<CUIZazaWarEnd> m_result;
    UIPtr<CUIMineralScore> m_mineralScore;
    UIPtr<CUIMunpaUnLimitWar> m_unlimitedWar;
    std::optional<int32_t> m_unlimitedWarTime;  // may be told before the window opens, or opens anew
};
