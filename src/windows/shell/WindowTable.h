#pragma once

#include "base/Geometry.h"
#include "ui/UITypes.h"
#include "windows/shell/InfoButton.h"
#include "windows/shell/WhileOpen.h"
#include "windows/shell/WindowRegistry.h"

#include <optional>
#include <span>
#include <string_view>

struct Room;

// The head-up display, behind the windows: what comes and goes, the bars and buttons, and what those may
// cover.
inline constexpr int kHudLayer = kDefaultLayer;
inline constexpr int kHudBarLayer = kHudLayer + 1;
inline constexpr int kHudBackLayer = kHudLayer + 2;

// The kind of window that an item lies in, which decides what price its tooltip shows.
enum class ItemPlace
{
    Elsewhere,
    Bag,
    PersonShop,
    OtherOwnWindow,
    ShopGoods,
    ShopBuyBack,  // another tab of the same window
};

// What is done to a window after its layout has been loaded, in this order.
struct WindowSettings
{
    enum class Start
    {
        Hidden,
        Shown,
        Unchanged,
    };

    // What a new size of the screen does to it.
    enum class Refit
    {
        Anchored,  // it moves by its anchor
        Placed,    // it is placed again
        Loaded,    // it is loaded, prepared and placed again
    };

    std::optional<int> layer;  // kWindowLayer without one
    std::optional<UIAnchor> anchor;
    std::optional<int> subRole;
    Start start = Start::Hidden;
    uint32_t whileOpen = 0;                // while_open bits
    std::optional<InfoButton> infoButton;  // that opens it
    ItemPlace itemPlace = ItemPlace::Elsewhere;
    void (*prepare)(CUIHandler&) = nullptr;
    Refit refit = Refit::Anchored;
    Point (*place)(const Room&) = nullptr;  // without one it stays where its layout has it
    void (*finish)(CUIHandler&) = nullptr;
};

struct WindowRow
{
    // Loads the window that `make` gave, and sets it up.
    void Build(CUIHandler& ui, CJ8UIBase& window) const;
    void Refit(CUIHandler& ui, CJ8UIBase& window) const;

    WindowKey key;
    OwnedWindow (*make)();
    CJ8UIBase* (*existing)(const CUIHandler& ui);  // null when it has not been made yet
    std::string_view layout;
    WindowSettings settings;

private:
    void Fit(CUIHandler& ui, CJ8UIBase& window) const;
};

// As the row of the window says that holds the icon.
ItemPlace PlaceOf(const CJ8UIBase& icon);

// After the screen has changed its size: what does not only move by its anchor.
void RefitWindows();

// In the order in which the windows are deleted.
std::span<const WindowRow> WindowTable();
