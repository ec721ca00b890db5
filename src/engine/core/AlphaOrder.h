#pragma once

#include "engine/core/J8AlphaPrimitiveMgr.h"

#include <array>
#include <vector>

// The order in which translucent primitives are drawn: from back to front, but with those of one state
// together where the picture stays the same. The particles of a crowd's effects lie between each other, and
// every change of state is a draw of its own.
class AlphaOrder
{
public:
    // The entries' indices. Entries that cover each other keep their order; with equal depths, that in which
    // they came.
    std::span<const uint32_t> Arrange(std::span<const AlphaPrimitive> entries, const Matrix44& toClip);

private:
    struct Item
    {
        uint32_t key;
        uint32_t entry;
    };

    // A bit for each tile of the screen, which has 16 rows of 16.
    using Tiles = std::array<uint64_t, 4>;

    struct Group
    {
        const AlphaPrimitive* state;
        Tiles tiles;
        bool addsLight;
        uint32_t last;
        uint32_t first;
    };

    void SortByDepth(std::span<const AlphaPrimitive> entries);
    void SortByByte(int shift);
    Group* FindGroup(const AlphaPrimitive& entry, const Tiles& tiles, bool addsLight);

    static Tiles TilesOf(const AlphaPrimitive& entry, const Matrix44& toClip);

    std::vector<Item> m_items;
    std::vector<Item> m_scratch;
    std::vector<Group> m_groups;
    std::vector<uint32_t> m_next;  // in the same group
    std::vector<uint32_t> m_order;
};

// Whether one can be drawn after the other without a change of the device's state.
bool HaveSameState(const AlphaPrimitive& a, const AlphaPrimitive& b);
// Vertices with neither normal nor colour would come out dark, and are meant to show their texture.
bool IsLit(const AlphaPrimitive& entry);
