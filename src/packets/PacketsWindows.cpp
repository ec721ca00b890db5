/*
 * Turns server packets about the auction house, the world map, fields and renaming into calls on
 * the windows they concern. WindowPackets pairs each command with its handler. The world map and
 * rename handlers read a sub code and branch on it, while auction packets go unread to the window
 * that parses them. The rename path splits again, into checks of a wished name and renames that
 * are done.
 */
#include "net/commands/RenameCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "windows/crafting/UIItemChangeName.h"
#include "windows/items/UIAuctionHouse.h"
#include "windows/maps/UIMap.h"
#include "windows/shell/UIAlramMsg.h"
#include "windows/shell/UIFieldSelect.h"
#include "windows/shell/UIHandler.h"
#include "world/OwnGuild.h"
#include "world/player/MyPlayer.h"

namespace
{

enum class WorldMapSub : uint8_t
{
    Open = 1,
    Message = 3,
};

void OnRenamed(ByteReader& in, RenameSub sub)
{
    const uint16_t result = in.U16();
    if (in.Failed())
        return;
    // A refused rename ends here: the name window closes, and the id and names are read only after
    // an accepted result.
    if (!AcceptResult(result))
        return g_pUIHandler->HideExisting<CUIItemChangeName>();

    const int32_t id = in.I32();
    const std::string oldName = in.Text8();
    const std::string newName = in.Text8();
    if (in.Failed())
        return;

    // Others' new names come too, while the player may be typing one.
    if (id == (sub == RenameSub::Character ? g_pMyPlayer->GetTID() : g_OwnGuild.id))
        g_pUIHandler->HideExisting<CUIItemChangeName>();
    // A guild rename has no use for oldName, which is read in both cases because it lies before
    // newName in the packet.
    if (sub == RenameSub::Character)
        g_pUIHandler->OnCharacterRenamed(id, oldName, newName);
    else
        g_pUIHandler->OnGuildRenamed(id, newName);
}

void RecvAuctionHouse(ByteReader& in)
{
    g_pUIHandler->GetUIAuctionHouse()->OnAuctionPacket(in);
}

void RecvAuctionAlarm(ByteReader& in)
{
    g_pUIHandler->GetUIAlramMsg()->OnAuctionAlarm(in);
}

void RecvWorldMap(ByteReader& in)
{
    const auto sub = in.Read<WorldMapSub>();
    if (sub == WorldMapSub::Open)
        g_pUIHandler->ShowWorldMap();
    else if (sub == WorldMapSub::Message)
        ReadResult(in);
}

void RecvField(ByteReader& in)
{
    in.Skip(1);
    const int number = in.U8();
    if (in.Failed())
        return;

    g_pUIHandler->Get<CUIFieldSelect>()->OnEntered(number);
    g_pUIHandler->GetUIMap()->ShowZoneTitle();
}

void OnNameChecked(ByteReader& in)
{
    CUIItemChangeName& window = *g_pUIHandler->GetUIItemChangeName();
    if (ReadResult(in))
        window.OnNameIsFree();
    else
        window.OnRefused();
}

void RecvRename(ByteReader& in)
{
    // The two check codes carry only a result, the other two a finished rename with id and names.
    // Any other code is dropped.
    const auto sub = in.Read<RenameSub>();
    if (sub == RenameSub::Character || sub == RenameSub::Guild)
        OnRenamed(in, sub);
    else if (sub == RenameSub::CheckCharacter || sub == RenameSub::CheckGuild)
        OnNameChecked(in);
}
}  // namespace

PacketRows WindowPackets()
{
    // Static, so the rows outlive the call whatever PacketRows keeps of them.
    static constexpr PacketRow kRows[] = {
        {Command::AuctionHouse, RecvAuctionHouse},
        {Command::AuctionAlarm, RecvAuctionAlarm},
        {Command::WorldMap, RecvWorldMap},
        {Command::Field, RecvField},
        {Command::Rename, RecvRename},
    };
    return kRows;
}
