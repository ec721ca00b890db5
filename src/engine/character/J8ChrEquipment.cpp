/*
 * Manages what a character wears and carries: parts, plugs, and the throw weapons that serve as
 * mounts for plugs. Slots own their objects and are filled by copying from the shared caches; the
 * deferred setters instead queue a request on g_ThreadBuffer when the cache does not have the
 * file. PartAlloc and PlugAlloc must come first, since the setters reject slots outside the
 * allocated range. UpdateTrails works out where the blade of a swung weapon has just been.
 */
#include "base/CodePage.h"
#include "base/Log.h"
#include "engine/character/CharacterCaches.h"
#include "engine/character/J8CPart.h"
#include "engine/character/J8CPartSkins.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8Chr.h"
#include "engine/character/J8Joint.h"
#include "engine/character/J8ThrowWeapon.h"
#include "engine/character/Slots.h"
#include "engine/core/J8LockedList.h"

#include <algorithm>

namespace
{
constexpr float kFramesPerTrailSample = 0.2f;

bool MeansNoPart(std::string_view fileName)
{
    return cp949::EqualsNoCase(fileName, "null");
}

// Empties the slot's object, or makes one.
template <class T>
T& Emptied(std::unique_ptr<T>& slot, ResourceSet set)
{
    // Reusing the object keeps pointers to it valid, which PartSetDeferred relies on.
    if (slot)
        slot->Release();
    else
        slot = std::make_unique<T>();
    slot->SetResourceSet(set);
    return *slot;
}

template <class T>
void AllocSlots(std::vector<std::unique_ptr<T>>& slots, int count, ResourceSet set)
{
    // Destroys the old objects, so pointers to them end here; a negative count gives no slots.
    slots.clear();
    slots.resize(std::max(count, 0));
    for (std::unique_ptr<T>& slot : slots)
        Emptied(slot, set);
}

// A file that cannot be loaded leaves the slot's object empty.
template <class T>
T& Fill(std::unique_ptr<T>& slot, CResManager<T>& cache, std::string_view fileName, ResourceSet set)
{
    // Asked first, as the name may be the one that the slot is about to forget.
    const ResourceRef<T> cached = cache.GetOrLoad(fileName, set);
    T& object = Emptied(slot, set);
    if (cached)
        cached->CopyTo(object);
    return object;
}
}  // namespace

void CJ8Chr::PartAlloc(int count)
{
    AllocSlots(m_parts, count, GetResourceSet());
}

// Returns null for a slot out of range or for the name "null"; a file that fails to load or does
// not fit still returns the slot's object, empty.
CJ8CPart* CJ8Chr::PartSet(int slot, std::string_view fileName)
{
    if (!HasIndex(m_parts, slot))
        return nullptr;
    if (MeansNoPart(fileName))
    {
        Emptied(m_parts[slot], GetResourceSet());
        return nullptr;
    }

    CJ8CPart& part = Fill(m_parts[slot], g_PartResManager, fileName, GetResourceSet());
    if (!FitsSkeleton(part))
        part.Release();
    return &part;
}

// The loaded flag tells whether the request is settled. It is false for a bad slot, with a null
// result, and while a load is queued, when the result is the part shown meanwhile.
CJ8CPart* CJ8Chr::PartSetDeferred(int slot, std::string_view fileName, bool& loaded,
                                  std::string_view fallback)
{
    loaded = HasIndex(m_parts, slot);
    if (!loaded)
        return nullptr;

    CJ8CPart& part = m_parts[slot] ? *m_parts[slot] : Emptied(m_parts[slot], GetResourceSet());
    if (part.GetFileName() == NormalizeFileName(fileName))
        return &part;

    loaded = fileName.empty() || MeansNoPart(fileName) || g_PartResManager.Find(fileName, GetResourceSet());
    if (loaded)
    {
        PartSet(slot, fileName);
        // PartSet may have returned null for "null", but part still refers to the same object.
        return &part;
    }

    const ResourceRef<CJ8CPart> standIn = g_PartResManager.Find(fallback, GetResourceSet());
    // If the fallback is not cached either, the slot keeps what it had.
    if (standIn)
        PartSet(slot, fallback);
    g_ThreadBuffer.Push({standIn, std::string(fileName), slot, LoadRequest::Kind::Part, GetResourceSet()});
    return &part;
}

bool CJ8Chr::FitsSkeleton(const CJ8CPart& part) const
{
    // Without joints or skins there is nothing to compare. A skin needing 60 joints fits a
    // skeleton of 60 and fails on one of 59.
    if (m_joints.empty() || !part.GetSkins() || part.GetSkins()->GetRequiredJointCount() <= m_joints.size())
        return true;

    WriteLog("{} - Skin names a joint that {} lacks", part.GetFileName(), m_rootJoint->GetFileName());
    return false;
}

CJ8CPart* CJ8Chr::GetPart(int slot) const
{
    return SlotAt(m_parts, slot);
}

void CJ8Chr::SetDiffuse(const ColorF& color)
{
    ForEachFilled(m_parts, [&](CJ8CPart& part) { part.Material().material.diffuse = color; });
}

void CJ8Chr::RestoreMaterials()
{
    ForEachFilled(m_parts, [](CJ8CPart& part) { part.RestoreMaterial(); });
}

void CJ8Chr::PlugAlloc(int count)
{
    AllocSlots(m_plugs, count, GetResourceSet());
}

CJ8CPlug* CJ8Chr::PlugSet(int slot, std::string_view fileName)
{
    if (!HasIndex(m_plugs, slot))
        return nullptr;

    CJ8CPlug& plug = Fill(m_plugs[slot], g_PlugsResManager, fileName, GetResourceSet());
    // Fill has replaced the contents, so the trail needs its buffers again.
    plug.Trail().Alloc();
    return &plug;
}

CJ8CPlug* CJ8Chr::PlugSetDeferred(int slot, std::string_view fileName, bool& loaded)
{
    loaded = HasIndex(m_plugs, slot);
    if (!loaded)
        return nullptr;

    loaded = fileName.empty() || g_PlugsResManager.Find(fileName, GetResourceSet());
    if (loaded)
        return PlugSet(slot, fileName);

    g_ThreadBuffer.Push({nullptr, std::string(fileName), slot, LoadRequest::Kind::Plug, GetResourceSet()});
    // Unlike a waiting part, a waiting plug shows nothing.
    Emptied(m_plugs[slot], GetResourceSet());
    return nullptr;
}

CJ8CPlug* CJ8Chr::GetPlug(int slot) const
{
    return SlotAt(m_plugs, slot);
}

void CJ8Chr::AllocTrailBuffers()
{
    ForEachFilled(m_plugs, [](CJ8CPlug& plug) { plug.Trail().Alloc(); });
}

void CJ8Chr::UpdateTrails(float detailDistance)
{
    if (!m_rootJoint)
        return;

    const J8AnimClip* clip = Secondary().clip ? Secondary().clip : Primary().clip;
    const float frame = Primary().frame;
    // Equal start and end frames mean no trail; otherwise both ends belong to it.
    const bool swinging = clip && clip->trailStartFrame != clip->trailEndFrame &&
                          clip->trailStartFrame <= frame && frame <= clip->trailEndFrame;

    ForEachFilled(m_plugs, [&](CJ8CPlug& plug) {
        plug.Mesh().SetDetailByDistance(detailDistance);
        plug.Trail().SetOn(swinging && plug.GetType() == CJ8CPlug::kWeaponType && plug.IsVisible() &&
                           plug.Trail().GetSampleCount() > 0);
        if (plug.Trail().IsOn())
            SampleTrail(plug, *clip);
    });
}

void CJ8Chr::SampleTrail(CJ8CPlug& plug, const J8AnimClip& clip)
{
    const CJ8ThrowWeapon* mount = GetThrowWeapon(plug.GetMountIndex());
    CJ8Joint* joint =
        mount && HasIndex(m_joints, mount->GetJointIndex()) ? m_joints[mount->GetJointIndex()] : nullptr;

    for (int i = 0; i < plug.Trail().GetSampleCount(); ++i)
    {
        Matrix44 blade = mount ? mount->GetMatrix() : Matrix44::Identity();
        if (joint)
        {
            // Sample 0 is the present frame and each further one lies 0.2 frames back, though not
            // before the clip's start: at frame 12, sample 3 is taken at 11.4.
            const float frame = Primary().frame - kFramesPerTrailSample * static_cast<float>(i);
            // Posing changes the joint itself, so its matrix must be read before the next turn;
            // after the loop it is left in the pose of the last sample.
            joint->PoseFromRoot(std::max(frame, clip.startFrame));
            blade *= joint->GetMatrix();
        }
        plug.Trail().SetSample(i, blade);
    }
}

CJ8ThrowWeapon& CJ8Chr::AddThrowWeapon()
{
    // The object lives on the heap, so the reference outlasts growth of the vector.
    return *m_throwWeapons.emplace_back(std::make_unique<CJ8ThrowWeapon>());
}

CJ8ThrowWeapon* CJ8Chr::GetThrowWeapon(int index) const
{
    return PutInPlace(SlotAt(m_throwWeapons, index));
}

CJ8ThrowWeapon* CJ8Chr::FindThrowWeapon(std::string_view name) const
{
    const auto isNamed = [name](const auto& weapon) { return weapon->GetName() == name; };
    const auto found = std::find_if(m_throwWeapons.begin(), m_throwWeapons.end(), isNamed);
    return found == m_throwWeapons.end() ? nullptr : PutInPlace(found->get());
}

CJ8ThrowWeapon* CJ8Chr::PutInPlace(CJ8ThrowWeapon* weapon) const
{
    // A weapon at rest is ticked on being asked for, even through a const character; others are
    // returned as they are.
    if (weapon && weapon->IsAtRest())
        TickThrowWeapon(*weapon);
    return weapon;
}

CJ8Chr::StanceMounts CJ8Chr::GetStanceMounts() const
{
    return HasIndex(m_mounts, m_stance) ? m_mounts[m_stance] : StanceMounts{};
}

void CJ8Chr::SwitchPlugMounts(bool first)
{
    const StanceMounts mounts = GetStanceMounts();
    const int mount = first ? mounts.first : mounts.second;
    const int heldMount = first ? mounts.heldFirst : mounts.heldSecond;
    // A stance without such a mount leaves every plug where it is.
    if (!GetThrowWeapon(mount))
        return;

    for (int slot = 0; slot < GetPlugCount(); ++slot)
    {
        // With held slots 2 and 3, those two go to heldMount and the rest to mount.
        if (CJ8CPlug* plug = GetPlug(slot))
            plug->SetMountIndex(slot == m_heldSlots[0] || slot == m_heldSlots[1] ? heldMount : mount);
    }
}

int CJ8Chr::GetHeldMountFirst() const
{
    return GetStanceMounts().heldFirst;
}

int CJ8Chr::GetHeldMountSecond() const
{
    return GetStanceMounts().heldSecond;
}

bool CJ8Chr::SetHeldPlug(int slot, const CJ8CPlug* plug, bool second)
{
    // The last stance is the one that has something in each hand.
    const int mount = m_mounts.back().heldFirst;
    if (!plug || mount == -1 || !HasIndex(m_plugs, slot))
        return false;

    // A plug already in the slot must not be copied, as emptying the slot would wipe it first.
    if (plug != GetPlug(slot))
    {
        plug->CopyTo(Emptied(m_plugs[slot], GetResourceSet()));
        m_plugs[slot]->Trail().Alloc();
    }
    m_plugs[slot]->SetJointIndex(mount);
    m_plugs[slot]->SetMountIndex(mount);
    m_heldSlots[second ? 1 : 0] = slot;
    return true;
}
