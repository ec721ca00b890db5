/*
 * Reads auction entries from the server's bytes and works out what is shown of them: the name, the
 * fee and the days left. ReadOffer goes through ReadPrice and ReadItem, so a change to either also
 * changes how a whole offer is read. The reads follow the order of the fields in the packet and
 * must not be rearranged.
 */
#include "windows/items/auction/AuctionEntry.h"

#include "data/TableMgr.h"
#include "world/ServerClock.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"

#include <fmt/format.h>

#include <chrono>

namespace
{
constexpr size_t kNameSize = 20;
constexpr size_t kDateSize = 20;
constexpr int64_t kMostUpgradesShown = 15;

constexpr int64_t kGreatestFee = 50'000'000;

int DaysInMonth(const ServerTime& date)
{
    using namespace std::chrono;
    const month month{static_cast<unsigned>(date.month)};
    // A month outside 1 to 12 counts as 30 days.
    if (!month.ok())
        return 30;
    return static_cast<int>(static_cast<unsigned>(year_month_day_last(year{date.year} / month / last).day()));
}

bool ShowsUpgrades(const ItemTableRow& row)
{
    return row.kind != item_kind::kTeleportBook && row.kind != item_kind::kPet &&
           row.equipPos != equip_pos::kCounter && row.subKind != item_sub_kind::kWithoutUpgrades;
}
}  // namespace

void AuctionEntry::ReadOffer(ByteReader& in)
{
    entryId = in.I32();
    sellerId = in.I32();
    sellerName = in.FixedText(kNameSize);
    ReadPrice(in);
    daysLeft = CountDaysLeft(in.FixedText(kDateSize));
    serverKey = in.I64();
    ReadItem(in);
}

void AuctionEntry::ReadPrice(ByteReader& in)
{
    price = std::clamp<int64_t>(in.I64(), 0, kMostMoney);
}

void AuctionEntry::ReadItem(ByteReader& in)
{
    item.itemId = in.I32();
    item.state = in.Read<ItemState>();
    item.grade = in.U8();
    item.count = in.U16();
    item.options = in.Read<ItemOptions>();
    item.appearanceId = in.I32();
}

std::string AuctionEntry::GetName() const
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    if (!row)
        return {};

    std::string name = row->name;
    int32_t appraisalKey = 0;
    const bool appraised = GetItemJudgeState(item, &appraisalKey) == JudgeState::Appraised;
    if (const ItemJudgementRow* appraisal =
            appraised ? g_pTableMgr->itemJudgements.Find(appraisalKey) : nullptr)
        name = appraisal->judgePrefix + name;

    // Upgrades are counted up to the first empty option: 5, 7, 0, 9 gives 2.
    int64_t upgradeCount = std::ranges::find(item.options, 0) - item.options.begin();
    if (upgradeCount == 0 || !ShowsUpgrades(*row))
        return name;
    if (!appraised && row->subKind != item_sub_kind::kThirtySockets)
        upgradeCount = std::min(upgradeCount, kMostUpgradesShown);
    return fmt::format("[+{}]{}", upgradeCount, name);
}

int64_t AuctionFee(int64_t price)
{
    // One percent, rounded down, but at least 1: a price of 250 costs 2, and 50 costs 1. From
    // 5'000'000'000 on the fee stays at its maximum.
    return price <= 0 ? -1 : std::clamp<int64_t>(price / 100, 1, kGreatestFee);
}

int GetSaleDays(uint8_t code)
{
    constexpr int kDays[] = {3, 5, 7};
    return code < std::size(kDays) ? kDays[code] : 0;
}

int CountDaysLeft(std::string_view endDate)
{
    const size_t month = endDate.find('-');
    const size_t day = month == std::string_view::npos ? month : endDate.find('-', month + 1);
    if (day == std::string_view::npos)
        return 0;

    const ServerTime today = g_ServerClock.Now();
    const int days = std::atoi(std::string(endDate.substr(day + 1, 2)).c_str()) - today.day;
    // A day that is smaller than today's lies in the next month: from the 30th of a month with 31
    // days to the 2nd is 2 - 30 + 31 = 3. The last day itself gives 1, as 0 stands for an unknown
    // date.
    return std::max(days < 0 ? days + DaysInMonth(today) : days, 1);
}
