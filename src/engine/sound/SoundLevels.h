#pragma once

// What the settings say about all sounds.
struct SoundLevels
{
    float streamVolume = 1;
    float effectVolume = 1;
    float silentDistance = 32;  // a placed sample fades evenly from the listener to here
};
