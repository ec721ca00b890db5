#pragma once

#include "ui/J8UIBase.h"
#include "windows/character/EquipAreas.h"
#include "windows/character/InitiationPartner.h"
#include "windows/character/StatGroups.h"

class CInitiateInventory;
class CUIChr_View;
class CUIJewelView;

// The character window of an initiation's partner, with the layout of the player's own.
class CUICharacterView_New : public CJ8UIBase
{
public:
    static constexpr const char* kLayoutFile = "UI\\ui_CharInfo.uif";

    // The icons must outlive it.
    CUICharacterView_New(const InitiationPartner& partner, const CInitiateInventory& items);
    ~CUICharacterView_New() override;

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    void PlaceIcons();
    void ShowFigure();
    void ToggleJewels();

    const InitiationPartner m_partner;
    const CInitiateInventory& m_items;
    EquipAreas m_areas;
    StatGroups m_groups;
    CUIChr_View* m_view = nullptr;
    UIPtr<CUIJewelView> m_jewels;  // made when it is first asked for
};
