#pragma once

#include "ui/UIPtr.h"
#include "world/characters/Appearance.h"
#include "world/characters/LifeEntity.h"

class CHouseNamePlate;
struct HouseTableRow;

constexpr int kFirstHouseSid = 65000;

// What a player does at a piece of house furniture.
enum class HouseMotion
{
    None = 0,
    Harvest = 1,
    SecondHarvest = 2,
    Sit = 3,
    LieDown = 4,
};

// A player's house, with the owner's name floating above it.
class CHouseEntity : public CLifeEntity
{
public:
    CHouseEntity();
    ~CHouseEntity() override;

    // False when the house table lacks the TID.
    bool Create(const HouseInfo& info);

    void Tick() override;
    void Render() override;
    bool IsLifeNormal() const override { return true; }
    int GetStandClip() const override;

    // Such a house is half transparent, and the mouse passes through it.
    bool HidesPlayer() const;

    // The plate's colour says it too.
    void SetOpenToVisitors(bool open);
    void SetOwnerName(const std::string& name);
    const HouseTableRow* GetRow() const { return m_row; }
    CHouseNamePlate* GetPlate() const { return m_plate.get(); }

    int32_t m_iHouseId = 0;
    bool m_bOpenToVisitors = false;
    std::string m_strTimeText;
    std::string m_strOwnerName;

private:
    void LoadBody();
    void CreatePlate();

    const HouseTableRow* m_row = nullptr;
    UIPtr<CHouseNamePlate> m_plate;
};

// Puts the plates of nearer houses in front of those of farther ones.
void SortHousePlates();
