#pragma once

#include "base/Math.h"
#include "tests/support/Hex.h"

#include <gmock/gmock.h>
#include <ostream>

// One small record of each engine file format. The floats are 1 = 0000803F, 2 = 00000040, 4 = 00008040.
namespace records
{
// 2 x 2 with two levels.
constexpr const char* kTexture = "01000000 't'  02000000 02000000 00000000 02000000"
                                 "0000FFFF 00FF00FF FF0000FF 00000080  404040FF";

// Positions (0, 0, 0) and (2, 4, 0); no turn, then half a turn about y; no scale keys.
constexpr const char* kKeySet =
    "01000000 'k'"
    "02000000 00000000 0000F041  00000000 00000000 00000000  00000040 00008040 00000000"
    "02000000 01000000 0000F041  00000000 00000000 00000000 0000803F  00000000 0000803F 00000000 00000000"
    "00000000";

// A point light at (1, 2, 4) with the range 4.
constexpr const char* kLight = "00000000  0000803F 00000040 00008040  00000000 00000000 00000000 0000803F"
                               "0000803F 0000803F 0000803F  00000000"
                               "01000000  0000803F 00000000 00000000 0000803F"
                               "00000000 00000000 00000000 00000000  00000000 00000000 00000000 00000000"
                               "00000000 00000000 0000803F"
                               "00008040 00000000 0000803F 00000000 00000000 00000000 00000040  01";

// One triangle that faces -z.
constexpr const char* kCollisionMesh =
    "00000000  03000000  00000000 00000000 00000000  00000000 00000040 00000000  00000040 00000000 00000000"
    "03000000 0000 0100 0200";

// One triangle of three vertices, which a split makes two of four: the full mesh up to distance 2.
constexpr const char* kProgressiveMesh =
    "00000000  01000000 01000000 04000000 06000000 03000000 03000000"
    "00000000 00000000 00000000  00000000 00000000 000080BF  00000000 00000000"
    "00000000 00008040 00000000  00000000 00000000 000080BF  00000000 0000803F"
    "00008040 00000000 00000000  00000000 00000000 000080BF  0000803F 00000000"
    "00008040 00008040 00000040  00000000 00000000 000080BF  0000803F 0000803F"
    "0000 0100 0200  0000 0300 0200"
    "03000000 01000000 01000000 00000000 00000000 00 000000"
    "02000000"
    "02000000  00000040 04000000  00008040 03000000";

// Three vertices: on joint 0 alone, on joints 0 and 1 by halves, and on none.
constexpr const char* kSkin = "00000000  03000000 03000000"
                              "0000803F 00000000 00000000  00000000 0000803F 00000000"
                              "00000000 0000803F 00000000  00000000 0000803F 00000000"
                              "00000000 00000000 0000803F  00000000 0000803F 00000000"
                              "00000000 00000000  0000803F 00000000  00000000 0000803F"
                              "0000 0100 0200"
                              "01000000 00000000 00000000"
                              "02000000 00000000 01000000 0000003F 0000003F"
                              "00000000";

// One face over three vertices and two texture coordinates.
constexpr const char* kIndexedMesh = "00000000  01000000 03000000 02000000"
                                     "0000803F 00000000 00000000  00000000 0000803F 00000000"
                                     "00000000 00000040 00000000  00000000 0000803F 00000000"
                                     "00000000 00000000 00008040  00000000 0000803F 00000000"
                                     "0200 0100 0000"
                                     "00000000 00000000  0000803F 00000040"
                                     "0100 0000 0000";
}  // namespace records

inline void PrintTo(const Vector3& v, std::ostream* out)
{
    *out << "(" << v.x << ", " << v.y << ", " << v.z << ")";
}

MATCHER_P3(IsAt, x, y, z, "")
{
    return arg.IsNear({static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)}, 0.001f);
}
