#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// What the portal is told of the player who opens one of its pages.
struct PortalVisitor
{
    std::string account;
    std::string webKey;
    std::string character;
    int serverGroup = 0;  // counted from 0
    int emptySlots = 0;
    bool hasSecondEntitlement = false;
    std::string serverAddress;  // as four numbers; the portal is told -1 for any other
    int serverPort = 0;

    static PortalVisitor Current();
};

// The form data that goes to the portal's page. It holds the player's web key, so no log may show it.
std::string MakePortalForm(const PortalVisitor& visitor, std::string_view pageKey,
                           std::optional<std::string_view> event = {});
