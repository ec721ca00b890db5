#pragma once

#include "ui/UIPtr.h"

class CUIClassChangeCover;

// What the windows do when a character, a label over its head, or the local player needs them.
class WorldHooks
{
public:
    WorldHooks();
    WorldHooks(const WorldHooks&) = delete;
    WorldHooks& operator=(const WorldHooks&) = delete;
    ~WorldHooks();

private:
    void BeginPromotion();
    void EndPromotion();

    UIPtr<CUIClassChangeCover> m_cover;
};
