/*
 * Draws the contested places of the player's zone as icons and announces what is taken. Showing
 * the window builds the marks, at first held by nobody; MarkHeldBy then gives places to a side,
 * and ClearUnreported, called after the reports for both sides, frees whatever they left out.
 * Apart from that, OnWarEvent notes when a side took a special place, and Tick announces once it
 * has been held long enough.
 */
#include "windows/maps/UIWarMap.h"

#include "base/Clock.h"
#include "base/Math.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/maps/WarSides.h"
#include "windows/maps/ZoneMapWnd.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kMessagesTaken[] = {10126, 10127};
constexpr int32_t kMessageSpecialTaken = 10128;
constexpr int32_t kMessageHeldLongEnough = 10129;

constexpr uint8_t kSpecialPlace = 11;  // the type of its NPC
constexpr float kHoldingSeconds = 300;
constexpr int32_t kLastPositionId = 9999;

constexpr std::string_view kLayouts[] = {"UI\\warmap_none.uif", "UI\\warmap_jung.uif", "UI\\warmap_sa.uif"};
}  // namespace

void CUIWarMap::Release()
{
    m_marks.clear();
    CJ8UIBase::Release();
}

bool CUIWarMap::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;
    m_area = ChildBinder(*this, "CUIWarMap").Control("test");
    return true;
}

void CUIWarMap::SetVisible(bool visible)
{
    if (visible)
        BuildMarks();
    else
        m_takenAt = {};  // the war is over, or goes on without the player
    CJ8UIBase::SetVisible(visible);
}

// ---- The marks

void CUIWarMap::BuildMarks()
{
    // The icons are children of the window, so emptying the list alone would leave them on it.
    for (const Mark& mark : m_marks)
        DeleteChild(mark.icon);
    m_marks.clear();

    const ZoneTableRow* zone = ZoneTable::Find(g_pMyPlayer->GetZoneId());
    if (!zone)
        return;
    const Rect& area = m_area->GetRegion();
    const auto side = static_cast<float>(GetMapSide(*zone));
    const float scaleX = static_cast<float>(area.Width()) / side;
    const float scaleY = static_cast<float>(area.Height()) / side;
    for (int32_t id = 1; id <= kLastPositionId; ++id)
    {
        const NpcPositionRow* row = g_pTableMgr->npcPositions.Find(id);
        if (!row || row->zoneId != zone->id || row->angle != NpcPositionRow::kAngleOfMapRows)
            continue;
        // World z grows upwards and screen y downwards, hence the subtraction: with a height of
        // 200 and a scale of 0.5, a z0 of 100 gives y 150, and a z0 of 0 gives the bottom edge.
        const Point place{ToInt(row->x0 * scaleX),
                          ToInt(static_cast<float>(area.Height()) - row->z0 * scaleY)};
        Mark& mark = m_marks.emplace_back(
            Mark{.npcId = row->npcId, .place = place, .icon = &CreateChild<CJ8UIBase>()});
        SetHolder(mark, Holder::None);
    }
}

void CUIWarMap::SetHolder(Mark& mark, Holder holder)
{
    mark.holder = holder;
    // The same icon is initialised and loaded again with the holder's layout, so its position is
    // set afresh each time.
    mark.icon->Init(this);
    mark.icon->LoadFromFile(kLayouts[static_cast<size_t>(holder)]);
    mark.icon->SetPos(m_area->GetPos());
    mark.icon->MoveOffset(mark.place.x, mark.place.y);
}

void CUIWarMap::MarkHeldBy(Holder side, std::span<const int32_t> npcIds)
{
    for (Mark& mark : m_marks)
    {
        if (std::ranges::count(npcIds, mark.npcId) == 0)
            continue;
        mark.reported = true;
        if (mark.holder != side)
            SetHolder(mark, side);
    }
}

void CUIWarMap::ClearUnreported()
{
    // The exchange comes first in the condition, so that the flag is reset even for marks held by
    // nobody and each round of reports starts from false.
    for (Mark& mark : m_marks)
        if (!std::exchange(mark.reported, false) && mark.holder != Holder::None)
            SetHolder(mark, Holder::None);
}

// ---- What happens in the war

void CUIWarMap::OnWarEvent(int32_t npcId, Holder side)
{
    const NpcTableRow* npc = NpcTable::Find(npcId);
    if (!npc || (side != Holder::Side1 && side != Holder::Side2))
        return;

    const size_t index = side == Holder::Side1 ? 0 : 1;
    if (npc->npcType != kSpecialPlace)
        return g_pMsgMgr->ShowWarning(kMessagesTaken[index], npc->name);
    g_pMsgMgr->ShowWarning(kMessageSpecialTaken, GetUIString(kTextWarSides[index]));
    m_takenAt[index] = GetElapsedTime();
}

void CUIWarMap::Tick()
{
    if (!IsVisible())
        return;
    for (size_t i = 0; i < m_takenAt.size(); ++i)
    {
        // Exactly 300 seconds is not yet enough.
        if (!m_takenAt[i] || GetElapsedTime() - *m_takenAt[i] <= kHoldingSeconds)
            continue;
        // Without this the message would come again on every tick.
        m_takenAt[i].reset();
        g_pMsgMgr->ShowWarning(kMessageHeldLongEnough, GetUIString(kTextWarSides[i]));
    }
    CJ8UIBase::Tick();
}
