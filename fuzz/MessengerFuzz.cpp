// What a messenger's server may send, or let other users send. The input is a piece of the stream, which
// comes in two reads; the first byte says where it is parted.

#include "tests/support/TestWorld.h"
#include "windows/messenger/MSNEventHandler.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/shell/UIHandler.h"

namespace
{
// No peer can make the client send any other command than these.
void CheckLine(std::string_view line)
{
    constexpr std::string_view kAnswers[] = {"",
                                             "NICK",
                                             "USER",
                                             "PING",
                                             "MODE",
                                             "PRIVMSG",
                                             "QUIT",
                                             "JOIN",
                                             "PART",
                                             "INVITE",
                                             "USERAREA",
                                             "GETGROUPLIST",
                                             "GETFRIENDLIST",
                                             "GETUSERAREA",
                                             "ISADDFRIENDLIST",
                                             "GETRECVMEMOLIST",
                                             "DUMMYMSG"};
    if (line.starts_with(':'))  // a PING with its prefix
        line = line.substr(std::min(line.find(' '), line.size() - 1) + 1);
    line = line.substr(std::min(line.find_first_not_of(' '), line.size()));
    std::string command(line.substr(0, line.find(' ')));
    std::ranges::transform(command, command.begin(),
                           [](char c) { return c >= 'a' && c <= 'z' ? c - 32 : c; });
    if (std::ranges::find(kAnswers, command) == std::end(kAnswers) ||
        line.find_first_of("\r\n") != std::string_view::npos)
        std::abort();
}
}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    // On the heap, so that it ends before the statics that its start has made.
    static const auto world = std::make_unique<TestWorld>();
    if (size == 0)
        return 0;
    CIrcClient::s_lineSink = CheckLine;
    CUIMessanger& window = *g_pUIHandler->GetUIMessanger();
    window.SetClassMark(TestWorld::kClass);
    window.SetVisible(true);
    g_pIrc->Request(IrcRequest::LogIn, {.name = GetMSNID()});

    const std::string_view stream(reinterpret_cast<const char*>(data) + 1, size - 1);
    const size_t first = std::min<size_t>(data[0], stream.size());
    g_pIrc->Receive(stream.substr(0, first));
    g_pIrc->Receive(stream.substr(first));
    g_pUIHandler->Tick();

    g_pMSNTalkMgr->RemoveAll();
    g_pIrc->Disconnect();
    g_pIrc->Close();
    world->TakeRequests();
    world->Log().Clear();
    return 0;
}
