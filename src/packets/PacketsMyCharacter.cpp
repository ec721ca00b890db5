// The local player takes what the server tells of it as it enters the world.

#include "data/ClassCode.h"
#include "data/CustomizeMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/SystemCommands.h"
#include "packets/ItemKeeping.h"
#include "packets/OwnCharacter.h"
#include "packets/PacketFamilies.h"
#include "packets/ReplyEffects.h"
#include "platform/Desktop.h"
#include "settings/OptionMgr.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/GroupCooldowns.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIPremiumItemDraw.h"
#include "windows/items/UIWasteBasket.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/quest/UIQuestHelper.h"
#include "windows/quest/UIQuestWindow.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "world/CurrentZone.h"
#include "world/Initiation.h"
#include "world/OwnPet.h"
#include "world/Premium.h"
#include "world/SecondInventory.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/PetMgr.h"
#include "world/flight/ShotEffects.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"
#include "world/quests/MsInfoMgr.h"

namespace
{

// RecvMyCharacter passes this text and the next to ReportFatalError when the verdict on the packet
// is Invalid.
constexpr int32_t kTableTextError = 3;
constexpr int32_t kTableTextInvalid = 264;
// Inclusive: TakeBody creates the help tip for a character whose level is this or lower.
constexpr int kLastBeginnerLevel = 1;

// An initiation sends the character a second time, in the middle of the game.
void ForgetCharacter(CMyPlayer& me)
{
    CUIHandler& ui = *g_pUIHandler;
    // What has been picked up is let go before the loop below deletes the slots, so that no picked
    // item refers to a slot already emptied.
    CUIItemWndBase::CancelPickedItem();
    me.PutMountAway();
    // The request is a toggle, so it is made only while the flag is set; otherwise it would ask
    // for the opposite.
    if (me.m_bMeditating)
        ui.GetUIGameInfo()->RequestModeToggle();

    for (int slot = 0; slot < item_slot::kCount; ++slot)
    {
        // The second inventory keeps its items. Every other slot is emptied, so that an item which
        // the new packet no longer lists does not linger beside those that TakeItems adds.
        if (!item_slot::kSecondInventory.Holds(slot))
            me.DeleteInvenItem(slot);
    }
    // The book stays empty from here until FillSkillBook runs, so TakeBody and TakeItems must not
    // count on it.
    g_SkillBook = {};
}

// If an entity with this sid is already there, the packet is a repeat after an initiation. The old
// entry is then removed, so that AddMyPlayer can add the player afresh, and the stored role is
// used up: exchange returns it and leaves None, so its effect plays once. On a first entry the
// result is None and the stored role stays untouched.
InitiationRole TakeInitiationRole(int sid)
{
    if (!g_pLifeEntityMgr->Find(sid))
        return InitiationRole::None;

    g_pLifeEntityMgr->RemoveMyPlayer();
    return std::exchange(g_InitiationRole, InitiationRole::None);
}

void TakeBody(CMyPlayer& me, const OwnCharacter& own, InitiationRole role)
{
    me.SetBuffs(own.info.buffs);
    // The form is worked out from the packet's buffs together with the class code, so a buff can
    // give a form other than that of the class itself. The class code goes along as the second
    // argument.
    me.SetFormClass(CLifeEntity::FormOf(own.info.buffs, own.info.classCode), own.info.classCode);
    // The help tip and the stored money depend on this call returning true; the fields after the
    // block are set either way.
    if (me.ApplyOwnCharacterInfo(own.info))
    {
        if (me.GetLevel() <= kLastBeginnerLevel)
            g_pUIHandler->CreateUIHelpTip();
        g_SecondInventory.money = own.info.storedMoney;
    }
    me.m_byCostumeMask = own.info.costumeMask;
    me.m_bPKMode = own.pkMode;
    me.m_byExitMode = own.exitMode;
    g_Premium.abilityRow = own.premiumAbility;

    // The role is None on an ordinary entry, so the effect is seen only after an initiation.
    if (role != InitiationRole::None)
        StartEffect(role == InitiationRole::Inviter ? kEffectInitiated : kEffectInitiator, me.GetPosition(),
                    me.GetDirection());
    me.RefreshStateFX();
    me.SetRunLevel(RunLevel::None, false);
    // All lights go out first, so that none stays on from before; then the one for repeated attack
    // follows the player's setting.
    me.m_stateLights = {};
    me.m_stateLights.Set(StateButton::AttackRepeat, me.m_iAttackRepeat == CMyPlayer::kRepeatingAttack);
    me.SetActiveWeaponSlot(own.info.weaponSlot);
    if (g_pPetMgr)
        g_pPetMgr->SetOwnerSID(own.info.sid);
}

void TellWindows(const OwnCharacter& own)
{
    CUIHandler& ui = *g_pUIHandler;
    ui.GetUIMessanger()->SetClassMark(own.info.classCode);
    g_SecondInventory.lockCode = own.lockCode;
    g_SecondInventory.extended = own.secondInventoryExtended;
    g_SecondInventory.extendedUntil = own.secondInventoryText;

    // The two byte blocks get readers of their own, so whatever their consumers read or fail to
    // read leaves the packet's reader alone.
    ByteReader secondTab(own.secondTab);
    RecvSecondTabState(secondTab);
    ByteReader lootingSlots(own.lootingSlots);
    ui.GetUIAuto2()->SetLootingSlots(lootingSlots);
    // TakeItems must have run by now, as the equipment slots are redrawn from the items in place.
    ui.GetUICharacterInfo()->RefreshEquipSlots();
    SyncGroupCooldowns();
}

// Restores the effect of a charm that was already running when the character entered. A charm that
// has not been started changes nothing, and neither does an item without a table row. The flag is
// only raised here, not lowered.
void NoteActiveItem(const ItemInstance& item)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    if (!row)
        return;

    if (item.state == ItemState::Started && row->kind == item_kind::kPetLevelCharm)
        g_OwnPet.levelGapExempt = true;
}

// The order matters: the outfit's equipment parts are reset, the bag is added, bare hands fill in
// for a missing weapon, and the other items follow.
void TakeItems(CMyPlayer& me, const OwnCharacter& own)
{
    for (const int slot : item_slot::kEquipment)
        me.m_outfit.ResetEquipPart(slot);

    for (const ItemInstance& item : own.bag)
    {
        me.AddInvenItem(item);
        NoteActiveItem(item);
    }

    // Asked only after the bag has been added, since the weapon may be in it. Without this the
    // hand would keep the empty part that the reset above has left.
    if (const int hand = own.info.weaponSlot; !me.GetInvenItem(hand))
        me.m_outfit.SetEquipPart(CPlayerOutfit::BareHands(own.info.classCode, hand), hand, 0, false);

    // These do not go through NoteActiveItem, so a charm counts only when it comes with the bag.
    for (const ItemInstance& item : own.otherItems)
        me.AddInvenItem(item);
    // Last, because the pose depends on the weapon that the slot has ended up with.
    me.RefreshWeaponPose();
}

void FillSkillBook(SkillBook& book, const OwnCharacter& own)
{
    book.levelCount = own.artLevels;
    book.lockLevel = own.techniqueLock;
    book.availablePoints = static_cast<uint32_t>(own.info.techniqueData);
    book.experience = own.info.experience;
    own.learned.Fill(book, own.info.classCode);
}

// Works in two passes: the table of kinds gives the finished and offered quests, then the running
// ones come with their values. A quest that cannot be loaded is passed over.
void LoadQuests(CMsInfoMgr& quests, const OwnCharacter& own)
{
    // The place in the table is the quest's id: Finished at place 7 loads quest 7, while any kind
    // but Finished and Offered at place 8 loads nothing.
    for (int id = 0; id < std::ssize(own.questKinds); ++id)
    {
        const QuestKind kind{own.questKinds[static_cast<size_t>(id)]};
        if (kind != QuestKind::Finished && kind != QuestKind::Offered)
            continue;
        if (MsInfo* quest = quests.Load(id))
            quest->kind = kind;
    }

    for (const OwnCharacter::RunningQuest& running : own.runningQuests)
    {
        // A quest that is already there is reused, and only a missing one is loaded. Values and
        // kind are written in both cases, so a quest from before an initiation is brought up to
        // date too.
        MsInfo* quest = quests.Find(running.id);
        if (!quest)
            quest = quests.Load(running.id, &running.values);
        if (quest)
        {
            quest->values = running.values;
            quest->kind = running.kind;
        }
        // An entry of kind None stands for a quest that the player no longer has, so it goes even
        // if it has just been loaded.
        if (running.kind == QuestKind::None)
            quests.Remove(running.id);
    }

    g_pUIHandler->GetUIQuestHelper()->LoadFile();
    g_pUIHandler->GetUIQuestWindow()->SetTab(0);
}

void RecvMyCharacter(ByteReader& in)
{
    // The packet is read and judged as a whole before anything of the player is touched, so a
    // rejected one leaves the earlier state as it was.
    OwnCharacter own;
    const OwnCharacter::Verdict verdict = own.Read(in);
    if (verdict == OwnCharacter::Verdict::Invalid)
        return platform::ReportFatalError(GetTableString(kTableTextError), GetTableString(kTableTextInvalid));
    // Without the row of its class there is no body to give it.
    if (verdict == OwnCharacter::Verdict::Damaged || !g_pTableMgr->players.Find(own.info.classCode))
        return in.Fail();

    CMyPlayer& me = *g_pMyPlayer;
    // Both fields must be set before TakeBody hands own.info on.
    own.info.camp = me.m_iCamp;             // only the status tells it
    own.info.info.zoneId = g_iEnterZoneID;  // whatever it says, this one is loaded
    // What has been chosen from the bag stays chosen while that is empty.
    g_PendingItems.refill.Restart();
    ForgetCharacter(me);
    const InitiationRole role = TakeInitiationRole(own.info.sid);
    TakeBody(me, own, role);
    TakeItems(me, own);
    // Ends only when the bag has been filled again; until here the slots may be empty just for the
    // moment.
    g_PendingItems.refill.End();
    TellWindows(own);
    FillSkillBook(g_SkillBook, own);

    // The player is added once body and items are complete. SetVisibleCells reads m_regionCell, so
    // UpdateGridCell has to come before it, or the cells around the former place would be used.
    g_pLifeEntityMgr->AddMyPlayer();
    me.UpdateGridCell();
    g_pLifeEntityMgr->SetVisibleCells(me.m_regionCell.x, me.m_regionCell.z);
    SpawnAnimals(me.GetPosition());
    // Set after ForgetCharacter, which tests the same flag to leave the mode.
    if (own.meditating)
        me.m_bMeditating = true;
    LoadQuests(*g_pMsInfoMgr, own);

    SendCommand(Request(Command::System, SystemSub::SightDistance)
                    .F32(static_cast<float>(g_pOptionMgr->CharacterSightDistance())));
    g_pUIHandler->GetUIPremiumItemDraw()->ShowWithCoupon();
    g_pUIHandler->GetUIWasteBasket()->RequestContents();
    g_pCustomizeMgr->MakeLists(own.info.classCode);
}
}  // namespace

PacketRows MyCharacterPackets()
{
    // Static, so that the table outlives the call that returns it.
    static constexpr PacketRow kRows[] = {
        {Command::MyCharacter, RecvMyCharacter},
    };
    return kRows;
}
