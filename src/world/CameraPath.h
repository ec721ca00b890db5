#pragma once

#include "base/Math.h"
#include "base/TimePoint.h"

#include <optional>
#include <string_view>
#include <vector>

// A recorded flight of the camera; docs/formats.md has its file.
class CameraPath
{
public:
    struct Frame
    {
        Vector3 position;
        Vector3 direction;
        float time = 0;  // seconds since the first frame
    };

    void Clear() { m_frames.clear(); }
    // `time` is a reading of any clock that does not go back.
    void Record(const Vector3& position, const Vector3& direction, TimePoint time);

    // Between the two frames around that moment; nothing after the last one.
    std::optional<Frame> At(float time) const;

    // Writes nothing, and gives false, without a frame.
    bool Save(std::string_view fileName) const;
    // A missing or damaged file is logged and leaves the path as it was.
    bool Load(std::string_view fileName);

private:
    std::vector<Frame> m_frames;
    TimePoint m_recordingStart;
};
