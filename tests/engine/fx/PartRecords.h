/*
 * Builds effect parts and shapes as hex text, which becomes bytes once a test passes it to Hex.
 * Each kind has a struct with working defaults; its Slot joins the fields in file order and hands
 * them to a PartSlot. PartSlot adds the fields that the kinds share, and File wraps the result
 * into a whole bundle. Shape writes a shape file in the same way.
 */
#pragma once

#include "tests/engine/fx/BundleRecords.h"

#include <initializer_list>

// Effect parts in the notation of Hex. Each member is a run of fields that a test may change.
namespace records
{
// Takes the floats as they lie in memory, so the text is in little-endian order only on a machine
// of that order.
inline std::string F(std::initializer_list<float> values)
{
    return ToHex({reinterpret_cast<const uint8_t*>(values.begin()), values.size() * sizeof(float)});
}

inline std::string I(int32_t value)
{
    return ToHex({reinterpret_cast<const uint8_t*>(&value), sizeof(value)});
}

// Red for the first hundredth of the life, green for the others.
inline const std::string kColorTable = "01 64000000 0000FFFF" + Repeat("00FF00FF", 99);

// Each Slot fills the first three members by position and leaves the rest at their defaults, so
// these three have to stay in front.
struct PartSlot
{
    std::string kind;
    std::string version;
    std::string record;
    float lifetime = 2;
    std::string velocity = kZeroVector;
    std::string spin = kZeroVector;
    std::string kindSwitch = "00";
    std::string position = kZeroVector;
    std::string textures = I(1) + F({1}) + NameField("t");
    std::string fadeOutAndIn = F({0, 0});
    std::string flags = "C7000000";

    std::string Text() const
    {
        return kind + "000000 00000000" + version + "04" + F({lifetime}) + kind + velocity + kZeroVector +
               spin + kindSwitch + position + textures + "05000000 02000000" + fadeOutAndIn + flags +
               kZeroVector + "00" + record;
    }

    // A bundle file that has this part so many times.
    std::string File(size_t copies = 1) const
    {
        // A bundle has 16 slots: 2 copies leave 14 empty ones. With more than 16 copies the
        // unsigned difference would wrap round.
        return "02000000 00007A44 0000803F 00" + Repeat(Text(), copies) + Repeat(kEmptySlot, 16 - copies) +
               "00";
    }
};

// One particle of size 2 that lives for 1.5 seconds and flies along +x at speed 1.
struct Emitter
{
    // Tests name the members in braces, which needs a struct without constructors and the names in
    // the order declared here. An empty string leaves a field out, which is how older layouts are
    // written.
    int32_t count = 1;
    std::string sizes = F({2, 2});
    std::string lives = F({1.5f, 1.5f});
    std::string box = kZeroVector + kZeroVector;
    std::string bursts = F({0}) + I(1);
    // What follows depends on the type: one angle for 1, the three coordinates of a target for 2.
    std::string type = I(1) + F({0});
    std::string axis = F({1, 0, 0});
    std::string motion = F({1, 0, 0, 0});  // speed, acceleration, spin, gravity
    std::string colors = "00";
    std::string path = "00";
    std::string alignedAndFollow = "00 00";

    PartSlot Slot(const char* version = "06") const
    {
        return {"01", version,
                I(count) + sizes + lives + box + bursts + type + axis + motion + colors + path +
                    alignedAndFollow};
    }
};

// 2 wide and 4 high.
struct Billboard
{
    int32_t quads = 1;
    std::string loop = "01";
    float pull = 0;
    std::string fixedRotation = "00" + kZeroVector;
    std::string upright = "00";
    std::string growth = F({0, 0, 0, 0});
    std::string colors = "00";

    PartSlot Slot(const char* version = "06") const
    {
        // The size is fixed at 2 by 4, and the tests derive their expected corners from it.
        return {"02", version,
                I(quads) + F({2, 4}) + loop + F({pull}) + fixedRotation + upright + growth + colors};
    }
};

struct Model
{
    std::string shape = "s";
    std::string scroll = "00" + F({0, 0});
    std::string scaleVelocity = kZeroVector;
    std::string loop = "00";
    std::string scaleAcceleration = kZeroVector;
    std::string frameRate = F({30});
    std::string scale = F({1, 1, 1});
    std::string colors = "00";

    PartSlot Slot(const char* version = "06") const
    {
        return {"03", version,
                NameField(shape) + scroll + scaleVelocity + loop + scaleAcceleration + frameRate + scale +
                    colors};
    }
};

// 2 along x and 4 along z.
struct Decal
{
    std::string growth = F({0, 0, 0, 0});
    std::string height = F({0});
    std::string colors = "00";

    PartSlot Slot(const char* version = "02") const
    {
        return {"04", version, F({2, 4}) + growth + "01" + height + colors};
    }
};

// From (0, 8, 0) to the origin, 1 wide.
struct Lightning
{
    // Low and high corner of the start box, then of the end box. As the two corners of a box are
    // equal, the bolt's ends do not vary by chance.
    std::string boxes = F({0, 8, 0, 0, 8, 0}) + kZeroVector + kZeroVector;
    int32_t maxBends = 0;
    int32_t minBends = 0;
    float growth = 0;
    float jitter = 0;
    float flicker = 0;
    std::string colors = "00";

    PartSlot Slot(const char* version = "02") const
    {
        return {"05", version,
                boxes + I(maxBends) + I(minBends) + F({growth}) + "01 00" + F({jitter, 0.5f, 0.5f, flicker}) +
                    colors};
    }
};

// The length goes in front as four bytes; the quotes make Hex take the characters themselves.
inline std::string Name(const std::string& name)
{
    return I(static_cast<int32_t>(name.size())) + "'" + name + "'";
}

// Parts that show the mesh "p", which is kProgressiveMesh.
struct Shape
{
    // An empty string leaves out the mark and the number together.
    std::string version = "'kestrel0' 07000000";
    std::string scale = F({1, 1, 1});
    std::string keys{};
    size_t parts = 1;
    std::string mesh = "p";
    std::string flags = "00000000";
    std::string textures = I(1) + F({10}) + Name("t0000.dxt");

    std::string Text() const
    {
        const std::string drawState =
            Repeat(F({1}), 17) + "04000000 00000000 02000000" + flags + "05000000 06000000";
        // The same parts value gives the count and the repeats, so the two agree for any number.
        return Name("shape") + version + kZeroVector + F({0, 0, 0, 1}) + scale + Name(keys) + Name("") +
               Name("") + I(static_cast<int32_t>(parts)) +
               Repeat(kZeroVector + Name(mesh) + drawState + textures, parts) + Repeat("00000000", 5);
    }
};
}  // namespace records
