/*
 * Decodes the description of the local player on entering the world into an OwnCharacter. Read
 * calls the section readers in wire order, each going on where the last one stopped, so no field
 * can be moved or left out without shifting all behind it. The identity is checked first and item
 * counts are held to limits. The verdict tells a failed reader from content that cannot be.
 */
#include "packets/OwnCharacter.h"

#include "base/ByteReader.h"
#include "packets/WireRecords.h"
#include "world/items/ItemSlots.h"

namespace
{

constexpr size_t kMaxNameLength = 20;
constexpr size_t kTextSize = 20;
constexpr size_t kSwitchSize = 1 + kTextSize;  // whether something is enabled, and until when
constexpr size_t kLootingSlotCount = 5;
constexpr size_t kQuestCount = 2000;
constexpr size_t kRunningQuestSize = sizeof(int32_t) + sizeof(int16_t) + sizeof(QuestValues);
constexpr uint8_t kModeMeditating = 2;
// The limits of the five lists behind the bag, in wire order. The last is the largest number a U16
// can hold, so it turns no count away.
constexpr size_t kOtherListLimits[] = {9, 9, 14, 56, UINT16_MAX};

void ReadIdentity(ByteReader& in, CharacterInfo& info)
{
    info.sid = in.U16();
    info.tid = in.I32();
    info.name = in.Text8();
    info.classCode = in.U8();
    info.job = in.U8();
    info.info.zoneId = in.U8();
    info.faction = in.U8();
    info.position = ReadGroundPoint(in);
    info.level = in.I32();
}

bool IsPossible(const CharacterInfo& info)
{
    return IsCharacterName(info.name) && info.classCode != 0 && info.level != 0;
}

void ReadGrowth(ByteReader& in, OwnCharacter& own)
{
    CharacterInfo& info = own.info;
    info.info.standing = in.I32();
    info.furyState = in.I32();
    ReadAttributes(in, info.info.attributes, info.attributeBonuses);
    for (int32_t& points : info.info.statPoints)
        points = in.U16();
    info.techniqueData = in.I32();
    own.artLevels = in.U16();
    info.experience = ReadExperience(in);
    info.info.nextLevelExperience = ReadExperience(in);
    info.info.potency = in.I32();
}

void ReadBody(ByteReader& in, OwnCharacter& own)
{
    CharacterInfo& info = own.info;
    info.hp = in.I32();
    info.maxHp = in.I32();
    info.mp = in.I32();
    info.maxMp = in.I32();
    info.extraHp = in.I32();
    info.buffs = ReadBuffs(in);
    // Any value but kWeapon is taken for the second weapon, so weaponSlot gets one of two values
    // whatever the packet says.
    info.weaponSlot = in.U8() == item_slot::kWeapon ? item_slot::kWeapon : item_slot::kSecondWeapon;
    own.pkMode = in.Bool8();
    info.costumeMask = in.U8();
    for (bool& shown : info.showEquip)
        shown = in.Bool8();
    info.scaleStep = in.I8();
    for (int32_t& item : info.lookItems)
        item = in.I32();
}

void ReadPossessions(ByteReader& in, OwnCharacter& own)
{
    own.techniqueLock = in.U8();
    own.info.pkState = in.U8();
    own.meditating = in.U8() == kModeMeditating;
    own.info.titleClass = in.U8();
    own.info.money = in.I64();
    own.info.storedMoney = in.I64();
    own.exitMode = in.U8();
    own.secondInventoryExtended = in.Bool8();
    own.secondInventoryText = in.FixedText(kTextSize);
    own.lockCode = in.FixedText(kTextSize);
    own.secondTab = in.Take(kSwitchSize);
}

// False for a list that is longer than its limit.
bool ReadItemList(ByteReader& in, size_t limit, std::vector<ItemInstance>& items)
{
    const size_t count = in.U16();
    // A count equal to the limit passes: 9 is accepted for a limit of 9, and 10 makes the whole
    // character Invalid.
    if (count > limit)
        return false;

    for (size_t left = in.CheckCount(static_cast<int64_t>(count), ItemInstance::kLongFormSize); left > 0;
         --left)
        items.push_back(ReadItem(in));
    return true;
}

void ReadQuests(ByteReader& in, OwnCharacter& own)
{
    own.questKinds = in.Take(kQuestCount);
    own.runningQuests.resize(in.CheckCount(in.I16(), kRunningQuestSize));
    for (OwnCharacter::RunningQuest& quest : own.runningQuests)
    {
        quest.id = in.I32();
        // Two bytes are read, but only the low one gives the kind: 0x0102 becomes 2.
        quest.kind = static_cast<QuestKind>(static_cast<uint8_t>(in.U16()));
        quest.values = in.Read<QuestValues>();
    }
}

}  // namespace

bool IsCharacterName(std::string_view name)
{
    // The length is counted in bytes: 20 pass, 21 do not.
    return !name.empty() && name.size() <= kMaxNameLength && name.find(' ') == name.npos;
}

OwnCharacter::Verdict OwnCharacter::Read(ByteReader& in)
{
    ReadIdentity(in, info);
    // This must come before IsPossible, or a packet cut short could be reported as Invalid instead
    // of Damaged.
    if (in.Failed())
        return Verdict::Damaged;
    if (!IsPossible(info))
        return Verdict::Invalid;

    ReadGrowth(in, *this);
    ReadBody(in, *this);
    ReadPossessions(in, *this);

    if (!ReadItemList(in, item_slot::kCount, bag))
        return Verdict::Invalid;
    // All five lists are appended to otherItems, so the borders between them are not kept.
    for (const size_t limit : kOtherListLimits)
    {
        if (!ReadItemList(in, limit, otherItems))
            return Verdict::Invalid;
    }

    learned.Read(in);
    lootingSlots = in.Take(kLootingSlotCount * kSwitchSize);
    ReadQuests(in, *this);
    premiumAbility = in.U8();
    return in.Failed() ? Verdict::Damaged : Verdict::Whole;
}

int64_t ReadExperience(ByteReader& in)
{
    const int64_t total = in.I64();
    // The reader is marked as failed, but the negative total is still returned, so a caller has to
    // ask Failed before using it.
    if (total < 0)
        in.Fail();
    return total;
}

void ReadAttributes(ByteReader& in, std::array<int32_t, 6>& totals, std::array<int16_t, 6>& bonuses)
{
    for (size_t index = 0; index < totals.size(); ++index)
    {
        // The bonus is the total less the base: 100 and 130 give 30, and 100 and 90 give -10.
        const int base = in.U16();
        totals[index] = in.U16();
        bonuses[index] = static_cast<int16_t>(totals[index] - base);
    }
}
