/*
 * Loads joints, clips, parts, plugs and whole characters from records built in memory or saved as
 * small files, and checks what each format version yields. LoadFields succeeds only if the object
 * loads and uses up its whole record, so a version that reads a field too many or too few fails at
 * once. The later tests go on from loading to copying a cached model and to exchanging equipment,
 * either at once or through the queue of deferred requests.
 */
#include "engine/character/J8AnimList.h"
#include "engine/character/J8CPart.h"
#include "engine/character/J8CPartSkins.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8Joint.h"
#include "engine/character/J8SkinDecal.h"
#include "engine/character/J8ThrowWeapon.h"
#include "engine/core/J8LockedList.h"
#include "tests/engine/character/CharacterFiles.h"

using namespace character_files;

using CharacterFile = CharacterFixture;

TEST(Joint, IsNumberedDepthFirstAndForgetsAWildScale)
{
    const auto joint = [](float y, float scale, int children) {
        return Placement(y, scale) + Ints({0, 0, children});
    };
    CJ8Joint root;
    // The root's scale of 16 is dropped and the child's 15 is kept. Joint 1 is therefore at 1 + 2
    // = 3 and joint 2 at 3 + 15 * 1 = 18. Joint 3 is the root's second child, at 1 + 7 = 8, and
    // gets its number after the first child's whole branch.
    ASSERT_TRUE(LoadFields(root, joint(1, 16, 2) + joint(2, 15, 1) + joint(1, 1, 0) + joint(7, 1, 0)));

    EXPECT_EQ(root.CountJoints(), 4);
    EXPECT_THAT(root.FindByIndex(1)->GetMatrix().GetPos(), IsAt(0, 3, 0));
    EXPECT_THAT(root.FindByIndex(2)->GetMatrix().GetPos(), IsAt(0, 18, 0));
    EXPECT_THAT(root.FindByIndex(3)->GetMatrix().GetPos(), IsAt(0, 8, 0));
    EXPECT_EQ(root.FindByIndex(4), nullptr);

    std::string endless;
    for (int i = 0; i < 1000; ++i)
        endless += joint(0, 1, 1);
    // The chain is closed by a joint without children, so the record is complete and the load must
    // fail for its depth alone.
    EXPECT_FALSE(LoadFields(root, endless + joint(0, 1, 0)));
}

TEST(Joint, TurnsThenTurnsByItsExtraKeysThenScales)
{
    const float half = std::sqrt(0.5f);
    CJ8Joint joint;
    ASSERT_TRUE(LoadFields(joint, Name("") + Floats({0, 0, 0, 0, 0, half, half, 1, 1, 3}) + Ints({0, 1, 1}) +
                                      Floats({30, half, 0, 0, half}) + Ints({0})));
    joint.Tick(0);
    // The joint's own quarter turn about z takes x to y, the extra key's quarter turn about x
    // takes y to z, and the scale of 3 along z comes last. With the turns swapped, the result
    // would lie along y.
    EXPECT_THAT((Vector3{1, 0, 0} * joint.GetMatrix()), IsAt(0, 0, 3));
}

TEST(AnimList, ReadsEveryVersionOfAClip)
{
    // Frames 0 to 60 with sounds at 3 and 4, of which 10 to 20 play at half speed.
    const std::string common = Floats({0.5f, 0, 60, 30, 0, 0, 3, 4, 0.1f}) + Ints({1}) + Floats({5, 6}) +
                               Ints({1}) + Floats({10, 20, 0.5f}) + Name("run");
    const std::string effects = Floats({11, 12, 13, 14}) + Ints({0, 1, 2, 3});
    // A negative first float is the version; the oldest form has none and starts with the hold
    // time. Effect frames that a version lacks must read as 0, and so must the frame of a sound
    // whose number is -1.
    const struct
    {
        std::string fields;
        float firstSound, secondSound, secondEffect, lastEffect;
        size_t events;
    } cases[] = {
        {common, 3, 4, 0, 0, 0},
        {Floats({-1}) + common + Floats({11, 12}), 3, 4, 12, 0, 0},
        {Floats({-2}) + common + Floats({11, 12, 13, 14}), 3, 4, 12, 14, 0},
        {Floats({-3}) + common + effects + Name("a.wav") + Name(""), 0, 0, 12, 14, 0},
        {Floats({-3.1f}) + common + effects + Ints({-1, 8}), 0, 4, 12, 14, 0},
        {Floats({-4}) + common + effects + Ints({7, -1, 1}) + Floats({9}) + Ints({1, 2, 3}), 3, 0, 12, 14, 1},
    };
    for (const auto& test : cases)
    {
        // Eight hex digits are the first float, which tells the cases apart.
        SCOPED_TRACE(test.fields.substr(0, 8));
        CJ8AnimList list;
        ASSERT_TRUE(LoadFields(list, Ints({1}) + test.fields));
        const J8AnimClip& clip = *list.GetClip(0);
        EXPECT_EQ(clip.name, "run");
        EXPECT_EQ(clip.holdTime, 0.5f);
        // Sixty frames at 30 a second last 2 seconds. Ten of them at half speed take 0.667 instead
        // of 0.333 seconds, which gives 2.333.
        EXPECT_NEAR(clip.GetMotionPlayTime(), 2.3333, 0.001);
        EXPECT_EQ(clip.sounds[0].frame, test.firstSound);
        EXPECT_EQ(clip.sounds[1].frame, test.secondSound);
        EXPECT_EQ(clip.effects[1].frame, test.secondEffect);
        EXPECT_EQ(clip.effects[3].frame, test.lastEffect);
        EXPECT_EQ(clip.events.size(), test.events);
    }
}

TEST_F(CharacterFile, ReadsEveryVersion)
{
    for (int version = 0; version >= -7; --version)
    {
        SCOPED_TRACE(version);
        // The same character is loaded again and again, starting from the newer one of SetUp. What
        // an old version lacks must therefore be cleared and not left over.
        ASSERT_TRUE(LoadFields(m_hero, Character(version)));
        // Only the last of the four rows of mounts in the record holds anything, so the held mount
        // shows in this stance alone.
        m_hero.SetStance(4);
        EXPECT_NE(m_hero.GetPart(0)->GetSkins(), nullptr);
        EXPECT_EQ(m_hero.GetPart(1)->GetSkins(), nullptr);
        EXPECT_EQ(m_hero.GetOwnerValues()[3], 4);
        EXPECT_EQ(m_hero.GetThrowWeaponCount(), version <= -2 ? 2 : 0);
        EXPECT_EQ(m_hero.GetHeldMountFirst(), version <= -3 ? 1 : -1);
        EXPECT_EQ(m_hero.FindThrowWeapon("Shot") != nullptr, version <= -4);
        EXPECT_EQ(m_hero.GetSkinDecal(0) != nullptr, version <= -6);
    }

    // With names only, the part's slot exists but its skins are not loaded.
    ASSERT_TRUE(LoadFields(m_hero, Character(-5, 1, true)));
    EXPECT_EQ(m_hero.GetPart(0)->GetSkins(), nullptr);
}

TEST_F(CharacterFile, ReadsOlderPartsAndPlugs)
{
    CJ8CPart part;
    ASSERT_TRUE(LoadFields(part, Name("") + Ints({0x10}) + ShortMaterial() + Name("") + Name("body.skins") +
                                     "01" + EffectPlugs()));
    EXPECT_EQ(part.Material().secondStage.op, gfx::StageOp::Disable);
    EXPECT_NE(part.FindFXPlugList(), nullptr);

    // Two hex digits for each of 76 zero bytes, the room of 19 floats.
    const std::string oldPlacement(2 * 76, '0');
    const std::string names = Name("sword.j8pmesh") + Name("");
    // The type is the low half of the first number, so 0x10002 gives 2, but a plain 11 without a
    // high half gives 0. The 3 that follows counts as the mount only in the last form; the two
    // older ones end up with -1.
    const struct
    {
        std::string fields;
        int type, joint;
    } cases[] = {
        {Ints({11, 3}) + oldPlacement + Floats({0, 0, 0}) + ShortMaterial() + names + Ints({-1}), 0, -1},
        {Ints({0x10002, 3}) + oldPlacement + Floats({0, 0, 0}) + LongMaterial() + names + Name("") +
             Ints({0}),
         2, -1},
        {Ints({0x20000, 3}) + Floats({0, 0, 0}) + LongMaterial() + names + Name("") + Ints({1, -1, 0, 0}), 0,
         3},
    };
    for (const auto& test : cases)
    {
        CJ8CPlug plug;
        ASSERT_TRUE(LoadFields(plug, Name("") + test.fields + "00"));
        EXPECT_EQ(plug.GetType(), test.type);
        EXPECT_EQ(plug.GetMountIndex(), test.joint);
        EXPECT_NE(plug.Mesh().GetMesh(), nullptr);
    }
}

TEST_F(CharacterFile, ADamagedOneFailsAndLeavesTheCharacterEmpty)
{
    const std::string whole = Character();
    // Fourteen hex digits are seven bytes, so the cuts fall inside fields as well as between them.
    for (size_t length = 0; length < whole.size(); length += 14)
    {
        EXPECT_FALSE(LoadFields(m_hero, whole.substr(0, length)));
        EXPECT_EQ(m_hero.GetPartCount(), 0);
    }
    EXPECT_FALSE(LoadFields(m_hero, Character(-6, 2))) << "a layer's range leaves the skeleton";

    // The part names the character that is loading it, and the load must stop instead of going
    // round for ever.
    Save("body.j8cpart", Name("") + Ints({0}) + ShortMaterial() + Name("") + Name("hero.j8chr") + "00");
    EXPECT_FALSE(m_hero.LoadFromFile("hero.j8chr"));
    EXPECT_TRUE(m_log.Contains("File names itself"));

    Save("body.j8cpart", Part());
    // The skeleton shrinks to its root and the layer's range to joint 0, so the range is valid and
    // the skin's joint is what fails.
    Save("two.j8joint", Placement(0) + Ints({0, 0, 0}));
    EXPECT_FALSE(LoadFields(m_hero, Character(-6, 0)));
    EXPECT_TRUE(m_log.Contains("Skin names a joint"));
}

TEST_F(CharacterFile, ACopyOfTheCachedModelIsWholeAndItsOwn)
{
    const ResourceRef<CJ8Chr> model = g_ChrResManager.GetOrLoad("HERO.j8chr");
    CJ8Chr copy;
    // Set before copying, because the copy's skins are to come from the set chosen here.
    copy.SetResourceSet(ResourceSet::Kept);
    ASSERT_TRUE(model->CopyTo(copy));

    EXPECT_EQ(copy.GetPart(0)->GetSkins()->GetResourceSet(), ResourceSet::Kept);
    EXPECT_EQ(copy.GetPlug(0)->Trail().Vertices().size(), 8u);
    EXPECT_EQ(copy.FindThrowWeapon("Shot")->GetJointIndex(), 1);
    // The file says 0.3.
    EXPECT_EQ(copy.GetSkinDecal(0)->GetPlacement().depth, 0.2f) << "sizes are not handed on";
    EXPECT_THAT(copy.GetBox().max, IsAt(0.15, 2.25, 0.15));
    // The middle of the 1024 by 768 screen hits part 0, and its left edge hits nothing.
    EXPECT_EQ(copy.Pick(false, 512, 384), 0);
    EXPECT_EQ(copy.Pick(false, 0, 384), CJ8Chr::kMissed);

    copy.PartSet(0, "null");
    copy.ScaleSet(2, 2, 2);
    copy.RebuildCollisionBox();
    // Twice the unscaled height of 2.25. The copy needs a collision mesh of its own, or the
    // rebuild would change the cached model too.
    EXPECT_EQ(copy.GetExtents().height, 4.5f);
    EXPECT_NE(copy.GetCollisionMesh(), model->GetCollisionMesh());
    EXPECT_NE(model->GetPart(0)->GetSkins(), nullptr);

    copy.LoadFromFile("hero.j8chr");
    EXPECT_EQ(copy.GetPart(0)->GetSkins()->GetResourceSet(), ResourceSet::Kept);
}

TEST_F(CharacterFile, EquipmentIsSetAtOnceOrAskedFor)
{
    // The character has two part slots, 0 and 1, so 2 is out of range. The name "null", in either
    // case, empties a slot, while an empty name puts a part without skins there.
    EXPECT_EQ(m_hero.PartSet(2, "body.j8cpart"), nullptr);
    EXPECT_EQ(m_hero.PartSet(0, "Null"), nullptr);
    EXPECT_EQ(m_hero.PartSet(0, "")->GetSkins(), nullptr);
    EXPECT_NE(m_hero.PartSet(1, "body.j8cpart")->GetSkins(), nullptr);

    bool loaded = true;
    // The robe is not in the cache, so it is only requested, and the fallback is worn meanwhile.
    // The sword has no fallback and its slot stays empty.
    EXPECT_EQ(m_hero.PartSetDeferred(0, "robe.j8cpart", loaded, "body.j8cpart")->GetFileName(),
              "body.j8cpart");
    EXPECT_FALSE(loaded);
    EXPECT_EQ(m_hero.PlugSetDeferred(0, "sword.j8cplug", loaded), nullptr);
    EXPECT_EQ(g_ThreadBuffer.GetRequests().size(), 2u);

    // Once the plug is cached, the same call sets it at once and reports it as loaded.
    g_PlugsResManager.GetOrLoad("sword.j8cplug");
    EXPECT_NE(m_hero.PlugSetDeferred(0, "sword.j8cplug", loaded)->Mesh().GetMesh(), nullptr);
    EXPECT_TRUE(loaded);
}
