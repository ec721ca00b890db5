/*
 * Draws the active patches that are on screen, either once for each ground layer or in a single
 * pass with the detail texture. CollectDrawnPatches fills m_drawn first, and each pass walks that
 * list. Finer patches draw from their own buffers, while the coarsest are gathered in
 * m_batchVertices and m_batchIndices, which are empty between passes. The meshes are used without
 * a null check, so UpdateLevel must have run on each active patch before Render.
 */
#include "engine/core/CameraState.h"
#include "engine/core/Device.h"
#include "engine/core/J8Texture.h"
#include "engine/core/MeshReader.h"
#include "engine/world/GroundMaterial.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TerrainPatch.h"
#include "platform/gfx/Device.h"

void CJ8Terrain::Render()
{
    if (!g_pD3DDevice)
        return;

    gfx::Device& device = *g_pD3DDevice;
    gfx::StateScope scope(device);
    device.SetWorld(Matrix44::Identity());
    device.SetMaterial(kGroundMaterial);
    device.SetTexCoords(0, gfx::TexCoords::Set0);
    device.SetAddress(0, gfx::Address::Wrap);

    CollectDrawnPatches();
    if (m_mode == Mode::Full)
        RenderLayers(device);
    else
        RenderDetail(device);
}

void CJ8Terrain::ReleaseDeviceObjects()
{
    // Goes over all patches, not just the active ones, because a patch keeps its mesh when it
    // turns inactive. Draw makes the buffers anew from the mesh's own data.
    for (const CJ8TerrainPatch& patch : m_patches)
    {
        if (PatchMesh* mesh = patch.GetMesh())
            mesh->ReleaseDeviceObjects();
    }
}

// Nearest first, so that the depth test spares the pixels behind a hill.
void CJ8Terrain::CollectDrawnPatches()
{
    m_drawn.clear();
    std::copy_if(m_active.begin(), m_active.end(), std::back_inserter(m_drawn),
                 [](const CJ8TerrainPatch* patch) { return patch->IsOnScreen(g_CameraState); });

    const auto distanceOf = [](const CJ8TerrainPatch* patch) {
        return ToInt((patch->GetCenter() - g_CameraState.eye).Flat().MagnitudeSquared());
    };
    std::sort(m_drawn.begin(), m_drawn.end(), [&](const CJ8TerrainPatch* a, const CJ8TerrainPatch* b) {
        return distanceOf(a) < distanceOf(b);
    });
}

void CJ8Terrain::RenderLayers(gfx::Device& device)
{
    // Layers go from the bottom up, each over all patches, so the states are set once for each
    // layer.
    for (size_t layer = 0; layer < m_layers.size(); ++layer)
    {
        m_layers[layer].SetStates(device);
        RenderPass(device, layer);
    }
}

void CJ8Terrain::RenderDetail(gfx::Device& device)
{
    device.SetBlending(false);
    device.SetModulatedTexture(DeviceTextureOf(m_detailTexture));
    device.SetAlphaOp(0, gfx::StageOp::Disable);
    device.DisableTextureTransform(0);
    device.DisableStage(1);
    RenderPass(device, 0);
}

// The coarsest patches have only a few triangles each, and go to the device together.
void CJ8Terrain::RenderPass(gfx::Device& device, size_t layer)
{
    for (const CJ8TerrainPatch* patch : m_drawn)
    {
        PatchMesh& mesh = *patch->GetMesh();
        if (patch->GetLevel() < kCoarsestLevel)
        {
            mesh.Draw(device, layer);
            continue;
        }

        const auto vertices = mesh.GetVertices();
        if (m_batchVertices.size() + vertices.size() > kMaxMeshVertices)
            FlushBatch(device);
        // Indices count from the mesh's own first vertex, so they are shifted by what the batch
        // already holds: after 25 vertices, index 3 becomes 28. They must go in before the
        // vertices, which change that count.
        for (const uint16_t index : mesh.GetIndices(layer))
            m_batchIndices.push_back(static_cast<uint16_t>(m_batchVertices.size() + index));
        m_batchVertices.insert(m_batchVertices.end(), vertices.begin(), vertices.end());
    }
    // The rest must be drawn now, while this pass's states are still set.
    FlushBatch(device);
}

void CJ8Terrain::FlushBatch(gfx::Device& device)
{
    if (!m_batchIndices.empty())
        device.DrawIndexed(gfx::Primitive::TriangleList, m_batchVertices, m_batchIndices);
    m_batchVertices.clear();
    m_batchIndices.clear();
}
