/*
 * Records camera positions and directions over time, plays them back by blending neighbouring
 * frames, and keeps them in a file. The whole class relies on the frames being sorted by time:
 * recording never adds an earlier one, and loading refuses a file that breaks the order.
 */
#include "world/CameraPath.h"

#include "base/ByteReader.h"
#include "base/ByteWriter.h"
#include "base/Log.h"
#include "platform/Files.h"

#include <algorithm>

void CameraPath::Record(const Vector3& position, const Vector3& direction, TimePoint time)
{
    if (m_frames.empty())
        m_recordingStart = time;

    // Frames added to a loaded path must not come before its end.
    const float earliest = m_frames.empty() ? 0.0f : m_frames.back().time;
    // If the last frame lies at 12 seconds and the clock gives 3, the new frame is stored at 12.
    m_frames.push_back({position, direction, std::max(time - m_recordingStart, earliest)});
}

std::optional<CameraPath::Frame> CameraPath::At(float time) const
{
    // Finds the first frame not before `time`. The one ahead of it is strictly earlier, so the
    // division below never meets zero, even with frames of equal time. Between frames at 2 and 4,
    // a time of 3 gives a share of 0.5.
    const auto next = std::ranges::lower_bound(m_frames, time, {}, &Frame::time);
    if (next == m_frames.end())
        return std::nullopt;
    if (next == m_frames.begin())
        return *next;

    const Frame& last = *std::prev(next);
    const float share = (time - last.time) / (next->time - last.time);
    return Frame{Lerp(last.position, next->position, share), Lerp(last.direction, next->direction, share),
                 time};
}

bool CameraPath::Save(std::string_view fileName) const
{
    if (m_frames.empty())
        return false;

    ByteWriter out;
    out.I32(static_cast<int32_t>(m_frames.size())).Array(m_frames);
    return platform::SaveFile(fileName, out.Data());
}

bool CameraPath::Load(std::string_view fileName)
{
    const std::optional<Bytes> file = platform::ReadFile(fileName);
    if (!file)
    {
        WriteLog("{} - Can't open file(read) ", fileName);
        return false;
    }

    ByteReader in(*file);
    std::vector<Frame> frames(in.Count32(sizeof(Frame)));
    for (Frame& frame : frames)
        frame = in.Finite<Frame>();

    if (in.Failed() || !std::ranges::is_sorted(frames, {}, &Frame::time))
    {
        WriteLog("The camera path {} is damaged", fileName);
        return false;
    }

    m_frames = std::move(frames);
    return true;
}
