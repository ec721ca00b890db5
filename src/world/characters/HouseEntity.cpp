/*
 * Builds a house from its table row and draws it with an optional plate above it. Create loads the
 * body and makes the plate; after that Render places the plate each time and makes the house half
 * transparent while it stands between the camera and the player. Houses with plates are also kept
 * in one list shared by the whole file, which SortHousePlates uses to order the plates by distance
 * from the camera.
 */
#include "world/characters/HouseEntity.h"

#include "engine/core/CameraState.h"
#include "engine/core/Intersect.h"
#include "ui/J8UIManager.h"
#include "world/CurrentZone.h"
#include "world/GameEng.h"
#include "world/characters/ModelFiles.h"
#include "world/overhead/HouseNamePlate.h"
#include "world/overhead/OverheadLabel.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

namespace
{
constexpr int kStandClip = 2;
constexpr int32_t kKindWithPlate = 1;

// Holds plain pointers that own nothing. The destructor takes a house out, so that SortHousePlates
// never meets a deleted one.
std::vector<CHouseEntity*> g_housesWithPlates;

void RegisterHousePlate(CHouseEntity* house)
{
    // A house is listed once, however often its plate is created.
    if (std::ranges::count(g_housesWithPlates, house) == 0)
        g_housesWithPlates.push_back(house);
}

void UnregisterHousePlate(CHouseEntity* house)
{
    std::erase(g_housesWithPlates, house);
}
}  // namespace

CHouseEntity::CHouseEntity() : CLifeEntity(EntityKind::House) {}

CHouseEntity::~CHouseEntity()
{
    UnregisterHousePlate(this);
}

bool CHouseEntity::Create(const HouseInfo& info)
{
    SetLeaving(false);
    m_iSID = info.sid;
    m_iTID = info.tid;
    m_bVisible = true;
    m_chr.SetResourceSet(ResourceSet::Kept);

    // On failure the ids are already set, but no body has been loaded and no action begun.
    const HouseTableRow* row = g_pTableMgr->houses.Find(info.tid);
    if (!row)
        return false;

    m_row = row;
    LoadBody();
    SetYaw(info.yaw, true);
    SetPosition(info.position);
    m_chr.SetAnimation(0);
    m_chr.UpdateJoints();

    m_strName = row->name;
    m_strOwnerName = info.ownerName;
    m_bOpenToVisitors = info.openToVisitors;
    m_iHouseId = info.houseId;
    m_strTimeText = info.timeText;

    SetAction({ActionType::Stand});
    BeginFadeIn();
    // A house created without an owner's name gets no plate, and SetOwnerName does not make one
    // later.
    if (row->kind == kKindWithPlate && !m_strOwnerName.empty())
        CreatePlate();
    return true;
}

void CHouseEntity::LoadBody()
{
    LoadModel(m_row->modelFile);
    if (const ZoneTableRow* zone = GetCurrentZone())
        SetLightLevel(zone->lightLevel);

    if (IsPartFile(m_row->partFile))
    {
        m_chr.PartAlloc(1);
        m_chr.PartSet(0, m_row->partFile);
    }
}

void CHouseEntity::CreatePlate()
{
    m_plate = MakeUI<CHouseNamePlate>();
    m_plate->Init(g_pJ8UIManager);
    m_plate->LoadFromFile("ui\\ui_housename.uif");
    m_plate->SetLayer(kBackLayer);
    m_plate->SetHouse(*this, m_strOwnerName);
    m_plate->SetVisible(false);
    RegisterHousePlate(this);
}

void CHouseEntity::SetOpenToVisitors(bool open)
{
    m_bOpenToVisitors = open;
    if (m_plate)
        m_plate->SetHouse(*this, m_strOwnerName);
}

void CHouseEntity::SetOwnerName(const std::string& name)
{
    m_strOwnerName = name;
    if (m_plate)
        m_plate->SetHouse(*this, name);
}

void CHouseEntity::Tick()
{
    m_chr.RestoreMaterials();  // ends the tint of the pointer
    UpdateMotion();
    CLifeEntity::Tick();
}

void CHouseEntity::Render()
{
    // The lower alpha is for this drawing only. The house's own value is put back before the plate
    // reads it, so the plate does not turn transparent along with the walls.
    const float alpha = GetAlpha();
    if (HidesPlayer())
        SetAlpha(std::min(alpha, CameraState::kHidingAlpha));
    CLifeEntity::Render();
    SetAlpha(alpha);
    if (!m_plate)
        return;

    // A plate that has no place would linger where it was, and take the clicks there.
    const std::optional<ScreenSpot> top =
        GetFadeState() == FadeState::Faded ? std::nullopt : ProjectToScreen(GetTopPos());
    m_plate->SetAlpha(ToChannel(GetAlpha()));
    m_plate->SetVisible(false);
    if (!top)
        return;

    // Placed while hidden, since a visible window is kept on the screen.
    m_plate->SetPos(top->point.x - m_plate->GetWidth() / 2, top->point.y - m_plate->GetHeight());
    m_plate->SetVisible(true);
}

// Whoever stands before the door is not hidden by the wall behind him.
bool CHouseEntity::HidesPlayer() const
{
    constexpr float kClearance = 1;
    if (!m_plate || !g_pMyPlayer || !g_pGameEng->IsFollowing())
        return false;
    // The sight line is brought into the body's space, where the box can be tested without turning
    // it.
    const Matrix44 toBody = m_chr.GetMatrix().Inverse();
    const Vector3& eye = g_CameraState.eye;
    return std::ranges::any_of(
        g_CameraState.PointsToSee(g_pMyPlayer->GetHeight()), [&](const Vector3& point) {
            const Vector3 end = point + (eye - point).Normalized() * kClearance;
            // The direction spans the whole way from the eye to the end, so the range 0 to 1
            // covers just that stretch and a box beyond it does not count.
            return IntersectBox(eye * toBody, (end - eye).TransformNormal(toBody), m_chr.GetBox(), 0, 1);
        });
}

int CHouseEntity::GetStandClip() const
{
    return kStandClip;
}

void SortHousePlates()
{
    const auto distance = [](const CHouseEntity* house) {
        return house->GetPosition().Distance(g_CameraState.eye);
    };
    // Farthest first: distances 10, 30 and 20 become 30, 20, 10, so the nearest plate is attached
    // last. Equal distances keep their earlier order.
    std::ranges::stable_sort(g_housesWithPlates, std::greater{}, distance);

    for (const CHouseEntity* house : g_housesWithPlates)
    {
        // Only CreatePlate puts houses in the list, so each has a plate here.
        if (house->m_bVisible)
            house->GetPlate()->SetParent(g_pJ8UIManager);
    }
}
