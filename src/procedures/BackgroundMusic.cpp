/*
 * Swaps the looping background track and keeps its handle in g_iBgmHandle, so that the next call
 * can stop it.
 */
#include "procedures/BackgroundMusic.h"

#include "engine/sound/J8SoundMgr.h"
#include "procedures/GameProc.h"

void PlayBackgroundMusic(std::string_view fileName)
{
    g_pSoundMgr->StopSound(g_iBgmHandle);
    g_iBgmHandle = g_pSoundMgr->PlaySound(fileName);
    g_pSoundMgr->SetSoundLoopCount(g_iBgmHandle, true);
}
