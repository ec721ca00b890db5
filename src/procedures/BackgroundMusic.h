#pragma once

#include <string_view>

// Plays the file over and over, in place of what g_iBgmHandle was playing.
void PlayBackgroundMusic(std::string_view fileName);
