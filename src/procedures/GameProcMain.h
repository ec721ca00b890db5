#pragma once

#include "base/Geometry.h"
#include "base/Math.h"
#include "procedures/GameProc.h"

#include <optional>
#include <string>

class CHomingShotList;
class MainInput;
struct ZoneTableRow;

// Whose picture the first loading screen shows.
inline int g_iLoadingClassCode = 0;

// The main game. It lasts the whole run: it is released when it is left, and built again by Init.
class CGameProcMain : public CGameProc
{
public:
    CGameProcMain();
    ~CGameProcMain() override;

    // ---- Life (GameProcMain.cpp)

    // Builds the zone g_iEnterZoneID and all that outlasts a zone.
    void Init() override;
    void Release() override;
    bool ProcessPacket(ByteReader& packet) override;
    void OnWindowMove() override;

    void OnCloseRequest();
    void OnWindowActivated();
    void ConnectZoneServer(const std::string& host, uint16_t port);
    // On the same server, which places the player afterwards.
    void ChangeZoneTo(int zone);

    // Which set of game tables the chosen server is played with.
    uint8_t GetTableSet() const { return m_byTableSet; }
    void SetTableSet(uint8_t set) { m_byTableSet = set; }

    // Runs the three device steps: after a lost screen has come back (`reset`), or for a new display mode.
    void RebuildDeviceObjects(bool reset);
    bool IsDeviceLost() const { return m_deviceLost; }
    void SetDeviceLost(bool lost) { m_deviceLost = lost; }

    // ---- The zone (GameProcMainZone.cpp)

    void SetSkyClock(int hour, int minute, int second);

    // ---- The frame (GameProcMainFrame.cpp)

    void Tick() override;
    void Render() override;

    void PlayDialogueMusic(int soundId);
    void PlayDialogueMusicOnce(int soundId);
    // The height at which the local player's move has it now.
    float GetMoveHeight() const;

    // What the keys and the mouse do in the world.
    MainInput& Input() const { return *m_input; }

    bool m_bScreenShot = false;  // one is wanted of the next frame

private:
    struct Session;  // GameProcMainObjects.h
    struct Zone;

    void CreateZone();
    void CreateSession();
    void EnterZone();
    void FinishLoading();
    void ResetLights();
    void ReleaseZone();

    void InvalidateDeviceObjects(bool reset);
    void ResetDevice(bool reset);
    void RestoreDeviceObjects(bool reset);

    void LoadZone(const ZoneTableRow* zone);
    void LoadTerrainFull(const std::string& fileName);
    void LoadTerrain(const std::string& fileName);
    void ReloadTerrain(const ZoneTableRow& zone);
    void LoadSky(std::string_view stem);
    void ApplyViewRange(const ZoneTableRow* zone);

    void FollowOptions();
    void TickOthers();
    void UpdateCamera();
    void TickScenery();
    void TickCell();
    void TickTargetMarker();
    void TickMusic();
    void TickSkillArea();
    void TickFades();
    void TickCameraFade();
    void TickExitCountdown();
    void RenderWorld();
    void TakeScreenShot();

    std::unique_ptr<MainInput> m_input;
    std::unique_ptr<CHomingShotList> m_pHomingShots;

    std::unique_ptr<Session> m_session;
    std::unique_ptr<Zone> m_zone;

    struct SkyClock
    {
        int hour;
        int minute;
        int second;
    };
    std::optional<SkyClock> m_skyClock;  // as the server has told it last

    uint8_t m_byTableSet = 0xFF;
    bool m_bLoading = true;  // until the first zone of the run is there
    bool m_bLowTexture = false;
    bool m_bZoneViewRange = false;  // the zone, not the options, says how far one sees
    bool m_deviceLost = false;

    bool m_bFadeIdle = true;
    bool m_bFadeInRun = false;
};
