#pragma once

#include "engine/core/J8AnimKey.h"
#include "engine/core/J8FileObject.h"

// The keys that move one transform. It can be copied.
class CJ8AnimKeySet : public CJ8FileObject
{
public:
    void Release() override;
    bool Load(LoadContext& file) override;
    // The three lists without a name record, as they stand inside a joint.
    bool LoadLists(ByteReader& in);

    const CJ8AnimKey& PositionKeys() const { return m_position; }
    const CJ8AnimKey& RotationKeys() const { return m_rotation; }
    const CJ8AnimKey& ScaleKeys() const { return m_scale; }

    // That of the longest list.
    float GetFrameCount() const;

private:
    CJ8AnimKey m_position;
    CJ8AnimKey m_rotation;
    CJ8AnimKey m_scale;
};
