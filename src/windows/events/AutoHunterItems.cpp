// What the hunter uses up: for the player's body, for its pet, and every few minutes.

#include "base/Clock.h"
#include "data/TableMgr.h"
#include "windows/chat/ChatMgr.h"
#include "windows/events/AutoHunter.h"
#include "windows/items/ItemUse.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/UIHandler.h"
#include "world/AutoHunt.h"
#include "world/OwnPet.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr float kUseInterval = 1.2f;
constexpr float kRestAfterRefusal = 15;
constexpr float kMinute = 60;
constexpr uint32_t kFullTime = 24 * 60 * 60;  // seconds
constexpr int kFullGauge = 100;
constexpr int kHighPetLevel = 100;

// The numbers of the character's items.
enum Item : size_t
{
    kHealth,
    kMoreHealth,
    kMana,
    kMoreMana,
    kTime,
    kCalming,
    kTimed,
};

// Nothing of nothing is no share.
std::optional<int> Percent(int64_t value, int64_t whole)
{
    // Callers treat the missing share as neither low nor a reason to go on resting.
    if (whole <= 0)
        return std::nullopt;
    // Multiplied first and rounded down: 299 of 1,000 is 29, so a threshold of 29 is already met.
    const int64_t percent = value * 100 / whole;
    return ToInt<int>(static_cast<double>(percent));
}

bool IsLow(size_t item, std::optional<int> percent)
{
    const AutoHuntOptions::CharacterItems& chosen = g_AutoHunt.options.character;
    // The threshold itself counts as low.
    return chosen.IsOn(item) && percent && *percent <= chosen.thresholds[item];
}

// What stands in the way for a moment only is no refusal: nothing is tried until it has gone.
bool MayUseItems()
{
    return !CUIItemWndBase::IsItemPicked() && !IsMounting() && !g_PendingItems.refill;
}

const ItemInstance* FindPetFeed(int petLevel)
{
    // Level 0 has no feed. Level 100 still takes variant 0, and 101 takes variant 1; the first
    // match in the bag wins.
    if (petLevel == 0)
        return nullptr;
    const int variant = petLevel > kHighPetLevel ? 1 : 0;
    for (const int slot : UsableBagSlots())
    {
        const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot);
        const ItemTableRow* row = item ? ItemTable::Find(item->itemId) : nullptr;
        if (row && row->kind == item_kind::kPetFeed && row->petVariant == variant)
            return item;
    }
    return nullptr;
}
}  // namespace

bool CAutoHunter::AutoUseItems(TimePoint now)
{
    const CMyPlayer& me = *g_pMyPlayer;
    // Outside the interval for items, so that the way home does not wait for a potion.
    GoHomeWhenFull(now);
    if (MayUseItems() && now - std::max(g_AutoHunt.lastItemUse, m_lastTry) > kUseInterval)
    {
        // What cannot even be asked for keeps its turn.
        const auto turns = std::pair(m_timedUse, m_secondsAtUse);
        // Choosing already moves the two timers saved above, so they are put back when the request
        // fails. The pet gets its turn only when the character needs nothing.
        const ItemInstance* item = ChooseItem(now);
        if ((item || (item = ChoosePetItem(now))) && !Use(*item, now))
            std::tie(m_timedUse, m_secondsAtUse) = turns;
    }
    // Rest lasts until health reaches the threshold of the first health item: at 70, a player with
    // 69 per cent goes on resting.
    const std::optional<int> health = Percent(me.GetHP(), me.GetMaxHP());
    return !me.m_bMeditating || !health || *health >= g_AutoHunt.options.character.thresholds[kHealth];
}

bool CAutoHunter::Use(const ItemInstance& item, TimePoint now)
{
    // Set even if the request fails, so that a failing item is not tried again in every step.
    m_lastTry = now;
    // One entry for each slot keeps the list from growing and lets the latest try count.
    std::erase_if(m_tries, [&](const Try& each) { return each.item.slot == item.slot; });
    m_tries.push_back({item, now});
    return UseItem(item);
}

const ItemInstance* CAutoHunter::FindReady(const ItemInstance& chosen, TimePoint now) const
{
    const ItemInstance* own = g_pMyPlayer->GetInvenItem(chosen.slot);
    // No answer is awaited here. An item that still equals its copy within 15 seconds of the try
    // is taken as refused, while one that has changed can be used again once the interval is over.
    const bool wasRefused = std::ranges::any_of(m_tries, [&](const Try& each) {
        return own && each.item == *own && now - each.time < kRestAfterRefusal;
    });
    return own && own->itemId == chosen.itemId && !wasRefused ? own : nullptr;
}

// Null also when it is switched off, not chosen, or an empty bottle.
const ItemInstance* CAutoHunter::FindUsable(size_t item, TimePoint now) const
{
    const AutoHuntOptions::CharacterItems& chosen = g_AutoHunt.options.character;
    // A bottle empties in the bag, without a word to whoever has chosen it.
    const ItemInstance* own = FindReady(chosen.items[item], now);
    const ItemTableRow* row = own ? ItemTable::Find(own->itemId) : nullptr;
    const bool isEmptyBottle = row && KindOf(row->kind).Is(item_trait::kBottle) && own->OptionU32(0) == 0;
    return chosen.IsOn(item) && row && !isEmptyBottle ? own : nullptr;
}

// The first that is due.
const ItemInstance* CAutoHunter::ChooseItem(TimePoint now)
{
    const CMyPlayer& me = *g_pMyPlayer;
    const std::optional<int> health = Percent(me.GetHP(), me.GetMaxHP());
    const std::optional<int> mana = Percent(me.GetMP(), me.GetMaxMP());
    const int gauge = GaugePercent();
    // An empty gauge is never hot, even with a threshold of 0.
    const bool isHot = gauge != 0 && gauge >= g_AutoHunt.options.character.thresholds[kCalming];

    // The order is the priority. A rule that is due but has nothing usable gives way to the next,
    // so plain health can stand in for kMoreHealth if it is low enough for both.
    const std::pair<size_t, bool> rules[] = {
        {kMoreHealth, IsLow(kMoreHealth, health)},
        {kCalming, isHot},
        {kMoreMana, IsLow(kMoreMana, mana)},
        {kHealth, IsLow(kHealth, health)},
        {kMana, IsLow(kMana, mana)},
    };
    for (const auto& [item, isDue] : rules)
        if (const ItemInstance* usable = isDue ? FindUsable(item, now) : nullptr)
            return usable;

    // The item is looked up first because IsTimeShort notes the time left when it says yes;
    // without an item that turn would be lost. The timed item below follows the same order.
    if (const ItemInstance* usable = FindUsable(kTime, now); usable && IsTimeShort())
        return usable;
    const ItemInstance* timed = FindUsable(kTimed, now);
    return timed && IsTimedItemDue(now) ? timed : nullptr;
}

// The server tells the time left only now and then, so that one item must do until it does.
bool CAutoHunter::IsTimeShort()
{
    const uint32_t left = g_AutoHunt.secondsLeft;
    // The exchange stands last so that only a short time is noted. With 7,200 seconds left, 8 per
    // cent, it says yes once and then no until another number arrives. Zero is never short.
    return left != 0 && IsLow(kTime, Percent(left, kFullTime)) && std::exchange(m_secondsAtUse, left) != left;
}

bool CAutoHunter::IsTimedItemDue(TimePoint now)
{
    const int minutes = g_AutoHunt.options.character.thresholds[kTimed];
    // The count starts when first asked, so the first use comes after a full interval: 5 minutes
    // mean 300 seconds from then.
    if (!m_timedUse)
        m_timedUse = now;
    if (minutes <= 0 || now - *m_timedUse < static_cast<float>(minutes) * kMinute)
        return false;
    m_timedUse = now;
    return true;
}

// The server may have to be asked again: not everybody may leave at any moment.
void CAutoHunter::GoHomeWhenFull(TimePoint now)
{
    // A usable calming item keeps the player here, since it can lower the gauge instead. Once this
    // no longer holds, the time is forgotten and the next full gauge asks at once.
    const bool isFull =
        GaugePercent() >= kFullGauge && g_AutoHunt.options.character.GoesHome() && !FindUsable(kCalming, now);
    if (!isFull)
        m_homeAskedAt.reset();
    else if (!m_homeAskedAt || now - *m_homeAskedAt > kRestAfterRefusal)
    {
        m_homeAskedAt = now;
        g_pUIHandler->GetChatMgr()->SendChat(ChatMode::Command, "/home");
    }
}

const ItemInstance* CAutoHunter::ChoosePetItem(TimePoint now) const
{
    const ItemInstance* own = g_pMyPlayer->GetInvenItem(item_slot::kPet);
    if (!g_OwnPet.isOut || !own)
        return nullptr;

    const ItemInstance& item = *own;
    const AutoHuntOptions::PetItems& chosen = g_AutoHunt.options.pet;
    const CPet* pet = g_pPetMgr ? g_pPetMgr->FindBySlot(0) : nullptr;
    // The gauges are read from the item, so they can be checked while riding even if no pet is
    // found.
    if (pet || g_pMyPlayer->IsRiding())
    {
        const auto percentOf = [&](PetGauge::Kind kind) {
            const PetGauge gauge = PetGauge::Of(item, kind);
            return Percent(gauge.now, gauge.most);
        };
        // The order must match flags, items and thresholds in the pet's options. Loyalty is
        // compared as it is, up to kFullCare, and not as a percentage.
        const std::optional<int> values[] = {percentOf(PetGauge::kHealth), percentOf(PetGauge::kMana),
                                             std::min(OwnPet::LoyaltyOf(item), OwnPet::kFullCare)};
        for (size_t i = 0; i < std::size(values); ++i)
        {
            // A threshold of 0 switches the place off, even for an empty gauge.
            const bool isDue = chosen.flags[i] && chosen.thresholds[i] > 0 && values[i] &&
                               *values[i] <= chosen.thresholds[i];
            if (const ItemInstance* ready = isDue ? FindReady(chosen.items[i], now) : nullptr)
                return ready;
        }
    }

    constexpr size_t kReviveFlag = 3;
    // Reached only when none of the three places gave an item. This flag has no chosen item: the
    // feed is searched in the bag by the pet's grade, then has to pass FindReady like the others.
    const ItemInstance* feed =
        chosen.flags[kReviveFlag] && g_pMyPlayer->IsPetItemIdle() ? FindPetFeed(item.grade) : nullptr;
    return feed ? FindReady(*feed, now) : nullptr;
}
