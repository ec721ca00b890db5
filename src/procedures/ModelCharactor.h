#pragma once

// Loads character files ahead of need, so that a character's first appearance does not stall a frame.
class CModelCharactor
{
public:
    CModelCharactor() { PreloadPlayerModels(); }

    void PreloadPlayerModels();
    void PreloadZoneNpcModels(int zone);
};

// Both empty the caches of parts, plugs, characters and effects.
void FlushCharacterModelCaches();
void FlushNpcModelCaches();
