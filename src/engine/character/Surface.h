#pragma once

#include "engine/core/DrawState.h"
#include "engine/core/J8Mng.h"

class J8Texture;

// A draw state with the settings of a second texture stage; 116 bytes in a file, or 92 without them.
struct SurfaceMaterial : DrawState
{
    enum class Coords : int32_t
    {
        Texture = 0,
        SphereMap = 3,
    };

    void Read(ByteReader& in, bool withSecondStage);

    gfx::Combiner secondStage{gfx::StageOp::Disable, gfx::StageArg::Current, gfx::StageArg::Texture};
    Coords secondCoords = Coords::Texture;
    Vector2 scroll;  // only whether either is zero matters
};

// The look of a character's part or plug: a material, a texture and perhaps a shine or overlay on it.
struct Surface
{
    // Keeps the second texture when it is that file already.
    J8Texture* SetSecondTexture(std::string_view fileName, ResourceSet set, uint32_t option);
    void CopyTexturesTo(Surface& target, ResourceSet ownSet, ResourceSet targetSet) const;

    // Sets blending, fog, material and both texture stages. The caller holds a state scope.
    void Apply(gfx::Device& device, float opacity, bool allowSpecular);

    SurfaceMaterial material;
    ResourceRef<J8Texture> texture;
    ResourceRef<J8Texture> secondTexture;
    Vector2 scrollOffset;

private:
    void ApplyOverlay(gfx::Device& device);
};

// The resource as a copy in the target set should hold it.
template <class T>
ResourceRef<T> ResourceForCopy(const ResourceRef<T>& resource, ResourceSet ownSet, ResourceSet targetSet)
{
    if (!resource || (ownSet == ResourceSet::Kept && targetSet == ResourceSet::Kept))
        return resource;
    return CJ8Mng<T>::Of(targetSet).GetOrLoad(resource->GetFileName());
}

// Reads the name of a part's or plug's geometry. `kind` and `fileName` are for the log.
std::string ReadGeometryName(LoadContext& file, std::string_view kind, std::string_view fileName);
