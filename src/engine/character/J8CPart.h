#pragma once

#include "base/Prefetch.h"
#include "engine/character/FXPlugHolder.h"
#include "engine/character/Surface.h"
#include "engine/core/ObjectPool.h"

class CJ8Chr;
class CJ8CPartSkins;
class CJ8Skin;

// One skinned piece of a character (".j8cpart").
class CJ8CPart : public CJ8FileObject, public FXPlugHolder, public Pooled<CJ8CPart, 50>
{
public:
    CJ8CPart();

    void Release() override;
    bool Load(LoadContext& file) override;
    bool CopyTo(CJ8CPart& target) const;

    // Sets the second texture: the shine or the overlay.
    J8Texture* SetTexture(std::string_view fileName, uint32_t option = 0);
    // For a change that lasts until RestoreMaterial.
    SurfaceMaterial& Material();
    void RestoreMaterial();

    bool IsVisible() const { return m_visible; }
    void SetVisible(bool visible) { m_visible = visible; }

    // Both are null for an empty part. GetSkin goes no coarser than level 1.
    CJ8CPartSkins* GetSkins() const { return m_skins.get(); }
    CJ8Skin* GetSkin(int level) const;

    void Prefetch() const { PrefetchBytes(&m_skins, 1); }
    void TickFXPlugs(const CJ8Chr& owner);
    // The skin must have been deformed for its owner, and the world matrix set.
    void Render(int level, float opacity, bool noSpecular, bool skipEffects = false);

private:
    void DrawSkin(gfx::Device& device, int level, float opacity, bool noSpecular);

    // These come first and together: they are all that a frame reads of an empty part.
    ResourceRef<CJ8CPartSkins> m_skins;
    bool m_visible = true;
    bool m_materialChanged = false;

    Surface m_surface;
    SurfaceMaterial m_savedMaterial;
};
