/*
 * Keeps a light's values in m_info and passes them to the device. The constructor and destructor
 * keep the registry's list in step with the light's life. The position in m_info is derived from
 * the matrix, so ReCalcMatrix has to run after the light or its owner moves. Apply serves lights
 * that have an index of their own.
 */
#include "engine/core/J8Light.h"

#include "engine/core/Device.h"
#include "engine/core/J8LightRegistry.h"
#include "platform/gfx/Device.h"

void LightInfo::SetDirectional(int lightIndex, const Vector3& lightDirection, const ColorF& color)
{
    constexpr float kAmbientShare = 0.7f;

    *this = {};
    type = gfx::LightType::Directional;
    direction = lightDirection;
    diffuse = color;
    ambient = color * kAmbientShare;
    index = lightIndex;
    on = true;
}

CJ8Light::CJ8Light()
{
    AddType(ObjectType::Light);
    CJ8LightRegistry::Register(*this);
}

CJ8Light::~CJ8Light()
{
    CJ8LightRegistry::Unregister(*this);
}

void CJ8Light::Release()
{
    m_info = {};
    CJ8Transform::Release();
}

bool CJ8Light::Load(LoadContext& file)
{
    if (!CJ8Transform::Load(file))
        return false;

    // Filled apart, so that a damaged record leaves the old light values alone. The record holds
    // no index, so a loaded light starts with kNoIndex.
    LightInfo info;
    info.type = static_cast<gfx::LightType>(file.U32());
    info.diffuse = file.Finite<ColorF>();
    info.specular = file.Finite<ColorF>();
    info.ambient = file.Finite<ColorF>();
    info.direction = file.Finite<Vector3>();
    for (float* value : {&info.range, &info.falloff, &info.attenuation0, &info.attenuation1,
                         &info.attenuation2, &info.theta, &info.phi})
        *value = file.FiniteF32();
    info.on = file.Bool8();
    if (file.Failed())
        return false;

    m_info = info;
    // The new values came without a position; this writes it from the matrix just loaded.
    ReCalcMatrix();
    return true;
}

void CJ8Light::PosSet(const Vector3& position)
{
    CJ8Transform::PosSet(position);
    m_info.position = position;
}

void CJ8Light::ReCalcMatrix()
{
    CJ8Transform::ReCalcMatrix();
    // The light's own matrix comes first and the owner's second, so the owner's must already be up
    // to date.
    if (m_owner)
        m_matrix *= m_owner->GetMatrix();
    m_info.position = m_matrix.GetPos();
}

void CJ8Light::Apply() const
{
    // A negative index would turn into a huge size_t below.
    if (!g_pD3DDevice || m_info.index < 0)
        return;
    const auto index = static_cast<size_t>(m_info.index);
    g_pD3DDevice->SetLight(index, m_info);
    g_pD3DDevice->EnableLight(index, m_info.on);
}
