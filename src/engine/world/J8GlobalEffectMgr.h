#pragma once

#include "base/Math.h"
#include "engine/core/J8Object.h"

#include <array>
#include <memory>

class CJ8GERain;
class CJ8GESnow;

// Rain and snow, which the sky's keys start and stop. One small cell of particles is simulated, and
// drawn in the camera's cell and the eight around it.
class CJ8GlobalEffectMgr : public CJ8Object
{
public:
    CJ8GlobalEffectMgr();
    ~CJ8GlobalEffectMgr() override;

    void Release() override;

    // Each fades in at a strength of 1 to 100, and fades the other out.
    void StartRain(int percent);
    void StartSnow(int percent);
    void StopAll(float fadeSeconds);

    // Follows g_CameraState, and deletes what has faded out.
    void Tick();
    // Leaves the device's states as they were.
    void Render();

    // Null when there is none.
    const CJ8GERain* GetRain() const { return m_rain.get(); }
    const CJ8GESnow* GetSnow() const { return m_snow.get(); }

private:
    void FollowCamera();

    std::array<Vector3, 9> m_cellCenters;
    std::unique_ptr<CJ8GERain> m_rain;
    std::unique_ptr<CJ8GESnow> m_snow;
};

// The manager that was made last, for as long as it lives.
inline CJ8GlobalEffectMgr* g_pGlobalEffectMgr = nullptr;
