/*
 * Makes a new, empty part of the class that belongs to a kind code.
 */
#include "engine/fx/FXPartFactory.h"

#include "engine/fx/J8FXBillboardPart.h"
#include "engine/fx/J8FXDecalPart.h"
#include "engine/fx/J8FXLightningPart.h"
#include "engine/fx/J8FXModelPart.h"
#include "engine/fx/J8FXParticlePart.h"
#include "engine/fx/J8FXVtxAniMeshPart.h"

// A new kind needs a case here. If its number is above VtxAniMesh, the bundle's Load must also let
// it through, or it is never read.
std::unique_ptr<CJ8FXPart> CreateFXPart(FXPartKind kind)
{
    switch (kind)
    {
    case FXPartKind::Particle: return std::make_unique<CJ8FXParticlePart>();
    case FXPartKind::Billboard: return std::make_unique<CJ8FXBillboardPart>();
    case FXPartKind::Model: return std::make_unique<CJ8FXModelPart>();
    case FXPartKind::Decal: return std::make_unique<CJ8FXDecalPart>();
    case FXPartKind::Lightning: return std::make_unique<CJ8FXLightningPart>();
    case FXPartKind::VtxAniMesh: return std::make_unique<CJ8FXVtxAniMeshPart>();
    // Codes cast straight from a file can end up here.
    default: return nullptr;
    }
}
