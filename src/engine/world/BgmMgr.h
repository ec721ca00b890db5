#pragma once

#include "base/Math.h"
#include "engine/core/J8FileObject.h"
#include "engine/fx/FXBundleList.h"
#include "engine/world/AreaMusic.h"

#include <vector>

// A rectangle of a zone with a music or an ambient effect of its own.
struct BgmArea
{
    // The border is outside.
    bool Contains(float x, float z) const { return first.x < x && x < last.x && first.y < z && z < last.y; }

    Vector2 first;  // x and z
    Vector2 last;
    AreaMusic music;
    std::string effectFile;
    // The default music plays on beside the area's, but the area's effect replaces the default one.
    bool keep = false;
};

// The area table of a zone (".bgi"): it plays the music and the effects of where the player stands.
class CBgmMgr : public CJ8FileObject
{
public:
    CBgmMgr();
    CBgmMgr(const CBgmMgr&) = delete;
    CBgmMgr& operator=(const CBgmMgr&) = delete;
    ~CBgmMgr() override;

    void Release() override;
    void ClearAreas();
    // A zone need not have the file: without it, or with a damaged one, the table is empty.
    bool Load(std::string_view fileName);
    bool Load(LoadContext& file) override;

    // With the player's position, before every Tick.
    void Update(const Vector3& position);
    // Only the effects, while other music plays.
    void UpdateEffects(const Vector3& position);
    void Tick();
    void Render() { m_effects.Render(); }

    // Each lasts until the next Update.
    void SilenceAreas();
    void PauseDefaultMusic() { m_defaultMusic.Pause(); }

    std::span<const BgmArea> GetAreas() const { return m_areas; }
    const AreaMusic& GetDefaultMusic() const { return m_defaultMusic; }
    const CFXBundleList& GetEffects() const { return m_effects; }

private:
    void UpdateMusic(const Vector3& position);

    std::vector<BgmArea> m_areas;
    AreaMusic m_defaultMusic;
    std::string m_defaultEffectFile;
    CFXBundleList m_effects;
};

// The table that was made last, for as long as it lives.
inline CBgmMgr* g_pBgmMgr = nullptr;
