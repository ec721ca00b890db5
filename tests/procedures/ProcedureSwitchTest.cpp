/*
 * Checks how one procedure gives way to the next, with and without a fade, using a running client.
 * The Scene procedures write their entry and deletion into g_story, so the tests can compare the
 * order of events and not just the final state. RequestNewProcedure fills the pointer it is given,
 * and that pointer is null again once its procedure is deleted.
 */
#include "procedures/ProcedureSwitch.h"

#include "procedures/GameProcCredits.h"
#include "tests/support/TestClient.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace
{

std::vector<std::string> g_story;

template <char Name>
struct Scene : CGameProc
{
    ~Scene() override { Tell("gone"); }
    void Init() override { Tell("in"); }
    void Release() override {}
    // The brackets join the text first. Without them Name would be added as a number to the
    // address of the literal.
    static void Tell(const std::string& what) { g_story.push_back(Name + (" " + what)); }

    static inline Scene* current = nullptr;
};

using A = Scene<'A'>;
using B = Scene<'B'>;

class ProcedureSwitch : public testing::Test
{
protected:
    void SetUp() override { ASSERT_TRUE(client.Start()); }

    TestClient client;
};

TEST_F(ProcedureSwitch, WithoutAFadeTakesOnePassAndForgetsTheOldProcedure)
{
    RequestNewProcedure(A::current, Fade::None);
    client.Frames();
    EXPECT_EQ(CGameProc::s_pProcLogin, nullptr);
    EXPECT_EQ(CGameProc::s_pProcActive, A::current);

    // A procedure may be replaced by a new one of its own kind.
    RequestNewProcedure(A::current, Fade::None);
    client.Frames();
    EXPECT_EQ(CGameProc::s_pProcActive, A::current);
    // The old A is gone before the new one comes in, although both use the same pointer.
    EXPECT_THAT(g_story, ElementsAre("A in", "A gone", "A in"));
}

TEST_F(ProcedureSwitch, FadesOutForASecondAndShowsTheNextAtOnce)
{
    RequestNewProcedure(A::current, Fade::None);
    client.Frames();

    RequestNewProcedure(B::current, Fade::Out);
    // Just short of a second A must still be active; B has to follow within the next quarter.
    client.RunFor(0.95);
    EXPECT_EQ(CGameProc::s_pProcActive, A::current);
    ASSERT_TRUE(client.RunUntil([] { return CGameProc::s_pProcActive == B::current; }, 0.25));

    client.Frames(2);
    // Idle after two frames means that nothing fades in after the change.
    EXPECT_EQ(GetSwitchState(), SwitchState::Idle);
    EXPECT_THAT(g_story, ElementsAre("A in", "A gone", "B in"));
}

TEST_F(ProcedureSwitch, AProcedureThatIsNeverEnteredIsStillDeleted)
{
    RequestNewProcedure(A::current, Fade::Out);
    // No frame runs between the two requests, so A is replaced before its Init and the story holds
    // no entry for it. B is deleted by stopping the client.
    RequestNewProcedure(B::current, Fade::Out);
    EXPECT_EQ(A::current, nullptr);

    client.Stop();
    EXPECT_EQ(B::current, nullptr);
    EXPECT_THAT(g_story, ElementsAre("A gone", "B gone"));
}

TEST_F(ProcedureSwitch, TheCreditsIgnoreAnEarlyKeyAndEndAfterTenSeconds)
{
    RequestProcedure(CGameProc::s_pProcCredits.get(), Fade::None);
    client.Frames();
    client.Press(platform::Key::Space);
    // The early key would have ended the credits by now. At 9.8 seconds they still run, and with
    // 0.3 more they are past ten.
    client.RunFor(9.8);
    EXPECT_TRUE(client.IsRunning());

    client.RunFor(0.3);
    EXPECT_FALSE(client.IsRunning());
    EXPECT_EQ(client.Stop(), 0);
}

}  // namespace
