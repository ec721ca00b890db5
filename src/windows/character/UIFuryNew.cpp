/*
 * Keeps a row of skill slots in step with the fury arts in the skill book, and uses or describes
 * the one under the mouse. FollowBook rebuilds the slots at load, on each tick and right before a
 * use, so the skill ids held here are just a copy of what the book says. An id of 0 marks an empty
 * slot, which shows its off image and lets the mouse pass through to the base class.
 */
#include "windows/character/UIFuryNew.h"

#include "data/TableMgr.h"
#include "ui/ChildBinder.h"
#include "ui/J8UITooltip.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/items/tooltip/ShinkungTooltip.h"
#include "windows/shell/KeyLabel.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

namespace
{
// A furySlot of 200 means slot 0 and 202 means slot 2.
constexpr int kCodeOfFirstSlot = 200;  // in SkillTableRow::furySlot
}

bool CUIFuryNew::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    ChildBinder bind(*this, "CUIFuryNew");
    for (int i = 0; i < kSlotCount; ++i)
    {
        Slot& slot = m_slots[i];
        slot.onImage = bind.Control(ChildBinder::NumberedID("image_fury_on_%d", i));
        slot.offImage = bind.Control(ChildBinder::NumberedID("image_fury_off_%d", i));
        bind.Control(ChildBinder::NumberedID("bg_%d", i));
        slot.label = bind.Text(ChildBinder::NumberedID("sz_%d", i));
    }
    FollowBook();
    return true;
}

// An art whose row names a slot lies there, and any other where it lies in the book.
void CUIFuryNew::FollowBook()
{
    for (Slot& slot : m_slots)
        slot.skillId = 0;
    for (int place = 0; const LearnedSkill& art : g_SkillBook.furyArts)
    {
        const SkillTableRow* skill = art.id != 0 ? SkillTable::Find(art.id) : nullptr;
        // A furySlot of 201 gives slot 1. A furySlot of 0 gives -200, which is no slot, so the art
        // falls back to its place in the book.
        const int ownSlot = skill ? skill->furySlot - kCodeOfFirstSlot : place;
        const int slot = IsSlot(ownSlot) ? ownSlot : place;
        // Two arts can land in the same slot, and then the later one wins. Arts that end up past
        // the last slot are not shown.
        if (skill && IsSlot(slot))
            m_slots[slot].skillId = art.id;
        // Empty and unknown entries count too, so that place stays the index in the book.
        ++place;
    }
    for (const Slot& slot : m_slots)
    {
        slot.onImage->SetVisible(slot.skillId != 0);
        slot.offImage->SetVisible(slot.skillId == 0);
    }
}

void CUIFuryNew::Tick()
{
    FollowBook();
    CJ8UIBase::Tick();
}

void CUIFuryNew::SetHotkeyText(int slot, std::string_view text)
{
    if (IsSlot(slot))
        m_slots[slot].label->SetString(ShortenKeyText(text));
}

void CUIFuryNew::UseSlot(int slot)
{
    const bool isFull = g_pMyPlayer->m_iFuryState == Fury::kFull && g_pMyPlayer->m_fury.IsReady();
    if (!IsSlot(slot) || !isFull || g_pMyPlayer->m_bBlink)
        return;
    // The use then goes by the book as it is now, not as it was at the last tick.
    FollowBook();
    if (const int32_t skillId = m_slots[slot].skillId; skillId != 0)
        g_pMyPlayer->UseSkill(skillId);
}

MouseResult CUIFuryNew::MouseProc(MouseFlags flags, Point point, Point previous)
{
    for (int i = 0; i < kSlotCount && TakesMouse(); ++i)
    {
        if (m_slots[i].skillId == 0 || !m_slots[i].onImage->IsIn(point))
            continue;

        CUIItemWndBase::DragPickedItem(point, true);
        if (flags & mouse::kLeftPress)
            UseSlot(i);
        else
            ShowTooltip(m_slots[i]);
        return kMouseTaken;
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIFuryNew::ShowTooltip(const Slot& slot)
{
    const ShinkungTableRow* art = ShinkungTable::Find(slot.skillId);
    const SkillTableRow* skill = SkillTable::Find(slot.skillId);
    // A tooltip that is already up stays as it is, so moving the mouse over the slot does not fill
    // it again.
    if (!art || !skill || !g_pUITooltip || g_pUITooltip->IsVisible())
        return;

    CJ8UITooltip& tooltip = *g_pUITooltip;
    tooltip.Clear();
    tooltip.SetOwner(slot.onImage);
    int line = 0;
    tooltip.SetLine(line++, "     ");
    tooltip.SetLine(line++, art->name);
    for (const std::string& text : DescribeFurySkill(*skill))
        tooltip.SetLine(line++, text);
    tooltip.SetLine(line, "[" + slot.label->GetString() + "]");
}
