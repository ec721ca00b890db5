#pragma once

#include "settings/ColorSettings.h"

#include <array>
#include <string>

// The plain values of the settings, each with the default that a missing key gets. A comment names
// the key where the field's name does not give it away.
struct Options
{
    // The screen size that the layouts are drawn for, and the one to fall back on.
    static constexpr int kBaseWidth = 1024;
    static constexpr int kBaseHeight = 768;
    // At this width the windows use their small layouts.
    static constexpr int kSmallWidth = 800;

    using Distances = std::array<int, 3>;  // one for each quality level

    int screenWidth = kBaseWidth;
    int screenHeight = kBaseHeight;
    bool windowed = true;
    float uiScaleX = 1.0f;  // not stored: the screen size over the base size
    float uiScaleY = 1.0f;
    std::string fontFace = "SimSun";
    int freeFont = 0;  // the size of the safe-zone lines: small, medium, large

    // Quality levels, 0 to 2.
    int sightLevel = 2;
    int characterSightLevel = 1;  // SIGHTCHAR
    int shapeLevel = 1;
    int grassLevel = 0;  // GLASS
    int motionBlurLevel = 2;

    Distances sightDistances = {96, 160, 256};
    Distances characterSightDistances = {40, 50, 64};
    Distances shapeDistances = {60, 100, 150};
    Distances grassDistances = {12, 24, 48};

    bool fineTextures = true;  // TEXTURE
    bool voiceOn = true;
    bool showNames = true;
    bool characterShadows = true;
    bool effects = true;
    bool edgeTurning = true;  // CAMERA
    int bloom = 0;
    int cameraSpeed = 240;  // degrees a second
    ColorSettings color;

    bool mouseMove = true;
    bool autoCamera = false;
    bool chatHelp = true;
    bool tradePermit = true;
    bool pvpPermit = true;
    bool omockPermit = true;  // invitations to the board game
    bool uiValueView = true;
    bool itemView = false;
    bool summonRefuse = false;

    // These two belong to the account.
    bool quickSlotLock = false;
    bool skillShaking = true;
};
