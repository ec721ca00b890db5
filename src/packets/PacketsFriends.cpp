// The friend list, and what the messenger and the web pages ask of the server.

#include "base/Unbuilt.h"
#include "data/MsgMgr.h"
#include "net/commands/FriendCommands.h"
#include "packets/PacketFamilies.h"
#include "windows/items/UIWebPage.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/shell/UIHandler.h"

namespace
{
void RecvBlogPage(ByteReader& in)
{
    constexpr int32_t kMessageNoPage = 50025;
    const bool found = in.U8() == 1;
    const std::string event = in.Text8();
    if (in.Failed())
        return;
    if (found)
        g_pUIHandler->GetUIWebPage()->OpenBlogPage(event);
    else
        g_pMsgMgr->ShowWarning(kMessageNoPage);
}

// Whether there is a character of the name that the player wants among the messenger's friends.
void RecvNameCheck(ByteReader& in)
{
    const bool found = in.U16() == 0;
    if (!in.Failed())
        g_pUIHandler->GetUIMessanger()->OnNameCheckResult(found);
}

void RecvWebAnswer(ByteReader& in)
{
    switch (in.Read<WebAnswerSub>())
    {
    case WebAnswerSub::NameCheck: return RecvNameCheck(in);
    case WebAnswerSub::BlogPage: return RecvBlogPage(in);
    default: return;
    }
}

void RecvFriends(ByteReader&)
{
    UNBUILT();
}
}  // namespace

PacketRows FriendsPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::WebAnswer, RecvWebAnswer},
        {Command::Friends, RecvFriends},
    };
    return kRows;
}
