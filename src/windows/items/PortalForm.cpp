/*
 * Builds the form text that is sent when the player opens a portal page. Current gathers the
 * account, character, bag and server data into a plain record, and MakePortalForm turns that
 * record and a page key into text without touching any global state. ToNumber packs the server's
 * dotted address into the single number used there.
 */
#include "windows/items/PortalForm.h"

#include "net/GameSocket.h"
#include "settings/Account.h"
#include "windows/shell/WebAddress.h"
#include "world/Premium.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <fmt/ranges.h>

#include <charconv>

namespace
{
constexpr uint16_t kPortalEntitlement = 50;
constexpr int kHasEntitlement = 2;
constexpr std::string_view kSeparator = "\v";

// The first number is the lowest byte, and the whole is signed.
int32_t ToNumber(std::string_view address)
{
    constexpr int32_t kNone = -1;
    uint32_t number = 0;
    const char* next = address.data();
    const char* const end = next + address.size();
    for (unsigned shift = 0; shift < 32; shift += 8)
    {
        uint8_t byte = 0;
        // A dot is required before each number but the first.
        if (shift > 0 && (next == end || *next++ != '.'))
            return kNone;
        // Parsing into a byte makes anything above 255 an error.
        const auto [after, error] = std::from_chars(next, end, byte);
        if (error != std::errc())
            return kNone;
        number |= uint32_t{byte} << shift;
        next = after;
    }
    // Text after the fourth number makes the whole address invalid.
    return next == end ? static_cast<int32_t>(number) : kNone;
}
}  // namespace

PortalVisitor PortalVisitor::Current()
{
    // Without a connection the host is empty, which ToNumber turns into -1, and the port is 0.
    const CGameSocket* socket = CGameSocket::Current();
    return {.account = g_strAccount,
            .webKey = g_strWebKey,
            .character = g_pMyPlayer->GetName(),
            .serverGroup = g_byLoginGroup,
            .emptySlots = CountEmptyBagSlots(),
            .hasSecondEntitlement = g_Premium.secondEntitlement == kPortalEntitlement,
            .serverAddress = socket ? socket->Host() : "",
            .serverPort = socket ? socket->Port() : 0};
}

// The page key goes in twice, among the comma-separated parameters and as a field of its own. The
// server group is raised by one, so group 0 is sent as 1.
std::string MakePortalForm(const PortalVisitor& visitor, std::string_view pageKey,
                           std::optional<std::string_view> event)
{
    // The fourth is a state of the character that no page asks for.
    const std::string parameters =
        fmt::format("PO,{},{},0,{},NONE,{},NONE,{},{},{}", visitor.serverGroup + 1, visitor.character,
                    visitor.emptySlots, pageKey, visitor.hasSecondEntitlement ? kHasEntitlement : 0,
                    ToNumber(visitor.serverAddress), visitor.serverPort);
    std::string form = "pomac=";
    // The separator stands before the first field and after each one, the last included.
    form += kSeparator;
    for (const std::string_view field : {std::string_view(visitor.account), std::string_view(visitor.webKey),
                                         pageKey, std::string_view("1"), std::string_view(parameters)})
        form.append(EncodeFormValue(field)).append(kSeparator);
    // An event that is given but empty still adds its name; only a missing one adds nothing.
    if (event)
        form.append("&poevent=").append(EncodeFormValue(*event));
    return form;
}
