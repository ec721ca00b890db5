/*
 * Reads evenly spaced keys and interpolates between them. Both getters pass their own array's size
 * to Locate, which turns a frame into two key indices and a fraction, so a list of the other kind
 * counts as having no keys.
 */
#include "engine/core/J8AnimKey.h"

#include "engine/core/MeshReader.h"

bool CJ8AnimKey::Load(ByteReader& in)
{
    Clear();
    const int32_t count = in.I32();
    if (count > 0)
    {
        const auto kind = static_cast<Kind>(in.I32());
        m_samplingRate = in.FiniteF32();
        if (kind == Kind::Vector)
            m_vectors = ReadFiniteArray<Vector3>(in, count);
        else if (kind == Kind::Rotation)
            m_rotations = ReadFiniteArray<Quaternion>(in, count);
        // An unknown kind has filled neither array and fails here too; a count of zero skips this
        // and is a valid, empty list.
        if (IsEmpty() || m_samplingRate < 0)
            in.Fail();
    }
    if (in.Failed())
        Clear();
    return !in.Failed();
}

std::optional<CJ8AnimKey::Position> CJ8AnimKey::Locate(float frame, size_t keyCount) const
{
    // At 15 keys a second, frame 5 gives place 2.5: half way between keys 2 and 3.
    const float place = frame * (m_samplingRate / kFramesPerSecond);
    // Negated so that a NaN is refused too. Without keys it refuses every frame, so keyCount - 1
    // cannot wrap.
    if (!(frame >= 0 && place < static_cast<float>(keyCount)))
        return std::nullopt;

    // The last key holds for its whole interval.
    const size_t key = std::min(static_cast<size_t>(place), keyCount - 1);
    return Position{key, std::min(key + 1, keyCount - 1), place - static_cast<float>(key)};
}

bool CJ8AnimKey::GetVector(float frame, Vector3& out) const
{
    const std::optional<Position> at = Locate(frame, m_vectors.size());
    if (at)
        out = Lerp(m_vectors[at->key], m_vectors[at->nextKey], at->fraction);
    return at.has_value();
}

bool CJ8AnimKey::GetValueAt(float frame, Quaternion& out) const
{
    const std::optional<Position> at = Locate(frame, m_rotations.size());
    if (at)
        out = Quaternion::Slerp(m_rotations[at->key], m_rotations[at->nextKey], at->fraction);
    return at.has_value();
}
