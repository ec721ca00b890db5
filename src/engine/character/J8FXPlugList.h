#pragma once

#include "engine/character/J8FXPlug.h"

#include <array>
#include <vector>

// The effects of one character, part, plug or shape.
class CJ8FXPlugList : public CJ8FileObject, public Pooled<CJ8FXPlugList, 50>
{
public:
    static constexpr int kFreeSlot = -1;
    using Slots = std::array<int, 2>;

    CJ8FXPlugList() { AddType(ObjectType::FXPlugList); }

    void Release() override;
    // Does not start the effects.
    bool Load(LoadContext& file) override;
    // Replaces the target's plugs.
    bool CopyTo(CJ8FXPlugList& target) const;

    int GetCount() const { return static_cast<int>(m_plugs.size()); }
    // Null only for an index out of range.
    CJ8FXPlug* GetPlug(int index) const;
    const std::vector<std::unique_ptr<CJ8FXPlug>>& Plugs() const { return m_plugs; }

    CJ8FXPlug& AddPlug();
    void RemoveBySerial(int serial);
    void RemoveAt(int index);
    void Clear();

    // The indices of the plugs that the game has added to those of the file. They follow their plugs
    // when an earlier one is removed, and a removed plug frees its slot.
    Slots& GetSlots() { return m_slots; }

    void StartAll();
    void StartById(int id);
    void StopById(int id, bool immediately);

    void UpdateByCharacter(const CJ8Chr& owner);
    void UpdateByMatrix(const Matrix44& owner);
    void UpdateByShape(const CJ8Shape& owner);
    void Render();

private:
    std::vector<std::unique_ptr<CJ8FXPlug>> m_plugs;
    Slots m_slots{kFreeSlot, kFreeSlot};
};
