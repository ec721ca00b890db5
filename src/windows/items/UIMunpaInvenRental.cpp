/*
 * Offers a guild storehouse for rent and sends the request when the player agrees. FindOffer picks
 * the offer from the guild's power and the player's rank, and Open shows it and keeps its price.
 * Rent looks for the offer once more and sends only if the price is still the one on show, because
 * the request itself names no price.
 */
#include "windows/items/UIMunpaInvenRental.h"

#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/GuildCommands.h"
#include "ui/ChildBinder.h"
#include "windows/community/GuildMembers.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/Money.h"
#include "world/OwnGuild.h"

namespace
{
constexpr int32_t kTableTextFirstTitle = 469;
constexpr int32_t kTableTextFirstRule = 474;
constexpr int32_t kTableTextFirstContents = 479;

constexpr int32_t kMessageGuildTooWeak = 8080;

struct Offer
{
    uint32_t fromPower;
    int32_t gradeTableText;
    int64_t price;
};
// Sorted from the highest threshold down, because the first one that the guild reaches is taken. A
// power of 1'500'000 misses 10'000'000 but reaches 1'000'000, which costs 80'000'000; a power of
// 999 reaches none. In rising order every guild from 1'000 up would get the cheapest offer.
constexpr Offer kOffers[] = {
    {10'000'000, 362, 100'000'000}, {1'000'000, 361, 80'000'000}, {1'000, 360, 50'000'000}};

// Null, with a message, for those who may not rent.
const Offer* FindOffer()
{
    const auto* const offer =
        std::ranges::find_if(kOffers, [](const Offer& grade) { return g_OwnGuild.power >= grade.fromPower; });
    if (IsGuildOfficial() && offer != std::end(kOffers))
        return offer;
    // The rank counts before the power: a member without office is told about that, even if the
    // guild is too weak as well.
    Refuse(IsGuildOfficial() ? kMessageGuildTooWeak : kMessageOfficialsOnly);
    return nullptr;
}
}  // namespace

bool CUIMunpaInvenRental::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMunpaInvenRental");
    // The texts of a group have consecutive numbers: the titles take 469 to 473, the rules 474 to
    // 478 and the contents 479 to 481.
    const auto fill = [](const auto& texts, int32_t id) {
        for (CJ8UIString* text : texts)
            text->SetString(GetTableString(id++));
    };
    fill(bind.Texts<5>("Text_Title_%d"), kTableTextFirstTitle);
    fill(bind.Texts<5>("Text_Rule_%d"), kTableTextFirstRule);
    fill(bind.Texts<3>("Text_Contens_%d"), kTableTextFirstContents);
    m_guild = bind.Text("Text_MunpaName").Caption("");
    m_grade = bind.Text("Text_Grade").Caption("");
    m_cost = bind.Text("Text_Cost").Caption("");
    m_yes = bind.Button("Button_OK").Caption(GetUIString(kTextOk)).OnClick([this] { Rent(); });
    bind.Button("Button_Cancel").Caption(GetUIString(kTextCancel)).OnClick([this] { SetVisible(false); });
    return true;
}

void CUIMunpaInvenRental::Open()
{
    const Offer* offer = FindOffer();
    if (!offer)
        return SetVisible(false);

    m_price = offer->price;
    m_guild->SetString(g_OwnGuild.name);
    m_grade->SetString(GetTableString(offer->gradeTableText));
    m_cost->SetString(FormatMoney(offer->price));
    SetVisible(true);
}

// The player or the guild may have changed since the offer was made.
void CUIMunpaInvenRental::Rent()
{
    const Offer* offer = FindOffer();
    // Shows the new price and sends nothing, so the player has to agree again. This happens when
    // the power passes 1'000'000 and the price goes from 50'000'000 to 80'000'000.
    if (offer && offer->price != m_price)
        return Open();
    if (offer)
        Send(Request(Command::Guild, GuildSub::RentStorage));
    SetVisible(false);
}
