/*
 * Keeps an owner's effects in one ordered list and passes starts, stops, updates and drawing on to
 * them. The two slots refer to plugs by index, so RemoveAt and Clear change them along with
 * m_plugs; erasing a plug in any other way would leave a slot pointing at the wrong one.
 */
#include "engine/character/J8FXPlugList.h"

#include "base/Log.h"
#include "engine/character/Slots.h"

#include <algorithm>

namespace
{
constexpr size_t kSmallestPlugRecord = 40;
}

void CJ8FXPlugList::Release()
{
    CJ8FileObject::Release();
    Clear();
}

bool CJ8FXPlugList::Load(LoadContext& file)
{
    CJ8FileObject::Load(file);
    if (!m_plugs.empty())
        WriteLog("must 0");
    Clear();

    const size_t count = file.ReadCount(kSmallestPlugRecord);
    while (m_plugs.size() < count && !file.Failed())
        AddPlug().Load(file);
    // All or nothing: one broken record drops the plugs read before it as well.
    if (file.Failed())
        Clear();
    return !file.Failed();
}

bool CJ8FXPlugList::CopyTo(CJ8FXPlugList& target) const
{
    // Clearing the target would otherwise destroy the plugs that are to be copied.
    if (&target == this)
        return true;
    target.Clear();
    // The slots are not copied; the target's are free after this. AddPlug sets the target's
    // resource set before CopyFrom makes the effect.
    for (const auto& plug : m_plugs)
        target.AddPlug().CopyFrom(*plug, true);
    return true;
}

CJ8FXPlug* CJ8FXPlugList::GetPlug(int index) const
{
    return SlotAt(m_plugs, index);
}

CJ8FXPlug& CJ8FXPlugList::AddPlug()
{
    CJ8FXPlug& plug = *m_plugs.emplace_back(std::make_unique<CJ8FXPlug>());
    plug.SetResourceSet(GetResourceSet());
    return plug;
}

void CJ8FXPlugList::RemoveBySerial(int serial)
{
    const auto found = std::find_if(m_plugs.begin(), m_plugs.end(),
                                    [serial](const auto& plug) { return plug->GetSerial() == serial; });
    // A serial that is not found gives the index one past the end, which RemoveAt ignores. Copies
    // share their source's serial, and of several just the first goes.
    RemoveAt(static_cast<int>(found - m_plugs.begin()));
}

void CJ8FXPlugList::RemoveAt(int index)
{
    if (!GetPlug(index))
        return;
    m_plugs.erase(m_plugs.begin() + index);
    // With slots 2 and 4, removing plug 2 leaves -1 and 3.
    for (int& slot : m_slots)
    {
        if (slot == index)
            slot = kFreeSlot;
        else if (slot > index)
            --slot;
    }
}

void CJ8FXPlugList::Clear()
{
    m_plugs.clear();
    m_slots.fill(kFreeSlot);
}

void CJ8FXPlugList::StartAll()
{
    for (const auto& plug : m_plugs)
        plug->Start();
}

void CJ8FXPlugList::StartById(int id)
{
    for (const auto& plug : m_plugs)
    {
        // Plugs without an id hold -1, so a negative id must match nothing rather than all of
        // these.
        if (id >= 0 && plug->GetOptions().id == id)
            plug->Start();
    }
}

void CJ8FXPlugList::StopById(int id, bool immediately)
{
    for (const auto& plug : m_plugs)
    {
        if (id >= 0 && plug->GetOptions().id == id)
            plug->Stop(immediately);
    }
}

void CJ8FXPlugList::UpdateByCharacter(const CJ8Chr& owner)
{
    for (const auto& plug : m_plugs)
        plug->UpdateByCharacter(owner);
}

void CJ8FXPlugList::UpdateByMatrix(const Matrix44& owner)
{
    for (const auto& plug : m_plugs)
        plug->UpdateByMatrix(owner);
}

void CJ8FXPlugList::UpdateByShape(const CJ8Shape& owner)
{
    for (const auto& plug : m_plugs)
        plug->UpdateByShape(owner);
}

void CJ8FXPlugList::Render()
{
    for (const auto& plug : m_plugs)
        plug->Render();
}
