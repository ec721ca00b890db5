/*
 * Loads, copies and draws one skinned piece of a character, with its skins and first texture taken
 * from the caches of its resource set. Two materials are kept: the one that is drawn, which
 * callers may change for a while, and the one from the file, which RestoreMaterial and CopyTo go
 * back to. Render draws the skin first and the part's effects after it.
 */
#include "engine/character/J8CPart.h"

#include "engine/character/J8CPartSkins.h"
#include "engine/character/J8FXPlugList.h"
#include "engine/core/Device.h"
#include "engine/core/J8Texture.h"
#include "platform/gfx/Device.h"

namespace
{
constexpr uint32_t kSecondStageFlags = 0xF;
constexpr int kCoarsestClampedLevel = 1;
constexpr uint8_t kAlphaReference = 15;
}  // namespace

CJ8CPart::CJ8CPart()
{
    AddType(ObjectType::CharacterPart);
    gfx::Material& colors = Material().material;
    colors.ambient = {0.4f, 0.4f, 0.4f, 1};
    colors.specular = {2.5f, 2.5f, 2.5f, 1};
    colors.power = 10;
}

void CJ8CPart::Release()
{
    m_surface = {};
    m_savedMaterial = {};
    m_skins.reset();
    m_visible = true;
    ClearFXPlugList();
    CJ8FileObject::Release();
}

bool CJ8CPart::Load(LoadContext& file)
{
    CJ8FileObject::Load(file);
    // Read ahead of the material because it settles two things: how the material is read, and
    // whether a second texture name ends the record.
    const bool hasSecondStage = file.U32() & kSecondStageFlags;
    m_savedMaterial.Read(file, hasSecondStage);
    m_surface.material = m_savedMaterial;

    m_surface.texture = CJ8Mng<J8Texture>::Of(GetResourceSet()).GetOrLoad(file.ReadName(), file.Option());
    const std::string skinsName = ReadGeometryName(file, "part", GetFileName());
    m_skins = CJ8Mng<CJ8CPartSkins>::Of(GetResourceSet()).GetOrLoad(skinsName, file.Option());
    LoadFXPlugs(file);
    if (hasSecondStage)
        SetTexture(file.ReadName(), file.Option());
    return !file.Failed();
}

bool CJ8CPart::CopyTo(CJ8CPart& target) const
{
    target.SetFileName(GetFileName());
    // Both materials come from the saved one, so a temporary change on the source does not reach
    // the copy.
    target.m_surface.material = target.m_savedMaterial = m_savedMaterial;
    m_surface.CopyTexturesTo(target.m_surface, GetResourceSet(), target.GetResourceSet());
    target.m_skins = ResourceForCopy(m_skins, GetResourceSet(), target.GetResourceSet());
    CopyFXPlugsTo(target);
    return true;
}

J8Texture* CJ8CPart::SetTexture(std::string_view fileName, uint32_t option)
{
    return m_surface.SetSecondTexture(fileName, GetResourceSet(), option);
}

SurfaceMaterial& CJ8CPart::Material()
{
    // Set even if the caller only reads, since the reference allows writing. A reference kept
    // beyond RestoreMaterial would change the material without setting this again.
    m_materialChanged = true;
    return m_surface.material;
}

void CJ8CPart::RestoreMaterial()
{
    if (!m_materialChanged)
        return;
    m_surface.material = m_savedMaterial;
    m_materialChanged = false;
}

CJ8Skin* CJ8CPart::GetSkin(int level) const
{
    // Level 3 is asked for as level 1, and if that skin is empty the list gives level 0.
    return m_skins ? &m_skins->GetSkin(std::min(level, kCoarsestClampedLevel)) : nullptr;
}

void CJ8CPart::TickFXPlugs(const CJ8Chr& owner)
{
    if (CJ8FXPlugList* effects = FindFXPlugList())
        effects->UpdateByCharacter(owner);
}

void CJ8CPart::Render(int level, float opacity, bool noSpecular, bool skipEffects)
{
    if (!m_visible || level > CJ8CPartSkins::kLevelCount || !m_skins || !g_pD3DDevice)
        return;

    DrawSkin(*g_pD3DDevice, level, opacity, noSpecular);
    // Drawn once DrawSkin has returned, so its device states no longer apply. A hidden part has
    // left above and shows no effects either.
    if (CJ8FXPlugList* effects = FindFXPlugList(); effects && !skipEffects)
        effects->Render();
}

void CJ8CPart::DrawSkin(gfx::Device& device, int level, float opacity, bool noSpecular)
{
    const bool translucent = opacity != 1;

    gfx::StateScope scope(device);
    m_surface.Apply(device, opacity, !noSpecular);
    // The back faces of a translucent part would show through its front.
    if (m_surface.material.flags & render_flag::kTwoSided)
        device.SetCull(translucent ? gfx::Cull::CounterClockwise : gfx::Cull::None);
    // An opaque textured part drops pixels whose alpha is below 15; a translucent one does not set
    // this test, which would cut its faint pixels.
    if (m_surface.texture && !translucent)
        device.SetAlphaTest(gfx::Compare::GreaterEqual, kAlphaReference);
    // The level is not clamped as in CJ8CPart::GetSkin, so levels 2 and 3 show their own skins if
    // these have vertices.
    m_skins->GetSkin(level).Draw();
}
