/*
 * Keeps the mini-map centred on the player and handles its text, zoom and mouse. SetWorldSize
 * leads to SetZone, which loads the zone's picture; that call, SetMyPos and Zoom all end in
 * CentreOn. From there CentreAt moves m_origin, ScrollUV limits it and picks the visible part of
 * the picture, and ArrangeMarks places the icons last, against the settled origin. The mask
 * texture belongs to the device and is dropped and fetched again around a device reset.
 */
#include "windows/maps/UIMap.h"

#include "base/CodePage.h"
#include "data/Texts.h"
#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "input/HotkeyMgr.h"
#include "ui/ChildBinder.h"
#include "ui/J8UITooltip.h"
#include "windows/shell/BottomRow.h"
#include "windows/shell/UIClock.h"
#include "windows/shell/UIHandler.h"
#include "world/CurrentZone.h"
#include "world/WorldChannel.h"

#include <fmt/format.h>

#include <cmath>

namespace
{
constexpr std::string_view kUnknownPicture = "UI\\map_question.dxt";
constexpr float kRimMargin = 6;  // world units
constexpr int kMaxZoomLevel = 3;
constexpr float kZoomPixels = 60;
constexpr float kSamePlace = 0.00001f;

constexpr size_t kMaxPositionLength = 19;
constexpr Color kChannelColor = 0xFFAAAAAA;
constexpr int32_t kTextSecretChannel = 920;

bool IsSamePlace(const Vector3& a, const Vector3& b)
{
    return std::abs(a.x - b.x) <= kSamePlace && std::abs(a.y - b.y) <= kSamePlace &&
           std::abs(a.z - b.z) <= kSamePlace;
}

// Keeps the picture over the whole view.
int Covering(int origin, int viewStart, int viewEnd, float pictureSize)
{
    // With a view from 100 to 300 and a picture of 500, the origin may run from -200 to 100: 150
    // becomes 100 and -250 becomes -200. If the picture is smaller than the view, the bounds cross
    // and viewStart wins, a case in which std::clamp would be undefined.
    return std::min(std::max(origin, viewEnd - ToInt(pictureSize)), viewStart);
}
}  // namespace

CUIMap::CUIMap() = default;
CUIMap::~CUIMap() = default;

void CUIMap::Release()
{
    m_mask = {};
    ZoneMapWnd::Release();
}

bool CUIMap::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMap");
    // It only holds the picture and the place for it.
    m_image = bind.Image("Image_Map").Hide();
    m_zoneName = bind.Text("Text_ZoneName");
    m_myPosText = bind.Text("Text_MyPos");
    m_channel = bind.Text("Text_Channel");
    m_posFrame = bind.Control("Image_Pos");
    return true;
}

void CUIMap::CreateDeviceObjects()
{
    m_mask = CJ8Mng<J8Texture>::Of(GetResourceSet()).GetOrLoad("ui\\dxt\\alpha.tga");
}

void CUIMap::OnDeviceLost()
{
    // Until CreateDeviceObjects runs again, DrawMaskedMap finds no mask and draws nothing.
    m_mask = {};
}

void CUIMap::OnDeviceReset()
{
    CreateDeviceObjects();
    // A zone's size and marks outlast the device.
    if (m_shownOnce)
        SetVisible(true);
}

void CUIMap::SetWorldSize(float width, float depth)
{
    m_worldSize = {width, depth};
    // Without a picture area there is nothing to centre in. m_shownOnce stays false here, so a
    // later call can still be the one that shows the window.
    if (m_image->GetRegion().IsEmpty())
        return;

    SetZone(GetCurrentZone());
    if (!std::exchange(m_shownOnce, true))
        SetVisible(true);
}

void CUIMap::SetZone(const ZoneTableRow* zone)
{
    if (!zone)
        return;

    // The tooltip may still name the house owner of the zone just left.
    SetZoneNameTooltip("");
    m_zoneName->SetString(zone->name);
    SetChannelText(g_WorldChannel.worldName, zone);
    ShowZone(*zone, kUnknownPicture);
    CentreOn();
}

void CUIMap::SetMyPos(const Vector3& position, float direction)
{
    // Stored before the early return, so that turning on the spot still turns the arrow.
    m_myDirection = direction;
    if (IsSamePlace(position, m_myPos))
        return;

    m_myPos = position;
    const std::string text = fmt::format("({:3.1f}, {:3.1f})", position.x, position.z);
    m_myPosText->SetString(cp949::Cut(text, kMaxPositionLength));
    CentreOn();
}

void CUIMap::SetChannelText(const std::string& text, const ZoneTableRow* zone)
{
    if (text.empty())
        return;

    // If there is no current zone either, the text is shown as it was given.
    if (!zone)
        zone = GetCurrentZone();
    m_channel->SetColor(kChannelColor);
    m_channel->SetString(zone && zone->channelHidden ? GetUIString(kTextSecretChannel) : text);
}

void CUIMap::ShowZoneTitle()
{
    m_zoneName->SetString(GetZoneTitle());
}

void CUIMap::SetZoneNameTooltip(std::string_view text)
{
    m_zoneName->SetTooltipText(text);
}

Point CUIMap::GetMapImagePos() const
{
    return m_image->GetPos();
}

const CJ8UIBase* CUIMap::GetClockFrame() const
{
    // The frame counts only as a direct child of this window; otherwise the caller gets null.
    return m_posFrame->GetParent() == this ? m_posFrame : nullptr;
}

void CUIMap::CentreOn()
{
    if (m_orientation == Orientation::NoMap)
        return;

    m_origin = m_image->GetPos();
    // A position outside the zone is pulled to its nearest edge: with a width of 1000, an x of
    // 1040 is centred as 1000. The map's second axis is the world's z, limited by the depth in
    // m_worldSize.y.
    const Vector2 me = WorldToMap(std::min(std::max(m_myPos.x, 0.0f), m_worldSize.x),
                                  std::min(std::max(m_myPos.z, 0.0f), m_worldSize.y));
    CentreAt({ToInt(me.x), ToInt(me.y)});
}

void CUIMap::CentreAt(Point pixel)
{
    // Shifts the origin by the way from the pixel to the middle of the view, so that what lay at
    // the pixel comes to the middle. In a view from 100 to 300, an origin of 100 and a pixel at
    // 400 give 100 + 200 - 400 = -100.
    m_origin = m_origin + m_image->GetRegion().Center() - pixel;
    ScrollUV();
    ArrangeMarks();
}

// Shows the part of the picture that the origin asks for. At the picture's edge the origin gives way.
void CUIMap::ScrollUV()
{
    const Rect& view = m_image->GetRegion();
    m_origin = {Covering(m_origin.x, view.left, view.right, m_virtualSize),
                Covering(m_origin.y, view.top, view.bottom, m_virtualSize)};

    // The view as seen from the picture's corner, then as shares of its size: an origin of -100
    // turns 100 to 300 into 200 to 400, which in a picture of 500 is 0.4 to 0.8.
    const Rect part = view.Moved(Point{} - m_origin);
    const auto share = [this](int pixels) { return static_cast<float>(pixels) / m_virtualSize; };
    m_image->SetUVRect(share(part.left), share(part.top), share(part.right), share(part.bottom));
}

void CUIMap::Zoom(bool in)
{
    const int step = in ? 1 : -1;
    // Refused before either value changes, so level and size stay in step: three steps in add 180
    // pixels, and a fourth does nothing.
    if (std::abs(m_zoomLevel + step) > kMaxZoomLevel)
        return;

    m_zoomLevel += step;
    m_virtualSize += kZoomPixels * static_cast<float>(step);
    CentreOn();
}

void CUIMap::PlaceMarks()
{
    // Distance is taken on the ground from the player, without height. A mark must stay kRimMargin
    // inside the radius, while the house may reach the rim.
    const float radius = static_cast<float>(m_image->GetWidth()) / 2 * GetScale().x;
    const auto isWithin = [this](const Vector3& position, float range) {
        return m_orientation != Orientation::NoMap &&
               std::hypot(position.x - m_myPos.x, position.z - m_myPos.z) < range;
    };

    for (const MapMark& mark : m_marks)
    {
        PlaceIcon(*mark.icon, mark.position);
        mark.icon->SetVisible(!IsBlinkedOut(mark) && isWithin(mark.position, radius - kRimMargin));
    }
    // m_house must hold a position whenever m_houseIcon is set, as it is read without a check of
    // its own.
    if (m_houseIcon)
    {
        PlaceIcon(*m_houseIcon, *m_house);
        m_houseIcon->SetVisible(isWithin(*m_house, radius));
    }
}

void CUIMap::UpdateHoverTooltip(Point point)
{
    for (const MapMark& mark : m_marks)
    {
        if (!mark.icon->IsIn(point))
            continue;
        if (!mark.icon->IsVisible())
            return;
        g_pUITooltip->ShowFor(*mark.icon, mark.name);
    }
    // The zone name's own tooltip text holds the house owner; when it is empty, the zone's name is
    // shown instead.
    const std::string& houseOwner = m_zoneName->GetTooltipText();
    if (const ZoneTableRow* zone = GetCurrentZone(); zone && m_zoneName->IsIn(point))
        g_pUITooltip->ShowFor(*m_zoneName, houseOwner.empty() ? zone->name : houseOwner);
}

// The picture is round, and so is the rim around it.
bool CUIMap::IsOnPart(Point point) const
{
    // A part that shares the picture's centre and is at least as wide is tested as a circle,
    // others as rectangles. At a width of 200, a point 90 right and 90 down lies about 127 from
    // the centre, beyond the radius of 100. The picture counts although Load hides it.
    const Rect& picture = m_image->GetRegion();
    return std::ranges::any_of(GetChildren(), [&](const CJ8UIBase* part) {
        const Rect& region = part->GetRegion();
        if (!region.Contains(point) || !(part->IsVisible() || part == m_image))
            return false;
        const Point away = point - region.Center();
        return region.Center() != picture.Center() || region.Width() < picture.Width() ||
               2 * std::hypot(away.x, away.y) <= region.Width();
    });
}

MouseResult CUIMap::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    if (g_pUITooltip && !g_pUITooltip->IsVisible())
        UpdateHoverTooltip(point);
    const Point before = GetPos();
    // The window's empty corners let the mouse through to what lies behind. A drag is exempt, or
    // it would break off once the pointer slipped into a corner.
    const bool isBeside = GetState() != UIState::Dragged && IsIn(point) && !IsOnPart(point);
    const MouseResult result = isBeside ? kMouseIgnored : CJ8UIBase::MouseProc(flags, point, previous);
    KeepOffBottomRow(*this, g_UIScreen.windowed ? 1 : g_UIScreen.ScaleY());
    // Measured after the bottom row has had its say, so the clock follows the way the window
    // really went.
    const Point moved = GetPos() - before;
    if (CUIClock* clock = g_pUIHandler->Existing<CUIClock>())
        clock->MoveOffset(moved.x, moved.y);
    return result;
}

void CUIMap::Tick()
{
    if (!IsVisible())
        return;

    ZoneMapWnd::Tick();
    // The zoom keys may be letters being typed, so they rest during chat input.
    if (!IsInWorld(m_myPos) || g_pUIHandler->IsChatInputActive())
        return;

    if (g_HotkeyMgr.IsPushed(Hotkey::MapZoomIn))
        Zoom(true);
    else if (g_HotkeyMgr.IsPushed(Hotkey::MapZoomOut))
        Zoom(false);
}
