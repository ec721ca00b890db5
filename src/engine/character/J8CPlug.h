/*
 * Joins a rigid mesh, a trail and an effects holder into one pooled carried thing. The owner
 * passes the mount's matrix at each draw, so the plug stores no world position.
 */
#pragma once

#include "base/Prefetch.h"
#include "engine/character/FXPlugHolder.h"
#include "engine/character/J8CPlugBase.h"
#include "engine/character/SwordTrail.h"
#include "engine/core/ObjectPool.h"

// A weapon, shield or other carried thing, with its trail and effects (".j8cplug").
class CJ8CPlug : public CJ8CPlugBase, public FXPlugHolder, public Pooled<CJ8CPlug, 50>
{
public:
    void Release() override;
    bool Load(LoadContext& file) override;
    void CopyTo(CJ8CPlug& target) const;

    SwordTrail& Trail() { return m_trail; }
    void SetTrailTexture(std::string_view fileName) { m_trail.SetTexture(fileName, GetResourceSet()); }

    void Prefetch() const
    {
        // One byte each: only the start of either object is asked for.
        PrefetchBytes(&Mesh(), 1);
        PrefetchBytes(&m_trail, 1);
    }
    void Render(const Matrix44& mount, float opacity, bool skipEffects = false);

private:
    SwordTrail m_trail;
};
