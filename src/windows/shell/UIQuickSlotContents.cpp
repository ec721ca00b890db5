/*
 * Fills, empties, loads and saves the slots of the bar. A bar from the server is first read whole
 * into records; each record with an id then goes through LoadSlot, and for skills LoadSkill, to
 * PlaceIcon, which puts the bar's own copy of an icon into the slot. SendSlots writes the slots
 * back in the same layout of kind, slot and id. m_isKnown ties the two together: until a bar has
 * been loaded or an icon placed, a save is held back.
 */
#include "windows/shell/UIQuickSlot.h"

#include "data/rows/ItemRows.h"
#include "net/PacketFields.h"
#include "net/commands/ItemCommands.h"
#include "windows/character/UISkillItem.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

namespace
{
struct SlotRecord
{
    IconKind kind = IconKind::Item;
    uint16_t slot = 0;  // an item's in the bag, a skill's on the bar
    int32_t id = 0;
};

// An item in plain state passes only if its row says it is permanent, so one without a row is
// refused. In any other state the period no longer matters, but a place in the second inventory
// still rules the item out.
bool IsRefusedItem(const CUIItemIcon& icon)
{
    const ItemTableRow* row = icon.GetRow();
    const bool notStarted =
        icon.item.state == ItemState::Plain && (!row || row->periodType != item_period::kPermanent);
    return notStarted || item_slot::kSecondInventory.Holds(icon.item.slot);
}
}  // namespace

bool CUIQuickSlot::FitsOnBar(const CUIItemIcon& icon)
{
    return icon.GetIconKind() == IconKind::Skill || icon.GetEquipPos() == equip_pos::kStack ||
           icon.GetEquipPos() == equip_pos::kCounter;
}

void CUIQuickSlot::LoadFromServer(ByteReader& in)
{
    // All records are read before a slot is touched, so a message cut short leaves the bar and
    // m_isKnown as they were.
    std::array<SlotRecord, kSlotCount> records;
    for (SlotRecord& record : records)
    {
        record.kind = in.U8() == static_cast<uint8_t>(IconKind::Skill) ? IconKind::Skill : IconKind::Item;
        record.slot = in.U16();
        record.id = in.I32();
    }
    if (in.Failed())
        return;

    m_isKnown = true;
    for (int index = 0; index < kSlotCount; ++index)
        EmptySlot(index);
    // An id of 0 stands for an empty slot, which the loop above has already cleared.
    for (int index = 0; index < kSlotCount; ++index)
        if (const SlotRecord& record = records[index]; record.id != 0)
            LoadSlot(index, record.kind, record.slot, record.id);
    ApplyBars();
}

// The slots are saved only on an orderly way out. By now something else may lie in that place of the bag.
void CUIQuickSlot::LoadSlot(int index, IconKind kind, int bagSlot, int32_t id)
{
    if (IsOnClosedTab(bagSlot))
        return;
    if (kind == IconKind::Skill)
        return LoadSkill(index, id);

    const CUIItemIcon* source = OwnIconAt(bagSlot);
    if (!source || source->item.itemId != id)
    {
        // The saved place is only a hint. If id 500 was saved at slot 12 and something else lies
        // there now, the first stack of 500 is taken; with none left, the slot on the bar stays
        // empty.
        const ItemInstance* stack = FindFirstStack(id);
        source = stack ? OwnIconAt(stack->slot) : nullptr;
    }
    if (source && FitsOnBar(*source))
        PlaceIcon(*source, index);
}

void CUIQuickSlot::LoadSkill(int index, int32_t id)
{
    const LearnedSkill* learned = g_SkillBook.FindSkill(id);
    if (!learned)
        return;
    // A skill has no icon in the bag to copy from, so a temporary one is built here for PlaceIcon.
    const UIPtr<CUIItemIcon> source = MakeUI<CUIItemIcon>();
    source->SetItem({.itemId = id}, IconKind::Skill);
    source->delay.SetState(OverlayOf(learned->coolDown));
    PlaceIcon(*source, index);
}

// Only a save carries the slots; any other sub goes out as a bare request.
bool CUIQuickSlot::SendSlots(QuickSlotSub sub)
{
    // An empty bar would take the place of the one that has yet to come.
    if (sub == QuickSlotSub::Save && !m_isKnown)
        return false;

    ByteWriter request = Request(Command::QuickSlots, sub);
    if (sub == QuickSlotSub::Save)
    {
        for (int index = 0; index < kSlotCount; ++index)
        {
            // An empty slot is sent with these defaults, and LoadFromServer skips it for its id of
            // 0.
            SlotRecord record;
            if (const CUIItemIcon* icon = m_pSlot[index].get())
            {
                record.kind = icon->GetIconKind();
                record.id = icon->item.itemId;
                // One charge does not stand in for another.
                const ItemInstance* stack = IsCharged(*icon) ? &icon->item : FindFirstStack(record.id);
                record.slot =
                    record.kind == IconKind::Skill || !stack ? static_cast<uint16_t>(index) : stack->slot;
            }
            request.U8(static_cast<uint8_t>(record.kind)).U16(record.slot).I32(record.id);
        }
    }
    return Send(request);
}

void CUIQuickSlot::RemoveForgottenSkills()
{
    for (UIPtr<CUIItemIcon>& icon : m_pSlot)
        if (icon && icon->GetIconKind() == IconKind::Skill && !g_SkillBook.FindSkill(icon->item.itemId))
            icon.reset();
    RefreshPage();
}

// Returns false and leaves the slot's present icon alone if the source is refused. The source must
// not be the icon in this same slot, because that one is released before the copy is made.
bool CUIQuickSlot::PlaceIcon(const CUIItemIcon& source, int index)
{
    const bool isSkill = source.GetIconKind() == IconKind::Skill;
    // A skill may have been forgotten while it was on the pointer.
    if (isSkill ? !g_SkillBook.FindSkill(source.item.itemId)
                : source.item.itemId == 0 || IsRefusedItem(source))
        return false;

    EmptySlot(index);
    m_isKnown = true;
    m_pSlot[index] = CopyIcon(source, index);
    CUIItemIcon& icon = *m_pSlot[index];
    const int row = index / kSlotsPerPage;
    // An icon in row 0 starts hidden here; those in further rows show at once if their row is
    // open. If a page had ten slots and one extra bar were open, index 12 would be in row 1 and
    // show, index 22 in row 2 and not.
    icon.SetVisible(row > 0 && row <= m_iExtraBars);

    // A skill placed while the global delay is running has to join it for the time that is left.
    if (isSkill)
        ApplyGlobalDelay(icon);
    FollowBag();
    return true;
}

void CUIQuickSlot::EmptySlot(int index)
{
    m_pSlot[index].reset();
    RefreshPage();
}

// One item or skill may lie in several slots, so callers get them all. The pointers hold only
// until a slot is emptied or filled.
std::vector<CUIItemIcon*> CUIQuickSlot::IconsOf(IconKind kind, int32_t id) const
{
    std::vector<CUIItemIcon*> icons;
    for (const UIPtr<CUIItemIcon>& icon : m_pSlot)
        if (icon && icon->GetIconKind() == kind && icon->item.itemId == id)
            icons.push_back(icon.get());
    return icons;
}
