/*
 * Puts a test client into the main game and plays the part of the server. The constructor starts
 * the client, switches to the main procedure and applies the local player's data as a reply would.
 * After that the Add functions feed records to the managers, Receive passes packet bodies to the
 * handler, and a sink on the game socket collects what the client sends for TakeRequests. The
 * world lives in globals, so two of these at once would overwrite each other's state.
 */
#include "tests/support/TestWorld.h"

#include "net/EntryWait.h"
#include "net/GameSocket.h"
#include "packets/PacketHandler.h"
#include "procedures/GameProcMain.h"
#include "procedures/ProcedureSwitch.h"
#include "tests/support/Hex.h"
#include "world/CurrentZone.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/items/DropedItemMgr.h"
#include "world/items/ItemSlots.h"
#include "world/movement/WorldHeight.h"
#include "world/player/MyPlayer.h"

#include <gtest/gtest.h>

namespace
{
constexpr Vector3 kStart{250, 0, 230};
constexpr int kLevel = 10;
constexpr int kHP = 100;

// What the server's answer to the entry would do.
void Arrive()
{
    g_pMyPlayer->ApplyOwnCharacterInfo({.sid = TestWorld::kMySid,
                                        .tid = 1,
                                        .name = "Mira",
                                        .classCode = TestWorld::kClass,
                                        .position = TestWorld::Near(0, 0),
                                        .level = kLevel,
                                        .info = {.zoneId = TestWorld::kZoneId},
                                        .hp = kHP,
                                        .maxHp = kHP,
                                        .mp = kHP,
                                        .maxMp = kHP,
                                        .weaponSlot = 3});
    for (const int slot : item_slot::kEquipment)
        g_pMyPlayer->m_outfit.ResetEquipPart(slot);
    g_pMyPlayer->m_fBaseWalkSpeed = TestWorld::kWalkSpeed;
    g_pMyPlayer->m_fBaseRunSpeed = TestWorld::kRunSpeed;
    g_pMyPlayer->SetYaw(kPi, true);
    g_pLifeEntityMgr->AddMyPlayer();
    g_pPetMgr->SetOwnerSID(TestWorld::kMySid);
    // The wait is reset before it hears that the player is placed, so that nothing left by an
    // earlier world in the same process counts.
    g_EntryWait = {};
    g_EntryWait.OnPlaced();
}

// Takes the result of a lookup: null means that the manager holds no such character, and throws,
// since there is nothing to refer to. Setting both the alpha and the state skips the fade.
template <class Character>
Character& ShowAtOnce(Character* character)
{
    if (!character)
        throw std::runtime_error("The character did not appear");
    character->SetAlpha(1);
    character->SetFadeState(FadeState::Shown);
    return *character;
}
}  // namespace

TestWorld::TestWorld(Screen screen) : TestClient(screen)
{
    // A fatal assertion returns from its function and cannot be used in a constructor, so these
    // checks only note a failure and the set-up runs on.
    EXPECT_TRUE(Start());
    g_bDisconnected = false;
    // Keep-alives are left out, as they would upset exact comparisons. The test for an empty body
    // comes first because body[0] must not be read then.
    CGameSocket::s_requestSink = [this](ByteSpan body) {
        if (body.empty() || body[0] != static_cast<uint8_t>(Command::KeepAlive))
            m_requests.push_back(ToHex(body));
    };

    g_iEnterZoneID = kZoneId;
    CGameProc::s_pProcMain->SetTableSet(0);
    RequestProcedure(CGameProc::s_pProcMain.get(), Fade::None);
    // The switch can take several frames, and the player's data is applied only once it has come
    // to rest.
    EXPECT_TRUE(RunUntil([] { return g_bInMainGame && GetSwitchState() == SwitchState::Idle; }));
    Arrive();
    Frames();
    // Drops what entering the zone sent, so that a test sees only the requests it causes itself.
    m_requests.clear();
}

TestWorld::~TestWorld()
{
    // The sink captures this and sits in a static member, so it must not outlive the world. It is
    // removed after Stop, so requests made while stopping still find a list to go to.
    Stop();
    CGameSocket::s_requestSink = {};
}

Vector3 TestWorld::Near(float east, float north)
{
    // The height of 0 in kStart is only a placeholder for the ground's: Near(3, 0) lies at x 253,
    // z 230.
    return OnGround(kStart + Vector3{east, 0, north});
}

AppearInfo TestWorld::NpcRecord(int sid, int tid, const Vector3& position, int camp)
{
    // The destination equals the position, which keeps the character standing although its mode is
    // Walk. The sid is cut to 16 bits.
    return {.sid = static_cast<uint16_t>(sid),
            .tid = tid,
            .hp = kHP,
            .mp = kHP,
            .maxHp = kHP,
            .maxMp = kHP,
            .moveMode = MoveMode::Walk,
            .destination = position,
            .position = position,
            .facing = 0,
            .level = kLevel,
            .camp = camp};
}

PlayerAppearInfo TestWorld::PlayerRecord(int sid, const Vector3& position, uint8_t classCode)
{
    // Name and tid follow from the sid, so players with different sids differ in both: sid 20
    // gives Player20 and tid 1020.
    return {.sid = static_cast<uint16_t>(sid),
            .tid = 1000 + sid,
            .hp = kHP,
            .lifeCode = LifeCode::Alive,
            .name = fmt::format("Player{}", sid),
            .level = kLevel,
            .classCode = classCode,
            .moveMode = MoveMode::Walk,
            .position = position,
            .destination = position,
            .weaponSlot = 3,
            .attackSpeed = kNormalAttackSpeed,
            .pkState = CPlayer::kNoPKState};
}

CHumanEntity& TestWorld::AddNpc(int sid, int tid, const Vector3& position, int camp)
{
    g_pLifeEntityMgr->AddOrUpdateNpc(NpcRecord(sid, tid, position, camp));
    return ShowAtOnce(g_pLifeEntityMgr->FindHuman(sid));
}

CPet& TestWorld::AddPet(int sid, int tid, const Vector3& position, int camp)
{
    AppearInfo record = NpcRecord(sid, tid, position, camp);
    // Must stay the name that Arrive gives the local player, so that the record names that player
    // as the owner.
    record.ownerName = "Mira";
    g_pPetMgr->Create(record);
    CPet& pet = *g_pPetMgr->Find(sid);
    pet.SetAlpha(1);
    pet.SetFadeState(FadeState::Shown);
    return pet;
}

CPlayer& TestWorld::AddPlayer(int sid, const Vector3& position, uint8_t classCode)
{
    g_pLifeEntityMgr->AddOrUpdatePlayer(PlayerRecord(sid, position, classCode));
    return ShowAtOnce(g_pLifeEntityMgr->FindPlayer(sid));
}

void TestWorld::DropCoins(uint16_t dropId, const Vector3& position)
{
    auto coins = std::make_unique<CDropedItem>();
    // Designated initializers have to follow the order of declaration, which is why posZ comes
    // before posY.
    coins->Setup({.dropId = dropId,
                  .itemId = ItemInstance::kMoneyPileId,
                  .posX = position.x,
                  .posZ = position.z,
                  .posY = position.y,
                  .dropKind = DropKind::Money},
                 true, kNoSid);
    g_pDropedItemMgr->Add(std::move(coins));
}

BuffEntry TestWorld::Buff(BuffKind kind)
{
    constexpr int32_t kFirstTestBuff = 9000;
    // The entry is made from a pointer to its row, so the rows are static, and a map does not move
    // its elements when others are added. Each kind has one row, which a second call fills with
    // the same values.
    static std::map<BuffKind, BuffTableRow> rows;
    BuffTableRow& row = rows[kind];
    row.id = kFirstTestBuff + static_cast<int32_t>(kind);
    row.name = "Buff";
    row.kind = static_cast<uint8_t>(kind);
    return {&row};
}

void TestWorld::Receive(std::string_view hex)
{
    const Bytes body = Hex(hex);
    ByteReader in(body);
    g_pPacketHandler->ProcessPacket(in);
    Frames();
}

std::vector<std::string> TestWorld::TakeRequests(std::string_view start)
{
    // The whole list is emptied whatever the filter, so requests that do not match are lost to
    // later calls too. An empty start matches every body.
    std::vector<std::string> requests = std::exchange(m_requests, {});
    std::erase_if(requests, [&](const std::string& body) { return !body.starts_with(start); });
    return requests;
}
