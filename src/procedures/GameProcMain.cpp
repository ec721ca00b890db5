#include "procedures/GameProcMain.h"

#include "base/Unbuilt.h"

void CGameProcMain::Init()
{
    UNBUILT();
}

void CGameProcMain::Release()
{
    UNBUILT();
}

void CGameProcMain::OnCloseRequest()
{
    UNBUILT();
}

void CGameProcMain::OnWindowActivated()
{
    UNBUILT();
}

void CGameProcMain::ConnectZoneServer(const std::string&, uint16_t)
{
    UNBUILT();
}

void CGameProcMain::ChangeZoneTo(int, const Vector3&)
{
    UNBUILT();
}

void CGameProcMain::RebuildDeviceObjects(bool reset)
{
    InvalidateDeviceObjects(reset);
    ResetDevice(reset);
    RestoreDeviceObjects(reset);
}

void CGameProcMain::InvalidateDeviceObjects(bool)
{
    UNBUILT();
}

void CGameProcMain::ResetDevice(bool)
{
    UNBUILT();
}

void CGameProcMain::RestoreDeviceObjects(bool)
{
    UNBUILT();
}
