// Hours of play. Each case repeats one round, and wants the client to hold after the last what it held after
// an early one. They are apart because a zone change, or leaving the world, sweeps up what a long stay
// collects.

#include "engine/core/Device.h"
#include "engine/fx/J8FXManager.h"
#include "engine/sound/J8SoundMgr.h"
#include "packets/SceneHooks.h"
#include "platform/gfx/Device.h"
#include "procedures/GameProcCharacterSelect.h"
#include "sandbox/server/Handlers.h"
#include "sandbox/server/Script.h"
#include "sandbox/server/Visit.h"
#include "tests/support/JourneyRecord.h"
#include "tests/support/PlayingClient.h"
#include "tests/support/TestItems.h"
#include "ui/J8UIManager.h"
#include "ui/UIMsgBox.h"
#include "windows/chat/ChatMgr.h"
#include "windows/community/UIPartyInvite.h"
#include "windows/community/UIPartyMenuSelf.h"
#include "windows/crafting/UIItemUpgrade.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WindowTable.h"
#include "world/Party.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>
#include <malloc.h>

// Only the sanitizer has it, whose allocator then replaces the C library's.
extern "C" [[gnu::weak]] size_t __sanitizer_get_current_allocated_bytes();

namespace
{
using stand_in::Body;
using stand_in::Figure;
using stand_in::Place;
using stand_in::Scene;

constexpr uint8_t kSaid = 1;  // a kind of chat line

// ---- What the client holds

size_t HeapBytesInUse()
{
    if (__sanitizer_get_current_allocated_bytes)
        return __sanitizer_get_current_allocated_bytes();
    const auto heap = mallinfo2();
    return heap.uordblks + heap.hblkhd;
}

size_t CountControls(const CJ8UIBase& control)
{
    size_t count = 1;
    for (const CJ8UIBase* child : control.GetChildren())
        count += CountControls(*child);
    return count;
}

std::map<std::string, size_t> CountLiveObjects()
{
    return {
        {"textures", g_pD3DDevice->Stats().liveTextures},
        {"buffers", g_pD3DDevice->Stats().liveBuffers},
        {"effects", g_pFXManager->GetCount()},
        {"sounds", g_pSoundMgr->GetCount()},
        {"controls", CountControls(*g_pJ8UIManager)},
        {"characters", g_pLifeEntityMgr->All().size()},
    };
}

// ---- The crowd

// Players, each with a pet, and NPCs. Nobody has the id or the name of one in the crowd before.
class Crowd
{
public:
    static constexpr int kPlayers = 8;
    static constexpr int kNpcs = 84;
    static constexpr int kSize = 2 * kPlayers + kNpcs;

    Crowd(PlayingClient& client, int number) : m_client(client), m_number(number) {}

    void Come()
    {
        for (int index = 0; index < kPlayers; ++index)
            BringPlayer(index);
        for (int index = 0; index < kNpcs; ++index)
            BringNpc(index);
        m_client.Frames();

        // The client takes one player or one piece of gear at each tick. The rest of a frame has no part in
        // it.
        for (int tick = 0; tick < kPlayers * (1 + kMostGear); ++tick)
        {
            m_client.GetClock().Advance(0.001);
            g_pLifeEntityMgr->Tick();
        }
        ASSERT_EQ(CountPresent(), kSize);
        ASSERT_TRUE(g_pLifeEntityMgr->FindPlayer(PlayerSid(kPlayers - 1))->Model().GetPlug(0));
    }

    void FightAndTalk()
    {
        constexpr int32_t kFirstSkill = 7101;
        const auto mySid = static_cast<uint16_t>(g_pMyPlayer->GetSID());

        for (int index = 0; index < kPlayers; ++index)
        {
            const uint16_t player = PlayerSid(index);
            const uint16_t npc = NpcSid(index);
            const int32_t skill = kFirstSkill + index % 5;
            Send(stand_in::ChatLine(kSaid, player, NameOf(index), fmt::format("Wolves at {:05}!", npc)));
            Send(SkillUse(player, skill, npc));
            Send(stand_in::CreatureAttack(PetSid(index), npc));
            Send(stand_in::CreatureAttack(npc, player));
            Send(stand_in::CreatureAttack(NpcSid(kPlayers + index), mySid));
            Send(stand_in::Hit(npc, player, index % 2, 0, skill));
            Send(stand_in::Hit(player, npc, 1, 0, stand_in::kPlainBlow).Put(stand_in::PlayersGauges{}));
        }
        Send(Body(stand_in::kLevelUp).U16(PlayerSid(0)));
        g_pLifeEntityMgr->SelectTarget(NpcSid(1));
    }

    void Go()
    {
        for (const uint16_t sid : m_sids)
            Send(stand_in::Disappearance(sid));
    }

    int CountPresent() const { return static_cast<int>(std::ranges::count_if(m_sids, FindEntity)); }

private:
    static constexpr int kMostGear = 4;

    uint16_t PlayerSid(int index) const { return static_cast<uint16_t>(200 + m_number * kPlayers + index); }
    uint16_t PetSid(int index) const { return static_cast<uint16_t>(kFirstPetSid + PlayerSid(index)); }
    uint16_t NpcSid(int index) const { return static_cast<uint16_t>(40000 + m_number * kNpcs + index); }
    std::string NameOf(int index) const { return fmt::format("Guest{:04}", PlayerSid(index)); }

    // On a spiral around the local player, the first ones nearest.
    Place PlaceOf(int index) const
    {
        const auto angle = static_cast<float>(index);
        const float distance = 3 + angle / 2;
        const Place centre = m_client.OnServer().place;
        return {centre.x + distance * std::cos(angle), centre.z + distance * std::sin(angle)};
    }

    void BringPlayer(int index)
    {
        constexpr int32_t kClasses[kPlayers] = {53, 54, 56, 57, 59, 52, 50, 51};
        constexpr int32_t kPets[] = {6001, 6003};
        const std::string name = NameOf(index);
        const std::map<uint16_t, stand_in::Item> gear = {
            {item_slot::kHead, {2101}},
            {item_slot::kClothes, {2001 + index % 2}},
            {item_slot::kWeapon, {1001 + index % 3}},
            {item_slot::kBoots, {2201}},
        };
        const Figure player{Figure::Kind::Player, kClasses[index], PlaceOf(index), 10, name};
        Send(stand_in::PlayerAppearance(m_sids.emplace_back(PlayerSid(index)), player, 0, gear));
        Bring(PetSid(index), {Figure::Kind::Pet, kPets[index % 2], PlaceOf(index + 1), 10, name});
    }

    void BringNpc(int index)
    {
        constexpr int32_t kMonsters[] = {2101, 2102, 2001, 2002, 2003};
        constexpr int32_t kVillagers[] = {1001, 1002, 1003, 1004, 1101};
        if (index < kNpcs / 2)
            Bring(NpcSid(index), {Figure::Kind::Monster, kMonsters[index % 5], PlaceOf(index + 2)});
        else
            Bring(NpcSid(index), {Figure::Kind::Villager, kVillagers[index % 5], PlaceOf(index + 2)});
    }

    void Bring(uint16_t sid, const Figure& figure)
    {
        Send(stand_in::Appearance(m_sids.emplace_back(sid), figure, m_client.OnServer().zone));
    }

    Body SkillUse(uint16_t player, int32_t skill, uint16_t target) const
    {
        Body body = Body(stand_in::kSkill).U16(stand_in::kDone).U16(player).U8(1).I32(skill);
        return stand_in::PutPlace(body, PlaceOf(0)).U8(0).U16(target).U8(1).U16(target).U8(0);
    }

    void Send(const Body& body) { m_client.server.Send(body); }

    PlayingClient& m_client;
    int m_number;
    std::vector<uint16_t> m_sids;
};

// ---- The rounds

class Soak
{
public:
    // By the end of the settling round, every picture has been shown.
    void Repeat(int rounds, void (Soak::*round)(), int settlingRound = 2)
    {
        // Buffers that are kept for reuse settle at the largest size that was needed.
        constexpr size_t kHeapLeeway = 64 * 1024;

        journey_record::LeaveOut();
        g_SceneHooks.setSkyClock = [](int, int, int) {};  // other weather would bring pictures of its own
        std::map<std::string, size_t> objects;
        size_t heapBytes = 0;
        for (int number = 1; number <= rounds; ++number)
        {
            ASSERT_NO_FATAL_FAILURE((this->*round)()) << "round " << number;
            ASSERT_THAT(m_client.Log().LinesWith("senseless"), testing::IsEmpty());
            m_client.Log().Clear();
            m_client.server.TakeRequests();
            if (number == settlingRound || number == rounds)
                Settle();
            if (number == settlingRound)
            {
                objects = CountLiveObjects();
                heapBytes = HeapBytesInUse();
            }
        }
        EXPECT_EQ(CountLiveObjects(), objects);
        EXPECT_LE(HeapBytesInUse(), heapBytes + kHeapLeeway);
    }

    void LetACrowdPass()
    {
        Crowd crowd = MeetACrowd();
        crowd.Go();
        for (int frame = 0; frame < 100 && crowd.CountPresent() > 0; ++frame)
            LongFrames(1);
        ASSERT_EQ(crowd.CountPresent(), 0);
    }

    // The way back leads to the other server. Both crowds are left in the middle of their fight.
    void TravelThereAndBack()
    {
        MeetACrowd();
        ASSERT_TRUE(Travel(kToHollow, Scene::kHollow));
        MeetACrowd();
        ASSERT_TRUE(Travel(kToValley, Scene::kValley));
    }

    void ReturnToCharacterSelect()
    {
        constexpr int kCharacterSelectEntry = 2;
        MeetACrowd();
        for (int press = 0; press < 3 && !g_pUIHandler->IsAnyVisible<CUISystemMenu>(); ++press)
            m_client.Press(platform::Key::Escape);
        m_client.ChooseInSystemMenu(kCharacterSelectEntry);
        ASSERT_TRUE(
            m_client.RunUntil([] { return CGameProc::s_pProcActive == CGameProc::s_pProcCharacterSelect; }));
        ASSERT_TRUE(m_client.EnterWorld() && m_client.AwaitArrival(Scene::kValley));
    }

    // Some of them have nothing to show, and must not mind.
    void OpenEveryWindow()
    {
        // The registry opens windows by their classes only.
        struct Maker : CUIHandler
        {
            using WindowRegistry::Control;
        };
        for (const WindowRow& row : WindowTable())
        {
            CJ8UIBase& window = (g_pUIHandler->*&Maker::Control)(row.key);
            const bool wasVisible = window.IsVisible();
            window.SetVisible(true);
            g_pUIHandler->Tick();
            g_pUIHandler->Render();
            window.SetVisible(wasVisible);
            g_pMsgBox->Close(BoxAnswer::Cancel);
        }
        m_client.Frames();
    }

    // Joins Sora's party and leaves it, trades with her, and has the smith spoil a sword.
    void DealWithPeople()
    {
        constexpr int kSwordSlot = 20;
        constexpr int kRubySlot = 21;
        constexpr double kMinutesOfRest = 3;

        m_client.Receive("52 01 0A00 04'Sora' 21");
        m_client.RunFor(1);
        CJ8UIBase* const invitation = g_pUIHandler->GetUIPartyInvite();
        ASSERT_TRUE(invitation->IsVisible());
        m_client.Click(*TestClient::Find("Button_0", invitation));
        m_client.Frames(3);
        ASSERT_EQ(g_Party.role, PartyRole::Member);
        CJ8UIBase& menu = *g_pUIHandler->GetUIPartyMenuSelf();
        menu.SetVisible(true);
        m_client.Click(menu.GetPos() + Point{40, 55});
        m_client.Frames(3);
        ASSERT_EQ(g_Party.role, PartyRole::None);

        m_client.Receive("53 01 0A00 6500");
        g_pMsgBox->Answer(CUIMsgBox::LastNumber(), BoxAnswer::Ok);
        m_client.Frames(2);
        m_client.Click("Button_MyOK");
        m_client.Frames(3);

        stand_in::Visit visit(m_client.server, m_client.server.Current());
        visit.character.items[kSwordSlot] = {sample_item::kSword};
        visit.character.items[kRubySlot] = {sample_item::kRuby, 1};
        for (const uint16_t slot : {kSwordSlot, kRubySlot})
            stand_in::ShowSlot(visit, slot);
        m_client.Frames(2);
        m_client.Receive("57 08 01");
        for (const int slot : {kSwordSlot, kRubySlot})
            m_client.Click(*OwnIconAt(slot), TestClient::MouseButton::Right);
        m_client.Click(*TestClient::Find("Button_OK", g_pUIHandler->GetUIItemUpgrade()));
        LongFrames(60);
        ASSERT_FALSE(g_pMyPlayer->GetInvenItem(kRubySlot));
        g_pUIHandler->GetUIItemUpgrade()->SetVisible(false);
        LongFrames(10, kMinutesOfRest * 60 / 10);
    }

private:
    static constexpr uint32_t kToHollow = 1001;
    static constexpr uint32_t kToValley = 1002;

    // A fade takes one step in a frame, and no more than ten in a second.
    void LongFrames(int count, double seconds = 0.25)
    {
        for (int frame = 0; frame < count; ++frame)
        {
            m_client.GetClock().Advance(seconds);
            m_client.Frames();
        }
    }

    // Leaves nothing to chance: nobody walks, whatever ends by itself has ended, and the chat is full.
    void Settle()
    {
        constexpr int kKeptChatLines = 100;  // of each kind
        m_client.server.Current().scene.figures.clear();
        LongFrames(60, 0.5);
        for (int kind = 0; kind <= static_cast<int>(ChatLineKind::Combat); ++kind)
            for (int line = 0; line < kKeptChatLines; ++line)
                g_pChatMgr->AddChatLine(static_cast<ChatLineKind>(kind), "Hello", kWhite);
        m_client.Frames();
    }

    Crowd MeetACrowd()
    {
        Crowd crowd(m_client, m_crowds);
        crowd.Come();
        crowd.FightAndTalk();
        LongFrames(1);
        EXPECT_GT(g_pFXManager->GetCount(), 0u);

        // A texture is made when it is first drawn, so the first fight is watched to its end and misses no
        // picture of an effect. The others are broken off while blows and effects are under way.
        if (m_crowds++ == 0)
            m_client.RunFor(4);
        else
            LongFrames(2);
        return crowd;
    }

    bool Travel(uint32_t portal, int zone)
    {
        const Body request = Body().U32(portal);
        stand_in::Fields fields(request);
        stand_in::Visit visit(m_client.server, m_client.server.Current());
        stand_in::OnPortal(visit, fields);
        return m_client.RunUntil(
            [zone] { return g_pMyPlayer->GetZoneId() == zone && g_pLifeEntityMgr->Find(Scene::kFirstNpc); });
    }

    PlayingClient m_client;
    int m_crowds = 0;
};

TEST(Journey, SoakInCrowds)
{
    Soak().Repeat(20'000 / Crowd::kSize, &Soak::LetACrowdPass);
}

TEST(Journey, SoakInZoneChanges)
{
    Soak().Repeat(50 / 2, &Soak::TravelThereAndBack);
}

TEST(Journey, SoakInReturnsToCharacterSelect)
{
    Soak().Repeat(10, &Soak::ReturnToCharacterSelect);
}

TEST(Journey, SoakInWindows)
{
    Soak().Repeat(100, &Soak::OpenEveryWindow, 30);
}

TEST(Journey, SoakInDealings)
{
    Soak().Repeat(40, &Soak::DealWithPeople, 10);
}
}  // namespace
