#pragma once

#include "ui/UIPtr.h"

class CUIClassChangeCover;

// What the windows do when the local player falls, and when it is promoted.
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
