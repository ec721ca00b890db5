/*
 * Fills the tuning from a file that holds floats in a fixed order after four skipped bytes.
 */
#include "world/flight/DamageTuning.h"

#include "base/ByteReader.h"

#include <cmath>

DamageTuning DamageTuning::Parse(ByteSpan file)
{
    DamageTuning tuning;
    // The order is that of the values in the file; moving an entry would give its number to
    // another field.
    float* const fields[] = {
        &tuning.normal.baseHeight, &tuning.critical.baseHeight,
        &tuning.text.baseHeight,   &tuning.holdTime,
        &tuning.growTime,          &tuning.fallbackPeakSize,
        &tuning.critical.peakSize, &tuning.normal.peakSize,
        &tuning.text.peakSize,     &tuning.growDivisor,
        &tuning.fadeTime,          &tuning.fallbackEndSize,
        &tuning.critical.endSize,  &tuning.normal.endSize,
        &tuning.text.endSize,      &tuning.shrinkDivisor,
        &tuning.riseDivisor,       &tuning.sidewaysShift,
        &tuning.maxPerCharacter,
    };

    ByteReader in(file);
    in.Skip(sizeof(int32_t));
    for (float* field : fields)
    {
        // Read even if it is then rejected, so that the next field still gets its own number.
        const float value = in.F32();
        if (!in.Failed() && std::isfinite(value))
            *field = value;
    }
    return tuning;
}
