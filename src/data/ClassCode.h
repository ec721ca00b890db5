#pragma once

#include <cstdint>

// The tens of a class code give its promotion stage, the units its line.

// 0 unpromoted, 1 or 2.
constexpr int GetClassTier(int classCode)
{
    if ((classCode >= 10 && classCode <= 12) || (classCode >= 60 && classCode <= 69))
        return 1;
    if ((classCode >= 20 && classCode <= 22) || (classCode >= 70 && classCode <= 79))
        return 2;
    return 0;
}

constexpr int GetUnpromotedClass(int classCode)
{
    return classCode - 10 * GetClassTier(classCode);
}

constexpr uint8_t GetClassLine(int classCode)
{
    switch (GetUnpromotedClass(classCode))
    {
    case 56:
    case 57: return 1;
    case 59: return 2;
    case 52: return 3;
    case 50:
    case 51: return 4;
    default: return 0;
    }
}

constexpr bool IsClassLine4(int classCode)
{
    return GetClassLine(classCode) == 4;
}
