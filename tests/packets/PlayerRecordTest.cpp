/*
 * Compares players who came to the same state by different ways. Describe turns what is seen of a
 * player into one string, kRecords and kChanges hold the states, and the tests feed whole records
 * and single news to the packet handler as bytes, let the world run and compare the strings. Give
 * merely hands a packet over, while Show also lets time pass, so the choice between them decides
 * whether a record is still waiting when the next packet arrives. Further tests turn to effects,
 * to news that overtakes a record and to a record that is too short.
 */
#include "base/ByteWriter.h"
#include "data/TableMgr.h"
#include "engine/character/J8CPart.h"
#include "engine/character/J8CPlug.h"
#include "net/PacketFields.h"
#include "net/commands/ChatCommands.h"
#include "net/commands/CombatCommands.h"
#include "net/commands/GuildCommands.h"
#include "net/commands/HouseCommands.h"
#include "net/commands/ItemCommands.h"
#include "net/commands/SessionCommands.h"
#include "net/commands/TechniqueCommands.h"
#include "packets/PacketHandler.h"
#include "settings/OptionMgr.h"
#include "tests/support/CharacterBodies.h"
#include "tests/support/Hex.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIString.h"
#include "world/MunpaDataMgr.h"
#include "world/OwnGuild.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/PlayerBody.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/items/ItemSlots.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

namespace
{
// The numbers 9, 10 and 12 below are those of the players in view; the hex packets further down
// spell the veteran's as 0900, low byte first.
constexpr int kBowman = 2002;
constexpr uint16_t kVeteran = 9;
constexpr uint16_t kNewcomer = 10;
constexpr uint16_t kStranger = 12;

using Record = PlayerInViewBody;

// All that can be seen of a player, in words.
std::string Describe(const CPlayer& player)
{
    // Its keeper is not drawn.
    if (player.IsStallShown())
        return player.m_bFineShop ? "a fine stall" : "a stall";

    // It makes a gesture now and then, and may have been seen to fall.
    int clip = player.GetClip() == player.GetGestureClip() ? player.GetStandClip() : player.GetClip();
    // One who came into view dead already lies there, while one seen to die may still be in the
    // clip of its fall. Both count as the same here.
    if (clip == kLyingClip)
        clip = player.GetFallClip();
    const CJ8Chr& body = player.Model();
    // The size is cut to two decimals, so that a tiny rest of growing or shrinking makes no
    // difference. A player on foot has mount 0.
    std::string text = fmt::format(
        "life {} hidden {} blinks {} motion {} clip {} size {:.2f} weapon {} mount {}",
        int(player.GetLifeState()), player.IsHiddenFromMe(), player.m_bBlink, int(player.GetMotion()), clip,
        body.GetScale().y, int(player.m_attackKind), player.GetMount() ? player.GetMount()->GetTID() : 0);
    // Empty places leave no trace in the text. A part that stays on after its item is gone
    // therefore shows up as one file name too many.
    for (int part = 0; part < body_part::kCount; ++part)
        if (const CJ8CPart* file = body.GetPart(part))
            text += " " + file->GetFileName();
    for (int plug = 0; plug < body_plug::kCount; ++plug)
        if (const CJ8CPlug* file = body.GetPlug(plug))
            text += " " + file->GetFileName();
    for (int slot = 0; slot < kStateSlotCount; ++slot)
        if (player.GetStateFX(StateSlot{slot}))
            text += fmt::format(" effect {}", slot);
    // The plate is used without a check, so whoever is described must have one, with the three
    // text lines and the killer's image in it. Hidden lines are left out, whatever text they still
    // hold.
    const CUISelectEntity& plate = *player.GetPlate();
    for (const char* id : {"Text_0", "Text_1", "Text_2"})
        if (const auto* line = plate.GetChildByID<CJ8UIString>(id); line->IsVisible())
            text += fmt::format(" {} {:08X}", line->GetString(), line->GetColor());
    return text + fmt::format(" emblem {} killer {}", plate.HasEmblem(),
                              plate.GetChildByID("Image_PK")->IsVisible());
}

// States to be shown one after another in every pairing, a state after itself included. The fields
// that a row doesn't name keep the defaults of the record, so a row has to tell all that sets it
// apart from the plain one. Rows that share a feature, such as the shield with and without
// stealth, show whether a change takes away just what it should.
const std::pair<const char*, Record> kRecords[] = {
    {"plain", {}},
    {"dead", {.life = LifeCode::Killed}},
    {"blinking", {.life = LifeCode::Blinking}},
    {"an invisible game master", {.gmMode = GMMode::Invisible}},
    {"a visible one, grown and shielded",
     {.level = 100, .gmMode = GMMode::Visible, .buffs = {BuffKind::Shield, BuffKind::Halo}, .bodySize = 2}},
    {"a giant", {.furyState = 203}},
    {"in stealth", {.buffs = {BuffKind::Stealth, BuffKind::Shield}}},
    {"meditating", {.meditating = true}},
    {"walking", {.level = 200, .speed = 0.5f}},
    {"in an NPC's shape", {.npcId = kBowman}},
    {"meditating in that shape", {.meditating = true, .npcId = kBowman}},
    {"a shape-shifter", {.classCode = 50}},
    {"in its other form", {.classCode = 50, .buffs = {BuffKind::Form}}},
    {"of the highest rank", {.pkState = 1, .guildId = 5}},
    {"of another guild", {.guildId = 6}},
    {"of a guild that is still unknown", {.guildId = 7}},
    {"a killer", {.camp = 1500}},
    {"armed and dressed", {.items = {{sample_item::kSword, 3}, {sample_item::kJerkin, 2}}}},
    {"on a wolf", {.items = {{sample_item::kSnowWolf, 10}}}},
    {"riding along", {.speed = 0.5f, .items = {{sample_item::kSnowWolf, 10}}}},
    {"with a pet that fights", {.items = {{sample_item::kFox, 10}}}},
    {"keeping a stall", {.items = {{sample_item::kJerkin, 2}}, .shop = ShopState::Selling}},
    {"keeping a fine one", {.shop = ShopState::Selling, .fineShop = true}},
};

void Give(ByteSpan body)
{
    // No frame runs here. Packets given in a row are thus handled before the world has moved on,
    // which the tests on waiting records depend on.
    ByteReader in(body);
    g_pPacketHandler->ProcessPacket(in);
}

void Show(TestWorld& world, const Record& record, uint16_t sid, float seconds = 2)
{
    // The time lets what the record sets going come to its end before anybody looks. Half a second
    // is enough for a state that merely serves as history.
    Give(record.Data(sid));
    world.RunFor(seconds);
}

constexpr BuffKind kPose{11};

void AddBuffRows()
{
    for (const BuffKind kind : {BuffKind::Stealth, BuffKind::Shield, BuffKind::Halo, BuffKind::Form, kPose})
    {
        // A row's id is the first id plus the kind. The news in kChanges builds its buff ids by
        // the same sum, so the two must stay in step, or the news would name buffs without a row.
        BuffTableRow& row = g_pTableMgr->buffs.Add(Record::kFirstBuff + static_cast<int>(kind));
        row.name = "Buff";
        row.kind = static_cast<uint8_t>(kind);
        // The form alone brings a class of its own: a player of class 50 who has it is shown with
        // class 52, which the rows for shape-shifters need.
        row.classCode = kind == BuffKind::Form ? 52 : 0;
    }
}

// Builds the first part of a hit; the caller adds the tail. That is either a zero byte and 18 more
// zeros, or a 1, the id of a buff, and 2 + 18 zeros. With 0 hp the player falls, with 50 it lives
// on.
ByteWriter Hit(uint16_t sid, int32_t hp)
{
    constexpr uint16_t kWolf = 20001;
    constexpr int32_t kPlainAttack = -1;
    return ByteWriter().U8(Command::HitResult).U16(sid).U16(kWolf).I32(hp).I32(0).I32(kPlainAttack);
}

// What happens to a player in view, and the records before and after it.
struct Change
{
    // Completes a sentence about the player and is printed when a comparison fails.
    const char* name;
    Record before;
    // A plain function pointer, so the lambdas in the table can't capture anything; the number of
    // the player comes in as the argument. The packet is built anew for each of the two rounds of
    // the test.
    ByteWriter (*news)(uint16_t sid);
    Record after;
};

// The record after a change must also name what the change leaves alone. The player with the sabre
// still has its combat stance, for example, and the shape-shifter still meditates; without these
// fields the newcomer would look different for the wrong reason.
const Change kChanges[] = {
    {"draws its weapon",
     {},
     [](uint16_t sid) { return ByteWriter().U8(Command::Rest).U16(sid).U8(1); },
     {.combatStance = true}},
    {"meditates",
     {},
     [](uint16_t sid) { return Request(Command::TechniqueEquip, TechniqueEquipSub::Stance).U16(sid).U8(1); },
     {.meditating = true}},
    {"takes up a sabre",
     {.combatStance = true, .items = {{sample_item::kSword, 3}}},
     [](uint16_t sid) {
         // The 1 stands before a single item, the sabre, which goes to place 3, where the record
         // before has the sword. The packet in TakesItsNewsAndANewGearAlong has a 0 there and no
         // item behind it.
         ByteWriter gear = Request(Command::ItemAction, ItemSub::SwitchWeapon).U16(10).U16(sid).U8(3);
         return gear.U8(1).I32(sample_item::kSabre).U16(3).U8(0xA1).I32(0);
     },
     {.combatStance = true, .items = {{sample_item::kSabre, 3}}}},
    {"becomes a giant",
     {},
     [](uint16_t sid) { return Request(Command::KillerSearch, KillerSearchSub::Rank).U16(sid).I32(203); },
     {.furyState = 203}},
    {"is one no longer",
     {.furyState = 203},
     [](uint16_t sid) { return Request(Command::KillerSearch, KillerSearchSub::Rank).U16(sid).I32(0); },
     {}},
    {"is held in a pose",
     {},
     [](uint16_t sid) {
         return Hit(sid, 50).U8(1).I32(Record::kFirstBuff + static_cast<int>(kPose)).Zeros(2 + 18);
     },
     {.buffs = {kPose}}},
    {"changes its shape as it meditates",
     {.classCode = 50, .meditating = true},
     [](uint16_t sid) {
         return Hit(sid, 50).U8(1).I32(Record::kFirstBuff + static_cast<int>(BuffKind::Form)).Zeros(2 + 18);
     },
     {.classCode = 50, .buffs = {BuffKind::Form}, .meditating = true}},
    {"falls while it is weak",
     {.life = LifeCode::Weakened},
     [](uint16_t sid) { return Hit(sid, 0).Zeros(1 + 18); },
     {.life = LifeCode::Killed}},
    {"falls while it blinks",
     {.life = LifeCode::Blinking},
     [](uint16_t sid) { return Hit(sid, 0).Zeros(1 + 18); },
     {.life = LifeCode::Killed}},
};
}  // namespace

// The newcomer is deleted before each record and so has no past; its looks are the measure. The
// veteran is never deleted and carries whatever the earlier records left on it. With 23 records
// that makes 23 * 23 = 529 pairs, and a leftover is reported with both names, that of the record
// and that of the state before it.
TEST(PlayerRecord, GivesWhoeverHasAHistoryTheLooksOfANewcomer)
{
    TestWorld world;
    AddBuffRows();
    // Guild 5 gets a mark that begins with 1, guild 6 one that begins with 0. Guild 7 from the
    // records is left out here on purpose: it has to stay unknown.
    for (const int guild : {5, 6})
    {
        MunpaMark mark{.dwID = guild, .strName = fmt::format("Guild {}", guild)};
        mark.byMark[0] = guild == 5;
        g_pMunpaDataMgr->UpdateMunpaMark(mark);
    }

    for (const auto& [name, record] : kRecords)
    {
        // Without this the record would merely update the player who is there already, and the
        // measure would have a history too.
        g_pLifeEntityMgr->Delete(kNewcomer);
        Show(world, record, kNewcomer);
        const CPlayer* newcomer = g_pLifeEntityMgr->FindPlayer(kNewcomer);
        ASSERT_TRUE(newcomer) << name;
        // Kept as text, since the newcomer goes on living through the frames of the inner loop.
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

// Takes each change by two ways. First the player is in view for two seconds before the news
// comes; then the news follows its record at once, before a frame has run. Both times it must end
// up looking like a newcomer whose record holds the outcome from the start.
TEST(PlayerRecord, LooksLikeThePlayerWhoHasComeToThatInView)
{
    TestWorld world;
    AddBuffRows();
    const auto looks = [](int sid) { return Describe(*g_pLifeEntityMgr->FindPlayer(sid)); };
    for (const Change& change : kChanges)
    {
        // The numbers are used again for each change, so both players have to go, or the change
        // before would show through.
        for (const uint16_t sid : {kVeteran, kNewcomer})
            g_pLifeEntityMgr->Delete(sid);
        Show(world, change.before, kVeteran);
        Give(change.news(kVeteran).Data());
        // These four seconds serve both: the newcomer settles, and the veteran, who got its news
        // just before, finishes its change.
        Show(world, change.after, kNewcomer, 4);
        const std::string expected = looks(kNewcomer);
        EXPECT_EQ(looks(kVeteran), expected) << change.name;

        g_pLifeEntityMgr->Delete(kVeteran);
        // Give instead of Show: no time may pass between the record and the news.
        Give(change.before.Data(kVeteran));
        Give(change.news(kVeteran).Data());
        world.RunFor(4);
        EXPECT_EQ(looks(kVeteran), expected) << change.name << " as it comes into view";
    }
}

TEST(PlayerEffects, FollowTheSettingAndWhatTheLocalPlayerSees)
{
    TestWorld world;
    CPlayer& player = world.AddPlayer(kVeteran, TestWorld::Near(2, 2));
    player.SetBuffs(std::vector{TestWorld::Buff(BuffKind::Shield)});
    // Runs a frame before it looks, since the effect follows a change of settings, buffs or
    // distance only when the world is updated.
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
    // The target is asked for after shows() has run its frame. Being hidden must cost the player
    // both its effect and its place as the target.
    EXPECT_FALSE(shows() || g_pLifeEntityMgr->GetTargetSID() == kVeteran) << "the server has hidden it";
    world.Receive("36 0900 01");
    EXPECT_TRUE(shows());
    // Ends with the near place, so that the player is within sight again for the rest of the test.
    for (const float distance : {60.0f, 2.0f})
    {
        player.SetPosition(TestWorld::Near(distance, 2));
        world.RunFor(2);
        EXPECT_EQ(shows(), distance == 2) << "only within sight";
    }

    player.AddBuff(TestWorld::Buff(BuffKind::Stealth));
    EXPECT_FALSE(shows());
    // Stealth hides the shield from the local player until that one has Detection.
    g_pMyPlayer->AddBuff(TestWorld::Buff(BuffKind::Detection));
    EXPECT_TRUE(shows());
    // The shade comes with both buffs, shield and stealth, in its very first record. Three seconds
    // let it fade to exactly the value for stealth, as the comparison allows no difference.
    PlayerAppearInfo shade = TestWorld::PlayerRecord(kNewcomer, TestWorld::Near(4, 2));
    shade.buffs = player.m_buffs;
    g_pLifeEntityMgr->AddOrUpdatePlayer(shade);
    world.RunFor(3);
    EXPECT_EQ(g_pLifeEntityMgr->Find(kNewcomer)->GetAlpha(), CHumanEntity::kStealthAlpha);
    // Detection is the one buff that was given to the local player, so it is at the front. Once it
    // is gone, the stealthy player loses its effect again.
    g_pMyPlayer->RemoveBuff(g_pMyPlayer->m_buffs.front().row->id);
    EXPECT_FALSE(shows());
    // Replaces the whole list: the stealth goes and the shield is left.
    player.SetBuffs(std::vector{TestWorld::Buff(BuffKind::Shield)});
    EXPECT_TRUE(shows());
}

TEST(PlayerRecord, TakesItsNewsAndANewGearAlong)
{
    TestWorld world;
    // Both records and the news are given before the first frame, so the news is about a player
    // who can't be found yet. It must be kept with the record and not be lost.
    Give(Record{.items = {{sample_item::kJerkin, 2}}}.Data(kNewcomer));
    Give(Record{.items = {{sample_item::kSword, 3}, {sample_item::kJerkin, 2}}}.Data(kVeteran));
    Give(ByteWriter().U8(Command::Stealth).U16(kVeteran).U8(0).Data());
    Give(Request(Command::ZoneEntry, ZoneEntrySub::Camp)
             .U16(10)
             .I32(kVeteran)
             .I32(TestWorld::kEnemyCamp)
             .Data());
    // The local player, whom the server may list too, waits for nobody.
    Give(Record{}.Data(TestWorld::kMySid));
    Give(ByteWriter().U8(Command::Stealth).U16(TestWorld::kMySid).U8(0).Data());
    // Checked before any frame has run.
    EXPECT_TRUE(g_pMyPlayer->m_bHidden);
    world.Frames(2);
    const CPlayer* player = g_pLifeEntityMgr->FindPlayer(kVeteran);
    ASSERT_TRUE(player);
    EXPECT_TRUE(player->m_bHidden);
    EXPECT_EQ(player->m_iCamp, TestWorld::kEnemyCamp);

    // The guild of a player who waits is that of the local player, which knows its members.
    const std::pair<int32_t, ByteWriter> changes[] = {
        {5, Request(Command::Guild, GuildSub::Joined).I32(500).Text8("Bora").Zeros(32)},
        {kNoGuild, Request(Command::Guild, GuildSub::Leave).I32(500)},
    };
    // Sets the guild in both places, the own guild and the player; its one member is the local
    // player.
    g_OwnGuild.id = g_pMyPlayer->m_iMunpaId = 5;
    g_OwnGuild.members = {{.id = g_pMyPlayer->GetTID()}};
    for (const auto& [guild, change] : changes)
    {
        // The stranger starts with the opposite of what is expected: without a guild before it
        // joins, in guild 5 before it leaves. News that got lost would therefore be noticed.
        Give(Record{.guildId = guild == 5 ? kNoGuild : 5}.Data(kStranger));
        Give(change.Data());
        world.Frames(9);
        EXPECT_EQ(g_pLifeEntityMgr->FindPlayer(kStranger)->m_iMunpaId, guild);
        g_pLifeEntityMgr->Delete(kStranger);
    }

    // Takes the sword off before it has been put on.
    Give(ByteWriter()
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
    // The packet brought no item at all, so the jerkin from the record must be gone as well as the
    // sword.
    EXPECT_FALSE(player->m_outfit.FindEquipRecord(item_slot::kClothes));

    // A pet in a player's shape bears the title of its owner, who has come with it.
    constexpr int kOwner = 11, kPet = 2511;
    // The pet's number is the owner's plus 2500: 2500 + 11 = 2511. The test gives no other link
    // between the two.
    Give(Record{.pkState = 1}.Data(kOwner));
    Give(CreatureInViewBody{.sid = kPet, .tableId = sample_item::kFox, .shape = PlayersShape("Fox")}.Data());
    world.Frames(9);
    const auto title = [](const CUISelectEntity* plate) {
        return plate->GetChildByID<CJ8UIString>("Text_0")->GetString();
    };
    const CPet* pet = g_pPetMgr->Find(kPet);
    ASSERT_TRUE(pet);
    // Two empty titles would be equal as well, so the first has to be ruled out before the
    // comparison means anything.
    EXPECT_NE(title(pet->GetPlate()), "");
    EXPECT_EQ(title(pet->GetPlate()), title(g_pLifeEntityMgr->FindPlayer(kOwner)->GetPlate()));

    // The owner may also come later, with another one.
    g_pLifeEntityMgr->Delete(kOwner);
    // The pet stays while its owner is deleted and comes back with another title, which must reach
    // the plate that is already there.
    Show(world, {.pkState = 2}, kOwner, 1);
    EXPECT_EQ(title(pet->GetPlate()), title(g_pLifeEntityMgr->FindPlayer(kOwner)->GetPlate()));
}

TEST(PlayerRecord, LetsNothingPassThatThePlayerDoesMeanwhile)
{
    TestWorld world;
    const int32_t work = static_cast<int32_t>(HouseMotion::Harvest);
    const std::pair<ByteWriter, Motion> orders[] = {
        {Request(Command::House, HouseSub::Motion).U16(10).I32(kFirstHouseSid).I32(kVeteran).I32(work).F32(0),
         Motion::Harvest},
        {Request(Command::Chat, ChatSub::Emote).U16(kVeteran).U8(0).I32(0), Motion::FirstEmote}};
    // The order follows the record without a frame between them. Half a second later the motion
    // must be the ordered one, not the plain standing of the record.
    for (const auto& [order, motion] : orders)
    {
        g_pLifeEntityMgr->Delete(kVeteran);
        Give(Record{}.Data(kVeteran));
        Give(order.Data());
        world.RunFor(0.5f);
        EXPECT_EQ(g_pLifeEntityMgr->FindPlayer(kVeteran)->GetMotion(), motion);
    }

    // It has begun to draw its weapon, but sits down instead.
    Show(world, {}, kVeteran);
    Give(ByteWriter().U8(Command::Rest).U16(kVeteran).U8(1).Data());
    // Breaks in on the drawing of the weapon. If it were still carried through after the record,
    // the player would sit there in combat stance.
    world.RunFor(0.3f);
    Show(world, {.meditating = true}, kVeteran);
    EXPECT_FALSE(g_pLifeEntityMgr->FindPlayer(kVeteran)->m_bCombatStance);

    // Its work may have ended while it was out of view.
    Show(world, {}, kVeteran);
    Give(orders[0].first.Data());
    world.RunFor(0.3f);
    // Takes the player out of view in the middle of its harvest. The record that brings it back
    // knows of no work, so it has to stand.
    Give(ByteWriter().U8(Command::PlayerInView).U8(2).U16(kVeteran).U8(0).Data());
    world.RunFor(0.3f);
    Show(world, {}, kVeteran);
    EXPECT_EQ(g_pLifeEntityMgr->FindPlayer(kVeteran)->GetMotion(), Motion::Stand);
}

TEST(PlayerRecord, ThatIsCutShortIsLoggedWithThePlaceWhereItEnds)
{
    TestWorld world;
    const LogCapture log;
    // 0x21 is 33, followed by kind 1. The fields that can be read take 1 + 1 + 2 + 4 + 1 = 9
    // bytes; the two that are left are too few for the next one, which gives the place in the
    // message.
    Give(Hex("21 01 0900 01000000 01 0000"));
    world.Frames();
    EXPECT_TRUE(log.Contains("packet 33/1 of 11 bytes is short or senseless: reading ended at byte 9"));
}
