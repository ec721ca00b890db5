#pragma once

#include "engine/core/ResManager.h"

class CJ8Chr;
class CJ8CPart;
class CJ8CPlug;

// Loaded models, to be copied: g_ChrResManager.GetOrLoad(fileName)->CopyTo(model).
extern CResManager<CJ8CPart> g_PartResManager;
extern CResManager<CJ8CPlug> g_PlugsResManager;
extern CResManager<CJ8Chr> g_ChrResManager;

// Reads one file of those that the deferred setters have asked for.
void LoadNextQueuedFile();

// Empties all three, in both resource sets.
void ReleaseCharacterCaches();
