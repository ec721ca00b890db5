/*
 * Checks what the client does around its connection, against a test server or in a bare world:
 * when it sends keep-alives, how it reports a loss, what closing discards and which messages a
 * player's class holds back. Several pieces are static or global and outlive a single object, so
 * the tests set them up and reset them with care.
 */
#include "procedures/GameProc.h"

#include "data/MsgMgr.h"
#include "net/GameSocket.h"
#include "tests/support/OnlineClient.h"
#include "tests/support/TestWorld.h"
#include "ui/UIMsgBox.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

TEST(GameProc, KeepsTheConnectionAliveOnlyOnAGameServer)
{
    OnlineClient client;
    ASSERT_TRUE(client.Start() && client.LogIn());
    int keepAlives = 0;
    const auto countFor = [&](double seconds) {
        keepAlives = 0;
        CGameSocket::s_requestSink = [&](ByteSpan body) {
            // Adds 1 for a body that is the single byte 0x18. The size is tested first, so an
            // empty body isn't indexed.
            keepAlives += body.size() == 1 && body[0] == 0x18;
        };
        client.RunFor(seconds);
        // The sink is static and refers to a local counter, so it must not outlive this test.
        CGameSocket::s_requestSink = nullptr;
        return keepAlives;
    };

    EXPECT_EQ(countFor(2.5), 0);
    ASSERT_TRUE(client.ChooseServer());
    client.Frames();
    // Two in 4.5 seconds fits one every two seconds.
    EXPECT_EQ(countFor(4.5), 2);
}

TEST(GameProc, ALostConnectionIsToldWhateverIsAsked)
{
    using enum BoxStyle;
    for (const BoxStyle open : {Ok, OkCancel, Awaited, ThreeButtons, Waiting})
    {
        SCOPED_TRACE(static_cast<int>(open));
        OnlineClient client;
        ASSERT_TRUE(client.Start() && client.LogIn());
        const auto answered = [](BoxAnswer) { ADD_FAILURE() << "nobody has answered"; };
        g_pMsgBox->Show("Something", open, answered);
        // A second box is requested on top, so the report of the loss has to get past both without
        // calling either handler.
        g_pMsgBox->Show("Something else", Awaited, answered);
        client.server.Current().HangUp();
        client.Frames(2);
        EXPECT_THAT(client.MessageBoxText(), testing::HasSubstr("was lost"));

        // A box requested afterwards must not cover the report either, or the player could no
        // longer confirm it and leave.
        g_pMsgBox->Show("Please wait", Waiting);
        EXPECT_THAT(client.MessageBoxText(), testing::HasSubstr("was lost"));
        client.RunFor(1);
        client.Press(platform::Key::Enter);
        EXPECT_FALSE(client.IsRunning());
    }
}

TEST(GameProc, AClosedConnectionLeavesNoCharacterRecordsBehind)
{
    TestClient client;
    ASSERT_TRUE(client.Start());
    CLifeEntityMgr::QueueDeferred(20001, 0, {});
    // The queue belongs to the class, so closing even a fresh socket has to empty it. Nothing is
    // then left to remove.
    CGameSocket().Close();
    EXPECT_FALSE(CLifeEntityMgr::RemoveDeferred(20001));
}

TEST(GameProc, MessagesAreWithheldByThePlayersClass)
{
    TestWorld world;
    EXPECT_TRUE(g_pMsgMgr->ShowMessage(702));
    // Only the class changes between the two calls, so it alone decides about message 702.
    g_pMyPlayer->m_iClass = 50;
    EXPECT_FALSE(g_pMsgMgr->ShowMessage(702));
}
