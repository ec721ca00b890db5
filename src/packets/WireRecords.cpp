/*
 * Takes the shared groups of fields off a ByteReader and turns them into game types. The reader
 * carries the failure: a number out of range marks it failed and yields 0, so callers check
 * Failed() before they use what they got. Points are built from single coordinates, and worn items
 * from single records behind a count byte. Result codes go through AcceptResult, which also tells
 * the player of a refusal.
 */
#include "packets/WireRecords.h"

#include "data/MsgMgr.h"
#include "world/AutoHunt.h"
#include "world/items/ItemSlots.h"
#include "world/movement/WorldHeight.h"

#include <algorithm>
#include <cmath>

namespace
{
// Both are far beyond any zone or mount, and small enough to count cells with.
constexpr float kFarthest = 100'000;
constexpr float kFastest = 10'000;

constexpr uint8_t kUpgradeOption = 0xD0;

// The limit itself is still allowed, with either sign: at 10,000, both 10,000 and -10,000 pass.
float ReadWithin(ByteReader& in, float limit)
{
    const float value = in.FiniteF32();
    if (std::abs(value) <= limit)
        return value;
    in.Fail();
    return 0;
}

WornItem ReadWornItem(ByteReader& in)
{
    WornItem worn;
    ItemInstance& item = worn.item;
    item.itemId = in.I32();
    item.slot = in.U16();
    item.grade = in.U8();
    // The upgrade byte is not sent for this grade; reading it anyway would shift each later field
    // by one byte.
    if (item.grade != item_grade::kNoSockets)
        worn.upgrades = in.U8();
    item.appearanceId = in.I32();
    worn.FillOptions();
    return worn;
}
}  // namespace

void WornItem::FillOptions()
{
    // The count comes from the wire and may be as high as 255, so it is cut to the size of the
    // array.
    std::fill_n(item.options.begin(), std::min<size_t>(upgrades, item.options.size()), kUpgradeOption);
}

int32_t ReadAmount(ByteReader& in)
{
    const int32_t amount = in.I32();
    if (amount >= 0)
        return amount;
    in.Fail();
    return 0;
}

bool IsSensibleCoordinate(float value)
{
    return std::abs(value) <= kFarthest;
}

float ReadCoordinate(ByteReader& in)
{
    return ReadWithin(in, kFarthest);
}

Vector3 ReadPoint(ByteReader& in)
{
    Vector3 point;
    point.x = ReadCoordinate(in);
    point.z = ReadCoordinate(in);
    point.y = ReadCoordinate(in);
    return point;
}

Vector3 ReadGroundPoint(ByteReader& in)
{
    return OnGround(ReadPoint(in));
}

float ReadSpeed(ByteReader& in)
{
    return ReadWithin(in, kFastest);
}

std::vector<BuffEntry> ReadBuffs(ByteReader& in)
{
    std::vector<BuffEntry> buffs;
    for (int left = in.U8(); left > 0; --left)
    {
        const int32_t id = in.I32();
        const uint8_t level = in.U8();
        const uint8_t count = in.U8();
        // All three fields are read before the entry is judged, so a refused buff still leaves the
        // reader at the start of the next.
        if (BuffEntry buff; !in.Failed() && buff.Set(id, level, count))
            buffs.push_back(buff);
    }
    return buffs;
}

ItemInstance ReadItem(ByteReader& in)
{
    ItemInstance item;
    item.Read(in);
    return item;
}

std::vector<WornItem> ReadWornItems(ByteReader& in)
{
    // One byte of count allows 255 entries at most. The list keeps that length even if the reader
    // fails halfway.
    std::vector<WornItem> items(in.U8());
    for (WornItem& worn : items)
        worn = ReadWornItem(in);
    return items;
}

bool HasWeapon(const std::vector<WornItem>& items, int weaponSlot)
{
    return item_slot::kWeapons.Holds(weaponSlot) &&
           std::ranges::any_of(items, [=](const WornItem& worn) { return worn.item.slot == weaponSlot; });
}

bool AcceptResult(uint16_t result)
{
    if (IsSuccess(result))
        return true;
    // The value handed back is set again after the warning, so the auto hunt affects this one
    // message only.
    const bool warnedOnce = g_pMsgMgr->WarnOnce(g_AutoHunt.running);
    g_pMsgMgr->ShowWarning(result);
    g_pMsgMgr->WarnOnce(warnedOnce);
    return false;
}

bool ReadResult(ByteReader& in)
{
    const uint16_t result = in.U16();
    return !in.Failed() && AcceptResult(result);
}
