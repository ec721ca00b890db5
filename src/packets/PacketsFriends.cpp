// The friend list, and what the messenger and the web pages ask of the server.

#include "data/MsgMgr.h"
#include "net/commands/FriendCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "windows/items/UIWebPage.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/shell/UIHandler.h"
#include "world/Friends.h"

namespace
{
void RecvBlogPage(ByteReader& in)
{
    constexpr int32_t kMessageNoPage = 50025;
    // Only 1 means that the page was found; every other value leads to the warning. The text is
    // read in either case.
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
    // Here 0 is the good answer, the other way round from the byte in RecvBlogPage.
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

enum class FriendsReply : uint8_t
{
    All = 1,
    State = 2,
    Added = 3,
};

// The byte that tells where an online friend is comes only for one who is.
void ReadState(ByteReader& in, FriendEntry& entry)
{
    entry.online = in.Bool8();
    // An offline friend gets state 1. An online one gets the byte plus 1, so 3 becomes 4; the cast
    // to eight bits turns 255 into 0.
    entry.state = static_cast<uint8_t>(1 + (entry.online ? in.U8() : 0));
}

void ReadFriends(ByteReader& in)
{
    // The count is one byte, so at most 255 entries are made before their contents are read. The
    // old list is replaced only if all of them arrive.
    std::vector<FriendEntry> entries(in.U8());
    for (FriendEntry& entry : entries)
    {
        // This list tells nothing of who is online. Those fields keep their defaults until a State
        // or Added reply sets them.
        entry.id = in.I32();
        entry.name = in.Text8();
        entry.kind = in.Read<FriendKind>();
        entry.memo = in.Text8();
    }
    if (!in.Failed())
        g_Friends.entries = std::move(entries);
}

void ReadFriendState(ByteReader& in)
{
    FriendEntry news{.id = in.I32()};
    ReadState(in, news);
    FriendEntry* entry = g_Friends.Find(news.id);
    if (in.Failed() || !entry)
        return;
    entry->online = news.online;
    entry->state = news.state;
}

void ReadAddedFriend(ByteReader& in)
{
    if (!ReadResult(in))
        return;
    FriendEntry entry{.id = in.I32()};
    entry.name = in.Text8();
    entry.kind = in.Read<FriendKind>();
    ReadState(in, entry);
    if (in.Failed())
        return;
    if (FriendEntry* known = g_Friends.Find(entry.id))
    {
        // The reply carries no memo, so the known one is moved over before the entry is
        // overwritten. In the other order it would be lost.
        entry.memo = std::move(known->memo);
        *known = std::move(entry);  // said twice
    }
    else
        g_Friends.entries.push_back(std::move(entry));
}

void RecvFriends(ByteReader& in)
{
    switch (in.Read<FriendsReply>())
    {
    case FriendsReply::All: ReadFriends(in); break;
    case FriendsReply::State: ReadFriendState(in); break;
    case FriendsReply::Added: ReadAddedFriend(in); break;
    default: return;
    }
    // Raised after each of the three replies, even if one was cut short or named an unknown
    // friend. A change of the number therefore means that the list may differ, not that it does.
    ++g_Friends.revision;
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
