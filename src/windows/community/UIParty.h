/*
 * Keeps one set of controls for each of six party places, and the revision of the party they were
 * last drawn from.
 */
#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIButton;
class CJ8UIString;
class CUICharacterStatus2;
class J8UIProgress;
struct PartyMember;

// The other members of the party, each with its health, its effects and, for the leader, a button to send it
// away.
class CUIParty : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr size_t kSlotCount = 6;

    // Points to controls that Load binds or creates. Before that the pointers are null, and Show
    // and Hide use them unchecked.
    struct Slot
    {
        void Show(const PartyMember& member) const;
        void Hide() const;

        CJ8UIBase* frame = nullptr;
        CJ8UIBase* portrait = nullptr;
        J8UIProgress* hp = nullptr;
        J8UIProgress* ki = nullptr;
        CJ8UIString* name = nullptr;
        CJ8UIString* hpText = nullptr;
        CJ8UIString* kiText = nullptr;
        CJ8UIButton* remove = nullptr;
        CUICharacterStatus2* strip = nullptr;
    };

    void ShowMembers();
    void ShowHoverTexts(Point point) const;
    static void Select(const PartyMember& member);
    void AskRemoval(const PartyMember& member);

    std::array<Slot, kSlotCount> m_slots;
    // Starting at -1 differs from a revision of 0 or more, so the first tick in view draws the
    // party.
    int m_shownRevision = -1;
};
