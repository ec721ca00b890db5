/*
 * Composes the hex text of two long server bodies from fixed pieces and a few fields that a test
 * may change before it calls Text. Numbers are written with the low byte first. Nothing is checked
 * here, so a changed field has to keep the layout that the pieces after it rely on.
 */
#pragma once

#include "base/ByteWriter.h"
#include "tests/support/Hex.h"

#include <string>

// The server's bodies about the local player, written out as for Hex.

inline std::string HexZeros(size_t bytes)
{
    // Two digits make a byte, and the space parts it from the next piece: HexZeros(2) gives "0000
    // ".
    return std::string(2 * bytes, '0') + " ";
}

inline std::string HexFloat(float value)
{
    return ToHex(ByteWriter().F32(value).Data()) + " ";
}

struct OwnCharacterBody
{
    // The 04 counts the letters of the name, so a longer one needs its own count, as in "05
    // 'Clara'".
    std::string name = "04 'Mina'";
    std::string classCode = "35";
    // Level 12, which is 0C in hex.
    std::string level = "0C000000";
    // A sword in the hand, and five potions in the first cell.
    std::string bag =
        "0200  E9030000 00 A1 0100 0300" + HexZeros(34) + "B90B0000 00 A1 0500 0B00" + HexZeros(34);

    // The bag begins with its count, 0200 for two, and each entry takes 44 bytes: ten written out
    // and 34 zeros. The technique and skill lists are padded to a fixed length instead: one
    // technique of 7 bytes and six empty ones, then one skill of 5 bytes and 167 empty ones.
    std::string Text() const
    {
        return "08 0900 D2040000" + name + classCode + "01 02 01" + HexFloat(100) + HexFloat(120) +
               HexFloat(0) + level + "05000000 00000000" +                         // camp, size
               "0A00 0C00" + HexZeros(20) + "0300 0400 07000000 0200" +            // attributes, points
               "F401000000000000 E803000000000000 00000000" +                      // experience
               "50000000 64000000 1E000000 32000000 00000000 00" +                 // gauges, no buffs
               "03 00 00 01 01 00 00000000 00000000  00 00 00 00" +                // looks, modes
               "1027000000000000 2C01000000000000 02 01" + HexZeros(20) +          // money
               "'4711'" + HexZeros(16) + "01" + HexZeros(20) +                     // lock, second tab
               bag + "0000 0000 0000 0000 0000" +                                  //
               "591B0000 00 00 00" + HexZeros(6 * 7) +                             // technique 7001
               "BD1B0000 02" + HexZeros(167 * 5) +                                 // its skill 7101
               HexZeros(8 * 5) + "861C0000 03" + HexZeros(5) +                     // the light step
               HexZeros(105 + 2000) + "0100 05000000 0100" + HexZeros(40) + "06";  // quests
    }
};

struct MyStatusBody
{
    std::string level = "14000000";
    std::string gmMode = "00";
    std::string secondAttribute = "DE03 E803";
    std::string state = "00";

    // The leading 14 is the body's first byte and not the level, which follows it as 14000000, or
    // 20. Floats are spelled out here: 0000A040 is 5 and 0000803F is 1.
    std::string Text() const
    {
        return "14" + level + "05000000 0100 0200 09000000 0300 2003000000000000 00000000" + gmMode +
               "D007000000000000  1E00 1900" + secondAttribute + HexZeros(16) +  //
               "00 0000A040 00001041 B004 00004040 C8000000 96000000 0B00 1100" +
               HexZeros(24 + 10 + 1 + 4 + 1 + 4 + 1 + 16) +                    //
               "00000000 01 1400" + HexZeros(20) + "'twenty bytes of text'" +  //
               state + "00000000 64 00  01000000 02000000 03000000 0000803F 00000040 0300";
    }
};
