#include "engine/fx/FXPartFactory.h"

#include "engine/fx/J8FXVtxAniMeshPart.h"

std::unique_ptr<CJ8FXPart> CreateFXPart(FXPartKind kind)
{
    switch (kind)
    {
    case FXPartKind::VtxAniMesh: return std::make_unique<CJ8FXVtxAniMeshPart>();
    default: return nullptr;
    }
}
