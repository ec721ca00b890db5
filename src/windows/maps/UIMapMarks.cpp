// The icons of NPCs, houses and party members on a map.
#include "windows/maps/UIMap.h"

#include "base/Changed.h"
#include "data/TableMgr.h"
#include "ui/J8UIImage.h"

#include <cmath>

namespace
{
constexpr int32_t kFirstMarkedNpc = 20000;
constexpr int32_t kLastMarkedNpc = 30000;
// Compared for equality, so a row must hold exactly this angle to get a mark outside the id range.
constexpr float kMarkedAngle = 362;

constexpr int kIconRadius = 6;
constexpr int kLeastNudge = 3;
constexpr float kRimMargin = 6;  // world units
constexpr float kBlinkSeconds = 0.5f;

struct QuestLook
{
    QuestMark state;
    std::string_view layoutFile;
    Color color;
};

constexpr QuestLook kQuestLooks[] = {
    {QuestMark::UnderWay, "UI\\Map_ingMark.uif", 0xFF00DC00},
    {QuestMark::Ready, "UI\\Map_ReadyMark.uif", 0xFF0046DC},
    {QuestMark::ToDo, "UI\\Map_doMark.uif", 0xFF00DC00},
};

QuestLook LookOf(int32_t npcId, QuestMark state)
{
    for (const QuestLook& look : kQuestLooks)
        if (look.state == state)
            return look;

    // A state without an entry in kQuestLooks gets the NPC's own mark file, or the general one if
    // it names none, in a mark's default colour. The layout name may point into the table row, so
    // it is not a copy to keep.
    QuestLook plain{QuestMark::None, "UI\\Map_noneMark.uif", MapMark{}.color};
    if (const NpcTableRow* npc = NpcTable::Find(npcId); npc && !npc->mapMarkFile.empty())
        plain.layoutFile = npc->mapMarkFile;
    return plain;
}

bool IsMarked(const NpcPositionRow& row)
{
    return (row.npcId >= kFirstMarkedNpc && row.npcId <= kLastMarkedNpc) || row.angle == kMarkedAngle;
}

void PushApart(CJ8UIBase& first, CJ8UIBase& second)
{
    // Handles a second icon 0 to 6 pixels to the right of the first; when it lies to the left, the
    // call with the two swapped takes care of it.
    const int across = second.GetPos().x - first.GetPos().x;
    if (across < 0 || across > kIconRadius)
        return;

    const int belowTop = second.GetPos().y - first.GetPos().y;
    const int belowBottom = second.GetPos().y - first.GetRegion().bottom;
    if (std::abs(belowTop) > kIconRadius)
    {
        // The second icon's top is near the first one's bottom, so the first moves up, by at least
        // kLeastNudge.
        if (std::abs(belowBottom) <= kIconRadius)
            first.MoveOffset(0, -std::max(belowBottom, kLeastNudge));
    }
    else if (across > 0)
        second.MoveOffset(kIconRadius, belowTop);
    else if (belowTop <= -kLeastNudge)
        second.MoveOffset(0, 3 * kIconRadius);
    else
        second.MoveOffset(0, belowTop <= kLeastNudge ? 2 * kIconRadius : belowTop);
}
}  // namespace

// Icons start hidden, so none shows at a stray place before it has been positioned.
CJ8UIBase& CUIMap::CreateIcon(std::string_view layoutFile)
{
    CJ8UIBase& icon = CreateChild<CJ8UIBase>();
    icon.LoadFromFile(layoutFile);
    icon.SetVisible(false);
    return icon;
}

void CUIMap::CreatePartyMarks()
{
    for (CJ8UIBase*& mark : m_partyMarks)
        mark = &CreateIcon("UI\\map_partymember.uif");
}

void CUIMap::BuildNpcMarks(int32_t zoneId)
{
    // The lists are emptied before the icons are deleted, so neither can hold a deleted icon.
    // Houses go too and must be added again.
    for (const HouseMark& house : std::exchange(m_houses, {}))
        DeleteChild(house.icon);
    for (const MapMark& mark : std::exchange(m_marks, {}))
        DeleteChild(mark.icon);

    const auto& positions = g_pTableMgr->npcPositions;
    // Keys start at 1 and include Count(); a key without a row is skipped, and so is a row whose
    // NPC is not in the table.
    for (int32_t key = 1; key <= positions.Count(); ++key)
    {
        const NpcPositionRow* row = positions.Find(key);
        if (!row || row->zoneId != zoneId || !IsMarked(*row))
            continue;
        if (const NpcTableRow* npc = NpcTable::Find(row->npcId))
            m_marks.push_back({.npcId = npc->id,
                               .kind = npc->npcType,
                               .name = npc->name,
                               .position = {row->x0, 0, row->z0},
                               .icon = &CreateIcon(LookOf(npc->id, QuestMark::None).layoutFile)});
    }
    RefreshMarks();
}

void CUIMap::SetQuestMark(int32_t npcId, QuestMark state)
{
    const QuestLook look = LookOf(npcId, state);
    // Goes through the whole list, since one NPC may stand at several places and have a mark at
    // each.
    for (MapMark& mark : m_marks)
    {
        if (mark.npcId != npcId)
            continue;
        // The new icon is created and stored first; std::exchange then hands the old one to
        // DeleteChild.
        DeleteChild(std::exchange(mark.icon, &CreateIcon(look.layoutFile)));
        mark.color = look.color;
        mark.questState = look.state;
    }
}

void CUIMap::BlinkMark(int32_t npcId)
{
    if (npcId == kNoNpc)
    {
        for (MapMark& mark : m_marks)
            mark.blinks = false;
        // The refresh brings back a mark that was stopped while blinked out.
        m_blink.Stop();
        RefreshMarks();
    }
    else if (const auto mark = std::ranges::find(m_marks, npcId, &MapMark::npcId); mark != m_marks.end())
    {
        mark->blinks = true;
        m_blink.Start();
    }
}

void CUIMap::TickBlink()
{
    // Changed also stores the new phase, so the marks are arranged anew when the phase flips and
    // not on every tick.
    if (Changed(m_blinkedOut, !m_blink.IsLit(kBlinkSeconds, 2 * kBlinkSeconds)))
        RefreshMarks();
}

void CUIMap::AddHouseMark(float x, float z, const std::string& name)
{
    // The name is the key: a second call with the same name moves that house and adds no icon.
    if (const auto house = std::ranges::find(m_houses, name, &HouseMark::name); house != m_houses.end())
    {
        house->position = {x, 0, z};
        return;
    }
    m_houses.push_back({{x, 0, z}, name, &CreateIcon("ui\\Map_House.uif")});
    m_houses.back().icon->SetTooltipText(name);
}

void CUIMap::PlaceIcon(CJ8UIBase& icon, const Vector3& position) const
{
    const Vector2 pixel = WorldToMap(position.x, position.z);
    // SetPos takes the top left corner, so the radius is taken off to put the middle on the spot:
    // pixel (50, 80) gives (44, 74).
    icon.SetPos(ToInt(pixel.x - kIconRadius), ToInt(pixel.y - kIconRadius));
}

void CUIMap::UpdateMarkPositions()
{
    const float radius = static_cast<float>(m_image->GetWidth()) / 2 * GetScale().x;
    const auto isWithin = [this](const Vector3& position, float range) {
        return m_orientation != Orientation::NoMap &&
               std::hypot(position.x - m_myPos.x, position.z - m_myPos.z) < range;
    };

    for (const MapMark& mark : m_marks)
    {
        // Hidden marks are placed as well, so their positions are right when they appear again.
        PlaceIcon(*mark.icon, mark.position);
        mark.icon->SetVisible(!IsBlinkedOut(mark) && isWithin(mark.position, radius - kRimMargin));
    }
    for (const HouseMark& house : m_houses)
    {
        PlaceIcon(*house.icon, house.position);
        house.icon->SetVisible(isWithin(house.position, radius));
    }
}

void CUIMap::SpreadMarks()
{
    // Each pair comes up in both orders, as PushApart looks to one side only. Positions are read
    // afresh each time, so earlier pushes affect later pairs. Houses are not spread.
    for (const MapMark& first : m_marks)
        for (const MapMark& second : m_marks)
            if (&first != &second)
                PushApart(*first.icon, *second.icon);
}

void CUIMap::ArrangeMarks()
{
    // Puts the marks back on their true spots first; without that, the pushes of one arrangement
    // would add to those of the last.
    UpdateMarkPositions();
    SpreadMarks();
}
