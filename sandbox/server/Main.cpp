// The stand-in as a program. Its first line of output is "ADDRESS PORT ACCOUNT PASSWORD"; after that it tells
// what happens, until it is stopped or whoever started it ends.

#include "sandbox/server/SampleAccount.h"
#include "sandbox/server/Server.h"

#include <fmt/format.h>

#include <csignal>
#include <cstdio>

#include <sys/prctl.h>

int main()
{
    using namespace stand_in;
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::milliseconds kLongestPause{10};

    prctl(PR_SET_PDEATHSIG, SIGTERM);
    std::setvbuf(stdout, nullptr, _IOLBF, BUFSIZ);

    Server server;
    server.account.Add(Veteran());
    server.onNote = [](std::string_view text) { fmt::print("{}\n", text); };
    fmt::print("{} {} {} {}\n", Server::kAddress, server.Port(Role::Login), sample::kAccount,
               sample::kPassword);
    server.Note(fmt::format("The messenger's server is at port {}.", server.messenger.Port()));

    for (const Clock::time_point start = Clock::now();;)
    {
        server.Wait(kLongestPause);
        server.Poll(std::chrono::duration<double>(Clock::now() - start).count());
        server.TakeRequests();
        for (const std::string& fault : server.TakeFaults())
            fmt::print("FAULT: {}\n", fault);
    }
}
