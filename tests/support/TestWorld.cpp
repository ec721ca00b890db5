#include "tests/support/TestWorld.h"

#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/fx/J8FXManager.h"
#include "engine/world/J8PickDecal.h"
#include "input/LocalInput.h"
#include "net/GameSocket.h"
#include "packets/PacketHandler.h"
#include "procedures/GameEng.h"
#include "procedures/GameProcMain.h"
#include "procedures/ProcedureSwitch.h"
#include "tests/support/Hex.h"
#include "tests/support/ZoneScene.h"
#include "windows/shell/UIHandler.h"
#include "world/BoomObjectMgr.h"
#include "world/CompanionMgr.h"
#include "world/CurrentZone.h"
#include "world/DropedItemMgr.h"
#include "world/HomingShotList.h"
#include "world/HouseSiteMgr.h"
#include "world/LifeEntityMgr.h"
#include "world/MissileMgr.h"
#include "world/MyPlayer.h"
#include "world/PathGrid.h"
#include "world/Pet.h"
#include "world/PetMgr.h"
#include "world/PlayStats.h"
#include "world/SkillEntityMgr.h"
#include "world/WorldHeight.h"

#include <gtest/gtest.h>

namespace
{
constexpr Vector3 kStart{250, 0, 230};
constexpr int kLevel = 10;
constexpr int kHP = 100;

// In the order in which they are made.
struct World
{
    World() : scene(*CGameProc::s_pEng, "valley")
    {
        grid.GetTileMap().LoadFromFile("World\\valley\\valley.cel");
        grid.OnMapLoaded();
        scene.terrain.SetTileMap(&grid.GetTileMap());
        me.emplace();
        windows.emplace();
        packets.emplace();
    }

    ~World()
    {
        pets.Clear();
        companions.Clear();
        characters.Clear();
        characters.RemoveMyPlayer();
    }

    CPathGrid grid;
    ZoneScene scene;
    CJ8PickDecal decal;
    CPlayStats stats;
    CDropedItemMgr groundItems;
    CHouseSiteMgr houseSites;
    CMissileMgr missiles;
    CHomingShotList homingShots;
    CSkillEntityMgr skillShots;
    CBoomObjectMgr fireworks;
    CLifeEntityMgr characters;
    CPetMgr pets;
    CCompanionMgr companions;
    std::optional<CMyPlayer> me;
    std::optional<CUIHandler> windows;
    std::optional<CPacketHandler> packets;
};

// Stands in for the main procedure.
class ValleyProcedure : public CGameProcMain
{
public:
    void Init() override
    {
        g_iEnterZoneID = TestWorld::kZoneId;
        s_pTableMgr->LoadGameTables(0);
        m_world.emplace();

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
        g_pMyPlayer->SetYaw(kPi, true);
        g_pMyPlayer->m_fBaseWalkSpeed = TestWorld::kWalkSpeed;
        g_pMyPlayer->m_fBaseRunSpeed = TestWorld::kRunSpeed;
        g_pLifeEntityMgr->AddMyPlayer();
        g_pPetMgr->SetOwnerSID(TestWorld::kMySid);
    }

    void Release() override { m_world.reset(); }

    void Tick() override
    {
        CGameProc::Tick();
        m_world->scene.Tick(g_pMyPlayer->GetPosition().x, g_pMyPlayer->GetPosition().z);
        m_world->skillShots.Tick();
        m_world->characters.Tick();
        m_world->pets.Tick();
        m_world->companions.Tick();
        m_world->groundItems.TickAll();
        m_world->houseSites.OnMouse(*g_pLocalInput);
        m_world->missiles.Tick();
        m_world->homingShots.Tick();
        m_world->fireworks.Tick();
    }

    void Render() override
    {
        m_world->scene.Render();
        m_world->houseSites.Render();
        m_world->houseSites.RenderPreview();
        m_world->groundItems.RenderAll();
        m_world->characters.UpdateFades();
        m_world->characters.Render();
        m_world->pets.UpdateFades();
        m_world->companions.UpdateFades();
        m_world->pets.Render();
        m_world->companions.Render();
        m_world->missiles.Render();
        m_world->fireworks.Render();
        g_pFXManager->Render();
        CJ8AlphaPrimitiveMgr::Render();
        CGameProc::Render();
    }

private:
    std::optional<World> m_world;
};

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
    EXPECT_TRUE(Start());
    g_bDisconnected = false;
    CGameSocket::s_requestSink = [this](ByteSpan body) {
        if (body.empty() || body[0] != static_cast<uint8_t>(Command::KeepAlive))
            m_requests.push_back(ToHex(body));
    };

    CGameProc::s_pProcMain = std::make_unique<ValleyProcedure>();
    RequestProcedure(CGameProc::s_pProcMain.get(), Fade::None);
    EXPECT_TRUE(RunUntil([] { return CGameProc::IsInMainGame() && GetSwitchState() == SwitchState::Idle; }));
    Frames();
    m_requests.clear();
}

TestWorld::~TestWorld()
{
    CGameProc::s_pProcMain->Release();
    Stop();
    CGameSocket::s_requestSink = {};
}

Vector3 TestWorld::Near(float east, float north)
{
    return OnGround(kStart + Vector3{east, 0, north});
}

AppearInfo TestWorld::NpcRecord(int sid, int tid, const Vector3& position, int camp)
{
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

BuffEntry TestWorld::Buff(BuffKind kind)
{
    static std::map<BuffKind, BuffTableRow> rows;
    BuffTableRow& row = rows[kind];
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

std::vector<std::string> TestWorld::TakeRequests()
{
    return std::exchange(m_requests, {});
}
