// The sample's models, loaded, animated and drawn by the engine.

#include "base/Clock.h"
#include "data/TableMgr.h"
#include "engine/character/J8CPart.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8Chr.h"
#include "engine/character/J8Shape.h"
#include "engine/character/J8ShapePart.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Camera.h"
#include "engine/core/J8Light.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestDevice.h"
#include "tests/support/TestEngine.h"

#include <fmt/format.h>

namespace
{
namespace player_clip
{
constexpr int kBow = 9;
constexpr int kStand = 21;
constexpr int kWalk = 23;
constexpr int kRun = 24;
constexpr int kDie = 25;
constexpr int kPickUp = 27;
constexpr int kChop = 71;
constexpr int kSweep = 72;
constexpr int kHit = 132;
constexpr int kRide = 151;
constexpr int kSit = 352;
constexpr int kLast = 750;
}  // namespace player_clip

namespace creature_clip
{
// Creatures number their clips differently from players: standing is 2 here but 21 in player_clip.
// The first test pulls in player_clip, so a bare kStand there means 21 and creatures need the
// qualified name.
constexpr int kStand = 2;
constexpr int kRun = 4;
constexpr int kBattleStand = 26;
}  // namespace creature_clip

constexpr Color kSky = 0xFFB4D4EC;
constexpr Color kMeadow = 0xFF8FAE78;
constexpr Color kPanel = 0xFF242C3A;

// For example, "wolf" and "j8chr" give Character\Chr\wolf.j8chr.
std::string CharacterFile(std::string_view name, std::string_view extension)
{
    return fmt::format("Character\\Chr\\{}.{}", name, extension);
}

// A small scene that owns everything it draws: the installation, the engine, camera, light and
// models. Callers add shapes and characters first, then call Draw, and DrawPortrait last if they
// want one. Members are built in the order they are declared and destroyed in reverse, so the
// engine finds the installation in place and outlives the models.
class Stage
{
public:
    Stage(const Vector3& eye, const Vector3& lookAt)
    {
        m_camera.SetVectors(eye, lookAt, {0, 1, 0});
        m_camera.SetFieldOfView(ToRadians(30));
        m_camera.Apply();
        m_sun.Info().SetDirectional(0, {0.5f, -0.7f, 0.6f}, {0.75f, 0.73f, 0.68f, 1});
        m_sun.Apply();
    }

    // Plays the clip for so many of its frames.
    CJ8Chr& AddCharacter(std::string_view name, const Vector3& position, float yaw, int clip, int frames)
    {
        // Each model has its own allocation, so the returned reference stays valid when the vector
        // grows.
        CJ8Chr& character = *m_characters.emplace_back(std::make_unique<CJ8Chr>());
        // An ASSERT cannot be used here, as gtest allows it only in functions that return void.
        // After a failed load the function therefore carries on.
        EXPECT_TRUE(character.LoadFromFile(CharacterFile(name, "j8chr"))) << name;
        Place(character, position, yaw);
        character.GetOptions().levelByDistance = false;
        character.SetAnimation(clip, false, false, 0);
        // This is a global, and it must be set before the ticks. Each tick then stands for a
        // thirtieth of a second, so 12 frames play 0.4 seconds of a clip and 60 play two seconds.
        g_fFrameTime = 1.0f / 30;
        for (int frame = 0; frame < frames; ++frame)
            character.Tick();
        return character;
    }

    void AddShape(std::string_view name, const Vector3& position, float yaw = 0)
    {
        CJ8Shape& shape = *m_shapes.emplace_back(std::make_unique<CJ8Shape>());
        ASSERT_TRUE(shape.LoadFromFile(fmt::format("world\\Obj\\{}.j8shape", name))) << name;
        ASSERT_TRUE(shape.GetPart(0)) << name;
        Place(shape, position, yaw);
        shape.Tick();
        shape.SetAlpha(1);
    }

    void Draw()
    {
        m_engine.Engine().Clear(kSky);
        DrawGround();
        for (const auto& shape : m_shapes)
            shape->RenderAlpha();
        for (const auto& character : m_characters)
            character->Render();
        // Counted once all characters have rendered and before the queue itself is drawn, so the
        // test can tell how many trails they added.
        queuedTrails = CJ8AlphaPrimitiveMgr::GetCount();
        CJ8AlphaPrimitiveMgr::Render();
    }

    // Clears only its own area and draws over the finished scene, so it has to follow Draw, which
    // clears the whole picture. The pose is the first frame of the standing clip, whatever the
    // character is playing, and the character must have that clip because the pointer is not
    // checked. The target lies 1.52 up, near the head of a figure about 1.9 tall.
    void DrawPortrait(CJ8Chr& character, const Rect& area)
    {
        m_engine.Engine().Clear(kPanel, area);
        character.RenderInRect({.area = area,
                                .target = {0, 1.52f, 0},
                                .distance = 2.2f,
                                .fovDivisor = 8,
                                .frame = character.GetAnimClip(player_clip::kStand)->startFrame,
                                .yaw = 0.3f,
                                .light = true});
    }

    gfx::Device& Device() const { return m_engine.Device(); }

    // Declared first, so it is built before the installation and the engine and is destroyed after
    // them.
    LogCapture log;
    size_t queuedTrails = 0;

private:
    void DrawGround()
    {
        // Four corners at height zero make a fan of two triangles, 80 wide and 38 deep. They carry
        // a position and a colour but no normals, hence the lighting is switched off.
        const gfx::ColorVertex corners[] = {{{-40, 0, 28}, kMeadow},
                                            {{40, 0, 28}, kMeadow},
                                            {{40, 0, -10}, kMeadow},
                                            {{-40, 0, -10}, kMeadow}};
        gfx::StateScope scope(Device());
        Device().SetLighting(false);
        Device().Draw(gfx::Primitive::TriangleFan, std::span(corners));
    }

    // Yaw is in degrees around the vertical axis. The matrix is recalculated last, once position
    // and rotation are both set.
    static void Place(CJ8Transform& model, const Vector3& position, float yaw)
    {
        model.PosSet(position);
        model.RotSet(Quaternion::RotationAxis({0, 1, 0}, ToRadians(yaw)));
        model.ReCalcMatrix();
    }

    TempInstallation m_installation{TempInstallation::Contents::Sample};
    TestEngine m_engine{platform::WindowKind::Offscreen, {1600, 1000}};
    CJ8Camera m_camera;
    CJ8Light m_sun;
    std::vector<std::unique_ptr<CJ8Chr>> m_characters;
    std::vector<std::unique_ptr<CJ8Shape>> m_shapes;
};

// The camera looks towards growing z, so the house at 20 stands far behind the characters, while
// the pouch and the coins at about -2 lie in front of most of them.
void AddVillage(Stage& stage)
{
    stage.AddShape("house", {1, 0, 20}, 15);
    stage.AddShape("pine", {10, 0, 20});
    stage.AddShape("plum", {-5.5f, 0, 14});
    stage.AddShape("bridge", {7.5f, 0, 12}, 25);
    stage.AddShape("rock", {-8.8f, 0, 11});
    stage.AddShape("well", {-2.5f, 0, 10});
    stage.AddShape("fence", {0.8f, 0, 11});
    stage.AddShape("lantern", {3, 0, 8});
    stage.AddShape("vsflag", {7, 0, 5});
    stage.AddShape("pouch", {2.2f, 0, -1.9f});
    stage.AddShape("coins", {2.8f, 0, -2.1f});
}
}  // namespace

TEST(Journey, Characters)
{
    using namespace player_clip;
    Stage stage({0, 5.5f, -14}, {0, 1.8f, 3});
    AddVillage(stage);

    CJ8Chr& swordsman = stage.AddCharacter("swordsman", {-5, 0, -1}, -15, kStand, 1);
    swordsman.SetStance(0);
    swordsman.SwitchPlugMounts(false);
    stage.AddCharacter("swordswoman", {-3.8f, 0, -1}, -50, kWalk, 1);
    stage.AddCharacter("twin_blade", {-2.4f, 0, -1}, -70, kRun, 1);
    // This chop and the sweep further down are the two strikes that the trail count at the end
    // expects. Changing either clip or its 12 frames can change that count.
    CJ8Chr& knight = stage.AddCharacter("swordsman", {-0.8f, 0, -1}, -70, kChop, 12);
    EXPECT_TRUE(knight.PartSet(0, CharacterFile("armour_plate", "j8cpart"))->GetSkins());
    CJ8Chr& hunter = stage.AddCharacter("huntsman", {1.3f, 0, -1}, 60, kHit, 3);
    EXPECT_TRUE(hunter.PartSet(0, CharacterFile("armour_leather", "j8cpart"))->GetSkins());
    stage.AddCharacter("huntress", {2.7f, 0, -1.3f}, 40, kPickUp, 11);
    stage.AddCharacter("mystic", {3.9f, 0, -1}, 15, kSit, 1);
    // Sixty frames are two seconds, time enough to fall. The check at the end wants joint 0 below
    // 0.3.
    const CJ8Chr& fallen = stage.AddCharacter("beast_warrior", {0.2f, 0, -2.8f}, 80, kDie, 60);

    stage.AddCharacter("market1", {-5.6f, 0, 4.5f}, -20, 1, 1);
    stage.AddCharacter("villager", {-3.6f, 0, 3}, 0, creature_clip::kStand, 1);
    stage.AddCharacter("bandit", {-2.2f, 0, 3}, -30, creature_clip::kBattleStand, 1);
    stage.AddCharacter("swordsman", {0, 0, 3.5f}, 10, kSweep, 12);
    stage.AddCharacter("wolf", {2, 0, 3}, 70, creature_clip::kRun, 1);
    stage.AddCharacter("fox", {-2, 0, -2.6f}, -50, creature_clip::kStand, 1);
    stage.AddCharacter("snow_wolf", {4.8f, 0, 3}, 55, creature_clip::kStand, 1);
    // Shares position and yaw with the snow wolf above so that it sits on its back. Move the two
    // together.
    stage.AddCharacter("beast_dancer", {4.8f, 0, 3}, 55, kRide, 1);
    stage.AddCharacter("swordswoman", {1.3f, 0, 8}, 30, kBow, 22);

    const Rect portrait{20, 20, 240, 280};
    stage.Draw();
    stage.DrawPortrait(swordsman, portrait);
    SaveShot(stage.Device(), "characters");

    EXPECT_EQ(stage.queuedTrails, 2u) << "only the two who strike";
    EXPECT_LT(fallen.GetJointMatrix(0)->GetPos().y, 0.3f) << "the dead stay down";
    // The middle of the portrait: (20 + 240) / 2 is 130 and (20 + 280) / 2 is 150. If the panel
    // colour still shows there, no figure was drawn.
    EXPECT_FALSE(ColorNear(PixelAt(stage.Device(), 130, 150), kPanel));
    EXPECT_EQ(stage.log.Lines(), std::vector<std::string>{});
}

// What the tables name exists, and fits the skeleton of every class.
TEST(Journey, CharactersOfTheTables)
{
    Stage stage({0, 1, -10}, {0, 1, 0});
    const CTableMgr tables;
    // Drops what was logged while the stage and the tables were set up, so the final check covers
    // only the models.
    stage.log.Clear();
    for (const PlayerTableRow& row : tables.players)
    {
        SCOPED_TRACE(row.id);
        CJ8Chr character;
        ASSERT_TRUE(character.LoadFromFile(row.modelFile));
        EXPECT_TRUE(character.GetAnimClip(player_clip::kLast));
        EXPECT_TRUE(character.FindThrowWeapon("Shot"));
        EXPECT_NEAR(character.GetExtents().height, 1.9f, 0.2f);
        // Visits the even slots only: 0, 2, 4 and so on. The slot also indexes row.parts, which
        // needs an entry for each of them.
        for (int slot = 0; slot < character.GetPartCount(); slot += 2)
            EXPECT_TRUE(character.PartSet(slot, row.parts[slot])->GetSkins()) << row.parts[slot];
        // Every look goes into slot 0 in turn, and this runs again for each player row, so a body
        // that fits one skeleton but not another is caught with its id.
        for (const ItemAppearanceRow& look : tables.itemAppearances)
            EXPECT_TRUE(character.PartSet(0, look.models[0].body)->GetSkins()) << look.id;
    }
    EXPECT_EQ(stage.log.Lines(), std::vector<std::string>{});
}
