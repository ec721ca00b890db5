/*
 * Shows a house's name and turns presses on the plate's image into actions: a right press goes to
 * the showHouse hook, a left press targets the house or, if it was the target already, sets off
 * towards it.
 */
#include "world/overhead/HouseNamePlate.h"

#include "ui/ChildBinder.h"
#include "world/House.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/overhead/OverheadHooks.h"
#include "world/player/WalkUpTo.h"

namespace
{
constexpr Color kOpenHouseColour = 0xFFDCDC00;
}  // namespace

bool CHouseNamePlate::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    ChildBinder bind(*this, "CHouseNamePlate");
    m_name = bind.Text("name");
    bind.Image("img")->SetClickable(true);
    return true;
}

void CHouseNamePlate::SetHouse(CHouseEntity& house, const std::string& name)
{
    m_house = &house;
    // The colour is taken once, here; after the house opens or closes, it follows only with
    // another call.
    m_name->SetColor(house.m_bOpenToVisitors ? kOpenHouseColour : kWhite);
    m_name->SetString(name);
}

bool CHouseNamePlate::ReceiveMessage(CJ8UIBase*, UIMessage message)
{
    if (message == UIMessage::ImageRightPress)
        g_OverheadHooks.showHouse(m_house);
    else if (message == UIMessage::ImageLeftPress && m_house && g_OverheadHooks.takesClicks())
        ClickHouse();
    return true;
}

void CHouseNamePlate::ClickHouse() const
{
    // Has to be read before SelectTarget, or a first click could pass for a second.
    const bool wasTarget = g_pLifeEntityMgr->GetTargetSID() == m_house->GetSID();
    g_OwnHouse.clickedId = m_house->m_iHouseId;
    g_pLifeEntityMgr->SelectTarget(m_house->GetSID());
    if (wasTarget && g_OverheadHooks.setsOff())
        WalkUpTo(InteractKind::House, m_house->GetSID(), m_house->GetPosition());
}
