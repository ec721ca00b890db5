// The journeys rely on the stand-in to find what the client does wrong.

#include "base/ByteReader.h"
#include "base/Clock.h"
#include "data/TableMgr.h"
#include "net/GameSocket.h"
#include "net/PacketFields.h"
#include "net/commands/ItemCommands.h"
#include "sandbox/server/Goods.h"
#include "sandbox/server/Script.h"
#include "sandbox/server/Visit.h"
#include "tests/support/Hex.h"
#include "tests/support/TempInstallation.h"
#include "world/items/CharacterSheet.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"
#include "world/player/SkillBook.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace std::chrono_literals;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace
{

// Client socket and server run in the test's own thread, so neither moves unless a test polls it.
// Requests and replies are written as hex text, with numbers low byte first: 0B00 is 11 and
// E9030000 is 1001.
class StandIn : public testing::Test
{
protected:
    // Polls until the peer port last seen by the server is the socket's own local port. From then
    // on the server has taken up this very connection and Current() can be used.
    void Connect(stand_in::Role role)
    {
        socket.Connect(server.kAddress, server.Port(role));
        while (server.LastPeerPort() != socket.GetTraffic().localPort)
            Poll();
    }

    // Both byte counts run over the whole connection, not over one request, so the wait ends when
    // everything sent so far has arrived. Taking the faults empties the list, which lets several
    // calls in one test each see their own.
    std::vector<std::string> FaultsOf(std::string_view request)
    {
        socket.Send(Hex(request));
        // The session may be closed while its request is handled. The list is looked at first
        // because Current() needs a session to return.
        while (!server.Sessions().empty() && server.Current().BytesReceived() < socket.GetTraffic().written)
            Poll();
        return server.TakeFaults();
    }

    // As if the sample character, or another one, had walked into the valley.
    void EnterValley(stand_in::Character character = stand_in::Account::Sample().characters.at(0))
    {
        // The connection has to come first, since the last two lines write to its session.
        Connect(stand_in::Role::Game);
        server.account.characters[0] = std::move(character);
        // The id must equal the session's characterId below, whatever id the given character
        // brought along, or Me() would not find it.
        server.account.characters[0].id = 1;
        server.Current().characterId = 1;
        server.Current().scene = stand_in::Scene::Of(stand_in::Scene::kValley);
    }

    // The bodies that the server sends for the request, as by ToHex. Anything wrong with it fails the test.
    std::vector<std::string> RepliesTo(std::string_view request)
    {
        EXPECT_THAT(FaultsOf(request), IsEmpty()) << request;
        // Gives the server one more turn before BytesSent is compared, so that answers still
        // waiting after the request was read are counted too.
        server.Poll(0);
        std::vector<std::string> replies;
        // Waits for the exact number of bytes instead of for a first packet. A request without an
        // answer therefore ends at once with an empty list, and one with several answers yields
        // them all.
        while (socket.GetTraffic().read < server.Current().BytesSent())
            socket.Poll();
        while (const std::optional<CPacket> packet = socket.TakePacket())
            replies.push_back(ToHex(packet->data));
        return replies;
    }

    // Looked up anew on each call and returned by reference, so a test can change the character
    // between two requests and the server works with the change.
    stand_in::Character& Me() { return server.CharacterOf(server.Current()); }

    void Poll()
    {
        server.Wait(1ms);
        server.Poll(0);
    }

    // Members are built in this order and destroyed in the reverse one, so the installation is
    // there before the server and the socket and outlasts both.
    TempInstallation installation{TempInstallation::Contents::Sample};
    DrivenClock clock;
    stand_in::Server server;
    CGameSocket socket;
};

// 38 alone is a whole request, and a byte behind it is left over. In the third one 05 announces
// five letters, but three follow.
TEST_F(StandIn, FindsRequestsThatItCannotReadExactly)
{
    Connect(stand_in::Role::Login);
    EXPECT_THAT(FaultsOf("38"), IsEmpty());
    EXPECT_THAT(FaultsOf("38 00"), ElementsAre(HasSubstr("left over")));
    EXPECT_THAT(FaultsOf("0000 05 'gue'"), ElementsAre(HasSubstr("ends inside")));
    EXPECT_THAT(FaultsOf("FE"), ElementsAre(HasSubstr("no script")));
}

TEST_F(StandIn, DecryptsAndChecksTheCrc)
{
    Connect(stand_in::Role::Game);
    // No character has entered here, so 0x71 is ignored and what is tested is the way from the
    // socket to the request's body alone.
    server.Ignore(0x71);
    server.Current().SetKey({0x01020304, 0xA0B0C0D0});
    socket.SetKey(0x01020304, 0xA0B0C0D0);
    // The text is longer than the eight bytes of the two key words, so decryption has to carry on
    // beyond the key's end.
    EXPECT_THAT(FaultsOf("71 'longer than the key'"), IsEmpty());
    EXPECT_EQ(server.TakeRequests().at(0).body, Hex("71 'longer than the key'"));

    // A single bit of the second word changes, and on the client's side alone. The server still
    // reads with the old key, so what it gets cannot match its CRC.
    socket.SetKey(0x01020304, 0xA0B0C0D1);
    EXPECT_THAT(FaultsOf("71 'longer than the key'"), ElementsAre(HasSubstr("wrong CRC")));
}

// A known command with an unknown second byte is noted and is no fault, unlike the unknown command
// FE above: RepliesTo would fail the test on a fault. 54 FF is 84/255, and the six bytes include
// these two.
TEST_F(StandIn, NotesRequestsWithoutAScript)
{
    EnterValley();
    std::vector<std::string> notes;
    server.onNote = [&](std::string_view note) { notes.emplace_back(note); };
    EXPECT_THAT(RepliesTo("54 FF 0B00 0C00"), IsEmpty());
    EXPECT_THAT(notes, ElementsAre("request 84/255 of 6 bytes has no script yet"));
}

TEST_F(StandIn, VillagersServeEveryAnswerThatTheyOffer)
{
    EnterValley(stand_in::Veteran());
    CTableMgr tables;
    tables.LoadGameTables(0);
    // The villagers come from the scene itself, so one added there is tested without a change
    // here.
    for (const auto& [sid, figure] : stand_in::Scene::Of(stand_in::Scene::kValley).figures)
    {
        if (figure.kind != stand_in::Figure::Kind::Villager)
            continue;
        // The sid goes out low byte first: 0x0102 would be written as 0201.
        const auto greeting = RepliesTo(fmt::format("57 01 {:02X}{:02X} 00000000", sid & 0xFF, sid >> 8));
        ASSERT_EQ(greeting.size(), 1u) << figure.tableId;
        EXPECT_TRUE(tables.npcScripts.Find(figure.tableId)) << figure.tableId;
        // Villager 1001 opens with 57 47 and its own id twice, the others with 57 02. Both heads
        // are eleven bytes long, so the loop below reads them alike.
        EXPECT_THAT(greeting[0], StartsWith(figure.tableId == 1001 ? "5747E9030000E9030000" : "5702"));

        // Behind the number of answers, each is a text and the value that comes back.
        constexpr size_t kHead = 2 * 11;
        // Two hex digits stand for one byte, so an answer of eight bytes takes 16 characters. Its
        // second half is the value, which is looked up in npcMenus and then sent back.
        constexpr size_t kAnswer = 2 * 8;
        ASSERT_GT(greeting[0].size(), kHead);
        // All answers of one greeting are sent in turn without greeting again, so choosing one
        // must not use up the offer of the rest.
        for (size_t at = kHead; at < greeting[0].size(); at += kAnswer)
        {
            const std::string value = greeting[0].substr(at + kAnswer / 2, kAnswer / 2);
            const Bytes textId = Hex(value);
            EXPECT_TRUE(tables.npcMenus.Find(ByteReader(textId).I32())) << value << " has no text";
            EXPECT_FALSE(RepliesTo("57 02 " + value).empty()) << figure.tableId << " " << value;
        }
    }
    // 255 was in no greeting. The server remembers what it offered and reports a value from
    // elsewhere as a fault.
    EXPECT_THAT(FaultsOf("57 02 FF000000"), ElementsAre(HasSubstr("nobody has offered")));
}

// Whichever skill is raised, none of the others is lost by it.
TEST_F(StandIn, CharactersMeetTheNeedsOfWhatTheyHave)
{
    CTableMgr tables;
    tables.LoadGameTables(0);
    // Besides the two made-up characters, a newcomer of each creatable class is checked, as the
    // player table lists them.
    std::vector characters{stand_in::Account::Sample().characters.at(0), stand_in::Veteran()};
    for (const PlayerTableRow& row : tables.players)
        if (row.creatable)
            characters.push_back(stand_in::Newcomer(static_cast<uint8_t>(row.id)));
    for (const stand_in::Character& character : characters)
    {
        SCOPED_TRACE(int{character.classCode});
        CharacterSheet sheet{
            .level = character.level, .group = character.job, .classCode = character.classCode};
        // Every stat gets the same figure, which grows with the level: 30 at level 5, for example.
        sheet.stats.fill(20 + 2 * character.level);
        // Slots below kFirstBagSlot are worn and must meet the item's needs. What lies in the bag
        // may be for later.
        for (const auto& [slot, item] : character.items)
            EXPECT_TRUE(slot >= character.kFirstBagSlot || sheet.Meets(*ItemTable::Find(item.id)))
                << character.name << " wears " << item.id;

        for (const stand_in::Technique& known : character.techniques)
        {
            LearnedTechnique technique{.id = known.id};
            // An id of 0 marks an empty place among the techniques, which has no skills to put in.
            for (int cell = 0; known.id != 0 && cell < std::ssize(known.skills); ++cell)
                technique.PlaceSkill(cell, known.skills[cell].id, known.skills[cell].level);
            // The raises pile up: each cell keeps its extra level while the next one is raised.
            // The check comes after the last, so a skill locked again by any of them is found.
            for (int cell = 0; cell < std::ssize(known.skills); ++cell)
                technique.SetSkillLevel(cell, known.skills[cell].level + 1);
            for (const LearnedSkill& skill : technique.skills)
                EXPECT_TRUE(skill.id == 0 || skill.unlocked) << character.name << " knows " << skill.id;
        }
    }
}

TEST_F(StandIn, SoraExchangesPotionsForAnything)
{
    EnterValley();
    EXPECT_THAT(RepliesTo("53 01 6600"), ElementsAre("53028E17"));  // not Daon
    EXPECT_THAT(RepliesTo("53 01 6500"), ElementsAre("53020A00", StartsWith("53040A00650000B90B0000")));
    // Slot 13 and the number 100 (6400) name the potions offered. The next request adds 100 coins
    // as a 64-bit number.
    RepliesTo("53 04 0D00 6400 0200");
    RepliesTo("53 06 6400000000000000");
    EXPECT_THAT(RepliesTo("53 09 01"),
                ElementsAre("53090A00070001", "53090A00650001", StartsWith("53130A00")));
    // 7C2E is 11900, the purse after the 100 coins have left it, and B90B0000 is item 3001.
    EXPECT_THAT(RepliesTo("53 13"), ElementsAre(StartsWith("53100A007C2E00000000000001B90B0000")));
    EXPECT_EQ(Me().money, 11900);
    EXPECT_EQ(Me().items.at(13).id, stand_in::sample_item::kPotion);
}

TEST_F(StandIn, SoraAsksForWhatIsWhisperedToHer)
{
    EnterValley();
    // The name's length takes one byte, the word's takes two: "party" is sent as 0500 and the five
    // letters. The high byte is fixed at 00, so a word may have up to 255 letters.
    const auto whisper = [](std::string_view word) {
        return fmt::format("71 02 04 'Sora' {:02X}00 '{}'", word.size(), word);
    };
    EXPECT_THAT(RepliesTo(whisper("party")), Contains(StartsWith("52010A0004")));
    EXPECT_THAT(RepliesTo("52 02 01"),
                ElementsAre(StartsWith("52040A00004D04000004"), "520B01", StartsWith("8C010A00")));
    // 6500 is 101, the sid by which the test above trades with Sora. Here the request comes from
    // her side.
    EXPECT_THAT(RepliesTo(whisper("trade")), Contains("53010A006500"));
    EXPECT_THAT(RepliesTo(whisper("duel")), Contains("2A016500"));
}

TEST_F(StandIn, WhoLeavesAHouseADungeonOrAWarIsWhereItWentIn)
{
    using stand_in::Scene;
    constexpr std::string_view kPortal = "28 EA030000";
    constexpr std::string_view kGiveUp = "C0 1A";
    constexpr std::string_view kHerald = "57 02 59020000";
    // Each row names where the character stands, the zone it enters and the request that leads
    // out. The dungeon is listed twice because it can be left by giving up or by its portal.
    const std::tuple<uint8_t, stand_in::Place, uint8_t, std::string_view> visits[] = {
        {Scene::kValley, {232, 285}, stand_in::kGardenZone, kPortal},
        {Scene::kValley, {281, 232}, stand_in::kDungeonZone, kGiveUp},
        {Scene::kValley, {281, 232}, stand_in::kDungeonZone, kPortal},
        {Scene::kHollow, {120, 130}, stand_in::kOreWarZone, kHerald},
        {Scene::kHollow, {120, 130}, stand_in::kRealmZone, kPortal},
    };
    EnterValley();
    for (const auto& [land, place, zone, wayOut] : visits)
    {
        // Set afresh for each row, so that a wrong return in one row does not spoil the next.
        Me().zone = land;
        Me().place = place;
        stand_in::Visit visit(server, server.Current());
        GoToZone(visit, zone);
        RepliesTo(wayOut);
        // The zone is a uint8_t and would be printed as a character without the conversion.
        EXPECT_EQ(Me().zone, land) << int{zone};
        EXPECT_EQ(Me().place.DistanceTo(place), 0) << int{zone};
    }
}

TEST_F(StandIn, FightingHeatsTheBodyAndHomeCoolsIt)
{
    EnterValley();
    Me().potency = stand_in::Character::kFullPotency / 2;
    RepliesTo("CF 214E");  // a wolf
    // Each blow is a 41 followed by its FE with a number that counts up. The third is sent apart
    // from the loop because its answer is looked at.
    for (const char* landed : {"FE 01", "FE 02"})
    {
        RepliesTo("41 00");
        RepliesTo(landed);
    }
    RepliesTo("41 00");
    // The last four bytes, 50262F00, are 3,090,000. After /home the potency is down to 1,800,000.
    EXPECT_THAT(RepliesTo("FE 03"), Contains("13FE2400000000000050262F00"));
    EXPECT_THAT(RepliesTo("71 07 05 '/home'"), Contains(StartsWith("1607000700")));
    EXPECT_EQ(Me().potency, 1'800'000);
}

// What a player loses, it has been told of.
TEST_F(StandIn, TakesNothingBySurprise)
{
    constexpr uint8_t kLocked = 4;
    constexpr uint16_t kSlot = stand_in::Character::kFirstBagSlot;
    EnterValley();

    // Locks go before their password does, and a new one is taken when nothing is locked.
    EXPECT_THAT(RepliesTo("56 01 00 01 0B00 03 'abc'"), Contains("56010A00"));
    // While slot 11 is locked, giving up the password is refused with 9A17, which is 6042, though
    // the password is right. The next check shows that the refusal has left the lock alone.
    EXPECT_THAT(RepliesTo("56 07 03 'abc'"), ElementsAre("56079A17"));
    EXPECT_EQ(Me().items.at(kSlot).state, kLocked);
    // Opens the lock, so that nothing is locked any more and a different password can be set with
    // the next one.
    RepliesTo("56 02 01 0B00 03 'abc'");
    EXPECT_THAT(RepliesTo("56 01 00 01 0B00 03 'new'"), Contains("56010A00"));
    EXPECT_EQ(Me().items.at(kSlot).state, kLocked);

    // The storehouse's key is used up by the right password only.
    Me().items[40] = {5003, 1};
    Me().storehousePassword = "abc";
    // Uses item 5003 (8B130000) in slot 40 (2800). That alone does not take the key; the passwords
    // that follow decide. They differ in one letter, and the key must still be there after the
    // wrong one.
    RepliesTo("59 04 8B130000 2800 00");
    RepliesTo("56 04 03 'abd'");
    EXPECT_TRUE(Me().items.contains(40));
    RepliesTo("56 04 03 'abc'");
    EXPECT_FALSE(Me().items.contains(40));

    // Tea leaves enough potency to hunt by itself.
    Me().potency = stand_in::Character::kFullPotency;
    Me().items[41] = {14002, 1};
    // Drinks item 14002 (B2360000) from slot 41 (2900).
    RepliesTo("59 04 B2360000 2900 00");
    EXPECT_EQ(Me().potency, stand_in::Character::kRestedPotency);

    // What a stall has is there once, however quickly it is bought.
    RepliesTo("55 03 6600");
    // The same place of the stall, 0000, is asked for twice, first into slot 50 (3200) and then
    // into slot 51 (3300). The second purchase is refused with 9B17, or 6043, and must leave its
    // slot empty.
    RepliesTo("55 04 6600 0000 3200");
    EXPECT_THAT(RepliesTo("55 04 6600 0000 3300"), ElementsAre("55069B17"));
    EXPECT_FALSE(Me().items.contains(51));

    RepliesTo("59 11 01 04");
    EXPECT_EQ(Me().shownCostumes, 4) << "also after the next log-in";
}

TEST_F(StandIn, ExperienceEarnsPointsForSkillsAndStats)
{
    // One point of experience short of 2000, where the skill point is due. The 500 after that lead
    // to level 6, which brings ten stat points.
    EnterValley({.classCode = 53, .level = 5, .experience = 1999});
    stand_in::Visit visit(server, server.Current());
    GainExperience(visit, 1);
    EXPECT_EQ(Me().skillPoints, 1);
    GainExperience(visit, 500);
    EXPECT_EQ(Me().level, 6);
    EXPECT_EQ(Me().statPoints[0], 10);
}

TEST_F(StandIn, FiguresFollowWhatIsWornRaisedAndLearned)
{
    const auto showsStatus = Contains(StartsWith("14"));
    EnterValley();
    EXPECT_EQ(std::pair(Me().Attack().least, Me().Attack().most), std::pair(22, 28));
    // Defence and health are kept as a starting point, so the checks below are about gains and do
    // not depend on the sample's own figures.
    const int32_t defence = Me().Defence();
    const int32_t health = Me().MaxHp();
    Me().items[40] = {stand_in::sample_item::kJerkin};
    Me().items[40].options[0] = 2;  // a stone for 20 more
    // Moves item 2001 (D1070000) from slot 40 to slot 2. The gain of 29 is 20 from the stone and 9
    // from the jerkin.
    EXPECT_THAT(RepliesTo("59 03 D1070000 2800 0200"), showsStatus);
    EXPECT_EQ(Me().Defence(), defence + 29);
    // Another stone goes in, and the next breaks the jerkin.
    for (const int32_t gained : {49, 0})
    {
        // The stone used before is gone, so each round needs a new one. With two stones the gain
        // is 9 + 20 + 20 = 49, and with the jerkin broken it is back to 0.
        Me().items[41] = {2};
        EXPECT_THAT(RepliesTo("54 02 0200 01 2900 0000 0000"), showsStatus);
        EXPECT_EQ(Me().Defence(), defence + gained);
    }

    // The hat, the jerkin and the boots are a set.
    Me().items[0] = {2101};
    // The old jerkin broke, and this one has no stones: 9 from it and 2 from the hat make 11. Two
    // pieces of the set already lift the least attack from 22 to 24.
    Me().items[2] = {stand_in::sample_item::kJerkin};
    EXPECT_EQ(Me().Attack().least, 24);
    EXPECT_EQ(Me().Defence(), defence + 11);
    Me().items[9] = {2201};
    EXPECT_EQ(Me().Attack().least, 24);
    // The boots add 4 of their own, which makes 15, and the complete set adds 20.
    EXPECT_EQ(Me().Defence(), defence + 15 + 20);

    Me().arts[0] = {7301, 1};
    EXPECT_THAT(RepliesTo("82 02 00"), showsStatus);
    EXPECT_EQ(Me().MaxHp(), health + 10);

    // Who has fallen does not rise by it.
    Me().hpLost = Me().MaxHp();
    // The maximum goes from 10 above the start to 15 above it. Those 5 must not turn up as health,
    // or the fallen character would be alive again.
    EXPECT_THAT(RepliesTo("C4 02 0100"), showsStatus);
    EXPECT_EQ(std::pair(Me().MaxHp(), Me().Hp()), std::pair(health + 15, 0));
}

TEST_F(StandIn, TheLightStepAndAMountAreAsFastAsTheyPromise)
{
    // Behind the points and the attributes: how fast the character walks and runs
    const std::string onFoot = ToHex(stand_in::Body().F32(4).F32(9));
    const std::string inSaddle = ToHex(stand_in::Body().F32(12).F32(12));
    EnterValley();
    Me().items[40] = stand_in::NewItem(stand_in::sample_item::kSnowWolf);
    // Moves item 6002 (72170000) from slot 40 to slot 10, which is enough to sit in the saddle:
    // the status shows both speeds as 12.
    EXPECT_THAT(RepliesTo("59 03 72170000 2800 0A00"),
                Contains(AllOf(StartsWith("14"), HasSubstr(inSaddle))));
    EXPECT_THAT(RepliesTo("51 02"), Contains(AllOf(StartsWith("14"), HasSubstr(onFoot))));
    EXPECT_THAT(RepliesTo("51 01"), Contains(AllOf(StartsWith("14"), HasSubstr(inSaddle))));

    // The raised step shows on foot, so the character has to dismount first.
    RepliesTo("51 02");
    // The bytes of the floats are compared, so the server must arrive at exactly the value of
    // 9.2f. The walking speed stays at 4.
    const std::string afterRaising = ToHex(stand_in::Body().F32(4).F32(9.2f));
    EXPECT_THAT(RepliesTo("82 02 08"), Contains(AllOf(StartsWith("14"), HasSubstr(afterRaising))));
}

TEST_F(StandIn, WhoFallsWithTheLastBlowRisesALevelAndCanBeRevived)
{
    EnterValley();
    const int32_t level = Me().level;
    // One point short of the next level, so whatever the wolf is worth is enough.
    Me().experience = Me().NextLevelExperience() - 1;
    Me().hpLost = Me().MaxHp();
    RepliesTo("CF 214E");  // a wolf
    // Ends with the level gained, or after 19 blows, so that a wolf that will not die fails the
    // test instead of hanging it.
    for (int blow = 1; Me().level == level && blow < 20; ++blow)
    {
        RepliesTo("41 00");
        RepliesTo(fmt::format("FE {:02X}", blow));
    }
    EXPECT_EQ(Me().level, level + 1);
    // The new level must not heal someone who has fallen. Health comes back with the revival.
    EXPECT_EQ(Me().Hp(), 0);
    EXPECT_THAT(RepliesTo("12 01"), Contains("1A0A00"));
    EXPECT_EQ(Me().Hp(), Me().MaxHp());
}

// Other things are worked with, or have a window of their own.
TEST_F(StandIn, KnowsAUseForWhateverIsSold)
{
    using namespace item_kind;
    constexpr CodeSet kUsedOtherwise{kSkillItem, kHouse, kFirework, kServerMove, kSavePointScroll, kRename,
                                     kPetRename, kDice,  kGamble,   kRandomBox,  kInventoryLock,   kRevival};
    // Single codes stand beside pairs that span a range of codes.
    constexpr CodeSet kMaterials{kChangeCharm, 48,         kKeepOptions, kSocketTool, kSocketDrill,
                                 {80, 85},     {142, 144}, {161, 170},   {181, 196},  202,
                                 219,          227,        229,          240,         248};
    EnterValley();
    CTableMgr tables;
    tables.LoadGameTables(0);
    constexpr uint16_t kSlot = 40;
    Me().items[item_slot::kPet] = {stand_in::sample_item::kFox, 1};
    for (const ShopPageRow& page : tables.shopPages)
        for (const ShopGood& goods : page.goods)
        {
            const ItemTableRow* row = ItemTable::Find(goods.itemId);
            // Gear and pets are put on, not used. The recipe lies within the codes of the
            // materials but is used like a scroll, so it is let through again.
            if (!row || equip_pos::IsGear(row->equipPos) || row->equipPos == item_slot::kPet ||
                kUsedOtherwise.Holds(row->kind) || (kMaterials.Holds(row->kind) && row->kind != kMixRecipe))
                continue;
            Me().items[kSlot] = stand_in::NewItem(row->id);
            // Some health and mana are missing, so that what restores them has something to do.
            Me().hpLost = Me().mpLost = 5;
            if (KindOf(row->kind).Is(item_trait::kBottle))
                stand_in::SetCharge(Me().items[kSlot], 100);
            // The same layout as the 59 04 requests written by hand above: the item's id in four
            // bytes, the slot in two and a zero.
            ByteWriter use = Request(Command::ItemAction, ItemSub::Use).I32(row->id).U16(kSlot).U8(0);
            EXPECT_THAT(RepliesTo(ToHex(use.Data())), Contains(StartsWith("59040A00"))) << row->name;
        }
}

TEST_F(StandIn, TheAuctionHouseSortsByEachColumn)
{
    // Byte 74 of the answer, counted in hex digits. The id is read from the eight digits that
    // start there.
    constexpr size_t kItemOfFirst = 2 * 74;
    // The sign gives the direction: 1 and -1 sort by the same column, from either end, and so
    // start with different items.
    const std::pair<int16_t, int32_t> firsts[] = {{1, 3002},  {-1, 4001}, {2, 1001},
                                                  {-2, 4003}, {4, 4003},  {-4, 1002}};
    EnterValley();
    for (const auto& [order, itemId] : firsts)
    {
        ByteWriter search;
        // The range from 0 to INT64_MAX is as wide as it can be, so the order alone decides what
        // comes first.
        search.U8(0x3D).U8(0).Zeros(7).I64(0).I64(INT64_MAX).I16(order).Zeros(6);
        const auto replies = RepliesTo(ToHex(search.Data()));
        ASSERT_EQ(replies.size(), 1u);
        const Bytes item = Hex(replies[0].substr(kItemOfFirst, 8));
        EXPECT_EQ(ByteReader(item).I32(), itemId) << order;
    }
}

// Whose purse lacks a coin loses nothing else.
TEST_F(StandIn, ServicesCostWhatTheClientNames)
{
    EnterValley();
    stand_in::Item sword{stand_in::sample_item::kSword};
    sword.options[0] = 12;  // a stone that can be taken out again
    sword.look = 1002;
    // Holds what the services work on or use up: the sword in slot 40 (2800), two of item 2 in
    // slot 41 (2900) and twenty of 4003 in slot 42.
    const std::map<uint16_t, stand_in::Item> bag{{40, sword}, {41, {2, 2}}, {42, {4003, 20}}};
    const std::pair<const char*, int64_t> services[] = {
        {"54 02 2800 01 2900 0000 0000", 24},
        {"54 06 2800 0000", 9},
        {"54 12 2800 2900", 10'000},
        {"54 16 2800 2900", 600},
        {"54 20 65000000 01", 50},
        {"54 24 2800", 5'000'000},
        {"58 01 E9030000 0100 01000000 2B00 EA030000", 96},
    };
    // The 96 of the last service has this already taken off: 120 less 24.
    Me().charm = 1;  // a fifth off what is bought
    for (const auto& [request, price] : services)
    {
        // Bag and purse are filled again for each service, since the one before has used up some
        // of both.
        Me().items = bag;
        Me().money = price - 1;
        RepliesTo(request);
        EXPECT_EQ(Me().money, price - 1) << request;
        // Compares the counts slot by slot, so material taken before the price was checked would
        // be noticed.
        EXPECT_TRUE(std::ranges::equal(
            Me().items, bag, {}, [](const auto& held) { return held.second.count; },
            [](const auto& held) { return held.second.count; }))
            << request;
        // With exactly the price in the purse, 0 must remain. A service that costs less would
        // leave coins, and one that costs more would be refused.
        Me().money = price;
        RepliesTo(request);
        EXPECT_EQ(Me().money, 0) << request;
    }
}

TEST_F(StandIn, ALetterToAnotherOwnCharacterWaitsThere)
{
    EnterValley();
    server.account.characters[1] = {.id = 2, .name = "Mina"};
    // Subject, text and name each follow their length, and the empty text is just 0000. The 07 is
    // the money, as a 64-bit number. The recipient is found by name.
    RepliesTo("8B 03 0200'Hi' 0000 0700000000000000 0400'Mina'");
    EXPECT_THAT(Me().letters, IsEmpty());
    ASSERT_EQ(server.account.characters[1].letters.size(), 1U);
    EXPECT_EQ(server.account.characters[1].letters[0].money, 7);
}

TEST_F(StandIn, TellsOfEachChangeInTheBag)
{
    EnterValley();
    // Takes 4 from slot 11, and the answer names the 6 that are left. Taking those 6 as well gives
    // a count of 0, and the slot disappears.
    EXPECT_THAT(RepliesTo("57 27 01 0B00 0400"), ElementsAre(StartsWith("570AB90B000000A106000B00")));
    EXPECT_THAT(RepliesTo("57 27 01 0B00 0600"), ElementsAre(StartsWith("570AB90B000000A100000B00")));
    EXPECT_FALSE(Me().items.contains(11));
    // Asks for 11 pieces from slot 12, more than are there, which is a fault of the client and not
    // a mere refusal.
    EXPECT_THAT(FaultsOf("57 27 01 0C00 0B00"), ElementsAre(HasSubstr("does not hold")));
}

}  // namespace
