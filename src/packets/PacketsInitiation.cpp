// An initiation of one player by another.

#include "packets/LearnedRecords.h"
#include "packets/OwnCharacter.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "windows/character/InitiationPartner.h"
#include "windows/character/UIInitiate.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyStatus.h"

namespace
{
// There is no name for 3; such a packet ends in the default case of RecvInitiate and does nothing.
enum class Sub : uint8_t
{
    Invited = 1,
    Started = 2,
    Ended = 4,
    Confirmed = 5,
    Done = 6,
    Money = 7,
};

// Appends to the list instead of replacing it, so ReadPartner can gather several lists in one
// vector.
void ReadItems(ByteReader& in, std::vector<ItemInstance>& items)
{
    for (size_t left = in.CheckCount(in.U16(), ItemInstance::kLongFormSize); left > 0; --left)
        items.push_back(ReadItem(in));
}

// Builds the whole partner from the packet, strictly in the order of the wire. It does not stop at
// a failed read, so RecvStarted checks in.Failed() before the result is used.
InitiationPartner ReadPartner(ByteReader& in)
{
    constexpr int kItemLists = 4;
    constexpr float kArmourPerPoint = 0.005f;
    constexpr float kLeastArmour = 5;

    InitiationPartner partner;
    CharacterValues& values = partner.values;
    values.classCode = in.U8();
    values.level = ReadAmount(in);
    values.job = in.U8();
    for (int32_t& points : values.statPoints)
        points = in.U16();
    partner.skills.availablePoints = in.U32();
    partner.skills.levelCount = in.U16();
    partner.skills.lockLevel = in.U8();
    partner.skills.experience = in.I64();
    // These eight bytes are not used, but what follows would be misread without the skip.
    in.Skip(sizeof(int64_t));

    std::array<int16_t, 6> bonuses{};
    ReadAttributes(in, values.attributes, bonuses);
    std::ranges::copy(bonuses, values.bonuses.begin());
    MyStatus status;
    ReadFigures(in, status);
    values.TakeStatus(status);
    // Health and mana are filled with the maximum, so the partner appears at full strength.
    values.health.fill(status.maxHp);
    values.mana.fill(status.maxMp);
    values.attackSpeed = status.attackSpeed;
    // Only the points without the bonus count. With an attribute of 120 and a bonus of 20, that is
    // 100 * 0.005 + 5 = 5.5.
    values.armourPercent =
        static_cast<float>(values.attributes[1] - values.bonuses[1]) * kArmourPerPoint + kLeastArmour;
    in.Skip(sizeof(uint32_t));

    for (int list = 0; list < kItemLists; ++list)
        ReadItems(in, partner.items);
    // Any value but the second weapon's slot is taken as the first weapon.
    partner.weaponSlot = in.U8() == item_slot::kSecondWeapon ? item_slot::kSecondWeapon : item_slot::kWeapon;
    // Needs the complete item list, as the weapon is found by its slot. With no item there,
    // TakeWeapon gets null.
    const auto weapon = std::ranges::find(partner.items, partner.weaponSlot, &ItemInstance::slot);
    values.TakeWeapon(weapon != partner.items.end() ? &*weapon : nullptr);
    LearnedRecords learned;
    learned.Read(in);
    learned.Fill(partner.skills, values.classCode);
    return partner;
}

// The inviter starts without reading the rest of the packet; the invited player needs the partner
// from it and starts only if it was complete.
void RecvStarted(ByteReader& in, CUIInitiate& hub)
{
    if (hub.IsInviter())
        return hub.StartAsInviter();

    const InitiationPartner partner = ReadPartner(in);
    if (!in.Failed())
        hub.StartAsInvited(partner);
}

void RecvInitiate(ByteReader& in)
{
    CUIInitiate& hub = *g_pUIHandler->GetUIInitiate();
    const auto sub = in.Read<Sub>();
    // Confirmed and Money carry no result, so they must be handled before ReadResult would take
    // their first bytes for one.
    if (sub == Sub::Confirmed)
    {
        const int sid = in.U16();
        return in.Failed() ? void() : hub.OnConfirmed(sid);
    }
    if (sub == Sub::Money)
    {
        const int64_t amount = in.I64();
        return in.Failed() ? void() : hub.ShowMoney(amount);
    }

    const bool done = ReadResult(in);
    if (in.Failed())
        return;
    switch (sub)
    {
    case Sub::Invited:
    {
        // The sid is in the packet only if the invitation succeeded; a failure closes the window
        // instead.
        const int sid = done ? in.U16() : 0;
        if (!in.Failed())
            done ? hub.OnInvited(sid) : hub.SetVisible(false);
        return;
    }
    case Sub::Started: return done ? RecvStarted(in, hub) : hub.SetVisible(false);
    case Sub::Ended: return hub.OnEnded();
    case Sub::Done: return done ? hub.OnDone() : void();
    default: return;
    }
}
}  // namespace

PacketRows InitiationPackets()
{
    static constexpr PacketRow kRows[] = {{Command::Initiate, RecvInitiate}};
    return kRows;
}
