/*
 * Runs the large zone map, on which a click sends the player walking. SetWorldSize loads the
 * picture, texts and monster list for a zone, and SetVisible(true) refreshes what may have changed
 * while the window was hidden. MouseProc passes a press on the free part of the picture to WalkTo,
 * which records the target that Render later draws as a cross. PlaceMembers and WalkTo both rely
 * on ListMembers giving the same order, since a member's index also picks the mark.
 */
#include "windows/maps/UIMapMax.h"

#include "base/CodePage.h"
#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "engine/core/ScreenDraw.h"
#include "ui/ChildBinder.h"
#include "ui/J8UITree.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemIcon.h"
#include "windows/maps/MapArrow.h"
#include "windows/shell/UIGameInfo.h"
#include "world/AutoHunt.h"
#include "world/CurrentZone.h"
#include "world/Dungeon.h"
#include "world/Party.h"
#include "world/WorldChannel.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/movement/GridCell.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr std::string_view kUnknownPicture = "UI\\DXT\\map_question.dxt";
constexpr int32_t kTextHelp = 227;
constexpr size_t kMaxTextLength = 49;

constexpr int kOpacityStep = 20;
constexpr int kLeastOpacity = 50;

std::string_view DescriptionOf(const std::string& text)
{
    // The table's word for no text, in either case, counts as empty. The result may point into the
    // argument, which must therefore outlive it.
    return text == "null" || text == "NULL" ? std::string_view{} : cp949::Cut(text, kMaxTextLength);
}

struct Member
{
    std::string name;
    Vector3 position;
};

// The others of the dungeon party, or else of the party, as far as it is known where they are.
std::vector<Member> ListMembers()
{
    std::vector<Member> members;
    // A dungeon party replaces the ordinary one even if none of its members can be found. Its
    // positions come from the players known to the client, so a member without one is left out.
    if (g_Dungeon.HasParty())
    {
        for (const DungeonMember& member : g_Dungeon.members)
            if (const CPlayer* player = g_pLifeEntityMgr->FindPlayerByTID(member.id);
                player && player != g_pMyPlayer)
                members.push_back({member.name, player->GetPosition()});
        return members;
    }
    // Here the position is the one kept with the party data, so it counts only for the same
    // channel and zone. The height is unknown and set to 0.
    for (const PartyMember& member : g_Party.members)
        if (IsSomebodyElse(member) && member.channel == g_WorldChannel.channel &&
            member.zone == g_iEnterZoneID)
            members.push_back({member.name, {member.x, 0, member.z}});
    return members;
}

// One bar of the cross over the target, or the other when `flip` is -1.
void DrawBar(Vector2 centre, float flip)
{
    constexpr Color kRed = 0xFFFF0000;
    constexpr Vector2 kStrip[] = {{-10, 7.5f}, {7.5f, -10}, {-10, 10}, {10, -10}, {-7.5f, 10}, {10, -7.5f}};
    std::vector<gfx::ScreenVertex> corners;
    // Each three neighbouring points make a triangle, so six points give four triangles and twelve
    // corners. A flip of -1 mirrors x: (-10, 7.5) becomes (10, 7.5), and the bar leans the other
    // way.
    for (size_t first = 0; first + 2 < std::size(kStrip); ++first)
        for (size_t i = first; i < first + 3; ++i)
            corners.push_back(
                {.x = centre.x + flip * kStrip[i].x, .y = centre.y + kStrip[i].y, .color = kRed});
    DrawTriangles(corners);
}
}  // namespace

CUIMapMax::CUIMapMax() : ZoneMapWnd(Escape::Closes) {}

CUIMapMax::~CUIMapMax() = default;

void CUIMapMax::Release()
{
    // Icons and mark pointers are let go before the base class releases the controls they belong
    // to.
    for (DropRow& row : m_dropRows)
        row.icon.reset();
    m_memberMarks = {};
    ZoneMapWnd::Release();
}

bool CUIMapMax::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMapMax");
    m_image = bind.Image("Image_Map");
    m_buttons = {bind.Button("Button_0").OnEachClick([this] { ChangeOpacity(-kOpacityStep); }),
                 bind.Button("Button_1").OnEachClick([this] { ChangeOpacity(kOpacityStep); }),
                 bind.Button("Button_2").OnClick([this] { SetVisible(false); })};
    m_texts = bind.Texts<4>("sz_info_%d");
    BindMonsters();
    BindStaffTools();
    // One hidden mark for each slot, made once; PlaceMembers reuses them on every tick.
    for (CJ8UIBase*& mark : m_memberMarks)
        mark = &CreateIcon("UI\\map_partymember.uif");
    return true;
}

void CUIMapMax::SetWorldSize(float width, float depth)
{
    m_worldSize = {width, depth};
    if (const ZoneTableRow* zone = GetCurrentZone())
    {
        ShowZone(*zone, kUnknownPicture);
        ShowTexts();
    }
    // Runs even without a current zone, unlike the picture and the texts.
    ListZoneMonsters();
}

void CUIMapMax::ShowTexts()
{
    const ZoneTableRow* zone = GetCurrentZone();
    if (!zone)
        return m_texts[0]->SetString("");

    // Depends on m_forStaff, so SetVisible sets that first. Staff see zone 7 named Forest as
    // "7-Forest".
    const std::string title = m_forStaff ? fmt::format("{}-{}", zone->id, zone->name) : zone->name;
    m_texts[0]->SetString(cp949::Cut(title, kMaxTextLength));
    m_texts[1]->SetString(GetUIString(kTextHelp));
    m_texts[2]->SetString(DescriptionOf(zone->description[0]));
    m_texts[3]->SetString(DescriptionOf(zone->description[1]));
}

void CUIMapMax::SetVisible(bool visible)
{
    if (visible)
    {
        // Read at each opening, so a change of the player's GM mode takes effect the next time the
        // map is shown.
        m_forStaff = g_pMyPlayer->m_byGMMode != GMMode::None;
        ShowTexts();
        ResetStaffTools();
        m_monsterTree->ResetScroll();
        // Drops gathered for another zone are not carried over.
        if (m_zoneId != g_iEnterZoneID)
            m_zoneDrops.clear();
        ForgetMonster();
        ArrangeMarks();
    }
    ZoneMapWnd::SetVisible(visible);
}

void CUIMapMax::ChangeOpacity(int by)
{
    // The sum is an int and is limited before the cast, so it can't wrap around: 240 + 20 gives
    // 255, and 60 - 20 gives 50.
    m_opacity = static_cast<uint8_t>(std::clamp(m_opacity + by, kLeastOpacity, 255));
    m_image->SetAlpha(m_opacity);
}

// ---- Walking

MouseResult CUIMapMax::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;
    // The drop list has first call on the wheel, before the map's own handling.
    if (m_dropList.TakeWheel(*m_dropPanel, point))
        return kMouseTaken;

    const MouseResult result = ZoneMapWnd::MouseProc(flags, point, previous);
    // Visibility is asked again because the base call may have run the close button. WalkTo stands
    // last, so it runs only when the other conditions hold.
    const bool sendsPlayer = (flags & mouse::kLeftPress) && IsVisible() && IsOnMap(point) && WalkTo(point);
    return sendsPlayer ? kMouseTaken : result;
}

bool CUIMapMax::IsOnMap(Point pixel) const
{
    // The buttons and the visible staff panel lie over the picture; a press on them must not send
    // the player off.
    const bool onButton =
        std::ranges::any_of(m_buttons, [pixel](const CJ8UIBase* button) { return button->IsIn(pixel); });
    return m_image->IsIn(pixel) && !onButton && !(m_userPanel->IsVisible() && m_userPanel->IsIn(pixel));
}

bool CUIMapMax::WalkTo(Point pixel)
{
    // The hunter goes its own way.
    if (g_AutoHunt.running)
        return Refuse(kMessageNotDuringHunt);
    // Whoever sits stands up first, as by a click on the ground.
    if (g_pMyPlayer->m_bMeditating)
    {
        // This click is used up by the request to stand; walking takes another one.
        CUIGameInfo::RequestModeToggle();
        return true;
    }
    const ZoneTableRow* zone = GetCurrentZone();
    if (!zone || m_image->GetRegion().IsEmpty())
        return false;

    const Point place = MapToWorld(pixel, GetMapSide(*zone));
    Vector3 goal{static_cast<float>(place.x), 0, static_cast<float>(place.y)};
    // A mark is larger than the tile that it stands for, and may have been pushed aside.
    const auto leadTo = [&](const CJ8UIBase& mark, const Vector3& position) {
        // The mark's real position replaces the clicked spot if its tile can be walked on. Later
        // calls overwrite earlier ones, so an NPC's mark wins over a member's beneath it.
        if (mark.IsIn(pixel) && HasTileFlags(GridCell::Of(position), tile_flag::kWalkable))
            goal = position;
    };
    const std::vector<Member> members = ListMembers();
    // There may be more members than marks, so the smaller number is the limit.
    for (size_t i = 0; i < std::min(members.size(), kMemberMarkCount); ++i)
        if (m_memberMarks[i]->IsVisible())
            leadTo(*m_memberMarks[i], members[i].position);
    // A mark in the dark phase of its blinking can still be clicked.
    for (const MapMark& mark : m_marks)
        if (mark.icon->IsVisible() || IsBlinkedOut(mark))
            leadTo(*mark.icon, mark.position);
    // The map knows no heights, so the goal takes the player's own.
    goal.y = g_pMyPlayer->GetPosition().y;
    if (!g_pMyPlayer->m_autoMove.AutoMoveTo(goal))
        return false;
    // Kept relative to the picture, so the cross moves along with the window. It is set after the
    // walk is accepted, so a refused click leaves the former target.
    m_target = pixel - m_image->GetPos();
    return true;
}

void CUIMapMax::DrawTarget() const
{
    // The target is not cleared on arrival; the cross just stops being drawn when the automatic
    // walk ends.
    if (!m_target || !g_pMyPlayer->m_autoMove.IsAutoMoving())
        return;
    const Point pixel = m_image->GetPos() + *m_target;
    const Vector2 centre{static_cast<float>(pixel.x), static_cast<float>(pixel.y)};
    DrawBar(centre, 1);
    DrawBar(centre, -1);
}

void CUIMapMax::PlaceMembers()
{
    const std::vector<Member> members = ListMembers();
    // A mark whose middle falls on the picture's outermost pixels stays hidden.
    const Rect inside = m_image->GetRegion().Shrunk(1);
    for (size_t i = 0; i < kMemberMarkCount; ++i)
    {
        CJ8UIBase& mark = *m_memberMarks[i];
        // Hidden first, so slots beyond the number of members don't keep showing someone who has
        // left.
        mark.SetVisible(false);
        if (i >= members.size())
            continue;

        const Vector2 pixel = WorldToMap(members[i].position.x, members[i].position.z);
        mark.SetCenter(ToInt(pixel.x), ToInt(pixel.y));
        mark.SetTooltipText(members[i].name);
        mark.SetVisible(inside.Contains({ToInt(pixel.x), ToInt(pixel.y)}));
    }
}

// ---- Each frame

void CUIMapMax::Tick()
{
    if (!IsVisible())
        return;

    ZoneMapWnd::Tick();
    PlaceMembers();
}

void CUIMapMax::Render()
{
    if (!IsVisible())
        return;

    ZoneMapWnd::Render();
    const Vector3& me = g_pMyPlayer->GetPosition();
    if (IsInWorld(me) && m_worldSize.x > 0 && m_worldSize.y > 0)
        DrawArrow(me, g_pMyPlayer->GetYaw(), {});
    DrawTarget();
    // Drawn after the arrow and the cross, so that neither covers the panel; the staff's dots come
    // on top of it.
    RenderChild(*m_dropPanel);
    if (m_forStaff)
        DrawStaffDots();
}
