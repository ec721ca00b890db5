/*
 * Reads a counted list of clips, and keeps none of them if any read fails.
 */
#include "engine/character/J8AnimList.h"

#include <algorithm>

void CJ8AnimList::Release()
{
    m_clips.clear();
    CJ8FileObject::Release();
}

bool CJ8AnimList::Load(LoadContext& file)
{
    // The oldest layout has twelve four-byte values, 48 bytes, which leaves 8 for the segment
    // count and the name.
    constexpr size_t kSmallestClip = 56;

    m_clips.resize(file.ReadCount(kSmallestClip));
    for (J8AnimClip& clip : m_clips)
        clip.Load(file);

    if (file.Failed())
        m_clips.clear();
    return !file.Failed();
}
