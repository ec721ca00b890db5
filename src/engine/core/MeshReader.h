#pragma once

#include "base/ByteReader.h"
#include "base/Math.h"

#include <algorithm>
#include <cstdint>
#include <vector>

// What the readers of meshes and keys share. Each fails the reader on what it cannot accept.

// As many as 16-bit indices can name, with one number to spare for "no such vertex".
constexpr size_t kMaxMeshVertices = 0xFFFF;

// Records made only of floats, each of which must be a number.
template <class T>
std::vector<T> ReadFiniteArray(ByteReader& in, int64_t count)
{
    std::vector<T> values(in.CheckCount(count, sizeof(T)));
    for (T& value : values)
        value = in.Finite<T>();
    return values;
}

template <class T>
std::vector<T> ReadVertices(ByteReader& in, int64_t count)
{
    if (count > static_cast<int64_t>(kMaxMeshVertices))
        in.Fail();
    return ReadFiniteArray<T>(in, count);
}

// Whole triangles over existing vertices.
inline std::vector<uint16_t> ReadTriangleIndices(ByteReader& in, int64_t count, size_t vertexCount)
{
    std::vector<uint16_t> indices = in.Array<uint16_t>(count);
    const auto isMissing = [vertexCount](uint16_t index) { return index >= vertexCount; };
    if (indices.size() % 3 != 0 || std::any_of(indices.begin(), indices.end(), isMissing))
        in.Fail();
    return indices;
}

// A vertex as skins and indexed meshes store it.
struct StoredVertex
{
    Vector3 position;
    Vector3 normal;
};
