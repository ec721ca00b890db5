/*
 * Builds the zone's title, at most 63 bytes long, and empty while there is no current zone.
 */
#include "world/WorldChannel.h"

#include "base/CodePage.h"
#include "data/Texts.h"
#include "world/CurrentZone.h"

#include <fmt/format.h>

std::string GetZoneTitle()
{
    constexpr size_t kMaxLength = 63;
    constexpr int32_t kTextChannel = 534;

    const ZoneTableRow* zone = GetCurrentZone();
    const std::string& word = GetTableString(kTextChannel);
    std::string title = zone ? zone->name : "";
    // Channels count from 0 but are shown from 1, so channel 0 reads 1.
    if (zone && g_ZoneChannel && !word.empty())
        title += fmt::format(" ({}{})", word, *g_ZoneChannel + 1);
    return std::string(cp949::Cut(title, kMaxLength));
}
