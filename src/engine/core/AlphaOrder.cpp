/*
 * Sorts translucent entries from far to near, then gathers those of one state into groups, so that
 * fewer state changes are needed. Arrange takes the sorted items one by one: TilesOf estimates the
 * part of the screen an entry covers, and FindGroup looks for an earlier group it can join without
 * being drawn before something it should cover. A group is a linked list of entry indices through
 * m_next, and the lists laid end to end are the result. The returned span views m_order, so the
 * next call to Arrange overwrites it.
 */
#include "engine/core/AlphaOrder.h"

#include "base/Bytes.h"
#include "platform/gfx/VertexBuffer.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <numeric>

namespace
{
constexpr int kTilesPerSide = 16;
constexpr size_t kMaxCorners = 8;
constexpr uint32_t kNoEntry = UINT32_MAX;
// How many changes of state an entry may be moved across.
constexpr size_t kMaxGroupsCrossed = 24;

gfx::VertexFormat FormatOf(const AlphaPrimitive& entry)
{
    return entry.vertexBuffer ? entry.vertexBuffer->Format() : entry.vertices.Format();
}

// Lights add up to the same in any order.
bool AddsLight(const AlphaPrimitive& entry)
{
    // Such an entry only adds to the picture. One that wrote depth could still hide others, and
    // then the order would matter.
    return entry.sourceBlend == gfx::Blend::SrcAlpha && entry.destBlend == gfx::Blend::One &&
           (entry.flags & render_flag::kNoDepthWrite);
}

// The bits of a positive float grow with it, and those of a negative one shrink.
uint32_t FarthestFirstKey(float depth)
{
    // Positive keys are inverted to put the far ones first: depth 2 gives 0x3FFFFFFF and depth 1
    // gives 0x407FFFFF. Negative depths keep their sign bit and so come after all positive ones,
    // with -1 before -2.
    constexpr uint32_t kSignBit = 0x80000000;
    const auto bits = std::bit_cast<uint32_t>(depth);
    return bits & kSignBit ? bits : ~bits & ~kSignBit;
}

int TileAt(float clipCoordinate)
{
    // Maps -1 to tile 0 and 0 to tile 8. The far edge, 1, would give 16 and is held at 15, as is
    // all that lies beyond it.
    return static_cast<int>(std::clamp((clipCoordinate + 1) * kTilesPerSide / 2, 0.0f, kTilesPerSide - 1.0f));
}
}  // namespace

bool IsLit(const AlphaPrimitive& entry)
{
    const gfx::VertexFormat format = FormatOf(entry);
    return !(entry.flags & render_flag::kNoLighting) && (format.normal || format.color);
}

bool HaveSameState(const AlphaPrimitive& a, const AlphaPrimitive& b)
{
    // The material counts only for lit entries. Flags and format are equal by the time it is
    // tested, so asking one of the two is enough.
    return a.texture == b.texture && a.flags == b.flags && a.sourceBlend == b.sourceBlend &&
           a.destBlend == b.destBlend && a.factorAlpha == b.factorAlpha && FormatOf(a) == FormatOf(b) &&
           HaveSameBytes(a.world, b.world) && (!IsLit(a) || HaveSameBytes(a.material, b.material));
}

std::span<const uint32_t> AlphaOrder::Arrange(std::span<const AlphaPrimitive> entries, const Matrix44& toClip)
{
    SortByDepth(entries);
    m_groups.clear();
    m_next.assign(entries.size(), kNoEntry);
    // Particles have one world matrix.
    const Matrix44* world = nullptr;
    Matrix44 worldToClip;
    for (const Item& item : m_items)
    {
        const AlphaPrimitive& entry = entries[item.entry];
        // The product is kept as long as neighbours in the sorted order have the same world
        // matrix.
        if (!world || !HaveSameBytes(*world, entry.world))
        {
            world = &entry.world;
            worldToClip = entry.world * toClip;
        }
        const Tiles tiles = TilesOf(entry, worldToClip);
        const bool addsLight = AddsLight(entry);
        if (Group* group = FindGroup(entry, tiles, addsLight))
        {
            // Links the former last entry to this one and makes this one the last. If the list
            // ends in 2 and entry 7 joins, m_next[2] becomes 7.
            m_next[std::exchange(group->last, item.entry)] = item.entry;
            // The group now covers this entry's tiles too, and whatever later wants to cross the
            // group must keep clear of them.
            for (size_t i = 0; i < tiles.size(); ++i)
                group->tiles[i] |= tiles[i];
        }
        else
            m_groups.push_back({&entry, tiles, addsLight, item.entry, item.entry});
    }

    m_order.clear();
    // Groups are drawn in the order of their creation, so an entry that joined one is drawn at
    // that group's place, ahead of the groups made since.
    for (const Group& group : m_groups)
        for (uint32_t entry = group.first; entry != kNoEntry; entry = m_next[entry])
            m_order.push_back(entry);
    return m_order;
}

// The last group of the entry's state, if nothing that is drawn after it gets in the way.
AlphaOrder::Group* AlphaOrder::FindGroup(const AlphaPrimitive& entry, const Tiles& tiles, bool addsLight)
{
    // Searches from the newest group backwards. Joining a group means being drawn before all the
    // groups passed on the way, so each of those must share no tile with the entry, or both must
    // only add light. The limit keeps the cost of an entry bounded however many groups there are.
    // The result points into m_groups and holds until the next push_back.
    const size_t reach = std::min(m_groups.size(), kMaxGroupsCrossed);
    for (size_t crossed = 0; crossed < reach; ++crossed)
    {
        Group& group = m_groups[m_groups.size() - 1 - crossed];
        if (HaveSameState(*group.state, entry))
            return &group;

        uint64_t shared = 0;
        for (size_t i = 0; i < tiles.size(); ++i)
            shared |= tiles[i] & group.tiles[i];
        if (shared != 0 && !(addsLight && group.addsLight))
            return nullptr;
    }
    return nullptr;
}

// All of the screen for what is no particle, or hides what is drawn behind it later.
AlphaOrder::Tiles AlphaOrder::TilesOf(const AlphaPrimitive& entry, const Matrix44& toClip)
{
    constexpr Tiles kEverywhere{UINT64_MAX, UINT64_MAX, UINT64_MAX, UINT64_MAX};
    const gfx::VertexSpan& corners = entry.vertices;
    // The estimate may be too large but not too small: too many tiles merely prevent a merge,
    // while too few would change the picture.
    if (entry.primitive != gfx::Primitive::TriangleFan || entry.vertexBuffer || !entry.indices.empty() ||
        corners.Count() > kMaxCorners || !(entry.flags & render_flag::kNoDepthWrite))
        return kEverywhere;

    // Starting from the opposite edges keeps a fan that lies off the screen in the border tiles:
    // with every x at 3, low is 1 and high is 3, and both give tile 15.
    Vector2 low{1, 1};
    Vector2 high{-1, -1};
    for (size_t i = 0; i < corners.Count(); ++i)
    {
        Vector3 corner;
        // Takes the first bytes of each vertex as its position, whatever the rest of the format
        // holds.
        std::memcpy(&corner, corners.Bytes().data() + i * corners.Format().Stride(), sizeof corner);
        const Vector4 clip = Vector4{corner.x, corner.y, corner.z, 1} * toClip;
        // A corner level with the eye or behind it has no usable place on the screen after the
        // division. Written this way round, the test also catches a value that is not a number.
        if (!(clip.w > 0))
            return kEverywhere;
        const Vector2 point = Vector2{clip.x, clip.y} * (1 / clip.w);
        low = {std::min(low.x, point.x), std::min(low.y, point.y)};
        high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }

    // Sets the bits from the low column to the high one: for columns 3 to 5, 64 - 8 = 56, which is
    // bits 3, 4 and 5.
    const uint64_t columns = (uint64_t{2} << TileAt(high.x)) - (uint64_t{1} << TileAt(low.x));
    Tiles tiles{};
    // Each word holds four rows of 16 bits, so row 6 goes into word 1, shifted by 32. Without
    // corners the loop does not run and no tile is set.
    for (int row = TileAt(low.y); row <= TileAt(high.y); ++row)
        tiles[row / 4] |= columns << (row % 4 * kTilesPerSide);
    return tiles;
}

// A radix sort: stable, linear, and untroubled by a depth that is not a number.
void AlphaOrder::SortByDepth(std::span<const AlphaPrimitive> entries)
{
    m_items.resize(entries.size());
    m_scratch.resize(entries.size());
    for (uint32_t i = 0; i < entries.size(); ++i)
        m_items[i] = {FarthestFirstKey(entries[i].depth), i};
    // Goes from the lowest byte to the highest. Each pass keeps the order of equal bytes, so the
    // earlier passes still decide between keys whose higher bytes agree.
    for (int shift = 0; shift < 32; shift += 8)
        SortByByte(shift);
}

void AlphaOrder::SortByByte(int shift)
{
    std::array<uint32_t, 256> places{};
    for (const Item& item : m_items)
        ++places[item.key >> shift & 0xFF];
    // Turns the counts into the first place of each byte value: counts of 2, 0 and 3 become 0, 2
    // and 2.
    std::exclusive_scan(places.begin(), places.end(), places.begin(), 0u);
    // Has to run forwards, or items with equal bytes would change their order and the sort would
    // no longer be stable.
    for (const Item& item : m_items)
        m_scratch[places[item.key >> shift & 0xFF]++] = item;
    m_items.swap(m_scratch);
}
