#pragma once

#include <cstdint>

// A control's type, numbered as in layout files.
enum class UIType : int32_t
{
    Base = 0,
    Button = 1,
    Static = 2,
    Progress = 3,
    Image = 4,
    ScrollBar = 5,
    String = 6,
    TrackBar = 7,
    Edit = 8,
    Icon = 9,
    Tooltip = 10,  // made by code only
    ClipArea = 13,
    List = 14,
    WebView = 15,
    Tree = 16,
};

enum class UIState
{
    None = 0,
    Dragged = 1,  // a window that follows the mouse
    Normal = 2,   // a usable button; a check button that is off
    Down = 3,     // a pressed button, a selected tab, a check button that is on
    DownHeld = 4,
    DownLatched = 5,
    Highlighted = 6,
    Disabled = 7,
};

// What a control tells its parent.
enum class UIMessage : uint32_t
{
    Click = 0x1,
    SecondClick = 0x2,  // of a double one: heard only by what steps on with each click
    EditUp = 0x4,
    EditDown = 0x8,
    Scrolled = 0x100,
    ImageLeftPress = 0x200,
    ImageRightPress = 0x400,
    AnimationEnded = 0x800,
    EditEnter = 0x1000,
    EditTab = 0x2000,
    EditEscape = 0x4000,
    IconLeftPress = 0x800000,
    IconRightPress = 0x1000000,
    IconMiddlePress = 0x2000000,
    IconHover = 0x4000000,
    TextLeftPress = 0x10000000,
    TextRightPress = 0x20000000,
    TreeLeftPress = 0x40000000,
    TreeRightPress = 0x80000000,
};

// How a window moves when the screen changes its size.
enum class UIAnchor
{
    None = 0,
    Right = 1,
    Bottom = 2,
    BottomRight = 3,
    Centre = 4,
    Middle = 5,  // keeps its distance from the screen's centre
    BottomLeftCorner = 6,
    BottomCentre = 7,
    CentreX = 8,
    RightCentre = 9,
};

// Bits of a control's style word. The bits of text controls are in TextStyle.h.
namespace ui_style
{
inline constexpr uint32_t kInFront = 0x1;  // a window stays in front of the others of its layer
inline constexpr uint32_t kModal = 0x2;    // a visible window takes all mouse input
}  // namespace ui_style

// Where PlaceNextTo puts a window. Without a vertical bit it keeps its own y.
namespace ui_side
{
inline constexpr uint32_t kLeft = 0x1;
inline constexpr uint32_t kRight = 0x2;
inline constexpr uint32_t kCentreX = 0x4;
inline constexpr uint32_t kTop = 0x8;
inline constexpr uint32_t kCentreY = 0x10;
inline constexpr uint32_t kBottom = 0x20;
}  // namespace ui_side

// What MouseProc made of an event.
using MouseResult = uint32_t;
inline constexpr MouseResult kMouseIgnored = 0;
inline constexpr MouseResult kMouseHandled = 0x1;
inline constexpr MouseResult kMouseInside = 0x2;
inline constexpr MouseResult kMouseTaken = kMouseHandled | kMouseInside;

inline constexpr int kFrontLayer = 0;
inline constexpr int kDefaultLayer = 5;
inline constexpr int kBackLayer = 9;
