/*
 * Packs a picture of 16 by 16 cells into bits and shows it as effects in the sky. Each row has a
 * mask of its dots, while the colours run on through the words without regard to rows; ColourPlace
 * finds them for both reading and writing. ShowFireworkPicture triggers the bursts, if asked for,
 * then the dots.
 */
#include "world/flight/FireworkPicture.h"

#include "base/Random.h"
#include "engine/fx/J8FXManager.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr float kDistance = 10;
constexpr float kHeight = 10;
constexpr float kDotGap = 0.4f;
constexpr float kTopLeft = 3.2f;

constexpr int32_t kBurstEffects[] = {310002, 310004, 310006};  // each has a second form after it
constexpr int32_t kEffectDot = 310007;                         // of colour 0

constexpr int kColoursToWord = 10;
constexpr int kFirstShift = 27;

// Which word holds the cell's colour, and where in it.
struct ColourPlace
{
    // For column 5 of row 2 the index is 37, so the colour is in word 3 at shift 27 - 3 * 7 = 6.
    explicit ColourPlace(Point cell)
        : word(static_cast<size_t>((cell.y * FireworkDesign::kSide + cell.x) / kColoursToWord)),
          shift(kFirstShift - 3 * ((cell.y * FireworkDesign::kSide + cell.x) % kColoursToWord))
    {}

    size_t word;
    int shift;
};
}  // namespace

bool FireworkDesign::HasDot(Point cell) const
{
    return (rowMasks.at(static_cast<size_t>(cell.y)) >> (kSide - 1 - cell.x) & 1) != 0;
}

uint8_t FireworkDesign::ColourOf(Point cell) const
{
    const ColourPlace place(cell);
    return colourWords.at(place.word) >> place.shift & 7;
}

void FireworkDesign::SetCell(Point cell, bool dot, uint8_t colour)
{
    const ColourPlace place(cell);
    const int bit = 1 << (kSide - 1 - cell.x);
    uint16_t& row = rowMasks.at(static_cast<size_t>(cell.y));
    row = static_cast<uint16_t>(dot ? row | bit : row & ~bit);
    uint32_t& word = colourWords.at(place.word);
    // The old three bits are cleared first. The colour must be 0 to 7, as a larger one would spill
    // into a neighbour's bits.
    word = (word & ~(7u << place.shift)) | uint32_t{colour} << place.shift;
}

void ShowFireworkPicture(const FireworkDesign& design, const Vector3& start, const Vector3& direction)
{
    const Vector3 origin = start + direction * kDistance + Vector3{0, kHeight, 0};
    if (design.burst)
        for (const int32_t effect : kBurstEffects)
            g_pFXManager->TriggerFX(effect + Random::Below(2), origin, &direction);

    // Turned first and moved after; the other order would swing the origin about the y axis.
    const Matrix44 place =
        Matrix44::RotationY(-std::atan2(direction.z, direction.x)) * Matrix44::Translation(origin);
    const Vector3 facing = g_pMyPlayer->GetDirection();
    for (int row = 0; row < FireworkDesign::kSide; ++row)
        for (int column = 0; column < FireworkDesign::kSide; ++column)
        {
            // Row 0 is at 3.2, row 8 at 0 and row 15 at -2.8, and the columns run likewise along
            // z.
            const Vector3 dot{0, kTopLeft - kDotGap * static_cast<float>(row),
                              kTopLeft - kDotGap * static_cast<float>(column)};
            if (design.HasDot({column, row}))
                g_pFXManager->TriggerFX(kEffectDot + design.ColourOf({column, row}), dot * place, &facing);
        }
}
