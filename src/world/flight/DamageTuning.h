#pragma once

#include "base/Bytes.h"

// How floating damage numbers move: "EffectMove\EffectMove.EfDat". Times are milliseconds.
struct DamageTuning
{
    struct Look
    {
        float baseHeight;
        float peakSize;
        float endSize;
    };

    // What the file does not reach, or gives no number for, keeps its default.
    static DamageTuning Parse(ByteSpan file);

    Look normal{0.07f, 1.5f, 0.5f};
    Look critical{0.07f, 3, 1};
    Look text{0.07f, 1.5f, 0.5f};

    float growTime = 250;
    float holdTime = 300;
    float fadeTime = 0;  // only the fade is visible, so a file is expected to set this
    float growDivisor = 1;
    float shrinkDivisor = 1;
    float riseDivisor = 10;
    float fallbackPeakSize = 0.1f;  // these two stand in for a size that is not positive
    float fallbackEndSize = 0.1f;
    float sidewaysShift = 0;
    float maxPerCharacter = 4;  // 0: no limit
};
