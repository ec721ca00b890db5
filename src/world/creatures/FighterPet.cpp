/*
 * Sets up a fighting pet, runs its frame and draws what hangs over its head. Apply builds the
 * skills, plate and body, then takes up the reported movement. Tick lets the state machine think
 * at intervals, for the player's own pet alone, while the playing of actions goes on each frame
 * for any pet that is awake. DrawPlate places the skill label and the plate from one projected
 * point.
 */
#include "world/creatures/FighterPet.h"

#include "base/Changed.h"
#include "base/Clock.h"
#include "base/CodeSet.h"
#include "data/TableMgr.h"
#include "engine/character/Slots.h"
#include "world/OwnPet.h"
#include "world/Party.h"
#include "world/characters/BodyScale.h"
#include "world/characters/RankTexts.h"
#include "world/creatures/PetMgr.h"
#include "world/movement/MoveController.h"
#include "world/movement/PathGrid.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr float kThinkingInterval = 0.3f;

// In heights of the model, which for some is far from what is seen of it.
float PlateHeightFactor(const PetTableRow& row)
{
    // The first match wins, so the two single ids come before the kinds, and the kinds before the
    // id range: id 40145 gives 5, but with kind 9 it would give 1.3.
    if (IsOneOf(row.id, 15710201, 15710265))
        return 0.9f;
    if (IsOneOf(row.kind, 8, 9))
        return row.kind == 8 ? 1.1f : 1.3f;
    if (row.id >= 40144 && row.id <= 40147)
        return 5;
    return row.kind == 14 ? 6 : 1.5f;
}
}  // namespace

CFighterPet::CFighterPet()
{
    m_pMover = std::make_unique<CMoveController>(g_pPathGrid);
    RequestState(m_move);
}

// Set-up

void CFighterPet::Apply(const AppearInfo& info, const PetTableRow& row, bool refresh)
{
    CPet::Apply(info, row, refresh);
    CreateSkills();
    if (!refresh)
    {
        MakePlate();
        BuildBody();
        m_bSelectMark = IsOwnPet(m_iSID) || IsPartyMember(m_iSID);
        // A new body, but the same pet to its owner.
        const int slot = g_pPetMgr->SlotOf(m_iSID) - 1;
        // Orders are kept one place below the slot, so slot 1 reads orders[0]. HasIndex turns away
        // an index outside the list before it is used.
        if (HasIndex(g_OwnPet.orders, slot) && g_OwnPet.orders[static_cast<size_t>(slot)])
            SetMode(*g_OwnPet.orders[static_cast<size_t>(slot)]);
    }
    m_pPlate->SetHP(info.maxHp);
    m_pPlate->SetMasterName(TakeName(info.ownerName));
    m_pPlate->SetOwner(this, GetPlateName());

    TakeReportedMove(info, refresh);
    m_plateHeight = GetHeight() * PlateHeightFactor(row);
}

void CFighterPet::CreateSkills()
{
    m_Skills.clear();
    for (const int32_t id : m_pPetRow->skillIds)
    {
        if (id == 0)
            continue;
        const SkillTableRow* row = SkillTable::Find(id);
        // A zero is passed over, but an id without a row ends the loop and drops those after it.
        // The order of the skills counts, as AttackStep tries them from the front.
        if (!row)
            return;
        if (std::unique_ptr<CPetSkill> skill = CPetSkill::Create(*row))
            m_Skills.push_back(std::move(skill));
    }
}

void CFighterPet::TakeReportedMove(const AppearInfo& info, bool refresh)
{
    const TimePoint now = GetElapsedTime();
    m_moveMode = info.moveMode;
    m_vMoveStart = info.position;
    m_fMoveStart = now;
    SetPosition(
        m_pMover->Resume({MoveKindOf(info.moveMode), info.position, info.destination, info.speed}, now));

    if (IsUnderWay(info))
        SetAction({.type = ActionType::Move, .point = info.destination});
    else if (refresh)
        SetAction({.type = ActionType::Stand, .point = info.destination});
    else
        StartStanding(info.facing);
}

void CFighterPet::SetPlateInfo(const std::string& name, uint8_t faction, int guildId)
{
    m_pPlate->SetMasterName("");
    m_pPlate->SetOwner(this, name);

    m_pPlate->SetTitle("");
    // Forgetting the rank shown makes FollowOwnersRank write the title again, which was emptied
    // just above; otherwise an unchanged rank would leave it blank.
    m_ownersRank.reset();
    FollowOwnersRank();

    if (guildId != kNoGuild)
        m_pPlate->SetMunpa(guildId, false);
    else
        m_pPlate->SetFaction(faction);
    SetSelectMark(true, MarkMode::Hover);
}

// It bears its owner's title, and grows with its owner's rank. The owner may come into view after its pet.
void CFighterPet::FollowOwnersRank()
{
    const CPlayer* owner = FindOwner();
    if (!owner || !Changed(m_ownersRank, std::pair(owner->m_iPKState, owner->m_byTitleClass)))
        return;

    const int rank = owner->m_iPKState;
    m_pPlate->SetTitle(GetPKRankText(rank, owner->m_byTitleClass));
    m_pPlate->SetTitleColour(GetTitleColour(rank));
    if (rank == kHighestRank)
        m_chr.StopFXPlug(kHighestRankEffect);
    GrowBy(GetRankScaleSteps(rank));
}

// Each frame

bool CFighterPet::IsAwake() const
{
    const int slot = g_pPetMgr->SlotOf(m_iSID);
    // A hidden pet stays awake if its slot's flag is set. The flags are indexed by the slot
    // itself, unlike the orders in Apply.
    return m_bShown || (slot != CPetMgr::kNotOwn && g_OwnPet.slotFlags[static_cast<size_t>(slot)]);
}

void CFighterPet::Tick()
{
    if (!IsAwake())
        return;

    if (const TimePoint now = GetElapsedTime(); IsOwnPet(m_iSID) && !IsDyingOrDead() && now >= m_nextThought)
    {
        CStateMachine::Tick(now);
        // Counted from now and not from the time due, so a long frame is not followed by a burst
        // of thoughts: one due at 10.3 that comes at 10.5 puts the next at 10.8.
        m_nextThought = now + kThinkingInterval;
    }

    if (!HasOwnForm())
        FollowOwnersRank();
    TickActionState();
    m_skillLabel.Tick();
    CPet::Tick();
    m_numerals.Tick(*this);
}

bool CFighterPet::SetMove(const TrackRecord& track)
{
    if (IsDyingOrDead() || !TakeTrack(track))
        return false;

    m_actionState = ActionState::Moving;
    g_pPetMgr->SetAction(m_iSID, {.type = ActionType::Move, .point = track.end});
    return true;
}

void CFighterPet::PlayClip(const ClipEntry& entry)
{
    ClipEntry played = entry;
    played.speed = GetAttackSpeed();
    CPet::PlayClip(played);
}

// Over its head

void CFighterPet::ShowDamage(int /*sid*/, int style)
{
    m_numerals.Show(*this, style);
}

void CFighterPet::DrawOverheads()
{
    m_numerals.Draw(*this);
    DrawPlate();
}

void CFighterPet::DrawPlate()
{
    m_bSelectMark = m_bSelectMark || m_skillLabel.IsRunning();
    const Vector3 anchor = HasOwnForm() ? GetPosition() + Vector3{0, m_plateHeight, 0} : GetTopPos();
    std::optional<ScreenSpot> spot = m_bSelectMark ? ProjectToScreen(anchor) : std::nullopt;
    if (!spot)
        return HidePlate();

    // The bars hang below the name, and the label below them.
    const int bars = m_pPlate->GetBarsBottom() - m_pPlate->GetNameBottom();
    // With the bars ending 12 pixels below the name, the label goes 12 lower, and the point is put
    // back before the plate is drawn there.
    spot->point.y += bars;
    m_skillLabel.Place(*spot);
    spot->point.y -= bars;
    ShowPlateAt(spot->point, HasOwnForm() ? kNameColour : kWhite);
}
