// The lock of items, and the basket from which what was thrown away can be taken back.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

constexpr uint8_t kLocked = 4;

enum LockSub : uint8_t
{
    kLock = 1,
    kRelease = 2,
    kChangePassword = 6,
    kClearPassword = 7,
};

enum BasketSub : uint8_t
{
    kTakeBack = 3,
    kContents = 4,
    kClear = 5,
};

void SetStates(Visit& visit, const std::vector<uint16_t>& slots, uint8_t state)
{
    for (const uint16_t slot : slots)
    {
        const auto item = visit.character.items.find(slot);
        if (item == visit.character.items.end())
            throw Fault("an empty slot is locked or released");
        item->second.state = state;
        ShowSlot(visit, slot);
    }
}

void OnLock(Visit& visit, Fields& in)
{
    std::string& password = visit.character.lockPassword;
    const uint8_t sub = in.U8();
    if (OnStorehouseLock(visit, sub, in))
        return;
    const bool isFirst = sub == kLock && in.U8() == 0;
    std::vector<uint16_t> slots(sub == kLock || sub == kRelease ? in.U8() : 0);
    for (uint16_t& slot : slots)
        slot = in.U16();
    const std::string typed = in.Text();
    const std::string next = sub == kChangePassword ? in.Text() : isFirst ? typed : password;

    const bool accepted = (isFirst && password.empty()) || typed == password;
    if (accepted)
    {
        password = sub == kClearPassword ? "" : next;
        SetStates(visit, slots, sub == kLock ? kLocked : 0);
    }
    visit.Send(Body(kItemLock).U8(sub).U16(accepted ? kDone : kWrongPassword));
}

void ShowBasket(Visit& visit)
{
    const std::vector<Item>& basket = visit.character.basket;
    Body body = Body(kBasket).U8(kContents).U8(static_cast<uint8_t>(basket.size()));
    uint16_t cell = 0;
    for (const Item& item : basket)
        PutItem(body, cell++, item);
    visit.Send(body);
}

void TakeBack(Visit& visit, Fields& in)
{
    constexpr int64_t kFee = 1'000'000;
    const int32_t id = in.I32();
    const uint8_t cell = in.U8();
    const uint16_t slot = in.U16();
    std::vector<Item>& basket = visit.character.basket;
    if (cell >= basket.size() || basket[cell].id != id)
        throw Fault("the basket has no such item there");
    if (visit.character.items.contains(slot))
        throw Refusal(kPlaceTaken);
    Pay(visit, kFee);

    visit.character.items[slot] = basket[cell];
    basket.erase(basket.begin() + cell);
    ShowSlot(visit, slot);
    visit.Send(Body(kBasket).U8(kTakeBack).U16(kDone).U8(cell));
    ShowBasket(visit);
}

void OnBasket(Visit& visit, Fields& in)
{
    switch (const uint8_t sub = in.U8())
    {
    case kTakeBack: return TakeBack(visit, in);
    case kContents: return ShowBasket(visit);
    case kClear: visit.character.basket.clear(); return visit.Send(Body(kBasket).U8(sub).U16(kDone));
    default: return OnSoldItems(visit, sub, in);
    }
}

}  // namespace

void ThrowIntoBasket(Visit& visit, uint16_t slot)
{
    constexpr size_t kCells = 12;
    const auto item = visit.character.items.find(slot);
    if (item == visit.character.items.end())
        throw Fault("an empty slot is thrown away");
    std::vector<Item>& basket = visit.character.basket;
    if (basket.size() == kCells)
        basket.erase(basket.begin());
    basket.push_back(item->second);
    Take(visit, slot, item->second.count);
    ShowBasket(visit);
}

Script SafekeepingScript()
{
    return {.answers = {{kItemLock, OnLock}, {kBasket, OnBasket}}};
}

}  // namespace stand_in
