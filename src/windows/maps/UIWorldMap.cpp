/*
 * Runs the world map in two views, the world with its zone images and a single zone over it;
 * whether m_image is visible decides which is active. In MouseProc the images are refreshed first,
 * because the tooltips and Press read which of them is lit. A press opens or closes a zone or, in
 * warp mode, starts a journey: RequestWarp asks the server, OnWarpReply puts the price to the
 * player, and only a yes sends the confirmation. Tick fades the world, pulses the mode image and
 * can close the window.
 */
#include "windows/maps/UIWorldMap.h"

#include "data/Texts.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "net/PacketFields.h"
#include "net/commands/SessionCommands.h"
#include "settings/Account.h"
#include "ui/ChildBinder.h"
#include "ui/J8UITooltip.h"
#include "ui/Question.h"
#include "windows/chat/ChatMgr.h"
#include "windows/maps/MapArrow.h"
#include "windows/maps/WarpRules.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "world/CurrentZone.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

#include <algorithm>

namespace
{
constexpr std::string_view kUnknownPicture = "UI\\DXT\\map_question.dxt";
constexpr MapArrowLook kArrow{.tip = 0xFFFFFF00, .back = 0xFF2C64F8, .wingTips = 0xFFC8F08C};

constexpr int32_t kTextLevel = 7;
constexpr int32_t kTextPrice = 511;
constexpr int32_t kTextsWar[] = {545, 546};
constexpr int32_t kTextNoLevel = 557;
constexpr int32_t kTextsGameMode[] = {921, 922};
constexpr int32_t kMessageAskWarp = 50072;
constexpr int32_t kMessageAskOtherWarp = 53214;

constexpr int kLastZone = 254;
// An image that the two sides share.
constexpr int32_t kSharedImage = 14;
constexpr int32_t kSecondSidesZone = 15;
constexpr int32_t kWarZones[] = {233, 241, 242, 249, 250};

constexpr uint8_t kHoveredAlpha = 255;
constexpr uint8_t kPlainAlpha = 150;
constexpr float kWorldAlpha = 250;
constexpr float kWorldAlphaBehindZone = 100;
constexpr float kDarkestBlink = 100;
// A second.
constexpr float kFadeRate = 300;
constexpr float kBlinkRate = 240;
constexpr Color kDimWorld = 0xFF2F2E2D;

// The second byte of Command::WorldMap.
constexpr uint8_t kConfirmWarp = 2;

// Image 14 stands for zone 15 when the player's faction is kEvil and for zone 14 otherwise; other
// images carry their own zone id.
int32_t ZoneOfImage(int32_t imageZoneId)
{
    return imageZoneId == kSharedImage && g_pMyPlayer->m_byFaction == faction::kEvil ? kSecondSidesZone
                                                                                     : imageZoneId;
}

// Depends on the order of the GMMode values: modes that come after Untargetable do not count.
bool IsStaff()
{
    return g_pMyPlayer->m_byGMMode != GMMode::None && g_pMyPlayer->m_byGMMode <= GMMode::Untargetable;
}

bool IsWalkable(Point place)
{
    return g_pTerrain && (g_pTerrain->GetTileFlags(CJ8TileMap::IndexOf(static_cast<float>(place.x)),
                                                   CJ8TileMap::IndexOf(static_cast<float>(place.y))) &
                          tile_flag::kWalkable);
}
}  // namespace

bool CUIWorldMap::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    m_zones.clear();
    for (int id = 1; id <= kLastZone; ++id)
    {
        CJ8UIBase* lit = GetChildByID(fmt::format("Image_{}", id));
        CJ8UIBase* plain = GetChildByID(fmt::format("Image2_{}", id));
        for (CJ8UIBase* image : {lit, plain})
            if (image)
                image->SetVisible(false);
        if (lit || plain)
            m_zones.push_back({id, lit, plain});
    }

    const ChildBinder bind = ChildBinder(*this, "CUIWorldMap").Optional();
    bind.Button("Button_Exit").OnClick([this] {
        // SetVisible does not touch the mode, so leaving by the button must end it here.
        m_warpMode = false;
        SetVisible(false);
    });
    m_image = bind.Image("Image3_Zone").Hide();
    m_world = bind.Image("Image_Main");
    m_warImages = bind.Controls<2>("Image_War%d");
    m_modeImages = bind.Images<4>("Image_GameMode_%d").Hide();
    m_modeAreas = bind.Controls<2>("Area_GameMode_%d").Hide();
    for (size_t i = 0; i < m_modeAreas.size(); ++i)
        m_modeAreas[i]->SetTooltipText(GetUIString(kTextsGameMode[i]));
    return true;
}

void CUIWorldMap::SetVisible(bool visible)
{
    if (visible && g_pUITooltip)
        g_pUITooltip->SetVisible(false);
    // Runs on showing as well as hiding, so the window opens on the world and not on the zone
    // viewed last.
    CloseZone();
    ZoneMapWnd::SetVisible(visible);
}

void CUIWorldMap::SetWarpMode(bool on)
{
    m_warpMode = on;
    if (on)
        SetGameMode(m_linkedZones);  // shows the switch, which can be pressed now
}

// ---- The world

int32_t CUIWorldMap::DestinationOf(int32_t imageZoneId) const
{
    const ZoneTableRow* row = ZoneTable::Find(imageZoneId);
    // A linked zone goes before the faction's: for a kEvil player image 14 leads to zone 14's
    // linkedZone in linked mode, and to zone 15 if that is 0 or the mode is off.
    return m_linkedZones && row && row->linkedZone != 0 ? row->linkedZone : ZoneOfImage(imageZoneId);
}

void CUIWorldMap::UpdateZoneImage(const ZoneImage& image, Point point) const
{
    const ZoneTableRow* here = GetCurrentZone();
    const ZoneTableRow* zone = ZoneTable::Find(image.zoneId);
    if (!here || !zone || !image.plain)
        return;

    // In an ordinary zone the player is found by the image's own zone, in a contested one by the
    // zone linked to it, whatever mode is chosen.
    const bool isHere = (here->zoneType == ZoneType::Ordinary && ZoneOfImage(image.zoneId) == here->id) ||
                        (here->zoneType == ZoneType::Contested && zone->linkedZone == here->id);
    // Linked mode drops images without a counterpart, except the one where the player is.
    const bool exists = isHere || !m_linkedZones || zone->linkedZone != 0;
    const bool isHovered = image.plain->IsIn(point);
    image.plain->SetAlpha(isHovered ? kHoveredAlpha : kPlainAlpha);
    const bool isLit = image.lit && exists && (isHere || isHovered);
    if (image.lit)
        image.lit->SetVisible(isLit);
    // The two images take turns: the plain one hides while the lit one shows.
    image.plain->SetVisible(exists && !isLit);
}

void CUIWorldMap::ShowZoneTooltip(const ZoneImage& image) const
{
    // The levels come from the image's own zone, the name and the price from the destination,
    // which can differ in linked mode.
    const ZoneTableRow* zone = ZoneTable::Find(ZoneOfImage(image.zoneId));
    const ZoneTableRow* destination = ZoneTable::Find(DestinationOf(image.zoneId));
    if (!zone || !destination || destination->name.empty())
        return;

    const std::string& level = GetUIString(kTextLevel);
    g_pUITooltip->Clear();
    g_pUITooltip->SetLine(0, destination->name);
    g_pUITooltip->SetLine(1, zone->level != 0
                                 ? fmt::format("{} : {} ~ {}", level, zone->level, zone->maxLevel)
                                 : fmt::format("{} : {}", level, GetUIString(kTextNoLevel)));
    if (m_warpMode)
        g_pUITooltip->SetLine(
            2, fmt::format("{} : {}", GetUIString(kTextPrice), FormatMoney(GetWarpCost(*destination))));
    g_pUITooltip->SetPos(image.plain->GetPos());
}

void CUIWorldMap::ShowWarTooltip(Point point) const
{
    if (std::ranges::none_of(m_warImages, [point](const CJ8UIBase* image) { return image->IsIn(point); }))
        return;

    constexpr std::string_view kBlank = "     ";
    g_pUITooltip->Clear();
    g_pUITooltip->SetLine(0, kBlank);
    g_pUITooltip->SetLine(1, GetUIString(kTextsWar[m_warImages[0]->IsVisible() ? 0 : 1]));
    g_pUITooltip->SetLine(2, kBlank);
    g_pUITooltip->SetPos(m_warImages[1]->GetPos());
}

MouseResult CUIWorldMap::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    for (const ZoneImage& image : m_zones)
        UpdateZoneImage(image, point);

    const bool pressed = (flags & mouse::kLeftPress) != 0;
    // PointAt goes before Press, which may close the zone that it reads from.
    if (IsZoneShown())
        PointAt(point, pressed);
    else
    {
        // UpdateZoneImage lights an image only if there is a plain one; this test and the
        // tooltip's position both rely on that.
        for (const ZoneImage& image : m_zones)
            if (image.lit && image.lit->IsVisible() && (image.lit->IsIn(point) || image.plain->IsIn(point)))
                ShowZoneTooltip(image);
        ShowWarTooltip(point);
    }
    if (pressed)
        Press(point);
    return ZoneMapWnd::MouseProc(flags, point, previous);
}

void CUIWorldMap::Press(Point point)
{
    if (!IsZoneShown())
        PressSwitch(point);
    const auto pressed = std::ranges::find_if(m_zones, [&](const ZoneImage& image) {
        // In warp mode the image must be lit, which rules out zones without a counterpart. When
        // only looking around, the area of a hidden lit image counts too.
        return image.lit && image.lit->IsIn(point) && (!m_warpMode || image.lit->IsVisible());
    });
    if (!m_warpMode)
    {
        // With a zone open, a press only goes back to the world, even over another zone's image.
        if (IsZoneShown())
            CloseZone();
        else if (pressed != m_zones.end())
            OpenZone(ZoneOfImage(pressed->zoneId));
        return;
    }

    if (pressed != m_zones.end())
        RequestWarp(DestinationOf(pressed->zoneId));
}

// Once it has been shown for a journey it stays, and so does what was chosen.
void CUIWorldMap::PressSwitch(Point point)
{
    // The bool serves as index: area 0 turns linked zones off, area 1 turns them on. Both stay
    // hidden until the first SetGameMode.
    for (const bool linkedZones : {false, true})
        if (const CJ8UIBase* area = m_modeAreas[linkedZones]; area->IsVisible() && area->IsIn(point))
            SetGameMode(linkedZones);
}

// ---- Journeys

void CUIWorldMap::RequestWarp(int32_t zoneId)
{
    EndQuestions();  // about the zone before
    const ZoneTableRow* zone = ZoneTable::Find(zoneId);
    // One request at a time. Staff skip MayWarpTo, even for a zone the table lacks.
    if (!m_request && (IsStaff() || (zone && MayWarpTo(*zone))))
        m_request.Send(Request(Command::ZoneEntry, ZoneEntrySub::Area).U8(static_cast<uint8_t>(zoneId)));
}

void CUIWorldMap::OnWarpReply(uint8_t zoneId, uint8_t flag)
{
    // Ended before the checks, so that a reply that is then ignored does not block the next
    // request.
    m_request.End();
    const ZoneTableRow* zone = ZoneTable::Find(zoneId);
    // The player may have closed the map before the answer came.
    if (!zone || !IsVisible())
        return;

    AskYesNo(*this, flag == 0 ? kMessageAskWarp : kMessageAskOtherWarp, FormatMoney(GetWarpCost(*zone)),
             [this, zoneId] {
                 Send(Request(Command::WorldMap, kConfirmWarp).U8(zoneId));
                 SetVisible(false);
             });
}

void CUIWorldMap::SetGameMode(bool linkedZones)
{
    m_linkedZones = linkedZones;
    // Images 1 and 2 belong to linked mode, 0 and 3 to the other.
    for (size_t i = 0; i < m_modeImages.size(); ++i)
        m_modeImages[i]->SetVisible((i == 1 || i == 2) == linkedZones);
    for (CJ8UIBase* area : m_modeAreas)
        area->SetVisible(true);
    m_world->SetColor(linkedZones ? kDimWorld : kWhite);
}

// ---- One zone

bool CUIWorldMap::IsZoneShown() const
{
    return m_image->IsVisible();
}

bool CUIWorldMap::ShowsOwnHouse() const
{
    return IsZoneShown() && m_zoneId == g_iEnterZoneID;
}

void CUIWorldMap::OpenZone(int32_t zoneId)
{
    const ZoneTableRow* zone = ZoneTable::Find(zoneId);
    if (!zone)
        return;

    const auto side = static_cast<float>(GetMapSide(*zone));
    m_worldSize = {side, side};
    ShowZone(*zone, kUnknownPicture);
    m_image->SetVisible(true);
    if (g_pUITooltip)
        g_pUITooltip->Clear();
}

void CUIWorldMap::CloseZone()
{
    m_image->SetVisible(false);
    for (const MapMark& mark : m_marks)
        mark.icon->SetVisible(false);
    if (m_houseIcon)
        m_houseIcon->SetVisible(false);
}

void CUIWorldMap::PointAt(Point point, bool pressed)
{
    const ZoneTableRow* zone = ZoneTable::Find(m_zoneId);
    if (g_pMyPlayer->m_byGMMode != GMMode::Invisible || !zone || !m_image->IsIn(point))
        return;

    const Point place = MapToWorld(point, GetMapSide(*zone));
    g_pUITooltip->ShowFor(*m_image, fmt::format("[X:{:.1f}],[Y:{:.1f}]", static_cast<float>(place.x),
                                                static_cast<float>(place.y)));
    if (!pressed)
        return;
    // The walkability test reads the loaded terrain, so it applies only to the current zone; a
    // place in another zone is sent without it.
    const bool isHere = m_zoneId == g_iEnterZoneID;
    if (isHere && !IsWalkable(place))
        return;
    g_pUIHandler->GetChatMgr()->SendChat(
        ChatMode::Command, isHere ? fmt::format("/warp {} {}", place.x, place.y)
                                  : fmt::format("/warpzone {} {} {}", m_zoneId, place.x, place.y));
}

// ---- Each frame

void CUIWorldMap::Tick()
{
    if (!IsVisible())
        return;
    // Whoever sets off has changed his mind about the journey.
    if (m_warpMode && g_pMyPlayer->IsBusy())
        return SetVisible(false);

    // From 250 at 300 a second, the world reaches 100 after half a second. Closing the zone brings
    // it back at once.
    m_worldAlpha = IsZoneShown() ? std::max(m_worldAlpha - kFadeRate * g_fFrameTime, kWorldAlphaBehindZone)
                                 : kWorldAlpha;
    m_world->SetAlpha(static_cast<uint8_t>(m_worldAlpha));
    TickGameMode();

    const bool atWar = std::ranges::count(kWarZones, g_iEnterZoneID) > 0;
    // Exactly one of the two is switched on; ShowWarTooltip reads the first to choose its text.
    m_warImages[0]->SetVisible(atWar);
    m_warImages[1]->SetVisible(!atWar);
    ZoneMapWnd::Tick();
}

// In warp mode the mode's lit image pulses.
void CUIWorldMap::TickGameMode()
{
    // In warp mode the level falls from 255 to 100 in about 0.65 seconds and jumps back. Otherwise
    // it stays at 255, which makes the colour below plain white.
    m_blinkLevel -= kBlinkRate * g_fFrameTime;
    if (!m_warpMode || m_blinkLevel < kDarkestBlink)
        m_blinkLevel = 255;
    const auto level = static_cast<Color>(m_blinkLevel);
    // Red and green follow the level while alpha and blue stay full: 100 is 0x64 and gives
    // 0xFF6464FF, so the image pulses from white to blue.
    const Color color = 0xFF0000FF | level << 16 | level << 8;
    m_modeImages[1]->SetColor(m_linkedZones ? color : kWhite);
    m_modeImages[3]->SetColor(m_linkedZones ? kWhite : color);
}

void CUIWorldMap::Render()
{
    if (!IsVisible())
        return;

    ZoneMapWnd::Render();
    // Drawn after the base class so that the arrow lies on top, and only on the map of the zone
    // the player is in.
    if (IsZoneShown() && m_zoneId == g_iEnterZoneID)
        DrawArrow(g_pMyPlayer->GetPosition(), g_pMyPlayer->GetYaw(), kArrow);
}
