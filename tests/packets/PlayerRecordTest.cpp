#include "base/ByteWriter.h"
#include "data/TableMgr.h"
#include "engine/character/J8CPart.h"
#include "engine/character/J8CPlug.h"
#include "net/PacketFields.h"
#include "net/commands/ItemCommands.h"
#include "net/commands/SessionCommands.h"
#include "packets/PacketHandler.h"
#include "settings/OptionMgr.h"
#include "tests/support/CharacterBodies.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIString.h"
#include "world/MunpaDataMgr.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/PlayerBody.h"
#include "world/items/ItemSlots.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

namespace
{
constexpr int kBowman = 2002;
constexpr int kSnowWolf = 6002;
constexpr uint16_t kVeteran = 9;
constexpr uint16_t kNewcomer = 10;

using Record = PlayerInViewBody;

// All that can be seen of a player, in words.
std::string Describe(const CPlayer& player)
{
    // Its keeper is not drawn.
    if (player.IsStallShown())
        return player.m_wShopTitleDouble ? "a fine stall" : "a stall";

    // It makes a gesture now and then.
    const int clip = player.GetClip() == player.GetGestureClip() ? player.GetStandClip() : player.GetClip();
    const CJ8Chr& body = player.Model();
    std::string text = fmt::format(
        "life {} hidden {} blinks {} motion {} clip {} size {:.2f} weapon {} mount {}",
        int(player.GetLifeState()), player.IsHiddenFromMe(), player.m_bBlink, int(player.GetMotion()), clip,
        body.GetScale().y, int(player.m_attackKind), player.GetMount() ? player.GetMount()->GetTID() : 0);
    for (int part = 0; part < body_part::kCount; ++part)
        if (const CJ8CPart* file = body.GetPart(part))
            text += " " + file->GetFileName();
    for (int plug = 0; plug < body_plug::kCount; ++plug)
        if (const CJ8CPlug* file = body.GetPlug(plug))
            text += " " + file->GetFileName();
    for (int slot = 0; slot < kStateSlotCount; ++slot)
        if (player.GetStateFX(StateSlot{slot}))
            text += fmt::format(" effect {}", slot);
    const CUISelectEntity& plate = *player.GetPlate();
    for (const char* id : {"Text_0", "Text_1", "Text_2"})
        if (const auto* line = plate.GetChildByID<CJ8UIString>(id); line->IsVisible())
            text += fmt::format(" {} {:08X}", line->GetString(), line->GetColor());
    return text + fmt::format(" emblem {} killer {}", plate.HasEmblem(),
                              plate.GetChildByID("Image_PK")->IsVisible());
}

const std::pair<const char*, Record> kRecords[] = {
    {"plain", {}},
    {"dead", {.life = LifeCode::Killed}},
    {"blinking", {.life = LifeCode::Blinking}},
    {"an invisible game master", {.gmMode = GMMode::Invisible}},
    {"a visible one, grown and shielded",
     {.level = 100, .gmMode = GMMode::Visible, .buffs = {BuffKind::Shield, BuffKind::Halo}, .bodySize = 2}},
    {"a giant", {.sizeState = 203}},
    {"in stealth", {.buffs = {BuffKind::Stealth, BuffKind::Shield}}},
    {"meditating", {.meditating = true}},
    {"walking", {.level = 200, .speed = 0.5f}},
    {"in an NPC's shape", {.npcId = kBowman}},
    {"a shape-shifter", {.classCode = 50}},
    {"in its other form", {.classCode = 50, .buffs = {BuffKind::Form}}},
    {"of the highest rank", {.pkState = 1, .guildId = 5}},
    {"of another guild", {.guildId = 6}},
    {"of a guild that is still unknown", {.guildId = 7}},
    {"a killer", {.camp = 1500}},
    {"armed and dressed", {.items = {{sample_item::kSword, 3}, {sample_item::kJerkin, 2}}}},
    {"on a wolf", {.items = {{kSnowWolf, 10}}}},
    {"riding along", {.speed = 0.5f, .items = {{kSnowWolf, 10}}}},
    {"with a pet that fights", {.items = {{sample_item::kFox, 10}}}},
    {"keeping a stall", {.items = {{sample_item::kJerkin, 2}}, .shop = ShopState::Selling}},
    {"keeping a fine one", {.shop = ShopState::Selling, .fineShop = true}},
};

void Show(TestWorld& world, const Record& record, uint16_t sid, float seconds = 2)
{
    const Bytes body = record.Data(sid);
    ByteReader in(body);
    g_pPacketHandler->ProcessPacket(in);
    world.RunFor(seconds);
}
}  // namespace

TEST(PlayerRecord, GivesWhoeverHasAHistoryTheLooksOfANewcomer)
{
    TestWorld world;
    for (const BuffKind kind : {BuffKind::Stealth, BuffKind::Shield, BuffKind::Halo, BuffKind::Form})
    {
        BuffTableRow& row = g_pTableMgr->buffs.Add(Record::kFirstBuff + static_cast<int>(kind));
        row.name = "Buff";
        row.kind = static_cast<uint8_t>(kind);
        row.classCode = kind == BuffKind::Form ? 52 : 0;
    }

    for (const int guild : {5, 6})
    {
        MunpaMark mark{.dwID = guild, .strName = fmt::format("Guild {}", guild)};
        mark.byMark[0] = guild == 5;
        g_pMunpaDataMgr->UpdateMunpaMark(mark);
    }

    for (const auto& [name, record] : kRecords)
    {
        g_pLifeEntityMgr->Delete(kNewcomer);
        Show(world, record, kNewcomer);
        const CPlayer* newcomer = g_pLifeEntityMgr->FindPlayer(kNewcomer);
        ASSERT_TRUE(newcomer) << name;
        const std::string looks = Describe(*newcomer);
        for (const auto& [before, history] : kRecords)
        {
            Show(world, history, kVeteran, 0.5f);
            Show(world, record, kVeteran);
            EXPECT_EQ(Describe(*g_pLifeEntityMgr->FindPlayer(kVeteran)), looks)
                << name << ", before " << before;
        }
    }
}

TEST(PlayerEffects, FollowTheSettingAndWhatTheLocalPlayerSees)
{
    TestWorld world;
    CPlayer& player = world.AddPlayer(kVeteran, TestWorld::Near(2, 2));
    player.SetBuffs(std::vector{TestWorld::Buff(BuffKind::Shield)});
    const auto shows = [&] {
        world.Frames();
        return player.GetStateFX(StateSlot::Shield) != nullptr;
    };
    EXPECT_TRUE(shows());
    g_pOptionMgr->effects = false;
    EXPECT_FALSE(shows());
    g_pOptionMgr->effects = true;
    EXPECT_TRUE(shows());

    g_pLifeEntityMgr->SelectTarget(kVeteran);
    world.Receive("36 0900 00");
    EXPECT_FALSE(shows() || g_pLifeEntityMgr->GetTargetSID() == kVeteran) << "the server has hidden it";
    world.Receive("36 0900 01");
    EXPECT_TRUE(shows());
    for (const float distance : {60.0f, 2.0f})
    {
        player.SetPosition(TestWorld::Near(distance, 2));
        world.RunFor(2);
        EXPECT_EQ(shows(), distance == 2) << "only within sight";
    }

    player.AddBuff(TestWorld::Buff(BuffKind::Stealth));
    EXPECT_FALSE(shows());
    g_pMyPlayer->AddBuff(TestWorld::Buff(BuffKind::Detection));
    EXPECT_TRUE(shows());
    PlayerAppearInfo shade = TestWorld::PlayerRecord(kNewcomer, TestWorld::Near(4, 2));
    shade.buffs = player.m_buffs;
    g_pLifeEntityMgr->AddOrUpdatePlayer(shade);
    world.RunFor(3);
    EXPECT_EQ(g_pLifeEntityMgr->Find(kNewcomer)->GetAlpha(), CHumanEntity::kStealthAlpha);
    g_pMyPlayer->RemoveBuff(g_pMyPlayer->m_buffs.front().row->id);
    EXPECT_FALSE(shows());
    player.SetBuffs(std::vector{TestWorld::Buff(BuffKind::Shield)});
    EXPECT_TRUE(shows());
}

TEST(PlayerRecord, TakesItsNewsAndANewGearAlong)
{
    TestWorld world;
    const auto queue = [](ByteSpan body) {
        ByteReader in(body);
        g_pPacketHandler->ProcessPacket(in);
    };
    queue(Record{.items = {{sample_item::kJerkin, 2}}}.Data(kNewcomer));
    queue(Record{.items = {{sample_item::kSword, 3}, {sample_item::kJerkin, 2}}}.Data(kVeteran));
    queue(ByteWriter().U8(Command::Stealth).U16(kVeteran).U8(0).Data());
    queue(Request(Command::ZoneEntry, ZoneEntrySub::Camp)
              .U16(10)
              .I32(kVeteran)
              .I32(TestWorld::kEnemyCamp)
              .Data());
    // The local player, whom the server may list too, waits for nobody.
    queue(Record{}.Data(TestWorld::kMySid));
    queue(ByteWriter().U8(Command::Stealth).U16(TestWorld::kMySid).U8(0).Data());
    EXPECT_TRUE(g_pMyPlayer->m_bHidden);
    world.Frames(2);
    const CPlayer* player = g_pLifeEntityMgr->FindPlayer(kVeteran);
    ASSERT_TRUE(player);
    EXPECT_TRUE(player->m_bHidden);
    EXPECT_EQ(player->m_iCamp, TestWorld::kEnemyCamp);

    // Takes the sword off before it has been put on.
    queue(ByteWriter()
              .U8(Command::ItemAction)
              .U8(ItemSub::SwitchWeapon)
              .U16(10)
              .U16(kVeteran)
              .U8(3)
              .U8(0)
              .Data());
    world.Frames(9);
    const ItemInstance* weapon = player->m_outfit.FindEquipRecord(item_slot::kWeapon);
    EXPECT_TRUE(weapon && weapon->itemId != sample_item::kSword);
    EXPECT_FALSE(player->m_outfit.FindEquipRecord(item_slot::kClothes));
}
