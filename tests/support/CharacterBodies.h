#pragma once

#include "base/ByteWriter.h"
#include "tests/support/TestWorld.h"
#include "world/characters/Player.h"

#include <algorithm>
#include <array>
#include <string>
#include <vector>

// What the server says of characters: every field by name, in the order in which it travels.

using TextField = std::array<char, 20>;

// Copies at most 20 characters and leaves the rest zero, so "4711" becomes four characters and 16
// zeros. A text of 20 characters or more fills the field and no zero ends it.
constexpr TextField FixedText(std::string_view text)
{
    TextField field{};
    std::ranges::copy(text.substr(0, field.size()), field.begin());
    return field;
}

#pragma pack(push, 1)

// Takes 44 bytes, 30 of them options, whether or not the item has any.
struct ItemFields
{
    int32_t id = 0;
    uint8_t state = 0;
    uint8_t grade = 0xA1;
    uint16_t count = 1;
    uint16_t slot = 0;
    std::array<uint8_t, 30> options{};
    int32_t looksLike = 0;
};

// With and without what is added to it.
struct AttributeFields
{
    uint16_t base = 0;
    uint16_t total = 0;
};

struct ElementFields
{
    uint16_t attack = 0;
    uint16_t defence = 0;
    uint8_t unknown = 0;
};

// A new field must go where it travels, since MyStatusBody holds this record in its middle and a
// shift here moves all that comes after it.
struct FigureFields
{
    uint8_t moveRule = 0;
    float walkSpeed = 5;
    float runSpeed = 9;
    uint16_t attackSpeed = 1200;
    float reach = 3;
    int32_t maxHp = 200;
    int32_t maxMp = 150;
    uint16_t attackLeast = 11;
    uint16_t attackMost = 17;
    std::array<int32_t, 3> defences{};
    int32_t skillAttackMost = 0;
    int32_t skillAttackLeast = 0;
    int32_t skillDefence = 0;
    uint16_t accuracy = 0;
    uint16_t evasion = 0;
    uint16_t unknown = 0;
    std::array<ElementFields, 3> elements{};  // poison, frost, fire
    std::array<int32_t, 4> againstPlayers{};
};

// The text is sent even while the flag is 0, so the record takes 21 bytes either way.
struct TimedFields
{
    uint8_t on = 0;
    TextField until{};
};

struct SkillFields
{
    int32_t id = 0;
    uint8_t level = 0;
};

struct TechniqueFields
{
    int32_t id = 0;
    std::array<uint8_t, 3> points{};
};

// Has a fixed size of 939 bytes: 49 for the techniques, 840 for seven rows of 24 skills and 50 for
// the arts. Places without a skill are sent with id 0 instead of being left out.
struct SkillBookFields
{
    std::array<TechniqueFields, 7> techniques{{{7001}}};
    // The braces lead through the outer array, the first row and its first place, so just that one
    // skill is set, to level 2.
    std::array<std::array<SkillFields, 24>, 7> skills{{{{{7101, 2}}}}};
    std::array<SkillFields, 10> arts{};
};

struct QuestFields
{
    int32_t id = 5;
    uint16_t state = 1;
    std::array<int32_t, 10> values{};
};

// The status that follows a change of level, gear or state.
struct MyStatusBody
{
    uint8_t command = 20;
    int32_t level = 20;
    int32_t camp = 5;
    std::array<uint16_t, 2> statPoints{1, 2};
    int32_t skillPoints = 9;
    uint16_t artLevels = 3;
    int64_t experience = 800;
    int32_t potency = 0;
    uint8_t gameMasterMode = 0;
    int64_t nextLevelExperience = 2000;
    // Covers both directions: the first total lies below its base, 25 against 30, and the second
    // above it, 1000 against 990. The other four pairs stay zero.
    std::array<AttributeFields, 6> attributes{{{30, 25}, {990, 1000}}};
    FigureFields figures;
    float skillReach = 0;
    uint8_t charm = 1;
    uint16_t premiumKind = 20;
    TextField premiumText{};
    // Exactly 20 characters, so the field has no zero at its end and a reader has to stop at its
    // width.
    TextField secondPremiumText = FixedText("twenty bytes of text");
    uint8_t state = 0;
    int32_t size = 0;
    uint8_t sizePercent = 100;
    uint8_t premium = 0;
    int32_t skillDamageLeast = 1;
    int32_t skillDamageMost = 2;
    int32_t skillRate = 3;
    float skillFactor = 1;
    float secondSkillFactor = 2;
    uint16_t armour = 3;
};

// The local player's own record, between its name and its items.
struct OwnFields
{
    uint8_t classCode = 53;
    uint8_t job = 1;
    uint8_t zone = 2;
    uint8_t faction = 1;
    // The z travels before the y, as it does in the points of the bodies below.
    float x = 100;
    float z = 120;
    float y = 0;
    int32_t level = 12;
    int32_t standing = 5;
    int32_t fury = 0;
    std::array<AttributeFields, 6> attributes{{{10, 12}}};
    std::array<uint16_t, 2> statPoints{3, 4};
    int32_t skillPoints = 7;
    uint16_t artLevels = 2;
    int64_t experience = 500;
    int64_t nextLevelExperience = 1000;
    int32_t potency = 0;
    int32_t hp = 80;
    int32_t maxHp = 100;
    int32_t mp = 30;
    int32_t maxMp = 50;
    int32_t extraHp = 0;
    uint8_t buffCount = 0;
    uint8_t weaponSlot = 3;
    uint8_t strikesAnybody = 0;
    uint8_t costumes = 0;
    uint8_t showsHat = 1;
    uint8_t showsMask = 1;
    int8_t scaleStep = 0;
    int32_t headId = 0;
    int32_t faceId = 0;
    uint8_t skillsLocked = 0;
    uint8_t rank = 0;
    uint8_t meditation = 0;
    uint8_t side = 0;
    int64_t money = 10'000;
    int64_t storedMoney = 300;
    uint8_t wayOfLeaving = 2;
    // Switched on, but with a text of 20 zeros for the end.
    TimedFields longerStorehouse{.on = 1};
    TextField bagPassword = FixedText("4711");
    TimedFields secondBag{.on = 1};
};

#pragma pack(pop)

// The message that brings the local player into the world. A test may change the name, the record
// and the bag before it calls Data; the lists after the bag are fixed there.
struct OwnCharacterBody
{
    std::string name = "Mina";
    OwnFields own{};
    // A sword in the hand, and five potions in the first cell.
    std::vector<ItemFields> bag{{.id = 1001, .slot = 3}, {.id = 3001, .count = 5, .slot = 11}};

    // The name has no fixed length, which is why it is written apart from OwnFields. The parts
    // carry no marks of their own, so their order is the one thing that tells a reader where each
    // begins.
    Bytes Data() const
    {
        ByteWriter out;
        out.U8(8).U16(9).I32(1234).Text8(name).Write(own);
        out.U16(static_cast<uint16_t>(bag.size())).Array(bag);
        // Five 16-bit counts of zero, ten bytes in all, stand for five empty lists.
        out.Write(std::array<uint16_t, 5>{});  // the other lists of items

        SkillBookFields book;
        // Index 8 is the ninth of the ten places; the other nine keep id 0.
        book.arts[8] = {7302, 3};  // the light step
        out.Write(book).Write(std::array<TimedFields, 5>{});
        // A 16-bit 1 goes before the single quest, which takes 46 bytes: its id, its state and ten
        // values.
        out.Write(std::array<uint8_t, 2000>{}).U16(1).Write(QuestFields{});
        return out.U8(6).Data();
    }
};

// Another player comes into view.
struct PlayerInViewBody
{
    // An item on the player's body, of which PutWorn writes 11 or 12 bytes.
    struct Worn
    {
        int32_t id = 0;
        uint16_t slot = 0;
        // Decides the grade byte as well. Without a value the item goes out as A1 and no further
        // byte; with one, even 0, it goes out as A2 followed by the value.
        std::optional<uint8_t> upgrades{};
    };

    static constexpr int32_t kFirstBuff = 9000;  // and the kind

    LifeCode life = LifeCode::Alive;
    int32_t camp = kNoCamp;
    int32_t level = 20;
    uint8_t classCode = TestWorld::kClass;
    uint8_t job = 0;
    int8_t scaleStep = 0;
    GMMode gmMode = GMMode::None;
    int32_t potency = 0;
    float speed = 0;  // to the north
    int16_t facing = 90;
    int32_t standing = 0;
    int32_t furyState = 0;
    int32_t hp = 100;
    int32_t extraHp = 0;
    std::vector<BuffKind> buffs{};
    uint8_t weaponSlot = 3;
    uint16_t attackSpeed = kNormalAttackSpeed;
    bool combatStance = false;
    bool meditating = false;
    uint8_t arrivalEffect = 0;
    uint8_t costumes = 0;
    int32_t npcId = 0;
    int32_t pkState = CPlayer::kNoPKState;
    uint8_t titleClass = 0;
    int32_t guildId = kNoGuild;
    int32_t guildMark = 0;
    uint8_t faction = 0;
    int32_t bodySize = 0;
    uint8_t bodyPercent = 150;
    int32_t gmEffect = 1;
    std::vector<Worn> items{};
    ShopState shop = ShopState::None;
    bool fineShop = false;
    uint8_t atBoardGame = 0;
    uint8_t boardSide = 0;
    bool autoHunting = false;

    // The SID is an argument and not a field, so that one body can bring several players into
    // view.
    Bytes Data(uint16_t sid) const
    {
        // Puts a point into the order of the packet, x, z, y, which differs from that of the
        // members of Vector3.
        const auto point = [](const Vector3& at) { return std::array{at.x, at.z, at.y}; };
        ByteWriter out;
        out.U8(33).U8(1).U16(sid).I32(500).U8(life).I32(camp).Text8("Bora").I32(level).U8(classCode).U8(job);
        out.I8(scaleStep).U8(gmMode).I32(potency).U8(MoveMode::Walk);
        // The first point is the start and the second the destination. With a speed above zero the
        // player heads from Near(3, 3) to Near(3, 9); otherwise both points are the same and the
        // player stands.
        out.Write(point(TestWorld::Near(3, 3))).Write(point(TestWorld::Near(3, speed > 0 ? 9 : 3)));
        out.F32(speed).I16(facing).I32(standing).I32(furyState).I32(hp).I32(extraHp);
        // The count takes one byte, so a test can give at most 255 buffs.
        out.U8(static_cast<uint8_t>(buffs.size()));
        // The id is the first buff's plus the number of the kind: kind 4 travels as 9004. Two
        // bytes of 1 follow each id.
        for (const BuffKind kind : buffs)
            out.I32(kFirstBuff + static_cast<int>(kind)).U8(1).U8(1);
        out.U8(weaponSlot).U16(attackSpeed).U8(combatStance).U8(meditating).U8(arrivalEffect).U8(costumes);
        out.I32(npcId).I32(pkState).U8(titleClass).I32(guildId).I32(guildMark).U8(faction);
        out.I32(bodySize).U8(bodyPercent).I32(gmEffect).U8(static_cast<uint8_t>(items.size()));
        for (const Worn& worn : items)
            PutWorn(out, worn);
        out.U8(static_cast<uint8_t>(shop));
        // The name and the flag are there only with a shop. Without one, atBoardGame comes right
        // after the state of the shop, so writing them regardless would shift the last three
        // bytes.
        if (shop != ShopState::None)
            out.Text8("Pears").U8(fineShop);
        return out.U8(atBoardGame).U8(boardSide).U8(autoHunting).Data();
    }

private:
    // A plain item takes 11 bytes and an upgraded one 12. A reader must look at the grade byte to
    // know where the next item begins.
    static void PutWorn(ByteWriter& out, const Worn& worn)
    {
        constexpr uint8_t kPlain = 0xA1, kUpgraded = 0xA2;
        constexpr int32_t kOwnLook = 0;
        out.I32(worn.id).U16(worn.slot).U8(worn.upgrades ? kUpgraded : kPlain);
        if (worn.upgrades)
            out.U8(*worn.upgrades);
        out.I32(kOwnLook);
    }
};

// An NPC, a monster or a pet comes into view.
struct CreatureInViewBody
{
    uint16_t sid = 0;
    int32_t tableId = 0;
    int32_t level = 12;
    int32_t camp = TestWorld::kEnemyCamp;
    std::string owner{};  // and the name of a pet
    int32_t hp = 80;
    int32_t mp = 5;
    int32_t maxHp = 100;
    int32_t maxMp = 6;
    uint8_t zone = TestWorld::kZoneId;
    Vector3 position = TestWorld::Near(2, 2);
    // Members are set in the order of their declaration, so this takes up a position that the test
    // gives, and the creature stays in place unless a destination is given too. It must stay
    // declared after position.
    Vector3 destination = position;
    float speed = 2;
    int16_t facing = 90;
    // Data writes this number but no buffs after it, so a value other than 0 announces entries
    // that do not come. The same holds for itemCount.
    uint8_t buffCount = 0;
    uint16_t attackSpeed = kNormalAttackSpeed;
    int32_t npcId = 0;
    uint8_t itemCount = 0;
    Bytes shape{};  // a player's, which a pet has taken

    // Writes the same fields for NPCs, monsters and pets; the SID alone decides whether the part
    // for pets follows at the end.
    Bytes Data() const
    {
        const auto point = [](const Vector3& at) { return std::array{at.x, at.z, at.y}; };
        ByteWriter out;
        out.U8(49).U8(1).U16(sid).I32(tableId).I32(level).I32(camp).Text8(owner);
        out.I32(hp)
            .I32(mp)
            .I32(maxHp)
            .I32(maxMp)
            .U8(zone)
            .U8(MoveMode::Walk)
            .Write(point(position))
            .Write(point(destination));
        out.F32(speed).I16(facing).U8(buffCount).U16(attackSpeed).I32(npcId).U8(itemCount);
        // A pet's body ends with a byte that says whether a shape follows, and then the shape
        // itself. For another SID the shape is ignored, even if the test has set one.
        if (IsPetSid(sid))
            out.U8(!shape.empty()).Array(shape);
        return out.Data();
    }
};

// Of a warrior with a sword: the shape of a CreatureInViewBody.
inline Bytes PlayersShape(std::string_view name)
{
    constexpr int32_t kSword = 1001;
    constexpr uint8_t kNoUpgrades = 0xA1;
    ByteWriter shape;
    // The runs of zeros keep their lengths, so that the fields between them stay in their places.
    shape.Zeros(4).Text8(name).I32(30).U8(TestWorld::kClass).U8(0).I32(0).Zeros(10);
    shape.U8(0).U16(kNormalAttackSpeed).I32(kNoGuild).Zeros(2).I8(0).Zeros(8).I32(0);
    // One item, the sword in slot 3, in the form that PutWorn gives to a plain one.
    return shape.U8(1).I32(kSword).U16(3).U8(kNoUpgrades).I32(0).Data();
}
