// Writes all the files of each zone in sandbox/content/zones/*.zone.

#include "base/Geometry.h"
#include "sandbox/builder/Noise.h"
#include "sandbox/builder/TextureRecord.h"
#include "sandbox/builder/ZoneObjects.h"

#include <fmt/format.h>

namespace
{
constexpr int kPatchCells = 16;

// Lines() fails on a keyword that is missing here, so a new kind of line must be added.
const std::set<std::string_view> kLines = {"hills",  "rim",   "flat",  "river",  "road",
                                           "layer",  "kind",  "place", "forest", "tufts",
                                           "stream", "music", "safe",  "portal", "site"};

// Builds one zone in memory when constructed and writes its files in WriteAll. The land is shaped
// first, the objects then change its tiles, and MarkAreas marks areas on them; the methods that
// make a file's bytes only read that state, though Terrain also writes the alpha pictures. Do not
// copy a writer, as the m_objects of the copy would still refer to the land of the first.
class ZoneWriter
{
public:
    ZoneWriter(const Build& build, const Node& zone)
        : m_build(build), m_zone(zone), m_name(zone.Argument(0)), m_land(zone), m_objects(zone, m_land),
          m_layers(Lines("layer"))
    {
        // From here on a layer's number fits both m_layers and the cover of a cell.
        if (m_layers.size() != ZoneLand::kLayerCount)
            zone.Fail("it takes four layers: grass, earth, sand and rock");
    }

    void WriteAll()
    {
        // Must come before the tiles are written and after the objects are placed, since a box or
        // deck replaces all of a tile's flags and would wipe out kSafeZone.
        MarkAreas();
        Write("ter", Terrain());
        Write("obj", m_objects.WriteFile());
        Write("cel", TileMap());
        Write("pod", River());
        Write("grs", GroundCover());
        Write("flw", Streams());
        Write("bgi", Music());
        Write("mlo", Lamps());
        WritePicture(fmt::format("World\\DTex\\{}.dxt", m_name), false,
                     [this](int x, int z) { return GroundColor(x, z); });
        WritePicture(fmt::format("UI\\map\\{}.dxt", m_name), true,
                     [this](int x, int z) { return MapColor(x, z); });
    }

private:
    std::vector<const Node*> Lines(std::string_view keyword) const
    {
        std::vector<const Node*> lines;
        for (const Node& line : m_zone.children)
        {
            // Each call checks all the zone's lines, not just those asked for, so the
            // constructor's call already rejects an unknown one.
            if (!kLines.contains(line.keyword))
                line.Fail("a zone has no such line");
            if (line.keyword == keyword)
                lines.push_back(&line);
        }
        return lines;
    }

    void Write(std::string_view extension, const ByteWriter& file) const
    {
        m_build.Write(fmt::format("World\\{0}\\{0}.{1}", m_name, extension), file.Data());
    }

    // One texel for each cell.
    template <class ColorOf>
    void WritePicture(const std::string& name, bool northUp, ColorOf colorOf) const
    {
        const int side = m_land.Cells();
        platform::Image image(side, side);
        for (int z = 0; z < side; ++z)
        {
            // With north up, z = 0 goes to the last row, which is 127 for 128 cells.
            for (int x = 0; x < side; ++x)
                image.At(x, northUp ? side - 1 - z : z) = colorOf(x, z);
        }
        ByteWriter out;
        WriteTextureRecord(out, std::move(image), false);
        m_build.Write(name, out.Data());
    }

    // safe X Z WIDTH DEPTH, and portal and site likewise with their area number
    void MarkAreas()
    {
        for (const Node& line : m_zone.children)
        {
            if (line.keyword != "safe" && line.keyword != "portal" && line.keyword != "site")
                continue;
            const auto cell = [&](size_t argument) { return ToInt(line.Number(argument) / kTileSize); };
            for (int z = cell(1); z < cell(1) + cell(3); ++z)
            {
                for (int x = cell(0); x < cell(0) + cell(2); ++x)
                {
                    Tile& tile = m_land.CellAt(x, z).tile;
                    // A safe zone adds to the tile's flags. Portal and site share one field, so
                    // where two overlap the later line wins.
                    if (line.keyword == "safe")
                        tile.flags |= tile_flag::kSafeZone;
                    else
                        tile.area = static_cast<uint16_t>(line.Int(4));
                }
            }
        }
    }

    ByteWriter Terrain() const
    {
        const int side = m_land.Cells() + 1;
        ByteWriter out;
        out.I32(side).I32(side).I32(0);
        // Here x runs fastest, whereas TileMap and River run along z first.
        for (int i = 0; i < side * side; ++i)
            out.F32(m_land.Vertex(i % side, i / side));
        out.FixedText("Kestrel-20060509", 32).F32(kTileSize).F32(kTileSize).I32(ZoneLand::kLayerCount);

        for (size_t layer = 0; layer < m_layers.size(); ++layer)
        {
            // Grass needs no alpha picture, as its cover is 1 everywhere and the other layers lie
            // over it.
            const std::string alpha = layer == 0 ? "" : fmt::format("World\\{}\\alpha{}.dxt", m_name, layer);
            if (!alpha.empty())
                WritePicture(alpha, true, [&](int x, int z) {
                    return WithAlpha(kWhite, ToChannel(m_land.CellAt(x, z).cover[layer]));
                });
            // How often the texture repeats over the zone: an extent of 256 and an `across` of 8
            // give 32.
            const float repeats = m_land.Extent() / m_layers[layer]->Above0("across", 8);
            out.Text32(m_layers[layer]->Argument(0)).Text32(alpha).F32(repeats).F32(repeats).Zeros(70);
        }

        const int patches = m_land.Cells() / kPatchCells;
        for (int i = 0; i < patches * patches; ++i)
            out.U32(LayersIn(Rect::At({i % patches * kPatchCells, i / patches * kPatchCells},
                                      {kPatchCells, kPatchCells})));
        return out;
    }

    uint32_t LayersIn(const Rect& cells) const
    {
        // Filtering carries a layer one cell further.
        const Rect reach = cells.Shrunk(-1);
        // Bit n stands for layer n, so a patch with grass and sand gets 1 + 4 = 5. For cells past
        // the land's edge CellAt gives the nearest one on it.
        uint32_t mask = 0;
        for (int z = reach.top; z < reach.bottom; ++z)
        {
            for (int x = reach.left; x < reach.right; ++x)
            {
                for (int layer = 0; layer < ZoneLand::kLayerCount; ++layer)
                    mask |= (m_land.CellAt(x, z).cover[layer] > 0) << layer;
            }
        }
        return mask;
    }

    ByteWriter TileMap() const
    {
        const int side = m_land.Cells();
        ByteWriter out;
        out.I32(0).I32(side).Zeros(2);
        // All z of one x come before the next x: with 128 cells a side, i = 130 is x = 1, z = 2.
        for (int i = 0; i < side * side; ++i)
            out.Write(m_land.CellAt(i / side, i % side).tile);
        return out;
    }

    ByteWriter River() const
    {
        const int side = m_land.Cells() + 1;
        ByteWriter out;
        out.I32(1).I32(side);
        for (int i = 0; i < side * side; ++i)
        {
            // Deeper water is more opaque: 0.5 deep gives 0.65, and from 0.9 down it stays at
            // 0.85. Dry vertices get an entry too, with a negative depth.
            const float depth = m_land.WaterLevel() - m_land.Vertex(i / side, i % side);
            out.F32(m_land.WaterLevel()).U32(WithAlpha(kWhite, ToChannel(std::min(0.85f, 0.4f + depth / 2))));
        }
        return out;
    }

    ByteWriter GroundCover() const
    {
        constexpr float kSwayStrength = 0.08f;
        constexpr float kSwaySeconds = 1.5f;
        const std::vector<const Node*> kinds = Lines("tufts");
        const int side = m_land.Cells();

        ByteWriter out;
        out.I32(-1).I32(side).I32(0).I32(static_cast<int32_t>(kinds.size()));
        std::vector<float> shares;
        for (const Node* kind : kinds)
        {
            out.I32(static_cast<int32_t>(shares.size())).FixedText(kind->Argument(0), 80).Zeros(80 + 16);
            // Keeps running totals for the search below, which needs them in rising order, so no
            // share may be negative.
            shares.push_back(kind->Number("share", 0.3f) + (shares.empty() ? 0 : shares.back()));
        }

        for (int i = 0; i < side * side; ++i)
        {
            const int x = i % side;
            const int z = i / side;
            const ZoneLand::Cell& cell = m_land.CellAt(x, z);
            // Finds the first total that is not below the draw. Two shares of 0.3 give totals 0.3
            // and 0.6: a draw of 0.45 picks the second kind, and 0.7 is past the end, so nothing
            // grows.
            const auto kind = std::lower_bound(shares.begin(), shares.end(), Hash(1, x, z));
            // A tile counts as grass up to half earth, so the earth is tested as well to keep
            // tufts off the faded edge of a road.
            const bool grows = kind != shares.end() && cell.tile.value == tile_value::kGrass &&
                               cell.cover[ZoneLand::kEarth] == 0 && cell.tile.Has(tile_flag::kWalkable);
            out.I32(grows);
            if (!grows)
                continue;
            const Vector2 place = Vector2{x + Hash(2, x, z), z + Hash(3, x, z)} * kTileSize;
            const float size = 0.6f + 0.4f * Hash(4, x, z);
            out.F32(place.x).F32(m_land.HeightAt(place)).F32(place.y).F32(size).F32(size * 0.7f);
            out.I32(static_cast<int32_t>(kind - shares.begin())).F32(kSwayStrength).F32(kSwaySeconds);
        }
        return out;
    }

    // stream TEXTURE X Y Z  X Y Z ...: a strip of flowing water from each point to the next
    ByteWriter Streams() const
    {
        // Gathered apart, as the count goes in front and is known only at the end. Lamps does the
        // same.
        ByteWriter strips;
        int32_t count = 0;
        for (const Node* line : Lines("stream"))
        {
            const float half = line->Number("width", 4) / 2;
            // Argument 0 is the texture, and points of three numbers follow. Three points make 10
            // arguments, so i is 1 and then 4, which gives two strips.
            for (size_t i = 1; i + 3 < line->arguments.size(); i += 3, ++count)
            {
                // Level and at right angles to the flow. The two points must differ in x or z, as
                // straight down the cross product is zero.
                const Vector3 across = (line->Vector(i + 3) - line->Vector(i)).Cross({0, 1, 0}).Normalized();
                strips.F32(line->Number("speed", 0.3f)).F32(0);
                for (const size_t end : {i, i + 3})
                    strips.Write(line->Vector(end)).Write(across).F32(half).F32(half);
                for (int corner = 0; corner < 4; ++corner)
                    strips.Write(Vector3{0, 1, 0});
                strips.Zeros(4 * sizeof(Vector3)).FixedText(line->Argument(0), 255).Zeros(255 + 2);
            }
        }
        return ByteWriter().I32(count).Append(strips.Data());
    }

    // music FILE X Z WIDTH DEPTH
    ByteWriter Music() const
    {
        constexpr uint16_t kVersion = 3;
        const std::vector<const Node*> areas = Lines("music");
        ByteWriter out;
        out.U16(static_cast<uint16_t>(areas.size())).U16(kVersion);
        for (const Node* area : areas)
        {
            out.Zeros(12).F32(area->Number(1)).F32(area->Number(2));
            // The file takes two opposite corners, not a size: X 10 and WIDTH 20 give 30.
            out.F32(area->Number(1) + area->Number(3)).F32(area->Number(2) + area->Number(4));
            out.FixedText(area->Argument(0), 256).I32(-1).FixedText(area->Text("effect"), 256).I32(0);
        }
        return out.FixedText(m_zone.Text("music"), 255).Zeros(255);
    }

    ByteWriter Lamps() const
    {
        constexpr Vector3 kFlame = {0, 1.7f, 0};
        constexpr float kRange = 9;
        ByteWriter lamps;
        int32_t count = 0;
        for (const ZoneObjects::Part& part : m_objects.Parts())
        {
            if (!part.kind->Has("light"))
                continue;
            const ColorF light = ColorF::From(part.kind->GetColor("light", kWhite));
            // The flame sits 1.7 above the part's position, whatever the part's scale.
            lamps.Write(part.position + kFlame).F32(light.r).F32(light.g).F32(light.b).F32(kRange);
            ++count;
        }
        return ByteWriter().I32(count).Append(lamps.Data());
    }

    Color GroundColor(int x, int z) const
    {
        ColorF color;
        // Each layer is blended over those before it. Grass has a cover of 1 and sets the first
        // colour; earth at 0.5 then leaves half of each, and rock at 1 hides all beneath.
        for (size_t layer = 0; layer < m_layerColors.size(); ++layer)
            color = Lerp(color, m_layerColors[layer], m_land.CellAt(x, z).cover[layer]);
        return color.ToColor();
    }

    Color MapColor(int x, int z) const
    {
        constexpr Color kWater = 0xFF4A86B0;
        constexpr Color kBridge = 0xFF8A5A34;
        constexpr Color kTree = 0xFF2F5A30;
        constexpr Color kRoof = 0xFF6A3A34;
        const ZoneLand::Cell& cell = m_land.CellAt(x, z);
        // Comes before water, since a deck leaves the tile's value alone and a bridge over a river
        // would be drawn as water.
        if (cell.tile.Has(tile_flag::kUpperLevel))
            return kBridge;
        if (cell.tile.value == tile_value::kWater)
            return kWater;
        // Finish gives ground too steep to walk some rock unless it has sand, so a barred tile
        // with neither is taken to be built on. Forests keep off clearings, so a clearing means a
        // roof and the rest are trees.
        if (!cell.tile.Has(tile_flag::kWalkable) &&
            cell.cover[ZoneLand::kRock] + cell.cover[ZoneLand::kSand] == 0)
            return cell.clearing > 0 ? kRoof : kTree;

        // Flat ground gets 0.45 + 0.75 * 0.75, about 1, and keeps its colour. Slopes facing low x
        // and high z are lighter, those facing away darker.
        const float light = 0.45f + 0.75f * m_land.NormalAt(x, z).Dot(Vector3{-1, 1.6f, 1}.Normalized());
        return (ColorF::From(GroundColor(x, z)) * light).ToColor() | kBlack;
    }

    std::vector<ColorF> LayerColors() const
    {
        std::vector<ColorF> colors;
        for (const Node* layer : m_layers)
            colors.push_back(ColorF::From(layer->GetColor("color", kWhite)));
        return colors;
    }

    // The order of these members matters: m_objects changes m_land while it is made, and
    // m_layerColors is made from m_layers.
    const Build& m_build;
    const Node& m_zone;
    std::string m_name;
    ZoneLand m_land;
    ZoneObjects m_objects;
    std::vector<const Node*> m_layers;
    std::vector<ColorF> m_layerColors = LayerColors();
};
}  // namespace

void BuildZones(const Build& build)
{
    for (const Node& zone : ReadOutlines(build, ".zone"))
    {
        if (zone.keyword != "zone")
            zone.Fail("a file holds only zones");
        // Must come before the check below, since options such as the `speed` of a stream are
        // first read while writing.
        ZoneWriter(build, zone).WriteAll();
        // A zone need not use every kind that it knows.
        for (const Node& line : zone.children)
        {
            if (line.keyword != "kind")
                line.RejectUnusedOptions();
        }
    }
}
