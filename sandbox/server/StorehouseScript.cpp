// The storehouse of a guild.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

constexpr uint8_t kContents = 15;
constexpr size_t kTitleSize = 20;

}  // namespace

void OpenStorehouse(Visit& visit)
{
    if (!visit.character.guild)
        return visit.Send(Body(kGuild).U8(kContents).U16(kRefused));
    const Guild& guild = *visit.character.guild;
    Body body = Body(kGuild).U8(kContents).U16(kDone).I32(guild.id).I32(0);
    body.U16(static_cast<uint16_t>(guild.storehouse.size()));
    for (const auto& [slot, item] : guild.storehouse)
        PutItem(body, slot, item);
    visit.Send(body.Zeros(kTitleSize));
}

void OnStorehouse(Visit& visit, uint8_t sub, Fields& in)
{
    if (sub != kContents)
        return Unscripted(visit, in);
    OpenStorehouse(visit);
}

}  // namespace stand_in
