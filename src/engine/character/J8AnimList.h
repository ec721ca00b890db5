#pragma once

#include "engine/character/J8AnimClip.h"
#include "engine/core/J8FileObject.h"

// The clips of one kind of character (".j8anim"), shared through CJ8Mng<CJ8AnimList>.
class CJ8AnimList : public CJ8FileObject
{
public:
    CJ8AnimList() { AddType(ObjectType::AnimList); }

    void Release() override;
    bool Load(LoadContext& file) override;

    int GetCount() const { return static_cast<int>(m_clips.size()); }
    // Null outside the list.
    const J8AnimClip* GetClip(int index) const
    {
        return index >= 0 && index < GetCount() ? &m_clips[index] : nullptr;
    }

private:
    std::vector<J8AnimClip> m_clips;
};
