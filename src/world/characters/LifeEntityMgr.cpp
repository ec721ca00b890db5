#include "world/characters/LifeEntityMgr.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "settings/OptionMgr.h"
#include "world/GameBoards.h"
#include "world/MasterGroup.h"
#include "world/OwnGuild.h"
#include "world/Party.h"
#include "world/creatures/CompanionMgr.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/player/MyPlayer.h"

namespace
{
// The cosine of half the cone's opening.
constexpr float kConeLimit = 0.65f;

void MarkNpcSide(CHumanEntity& npc)
{
    if (!g_pMyPlayer || !g_pMyPlayer->IsInParty() || npc.GetSID() != OwnNpcOf(g_pMyPlayer->GetSID()))
        return;
    npc.SetInParty(true);
    npc.UpdateNameColor();
}

void MarkPlayerSide(CPlayer& player)
{
    player.SetInParty(IsPartyMember(player.GetSID()));
    player.m_bInMasterGroup = g_MasterGroup.Holds(player.GetTID());
    // It may have joined or left the own guild while it waited to appear.
    const bool isMember = g_OwnGuild.FindMember(player.GetTID()) != nullptr;
    if (!g_OwnGuild.members.empty() && isMember != (player.m_iMunpaId == g_OwnGuild.id))
        player.SetMunpa(isMember ? g_OwnGuild.id : kNoGuild, false);
    player.UpdateNameColor();
}

bool IsUnderWay(const PlayerAppearInfo& info)
{
    return info.speed > 0 && info.destination != info.position;
}

// Whether it does what the record says is over, or what may have ended out of view.
bool MustStopFor(const CPlayer& player, const PlayerAppearInfo& info)
{
    return player.IsLeaving() || player.IsDyingOrDead() || (player.IsOnTheMove() && !IsUnderWay(info)) ||
           (player.m_bMeditating && !info.meditating);
}

// From the opacity that it had before its model was set up again. Whoever is in stealth has a fixed one.
void ResumeFadeIn(CLifeEntity& character, float alpha)
{
    if (character.HasBuff(BuffKind::Stealth))
        return character.SetFadeState(FadeState::Shown);
    character.SetAlpha(alpha);
    character.SetFadeState(FadeState::StartFadeIn);
}

void RefillPlayer(CPlayer& player, PlayerAppearInfo& info)
{
    const float alpha = player.GetAlpha();
    info.facing = ToInt<int16_t>(ToDegrees(player.GetYaw()));
    if (info.facing == kAnyFacing)
        info.facing += 360;
    const bool mustStop = MustStopFor(player, info);
    player.ApplyAppearInfo(info, true);
    // Another body does nothing yet, and another size may stand in another way.
    if (mustStop || player.GetClip() == kNoClip ||
        (player.GetMotion() == Motion::Stand && player.GetClip() != player.GetStandClip()))
        player.StandStill();

    ResumeFadeIn(player, alpha);
    if (CHumanEntity* mount = player.GetMount())
        mount->SetFadeState(FadeState::StartFadeIn);
}
}  // namespace

CLifeEntityMgr::CLifeEntityMgr() : m_bShowNames(g_pOptionMgr->showNames)
{
    g_pLifeEntityMgr = this;
}

CLifeEntityMgr::~CLifeEntityMgr()
{
    ClearRawQueue();
    ClearDeferredQueue();
    Clear();
    g_pLifeEntityMgr = nullptr;
}

CLifeEntity* CLifeEntityMgr::Find(int sid) const
{
    const auto found = m_characters.find(sid);
    return found == m_characters.end() ? nullptr : found->second;
}

CHumanEntity* CLifeEntityMgr::FindHuman(int sid) const
{
    CLifeEntity* character = Find(sid);
    return character ? character->AsHuman() : nullptr;
}

CPlayer* CLifeEntityMgr::FindPlayer(int sid) const
{
    CLifeEntity* character = Find(sid);
    return character ? character->AsPlayer() : nullptr;
}

CLifeEntity* CLifeEntityMgr::GetAt(int index) const
{
    if (index < 0 || index >= std::ssize(m_characters))
        return nullptr;
    return std::next(m_characters.begin(), index)->second;
}

int CLifeEntityMgr::FindSIDByTID(int tid) const
{
    for (const auto& [sid, character] : m_characters)
    {
        if (character->GetKind() == EntityKind::Player && character->GetTID() == tid && !character->IsDead())
            return sid;
    }
    return kNoSid;
}

CPlayer* CLifeEntityMgr::FindPlayerByTID(int tid) const
{
    for (const auto& [sid, character] : m_characters)
    {
        if (character->IsPlayer() && character->GetTID() == tid && !character->IsDead())
            return character->AsPlayer();
    }
    return nullptr;
}

ShopState CLifeEntityMgr::GetShopStateOf(int sid) const
{
    const CPlayer* player = IsPlayerSid(sid) ? FindPlayer(sid) : nullptr;
    return player ? player->m_iShopState : ShopState::None;
}

void CLifeEntityMgr::CollectInRange(const Vector3& centre, float radius, std::set<int>& sids) const
{
    for (const auto& [sid, character] : m_characters)
    {
        if (character->GetPosition().Distance(centre) <= radius)
            sids.insert(sid);
    }
}

void CLifeEntityMgr::CollectInCone(const Vector3& direction, const Vector3& origin, float radius,
                                   std::set<int>& sids) const
{
    for (const auto& [sid, character] : m_characters)
    {
        if (IsInCone(character->GetPosition(), direction, origin, radius))
            sids.insert(sid);
    }
}

CLifeEntity* CLifeEntityMgr::Add(std::unique_ptr<CLifeEntity> character)
{
    const int sid = character->GetSID();
    if (IsMySid(sid))
    {
        WriteLog("CLifeEntityMgr - another character claims the local player's SID {}", sid);
        return nullptr;
    }

    // Whoever was selected or followed is not this one.
    if (sid == m_targetSid)
        SelectTarget(kNoSid);
    if (g_pMyPlayer && sid == g_pMyPlayer->m_iFollowSid)
        g_pMyPlayer->m_iFollowSid = kNoSid;
    Erase(sid);
    CLifeEntity* added = m_characters[sid] = character.get();
    m_owned[sid] = std::move(character);
    return added;
}

void CLifeEntityMgr::Delete(int sid)
{
    Erase(sid);
    RemoveDeferred(sid);
}

void CLifeEntityMgr::Clear()
{
    while (!m_owned.empty())
        Erase(m_owned.begin()->first);
}

bool CLifeEntityMgr::IsMySid(int sid) const
{
    return m_characters.contains(sid) && !m_owned.contains(sid);
}

void CLifeEntityMgr::Erase(int sid)
{
    // The character is deleted last, when neither map lists it any more.
    const auto owner = m_owned.extract(sid);
    if (!owner)
        return;
    m_characters.erase(sid);
    RemoveGameBoardOf(sid);  // it would hang in the air
    // A gate may fall out of the player's sight, and must not bar the way for ever. One that fell before its
    // eyes has opened it already, and another may stand in its place by now.
    if (CLifeEntity& character = *owner.mapped(); character.GetLifeState() < LifeState::Dying)
        SetGateState(character, 0, false, true);
}

void CLifeEntityMgr::ChangeMySID(int oldSid, int newSid)
{
    if (oldSid == newSid)
        return WriteLog(" MyPlayer의 SID 가 같은걸루 또 들어왔습니다. ");

    g_pMyPlayer->m_iSID = newSid;
    AddMyPlayer();
}

void CLifeEntityMgr::AddMyPlayer()
{
    RemoveMyPlayer();
    Delete(g_pMyPlayer->GetSID());
    m_characters[g_pMyPlayer->GetSID()] = g_pMyPlayer;
}

void CLifeEntityMgr::RemoveMyPlayer()
{
    std::erase_if(m_characters, [this](const auto& entry) { return !m_owned.contains(entry.first); });
}

bool CLifeEntityMgr::AddOrUpdateNpc(const AppearInfo& info)
{
    // A number may have gone to another one: a player's summons all have the same.
    CHumanEntity* npc = FindHuman(info.sid);
    if (npc && !npc->IsPlayer() && npc->GetTID() == info.tid)
    {
        const float alpha = npc->GetAlpha();
        npc->Create(info, true);
        ResumeFadeIn(*npc, alpha);
    }
    else
    {
        // It is listed even without a table row, so that the server's later reports find it.
        auto created = std::make_unique<CHumanEntity>(EntityKind::Npc);
        npc = created.get();
        npc->Create(info, false);
        npc->BeginFadeIn();
        if (!Add(std::move(created)))
            return false;
    }

    MarkNpcSide(*npc);
    return true;
}

bool CLifeEntityMgr::AddOrUpdatePlayer(PlayerAppearInfo info)
{
    CPlayer* player = IsMySid(info.sid) ? nullptr : FindPlayer(info.sid);
    const bool isNew = !player || player->GetTID() != info.tid;
    if (isNew)
    {
        auto created = std::make_unique<CPlayer>();
        player = created.get();
        if (!player->ApplyAppearInfo(info, false) || !Add(std::move(created)))
            return false;
        ResumeFadeIn(*player, 0);
    }
    else
    {
        RefillPlayer(*player, info);
    }

    MarkPlayerSide(*player);
    if (!StartReportedAction(*player, info) && isNew)
        player->SetAction({ActionType::Stand});
    return true;
}

bool CLifeEntityMgr::StartReportedAction(CPlayer& player, const PlayerAppearInfo& info)
{
    if (player.IsDyingOrDead())
    {
        player.SetAction({ActionType::LieDead});
    }
    else if (IsUnderWay(info))
    {
        player.SetMove({.start = info.position,
                        .end = info.destination,
                        .speed = info.speed,
                        .startTime = GetElapsedTime(),
                        .mode = player.m_moveMode});
        player.SetAction({.type = ActionType::Move, .point = info.destination});
    }
    else if (info.meditating)
    {
        SetStance(player.GetSID(), true, false);
    }
    else
    {
        return false;
    }
    return true;
}

CLifeEntity* FindCombatant(int sid)
{
    if (IsPetSid(sid))
        return g_pPetMgr ? g_pPetMgr->Find(sid) : nullptr;
    return g_pLifeEntityMgr ? g_pLifeEntityMgr->Find(sid) : nullptr;
}

CLifeEntity* FindEntity(int sid)
{
    if (IsCompanionSid(sid))
        return g_pCompanionMgr ? g_pCompanionMgr->Find(sid) : nullptr;
    return FindCombatant(sid);
}

bool IsInCone(const Vector3& point, const Vector3& direction, const Vector3& origin, float radius)
{
    // Rounding can carry the product of two unit vectors just past 1.
    constexpr float kStraightAhead = 1.00001f;

    const Vector3 toOrigin = origin - point;
    const float alignment = direction.Flat().Dot(toOrigin.Normalized());
    return toOrigin.Magnitude() <= radius && alignment > kConeLimit && alignment <= kStraightAhead;
}
