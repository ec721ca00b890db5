// Players, NPCs, pets and companions come into view and leave it.

#include "base/Log.h"
#include "data/TableMgr.h"
#include "engine/fx/J8FXManager.h"
#include "packets/PacketFamilies.h"
#include "packets/ReplyEffects.h"
#include "packets/WireRecords.h"
#include "windows/maps/ZoneMapWnd.h"
#include "windows/shell/UIHandler.h"
#include "world/GameBoards.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/CompanionMgr.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/flight/ShotEffects.h"
#include "world/items/ItemKinds.h"
#include "world/player/MyPlayer.h"
#include "world/quests/MsInfoMgr.h"

namespace
{
// RecvEntity hands every value but Leave and QuestMark to RecvCreature, whereas ReadPlayerInView
// acts on Appear and Leave alone.
enum class ViewSub : uint8_t
{
    Appear = 1,
    Leave = 2,
    QuestMark = 3,
};

constexpr size_t kLongestNpcName = 100;
constexpr float kSmallestZoneSize = 256;
constexpr float kHighestGround = 10'000;
constexpr uint8_t kHasDetail = 1;
constexpr uint8_t kLeavesByWarp = 1;
constexpr uint8_t kAtBoardGame = 2;
// Indexed by the arrival byte of a player's record. ShowPlayer compares the byte with the size of
// this table first, so 3 and above start nothing.
constexpr int32_t kArrivalEffects[] = {0, kEffectInitiated, kEffectInitiator};

// ---- NPCs, pets and companions

// A pet that has the shape of a player, or of an NPC.
struct PetDetail
{
    PlayerAppearInfo look;
    std::array<uint16_t, 3> shareBars{};
    // Zero stands for the shape of a player; only then are items read, and otherwise they stay
    // empty.
    int32_t npcId = 0;
    std::vector<WornItem> items;
};

// What one creature packet says. For a creature with no hp, and for a companion, only info and
// npcId are filled in; detail is set for pets alone.
struct CreatureRecord
{
    AppearInfo info;
    int32_t npcId = 0;  // whose shape a pet has taken
    std::vector<WornItem> items;
    std::optional<PetDetail> detail;
};

// A zone is a square whose side doubles with each step of its exponent: 3 gives 256 * 2^3 = 2048,
// so x and z may run from 0 to 2048, both ends included. Height is held to the same limit above
// and below zero, whatever the zone.
bool LiesInZone(const Vector3& point, const ZoneTableRow* zone)
{
    // A zone number that the table does not know has no bounds to test against, so no point lies
    // in it.
    if (!zone)
        return false;
    const float size = std::ldexp(kSmallestZoneSize, zone->sizeExponent);
    return point.x >= 0 && point.x <= size && point.z >= 0 && point.z <= size &&
           std::abs(point.y) <= kHighestGround;
}

// Reads the part that all creatures share. The order of the reads is the layout of the packet, so
// a field can't be moved or left out without shifting all that follow it.
AppearInfo ReadAppearInfo(ByteReader& in, uint16_t sid)
{
    AppearInfo info{.sid = sid};
    info.tid = in.I32();
    info.level = ReadAmount(in);
    info.camp = in.I32();
    info.ownerName = in.Text8();
    info.hp = ReadAmount(in);
    info.mp = ReadAmount(in);
    info.maxHp = ReadAmount(in);
    info.maxMp = ReadAmount(in);
    // The zone is not kept in the record; it serves only to check the position below.
    const ZoneTableRow* zone = ZoneTable::Find(in.U8());
    info.moveMode = in.Read<MoveMode>();
    info.position = ReadGroundPoint(in);
    info.destination = ReadGroundPoint(in);
    info.speed = ReadSpeed(in);
    info.facing = in.I16();
    info.buffs = ReadBuffs(in);
    info.attackSpeed = in.U16();

    // Failing the reader, rather than returning early, lets RecvCreature drop the whole record
    // with the same test that catches a packet that is too short.
    if (info.ownerName.size() > kLongestNpcName || !LiesInZone(info.position, zone))
        in.Fail();
    return info;
}

// The packet does not repeat what the creature's own record has said, so sid, camp, movement and
// position are taken over from there and only the rest is read.
PetDetail ReadPetDetail(ByteReader& in, const AppearInfo& pet)
{
    PetDetail detail;
    PlayerAppearInfo& look = detail.look;
    // This assigns the whole look, so it has to come before the reads that fill in single fields.
    // Alive is right for each pet that gets here, as ReadCreature returns before the detail when
    // hp is 0.
    look = {.sid = pet.sid,
            .lifeCode = LifeCode::Alive,
            .camp = pet.camp,
            .moveMode = pet.moveMode,
            .position = pet.position,
            .destination = pet.destination,
            .speed = pet.speed,
            .combatStance = true};
    in.Skip(4);
    look.name = in.Text8();
    look.level = ReadAmount(in);
    look.tid = look.classCode = in.U8();
    look.faction = in.U8();
    look.standing = in.I32();
    detail.shareBars = in.Read<std::array<uint16_t, 3>>();
    in.Skip(4);
    look.meditating = in.Bool8();
    look.attackSpeed = in.U16();
    look.guildId = in.I32();
    in.Skip(2);
    look.scaleStep = in.I8();
    in.Skip(8);
    detail.npcId = in.I32();
    // Worn items are in the packet only for the shape of a player. Reading them for an NPC's shape
    // would take bytes that are not there.
    if (detail.npcId == 0)
        detail.items = ReadWornItems(in);
    // It holds the weapon that it has.
    for (const WornItem& worn : detail.items)
        if (item_slot::kWeapons.Holds(worn.Slot()))
            look.weaponSlot = static_cast<uint8_t>(worn.Slot());
    return detail;
}

// Reads as much as the kind of creature calls for. The sid decides what follows, as the packet
// itself does not say which kind it is.
CreatureRecord ReadCreature(ByteReader& in, uint16_t sid)
{
    CreatureRecord record;
    record.info = ReadAppearInfo(in, sid);
    record.npcId = in.I32();
    // Nothing more is needed of a creature without hp, which RecvCreature takes out of view, and a
    // companion is created from info alone.
    if (record.info.hp == 0 || IsCompanionSid(sid))
        return record;

    record.items = ReadWornItems(in);
    // The detail byte is read for pets alone: for others the test stops at the sid, and no byte is
    // used up.
    if (IsPetSid(sid) && in.U8() == kHasDetail)
        record.detail = ReadPetDetail(in, record.info);
    return record;
}

// A costume goes where the piece that it covers would.
int HumanPartOf(int slot)
{
    using namespace item_slot;
    // Indexed by the distance from the first costume slot, so the order must follow that of the
    // slots. The third and the fifth both lead to kClothes: first + 2 and first + 4 end up on the
    // same part.
    constexpr int kCovered[] = {kHead, kFace, kClothes, kBoots, kClothes};
    return kCostume.Holds(slot) ? kCovered[slot - kCostume.first] : slot;
}

// Turns a pet into the shape of a player and dresses it. ApplyPetDetail calls it when the detail
// names no NPC.
void GiveHumanForm(CPet& pet, const PetDetail& detail)
{
    pet.m_byForm = PetForm::Human;
    pet.SetHumanForm(detail.look);
    if (IsOwnPet(pet.GetSID()))
        pet.m_fReach = g_pMyPlayer->m_fReach;

    // Each part is emptied first, or a piece that the new list no longer has would stay on.
    for (const int part : item_slot::kEquipment)
        pet.SetHumanPart(nullptr, part, 0);
    // A costume and the piece it covers go to the same part, so of the two the one later in the
    // list is set last.
    for (const WornItem& worn : detail.items)
        pet.SetHumanPart(&worn.item, HumanPartOf(worn.item.slot), worn.upgrades);
}

void ApplyPetDetail(CPet& pet, const PetDetail& detail)
{
    pet.Model().ScaleSet(1, 1, 1);
    pet.m_shareBars = detail.shareBars;
    if (detail.npcId == 0)
        GiveHumanForm(pet, detail);
    else
    {
        // Kept across the change of shape, so that the pet stands afterwards where it stood
        // before.
        const Vector3 position = pet.GetPosition();
        pet.m_byForm = PetForm::Npc;
        pet.TransformToNpc(detail.npcId);
        pet.SetPosition(position);
    }
    const PlayerAppearInfo& look = detail.look;
    pet.SetPlateInfo(look.name, look.faction, look.guildId);
}

// Creates or updates a pet, then lays on its gear, an NPC's shape and the detail, in that order. A
// pet in another shape is deleted first when the record brings neither npcId nor detail.
void ShowPet(const CreatureRecord& record)
{
    const int sid = record.info.sid;
    // Back from another shape it gets its own body, plate and bars anew.
    if (const CPet* pet = g_pPetMgr->Find(sid);
        pet && (pet->m_bNpcLook || !pet->HasOwnForm()) && record.npcId == 0 && !record.detail)
        g_pPetMgr->Delete(sid);

    g_pPetMgr->Create(record.info);
    // Looked up again, since the pet may have been deleted and created anew, and the pointer used
    // above may be stale.
    CPet* pet = g_pPetMgr->Find(sid);
    if (!pet)
        return;

    // The record lists all that the pet wears, so the old pieces go first. Those in slots not
    // meant for pets, or with an item that the table lacks, are passed over.
    pet->ResetCostumeParts();
    for (const WornItem& worn : record.items)
        if (item_slot::kPetEquipment.Holds(worn.Slot()) && ItemTable::Find(worn.item.itemId))
            pet->SetCostumePart(worn.item, worn.Slot(), worn.upgrades);

    if (record.npcId != 0)
        pet->TransformToNpc(record.npcId);
    if (record.detail)
        ApplyPetDetail(*pet, *record.detail);
}

// Adds or updates the NPC, then sets its gate state, gear and quest mark. The record goes no
// further than the log if the sid leads to no human entity, or to a player.
void ShowNpc(const CreatureRecord& record)
{
    const AppearInfo& info = record.info;
    g_pLifeEntityMgr->AddOrUpdateNpc(info);
    CHumanEntity* npc = g_pLifeEntityMgr->FindHuman(info.sid);
    if (!npc || npc->IsPlayer())
        return WriteLog(" 캐릭터를 찾지 못했다. ");

    // The hp is never zero here, as RecvCreature sends such a record to TakeOutOfView instead.
    g_pLifeEntityMgr->SetGateState(*npc, info.mp, info.hp != 0, true);
    if (npc->IsCreature())
        npc->ResetCostumeParts();
    for (const WornItem& worn : record.items)
        npc->SetCostumePart(worn.item, worn.item.slot, worn.upgrades);
    if (!npc->HasCamp())
        npc->SetQuestMark(g_pMsInfoMgr->GetQuestMark(info.sid, info.tid));
    if (g_pMyPlayer->IsGameMaster())
        npc->RefreshPlateName();
}

// Accepts null, which is what a lookup gives for someone not in view, and leaves the local player
// where it is.
void TakeOutOfView(CLifeEntity* character)
{
    if (character && !character->IsMyPlayer())
        character->Leave();
}

// Reads the whole record before it changes anything, so a packet that breaks off has no effect.
// The test for hp comes first because a creature without any leaves, whatever its kind.
void RecvCreature(ByteReader& in, uint16_t sid)
{
    const CreatureRecord record = ReadCreature(in, sid);
    if (in.Failed())
        return;

    if (record.info.hp == 0)
        TakeOutOfView(FindCombatant(sid));
    else if (IsPetSid(sid))
        ShowPet(record);
    else if (IsCompanionSid(sid))
        g_pCompanionMgr->Create(record.info);
    else
        ShowNpc(record);
}

// ---- Players

struct BoardRecord
{
    uint16_t gameId = 0;
    uint16_t firstSid = 0;
    uint16_t secondSid = 0;
    BoardCells cells{};
};

// What one Appear packet says of a player. Shop title, fineShop and board keep their defaults when
// the packet does not carry them.
struct PlayerRecord
{
    PlayerAppearInfo info;
    uint8_t arrivalEffect = 0;
    int32_t npcId = 0;  // whose shape it has taken
    BodySize bodySize = BodySize::Plain;
    uint8_t bodyPercent = 0;
    std::vector<WornItem> items;
    ShopState shopState = ShopState::None;
    std::string shopTitle;
    bool fineShop = false;
    std::optional<BoardRecord> board;
    uint8_t boardSide = 0;
    bool autoHunting = false;
};

BoardRecord ReadBoard(ByteReader& in)
{
    BoardRecord board;
    board.gameId = in.U16();
    board.firstSid = in.U16();
    board.secondSid = in.U16();
    // The cells come column by column: the first kBoardSide bytes fill column 0 from row 0 up, and
    // the next byte goes to {1, 0}.
    for (int column = 0; column < kBoardSide; ++column)
        for (int row = 0; row < kBoardSide; ++row)
            board.cells[{column, row}] = in.U8();
    return board;
}

// Reads the part that has no optional fields, in the order of the packet. The skipped bytes belong
// to the layout and keep the later fields in place.
void ReadPlayerBody(ByteReader& in, PlayerRecord& record)
{
    PlayerAppearInfo& info = record.info;
    info.tid = in.I32();
    info.lifeCode = in.Read<LifeCode>();
    info.camp = in.I32();
    info.name = in.Text8();
    info.level = ReadAmount(in);
    info.classCode = in.U8();
    info.job = in.U8();
    info.scaleStep = in.I8();
    info.gmMode = in.Read<GMMode>();
    info.potency = in.I32();
    info.moveMode = in.Read<MoveMode>();
    info.position = ReadGroundPoint(in);
    info.destination = ReadGroundPoint(in);
    info.speed = ReadSpeed(in);
    info.facing = in.I16();
    info.standing = in.I32();
    info.furyState = in.I32();
    // Negative hp counts as none: -5 becomes 0.
    info.hp = std::max(in.I32(), 0);
    in.Skip(4);
    info.buffs = ReadBuffs(in);
    info.weaponSlot = in.U8();
    info.attackSpeed = in.U16();
    info.combatStance = in.Bool8();
    info.meditating = in.Bool8();
    record.arrivalEffect = in.U8();
    in.Skip(1);
    record.npcId = in.I32();
    info.pkState = in.I32();
    info.titleClass = in.U8();
    info.guildId = in.I32();
    info.guildMarkVersion = in.I32();
    info.faction = in.U8();
    record.bodySize = in.Read<BodySize>();
    record.bodyPercent = in.U8();
    info.gmEffect = in.I32();
}

// Reads the body and then the parts whose presence depends on a byte before them.
PlayerRecord ReadPlayer(ByteReader& in, uint16_t sid)
{
    PlayerRecord record;
    record.info.sid = sid;
    ReadPlayerBody(in, record);
    record.items = ReadWornItems(in);
    record.shopState = static_cast<ShopState>(in.U8());
    // Title and fineShop are sent only in these two states. Reading them in another would swallow
    // the byte that tells of a board.
    if (record.shopState == ShopState::Selling || record.shopState == ShopState::Preparing)
    {
        record.shopTitle = in.Text8();
        record.fineShop = in.Bool8();
    }
    if (in.U8() == kAtBoardGame)
        record.board = ReadBoard(in);
    record.boardSide = in.U8();
    record.autoHunting = in.Bool8();
    return record;
}

// The player must have a mount, which Dress makes sure of. Either it is off at once, or it is
// given the Dismount action with both queues emptied, so that nothing older plays first.
void GetOff(CPlayer& player)
{
    // It has something else to do, or nobody sees it jump.
    if (!player.m_motionQueue.empty() || player.IsKeepingShop())
        return player.Dismount(false);

    player.GetMount()->Leave();
    player.ClearMotionQueue();
    player.ClearClipQueue();
    player.SetActionState(ActionState::Mounting);
    player.SetAction({ActionType::Dismount});
    player.UpdateMotion();
}

// Only the pet and its gear go on at once; the rest follows, one piece a frame.
void Dress(CPlayer& player, const PlayerRecord& record)
{
    const int sid = player.GetSID();
    g_pLifeEntityMgr->RefreshEquipment(sid);

    // The pet is sought out ahead of the rest, because its gear can only go on a mount that is
    // already there, wherever the pet stands in the list.
    const auto pet = std::ranges::find(record.items, item_slot::kPet, &WornItem::Slot);
    const int32_t petId = pet != record.items.end() ? pet->item.itemId : 0;
    if (petId != 0)
    {
        g_pLifeEntityMgr->ApplyEquipment(sid, pet->item, item_slot::kPet, pet->upgrades, false);
        player.RefreshPet();
    }
    // A mount stays only if its tid equals the item id of the pet. With no pet in the list petId
    // is 0, so the player gets off any mount with another tid.
    if (player.GetMount() && player.GetMount()->GetTID() != petId)
        GetOff(player);
    if (CHumanEntity* mount = player.GetMount())
        mount->ResetCostumeParts();

    // Gathered over all items, the pet included, since the test stands before the loop skips it.
    // One carried item is enough.
    bool carries = false;
    for (const WornItem& worn : record.items)
    {
        const ItemTableRow* row = ItemTable::Find(worn.item.itemId);
        carries |= row && row->kind == item_kind::kCarried;

        if (worn.Slot() == item_slot::kPet)
            continue;
        if (!item_slot::kPetEquipment.Holds(worn.Slot()))
            CLifeEntityMgr::QueueDeferred(sid, worn.upgrades, worn.item);
        else if (CHumanEntity* mount = player.GetMount())
            mount->SetCostumePart(worn.item, worn.Slot(), worn.upgrades);
        else
            WriteLog("펫이 없다 ㅠ_ㅠ ");
    }
    // Without a weapon in the list, bare hands are queued like any other piece, so that an earlier
    // weapon does not stay in the hand.
    if (!HasWeapon(record.items, record.info.weaponSlot))
        CLifeEntityMgr::QueueDeferred(sid, 0,
                                      CPlayerOutfit::BareHands(player.m_iClass, record.info.weaponSlot));
    player.ShowCarriedObject(carries);
}

void SetUpBoard(const BoardRecord& board)
{
    // A player may appear again while its board is still up. The old one with this id goes first,
    // or there would be two.
    RemoveGameBoard(board.gameId);
    CreateWorldBoard(board.firstSid, board.secondSid, board.cells, board.gameId);
}

// Shows a player from a record that has been read in full. The change of shape precedes the
// clothes, and the reported action comes after both.
void ShowPlayer(const PlayerRecord& record)
{
    const PlayerAppearInfo& info = record.info;
    // AddOrUpdatePlayer stands last, so that a record refused for its tid or for bearing the local
    // player's name adds nobody.
    if (info.tid == 0 || info.name == g_pMyPlayer->GetName() || !g_pLifeEntityMgr->AddOrUpdatePlayer(info))
        return;
    CPlayer* player = g_pLifeEntityMgr->FindPlayer(info.sid);
    if (!player)
        return;

    if (record.npcId != 0)
        player->TransformToNpc(record.npcId);
    // The size is tested before the table is indexed, as the byte comes straight from the packet.
    if (record.arrivalEffect < std::size(kArrivalEffects) && ShowsEffectsOf(info.sid))
        g_pFXManager->TriggerFX(kArrivalEffects[record.arrivalEffect], player->GetPosition());
    if (info.moveMode == MoveMode::LightStep)
        player->m_vJumpTarget = info.destination;

    player->m_bFineShop = record.fineShop;
    g_pLifeEntityMgr->SetShopStateOf(info.sid, record.shopState, record.shopTitle);
    Dress(*player, record);
    // A new shape or a mount has cut it short.
    g_pLifeEntityMgr->StartReportedAction(*player, info);
    player->SetBodySize(record.bodySize, record.bodyPercent);
    if (record.board)
        SetUpBoard(*record.board);
    player->m_byBoardSide = record.boardSide;
    player->SetAutoHunting(record.autoHunting);
}

void RemovePlayer(uint16_t sid, bool byWarp)
{
    CLifeEntity* player = g_pLifeEntityMgr->Find(sid);
    if (!player)
        return;

    // Shown before the player leaves, while it still stands at the place that the effect needs.
    if (byWarp && !player->IsHiddenFromMe())
        ShowWarp(player->GetPosition());
    player->Leave();
    if (player->IsDyingOrDead())
        g_pLifeEntityMgr->Delete(sid);
}

// Runs later, from the queue that QueuePlayer fills, and begins at the sub, behind the command.
// The local player is never added or removed by these packets.
void ReadPlayerInView(ByteReader& in)
{
    const auto sub = in.Read<ViewSub>();
    const uint16_t sid = in.U16();
    if (IsMyPlayerSid(sid))
        return;

    if (sub == ViewSub::Appear)
    {
        const PlayerRecord record = ReadPlayer(in, sid);
        if (!in.Failed())
            ShowPlayer(record);
    }
    else if (sub == ViewSub::Leave)
    {
        const bool byWarp = in.U8() == kLeavesByWarp;
        if (!in.Failed())
            RemovePlayer(sid, byWarp);
    }
}

// Over the NPC, and on both maps.
void MarkForQuest(int sid, int32_t npcId, uint8_t mark)
{
    g_pMsInfoMgr->SetQuestState(sid, npcId, mark);
    for (ZoneMapWnd* map : g_pUIHandler->ZoneMaps())
        map->SetQuestMark(npcId, QuestMark{mark});
}

// Tells the subs apart after the sid, which each of them carries. What follows the sid differs, so
// each branch reads and checks the rest itself.
void RecvEntity(ByteReader& in)
{
    const auto sub = in.Read<ViewSub>();
    const uint16_t sid = in.U16();
    if (in.Failed())
        return;

    if (sub == ViewSub::Leave)
        TakeOutOfView(FindEntity(sid));
    else if (sub == ViewSub::QuestMark)
    {
        const uint8_t mark = in.U8();
        const int32_t npcId = in.I32();
        if (!in.Failed())
            MarkForQuest(sid, npcId, mark);
    }
    else
        RecvCreature(in, sid);
}

// Loading a player is costly, so a crowd is let in one by one.
void QueuePlayer(ByteReader& in)
{
    // The reader has moved past the command, so it goes back to take the packet whole. The bytes
    // are copied because the handler runs after this call has returned.
    in.Seek(0);
    const ByteSpan body = in.Take(in.Remaining());
    ByteReader start(body);
    // A second reader finds the sid behind the command and the sub, so that the packet can be
    // queued under the one it speaks of. Appear and Leave are both queued this way.
    start.Skip(sizeof(Command) + sizeof(ViewSub));
    CLifeEntityMgr::QueueRaw(start.U16(), {Bytes(body.begin(), body.end()), ReadPlayerInView});
}
}  // namespace

// The rows are static, so they outlive the call. SubjectAt<1> fits the one byte of the sub that
// stands before the sid.
PacketRows AppearPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::PlayerInView, QueuePlayer},
        {Command::Entity, RecvEntity, SubjectAt<1>},
    };
    return kRows;
}
