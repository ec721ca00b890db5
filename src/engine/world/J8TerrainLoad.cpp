/*
 * Loads a terrain and builds what is drawn from it. Load parses the file into locals and takes
 * them over only when all reads succeeded; then it loads the layer textures, builds and links the
 * patches, hands each patch its layers and looks for a visibility set. That order matters, since
 * the patches need the heights and the layers need both patches and textures.
 */
#include "engine/core/J8Texture.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TerrainPVS.h"
#include "engine/world/J8TerrainPatch.h"
#include "engine/world/OptionalFile.h"

bool CJ8Terrain::LoadFile(std::string_view fileName, Mode mode)
{
    return LoadOptionalFile(fileName, [&](LoadContext& file) { return Load(file, mode); });
}

bool CJ8Terrain::Load(LoadContext& file, Mode mode)
{
    CJ8HeightMap heights;
    // At least one whole patch must fit, which takes one vertex more than its cells.
    if (!heights.Read(file) || heights.GetSize() <= kPatchCells)
        return false;

    // A side has one cell fewer than vertices: if a patch had 16 cells, 257 vertices would make 16
    // patches. Cells left over belong to no patch.
    const int patchCount = (heights.GetSize() - 1) / kPatchCells;
    const int32_t layerCount = file.I32();
    std::vector<CJ8TerrainLayer> layers;
    std::vector<uint32_t> layerMasks;
    if (mode == Mode::Full)
    {
        layers.resize(file.CheckCount(layerCount, CJ8TerrainLayer::kMinFileSize));
        // Even layers beyond the limit are read, because the masks follow the last record. The
        // surplus is dropped afterwards, as a mask has 32 bits.
        for (CJ8TerrainLayer& layer : layers)
            layer.Read(file, patchCount);
        layers.resize(std::min(layers.size(), CJ8TerrainLayer::kMaxCount));
        layerMasks = file.Array<uint32_t>(int64_t{patchCount} * patchCount);
    }
    if (file.Failed())
        return false;

    m_mode = mode;
    m_heights = std::move(heights);
    m_patchCount = patchCount;
    m_layers = std::move(layers);
    for (CJ8TerrainLayer& layer : m_layers)
        layer.LoadTextures();
    BuildPatches();
    AssignLayers(layerMasks);
    LoadVisibilitySet();
    return true;
}

bool CJ8Terrain::LoadDetailTextures(std::string_view fileName)
{
    m_detailTexture = std::make_unique<J8Texture>();
    return LoadOptionalFile(fileName,
                            [this](LoadContext& file) { return m_detailTexture->LoadTexture(file); });
}

void CJ8Terrain::BuildPatches()
{
    // The active list points into m_patches, so it is emptied first.
    m_active.clear();
    m_patches.clear();
    m_errorThreshold = kErrorThreshold;
    m_surface = std::make_unique<TerrainSurface>(m_heights, m_patchCount, m_mode == Mode::Simple);

    // One allocation for all patches, so none moves while the vector fills.
    m_patches.reserve(static_cast<size_t>(m_patchCount) * m_patchCount);
    for (int row = 0; row < m_patchCount; ++row)
    {
        for (int column = 0; column < m_patchCount; ++column)
            m_patches.emplace_back(*m_surface, Point{column, row});
    }
    // Neighbours are pointers into the vector, so linking waits until it is full.
    LinkPatches();
}

void CJ8Terrain::LinkPatches()
{
    for (CJ8TerrainPatch& patch : m_patches)
    {
        const auto [column, row] = patch.GetPlace();
        // At the terrain's edge GetPatch gives null for the missing neighbour.
        patch.SetNeighbours({GetPatch(column - 1, row), GetPatch(column + 1, row), GetPatch(column, row - 1),
                             GetPatch(column, row + 1)});
    }
}

void CJ8Terrain::AssignLayers(std::span<const uint32_t> layerMasks)
{
    const int cellsPerSide = GetSize() - 1;
    if (m_mode == Mode::Simple)
    {
        // The detail texture is drawn as the one layer.
        const std::vector everywhere(static_cast<size_t>(cellsPerSide) * cellsPerSide,
                                     CJ8TerrainLayer::Coverage::Solid);
        for (CJ8TerrainPatch& patch : m_patches)
            patch.AddLayer(0, everywhere);
    }

    // In Simple mode m_layers is empty, and this loop does nothing.
    for (size_t layer = 0; layer < m_layers.size(); ++layer)
    {
        const auto coverage = m_layers[layer].MeasureCoverage(cellsPerSide);
        for (size_t patch = 0; patch < m_patches.size(); ++patch)
        {
            // Bit n of a patch's mask stands for layer n: a mask of 5 selects layers 0 and 2.
            if (layerMasks[patch] >> layer & 1)
                m_patches[patch].AddLayer(layer, coverage);
        }
    }
}

void CJ8Terrain::LoadVisibilitySet()
{
    m_visibility = std::make_unique<CJ8TerrainPVS>();
    // The set is optional: a failure leaves the pointer null and does not fail the terrain.
    if (!m_visibility->Load(m_name.empty() ? "test.pvs" : m_name + ".pvs"))
        m_visibility.reset();
}
