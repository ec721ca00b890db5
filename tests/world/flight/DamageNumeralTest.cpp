/*
 * Checks floating damage numbers by watching the draw calls they cause: which font cells appear,
 * in what order, how opaque they are and how long they last. The fixture starts a client, places
 * the camera and turns each draw call back into a cell number. Time moves only when a test
 * advances the client's clock, and a numeral notices that in its next Tick.
 */
#include "engine/core/CameraState.h"
#include "engine/core/Device.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "platform/gfx/Device.h"
#include "settings/OptionMgr.h"
#include "tests/support/Hex.h"
#include "tests/support/TestClient.h"
#include "world/characters/LifeEntity.h"
#include "world/flight/DamageNumerals.h"

#include <gmock/gmock.h>

namespace
{
using testing::ElementsAre;

struct DamageNumeral : testing::Test
{
    DamageNumeral()
    {
        EXPECT_TRUE(client.Start());
        g_CameraState = {.eye = {0, 0, -16}};
    }

    // The cells of the sample's font that are drawn: ten times the row, plus the column.
    std::vector<int> Draw(const CDamageNumeral& numeral, float z = 0)
    {
        std::vector<int> cells;
        g_pD3DDevice->SetDrawObserver([&](const gfx::DrawCall& call) {
            // The font texture is 512 wide with 48-pixel cells, so scaling by 512 / 48 turns the
            // first corner into column and row. A corner at pixel (192, 144) gives (4, 3) and is
            // noted as 34. Rounding absorbs the float error.
            const Vector2 corner = call.vertices.As<gfx::UvVertex>()[0].uv * (512.0f / 48);
            cells.push_back(static_cast<int>(std::lround(corner.y) * 10 + std::lround(corner.x)));
            // The top byte of the texture factor is the opacity. If nothing is drawn, alpha keeps
            // its earlier value.
            alpha = static_cast<int>(g_pD3DDevice->State().textureFactor >> 24);
        });
        numeral.Draw(0, 0, z);
        CJ8AlphaPrimitiveMgr::Render();
        // The observer has to stay set through Render to see what is drawn there, and has to go
        // before returning because it refers to the local cells.
        g_pD3DDevice->SetDrawObserver({});
        return cells;
    }

    TestClient client;
    int alpha = 0;
};
}  // namespace

TEST_F(DamageNumeral, DrawsItsDigitsOrItsWord)
{
    // The style picks the font row, so 42 in style 3 gives 34 and 32. A critical hit adds cell 78
    // after its digits. In 123456789 the last six digits stay and the 123 millions are capped to a
    // single 9. A text replaces the number, even a negative one, while an unknown text or style
    // draws nothing.
    const struct
    {
        CDamageNumeral::Content content;
        std::vector<int> cells;
    } cases[] = {
        {{.value = 1005}, {1, 0, 0, 5}},
        {{.value = 42, .style = 3}, {34, 32}},
        {{.value = 7, .style = -1, .critical = true}, {7, 78}},
        {{.value = 123'456'789}, {9, 4, 5, 6, 7, 8, 9}},
        {{.value = 0}, {}},
        {{.value = -3, .text = 1}, {72}},
        {{.value = 1, .text = 7}, {}},
        {{.value = 1, .style = 7}, {}},
    };
    for (const auto& test : cases)
        EXPECT_EQ(Draw(CDamageNumeral(test.content)), test.cells) << test.content.value;
    // With the eye at z -16 the numeral is 60.1 away along z, too far at the default interface
    // scale but not at 3.75.
    EXPECT_THAT(Draw(CDamageNumeral({.value = 1}), 44.1f), ElementsAre());
    g_pOptionMgr->uiScaleX = 3.75f;
    EXPECT_THAT(Draw(CDamageNumeral({.value = 1}), 44.1f), ElementsAre(1)) << "the eye may go as far away";
}

TEST_F(DamageNumeral, IsDrawnOverWhateverElseIsTranslucent)
{
    const std::array<gfx::UvVertex, 3> leaf{{{.uv = {1, 1}}, {}, {}}};
    AlphaPrimitive& nearby = *CJ8AlphaPrimitiveMgr::Add();
    nearby.depth = 0.8f;
    nearby.vertices = leaf;
    // The leaf's own cell doesn't matter, only that the numeral's draw call comes last.
    EXPECT_THAT(Draw(CDamageNumeral({.value = 1})), ElementsAre(testing::_, 1));
}

TEST_F(DamageNumeral, ShowsOnlyWhileItFades)
{
    CDamageNumeral numeral({.value = 1});
    // The ages reached are 0.02, 0.03, 0.28, 0.78 and 1.03 seconds. The numeral is almost
    // invisible at first, full at 0.28 and then fades. It is finished at 1.04, though the last
    // opacity seen was 55 rather than 0.
    const std::pair<double, int> steps[] = {{0.02, 1}, {0.01, 1}, {0.25, 255}, {0.5, 155}, {0.25, 55}};
    for (const auto& [seconds, expected] : steps)
    {
        client.GetClock().Advance(seconds);
        numeral.Tick();
        Draw(numeral);
        EXPECT_EQ(alpha, expected);
        EXPECT_FALSE(numeral.IsFinished());
    }
    client.GetClock().Advance(0.01);
    numeral.Tick();
    EXPECT_TRUE(numeral.IsFinished());
}

TEST_F(DamageNumeral, ACharacterKeepsFourAndAPetFive)
{
    for (const auto& [kind, limit] : {std::pair{EntityKind::Npc, 4u}, {EntityKind::Pet, 5u}})
    {
        CLifeEntity owner(kind);
        DamageNumerals numerals;
        numerals.Show(owner, 0);
        EXPECT_EQ(numerals.GetCount(), 0u) << "nothing was lost";

        // The same call now counts as a loss, because the shown HP is above 0. Seven hits exceed
        // both limits.
        owner.SetShownHP(10);
        for (int hit = 0; hit < 7; ++hit)
            numerals.Show(owner, 0);
        EXPECT_EQ(numerals.GetCount(), limit);

        for (int frame = 0; frame < 40; ++frame)
        {
            client.GetClock().Advance(TestClient::kFrameSeconds);
            numerals.Tick(owner);
        }
        EXPECT_EQ(numerals.GetCount(), 0u);
    }
}

TEST(DamageTuning, AShortFileKeepsTheRemainingDefaults)
{
    // The data stops halfway through a four-byte field, so growTime keeps its default while
    // holdTime before it is still read. A default can also survive in the middle: the critical
    // height stays 0.07 although the text height after it is taken from the data.
    const DamageTuning tuning = DamageTuning::Parse(Hex("00000000 0000803F 0000C07F 00000040 00004843 0000"));
    EXPECT_EQ(tuning.normal.baseHeight, 1);
    EXPECT_EQ(tuning.critical.baseHeight, 0.07f);
    EXPECT_EQ(tuning.text.baseHeight, 2);
    EXPECT_EQ(tuning.holdTime, 200);
    EXPECT_EQ(tuning.growTime, 250);
}
