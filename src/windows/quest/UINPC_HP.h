#pragma once

#include "base/Color.h"
#include "ui/J8UIBase.h"
#include "world/characters/EntityTypes.h"
#include "world/characters/LevelColour.h"

#include <array>
#include <string>

class CJ8UIString;
class CLifeEntity;
class CPet;
class CUICharacterStatus2;
class J8UIProgress;

// The plate that describes the selected target. It grows downwards by a share bar and the status effects.
class CUINPC_HP : public CJ8UIBase
{
public:
    static constexpr int kUnknownLevel = 300;

    // Who has just been chosen as the target. Who is dead leaves the plate as it is.
    void ShowTarget(int sid);
    void SetTargetKind(EntityKind kind, NpcType type);
    void SetName(const std::string& name);
    void RenameShown(const std::string& oldName, const std::string& newName);
    // A player's level is only compared with the own.
    void SetLevel(int level, bool isPlayer);
    void SetLevelImage(Color colour);
    void SetHP(int current, int maximum);
    void ShowHPText(bool show);
    // Shows that many harmony images.
    void SetHonor(int count);
    // Beside the plate.
    void OpenPartyMenu() const;
    void SetShareBars(uint16_t first, uint16_t second, uint16_t third);
    void HideShareBars();
    // Between room for all status effects and for two rows of them.
    void ToggleLayout();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    bool IsPlayerTarget() const { return m_kind == EntityKind::Player; }
    // UINPC_HPTarget.cpp
    void ShowCharacter(const CLifeEntity& character);
    void ShowPet(const CPet& pet);
    void FollowPet();
    void OpenFor(EntityKind kind, NpcType type);
    void DescribePlayer(const CLifeEntity& player);
    void DescribeNpc(const CLifeEntity& npc);
    void DescribeCreature(const CLifeEntity& creature, bool levelKnown);

    void CreateStrip();
    void RefreshStatusStrip();
    void ShowStrip(bool show);
    void SetStripRows(int count, bool show);
    void RelayoutAll();
    void Pulse();

    std::array<CJ8UIImage*, kLevelColours.size()> m_levelImages{};
    std::array<CJ8UIImage*, 7> m_harmony{};
    std::array<CJ8UIImage*, 3> m_relativeLevels{};  // above, near and below the own
    std::array<CJ8UIImage*, 3> m_shares{};
    CJ8UIImage* m_shareFrame = nullptr;
    CJ8UIImage* m_pkLine = nullptr;
    CJ8UIImage* m_stripTop = nullptr;
    CJ8UIImage* m_stripMiddle = nullptr;
    CJ8UIImage* m_stripBottom = nullptr;
    CJ8UIString* m_stripCaption = nullptr;
    CJ8UIString* m_name = nullptr;
    CJ8UIString* m_level = nullptr;
    CJ8UIString* m_hpText = nullptr;
    J8UIProgress* m_hpBar = nullptr;
    CUICharacterStatus2* m_strip = nullptr;

    EntityKind m_kind = EntityKind::Npc;
    NpcType m_type = NpcType::None;
    std::pair<std::string, int> m_pet;  // the selected one's name and level
    bool m_showsValues = false;         // by the settings
    int m_stateCount = 0;
    bool m_compact = false;
    float m_pulse = 0;
    bool m_pulsePhase = false;
};
