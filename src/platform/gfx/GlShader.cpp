/*
 * Fills the uniforms of one generated shader from the render state and the lights. The key given
 * to the constructor decides the shader's source and, later, which transforms and light slots are
 * filled. Update has to run while this program is in use, because uniforms are written to the
 * current one. Each Uniform keeps the value it last sent and skips the driver when the bytes are
 * the same.
 */
#include "platform/gfx/GlShader.h"

#include "base/Bytes.h"
#include "platform/gfx/ShaderSource.h"

#include <algorithm>
#include <cstring>

namespace gfx
{
namespace
{

constexpr float kTiny = 1e-6f;

// Our clip space as OpenGL's: depth -1..1, pixel centres half a pixel further on, and upside down,
// because the back buffer keeps its top row first.
Matrix44 ClipToGl(const Viewport& viewport)
{
    Matrix44 matrix = Matrix44::Scaling({1, -1, 2});
    // The offset is multiplied by w and so survives the perspective division. Clip space is 2
    // wide, so a pixel measures 2 / width and 1 / width is half of one. Depth becomes 2z - w,
    // which takes 0 to -w and w to w.
    matrix.SetPos(
        {1.0f / static_cast<float>(viewport.width), 1.0f / static_cast<float>(viewport.height), -1});
    return matrix;
}

Matrix44 PixelsToGl(const Viewport& viewport)
{
    const float scaleX = 2.0f / static_cast<float>(viewport.width);
    const float scaleY = 2.0f / static_cast<float>(viewport.height);
    Matrix44 matrix = Matrix44::Scaling({scaleX, scaleY, 2});
    // At x = 0 and width 640, pixel position 319.5 gives 320 * 2 / 640 - 1 = 0, the middle. Y is
    // not turned over, as it already grows downwards from the top row.
    matrix.SetPos({(0.5f - static_cast<float>(viewport.x)) * scaleX - 1,
                   (0.5f - static_cast<float>(viewport.y)) * scaleY - 1, -1});
    return matrix;
}

// The inverse transpose up to a positive factor, which is enough for normals that are brought to unit length.
Matrix44 NormalMatrix(const Matrix44& matrix)
{
    const Vector3 x = matrix.Row(0);
    const Vector3 y = matrix.Row(1);
    const Vector3 z = matrix.Row(2);
    // A mirroring matrix has a negative determinant, which would turn the normals inside out.
    // Nothing is divided by it, so a flat matrix causes no infinities. Scaling by (2, 1, 1) gives
    // (1, 2, 2), twice the true (0.5, 1, 1).
    const float sign = x.Dot(y.Cross(z)) < 0 ? -1.0f : 1.0f;

    Matrix44 result;
    result.SetRow(0, y.Cross(z) * sign);
    result.SetRow(1, z.Cross(x) * sign);
    result.SetRow(2, x.Cross(y) * sign);
    return result;
}

Vector3 Rgb(const ColorF& color)
{
    return {color.r, color.g, color.b};
}

}  // namespace

template <class T>
void GlShader::Uniform<T>::Set(const T& next)
{
    // Until something was sent, `value` says nothing about what the driver holds, hence the flag.
    if (!IsUsed() || (sent && HaveSameBytes(value, next)))
        return;

    value = next;
    sent = true;
    // Anything but a matrix goes out as an array of four-float vectors, so its size has to be a
    // multiple of theirs: 64 bytes make 4.
    const auto* numbers = reinterpret_cast<const float*>(&value);
    if constexpr (std::is_same_v<T, Matrix44>)
        glUniformMatrix4fv(location, 1, GL_FALSE, numbers);
    else
        glUniform4fv(location, std::as_bytes(std::span(&value, 1)).size() / sizeof(Vector4), numbers);
}

GlShader::GlShader(const ShaderKey& key)
    : m_key(key), m_program(VertexShaderSource(key), FragmentShaderSource(key))
{}

void GlShader::Update(const RenderState& state, const LightSet& lights)
{
    UpdateTransforms(state);
    if (m_material.IsUsed())
        UpdateMaterial(state);
    if (m_lights.IsUsed())
        UpdateLights(state, lights);

    const float fogDepth = state.fogEnd - state.fogStart;
    // Fog from 10 to 60 gives 60 and 1 / 50 = 0.02. When start and end nearly meet, kTiny stands
    // in for the depth and prevents a division by zero.
    m_fogLine.Set({state.fogEnd, 1 / (std::abs(fogDepth) > kTiny ? fogDepth : kTiny)});
    m_fogColor.Set(ColorF::From(state.fogColor));
    m_factor.Set(ColorF::From(state.textureFactor));
    m_alphaReference.Set({static_cast<float>(state.alphaReference)});
}

void GlShader::UpdateTransforms(const RenderState& state)
{
    if (m_key.screenSpace)
    {
        // Screen-space vertices are already transformed, so the camera and texture matrices are
        // left alone.
        m_toClip.Set(PixelsToGl(state.viewport));
        return;
    }

    const Matrix44 toCamera = state.world * state.view;
    // Matrices apply from left to right, so the change to OpenGL's clip space comes last.
    m_toClip.Set(toCamera * state.projection * ClipToGl(state.viewport));
    m_toCamera.Set(toCamera);
    if (m_normalToCamera.IsUsed())
        m_normalToCamera.Set(NormalMatrix(toCamera));
    for (size_t stage = 0; stage < kStageCount; ++stage)
        m_textureMatrices[stage].Set(state.textureMatrices[stage]);
}

void GlShader::UpdateMaterial(const RenderState& state)
{
    const Material& material = state.material;
    const ColorF& specular = material.specular;
    // The part of the light that depends on no single lamp: emissive 0.1 and ambient 0.5 under a
    // scene ambient of 0.4 give 0.3.
    const Vector3 glow =
        Rgb(material.emissive) + Rgb(material.ambient).Modulate(Rgb(ColorF::From(state.ambient)));
    m_material.Set({material.diffuse,
                    material.ambient,
                    {specular.r, specular.g, specular.b, std::max(material.power, 0.0f)},
                    {glow.x, glow.y, glow.z}});
}

void GlShader::UpdateLights(const RenderState& state, const LightSet& lights)
{
    // The shader takes the directional lights first.
    std::array<LightValues, kLightCount> values{};
    size_t directional = 0;
    // Local lights start behind the directional ones, so the key's count has to match the lights
    // enabled here. With a point light, a directional one and a spot in slots 0 to 2, the order
    // becomes 1, 0, 2.
    size_t local = m_key.directionalLights;
    for (size_t i = 0; i < kLightCount; ++i)
    {
        if (!(state.enabledLights >> i & 1))
            continue;

        if (lights[i].type == LightType::Directional)
            values[directional++] = InCameraSpace(lights[i], state.view);
        else if (lights[i].type == LightType::Point || lights[i].type == LightType::Spot)
            values[local++] = InCameraSpace(lights[i], state.view);
    }
    m_lights.Set(values);
}

// Positions take the view's translation, directions only its rotation and scale, after which they
// are brought back to unit length.
GlShader::LightValues GlShader::InCameraSpace(const Light& light, const Matrix44& view)
{
    LightValues values{.diffuse = Rgb(light.diffuse),
                       .ambient = Rgb(light.ambient),
                       .specular = Rgb(light.specular),
                       .position = light.position.TransformCoord(view),
                       .range = light.range,
                       .direction = light.direction.TransformNormal(view).Normalized(),
                       .attenuation = {light.attenuation0, light.attenuation1, light.attenuation2}};
    if (light.type == LightType::Spot)
    {
        values.falloff = light.falloff;
        // Phi is the full outer angle and theta the inner one, so both are halved. Phi of 120
        // degrees and theta of 0 give an edge of 0.5 and a scale of 1 / (1 - 0.5) = 2. Equal
        // angles fall back to kTiny, which makes a hard edge.
        values.coneEdge = std::cos(light.phi / 2);
        values.coneScale = 1 / std::max(std::cos(light.theta / 2) - values.coneEdge, kTiny);
    }
    return values;
}

}  // namespace gfx
