#pragma once

#include "base/ByteWriter.h"
#include "base/Clock.h"
#include "engine/character/CharacterCaches.h"
#include "engine/character/J8Chr.h"
#include "engine/core/J8Camera.h"
#include "platform/Files.h"
#include "tests/engine/core/Records.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestEngine.h"

// The files of a character of two joints, written out field by field as text for Hex.
namespace character_files
{
template <class T>
std::string Fields(std::initializer_list<T> values)
{
    return ToHex(ByteWriter().Array(values).Data());
}

inline std::string Floats(std::initializer_list<float> values)
{
    return Fields(values);
}

inline std::string Ints(std::initializer_list<int32_t> values)
{
    return Fields(values);
}

inline std::string Name(std::string_view text)
{
    return ToHex(ByteWriter().Text32(text).Data());
}

inline std::string Placement(float y, float scale = 1)
{
    return Name("") + Floats({0, y, 0, 0, 0, 0, 1, scale, scale, scale});
}

// A root, and a hand at height 2 that moves along x by one unit in ten frames.
inline std::string Joints()
{
    return Placement(0) + Ints({0, 0, 1}) +  // no keys, no extra keys, one child
           Placement(2) + Ints({1, 3, 0}) + Floats({1, 0, 2, 0, 3, 2, 0, 6, 2, 0}) + Ints({0, 0, 0, 0});
}

inline std::string Clips()
{
    // Frames 0 to 30, looping, in the oldest form.
    const std::string walk =
        Floats({0, 0, 30, 30, 0, 0, 0, 0, 0.25f}) + Ints({1}) + Floats({-1, -1}) + Ints({0}) + Name("walk");
    // Frames 30 to 60, held half a second, with a trail from 30 to 50 and everything that can happen.
    const std::string strike = Floats({-5, 0.5f, 30, 60, 30, 30, 50, 33, 34, 35, 39, 0.25f}) + Ints({0}) +
                               Floats({36, 45}) + Ints({0}) + Name("strike") + Floats({33, 0, 0, 0}) +
                               Ints({0, -1, -1, -1}) + Ints({7, -1, 8, 9}) + Ints({2}) + Floats({33}) +
                               Ints({1, 0, 1}) + Floats({50}) + Ints({2, 0, 0});
    return Ints({2}) + walk + strike;
}

inline std::string ShortMaterial(int32_t flags = 0)
{
    return Floats({1, 0.5f, 0.5f, 1, 1, 1, 1, 1, 0, 0, 0, 1, 0, 0, 0, 0, 10}) + Ints({4, 0, 2, flags, 5, 6});
}

// With an overlay that is added and scrolls.
inline std::string LongMaterial(int32_t flags = 0)
{
    return ShortMaterial(flags) + Ints({7, 1, 2, 0}) + Floats({1, 0});
}

inline std::string Skins()
{
    const std::string unused = Name("") + Ints({0, 0});
    return Name("") + records::kSkin + unused + unused + unused;
}

inline std::string Part(std::string_view secondTexture = "")
{
    return Name("") + Ints({1}) + LongMaterial(0x5) + Name("skin.dxt") + Name("body.skins") + "00" +
           Name(secondTexture);
}

// On mount 0, with a trail of four samples from 1 to 2 along the blade.
inline std::string Plug()
{
    return Name("") + Ints({0x30000, 0}) + Floats({0, 0, 0}) + LongMaterial() + Name("sword.j8pmesh") +
           Name("skin.dxt") + Name("") + Ints({4}) + "FF8080FF" + Floats({1, 2}) + Name("skin.dxt") + "00";
}

// One effect plug on joint 1.
inline std::string EffectPlugs(std::string_view effect = "")
{
    return Name("") + Ints({1}) + Name("") + Name(effect) + "01000002" + Floats({0, 0, 0, 0, 0, 0, 1}) +
           Ints({5});
}

// Mount 0 is on the hand and mount 1 on the root; the hand is the secondary layer's.
inline std::string Character(int32_t version = -6, int32_t lastJoint = 1, bool namesOnly = false)
{
    const auto since = [version](int32_t first, const std::string& fields) {
        return version <= first ? fields : "";
    };
    const std::string rest = Floats({0, 0, 0, 0, 0, 0, 1});
    const std::string noMounts = Ints({-1, -1, -1, -1, -1});
    return Placement(0) + Name("") + Name("") + Name("") + since(-1, Ints({version})) + Name("two.j8joint") +
           since(-5, Ints({namesOnly})) + Ints({2}) + Name("body.j8cpart") + Name("") + Ints({1}) +
           Name("sword.j8cplug") + Name("two.j8anim") + Ints({-1, 1, -1, lastJoint}) + Ints({1, 2, 3, 4}) +
           Name("") + since(-1, Name("action.fxplug")) +
           since(-2, Ints({2, 1}) + rest + since(-4, Name("Shot")) + Ints({0}) + rest +
                         since(-4, Name("Back")) + Ints({0, 1, -1, -1, -1})) +
           since(-3, noMounts + noMounts + noMounts + Ints({0, 1, -1, 1, 0})) +
           since(-6, Ints({1, 0}) + Name("emblem") +
                         Floats({0.3f, 0.3f, 0.3f, 0, 0.6f, 0.8f, 0, 0.8f, -0.6f}) + Ints({0, 1}) +
                         Floats({0.25f, 0.5f, 0.75f}) + "01");
}

inline void Save(std::string_view fileName, const std::string& fields)
{
    platform::SaveFile(fileName, Hex(fields));
}

inline void SaveAll()
{
    Save("two.j8joint", Joints());
    Save("two.j8anim", Clips());
    Save("skin.dxt", records::kTexture);
    Save("sword.j8pmesh", records::kProgressiveMesh);
    Save("body.skins", Skins());
    Save("body.j8cpart", Part());
    Save("sword.j8cplug", Plug());
    Save("action.fxplug", EffectPlugs());
    Save("hero.j8chr", Character());
}

template <class T>
bool LoadFields(T& object, const std::string& fields)
{
    const Bytes bytes = Hex(fields);
    LoadContext file(bytes);
    return object.Load(file) && file.AtEnd();
}
}  // namespace character_files

// That character, loaded, ten units in front of a camera.
class CharacterFixture : public testing::Test
{
protected:
    void SetUp() override
    {
        character_files::SaveAll();
        m_camera.SetVectors({0, 1, -10}, {0, 1, 0}, {0, 1, 0});
        m_camera.Apply();
        ASSERT_TRUE(m_hero.LoadFromFile("hero.j8chr"));
    }

    void TearDown() override { ReleaseCharacterCaches(); }

    void Step(float seconds)
    {
        g_fFrameTime = seconds;
        m_hero.Tick();
    }

    TempInstallation m_installation;
    TestEngine m_engine;
    LogCapture m_log;
    CJ8Camera m_camera;
    CJ8Chr m_hero;
};
