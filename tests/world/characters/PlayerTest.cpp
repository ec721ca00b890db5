/*
 * Checks what a player looks like and does as its equipment, class, form, size, mount and stall
 * change. Most tests alter a field, a table row or an equipment record, call the method that
 * refreshes the model, let some frames pass and then read parts, plugs, scale or clip back from
 * the model. The fixture's player is somebody else's; the local player is reached through
 * g_pMyPlayer. Files may load over several frames, which is why many checks come after Frames or
 * RunFor. Tables, options and managers are globals, so rows are changed in place and read again by
 * the code under test.
 */
#include "world/characters/Player.h"

#include "base/Clock.h"
#include "base/Random.h"
#include "data/TableMgr.h"
#include "engine/character/J8CPart.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8FXPlugList.h"
#include "engine/core/Device.h"
#include "engine/fx/J8FXBundle.h"
#include "engine/fx/J8FXManager.h"
#include "procedures/GameProc.h"
#include "settings/OptionMgr.h"
#include "tests/support/TestDevice.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIString.h"
#include "world/MunpaDataMgr.h"
#include "world/WordFilter.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/PlayerBody.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"
#include "world/movement/MoveController.h"
#include "world/overhead/UIChatBoard.h"
#include "world/overhead/UISelectEntity.h"
#include "world/overhead/UISignBoard.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

namespace
{
constexpr int kSid = 1;
constexpr int32_t kBuns = 9000003;
constexpr int kSnowWolfNpc = 2102;

class PlayerTest : public testing::Test
{
protected:
    // The members are built before this body runs, so the player already exists when its equipment
    // is refreshed.
    PlayerTest() { g_pLifeEntityMgr->RefreshEquipment(kSid); }

    ItemTableRow& NewRow(int equipPos)
    {
        // The id is raised before use, so the first row is 8,000,001 and no two rows made by one
        // test share an id.
        ItemTableRow& row = g_pTableMgr->items.Add(++m_lastId);
        row.equipPos = static_cast<uint16_t>(equipPos);
        return row;
    }

    static ItemInstance ItemOf(const ItemTableRow& row, int slot)
    {
        return {.itemId = row.id, .slot = static_cast<uint16_t>(slot)};
    }

    ItemInstance NewWeapon(const std::string& plug, uint8_t kind = 102, int slot = item_slot::kWeapon)
    {
        // The row is of the weapon position whatever slot is passed; only the instance carries the
        // slot. That is how a weapon gets into the second weapon slot.
        ItemTableRow& row = NewRow(item_slot::kWeapon);
        row.kind = kind;
        row.model.body = "Character\\Chr\\" + plug + ".j8cplug";
        return ItemOf(row, slot);
    }

    ItemInstance NewGarment(int slot, const std::string& part)
    {
        const ItemTableRow& row = NewRow(slot);
        const std::string file = part == "null" ? part : "Character\\Chr\\" + part + ".j8cpart";
        // Every entry gets the same file, so the result does not depend on which entry the
        // player's look picks. The word "null" is passed on without a path and stands for an item
        // that shows no part.
        g_pTableMgr->itemAppearances.Add(row.id).models.fill({file, "null"});
        return ItemOf(row, slot);
    }

    ItemInstance NewPet(PetType type)
    {
        const ItemTableRow& row = NewRow(item_slot::kPet);
        PetTableRow& pet = g_pTableMgr->pets.Add(row.id);
        pet.petType = type;
        pet.modelKind = 1;
        pet.modelFile = "Character\\Chr\\snow_wolf.j8chr";
        // Unused parts must say "null"; just the first one has a file, so the pet's model is made
        // of a single part.
        pet.parts.fill("null");
        pet.parts[0] = "Character\\Chr\\snow_wolf.j8cpart";
        return ItemOf(row, item_slot::kPet);
    }

    static void TakeForm(CPlayer& beast, bool on)
    {
        // The buff entry holds a pointer to this row, so the row is static and outlives the call.
        static const BuffTableRow form{
            .name = "Form", .kind = static_cast<uint8_t>(BuffKind::Form), .classCode = 52};
        // SetBuffs replaces the whole list, so switching off also drops any other buff.
        // RefreshForm then derives the form from the list as it is now.
        beast.SetBuffs(on ? std::vector<BuffEntry>{{&form}} : std::vector<BuffEntry>{});
        beast.RefreshForm();
    }

    void Wear(const ItemInstance& item, bool deferred = false)
    {
        // The item goes into the slot it names itself. With deferred set, its file is queued and
        // arrives in a later frame.
        player.m_outfit.SetEquipPart(item, item.slot, 0, deferred);
    }
    std::string Part(int index) const { return player.Model().GetPart(index)->GetFileName(); }
    std::string Plug(int index) const { return player.Model().GetPlug(index)->GetFileName(); }
    float Size() const { return player.Model().GetScale().y; }

    // The world has to be declared before the player, whose initialiser calls it.
    TestWorld world;
    CPlayer& player = world.AddPlayer(kSid, world.Near(1, 3));

private:
    int32_t m_lastId = 8'000'000;
};
}  // namespace

// ---- Equipment

TEST_F(PlayerTest, AnItemGoesOnlyWhereItFits)
{
    // Position and slot numbers are not the same thing: 3 fits slot 4 but not 2, 310 fits 9, and
    // 311 fits 2. Position 11 does not even fit slot 11, and a negative slot is refused.
    const struct
    {
        int equipPos;
        int slot;
        bool fits;
    } cases[] = {{0, 0, true},    {0, 1, false},  {3, 4, true},    {3, 2, false},   {310, 9, true},
                 {310, 2, false}, {311, 2, true}, {312, 2, false}, {11, 11, false}, {0, -1, false}};

    for (const auto& [equipPos, slot, fits] : cases)
    {
        const ItemInstance item = ItemOf(NewRow(equipPos), 100);
        player.m_outfit.SetEquipPart(item, slot, 0, false);
        // The record is found under the item's own slot, 100, not under the slot it was put in. A
        // refused item can leave the record of an earlier case there, so the ids are compared and
        // not just whether there is a record.
        const ItemInstance* worn = player.m_outfit.FindEquipRecord(100);
        EXPECT_EQ(worn && worn->itemId == item.itemId, fits) << equipPos << " in " << slot;
    }
}

TEST_F(PlayerTest, OnlyTheActiveWeaponIsShownAndDecidesHowItFights)
{
    // A weapon in the second slot is not the active one, so nothing appears in the hand.
    Wear(NewWeapon("spear", 104, item_slot::kSecondWeapon));
    EXPECT_EQ(Plug(body_plug::kWeapon), "");

    // One paired weapon fills both hands. The single sword that follows must clear the second plug
    // again, or half of the pair would stay visible.
    Wear(NewWeapon("sabre", item_kind::kPairedWeapon));
    EXPECT_EQ(player.m_attackKind, AttackKind::TwinBlades);
    EXPECT_THAT(Plug(body_plug::kSecondWeapon), HasSubstr("sabre"));

    Wear(NewWeapon("sword"));
    EXPECT_THAT(Plug(body_plug::kWeapon), HasSubstr("sword"));
    EXPECT_EQ(Plug(body_plug::kSecondWeapon), "");

    // Bare hands are an item too, one that depends on the class. Wearing it empties the plug and
    // brings back the part for the hands.
    Wear(CPlayerOutfit::BareHands(player.m_iClass, item_slot::kWeapon));
    EXPECT_EQ(player.m_attackKind, AttackKind::Unarmed);
    EXPECT_EQ(Plug(body_plug::kWeapon), "");
    EXPECT_THAT(Part(body_part::kHands), HasSubstr("hands"));
}

TEST_F(PlayerTest, TheHeadShowsTheHatTheOwnLookOrTheClasssHair)
{
    // Kept for the last check, where the class's hair has to come back.
    const std::string classHair = Part(body_part::kHead);
    player.SetLook(0, kBuns, 0);
    const std::string ownHair = Part(body_part::kHead);
    EXPECT_NE(ownHair, classHair);

    // A hat without a part of its own leaves the player's chosen hair in view.
    Wear(NewGarment(item_slot::kHead, "null"));
    EXPECT_EQ(Part(body_part::kHead), ownHair);

    ItemInstance hat = NewGarment(item_slot::kHead, "hat_straw");
    Wear(hat);
    EXPECT_THAT(Part(body_part::kHead), HasSubstr("hat_straw"));

    // The appearance id names another item whose model is shown instead of the hat's own, while
    // the item worn stays the hat.
    hat.appearanceId = NewGarment(item_slot::kHead, "hair_wild").itemId;
    Wear(hat);
    EXPECT_THAT(Part(body_part::kHead), HasSubstr("hair_wild"));

    // Changing the flag is followed by LoadEquipPart, which works out the head anew from the
    // record; the hat itself stays worn.
    player.m_bShowsHat = false;
    player.m_outfit.LoadEquipPart(item_slot::kHead);
    EXPECT_EQ(Part(body_part::kHead), ownHair);

    player.m_bShowsHat = true;
    player.m_iClass = 73;
    // With this mark on the hat's row, a player of class 73 gets neither the hat nor its chosen
    // hair but the class's hair.
    g_pTableMgr->items.Find(hat.itemId)->tier2Excluded = 1;
    player.m_outfit.LoadEquipPart(item_slot::kHead);
    EXPECT_EQ(Part(body_part::kHead), classHair);
}

TEST_F(PlayerTest, DeferredFilesArriveOneAFrameAndNeverOverWhatReplacedThem)
{
    const std::string robe = Part(body_part::kClothes);
    // Three files are queued here: clothes, weapon and hat. The head is then replaced at once, so
    // the queued hat is out of date before it arrives.
    Wear(NewGarment(item_slot::kClothes, "armour_plate"), true);
    Wear(NewWeapon("spear"), true);
    Wear(NewGarment(item_slot::kHead, "hat_straw"), true);
    Wear(NewGarment(item_slot::kHead, "hair_wild"));
    EXPECT_EQ(Part(body_part::kClothes), robe);

    // One frame delivers one file, in the order of the queue: the clothes are there and the spear
    // is not.
    world.Frames();
    EXPECT_THAT(Part(body_part::kClothes), HasSubstr("armour_plate"));
    EXPECT_EQ(Plug(body_plug::kWeapon), "");

    // Three more frames are enough for the two files left. The late hat must be dropped and not
    // laid over the hair.
    world.Frames(3);
    EXPECT_THAT(Plug(body_plug::kWeapon), HasSubstr("spear"));
    EXPECT_THAT(Part(body_part::kHead), HasSubstr("hair_wild"));
    EXPECT_TRUE(g_ThreadBuffer.IsEmpty());
}

// ---- Shapes and sizes

TEST_F(PlayerTest, AfterAnNpcsShapeItIsDressedFromItsOwnRecords)
{
    Wear(NewWeapon("sabre", 103));
    const Vector3 place = player.GetPosition();

    // The scale is read from the NPC's row when the shape is taken, so it has to be set first: 150
    // percent gives 1.5.
    g_pTableMgr->npcs.Find(kSnowWolfNpc)->scalePercent = 150;
    player.TransformToNpc(kSnowWolfNpc);
    // Clothes put on in an NPC's shape go into the records without touching the model, which still
    // has one part.
    Wear(NewGarment(item_slot::kClothes, "armour_plate"));
    world.Frames(2);
    EXPECT_EQ(player.Model().GetPartCount(), 1);
    EXPECT_EQ(player.Model().Primary().clipIndex, npc_clip::kStand);
    EXPECT_FLOAT_EQ(Size(), 1.5f);

    // ReloadModel ends the shape and dresses the player from its records, which now include the
    // clothes it put on meanwhile. Place and standing clip must come out as before.
    player.ReloadModel();
    world.Frames(2);
    EXPECT_THAT(Part(body_part::kClothes), HasSubstr("armour_plate"));
    EXPECT_THAT(Plug(body_plug::kWeapon), HasSubstr("sabre"));
    EXPECT_EQ(player.Model().Primary().clipIndex, 21);
    EXPECT_EQ(player.GetPosition(), place);
}

TEST_F(PlayerTest, ANewAppearanceEndsAnNpcsShapeEvenWhenTheModelIsToBeKept)
{
    player.TransformToNpc(kSnowWolfNpc);
    // The last argument asks for the model to be kept. The wolf's model must still give way, or
    // the player would stay a wolf with the new record.
    ASSERT_TRUE(player.ApplyAppearInfo(world.PlayerRecord(kSid, world.Near(1, 3)), true));
    EXPECT_EQ(player.Model().GetPartCount(), body_part::kCount);
}

TEST_F(PlayerTest, OnlyAShapeShifterTakesAFormAndLosesItWithTheBuff)
{
    // Class 53 takes no form, so the request leaves the class row as it was.
    player.SetFormClass(52);
    EXPECT_EQ(player.m_pClassRow->id, 53);

    CPlayer& beast = world.AddPlayer(2, world.Near(2, 3), 50);
    world.Frames();
    // The two bodies have different numbers of joints, so this count tells which of the two is
    // shown.
    const size_t ownJoints = beast.Model().GetJointMatrices().size();
    TakeForm(beast, true);
    world.Frames(3);
    EXPECT_EQ(beast.m_pClassRow->id, 52);
    EXPECT_NE(beast.Model().GetJointMatrices().size(), ownJoints);

    TakeForm(beast, false);
    world.Frames(3);
    EXPECT_EQ(beast.Model().GetJointMatrices().size(), ownJoints);

    TakeForm(beast, true);
    // The action comes before any frame has passed since the buff, so the change of form and the
    // start of the action fall together. The form must not be lost to it.
    g_pLifeEntityMgr->SetActionOf(beast.GetSID(), {ActionType::Cheer});
    world.Frames(3);
    EXPECT_NE(beast.Model().GetJointMatrices().size(), ownJoints)
        << "what it does at once, it does in its form";
}

TEST_F(PlayerTest, AFormBeginsAndEndsOnAWalkAndInAnNpcsShapeToo)
{
    CPlayer& beast = world.AddPlayer(2, world.Near(2, 3), 50);
    const Vector3 goal = world.Near(2, 23);
    // The walk of about 20 units at speed 8 takes some 2.5 seconds. The two half seconds in the
    // loop and the two seconds after it cover that, so the goal is reached only if neither change
    // of form stops the walk.
    beast.SetMove({.start = beast.GetPosition(),
                   .end = goal,
                   .speed = 8,
                   .startTime = GetElapsedTime(),
                   .mode = MoveMode::Walk});
    beast.SetAction({.type = ActionType::Move, .point = goal});
    for (const bool on : {true, false})
    {
        TakeForm(beast, on);
        world.RunFor(0.5);
        EXPECT_EQ(beast.m_pClassRow->id, on ? 52 : 50);
        EXPECT_EQ(beast.GetActionState(), ActionState::Moving);
    }
    world.RunFor(2);
    EXPECT_EQ(beast.GetPosition().Flat(), goal.Flat());

    for (const bool on : {true, false})
    {
        // The form changes while the wolf's shape hides it. Once ReloadModel ends that shape, the
        // class row must match the buffs held at that moment.
        beast.TransformToNpc(kSnowWolfNpc);
        TakeForm(beast, on);
        beast.ReloadModel();
        EXPECT_EQ(beast.m_pClassRow->id, on ? 52 : 50);
    }
}

TEST_F(PlayerTest, TheLocalPlayerTakesAPoseInANewFormToo)
{
    CMyPlayer& me = *g_pMyPlayer;
    // The class is set on the field alone; the form buff that follows brings the new model, and
    // the frames give it time to load.
    me.m_iClass = 50;
    TakeForm(me, true);
    world.Frames(3);
    me.AddBuff(TestWorld::Buff(BuffKind{11}));
    world.Frames(3);
    EXPECT_EQ(me.GetClip(), 693);
}

TEST_F(PlayerTest, AnAppraisalInAnNpcsShapeLeavesThePlayerReadyToFight)
{
    CMyPlayer& me = *g_pMyPlayer;
    me.TransformToNpc(kSnowWolfNpc);
    me.SetCombatStance(true, true);
    me.m_casting.OnAppraiseConfirmed();
    // The wait is for readiness and not for a clip, since the wolf's body has clips of its own.
    EXPECT_TRUE(world.RunUntil([&] { return me.IsReadyForCommand(); }));
}

TEST_F(PlayerTest, AnEmoteEndsInAnyShape)
{
    // Somebody else's player and the local one are both tried, since each could get stuck in its
    // own way.
    for (const int sid : {kSid, TestWorld::kMySid})
    {
        CLifeEntity& who = *g_pLifeEntityMgr->Find(sid);
        who.TransformToNpc(kSnowWolfNpc);
        // The loop counts through the enum's numbers, so the emotes have to stay in one unbroken
        // run from FirstEmote to LastEmote.
        for (int type = static_cast<int>(ActionType::FirstEmote);
             type <= static_cast<int>(ActionType::LastEmote); ++type)
        {
            who.SetAction({static_cast<ActionType>(type)});
            world.Frames(2);
            // Each emote has five seconds to fall back to standing, although the wolf may have no
            // clip for it.
            EXPECT_TRUE(world.RunUntil([&] { return who.GetMotion() == Motion::Stand; }, 5)) << type;
        }
    }
}

TEST_F(PlayerTest, WhoMeditatesIsSeatedAgainAfterABlow)
{
    constexpr int kWolf = 20001;
    for (const int sid : {kSid, TestWorld::kMySid})
    {
        g_pLifeEntityMgr->SetStance(sid, true, false);
        // Four seconds bring the player past the start of the meditation; the same time after the
        // blow lets the hit play out and the seat be taken again without a new SetStance.
        world.RunFor(4);
        g_pLifeEntityMgr->ReactToHit(kWolf, sid);
        EXPECT_EQ(g_pLifeEntityMgr->Find(sid)->GetMotion(), Motion::Hit) << sid;
        world.RunFor(4);
        EXPECT_EQ(g_pLifeEntityMgr->Find(sid)->GetMotion(), Motion::Meditate) << sid;
    }
}

TEST_F(PlayerTest, TheLocalPlayerMeditatesHiddenAndInEachNewShape)
{
    CMyPlayer& me = *g_pMyPlayer;
    me.AddBuff(TestWorld::Buff(BuffKind::Stealth));
    g_pLifeEntityMgr->SetStance(me.GetSID(), true, false);
    EXPECT_EQ(me.GetMotion(), Motion::StartMeditation);
    // The shape changes twice while the player is still sitting down. The meditation has to carry
    // over from body to body and not fall back to standing.
    me.TransformToNpc(kSnowWolfNpc);
    me.ReloadModel();
    world.RunFor(1);
    EXPECT_EQ(me.GetMotion(), Motion::Meditate);
}

TEST_F(PlayerTest, SizeFollowsRankSizeStateAndZoneHoweverOftenItIsRefreshed)
{
    using enum ZoneScaleRule;
    // The natural step gives 1.1, a high rank adds 0.1 and a giant 0.5, so 1.1 + 0.5 is 1.6. The
    // shrinking zone brings 1.2 down to 0.6 but leaves a giant alone. The last row depends on the
    // one before it: its size is refused, and the 1.6 reached there stays.
    const struct
    {
        const char* name;
        int8_t natural;
        int pkState;
        int furyState;
        ZoneScaleRule rule;
        float factor;
    } cases[] = {
        {"natural", 2, 0, 0, Natural, 1.1f},
        {"a high rank", 2, 1, 0, Natural, 1.2f},
        {"a low rank", 2, 30, 0, Natural, 1.1f},
        {"a shrinking zone", 2, 1, 0, Shrunk, 0.6f},
        {"a uniform zone", 2, 1, 0, Uniform, 1},
        {"a giant", 2, 0, 203, Shrunk, 1.6f},
        {"too large: as before", 3, 0, 203, Natural, 1.6f},
    };

    const float plain = Size();
    for (const auto& [name, natural, pkState, furyState, rule, factor] : cases)
    {
        g_pTableMgr->zones.Find(TestWorld::kZoneId)->scaleRule = rule;
        player.m_byNaturalScaleStep = natural;
        player.m_iPKState = pkState;
        player.m_iFuryState = furyState;
        // The second refresh must change nothing. If the factor were applied to the current size,
        // 1.1 would become 1.21.
        for (int again = 0; again < 2; ++again)
        {
            player.RefreshScale();
            EXPECT_FLOAT_EQ(Size(), plain * factor) << name;
        }
    }
}

TEST_F(PlayerTest, AGiantShrinksBackAlsoWhileItsEffectIsNotShown)
{
    const float plain = Size();
    const float height = player.GetHeight();
    // An invisible player shows no effect for the change, so neither growing nor shrinking may
    // wait for one.
    player.m_bVisible = false;
    // The assignment inside the call sets the field and passes the same value on, so that the
    // state held and the state applied agree.
    player.ApplySizeState(player.m_iFuryState = 203);
    EXPECT_NEAR(player.GetHeight(), height * 1.5f, 0.05f);

    player.ApplySizeState(player.m_iFuryState = 0);
    EXPECT_FLOAT_EQ(Size(), plain);
}

TEST_F(PlayerTest, AFallenOneThatGrowsIsMeasuredAsItStands)
{
    const float height = player.GetHeight();
    player.SetAction({ActionType::Die});
    // Starts the falling motion at once; after three seconds the body lies on the ground.
    player.UpdateMotion();
    world.RunFor(3);
    player.SetPKState(1, 0);
    // A lying body is much lower than a standing one. The new height must be the old standing one
    // times 1.1 and not be taken from the pose.
    EXPECT_NEAR(player.GetHeight(), height * 1.1f, 0.05f);
}

TEST_F(PlayerTest, InAnNpcsShapeItHasThatNpcsSize)
{
    player.TransformToNpc(kSnowWolfNpc);
    const float size = Size();
    for (const int furyState : {201, 203, 0})
    {
        // The state is kept in the field, but the wolf's size does not follow it: neither growing
        // nor returning to 0 changes the scale.
        player.ApplySizeState(player.m_iFuryState = furyState);
        EXPECT_FLOAT_EQ(Size(), size) << furyState;
    }
}

TEST_F(PlayerTest, TheEmblemReachesATabardThatIsWornAlready)
{
    constexpr int kTabard = 15002;
    constexpr int kGuild = 5;
    player.SetMunpa(kGuild, false);
    // The guild is known but its mark is not, so the tabard is worn without an emblem at first.
    Wear({.itemId = kTabard, .slot = item_slot::kClothes});
    EXPECT_FALSE(player.Model().GetOptions().showDecal);

    MunpaMark mark{.dwID = kGuild};
    // One byte other than zero makes the mark differ from an empty one.
    mark.byMark[0] = 1;
    // The mark's arrival has to reach players who already wear the tabard; nothing is put on again
    // here.
    g_pMunpaDataMgr->UpdateMunpaMark(mark);
    EXPECT_TRUE(player.Model().GetOptions().showDecal);
}

TEST_F(PlayerTest, ABodySizeIsAPercentageOfTheSteppedSize)
{
    player.SetScaleStep(4);
    const float stepped = Size();
    // The percentage applies to the stepped size and not to the plain one, so 150 gives 1.5 times
    // what step 4 gave.
    player.SetBodySize(BodySize::Resized, 150);
    EXPECT_FLOAT_EQ(Size(), stepped * 1.5f);
    // A percentage of 0 is ignored and the 1.5 stays; it takes BodySize::Plain to go back to the
    // stepped size.
    player.SetBodySize(BodySize::Resized, 0);
    EXPECT_FLOAT_EQ(Size(), stepped * 1.5f);
    player.SetBodySize(BodySize::Plain, 0);
    EXPECT_FLOAT_EQ(Size(), stepped);
}

TEST_F(PlayerTest, ChangingTheClassGivesAnotherBodyInTheSamePlace)
{
    const Vector3 place = player.GetPosition();
    const std::string robe = Part(body_part::kClothes);

    // The argument counts classes from 0 and is not a class code: 1 gives the class with code 54,
    // whose name is returned.
    EXPECT_EQ(player.ChangeClass(1), PlayerTable::Find(54)->name);
    player.ChangeHead(0);
    EXPECT_NE(player.m_iHeadId, 0);
    EXPECT_NE(Part(body_part::kClothes), robe);
    EXPECT_EQ(player.GetPosition(), place);
}

TEST_F(PlayerTest, ANewCharacterWearsNothingOfTheLastOneEvenInItsClass)
{
    const std::string bare = Part(body_part::kClothes);
    Wear(NewGarment(item_slot::kClothes, "armour_plate"));
    Wear(NewWeapon("sabre"));
    ASSERT_NE(Part(body_part::kClothes), bare);
    // Index 0 is the class the player already has. Its equipment must go all the same, so the
    // change may not be skipped as if nothing were different.
    player.ChangeClass(0);
    EXPECT_EQ(Part(body_part::kClothes), bare);
    EXPECT_EQ(Plug(body_plug::kWeapon), "");
}

// ---- Effects

TEST_F(PlayerTest, WhatAClipHasStartedEndsWhenTheOthersEffectsAreTurnedOff)
{
    constexpr int kWave = 2;
    // The list is asked for anew at each count, so no pointer to it is kept over the frames.
    const auto count = [this] { return player.Model().GetActionFXPlugList()->GetCount(); };
    g_pLifeEntityMgr->SetActionOf(
        kSid, {static_cast<ActionType>(static_cast<int>(ActionType::FirstEmote) + kWave)});
    ASSERT_TRUE(world.RunUntil([&] { return count() > 0; }, 1));
    // The option is switched off while the clip's effect is still playing. One frame is enough to
    // end it; it need not run out by itself.
    g_pOptionMgr->effects = false;
    world.Frames();
    EXPECT_EQ(count(), 0);
}

TEST_F(PlayerTest, ABuffsEffectKeepsToItsAnchorAsThePlayerMoves)
{
    // An effect at the feet starts low and climbs by a quarter of the body's height; the other
    // anchors keep their height.
    const struct
    {
        StateAnchor anchor;
        float rise;  // of the body's height, once it has started
    } cases[] = {{StateAnchor::Middle, 0},
                 {StateAnchor::Feet, 0.25f},
                 {StateAnchor::Head, 0},
                 {StateAnchor::FarBelowJoint, 0}};

    world.Frames();
    for (const auto& [anchor, rise] : cases)
    {
        SCOPED_TRACE(static_cast<int>(anchor));
        // The row is changed before StartStateFX, so that the effect starts with the anchor of
        // this case.
        g_pTableMgr->characterStatuses.Find(static_cast<int>(StateSlot::FirstBuff))->effect.anchor =
            static_cast<uint8_t>(anchor);
        player.StartStateFX(StateSlot::FirstBuff);
        const CJ8FXBundle* effect = player.GetStateFX(StateSlot::FirstBuff);
        ASSERT_NE(effect, nullptr);
        // Taken before any frame has passed, so a rise that comes later counts as movement.
        const Vector3 start = effect->GetPosition();

        player.SetPosition(player.GetPosition() + Vector3{2, 0, 0});
        world.Frames(2);
        // The effect must have made the player's step of 2 along x plus its own rise, to within
        // 0.05.
        EXPECT_LT(effect->GetPosition().Distance(start + Vector3{2, rise * player.GetHeight(), 0}), 0.05f);
        player.StopStateFX(StateSlot::FirstBuff);
    }
}

// ---- Riding

TEST_F(PlayerTest, ItMountsOnlyAPetForRidingAndGetsOffAgain)
{
    // A fighter pet in the same slot is no mount, so the player stays on foot.
    Wear(NewPet(PetType::Fighter));
    player.RefreshPet();
    EXPECT_EQ(player.GetMount(), nullptr);

    player.SetScaleStep(4);
    Wear(NewPet(PetType::Basic));
    player.RefreshPet();
    const CHumanEntity* mount = player.GetMount();
    ASSERT_NE(mount, nullptr);
    // The mount grows with its rider, on top of the scale in its own file: 1.2 at step 4 and 1.1
    // at step 2.
    EXPECT_FLOAT_EQ(mount->Model().GetScale().y, mount->Model().GetFileScale().y * 1.2f);
    EXPECT_TRUE(world.RunUntil([&] { return player.GetClip() == 151; }));
    player.SetScaleStep(2);
    EXPECT_FLOAT_EQ(mount->Model().GetScale().y, mount->Model().GetFileScale().y * 1.1f);

    // A refresh with an unchanged pet must keep the same mount and not make a second one; the
    // pointers are compared for that.
    player.RefreshPet();
    // Setting the rider's position moves the mount in the same call, with no frame in between.
    player.SetPosition(world.Near(2, 5));
    EXPECT_EQ(player.GetMount(), mount);
    EXPECT_EQ(mount->GetPosition(), world.Near(2, 5));
    world.RunFor(2);
    player.SetAlpha(0.5f);
    world.Frames();
    EXPECT_EQ(mount->GetAlpha(), 0.5f);

    // Getting off ends with the mount gone, so the pointer held above must not be used from here
    // on.
    player.StartDismount();
    EXPECT_TRUE(world.RunUntil([&] { return !player.GetMount() && player.GetClip() == 21; }));
    EXPECT_FALSE(player.IsRiding());
}

TEST_F(PlayerTest, TheLocalPlayersMountWearsWhatIsInItsSlots)
{
    CMyPlayer& me = *g_pMyPlayer;
    me.AddInvenItem(NewPet(PetType::Basic));
    me.RefreshPet();
    // The second slot of the pet's equipment shows up as part 2 of the mount's model.
    constexpr int kSlot = item_slot::kPetEquipment.first + 1;
    ItemTableRow& saddle = NewRow(kSlot);
    saddle.petModels[0].body = "Character\\Chr\\saddle.j8cpart";
    const auto isSaddled = [&] {
        const CJ8CPart* part = me.GetMount()->Model().GetPart(2);
        // A part can be present without anything to draw, so its skins are asked for too.
        return part && part->GetSkins();
    };
    me.UpdateInvenItem(ItemOf(saddle, kSlot));
    EXPECT_TRUE(isSaddled());
    // Deleting the item must undress the mount at once, as no frame runs before the check.
    me.DeleteInvenItem(kSlot);
    EXPECT_FALSE(isSaddled());
}

TEST_F(PlayerTest, TheLocalPlayerJumpsOffAMountThatDies)
{
    CMyPlayer& me = *g_pMyPlayer;
    // No hit points are set on this record. Added, it still gives a mount; sent again as an
    // update, it counts as the mount's death.
    const ItemInstance petWithoutHP = NewPet(PetType::Basic);
    me.AddInvenItem(petWithoutHP);
    me.RefreshPet();
    ASSERT_TRUE(world.RunUntil([&] { return me.GetClip() == 151; }));

    me.UpdateInvenItem(petWithoutHP);
    ASSERT_NE(me.GetMount(), nullptr) << "it fades first";
    // The rider first jumps off in clip 144 and then stands in 21. The mount stays until the
    // fading is over, so for a while both states overlap.
    EXPECT_TRUE(world.RunUntil([&] { return me.GetClip() == 144; }));
    EXPECT_TRUE(world.RunUntil([&] { return !me.GetMount() && me.GetClip() == 21; }));
    EXPECT_FALSE(me.IsRiding());
}

TEST_F(PlayerTest, NothingDanglesWhenRidersAndMountsGoAtRandom)
{
    // There are no expectations in this test: it passes if 300 random steps run through without
    // touching something already deleted.
    constexpr ActionType kActions[] = {ActionType::Move, ActionType::MeleeAttack, ActionType::Hit,
                                       ActionType::Die};
    const ItemInstance pets[] = {NewPet(PetType::Basic), NewPet(PetType::Basic)};
    // Three sids, 10 to 12, make riders meet and replace each other often. An action may also name
    // a target that is gone or the rider itself.
    const auto anySid = [] { return 10 + Random::Below(3); };
    const auto anyPlace = [&] { return world.Near(Random::Unit() * 8 - 4, Random::Unit() * 8); };
    // A fixed seed gives the same steps in every run, so a failure can be repeated.
    Random::Seed(3);
    for (int step = 0; step < 300; ++step)
    {
        const int sid = anySid();
        CPlayer* found = g_pLifeEntityMgr->FindPlayer(sid);
        // A player deleted in an earlier step is created anew here, so each step has a rider to
        // work on. The reference is not used after the switch, because case 0 deletes the player.
        CPlayer& rider = found ? *found : world.AddPlayer(sid, anyPlace());
        switch (Random::Below(10))
        {
        case 0: g_pLifeEntityMgr->Delete(sid); break;
        case 1: rider.Leave(); break;
        case 2: rider.StartDismount(); break;
        case 3: rider.Dismount(Random::Below(2) == 0); break;
        case 4: rider.IsTransformed() ? rider.ReloadModel() : rider.TransformToNpc(kSnowWolfNpc); break;
        case 5: g_pLifeEntityMgr->AddOrUpdatePlayer(world.PlayerRecord(sid, anyPlace())); break;
        case 6:
        case 7:
            rider.m_outfit.SetEquipRecord(item_slot::kPet, pets[Random::Below(2)]);
            rider.RefreshPet();
            break;
        default: g_pLifeEntityMgr->SetActionOf(sid, {kActions[Random::Below(4)], anySid(), -1, anyPlace()});
        }
        // Four frames let some fades and loads begin without finishing, so that the next step
        // falls into the middle of them.
        world.Frames(4);
    }
}

TEST_F(PlayerTest, AZoneSlowsTheLocalPlayerDown)
{
    // Rule 0 allows no more than walking, rule 1 no more than running, and rule 2 sets no limit. A
    // rule only slows down: who walks under rule 1 is not made to run.
    const struct
    {
        uint8_t rule;
        MoveMode before;
        MoveMode after;
    } cases[] = {{0, MoveMode::Run, MoveMode::Walk},
                 {0, MoveMode::LightStep, MoveMode::Walk},
                 {1, MoveMode::LightStep, MoveMode::Run},
                 {1, MoveMode::Walk, MoveMode::Walk},
                 {2, MoveMode::LightStep, MoveMode::LightStep}};

    for (const auto& [rule, before, after] : cases)
    {
        g_pTableMgr->zones.Find(TestWorld::kZoneId)->byMove = rule;
        g_pMyPlayer->SetMoveMode(before);
        g_pMyPlayer->ApplyZoneMoveRule();
        EXPECT_EQ(g_pMyPlayer->m_moveMode, after) << int{rule};
    }
}

// ---- The stall

TEST_F(PlayerTest, AStallsTitleReplacesThePlateUntilTheShopCloses)
{
    // The filter finds the word although the title writes it with a capital. The whole title is
    // masked, one question mark for each of its 12 characters, not just the word.
    g_pWordFilter->Insert("rotten");
    player.SetShopState(ShopState::Selling, "Rotten pears");
    player.ShowChatBoard("Fresh!", 0);
    // Clothes changed behind the stall must show once it closes, as the last line of this test
    // checks.
    Wear(NewGarment(item_slot::kClothes, "armour_plate"));
    world.RunFor(1);
    EXPECT_EQ(player.m_strShopTitle, "????????????");
    EXPECT_TRUE(player.GetSignBoard()->IsVisible());
    const int width = player.GetSignBoard()->GetWidth();
    // A title is cut to 40 characters, and the field still has to be wider than 40 of a wide
    // letter.
    player.SetShopState(ShopState::Selling, std::string(255, 'W'));
    world.Frames();
    const auto& title = *player.GetSignBoard()->GetChildByID<CJ8UIString>("Text_Title");
    EXPECT_EQ(title.GetString().size(), 40u);
    EXPECT_GT(title.GetWidth(), title.GetTextSize().width);
    player.SetShopState(ShopState::Selling, "Pears");
    world.Frames();
    // A short title after the long one must give the board its earlier width back.
    EXPECT_EQ(player.GetSignBoard()->GetWidth(), width);
    EXPECT_FALSE(player.GetPlate()->IsVisible());

    const auto drawsBody = [&] {
        // The recorder sees what is drawn while it lives, which is limited to this one Render
        // call.
        const DrawRecorder recorder(*g_pD3DDevice);
        player.Render();
        return !recorder.draws.empty();
    };
    // None has to come last, since the checks after the loop look at a closed shop. While the shop
    // is being prepared the plate is back already, but the body is not yet drawn.
    for (const ShopState open : {ShopState::Preparing, ShopState::None})
    {
        player.SetShopState(open, "");
        world.Frames(2);
        EXPECT_TRUE(player.GetPlate()->IsVisible());
        EXPECT_EQ(drawsBody(), open == ShopState::None);
        // Screen y grows downwards, so from top to bottom come the chat board, the plate and the
        // middle of the body.
        EXPECT_LT(player.GetChatBoard()->GetRegion().bottom, player.GetPlate()->GetRegion().bottom);
        EXPECT_LT(player.GetPlate()->GetRegion().bottom, ProjectToScreen(player.GetMidPos())->point.y);
    }
    EXPECT_FALSE(player.IsStallShown());
    EXPECT_FALSE(player.GetSignBoard());
    EXPECT_THAT(Part(body_part::kClothes), HasSubstr("armour_plate"));
}

TEST_F(PlayerTest, NoEffectOfTheBodyPlaysOnAroundItsStall)
{
    CPlayer& dancer = world.AddPlayer(2, world.Near(2, 3), 52);
    dancer.SetCombatStance(true, true);
    dancer.m_moveMode = MoveMode::Run;
    g_pLifeEntityMgr->SetActionOf(2, {ActionType::Move});
    // Five frames into a run in combat stance, two effects are playing. The count covers the whole
    // world, so the other players must have none.
    world.Frames(5);
    EXPECT_EQ(g_pFXManager->GetCount(), 2u);

    dancer.SetShopState(ShopState::Selling, "");
    // The effects may fade out in their own time, but within six seconds none may be left where
    // the stall hides the body.
    EXPECT_TRUE(world.RunUntil([] { return g_pFXManager->GetCount() == 0; }, 6));
}

// ---- Set-up

TEST_F(PlayerTest, SetUpFailsWithoutAClassOrAName)
{
    PlayerAppearInfo nameless = world.PlayerRecord(2, world.Near(0, 1));
    nameless.name.clear();
    EXPECT_FALSE(CPlayer().ApplyAppearInfo(nameless, false));
    // Class 55 gives the player no class to be built from, so setting up fails just as it does for
    // the empty name.
    EXPECT_FALSE(CPlayer().ApplyAppearInfo(world.PlayerRecord(2, world.Near(0, 1), 55), false));
}

TEST_F(PlayerTest, TheRequestForAnEmblemNamesTheGuild)
{
    player.SetMunpa(0x01020304, false);
    player.RequestMunpaMark();
    // The number goes out with its low byte first: 0x01020304 becomes 04030201 after the leading
    // 8309.
    EXPECT_THAT(world.TakeRequests(), testing::Contains("830904030201"));
}

// ---- Moving

TEST_F(PlayerTest, TheLocalPlayerFollowsItsMoverUnlessThatIsFarOffAlongBothAxes)
{
    // Five units along one axis are followed, and five along both are not, so the limit looks at
    // the axes separately and needs both to be exceeded.
    const struct
    {
        float east;
        float north;
        bool follows;
    } cases[] = {{5, 0, true}, {0, 5, true}, {5, 5, false}};

    for (const auto& [east, north, follows] : cases)
    {
        const Vector3 start = world.Near(0, 0);
        g_pMyPlayer->SetPosition(start);
        // Position and destination start out equal, so a shift can come only from the mover.
        g_pMyPlayer->m_move.destination = start;
        g_pMyPlayer->Mover().MoveTo(MoveRecord::StandAt(world.Near(east, north)), GetElapsedTime());
        g_pMyPlayer->SetActionState(ActionState::Moving);
        world.Frames();
        EXPECT_EQ(g_pMyPlayer->GetPosition().Flat(), (follows ? world.Near(east, north) : start).Flat());
    }
}

TEST_F(PlayerTest, AFallingPlayerSinksToTheGround)
{
    const Vector3 ground = player.GetPosition();
    Vector3 position = ground + Vector3{0, 5, 0};
    player.SetPosition(position);
    ASSERT_TRUE(player.IsAboveGround(position, position.y));

    // UpdateFall is called directly here and no frame runs, so the frame time has to be set by
    // hand.
    g_fFrameTime = 0.1f;
    int frames = 0;
    // The limit of 100 keeps the loop finite if the ground is never reached. Five units in about
    // five steps of 0.1 seconds is some 10 units a second.
    while (!player.UpdateFall(position) && frames < 100)
        ++frames;
    EXPECT_NEAR(frames, 5, 1);
    EXPECT_FALSE(player.IsAboveGround(position, position.y - 0.2f));
}

TEST_F(PlayerTest, ItSitsDownOnceItStandsOnTheSeatsCell)
{
    const Vector3 centre = world.Near(3, 3);
    world.AddNpc(20001, 1001, centre, kNoCamp);
    // The request is remembered while the player stands elsewhere; it neither walks there nor sits
    // down on the spot.
    player.DoHouseMotion(HouseMotion::Sit, 20001, 1);
    world.Frames(2);
    EXPECT_EQ(player.GetActionState(), ActionState::Standing);

    // Now that the player is on the seat's cell, the waiting request is carried out and turns it
    // to the yaw that came with it.
    player.SetPosition(centre);
    world.Frames(2);
    EXPECT_EQ(player.GetActionState(), ActionState::Sitting);
    EXPECT_FLOAT_EQ(player.GetYaw(), 1);
}
