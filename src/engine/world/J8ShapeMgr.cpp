/*
 * Runs a zone's parts, objects and characters through the frame: an update ticks them and lists
 * what is to be drawn, and Render draws from those lists. Both updates take a new update number,
 * turn the view range into a window of cells and gather what those cells index. Streaming gathers
 * twice, the inner window and then the whole one, so that things in the outer ring can fade.
 * Render also sets the culled flag of the parts it draws, so an update has to run before each
 * Render.
 */
#include "engine/world/J8ShapeMgr.h"

#include "base/Clock.h"
#include "engine/character/J8Chr.h"
#include "engine/character/J8Shape.h"
#include "engine/character/J8ShapePart.h"
#include "engine/character/Slots.h"
#include "engine/core/CameraState.h"
#include "engine/fx/J8FXManager.h"

#include <algorithm>
#include <utility>

namespace
{
constexpr int kFadeRingCells = 2;
constexpr float kSmallestViewRange = 4;
constexpr Vector3 kHalfCell{ZoneCell::kSize / 2.0f, 0, ZoneCell::kSize / 2.0f};

constexpr float kCharacterMargin = 2;
constexpr int32_t kNoEventEffect = -1;

// Takes one frame off the alpha of a part or an object. False once nothing is left to draw.
template <class T>
bool FadeOut(T& thing)
{
    // A thing not in view goes straight to zero, so it cannot appear for the first time in the
    // ring. Alpha 0.5 with a frame of 0.02 gives 0.48; alpha 0.01 would fall below zero, so it is
    // clamped and the thing leaves view.
    const float alpha = thing.IsInView() ? thing.GetAlpha() - g_fFrameTime : 0;
    thing.SetAlpha(std::max(alpha, 0.0f));
    thing.SetInView(alpha > 0);
    return alpha > 0;
}

// Outside the view range a character is not ticked, so it cannot have culled itself.
bool IsOutOfView(const CJ8Chr& character)
{
    const CJ8Chr::Extents& extents = character.GetExtents();
    return g_CameraState.IsOutOfView(character.GetPos(),
                                     extents.height + 2 * extents.radius + kCharacterMargin);
}
}  // namespace

// Clamps to kMaxCells, not to the zone's own size, so a window may run past a smaller grid, where
// GetCell answers null. A centre that is not finite gives an all-zero window, which holds no
// cells.
CJ8ShapeMgr::CellWindow CJ8ShapeMgr::CellWindow::Around(const Vector3& center, float range)
{
    if (!center.IsFinite())
        return {};
    const auto cellAt = [](float position) {
        return std::clamp(ToInt(position / ZoneCell::kSize), 0, kMaxCells);
    };
    return {cellAt(center.x - range), cellAt(center.x + range), cellAt(center.z - range),
            cellAt(center.z + range)};
}

// A window from 10 to 20 covers cells 10 to 19. Its inner one runs from 12 to 19, leaving 10 and
// 11 as the near ring and 19 as the far one. A narrow window may end before it starts, and
// ForEachCell then visits nothing.
CJ8ShapeMgr::CellWindow CJ8ShapeMgr::CellWindow::Inner() const
{
    // There is no ring at the edges of the grid, and at the far sides it is one cell thinner.
    const auto first = [](int cell) { return cell == 0 ? cell : cell + kFadeRingCells; };
    const auto end = [](int cell) { return cell == kMaxCells ? cell : cell - kFadeRingCells + 1; };
    return {first(firstX), end(endX), first(firstZ), end(endZ)};
}

// The stamp lets a thing that several cells list into `found` once per update. A second call under
// the same number therefore yields only what the first did not meet. The indices are used
// unchecked, so they must have been through DropInvalidIndices.
template <class T>
void CJ8ShapeMgr::Population<T>::Gather(std::span<const uint16_t> indices, uint32_t update)
{
    for (const uint16_t index : indices)
    {
        if (std::exchange(lastUpdate[index], update) != update)
            found.push_back(all[index].get());
    }
}

CJ8ShapeMgr::CJ8ShapeMgr()
{
    g_pShapeMgr = this;
}

CJ8ShapeMgr::~CJ8ShapeMgr()
{
    if (g_pShapeMgr == this)
        g_pShapeMgr = nullptr;
}

CJ8ShapePart* CJ8ShapeMgr::GetPart(int index) const
{
    return SlotAt(m_parts.all, index);
}

const ZoneCell* CJ8ShapeMgr::GetCell(int x, int z) const
{
    return x >= 0 && x < m_cellsX && z >= 0 && z < m_cellsZ ? m_cells[z * m_cellsX + x].get() : nullptr;
}

void CJ8ShapeMgr::ForEachCell(const CellWindow& window,
                              const std::function<void(const ZoneCell&)>& visit) const
{
    for (int z = window.firstZ; z < window.endZ; ++z)
    {
        for (int x = window.firstX; x < window.endX; ++x)
        {
            if (const ZoneCell* cell = GetCell(x, z))
                visit(*cell);
        }
    }
}

// The number must rise before the first Gather: things start with stamp 0, so the first update,
// number 1, finds them.
void CJ8ShapeMgr::BeginUpdate(const Vector3* position)
{
    m_vCenter = position ? *position : g_CameraState.eye;
    m_VisibleParts.clear();
    m_VisibleObjects.clear();
    ++m_update;
}

void CJ8ShapeMgr::Gather(const CellWindow& window)
{
    m_parts.found.clear();
    m_objects.found.clear();
    m_characters.found.clear();
    ForEachCell(window, [this](const ZoneCell& cell) {
        m_parts.Gather(cell.parts, m_update);
        m_objects.Gather(cell.objects, m_update);
        m_characters.Gather(cell.characters, m_update);
    });
}

void CJ8ShapeMgr::UpdateVisible(const Vector3* position)
{
    BeginUpdate(position);
    Gather(CellWindow::Around(m_vCenter, m_fViewRange));

    for (CJ8ShapePart* part : m_parts.found)
        TickAndList(*part);
    for (CJ8Shape* object : m_objects.found)
    {
        object->Tick();
        // One that is always drawn must not be drawn twice.
        if (!object->IsAlwaysDrawn())
            m_VisibleObjects.push_back(object);
    }
    for (CJ8Chr* character : m_characters.found)
        character->Tick();
}

void CJ8ShapeMgr::UpdateStreaming(const Vector3* position)
{
    BeginUpdate(position);
    m_fViewRange = std::max(m_fViewRange, kSmallestViewRange);
    const CellWindow window = CellWindow::Around(m_vCenter + kHalfCell, m_fViewRange);

    // The inner window has to come first. Gathered after the whole one, it would find nothing, as
    // all its things would be stamped already.
    Gather(window.Inner());
    FadeInGathered();
    // This finds only what the inner window has not.
    Gather(window);
    FadeOutGathered();
    TickAlwaysDrawn();
}

void CJ8ShapeMgr::TickAndList(CJ8ShapePart& part)
{
    part.Tick();
    if (!part.IsCulled())
        m_VisibleParts.push_back(&part);
}

// Always drawn parts and objects are left to TickAlwaysDrawn, as ticking them here too would
// advance them twice in a frame.
void CJ8ShapeMgr::FadeInGathered()
{
    for (CJ8ShapePart* part : m_parts.found)
    {
        if (part->IsAlwaysDrawn())
            continue;
        part->SetViewBlockDistance(m_fViewBlockDistance, m_viewBlockHeight);
        TickAndList(*part);
    }
    for (CJ8Shape* object : m_objects.found)
    {
        if (object->IsAlwaysDrawn())
            continue;
        object->Tick();
        object->SetInView(true);
        m_VisibleObjects.push_back(object);
    }
    // These are seen from any distance, so that none may fade as one comes near.
    for (CJ8Chr* character : m_characters.found)
    {
        character->Tick();
        character->GetOptions().fullLevels = true;
    }
}

void CJ8ShapeMgr::FadeOutGathered()
{
    for (CJ8ShapePart* part : m_parts.found)
    {
        if (part->IsAlwaysDrawn() || !FadeOut(*part))
            continue;
        // Render marked this part as culled when it last drew it, and no Tick runs here to decide
        // that anew.
        part->SetCulled(false);
        m_VisibleParts.push_back(part);
    }
    for (CJ8Shape* object : m_objects.found)
    {
        if (!object->IsAlwaysDrawn() && FadeOut(*object))
            m_VisibleObjects.push_back(object);
    }
    for (CJ8Chr* character : m_characters.found)
        character->GetOptions().fullLevels = false;
}

// Pays no heed to the view range. A district out of view is skipped whole, so its parts miss their
// tick; the objects have no districts and are all ticked.
void CJ8ShapeMgr::TickAlwaysDrawn()
{
    m_alwaysPartsInView.clear();
    for (const District& district : m_districts)
    {
        if (g_CameraState.IsOutOfView(district.center, district.radius))
            continue;
        for (CJ8ShapePart* part : district.parts)
        {
            part->Tick();
            if (!part->IsCulled())
                m_alwaysPartsInView.push_back(part);
        }
    }
    for (CJ8Shape* object : m_AlwaysObjects)
        object->Tick();
}

// Characters come from the whole population and not from the gathered ones, so those beyond the
// view range are drawn as well, if the camera test lets them through.
void CJ8ShapeMgr::Render()
{
    for (CJ8ShapePart* part : m_VisibleParts)
    {
        part->RenderAlpha();
        // Also keeps one that is always drawn from being drawn again below.
        part->SetCulled(true);
    }
    for (const CJ8ShapePart* part : m_alwaysPartsInView)
        part->Render();

    for (CJ8Shape* object : m_VisibleObjects)
        object->RenderAlpha();
    for (CJ8Shape* object : m_AlwaysObjects)
        object->RenderAlpha();

    for (const std::unique_ptr<CJ8Chr>& character : m_characters.all)
    {
        if (!IsOutOfView(*character))
            character->Render();
    }
}

void CJ8ShapeMgr::ActivateNear(const Vector3& position, float radius, bool force)
{
    for (const ZoneEvent& event : m_Events)
    {
        if (event.position.Distance(position) <= radius)
        {
            m_currentEvent = event.part;
            ActivateEvent(force);
        }
    }
}

// The event is looked up by part, and the first one with that part answers. Its effect starts even
// when the part is missing or already swaying; `force` matters to the sway alone.
void CJ8ShapeMgr::ActivateEvent(bool force)
{
    const auto event = std::ranges::find(m_Events, m_currentEvent, &ZoneEvent::part);
    if (m_currentEvent == ZonePickResult::kNoPart || event == m_Events.end())
        return;

    if (event->effect != kNoEventEffect && g_pFXManager)
        g_pFXManager->TriggerFX(event->effect, event->position);

    const Vector3 direction = (event->position - m_vCenter).Flat();
    if (CJ8ShapePart* part = GetPart(event->part); part && (force || !part->IsSwaying()))
        part->StartSway(event->swayAmplitude, event->swayRate, event->swayDamping, &direction);
}
