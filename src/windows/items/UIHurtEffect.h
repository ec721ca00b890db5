#pragma once

#include "base/TimePoint.h"
#include "engine/sound/J8SoundMgr.h"
#include "ui/J8UIBase.h"

class CJ8UIImage;

// Pulses over the whole screen, with a heartbeat, while the player's body is overheated.
class CUIHurtEffect : public CJ8UIBase
{
public:
    ~CUIHurtEffect() override;

    void Start();
    void Stop();

    void Release() override;
    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags, Point, Point) override { return kMouseIgnored; }
    void Tick() override;
    void OnScreenResized() override;

private:
    void StopSound();

    CJ8UIImage* m_picture = nullptr;
    std::optional<TimePoint> m_phaseStart;
    bool m_rising = false;
    int m_sound = kNoSound;
};
