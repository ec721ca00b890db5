#pragma once

#include "ui/J8UIBase.h"

class CHouseEntity;
class CJ8UIString;

// The owner's name above a house. A first click selects the house, a second walks to it.
class CHouseNamePlate : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;

    // The house owns its plate.
    void SetHouse(CHouseEntity& house, const std::string& name);

private:
    void ClickHouse() const;

    CJ8UIString* m_name = nullptr;
    CHouseEntity* m_house = nullptr;
};
