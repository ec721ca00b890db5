/*
 * Reads and writes an emitter's settings in their stored order. Read takes several versions and
 * gives fields that an older one lacks a default or a value already read. Write knows only the
 * newest layout, so a change to one needs the same change in the other.
 */
#include "engine/fx/FXEmitterRecord.h"

#include "base/ByteReader.h"
#include "base/ByteWriter.h"
#include "engine/fx/J8FXPart.h"

namespace
{
// The versions of the record, by what each added.
enum Version : uint8_t
{
    // The values count up from 3, so kFollowing is 6 and equals kNewestVersion.
    kOldestRead = 3,
    kSizeRange,
    kAlignment,
    kFollowing,
};
}  // namespace

void FXEmitterRecord::Read(ByteReader& in, uint8_t version)
{
    *this = {};
    if (version < kOldestRead)
        return in.Fail();

    particleCount = in.I32();
    smallestSize = in.FiniteF32();
    // Older records hold a single size, which then serves as both ends of the range.
    largestSize = version >= kSizeRange ? in.FiniteF32() : smallestSize;
    shortestLife = in.FiniteF32();
    longestLife = in.FiniteF32();
    box = in.Finite<BoundingBox>();
    interval = in.FiniteF32();
    burstSize = in.I32();

    type = in.Read<FXEmitterType>();
    // Just these two types store a field of their own; for others the axis comes next.
    if (type == FXEmitterType::Cone)
        spread = in.FiniteF32();
    else if (type == FXEmitterType::ToTarget)
        target = in.Finite<Vector3>();
    axis = in.Finite<Vector3>();

    speed = in.FiniteF32();
    acceleration = in.FiniteF32();
    spinSpeed = in.FiniteF32();
    gravity = in.FiniteF32();
    colors.Read(in);

    hasPath = in.Bool8();
    if (hasPath)
    {
        pathFrameRate = in.FiniteF32();
        pathFile = in.FixedText(CJ8FXPart::kFileNameField);
    }
    // The version is tested first, so no byte is taken from a record that ends before this switch.
    alignsWithTravel = version >= kAlignment && in.Bool8();
    particlesFollow = version >= kFollowing && in.Bool8();
}

void FXEmitterRecord::Write(ByteWriter& out) const
{
    out.I32(particleCount).F32(smallestSize).F32(largestSize).F32(shortestLife).F32(longestLife);
    out.Write(box).F32(interval).I32(burstSize).Write(type);
    if (type == FXEmitterType::Cone)
        out.F32(spread);
    else if (type == FXEmitterType::ToTarget)
        out.Write(target);
    out.Write(axis).F32(speed).F32(acceleration).F32(spinSpeed).F32(gravity);
    colors.Write(out);

    out.U8(hasPath);
    if (hasPath)
        out.F32(pathFrameRate).FixedText(pathFile, CJ8FXPart::kFileNameField);
    out.U8(alignsWithTravel).U8(particlesFollow);
}
