#pragma once

// The game's hotkeys. The numbers are the lines of a hotkey file, so they must not change.
enum class Hotkey
{
    ClickThrough = 0,  // while held, clicks pass characters and signboards
    ToggleRun = 1,
    Attack = 2,
    PickUp = 3,
    AttackKind = 4,
    Meditate = 5,
    PartyMenu = 6,
    MoveMode = 7,
    WeaponSwap = 8,
    NextTarget = 9,
    DrawWeapon = 10,
    SelectSelf = 11,
    PetAction = 12,
    MoveForward = 13,
    MoveBack = 14,
    MoveLeft = 15,
    MoveRight = 16,
    MainSlotFirst = 17,  // the ten slots of the main quick-slot bar
    MainSlotLast = 26,
    SlotPageFirst = 27,
    SlotPageLast = 30,
    AutoHunt = 31,
    ContextClick = 32,
    CycleMap = 33,
    KeyWindow = 34,
    Friends = 35,
    Character = 36,
    Inventory = 37,
    Techniques = 38,
    CharacterView = 39,
    Guild = 40,
    Party = 41,
    Master = 42,
    Quests = 43,
    ShopList = 44,
    Jewels = 45,
    FuryFirst = 46,
    FuryLast = 48,
    ItemNames = 49,
    ZoomIn = 50,
    ZoomOut = 51,
    LookBack = 52,
    MapZoomIn = 53,
    MapZoomOut = 54,
    TiltUp = 55,
    TiltDown = 56,
    TurnLeft = 57,
    TurnRight = 58,
    ScreenShot = 59,
    Cancel = 60,
    ChatCommand = 61,
    StatusLayout = 62,
    ExtraSlotFirst = 63,  // the thirty slots of the second to fourth page
    ExtraSlotLast = 92,
};

inline constexpr int kHotkeyCount = static_cast<int>(Hotkey::ExtraSlotLast) + 1;

// Steps through a run of hotkeys, such as the quick slots.
constexpr Hotkey operator+(Hotkey first, int offset)
{
    return static_cast<Hotkey>(static_cast<int>(first) + offset);
}
