/*
 * Reads a character record, empties a character and copies one to another. LoadOrRelease empties a
 * character that already has a skeleton, lets LoadRecord read the fields in file order, and
 * releases everything again on failure. The version and the names-only flag are read early because
 * they decide which later fields exist and whether names are acted on. The joint arrays must be
 * rebuilt before the joint indices are checked against them. CopyTo hands over the same data
 * without a file, leaving equipment, effects and skeleton to helpers.
 */
#include "base/Log.h"
#include "engine/character/CharacterCaches.h"
#include "engine/character/J8CPart.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8Chr.h"
#include "engine/character/J8FXPlugList.h"
#include "engine/character/J8Joint.h"
#include "engine/character/J8SkinDecal.h"
#include "engine/character/J8ThrowWeapon.h"
#include "engine/character/Slots.h"

#include <algorithm>

namespace
{
// Versions count downwards; each is the first to have what it is named for.
constexpr int32_t kActionEffects = -1;
// The tests ask for a version at or below the constant: a file of version -4 has action effects,
// throw weapons, all stances and names, but no names-only flag or decals.
constexpr int32_t kThrowWeapons = -2;
constexpr int32_t kAllStances = -3;
constexpr int32_t kThrowWeaponNames = -4;
constexpr int32_t kNamesOnlyFlag = -5;
constexpr int32_t kSkinDecals = -6;

// Joint index, position and rotation take 4 + 12 + 16 = 32 bytes; the name is not counted, as
// older versions lack it.
constexpr size_t kSmallestThrowWeapon = 32;
constexpr size_t kSmallestDecal = 65;

// The oldest files have no version, and begin with the length of a name, which is not negative.
int32_t ReadVersion(LoadContext& file)
{
    // The peek uses a reader of its own, so a non-negative value stays in the file. A first value
    // of 12 gives version 0 and is read again as a name's length; -4 is consumed.
    return ByteReader(file.Rest()).I32() < 0 ? file.I32() : 0;
}

// Fills the slots from as many file names; through the cache, when there is one.
template <class T>
void LoadSlots(LoadContext& file, std::vector<std::unique_ptr<T>>& slots, CResManager<T>* cache,
               bool namesOnly)
{
    for (std::unique_ptr<T>& slot : slots)
    {
        // Read even when it is not used, to keep the file position in step.
        const std::string name = file.ReadName();
        if (name.empty() || namesOnly)
            continue;

        // The two ways fail differently: a file that does not load leaves an empty object, while a
        // name the cache cannot give leaves a null slot, so users of slots must expect null.
        if (!cache)
        {
            if (!slot->LoadFromFile(name, file.Option()))
                slot->Release();
        }
        else if (const ResourceRef<T> cached = cache->Get(name, slot->GetResourceSet()))
            cached->CopyTo(*slot);
        else
            slot.reset();
    }
}

template <class T>
void CopySlots(const std::vector<std::unique_ptr<T>>& from, const std::vector<std::unique_ptr<T>>& to)
{
    for (size_t i = 0; i < from.size(); ++i)
    {
        // The target must have at least as many slots, each with an object, as PartAlloc and
        // PlugAlloc provide; a null source slot leaves the target's object empty.
        if (from[i])
            from[i]->CopyTo(*to[i]);
    }
}
}  // namespace

void CJ8Chr::Release()
{
    m_level = kNearLevel;
    m_opacity = 1;
    m_options.fullLevels = false;
    m_ownerValues = {};
    m_namesOnly = false;

    m_rootJoint.reset();
    // Follows the reset at once, so that the arrays do not keep pointers into the skeleton just
    // let go.
    RebuildJointArrays();

    m_animList.reset();
    for (Layer& layer : m_layers)
    {
        layer.state.Reset();
        layer.firstJoint = layer.lastJoint = -1;
    }
    m_speed = 1;

    m_parts.clear();
    m_plugs.clear();
    m_throwWeapons.clear();
    m_mounts = {};
    m_decals.clear();

    m_fxPlugs.reset();
    m_actionEffects.reset();
    m_actionEffectSource.reset();
    CJ8TransformCollision::Release();
}

bool CJ8Chr::Load(LoadContext& file)
{
    return LoadOrRelease(file, Source::Files);
}

bool CJ8Chr::Load2(LoadContext& file)
{
    return LoadOrRelease(file, Source::Caches);
}

bool CJ8Chr::LoadOrRelease(LoadContext& file, Source source)
{
    if (m_rootJoint)
        Release();
    if (LoadRecord(file, source))
        return true;

    Release();
    return false;
}

bool CJ8Chr::LoadRecord(LoadContext& file, Source source)
{
    if (!CJ8TransformCollision::Load(file))
        return false;
    m_fileScale = m_scale;

    m_fileVersion = ReadVersion(file);
    const std::string jointsName = file.ReadName();
    m_rootJoint = CJ8Mng<CJ8Joint>::Of(GetResourceSet()).GetOrLoad(jointsName, file.Option());
    // The flag is read only if the version has it; reading it otherwise would swallow the count of
    // parts.
    m_namesOnly = m_fileVersion <= kNamesOnlyFlag && file.Bool32();
    LoadEquipment(file, source);
    LoadLayers(file);
    m_ownerValues = file.Read<decltype(m_ownerValues)>();

    if (const std::string name = file.ReadName(); !name.empty())
        LoadFXPlugList(name);
    if (m_fileVersion <= kActionEffects)
        SetFXPlugListByName(file.ReadName());
    if (m_fileVersion <= kThrowWeapons)
        LoadThrowWeapons(file);

    m_decals.clear();
    for (size_t left = m_fileVersion <= kSkinDecals ? file.ReadCount(kSmallestDecal) : 0; left > 0; --left)
        AddSkinDecal().LoadPlacement(file);

    // Read errors are tested once, after all fields. A missing skeleton is allowed when the file
    // names none.
    if (file.Failed() || (!m_rootJoint && !jointsName.empty()))
        return false;
    RebuildJointArrays();
    return AreJointIndicesSound();
}

void CJ8Chr::LoadEquipment(LoadContext& file, Source source)
{
    const bool cached = source == Source::Caches;
    PartAlloc(static_cast<int>(file.ReadCount(sizeof(int32_t))));
    LoadSlots(file, m_parts, cached ? &g_PartResManager : nullptr, m_namesOnly);
    PlugAlloc(static_cast<int>(file.ReadCount(sizeof(int32_t))));
    LoadSlots(file, m_plugs, cached ? &g_PlugsResManager : nullptr, m_namesOnly);
}

void CJ8Chr::LoadLayers(LoadContext& file)
{
    if (const std::string name = file.ReadName(); !name.empty())
        AnimListSet(name);
    for (Layer& layer : m_layers)
        layer.firstJoint = file.I32();
    // All first joints come before all last ones; the file does not pair them by layer.
    for (Layer& layer : m_layers)
        layer.lastJoint = file.I32();
}

void CJ8Chr::LoadThrowWeapons(LoadContext& file)
{
    m_throwWeapons.clear();
    for (size_t left = file.ReadCount(kSmallestThrowWeapon); left > 0; --left)
    {
        CJ8ThrowWeapon& weapon = AddThrowWeapon();
        weapon.SetJointIndex(file.I32());
        weapon.PosSet(file.Finite<Vector3>());
        weapon.RotSet(file.Finite<Quaternion>());
        weapon.ReCalcMatrix();
        if (m_fileVersion <= kThrowWeaponNames)
            weapon.SetName(file.ReadName());
    }

    // Older files hold one stance, which goes to the first entry; the others keep their values.
    for (StanceMounts& mounts : std::span(m_mounts).first(m_fileVersion <= kAllStances ? m_mounts.size() : 1))
        mounts = file.Read<StanceMounts>();
}

bool CJ8Chr::AreJointIndicesSound() const
{
    const auto layerFits = [this](const Layer& layer) {
        // A first joint of 0 or below passes whatever the last one is; otherwise, with 60 joints,
        // a last joint of 59 passes and 60 fails.
        return layer.firstJoint <= 0 || layer.lastJoint < static_cast<int>(m_joints.size());
    };
    const auto partFits = [this](const auto& part) { return !part || FitsSkeleton(*part); };
    return std::all_of(m_layers.begin(), m_layers.end(), layerFits) &&
           std::all_of(m_parts.begin(), m_parts.end(), partFits);
}

bool CJ8Chr::CopyTo(CJ8Transform& target) const
{
    auto* other = dynamic_cast<CJ8Chr*>(&target);
    if (!other || other == this)
        return CJ8TransformCollision::CopyTo(target);

    if (other->m_rootJoint)
        other->Release();
    // Must follow Release, which would clear the base class values again.
    CJ8TransformCollision::CopyTo(target);
    other->m_fileVersion = m_fileVersion;
    other->m_fileScale = m_fileScale;
    other->m_ownerValues = m_ownerValues;
    other->m_namesOnly = m_namesOnly;

    other->m_animList = m_animList;
    for (size_t i = 0; i < m_layers.size(); ++i)
    {
        // Playback is not copied: the target gets the list but no clip in progress.
        other->m_layers[i].state.Reset();
        other->m_layers[i].firstJoint = m_layers[i].firstJoint;
        other->m_layers[i].lastJoint = m_layers[i].lastJoint;
    }

    CopyEquipmentTo(*other);
    CopyEffectsTo(*other);
    CopySkeletonTo(*other);
    return true;
}

void CJ8Chr::CopyEquipmentTo(CJ8Chr& target) const
{
    target.PartAlloc(GetPartCount());
    target.PlugAlloc(GetPlugCount());
    // With names only, the target gets the right number of slots, left empty.
    if (!m_namesOnly)
    {
        CopySlots(m_parts, target.m_parts);
        CopySlots(m_plugs, target.m_plugs);
    }

    target.m_mounts = m_mounts;
    target.m_throwWeapons.clear();
    for (const auto& weapon : m_throwWeapons)
    {
        CJ8ThrowWeapon& copy = target.AddThrowWeapon();
        weapon->CopyTo(copy);
        copy.SetName(weapon->GetName());
        copy.SetJointIndex(weapon->GetJointIndex());
    }

    target.m_decals.clear();
    for (const auto& decal : m_decals)
    {
        CJ8SkinDecal& copy = target.AddSkinDecal();
        copy.SetName(decal->GetName());
        // How large the picture is, and on which part, is not handed on.
        const CJ8SkinDecal::Placement& place = decal->GetPlacement();
        copy.SetPlacement({.center = place.center,
                           .projectionAxis = place.projectionAxis,
                           .upAxis = place.upAxis,
                           .secondIndex = place.secondIndex,
                           .jointIndex = place.jointIndex,
                           .keepX = place.keepX});
    }
}
