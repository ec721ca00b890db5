#pragma once

// The local player is in a conversation that fills the screen, and no names show over heads.
inline bool g_bFullScreenTalk = false;
