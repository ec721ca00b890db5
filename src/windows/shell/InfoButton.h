#pragma once

// The buttons of the two info panels beside the quick slots. Each shows and hides one window.
enum class InfoButton
{
    // The right panel
    Singong,
    Quest,
    Friends,
    GameInfo,
    SystemMenu,
    // The left panel
    AutoHunting,
    Guild,
    Master,
    Inventory,
    Character,

    Count,
};
