/*
 * Builds a character from an AppearInfo record, or brings it up to date when refresh is set, and
 * looks after its plate, sign board, name colour and quest mark. Create stores the record's
 * numbers first because the later steps read them, lets the SID choose between creature and NPC,
 * and then sets up movement and the first action. A refresh keeps the body and the facing. Later
 * changes of name or camp reach the plate through the setters, which do without one if none has
 * been made.
 */
#include "world/characters/HumanEntity.h"

#include "base/Clock.h"
#include "data/TableMgr.h"
#include "engine/character/J8Billboard.h"
#include "world/CurrentZone.h"
#include "world/Party.h"
#include "world/characters/ModelFiles.h"
#include "world/movement/MoveController.h"
#include "world/overhead/UISelectEntity.h"
#include "world/overhead/UISignBoard.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

#include <fmt/format.h>

namespace
{
constexpr Color kRedCampColour = 0xFFFF0000;

bool DifferInWholeUnits(const Vector3& a, const Vector3& b)
{
    return ToInt(a.x) != ToInt(b.x) || ToInt(a.y) != ToInt(b.y) || ToInt(a.z) != ToInt(b.z);
}

// Empty for a kind that has no picture.
std::string_view QuestMarkTexture(uint8_t kind)
{
    // The kind is the index. Kinds 0 and 2 are empty, and a kind of 5 or more is treated the same
    // way.
    constexpr std::string_view kTextures[] = {"", "ui\\dxt\\efq2.dxt", "", "ui\\dxt\\efq3.dxt",
                                              "ui\\dxt\\efq1.dxt"};
    return kind < std::size(kTextures) ? kTextures[kind] : "";
}
}  // namespace

bool CHumanEntity::Create(const AppearInfo& info, bool refresh)
{
    SetLeaving(false);
    m_bVisible = true;
    m_iCamp = info.camp;
    m_iSID = info.sid;
    m_iTID = info.tid;
    m_iShownHP = m_iHP = info.hp;
    m_iMP = info.mp;
    m_iLevel = info.level;
    m_iMaxHP = info.maxHp;
    m_iMaxMP = info.maxMp;
    // Both branches read the fields stored above, such as the maximum HP for the plate. On failure
    // those fields stay written, but life state, movement and buffs are left as they were.
    if (!(IsCreatureSid(info.sid) ? SetUpCreature(info, refresh) : SetUpNpc(refresh)))
        return false;

    // Who gets up again in the middle of its fall must not finish that first.
    if (IsDyingOrDead())
        ClearMotionQueue();
    m_lifeState = LifeState::Normal;
    m_wAttackSpeed = info.attackSpeed;
    // Before the first action, because an NPC without a camp finds its facing by the position that
    // is set here.
    SetUpMovement(info);
    SetBuffs(info.buffs);
    StartFirstAction(info, refresh);
    m_HitResults.clear();
    // CanTurn reads this flag to lock the facing of built NPCs. For this one TID it is left as it
    // was.
    if (m_iTID != kLateSetUpTid)
        m_bSetUp = true;
    return true;
}

bool CHumanEntity::SetUpNpc(bool refresh)
{
    const NpcTableRow* row = GetNpcRow();
    if (!row)
        return false;

    m_iNPCType = static_cast<NpcType>(row->npcType);
    m_bySignMode = row->signboardMode;
    if (!refresh)
    {
        // m_strName still holds the name from before, which tells whether the loaded model belongs
        // to this row. It must therefore be assigned after this test, yet before the plate and
        // board take their text from it.
        if (m_strName != row->name || !m_chr.GetRootJoint())
            LoadModel(row->modelFile);
        BuildNpcBody(*row);
    }
    TakeZoneLight();
    // A gate is seen from as far as the walls that it stands in.
    m_chr.GetOptions().cullAtFarDistance = m_iNPCType == NpcType::Gate;

    m_strName = row->name;
    SetUpPlate();
    RefreshPlateName();
    SetUpSignBoard();
    return true;
}

void CHumanEntity::BuildNpcBody(const NpcTableRow& row)
{
    // Gathered before anything is put on, so that PartAlloc gets the exact number and the slots
    // have no gaps where a name is not a part file.
    std::vector<std::string_view> parts;
    std::copy_if(row.parts.begin(), row.parts.end(), std::back_inserter(parts), IsPartFile);
    for (const int32_t itemId : row.equipment)
    {
        const NpcItemRow* item = g_pTableMgr->npcItems.Find(itemId);
        if (item && IsPartFile(item->modelFile))
            parts.push_back(item->modelFile);
    }

    m_chr.PartAlloc(static_cast<int>(parts.size()));
    for (int slot = 0; const std::string_view part : parts)
        m_chr.PartSet(slot++, part);

    // Defaults for an NPC without weapons. Of several weapons, the last one's reach stands.
    m_attackKind = AttackKind::Unarmed;
    m_fReach = row.reach;
    for (const NpcItemRow* weapon : HoldWeaponsOf(row))
    {
        SetWeaponKind(weapon->kind);
        m_fReach = weapon->reach;
    }

    // Taken from the file's scale and not the present one, so building again does not multiply it
    // twice: 150 gives 1.5 times the file's size. Zero leaves the scale alone.
    if (row.scalePercent != 0)
        m_chr.ScaleSet(m_chr.GetFileScale() * (row.scalePercent / 100.0f));
    m_chr.SetAnimation(0);
    m_chr.UpdateJoints();
}

std::vector<const NpcItemRow*> CHumanEntity::HoldWeaponsOf(const NpcTableRow& npc)
{
    std::vector<const NpcItemRow*> weapons;
    for (const int32_t itemId : npc.equipment)
    {
        const NpcItemRow* item = g_pTableMgr->npcItems.Find(itemId);
        if (item && IsPlugFile(item->modelFile))
            weapons.push_back(item);
    }

    m_chr.PlugAlloc(static_cast<int>(weapons.size()));
    for (int slot = 0; const NpcItemRow* weapon : weapons)
        m_chr.PlugSet(slot++, weapon->modelFile);
    return weapons;
}

bool CHumanEntity::SetUpCreature(const AppearInfo& info, bool refresh)
{
    const PetTableRow* row = PetTable::Find(info.tid);
    if (!row)
        return false;

    // The plate comes first, since SetNameColour below has no effect without one.
    SetUpPlate();
    if (!refresh)
    {
        BuildPetBody(*row, info.sid);
        TakeZoneLight();
        m_strName = fmt::format("{}({})", info.ownerName, row->petName);
        // The player's own creature and those of the party start out marked, so their plates show
        // without being selected. The line below can set the party flag but does not clear it.
        m_bSelectMark = (g_pMyPlayer && m_iSID == OwnNpcOf(g_pMyPlayer->GetSID())) || IsPartyMember(m_iSID);
        m_bInParty = m_bInParty || m_bSelectMark;
        SetNameColour(kCreatureNameColour);
    }
    RefreshPlateName();
    return true;
}

void CHumanEntity::TakeZoneLight()
{
    if (const ZoneTableRow* zone = GetCurrentZone())
        SetLightLevel(IsNpc() ? zone->npcLightLevel : zone->lightLevel);
}

void CHumanEntity::SetUpMovement(const AppearInfo& info)
{
    const TimePoint now = GetElapsedTime();
    m_moveMode = info.moveMode;
    m_fMoveSpeed = info.speed;
    m_fMoveStart = now;
    m_vMoveStart = info.position;
    m_action.point = info.destination;
    SetPendingMove({});  // the record knows better

    // Resume works out where the character is to be at this moment, which need not be the position
    // in the record.
    SetPosition(
        Mover().Resume({MoveKindOf(info.moveMode), info.position, info.destination, info.speed}, now));
}

void CHumanEntity::StartFirstAction(const AppearInfo& info, bool refresh)
{
    // A new character walks only if it has a camp and its destination differs in whole units; for
    // a refreshed one any difference will do. Without speed neither sets off.
    const bool underWay = refresh ? info.destination != info.position
                                  : HasCamp() && DifferInWholeUnits(info.destination, info.position);
    if (underWay && info.speed > 0)
    {
        SetAction({.type = ActionType::Move, .point = info.destination});
        return;
    }

    if (!refresh)
        SetYaw(ChooseYaw(HasCamp() ? info.facing : kAnyFacing), true);
    // A new fighter gets its idle clip set directly; the others go through the Stand action.
    if (!refresh && HasCamp())
        m_chr.SetAnimation(GetIdleClip());
    else
        SetAction({.type = ActionType::Stand});
}

float CHumanEntity::ChooseYaw(int facing) const
{
    const NpcPositionRow* place = facing == kAnyFacing ? FindPlacement() : nullptr;
    // A placement is looked up only when no facing was given. Without one, or if its angle is not
    // below kAngleOfMapRows, YawOf decides.
    return place && place->angle < NpcPositionRow::kAngleOfMapRows ? ToRadians(place->angle) : YawOf(facing);
}

const NpcPositionRow* CHumanEntity::FindPlacement() const
{
    const Vector3& at = GetPosition();
    for (const NpcPositionRow& row : g_pTableMgr->npcPositions)
    {
        // The edges belong to the area, and where areas overlap the first row wins. A row whose x0
        // is above its x1 would match nothing.
        if (row.npcId == m_iTID && row.x0 <= at.x && at.x <= row.x1 && row.z0 <= at.z && at.z <= row.z1)
            return &row;
    }
    return nullptr;
}

// The plate

void CHumanEntity::SetUpPlate()
{
    if (m_pSelectEntity)
        return m_pSelectEntity->SetHP(m_iMaxHP);
    m_pSelectEntity = CUISelectEntity::Create();
    m_pSelectEntity->ShowBars(m_iBarMode);
}

// Only an NPC without a camp has its name on a board.
void CHumanEntity::SetUpSignBoard()
{
    if (!HasCamp() && !m_pSignBoard)
        m_pSignBoard = CUISignBoard::Create(m_iSID);
    // A board made earlier is kept and retitled even when the NPC has since joined a camp;
    // PlaceFighterPlate keeps it hidden then.
    if (m_pSignBoard)
        m_pSignBoard->SetTitle(m_strName);
}

void CHumanEntity::SetCamp(int camp)
{
    // Stored first, because the board, the colour and the mark below depend on it.
    m_iCamp = camp;
    if (IsNpc())
        SetUpSignBoard();
    UpdateNameColor();
    RefreshStateFX();
}

void CHumanEntity::RefreshPlateName()
{
    if (m_pSelectEntity)
        m_pSelectEntity->SetName(this,
                                 g_pMyPlayer && g_pMyPlayer->IsGameMaster() ? GetDebugName() : m_strName);
}

void CHumanEntity::SetName(const std::string& name)
{
    m_strName = name;
    if (m_pSelectEntity)
        m_pSelectEntity->SetName(this, name);
    UpdateNameColor();
}

void CHumanEntity::SetNameColour(Color colour)
{
    if (m_pSelectEntity)
        m_pSelectEntity->SetNameColour(colour);
}

void CHumanEntity::UpdateNameColor()
{
    if (m_pSelectEntity && GetKind() == EntityKind::Player)
        m_pSelectEntity->SetPKMark(IsPKCamp(m_iCamp));
    // The order is the priority: a PK camp shows red even to its own party, and the party's colour
    // comes before the colouring by side in an arena.
    if (IsPKCamp(m_iCamp))
        SetNameColour(kRedCampColour);
    else if (m_bInParty || m_bInMasterGroup)
        SetNameColour(kOwnSideNameColour);
    else if (m_pSelectEntity && IsCurrentZoneOfType(ZoneType::Arena) && g_pMyPlayer && g_pMyPlayer->m_bPKMode)
        m_pSelectEntity->ColourBySide(*this);
    else
        SetNameColour(kWhite);
}

void CHumanEntity::SetQuestMark(uint8_t kind)
{
    // The new kind is stored by the test itself, so asking again for the same mark does not build
    // a second billboard. A kind without a picture drops the old one.
    if (kind == std::exchange(m_byQuestMark, kind))
        return;

    const std::string_view texture = QuestMarkTexture(kind);
    m_pQuestMark = texture.empty() ? nullptr : std::make_unique<CJ8Billboard>();
    if (m_pQuestMark)
        m_pQuestMark->Create(texture);
}
