/*
 * Sets up a companion from its appear records, skips its ticks while it is out of sight and draws
 * its plate. The first record has to come with refresh false, since only then are plate and body
 * made; later ones reuse them. Each record also places the companion anew through its mover.
 */
#include "world/creatures/Companion.h"

#include "base/Clock.h"
#include "data/Texts.h"
#include "world/Party.h"
#include "world/creatures/CompanionMgr.h"
#include "world/movement/MoveController.h"
#include "world/movement/PathGrid.h"
#include "world/overhead/OverheadLabel.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

namespace
{
constexpr int32_t kTitleText = 656;
constexpr Color kFriendColour = 0xFF8BDB7C;
constexpr Color kFoeColour = 0xFFFF0000;
}  // namespace

CCompanion::CCompanion() : CCreature(EntityKind::Companion)
{
    m_pMover = std::make_unique<CMoveController>(g_pPathGrid);
}

void CCompanion::Apply(const AppearInfo& info, const PetTableRow& row, bool refresh)
{
    // Comes first because it stores the table row and the id that the steps below read.
    CCreature::Apply(info, row, refresh);
    if (!refresh)
    {
        MakePlate();
        BuildBody();
        m_bSelectMark = IsPartyMember(m_iSID);
    }
    // TakeName also sets the companion's own name, so it has to run before GetPlateName.
    m_pPlate->SetMasterName(TakeName(info.ownerName) + " " + GetUIString(kTitleText));
    m_pPlate->SetCompanionOwner(this, GetPlateName());

    m_moveMode = MoveMode::Stopped;
    SetPosition(
        m_pMover->Resume({MoveKind::Path, info.position, info.destination, info.speed}, GetElapsedTime()));
    if (refresh || IsUnderWay(info))
        SetAction({.type = ActionType::Stand, .point = info.destination});
    else
        StartStanding(info.facing);
}

void CCompanion::Tick()
{
    // The local player's own companion is ticked even while it is not shown.
    if (m_bShown || CCompanionMgr::IsMine(m_iSID))
        CCreature::Tick();
}

void CCompanion::DrawPlate()
{
    // Without the select mark, or when the top of the companion has no spot on the screen, the
    // plate is hidden.
    const std::optional<ScreenSpot> spot = m_bSelectMark ? ProjectToScreen(GetTopPos()) : std::nullopt;
    if (!spot)
        return HidePlate();

    const bool foe = GetRelationTo(*this) == Relation::Hostile;
    ShowPlateAt(spot->point, foe ? kFoeColour : kFriendColour);
}
