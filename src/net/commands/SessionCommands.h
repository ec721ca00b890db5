#pragma once

#include <cstdint>

// The second byte of Command::ZoneEntry and Command::Session.

// Command::ZoneEntry at character select.
enum class CharSelectSub : uint8_t
{
    Greet = 0x01,
    List = 0x02,
    Create = 0x03,
    Deleted = 0x04,
    Select = 0x05,
    Faction = 0xA6,
    Delete = 0xB2,
    CancelDeletion = 0xB3,
};

enum class ZoneEntrySub : uint8_t
{
    Enter = 7,
    Customize = 180,
    Look = 181,
    Camp = 182,
    Area = 185,
};

enum class SessionSub : uint8_t
{
    LeaveGame = 6,
    MoveServer = 7,
    ToLogin = 8,
    ToCharacterSelect = 9,
};
