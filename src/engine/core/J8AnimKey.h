#pragma once

#include "base/Math.h"

#include <optional>
#include <vector>

class ByteReader;

// Animation time is counted in frames of this rate, whatever the rate of the keys or of the screen.
constexpr float kFramesPerSecond = 30.0f;

// A list of evenly spaced keys: either vectors or rotations.
class CJ8AnimKey
{
public:
    enum class Kind : int32_t
    {
        Vector = 0,
        Rotation = 1,
    };

    // False, leaving the list empty, for a damaged record.
    bool Load(ByteReader& in);
    void Clear() { *this = {}; }

    Kind GetKind() const { return m_rotations.empty() ? Kind::Vector : Kind::Rotation; }
    size_t GetCount() const { return m_vectors.size() + m_rotations.size(); }
    bool IsEmpty() const { return GetCount() == 0; }
    float GetFrameCount() const { return static_cast<float>(GetCount()) * m_samplingRate / kFramesPerSecond; }

    // The value between the two keys around the frame. False, with `out` untouched, outside the keys
    // or for a list of the other kind.
    bool GetVector(float frame, Vector3& out) const;
    bool GetValueAt(float frame, Quaternion& out) const;

private:
    struct Position
    {
        size_t key;
        size_t nextKey;
        float fraction;
    };

    std::optional<Position> Locate(float frame, size_t keyCount) const;

    std::vector<Vector3> m_vectors;
    std::vector<Quaternion> m_rotations;
    float m_samplingRate = kFramesPerSecond;
};
