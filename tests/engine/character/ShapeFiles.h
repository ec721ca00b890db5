#pragma once

#include "tests/engine/character/CharacterFiles.h"
#include "tests/engine/fx/BundleRecords.h"

// The files of a shape, in the notation of the character's. Its one mesh fills the box from the origin to
// (4, 4, 2) and faces -z.
namespace shape_files
{
using namespace character_files;

inline std::string SubMesh(int32_t flags = 0, float x = 0, std::string_view mesh = "sword.j8pmesh")
{
    return Floats({x, 0, 0}) + Name(mesh) + ShortMaterial(flags) + Ints({3}) + Floats({10}) +
           Name("skin.dxt") + Name("") + Name("t0000.dxt");
}

inline std::string ShapePart(std::initializer_list<std::string> subMeshes = {SubMesh()})
{
    std::string text =
        Placement(0) + Name("") + Name("") + Name("") + Ints({static_cast<int>(subMeshes.size())});
    for (const std::string& subMesh : subMeshes)
        text += subMesh;
    return text + Ints({1, 2, 3, 4, 5});
}

// The effect "a.fxb", one unit along x from its carrier. `jointWord` must be of version 2.
inline std::string EffectPlug(const std::string& jointWord, int32_t id = 5)
{
    return Name("") + Name("a.fxb") + jointWord + Floats({1, 0, 0, 0, 0, 0, 1}) + Ints({id});
}

// Frames 0 to 30 at ten a second, with a part, a damaged part, a light, an effect on each part and a
// character.
inline std::string Shape(const std::string& clips = Ints({0}))
{
    return Placement(0) + Name("") + Ints({0}) + Floats({0, 30, 10}) + Ints({2}) + Name("wall.part") +
           Name("damaged.part") + clips + Ints({1}) + records::kLight + "01" + Name("") + Ints({2}) +
           EffectPlug("0000 00 02") + EffectPlug("0100 00 02") + Ints({1}) + Name("hero.j8chr");
}

inline void SaveShapeFiles()
{
    SaveAll();
    Save("t0000.dxt", records::kTexture);
    Save("m", records::kEffectMesh);
    Save("a.fxb", records::BundleOf({{}}));
    Save("wall.part", ShapePart());
    Save("damaged.part", "00");
    Save("hut.j8shape", Shape());
}
}  // namespace shape_files

class ShapeFixture : public CharacterFixture
{
protected:
    ShapeFixture() { shape_files::SaveShapeFiles(); }

    void Look(const Vector3& eye, const Vector3& target)
    {
        m_camera.SetVectors(eye, target, {0, 1, 0});
        m_camera.Apply();
    }
};
