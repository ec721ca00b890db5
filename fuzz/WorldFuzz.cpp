// What a game server may say to a client that stands in the world, and what else happens meanwhile. The
// input is a list of bodies. An empty one draws a frame, and one with the log-in's command is a Deed.

#include "base/ByteReader.h"
#include "base/Random.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/fx/J8FXManager.h"
#include "engine/sound/J8SoundMgr.h"
#include "fuzz/support/BodyMutator.h"
#include "fuzz/support/TableDamage.h"
#include "net/GameSocket.h"
#include "net/PacketFields.h"
#include "net/commands/SessionCommands.h"
#include "packets/PacketHandler.h"
#include "procedures/ProcedureSwitch.h"
#include "settings/OptionMgr.h"
#include "tests/support/TestWorld.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemIcon.h"
#include "windows/quest/UIKillerSearch.h"
#include "windows/shell/UIHandler.h"
#include "world/CurrentZone.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/PetMgr.h"
#include "world/items/DropedItemMgr.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

#include <algorithm>
#include <list>

namespace
{

enum class Deed : uint8_t
{
    Wait,     // u8 sixteenths of a second
    Press,    // u8 key
    Click,    // u16 x, u16 y, u8 right button
    Inspect,  // u16 slot of an item
    Select,   // u16 server id
    Damage,   // a column of a table, from the start of the input to its end; see TableDamage
    Count,
};

constexpr int kOtherPlayerSid = 8;
constexpr int kWolfSid = 20001;
constexpr int kWolf = 2101;
constexpr int kFightingPet = 6003;
constexpr int32_t kFirstMadeUpId = 0x7700;

constexpr int kMostFrames = 2;
constexpr int kMostDeeds = 8;
constexpr size_t kMostDamage = 8;
// The items, buffs and windows of the local player outlast an input, but not this many.
constexpr int kInputsPerWorld = 4000;
// Loading a zone takes as long as a hundred inputs.
constexpr int kInputsPerLoading = 1000;
// Enough for the seeds, or a finding that is tried alone, to take their whole course.
constexpr int kLoadingsAtOnce = 8;

// Copies of the table's rows, which `vary` makes different by their number.
template <class Table>
void MakeUpRows(Table& table, int count, const auto& vary)
{
    const int models = table.Count();
    for (int n = 0; n < count; ++n)
    {
        auto& row = table.Add(kFirstMadeUpId + n);
        row = *table.GetRowByIndex(n % models);
        row.id = kFirstMadeUpId + n;
        vary(row, static_cast<uint8_t>(n));
    }
}

// The sample has few of the kinds that the code tells apart.
void AddMissingKinds(GameTables& tables)
{
    MakeUpRows(tables.buffs, 128, [](BuffTableRow& row, uint8_t n) { row.kind = n; });
    MakeUpRows(tables.items, 256, [](ItemTableRow& row, uint8_t n) { row.kind = n; });
    MakeUpRows(tables.npcs, 64, [](NpcTableRow& row, uint8_t n) { row.npcType = n; });
    MakeUpRows(tables.skills, 72, [](SkillTableRow& row, uint8_t n) {
        row.skillType = n % 8;
        row.areaSize = n / 8 % 3;
        row.projectileKind = n / 24;
    });
}

// Nothing listens on the one port that may be tried.
bool NamesAnotherHost(ByteSpan body)
{
    const ByteWriter move = Request(Command::Session, SessionSub::MoveServer);
    return AsText(body).starts_with(AsText(move.Data())) &&
           !std::ranges::equal(body, ByteWriter(move).U8(0).Text8("127.0.0.1").U32(1).Data());
}

bool Loads(ByteSpan body)
{
    ByteReader in(body);
    const auto command = in.Read<Command>();
    if (command == Command::ZoneEntry && in.Read<ZoneEntrySub>() == ZoneEntrySub::Enter)
        in.Skip(sizeof(uint16_t));
    else if (command != Command::Teleport)
        return command == Command::Session;

    const int zone = in.U8();
    return zone != g_iEnterZoneID && ZoneTable::Find(zone);
}

Deed ReadDeed(ByteReader& in)
{
    return static_cast<Deed>(in.U8() % static_cast<int>(Deed::Count));
}

// The newest first, which is the order in which to undo them.
std::list<TableDamage> DamageTables(const Bodies& bodies)
{
    std::list<TableDamage> damage;
    for (const Bytes& body : bodies)
    {
        ByteReader in(body);
        const auto command = in.Read<Command>();
        if (command == Command::Session)
            return {};  // the next screen loads the tables anew
        if (command == Command::Login && ReadDeed(in) == Deed::Damage && damage.size() < kMostDamage)
            damage.emplace_front(in);
    }
    return damage;
}

class Stage
{
public:
    Stage()
    {
        AddMissingKinds(*g_pTableMgr);
        g_pUIHandler->Get<CUIKillerSearch>();  // its packets are not read until it exists

        // Decoding sounds and drawing scenery would take most of the time, and have targets of their own.
        g_pSoundMgr->Close();
        g_pOptionMgr->characterShadows = false;
        g_pOptionMgr->sightDistances.fill(32);
        g_pOptionMgr->shapeDistances.fill(1);
        g_pOptionMgr->grassDistances.fill(1);
    }

    bool IsSpent() const
    {
        const bool leaving = CGameProc::s_pProcNext != CGameProc::s_pProcActive;
        return !IsPlaying() || leaving || m_inputs >= kInputsPerWorld;
    }

    void Play(const Bodies& bodies, bool mayLoad)
    {
        m_mayLoad = mayLoad;
        const std::list<TableDamage> damage = DamageTables(bodies);
        Reset();
        for (const Bytes& body : bodies)
        {
            if (IsPlaying())
                Take(body);
        }

        // Queued records come in one a frame, and a blow lands late in its clip.
        for (const float seconds : {0.03f, 0.3f, 1.0f})
            Tick(seconds);
        m_world.TakeRequests();
        m_world.Log().Clear();
    }

private:
    bool IsPlaying() const { return m_world.IsRunning() && g_bInMainGame; }

    void Reset()
    {
        ++m_inputs;
        m_frames = m_deeds = 0;
        g_bDisconnected = false;
        Random::Seed(0);

        const Vector3 home = TestWorld::Near(0, 0);
        ByteWriter entry = Request(Command::ZoneEntry, ZoneEntrySub::Enter).U16(kMessageSuccess);
        entry.U8(TestWorld::kZoneId).F32(home.x).F32(home.z).F32(home.y).U16(TestWorld::kMySid);
        Receive(entry.Zeros(sizeof(KeyWords)).Data());
        Receive(Request(Command::Respawn).F32(home.x).F32(home.z).Data());
        g_pMyPlayer->SetHP(g_pMyPlayer->GetMaxHP());
        g_pFXManager->Release();
        g_pDropedItemMgr->Cull(0, 0);

        m_world.AddPlayer(kOtherPlayerSid, TestWorld::Near(2, 0));
        m_world.AddNpc(kWolfSid, kWolf, TestWorld::Near(0, 2));
        // A damaged table may leave the pet without a kind.
        g_pPetMgr->Create(
            TestWorld::NpcRecord(TestWorld::kMyPetSid, kFightingPet, TestWorld::Near(-2, 0), kNoCamp));
    }

    static void Receive(ByteSpan body)
    {
        ByteReader in(body);
        g_pPacketHandler->ProcessPacket(in);
    }

    void Take(ByteSpan body)
    {
        ByteReader in(body);
        if (body.empty())
            Draw();
        else if (in.Read<Command>() == Command::Login)
            Do(in);
        else if (!NamesAnotherHost(body) && (!Loads(body) || m_mayLoad))
            Receive(body);

        // A senseless character ends the program, which would only have to start again.
        if (!m_world.IsRunning() && Command{ByteReader(body).U8()} == Command::MyCharacter)
            platform::ResetEvents();
    }

    void Do(ByteReader& in)
    {
        const Deed deed = ReadDeed(in);
        if (deed != Deed::Damage && ++m_deeds > kMostDeeds)
            return;

        switch (deed)
        {
        case Deed::Wait: return Tick(in.U8() / 16.0f);
        case Deed::Press: return DownAndUp(platform::KeyEvent{.key = in.Read<platform::Key>()});
        case Deed::Click:
        {
            const Point point{in.U16() % Options::kBaseWidth, in.U16() % Options::kBaseHeight};
            const auto button = in.Bool8() ? platform::MouseButton::Right : platform::MouseButton::Left;
            platform::PostEvent(platform::MouseMoveEvent{point});
            return DownAndUp(platform::MouseButtonEvent{.button = button, .position = point});
        }
        case Deed::Inspect:
            if (CUIItemIcon* icon = OwnIconAt(in.U16()))
                icon->ShowTooltip();
            return;
        case Deed::Select: g_pLifeEntityMgr->SelectTarget(in.U16()); return;
        case Deed::Damage:
        case Deed::Count: return;
        }
    }

    void DownAndUp(auto event)
    {
        for (const bool down : {true, false})
        {
            event.down = down;
            platform::PostEvent(event);
            Tick(TestWorld::kFrameSeconds);
        }
    }

    void Tick(float seconds)
    {
        if (!IsPlaying())
            return;
        m_world.GetClock().AdvanceFrame(seconds);
        platform::PumpEvents();
        TickActiveProcedure();
    }

    void Draw()
    {
        if (++m_frames <= kMostFrames)
            m_world.Frames();
    }

    TestWorld m_world;
    int m_inputs = 0;
    bool m_mayLoad = false;
    int m_frames = 0;
    int m_deeds = 0;
};

Bytes MakeDamage(uint32_t random)
{
    // As whole numbers of any size and as floats: none, the least, the most, minus one, and tiny or huge.
    constexpr uint32_t kValues[] = {0,          1,          0xFFFFFFFF, 0x7FFFFFFF, 0x80000000, 0x7F7FFFFF,
                                    0xFF7F8080, 0xBF807F7F, 0x4F400064, 0x0DA24260, 0x47000020};
    const uint32_t value = kValues[(random >> 16) % std::size(kValues)];
    return Request(Command::Login, Deed::Damage).U16(static_cast<uint16_t>(random)).U32(value).Data();
}

BodyMutator MakeMutator()
{
    BodyMutator mutator("world");
    mutator.AddGameFamilies();

    const uint16_t me = TestWorld::kMySid;
    const std::vector<uint16_t> present{me, kOtherPlayerSid, kWolfSid, TestWorld::kMyPetSid};
    mutator.AddFamily(present);
    mutator.AddFamily<uint16_t>({me, kOtherPlayerSid, 9, kWolfSid, kWolfSid + 1, TestWorld::kMyPetSid,
                                 TestWorld::kMyPetSid + kPlayerSidCount, kFirstPetSid + kOtherPlayerSid,
                                 kFirstCompanionSid + me, kFirstCompanionSid + kOtherPlayerSid,
                                 static_cast<uint16_t>(OwnNpcOf(me)), UINT16_MAX});

    std::vector<uint16_t> slots{item_slot::kCount};
    for (const int slot : item_slot::kEquipment)
        slots.push_back(static_cast<uint16_t>(slot));
    using namespace item_slot;
    for (const SlotRange& range :
         {kFirstTab, kSecondInventory, kCostume, kCharms, kPetEquipment, kQuickStrip, kSecondTab, kJewels})
    {
        for (const int slot : {range.first, range.first + 1, range.last})
            slots.push_back(static_cast<uint16_t>(slot));
    }
    mutator.AddFamily(slots);

    const Vector3 home = TestWorld::Near(0, 0);
    mutator.AddFamily<float>(
        {home.x, home.z, home.x + 2, home.z + 2, home.x - 30, 0, 511.9f, 512, -1, 99999});
    mutator.makeLeader = MakeDamage;
    return mutator;
}

}  // namespace

BodyMutator& TargetMutator()
{
    static BodyMutator mutator = MakeMutator();
    return mutator;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    // Made whole only after the start, so that it ends before the statics that the start has made.
    static std::unique_ptr<Stage> stage = std::make_unique<Stage>();
    if (stage->IsSpent())
    {
        stage.reset();
        stage = std::make_unique<Stage>();
    }
    TargetMutator();  // it reads the tables, so it is made before any is damaged or gone

    static int credit = kLoadingsAtOnce * kInputsPerLoading;
    const Bodies bodies = SplitBodies({data, size});
    const bool mayLoad = ++credit > kInputsPerLoading;
    if (mayLoad && std::ranges::any_of(bodies, Loads))
        credit -= kInputsPerLoading;
    stage->Play(bodies, mayLoad);
    return 0;
}
