#pragma once

#include "ui/J8UIBase.h"
#include "world/GuildEmblem.h"

#include <array>

class CJ8UIString;

// The name and the emblem of the player's guild.
class CUIMunpaInfo : public CJ8UIBase
{
public:
    CUIMunpaInfo();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;

    // Without `force`, an emblem that is shown stays. No guild takes it away.
    void SetGuildEmblem(int guildId, bool force);

private:
    void ShowName();

    std::array<CJ8UIString*, 3> m_texts{};
    CJ8UIBase* m_emblemArea = nullptr;
    GuildEmblem m_emblem;
    bool m_hasEmblem = false;
};
