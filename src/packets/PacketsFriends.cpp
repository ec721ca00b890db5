// The friend list, and what the messenger and the web pages ask of the server.

#include "base/Unbuilt.h"
#include "data/MsgMgr.h"
#include "packets/PacketFamilies.h"
#include "windows/items/UIWebPage.h"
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

void RecvWebAnswer(ByteReader& in)
{
    enum class WebAnswer : uint8_t
    {
        BlogPage = 2,
    };

    if (in.Read<WebAnswer>() == WebAnswer::BlogPage)
        return RecvBlogPage(in);
    UNBUILT();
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
