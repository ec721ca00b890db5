#pragma once

#include "engine/core/J8Skin.h"

#include <array>

// The skins of one part, one for each level of detail. Shared through CJ8Mng<CJ8CPartSkins>.
class CJ8CPartSkins : public CJ8FileObject
{
public:
    static constexpr int kLevelCount = 4;

    CJ8CPartSkins() { AddType(ObjectType::PartSkins); }

    void Release() override;
    bool Load(LoadContext& file) override;

    // The most detailed skin stands in for a level that is empty or does not exist.
    CJ8Skin& GetSkin(int level);
    size_t GetRequiredJointCount() const;

private:
    void ReleaseSkins();

    std::array<CJ8Skin, kLevelCount> m_skins;
};
