#pragma once

#include "ui/UIPtr.h"

class CUIClassChangeCover;

// The windows' part in g_PlayerHooks.
class PlayerScenes
{
public:
    PlayerScenes();
    PlayerScenes(const PlayerScenes&) = delete;
    PlayerScenes& operator=(const PlayerScenes&) = delete;
    ~PlayerScenes();

private:
    void BeginPromotion();
    void EndPromotion(bool completed);

    UIPtr<CUIClassChangeCover> m_cover;
};
