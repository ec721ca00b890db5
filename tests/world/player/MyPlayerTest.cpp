// The local player while anything around it may change.

#include "engine/fx/J8FXManager.h"
#include "net/PacketFields.h"
#include "net/commands/ItemCommands.h"
#include "tests/world/player/MyPlayerFixture.h"
#include "windows/character/UINewChosicInfo.h"
#include "windows/character/UISingong.h"
#include "windows/character/UISkillItem.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"

#include <gmock/gmock.h>
#include <random>

using namespace testing;
using namespace sample_skill;

namespace
{
// Skills take the bar's cells 0 to 4 and the item the next one, so a hotkey chosen below
// kSkillCount + 1 reaches each of these six.
constexpr int kSkillCount = 5;
constexpr int kBagSlot = 11;

// Adds to the shared fixture a way to refill skills, bag and quick bar. The random test empties
// all of these again and again, and without refills its later steps would find little to use.
class MyPlayer : public MyPlayerFixture
{
protected:
    // Learns the skills, fills the bag's first slot, and puts them all on the bar.
    void Stock(int32_t itemId)
    {
        // The skill book may have been emptied by an earlier event, so the row is set again when
        // its id is 0 and kept otherwise.
        if (g_SkillBook.techniques[0].id == 0)
            g_SkillBook.SetRow(0, kWillowSword);
        me.AddInvenItem(ItemAt(kBagSlot, itemId));
        me.SetMP(100);

        // The bar is filled by the message the server would send, so the normal loading code
        // builds the icons. Each cell takes 7 bytes: kind, a 16-bit slot and a 32-bit id. Item
        // cells after the first carry id 0.
        ByteWriter slots = Request(Command::QuickSlots, QuickSlotSub::Load);
        for (int cell = 0; cell < kSkillCount; ++cell)
        {
            g_SkillBook.SetRowItem(0, cell, kWillowCut + cell, 1);
            slots.U8(static_cast<uint8_t>(IconKind::Skill)).U16(0).I32(kWillowCut + cell);
        }
        for (int slot = kSkillCount; slot < CUIQuickSlot::kSlotCount; ++slot)
            slots.U8(static_cast<uint8_t>(IconKind::Item))
                .U16(kBagSlot)
                .I32(slot == kSkillCount ? itemId : 0);
        world.Receive(ToHex(slots.Data()));
    }
};
}  // namespace

// The sanitizers are the judge.
TEST_F(MyPlayer, AnythingMayGoAwayAtAnyMoment)
{
    // The seed is fixed and the numbers come from a plain remainder, so the same events follow in
    // the same order on every run. The bound must be above 0.
    std::mt19937 chance(11);
    const auto below = [&](int bound) { return static_cast<int>(chance() % static_cast<unsigned>(bound)); };
    const auto somewhere = [&] {
        // The first number is drawn in its own statement, because the order in which function
        // arguments are evaluated is not fixed. Offsets run from -15 to 14.
        const auto east = static_cast<float>(below(30) - 15);
        return world.Near(east, static_cast<float>(below(30) - 15));
    };
    // Fills in the cast's fields directly, as if one had just begun with 0.3 seconds to go. It can
    // therefore run out within the few frames between later events.
    const auto cast = [&](CastKind kind, int sid) {
        me.m_casting.kind = kind;
        me.m_casting.targetSid = sid;
        me.m_casting.slot = kBagSlot;
        me.m_casting.running = true;
        me.m_casting.total = 0.3f;
        me.m_casting.countedAt = GetElapsedTime();
    };
    const auto someSkill = [&] { return kWillowCut + below(kSkillCount); };
    const auto meet = [&](int sid) -> CHumanEntity& {
        CHumanEntity& npc = world.AddNpc(sid, kBandit, somewhere(), -1);
        g_pLifeEntityMgr->SelectTarget(sid);
        return npc;
    };
    // No skill may be used on the village's safe tiles.
    for (float east = -16; east <= 16; east += 1)
        for (float north = -16; north <= 16; north += 1)
            TileAt(world.Near(east, north)).flags &= ~tile_flag::kSafeZone;

    // The sid passed in is one of two foes, so events often hit someone that an earlier one
    // created, selected or removed. Adding an NPC is listed twice to keep up with the deletions.
    // With 27 entries and 1000 steps, each gets about 37 turns.
    const std::function<void(int)> events[] = {
        [&](int sid) { world.AddNpc(sid, kBandit, somewhere(), -1); },
        [&](int sid) { world.AddNpc(sid, kBandit, somewhere(), -1); },
        [&](int sid) { g_pLifeEntityMgr->Delete(sid); },
        [&](int sid) { g_pLifeEntityMgr->SetActionOf(sid, {ActionType::Die}); },
        [&](int sid) {
            g_pLifeEntityMgr->SetActionOf(sid, {ActionType::MeleeAttack, TestWorld::kMySid});
        },
        [&](int sid) { g_pLifeEntityMgr->SelectTarget(sid); },
        [&](int) { me.SetCombatStance(true, true); },
        [&](int) { me.SetClickCommand(ClickCommand::Attack); },
        [&](int) { GrantAttack(1); },
        [&](int) { me.m_attackKind = static_cast<AttackKind>(below(kAttackKindCount)); },
        [&](int) { me.WalkToward(somewhere(), 4); },
        [&](int) { me.Teleport(somewhere()); },
        [&](int sid) { cast(static_cast<CastKind>(below(3)), sid); },
        [&](int) { g_pFXManager->Release(); },
        [&](int) { me.m_duel.CreateVsFlag(250, 230); },
        [&](int) { me.MountPet({.tid = 6002}); },
        [&](int) { me.Dismount(false); },
        [&](int) { Stock(below(2) ? sample_item::kPotion : sample_item::kSword); },
        [&](int) { g_pUIHandler->GetUIQuickSlot()->UseByHotkey(below(kSkillCount + 1)); },
        [&](int) { g_pUIHandler->PickUpItem(OwnIconAt(kBagSlot)); },
        [&](int) {
            const CUINewChosicInfo* panel = g_pUIHandler->GetUISingong()->GetPanel(0);
            // The panel and the icon may both be missing after the skill row has been removed, so
            // each is tested before the pick.
            if (CUISkillItem* icon = panel ? panel->GetIcon(below(kSkillCount)) : nullptr)
                CUIItemWndBase::PickUpItem(icon, PickMode::Skill);
        },
        [&](int) { g_pUIHandler->RejectPickedItem(); },  // reads the icon that the pick came from
        [&](int) { me.DeleteInvenItem(kBagSlot); },
        [&](int) { g_SkillBook.RemoveRow(0, kWillowSword); },
        [&](int) { g_SkillBook = {}; },
        [&](int sid) {
            meet(sid);
            Stock(sample_item::kPotion);
            me.SetCombatStance(true, true);
            me.UseSkill(someSkill());
        },
        [&](int sid) {
            const Vector3 place = meet(sid).GetPosition();
            me.SetInteractTarget(below(2) ? InteractKind::Npc : InteractKind::GroundObject, sid, place, 0);
            me.Interact();
        },
    };

    // Remembers which approaches were really under way after an event. Without the check at the
    // end, the run could pass although the player never walked up to anything.
    std::set<MovePurpose> approaches;
    for (int step = 0; step < 1000; ++step)
    {
        const auto& event = events[below(std::size(events))];
        event(kFoe + below(2));
        world.Frames(below(5));
        ASSERT_TRUE(me.GetPosition().IsFinite());
        if (me.IsInSpecialAction())
            approaches.insert(me.m_move.purpose);
    }
    EXPECT_THAT(approaches,
                IsSupersetOf({MovePurpose::Attack, MovePurpose::Interaction, MovePurpose::Skill}));
}
