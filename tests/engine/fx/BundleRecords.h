#pragma once

#include "tests/engine/core/Records.h"

#include <string>

// Effect files in the notation of Hex. The floats are 0.5 = 0000003F, 1 = 0000803F, 2 = 00000040.
namespace records
{
inline std::string Repeat(const std::string& text, size_t times)
{
    std::string result;
    for (size_t i = 0; i < times; ++i)
        result += text;
    return result;
}

inline std::string NameField(const std::string& name)
{
    return "'" + name + "'" + Repeat("00", 260 - name.size());
}

inline const std::string kZeroVector = "00000000 00000000 00000000";
inline const std::string kEmptySlot = "00000000";

// Three frames of one triangle, in half-clear red, green and blue, with the texture "t0000.dxt".
inline const std::string kSubMeshBody = "03000000" + Repeat(kIndexedMesh, 3) +
                                        "01000000 09000000 't0000.dxt'  03000000 0000FF80 00FF0080 FF000080";
inline const std::string kOldEffectMesh = "03000000 01000000" + kSubMeshBody + Repeat(kZeroVector, 6);
inline const std::string kEffectMesh = "FEFFFFFF 03000000 01000000  FFFFFFFF" + kSubMeshBody +
                                       "01000000 03000000 02000000" + Repeat(kZeroVector, 6);

// A slot that plays the mesh "m" at one frame a second, one unit above its bundle. Each member is a run of
// fields that a test may change.
struct MeshSlot
{
    std::string startTime = "00000000";
    std::string versions = "01 04";
    std::string lifetime = "00000040";
    std::string velocity = kZeroVector;
    std::string blending = "05000000 06000000  0000003F 00000000  C7000000";  // fades out for 0.5 s
    std::string extras = kZeroVector;
    std::string loop = "00";
    std::string mesh = "m";
    std::string oldLoop{};
    std::string colors = "00";
    std::string rotation = kZeroVector;

    std::string Text() const
    {
        const std::string common = versions + lifetime + "06" + velocity + kZeroVector + kZeroVector +
                                   "00  00000000 0000803F 00000000  01000000 0000F041" + NameField("t") +
                                   blending + extras + loop;
        return "06000000" + startTime + common + NameField(mesh) + kZeroVector + oldLoop + kZeroVector +
               "0000803F  0000803F 0000803F 0000803F" + colors + rotation;
    }
};

inline std::string BundleOf(const std::vector<MeshSlot>& slots)
{
    std::string text = "02000000 00007A44 0000803F 00";
    for (const MeshSlot& slot : slots)
        text += slot.Text();
    return text + Repeat(kEmptySlot, 16 - slots.size()) + "00";
}
}  // namespace records
