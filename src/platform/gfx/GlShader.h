#pragma once

#include "platform/gfx/GlProgram.h"
#include "platform/gfx/ShaderKey.h"

namespace gfx
{

// The program for one ShaderKey, with the values it was last given.
class GlShader
{
public:
    explicit GlShader(const ShaderKey& key);

    GLuint Handle() const { return m_program.Handle(); }

    // Sends the values that differ from last time. The program must be in use.
    void Update(const RenderState& state, const LightSet& lights);

private:
    // A matrix, or one or more vec4 in a struct.
    template <class T>
    struct Uniform
    {
        GLint location;
        T value{};
        bool sent = false;

        bool IsUsed() const { return location >= 0; }
        void Set(const T& next);
    };

    // These two are laid out as the vertex shader reads them.
    struct MaterialValues
    {
        ColorF diffuse;
        ColorF ambient;
        ColorF specularAndPower;
        ColorF glow;  // emissive, with the scene's ambient light added in
    };

    struct LightValues
    {
        Vector3 diffuse;
        float falloff = 0;
        Vector3 ambient;
        float coneEdge = -2;  // with these two, every direction is inside the inner cone
        Vector3 specular;
        float coneScale = 1;
        Vector3 position;
        float range = 0;
        Vector3 direction;
        float unused0 = 0;
        Vector3 attenuation;
        float unused1 = 0;
    };

    static LightValues InCameraSpace(const Light& light, const Matrix44& view);

    void UpdateTransforms(const RenderState& state);
    void UpdateMaterial(const RenderState& state);
    void UpdateLights(const RenderState& state, const LightSet& lights);

    ShaderKey m_key;
    GlProgram m_program;
    Uniform<Matrix44> m_toClip{m_program.Find("toClip")};
    Uniform<Matrix44> m_toCamera{m_program.Find("toCamera")};
    Uniform<Matrix44> m_normalToCamera{m_program.Find("normalToCamera")};
    Uniform<Matrix44> m_textureMatrices[kStageCount]{{m_program.Find("textureMatrix0")},
                                                     {m_program.Find("textureMatrix1")}};
    Uniform<Vector4> m_fogLine{m_program.Find("fogLine")};
    Uniform<MaterialValues> m_material{m_program.Find("material")};
    Uniform<std::array<LightValues, kLightCount>> m_lights{m_program.Find("lights")};
    Uniform<ColorF> m_factor{m_program.Find("factor")};
    Uniform<ColorF> m_fogColor{m_program.Find("fogColor")};
    Uniform<Vector4> m_alphaReference{m_program.Find("alphaReference")};
};

}  // namespace gfx
