#pragma once

#include "engine/core/J8Transform.h"
#include "platform/gfx/RenderState.h"

// A light's values, and where on the device it goes.
struct LightInfo : gfx::Light
{
    // The light has no place of its own: CJ8LightRegistry::ApplyNear finds it one.
    static constexpr int kNoIndex = -1;

    // A directional light that is on, with 0.7 of its colour as its ambient.
    void SetDirectional(int lightIndex, const Vector3& lightDirection, const ColorF& color);

    int index = kNoIndex;
    bool on = false;
};

// Every light is known to CJ8LightRegistry for as long as it lives.
class CJ8Light : public CJ8Transform
{
public:
    CJ8Light();
    CJ8Light(const CJ8Light&) = delete;
    CJ8Light& operator=(const CJ8Light&) = delete;
    ~CJ8Light() override;

    void Release() override;
    bool Load(LoadContext& file) override;

    using CJ8Transform::PosSet;
    void PosSet(const Vector3& position) override;
    // Places the light's matrix, and its position on the device, within its owner.
    void ReCalcMatrix() override;

    LightInfo& Info() { return m_info; }
    const LightInfo& Info() const { return m_info; }

    // The shape that carries this light and outlives it, or null.
    void SetOwner(const CJ8Transform* owner) { m_owner = owner; }

    // Sets the device's light of this index, and switches it on or off.
    void Apply() const;

private:
    LightInfo m_info;
    const CJ8Transform* m_owner = nullptr;
};
