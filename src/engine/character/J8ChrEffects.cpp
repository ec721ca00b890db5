/*
 * Runs the effects of a character, which come from three places: its own list, the lists held by
 * its parts and plugs, and the action effects that clip cues start. For the last,
 * m_actionEffectSource holds the patterns and m_actionEffects the running copies. TickFXEvents,
 * which belongs after the animation has advanced, starts copies for the cues just met, drops the
 * ended ones and updates the rest. m_startedEffects remembers which indices have been started
 * since the last reset.
 */
#include "engine/character/J8CPart.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8Chr.h"
#include "engine/character/J8FXPlugList.h"
#include "engine/character/Slots.h"
#include "engine/fx/J8FXBundle.h"

#include <algorithm>

namespace
{
// A weapon that is a part rather than a plug has its effects on a hand of the players' skeleton.
constexpr int kFirstWeaponPart = 8;
constexpr int kFirstWeaponJoint = 81;
constexpr int kSecondWeaponJoint = 57;

std::unique_ptr<CJ8FXPlugList> NewList(ResourceSet set)
{
    auto list = std::make_unique<CJ8FXPlugList>();
    list->SetResourceSet(set);
    return list;
}

template <class Visitor>
void ForEachEffect(const CJ8FXPlugList* list, Visitor visit)
{
    if (list)
        ForEachFilled(list->Plugs(), visit);
}

void StartAll(CJ8FXPlugList* list)
{
    if (list)
        list->StartAll();
}

void RemoveEnded(CJ8FXPlugList& list)
{
    // Going from the back, a removal can shift only entries already looked at.
    for (int i = list.GetCount() - 1; i >= 0; --i)
    {
        const CJ8FXBundle* bundle = list.GetPlug(i)->GetBundle();
        if (!bundle || bundle->IsIdle())
            list.RemoveAt(i);
    }
}
}  // namespace

void CJ8Chr::LoadFXPlugList(std::string_view fileName)
{
    m_fxPlugs = NewList(GetResourceSet());
    // Without a list, triggering and stopping by id do nothing.
    if (!m_fxPlugs->LoadFromFile(fileName))
        m_fxPlugs.reset();
}

void CJ8Chr::CopyEffectsTo(CJ8Chr& target) const
{
    target.m_fxPlugs = m_fxPlugs ? NewList(target.GetResourceSet()) : nullptr;
    if (m_fxPlugs && !m_fxPlugs->CopyTo(*target.m_fxPlugs))
        target.m_fxPlugs.reset();
    // The running copies stay behind; a target without a list for them starts no action effects
    // until NewActionFXPlugList gives it one.
    target.m_actionEffectSource = m_actionEffectSource;
}

void CJ8Chr::TriggerFXPlug(int id)
{
    if (m_fxPlugs)
        m_fxPlugs->StartById(id);
}

void CJ8Chr::StopFXPlug(int id, bool immediately)
{
    if (m_fxPlugs)
        m_fxPlugs->StopById(id, immediately);
}

void CJ8Chr::RefreshFXPlugLists()
{
    const auto restart = [](const FXPlugHolder& holder) { StartAll(holder.FindFXPlugList()); };
    StartAll(m_fxPlugs.get());
    ForEachFilled(m_parts, restart);
    ForEachFilled(m_plugs, restart);
}

void CJ8Chr::PlayPartEffects()
{
    ForEachFilled(m_parts, [](const CJ8CPart& part) {
        ForEachEffect(part.FindFXPlugList(), [](CJ8FXPlug& effect) { effect.PlayAllParts(); });
    });
}

FXPlugHolder* CJ8Chr::FindFXPlugHolder(int index, bool ofPlug) const
{
    if (ofPlug)
        return GetPlug(index);
    return GetPart(index);
}

void CJ8Chr::AddFXPlugsByName(const FXPlugRequest& request)
{
    FXPlugHolder* holder = FindFXPlugHolder(request.index, request.ofPlug);
    if (!holder)
        return;

    CJ8FXPlugList& list = holder->GetFXPlugList();
    int slot = request.slot;
    for (const std::string& fileName : request.fileNames)
    {
        // Stops at the first taken slot or at the end, keeping what was added: with three free
        // slots and a request for slot 1, a third file name is dropped.
        if (!HasIndex(list.GetSlots(), slot) || list.GetSlots()[slot] != CJ8FXPlugList::kFreeSlot)
            return;
        // The count before AddPlug is the index that the new effect will get, so this must come
        // first; RemovePartFXPlug later removes by that index.
        list.GetSlots()[slot++] = list.GetCount();

        CJ8FXPlug& effect = list.AddPlug();
        effect.SetBundle(fileName);
        CJ8FXPlug::Options& options = effect.GetOptions();
        options.followJointRotation = options.keepFollowing = options.useOwnerRotation = true;
        if (!request.ofPlug)
            options.jointIndex = request.index == kFirstWeaponPart ? kFirstWeaponJoint : kSecondWeaponJoint;
    }
}

void CJ8Chr::RemovePartFXPlug(int index, bool ofPlug, int slot)
{
    FXPlugHolder* holder = FindFXPlugHolder(index, ofPlug);
    CJ8FXPlugList* list = holder ? holder->FindFXPlugList() : nullptr;
    if (!list || !HasIndex(list->GetSlots(), slot))
        return;

    list->RemoveAt(list->GetSlots()[slot]);
    // The list is not to be used after this, as the holder gives it up.
    if (list->GetCount() == 0)
        holder->ClearFXPlugList();
}

void CJ8Chr::SetFXPlugListByName(std::string_view fileName)
{
    m_actionEffectSource = CJ8Mng<CJ8FXPlugList>::Of(GetResourceSet()).GetOrLoad(fileName);
    NewActionFXPlugList();
}

void CJ8Chr::NewActionFXPlugList()
{
    m_actionEffects = NewList(GetResourceSet());
    m_startedEffects.clear();
}

void CJ8Chr::TickFXEvents()
{
    if (m_level == kCulled || !m_actionEffects)
        return;

    if (const J8AnimClip* clip = Primary().clip)
    {
        for (const J8AnimClip::Cue& cue : clip->effects)
        {
            if (cue.frame > 0 && Primary().HasReached(cue.frame))
                TriggerFXPlugByIndex(cue.id);
        }
    }
    RemoveEnded(*m_actionEffects);
    m_actionEffects->UpdateByCharacter(*this);
}

void CJ8Chr::TriggerFXPlugByIndex(int index)
{
    CJ8FXPlug* source = m_actionEffectSource ? m_actionEffectSource->GetPlug(index) : nullptr;
    if (!source || !m_actionEffects)
        return;

    // A cue met again replaces its running copy rather than adding a second one.
    m_actionEffects->RemoveBySerial(source->GetSerial());
    CJ8FXPlug& copy = m_actionEffects->AddPlug();
    // True for the first start since ResetFXPlugs: a cue met twice with no reset between gives
    // true, then false.
    const bool first = std::ranges::count(m_startedEffects, index) == 0;
    copy.CopyFrom(*source, first);
    if (first)
        m_startedEffects.push_back(index);
    // The speed is taken at the start; a later change of m_speed is not passed on here.
    if (CJ8FXBundle* bundle = copy.GetBundle())
        bundle->SetPlaySpeed(m_speed);
    copy.Start();
}

void CJ8Chr::ResetFXPlugs()
{
    ForEachEffect(m_actionEffects.get(), [](CJ8FXPlug& effect) { effect.ResumeEndlessParts(); });
    m_startedEffects.clear();
}
