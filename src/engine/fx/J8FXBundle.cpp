/*
 * Runs an effect made of parts, each in a slot with its own start time. Load or CopyFrom fills the
 * slots, Start or Restart sets the parts waiting, and Tick and Render then drive them. One clock
 * decides when each waiting part begins. Once all parts have finished, or on an immediate Stop,
 * Reset makes the bundle idle but keeps the parts, so it can be started again.
 */
#include "engine/fx/J8FXBundle.h"

#include "base/ByteWriter.h"
#include "base/Clock.h"
#include "engine/fx/FXPartFactory.h"
#include "engine/fx/J8FXVtxAniMeshPart.h"

#include <algorithm>

CResManager<CJ8FXBundle> g_FXResManager;

namespace
{
// The first version had fewer slots and kinds; the newest added the no-rotation switch.
constexpr int32_t kFirstVersion = 0;
constexpr size_t kFirstVersionSlots = 8;
constexpr int32_t kNewestVersion = 2;
}  // namespace

CJ8FXBundle::CJ8FXBundle() = default;
CJ8FXBundle::~CJ8FXBundle() = default;

template <class Action>
void CJ8FXBundle::ForEachPart(Action action)
{
    for (FXPartSlot& slot : m_slots)
        if (slot.part)
            action(*slot.part);
}

bool CJ8FXBundle::Load(LoadContext& file)
{
    m_slots = {};
    m_endless = false;

    const int32_t version = file.I32();
    m_toolValues = {file.F32(), file.F32()};
    m_scaled = file.Bool8();

    const bool first = version == kFirstVersion;
    // Version 0 stores 8 slots with kinds up to Decal, while later ones fill all kMaxParts. The
    // number has to match, or the rest of the file is read from the wrong place.
    for (FXPartSlot& slot : std::span(m_slots).first(first ? kFirstVersionSlots : kMaxParts))
    {
        if (!LoadSlot(slot, file, first ? FXPartKind::Decal : FXPartKind::VtxAniMesh))
            file.Fail();
    }
    m_noRotation = version >= kNewestVersion && file.Bool8();

    // A part that failed may be half read, so a failed load leaves no parts at all.
    if (file.Failed())
        m_slots = {};
    return !file.Failed();
}

bool CJ8FXBundle::LoadSlot(FXPartSlot& slot, LoadContext& file, FXPartKind lastKind)
{
    // Stored files may hold unknown codes; nothing follows them.
    const auto kind = static_cast<FXPartKind>(file.I32());
    // A kind above the limit for the file's version counts as unknown, even where the factory
    // could make it.
    slot.part = kind <= lastKind ? NewPart(kind) : nullptr;
    if (!slot.part)
        return true;

    slot.startTime = file.FiniteF32();
    return slot.part->Load(file);
}

std::unique_ptr<CJ8FXPart> CJ8FXBundle::NewPart(FXPartKind kind) const
{
    std::unique_ptr<CJ8FXPart> part = CreateFXPart(kind);
    if (part)
    {
        // The resource set and owner are in place before the part is loaded or copied into.
        part->SetResourceSet(GetResourceSet());
        part->SetOwner(this);
    }
    return part;
}

bool CJ8FXBundle::Save(ByteWriter& file)
{
    file.I32(kNewestVersion).Array(m_toolValues).U8(m_scaled);
    for (const FXPartSlot& slot : m_slots)
    {
        file.Write(slot.part ? slot.part->GetKind() : FXPartKind::None);
        if (slot.part && !slot.part->Save(file.F32(slot.startTime)))
            return false;
    }
    file.U8(m_noRotation);
    return true;
}

void CJ8FXBundle::CopyFrom(const CJ8FXBundle& source, bool includeEndless)
{
    // Copying a bundle onto itself would empty each slot before it was read.
    if (&source == this)
        return;

    SetFileName(source.GetFileName());
    m_toolValues = source.m_toolValues;
    m_scaled = source.m_scaled;
    m_noRotation = source.m_noRotation;
    m_endless = false;

    for (size_t i = 0; i < kMaxParts; ++i)
    {
        const auto& [part, startTime] = source.m_slots[i];
        m_slots[i] = {};
        // A part that is left out leaves its slot empty, so the others keep their index.
        if (!part || (!includeEndless && part->GetRecord().lifetime == 0))
            continue;

        // The new part has the source's kind, which the cast in the part's own CopyFrom relies on.
        m_slots[i] = {NewPart(part->GetKind()), startTime};
        m_slots[i].part->CopyFrom(*part);
        m_endless |= part->IsEndless();
    }
}

void CJ8FXBundle::Start(int32_t handle, const Vector3& position, const Vector3* direction)
{
    m_position = position;
    // Without a direction the rotation stays as it was.
    if (direction)
        m_rotation = Matrix44::RotationFromDirection(*direction);
    Restart(handle);
}

void CJ8FXBundle::Restart(int32_t handle)
{
    m_handle = handle;
    m_state = FXBundleState::Playing;
    // Parts still marked finished from an earlier run would make the next Tick end the bundle at
    // once.
    SetPartsState(FXPartState::Waiting);
}

bool CJ8FXBundle::Tick()
{
    if (IsIdle())
        return false;

    m_clock += g_fFrameTime;
    // Empty slots count as finished, so a bundle without parts ends on its first Tick.
    if (IsAllPartsFinished())
    {
        Reset();
        return false;
    }

    for (FXPartSlot& slot : m_slots)
        if (slot.part)
            TickSlot(slot);
    return true;
}

void CJ8FXBundle::TickSlot(FXPartSlot& slot)
{
    CJ8FXPart& part = *slot.part;
    // The clock already includes this frame. With a frame of 0.1 and a start time of 0.03, the
    // part begins at age -0.03, and adding the frame brings it to 0.07.
    if (part.GetState() == FXPartState::Waiting && m_clock >= slot.startTime)
    {
        // A part that is due within the first frame lives only through the rest of that frame.
        if (slot.startTime < g_fFrameTime)
            part.SetAge(-slot.startTime);
        part.Play();
    }
    // The speed is handed on at each tick, before the part moves, so a change takes effect in the
    // same frame.
    part.SetSpeed(m_playSpeed);
    part.Tick();
}

void CJ8FXBundle::Render()
{
    if (IsIdle())
        return;

    ForEachPart([](CJ8FXPart& part) {
        if (part.IsRunning())
            part.Render();
    });
}

bool CJ8FXBundle::Stop(bool immediate)
{
    if (IsIdle())
        return false;

    // Ending is not idle: while the parts fade, Tick and Render go on as before, and Tick resets
    // the bundle when the last has finished. An immediate stop overwrites this state with Idle
    // straight away.
    m_state = FXBundleState::Ending;
    if (immediate)
        Reset();
    else
        ForEachPart([](CJ8FXPart& part) { part.FadeOut(); });
    return true;
}

void CJ8FXBundle::Reset()
{
    m_state = FXBundleState::Idle;
    m_clock = 0;
    m_position = {0, 0, 0};
    m_direction = {0, 0, 1};
    ForEachPart([](CJ8FXPart& part) { part.Reset(); });
}

CJ8FXPart* CJ8FXBundle::GetPart(size_t index) const
{
    return index < kMaxParts ? m_slots[index].part.get() : nullptr;
}

CJ8FXVtxAniMeshPart* CJ8FXBundle::GetMeshPart(size_t index) const
{
    // The cast gives null for a part of another kind as well as for an empty slot or an index out
    // of range.
    return dynamic_cast<CJ8FXVtxAniMeshPart*>(GetPart(index));
}

void CJ8FXBundle::SetPartsState(FXPartState state)
{
    ForEachPart([state](CJ8FXPart& part) { part.SetState(state); });
}

void CJ8FXBundle::SetPartsStartTime(float time)
{
    // Empty slots get the time too, but Save writes it only for slots that hold a part.
    for (FXPartSlot& slot : m_slots)
        slot.startTime = time;
}

bool CJ8FXBundle::IsAllPartsFinished() const
{
    return std::all_of(m_slots.begin(), m_slots.end(), [](const FXPartSlot& slot) {
        return !slot.part || slot.part->GetState() == FXPartState::Finished;
    });
}
