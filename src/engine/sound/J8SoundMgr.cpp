#include "engine/sound/J8SoundMgr.h"

#include "base/Unbuilt.h"

CJ8SoundMgr::CJ8SoundMgr()
{
    g_pSoundMgr = this;
}

CJ8SoundMgr::~CJ8SoundMgr()
{
    g_pSoundMgr = nullptr;
}

void CJ8SoundMgr::OpenDriver()
{
    UNBUILT();
}

void CJ8SoundMgr::Tick()
{
    UNBUILT();
}

int CJ8SoundMgr::PlaySound(std::string_view, const Vector3*)
{
    UNBUILT();
    return -1;
}

int CJ8SoundMgr::PlaySoundByID(int, const Vector3*)
{
    UNBUILT();
    return -1;
}

void CJ8SoundMgr::StopSound(int&)
{
    UNBUILT();
}

void CJ8SoundMgr::SetSFXVolume(float)
{
    UNBUILT();
}

void CJ8SoundMgr::SetBGMVolume(float)
{
    UNBUILT();
}

void CJ8SoundMgr::SetListenerPosition(const Vector3&)
{
    UNBUILT();
}

void CJ8SoundMgr::SetListenerOrientation(const Vector3&, const Vector3&)
{
    UNBUILT();
}
