// The wars between the factions, and those of the guilds.

#include "base/CodeSet.h"
#include "packets/PacketFamilies.h"
#include "windows/maps/UIMuhanWarView.h"
#include "windows/maps/UITriWarScore.h"
#include "windows/maps/UIWarMap.h"
#include "windows/maps/UIZazaHome.h"
#include "windows/maps/UIZazaWarNotice.h"
#include "windows/shell/UIHandler.h"
#include "world/ZoneIds.h"
#include "world/player/MyPlayer.h"

namespace
{
// The first byte of a WarHome packet. RecvWarHome reads it and leaves the rest of the packet to
// one handler; a value without a case there changes nothing.
enum class WarSub : uint8_t
{
    Begins = 1,
    Status = 3,
    Aims = 4,
    SideRanking = 6,
    Event = 7,
    ResultTitle = 8,
    GuildRanking = 9,
    EndlessWarGuild = 10,
    EndlessWar = 11,
    EndlessWarZones = 12,
};

// Sent only when a war begins. RecvBeginning takes every value other than these two for a war
// between two sides, and a status packet carries no kind at all.
enum class WarKind : uint8_t
{
    Ore = 2,
    Endless = 3,
};

constexpr CodeSet kEndlessWarZones = {{145, 149}};

CUIZazaHome& Home()
{
    return *g_pUIHandler->GetUIZazaHome();
}

// ---- How the war stands

struct SideReport
{
    WarStatus::Side figures;
    // No value and an empty list differ: without a value the war map is left alone, while an empty
    // list is still passed to the map as a side that holds nothing.
    std::optional<std::vector<int32_t>> held;  // as NPC ids, where the war has a map
};

SideReport ReadSide(ByteReader& in)
{
    constexpr uint8_t kNoMap = 255;
    in.Text8();  // its name, which the client knows
    // The initialisers of a braced list are evaluated from left to right, so play, number and
    // score are read in the order of the packet. Reordering them would swap the figures.
    SideReport side{.figures = {.play = in.I32(), .number = in.I32(), .score = in.I32()}};
    // A count of 255 means that no list follows. With 0 the list is there but empty, and with 3 it
    // takes three ids of four bytes.
    if (const uint8_t count = in.U8(); count != kNoMap)
        side.held = in.Array<int32_t>(count);
    return side;
}

void ShowOnWarMap(const SideReport& first, const SideReport& second)
{
    CUIWarMap& map = *g_pUIHandler->GetUIWarMap();
    // Only the first side's list opens the window. Each side is marked on its own, so a list that
    // comes for one side alone is still shown.
    if (first.held)
    {
        if (!map.IsVisible())
            map.SetVisible(true);
        map.MarkHeldBy(CUIWarMap::Holder::Side1, *first.held);
    }
    if (second.held)
    {
        map.MarkHeldBy(CUIWarMap::Holder::Side2, *second.held);
        // This has to wait until both lists are marked, or it would run before the holdings of the
        // second side are known to the map.
        map.ClearUnreported();
    }
}

void RecvSides(ByteReader& in)
{
    const SideReport first = ReadSide(in);
    const SideReport second = ReadSide(in);
    const int32_t time = in.I32();
    // Both sides and the time are read before anything is shown, so a packet that is cut short
    // changes neither the map nor the home window.
    if (in.Failed())
        return;
    ShowOnWarMap(first, second);
    Home().Update({.sides = {first.figures, second.figures}, .time = time});
}

void RecvOre(ByteReader& in, bool anew)
{
    const int frame = in.U8();
    const int32_t score = in.I32();
    if (in.Failed())
        return;
    // A beginning opens the score afresh even if one is open already. A status opens it only if
    // there is none, as for a player who enters the zone in the middle of the war.
    if (anew || !Home().HasMineralScore())
        Home().ShowMineralScore();
    Home().UpdateMineralScore(frame, score);
}

void RecvEndlessWarTime(ByteReader& in)
{
    const int32_t time = in.I32();
    if (!in.Failed())
        Home().SetUnlimitedWarTime(time);
}

void RecvBeginning(ByteReader& in)
{
    const auto kind = in.Read<WarKind>();
    if (kind == WarKind::Ore)
        RecvOre(in, true);
    else if (kind == WarKind::Endless)
        RecvEndlessWarTime(in);
    else
        RecvSides(in);
    // The handlers above return nothing, but a failed read stays noted in the reader. Without this
    // second check a broken packet would still replace the start window with the fight window.
    if (in.Failed())
        return;
    Home().DestroyStartWindow();
    Home().ShowFightWindow();
}

void RecvStatus(ByteReader& in)
{
    // The packet does not say which war it is about, so the player's zone decides its layout. In
    // zone 147, for example, it is read as a single time, and in a zone of neither kind as the
    // report of two sides.
    const int zone = g_pMyPlayer->GetZoneId();
    if (zone == zone_id::kOreWar)
        RecvOre(in, false);
    else if (kEndlessWarZones.Holds(zone))
        RecvEndlessWarTime(in);
    else
        RecvSides(in);
}

void RecvAims(ByteReader& in)
{
    WarAims aims{.result = in.U8()};
    for (std::string& text : aims.texts)
        text = in.Text8();
    if (!in.Failed())
        Home().ShowStartWindow(aims);
}

void RecvEvent(ByteReader& in)
{
    const int32_t npcId = in.I32();
    const auto side = in.Read<CUIWarMap::Holder>();
    if (!in.Failed())
        g_pUIHandler->GetUIWarMap()->OnWarEvent(npcId, side);
}

// ---- Its end

CUIZazaWarEnd& OpenResult()
{
    // The windows of the running war go first, so that the result does not appear among them. Both
    // rankings come through here, and only after their packet has been read in full.
    g_pUIHandler->HideExisting<CUIZazaHome, CUIWarMap>();
    return Home().ShowResultWindow();
}

void RecvSideRanking(ByteReader& in)
{
    // The least that one fighter takes: 1 byte for the side and 4 each for damage and kills, which
    // leaves 1 for an empty name.
    constexpr size_t kFighterSize = 10;
    const uint8_t winner = in.U8();
    const int count = in.I16();
    // The count is signed, so a negative one is made 0 and gives an empty ranking instead of a
    // huge vector. CheckCount gets it together with the smallest record size before any memory is
    // taken.
    std::vector<CUIZazaWarEnd::Fighter> fighters(in.CheckCount(std::max(count, 0), kFighterSize));
    for (CUIZazaWarEnd::Fighter& fighter : fighters)
    {
        fighter.name = in.Text8();
        fighter.side = in.U8();
        fighter.damage = in.U32();
        fighter.kills = in.U32();
    }
    if (!in.Failed())
        OpenResult().ShowSideRanking(winner, fighters);
}

void RecvGuildRanking(ByteReader& in)
{
    constexpr size_t kGuildSize = 13;
    const std::string title = in.Text8();
    std::vector<CUIZazaWarEnd::Guild> guilds(in.CheckCount(in.U8(), kGuildSize));
    for (CUIZazaWarEnd::Guild& guild : guilds)
    {
        guild.name = in.Text8();
        for (uint32_t& value : guild.values)
            value = in.U32();
    }
    if (!in.Failed())
        OpenResult().ShowGuildRanking(title, std::move(guilds));
}

void RecvResultTitle(ByteReader& in)
{
    const std::string title = in.Text8();
    if (!in.Failed())
        Home().SetResultTitle(title);
}

// ---- The endless war of the guilds

UnlimitedWarRow ReadEndlessWarRow(ByteReader& in)
{
    const int32_t npcId = in.I32();
    return {npcId, in.Text8()};
}

void RecvEndlessWarGuild(ByteReader& in)
{
    const UnlimitedWarRow row = ReadEndlessWarRow(in);
    // The row is read first, whether or not the window is there. A missing window is not opened
    // for a single name; RecvEndlessWar brings the whole list.
    if (CUIMunpaUnLimitWar* window = Home().GetMunpaUnLimitWar(); window && !in.Failed())
        window->SetGuildName(row.npcId, row.guild);
}

void RecvEndlessWar(ByteReader& in)
{
    // The packet has no count: it must hold exactly as many rows as the window shows. If it ends
    // sooner, the reader fails and none of them is shown.
    std::vector<UnlimitedWarRow> rows(CUIMunpaUnLimitWar::kRowCount);
    for (UnlimitedWarRow& row : rows)
        row = ReadEndlessWarRow(in);
    if (!in.Failed())
        Home().ShowUnlimitedWar(rows);
}

void RecvEndlessWarZones(ByteReader& in)
{
    std::array<CUIMuhanWarView::Zone, CUIMuhanWarView::kRowCount> zones;
    for (CUIMuhanWarView::Zone& zone : zones)
    {
        zone.zoneId = in.U8();
        zone.guild = in.Text8();
    }
    // The zones also come without a count, so the array is complete only if no read has failed.
    // Until that is certain the window keeps its old rows and stays as it is.
    if (in.Failed())
        return;
    g_pUIHandler->GetUIMuhanWarView()->SetZones(zones);
    g_pUIHandler->GetUIMuhanWarView()->SetVisible(true);
}

void RecvWarHome(ByteReader& in)
{
    switch (in.Read<WarSub>())
    {
    case WarSub::Begins: return RecvBeginning(in);
    case WarSub::Status: return RecvStatus(in);
    case WarSub::Aims: return RecvAims(in);
    case WarSub::SideRanking: return RecvSideRanking(in);
    case WarSub::Event: return RecvEvent(in);
    case WarSub::ResultTitle: return RecvResultTitle(in);
    case WarSub::GuildRanking: return RecvGuildRanking(in);
    case WarSub::EndlessWarGuild: return RecvEndlessWarGuild(in);
    case WarSub::EndlessWar: return RecvEndlessWar(in);
    case WarSub::EndlessWarZones: return RecvEndlessWarZones(in);
    }
}

// ---- The war of three guilds, and the notice of the war for ore

void RecvTriWarScore(ByteReader& in)
{
    constexpr uint8_t kScores = 16;
    // The count must be exactly 16. With any other, even 0, the rest of the packet is not read and
    // the window stays as it was.
    if (in.U8() != kScores)
        return;

    CUITriWarScore::Scores scores;
    for (CUITriWarScore::Score& score : scores)
    {
        score.guildId = in.I32();
        score.score = in.I32();
    }
    const uint32_t seconds = in.U32();
    if (in.Failed())
        return;
    CUITriWarScore& window = *g_pUIHandler->GetUITriWarScore();
    window.SetScores(scores);
    window.SetTime(seconds);
    window.SetVisible(true);
}

void RecvWarNotice(ByteReader& in)
{
    const int32_t side = in.I32();
    const std::string guild = in.Text8();
    // These two bytes are not used but must be there: the check below also covers them, so a
    // packet that ends after the name gives no notice.
    in.Skip(2);
    if (!in.Failed())
        g_pUIHandler->GetUIZazaWarNotice()->SetNotice(side, guild);
}
}  // namespace

PacketRows FactionWarPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::WarHome, RecvWarHome},
        {Command::TriWarScore, RecvTriWarScore},
        {Command::WarNotice, RecvWarNotice},
    };
    return kRows;
}
