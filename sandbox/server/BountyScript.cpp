// Prices on heads.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

// Sets a price on a name from the client's form, charges the character for it and sends the entry
// back, followed by the result. OnBounty keeps no list, so ShowBounties sends the same two entries
// each time and then opens the window.
enum BountySub : uint8_t
{
    kRegister = 1,
    kRegistered = 2,
    kBountyList = 3,
};

Body ListBounty(std::string_view name, int64_t amount)
{
    return Body(kBounty).U8(kBountyList).U8(1).Text(name).I64(amount);
}

// By the option: as much as the form says.
void OnBounty(Visit& visit, Fields& in)
{
    if (in.U8() != kRegister)
        return Unscripted(visit, in);
    const std::string name = in.Text();
    const bool isRaised = in.U8() != 0;
    constexpr int64_t kAmounts[] = {5'000'000, 1'000'000, 100'000};
    const uint8_t option = in.U8();
    if (option >= std::size(kAmounts))
        throw Fault("the form has no such option");
    const int64_t amount = kAmounts[option];
    // With the flag clear a quarter comes on top: option 1 is listed at 1,000,000 but costs
    // 1,250,000, and with the flag set it costs 1,000,000.
    const int64_t price = isRaised ? amount : amount + amount / 4;
    // This stands ahead of Pay, so a refusal neither charges nor lists.
    if (price > visit.character.money)
        return visit.Send(Body(kBounty).U8(kRegistered).U16(kTooDear));
    Pay(visit, price);
    visit.Send(ListBounty(name, amount));
    visit.Send(Body(kBounty).U8(kRegistered).U16(kDone));
}

}  // namespace

void ShowBounties(Visit& visit)
{
    constexpr uint8_t kOpenBounties = 24;
    constexpr uint8_t kWithForm = 0;
    visit.Send(ListBounty("Kang", 7'500'000));
    visit.Send(ListBounty("Mira", 1'200'000));
    visit.Send(Body(kNpc).U8(kOpenBounties).U8(kWithForm));
}

Script BountyScript()
{
    return {.answers = {{kBounty, OnBounty}}};
}

}  // namespace stand_in
