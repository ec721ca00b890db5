#pragma once

#include "ui/J8UIBase.h"
#include "ui/Pending.h"
#include "world/GuildEmblem.h"

#include <array>

class CJ8UIButton;
class CJ8UIEdit;

// Founds a guild: its name, and an emblem from a file.
class CUIMunpa_Create : public CJ8UIBase
{
public:
    CUIMunpa_Create();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Render() override;

    void EndRequest() { m_request.End(); }
    void SetEmblem(const GuildEmblem::Pixels& emblem);

private:
    void LayOut(const class ChildBinder& bind) const;
    void Create();
    static bool CheckName(const std::string& name);

    GuildEmblem::Pixels m_pixels{};  // all zero until one is chosen
    GuildEmblem m_emblem;
    CJ8UIBase* m_emblemArea = nullptr;
    CJ8UIButton* m_chooseButton = nullptr;
    CJ8UIEdit* m_name = nullptr;
    std::array<CJ8UIBase*, 2> m_factions{};
    Pending m_request;
};
