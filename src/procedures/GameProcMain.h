#pragma once

#include "procedures/GameProc.h"

#include <string>

// The main game. It lasts the whole run: it is released when it is left, and built again by Init.
class CGameProcMain : public CGameProc
{
public:
    void Init() override;
    void Release() override;
    void OnCloseRequest();
    void OnWindowActivated();
    void ConnectZoneServer(const std::string& host, uint16_t port);
    void ChangeZoneTo(int zone, const Vector3& position);

    // Which set of game tables the chosen server is played with.
    uint8_t GetTableSet() const { return m_byTableSet; }
    void SetTableSet(uint8_t set) { m_byTableSet = set; }

    // Runs the three device steps: after a lost screen has come back (`reset`), or for a new display mode.
    void RebuildDeviceObjects(bool reset);
    bool IsDeviceLost() const { return m_deviceLost; }
    void SetDeviceLost(bool lost) { m_deviceLost = lost; }

    void SetReplyWait(float time);

private:
    void InvalidateDeviceObjects(bool reset);
    void ResetDevice(bool reset);
    void RestoreDeviceObjects(bool reset);

    uint8_t m_byTableSet = 0xFF;
    bool m_deviceLost = false;
};
