/*
 * Keeps the companions in view: creates them, finds them, fades out distant ones and decides whose
 * names show.
 */
#include "world/creatures/CompanionMgr.h"

#include "data/TableMgr.h"
#include "world/Party.h"
#include "world/creatures/Companion.h"
#include "world/player/MyPlayer.h"
#include "world/player/RegionWindow.h"

// Registers itself as the global manager, and the destructor clears that pointer, so only one may
// exist at a time.
CCompanionMgr::CCompanionMgr()
{
    g_pCompanionMgr = this;
}

CCompanionMgr::~CCompanionMgr()
{
    g_pCompanionMgr = nullptr;
}

CLifeEntity* CCompanionMgr::Find(int sid) const
{
    return FindCreature(sid);
}

// The range is tested first because a pet's id can give the same owner: 2507 and 17507 both lead
// to player 7.
bool CCompanionMgr::IsMine(int sid)
{
    return IsCompanionSid(sid) && g_pMyPlayer && OwnerOfCreature(sid) == g_pMyPlayer->GetSID();
}

bool CCompanionMgr::CullByCell(int cellX, int cellZ)
{
    const std::optional<RegionWindow> window = RegionWindow::Around(cellX, cellZ);
    if (!window)
        return false;

    for (const auto& [sid, companion] : m_creatures)
    {
        // One already fading is left alone, so its fade does not start over. Nothing is erased
        // here.
        if (!companion->IsFadingOut() && !window->Contains(companion->GetPosition()))
            companion->SetFadeState(FadeState::StartFadeOut);
    }
    return true;
}

std::unique_ptr<CCreature> CCompanionMgr::Make(int sid, const PetTableRow& row) const
{
    // Both the id's range and the row's type must fit, otherwise there is no companion.
    return IsCompanionSid(sid) && row.petType == PetType::Companion ? std::make_unique<CCompanion>()
                                                                    : nullptr;
}

void CCompanionMgr::UpdateMissedMark(CCreature& companion, bool selected) const
{
    // Its owner's party always sees its name.
    companion.SetSelectMark(selected || IsPartyMember(companion.GetSID()),
                            selected ? MarkMode::Ally : MarkMode::Hover);
}
