/*
 * Replays the exchange printed in the protocol page, so that page and client can't drift apart
 * unnoticed. ReadExchange turns the page into lines of client and server, and PageServer makes the
 * test server send what the page shows behind each request. The test then drives a real client
 * into the world and compares its requests with the client's lines.
 */
#include "net/EntryWait.h"
#include "net/PacketCipher.h"
#include "sandbox/server/Handlers.h"
#include "tests/support/Hex.h"
#include "tests/support/OnlineClient.h"
#include "tests/support/Paths.h"

#include <gtest/gtest.h>

#include <fstream>
#include <regex>

namespace
{
struct Line
{
    bool fromClient;
    Bytes body;
};

// "00*40" stands for 40 zeros. A long body goes on in the next lines.
std::vector<Line> ReadExchange()
{
    // Looks for the heading, then for the opening fence, and reads up to the closing one.
    std::ifstream page(SourceFolder() / "docs/protocol.md");
    std::vector<Line> lines;
    std::string text;
    while (std::getline(page, text) && text != "### One whole exchange")
    {}
    while (std::getline(page, text) && text != "```")
    {}
    while (std::getline(page, text) && text != "```")
    {
        // The first column tells who speaks: '>' is the client, a space continues the line above,
        // anything else is the server. The first line must therefore not begin with a space.
        if (text[0] != ' ')
            lines.push_back({.fromClient = text[0] == '>'});
        text.erase(0, 1);
        for (std::smatch zeros; std::regex_search(text, zeros, std::regex(R"(00\*(\d+))"));)
            text = zeros.prefix().str() + HexZeros(std::stoul(zeros[1])) + zeros.suffix().str();
        const Bytes more = Hex(text);
        lines.back().body.insert(lines.back().body.end(), more.begin(), more.end());
    }
    return lines;
}

// Says what the page has the server say behind each line of the client's.
class PageServer
{
public:
    // Keeps a reference to the lines and puts itself into the handlers, so both have to outlive
    // the exchange.
    PageServer(stand_in::Server& server, const std::vector<Line>& lines) : m_lines(lines)
    {
        for (const Line& line : lines)
            if (line.fromClient)
                server.Script(line.body[0], [this](auto& stand_in, auto& session, auto& in) {
                    in.TakeRest();
                    Answer(stand_in, session);
                });
    }

private:
    void Answer(const stand_in::Server& server, stand_in::Session& session)
    {
        // Starts on the client's line that has just been answered and stops at the next one. The
        // order of requests isn't checked here but by the comparison at the end.
        for (++m_next; m_next < m_lines.size() && !m_lines[m_next].fromClient; ++m_next)
        {
            Bytes body = m_lines[m_next].body;
            if (ToHex(body).starts_with("000501"))
            {
                // The printed port can't be the one in use.
                const uint16_t port = server.Port(stand_in::Role::Game);
                std::memcpy(&body[body.size() - 4], &port, sizeof(port));
            }
            if (ToHex(body).starts_with("0101"))
            {
                stand_in::Fields words(body);
                words.Take(6);
                const uint32_t first = words.U32();
                session.SetKey({first, words.U32()});
            }
            session.Send(body);
        }
    }

    const std::vector<Line>& m_lines;
    size_t m_next = 0;
};
}  // namespace

TEST(ProtocolPage, ItsExchangeLeadsIntoTheWorld)
{
    const std::vector<Line> lines = ReadExchange();
    OnlineClient client;
    const PageServer page(client.server, lines);
    ASSERT_TRUE(client.Start() && client.LogIn() && client.ChooseServer() && client.EnterWorld());
    ASSERT_TRUE(client.RunUntil([] { return g_EntryWait.IsWorldShown(); }));
    client.RunFor(1);
    client.Click(Point{600, 600});
    client.RunFor(0.2);

    std::vector<std::string> expected;
    for (const Line& line : lines)
        if (line.fromClient)
            expected.push_back(ToHex(line.body));
    // The client may go on sending after the page ends; the surplus is cut. Too few requests would
    // be filled up with empty strings and fail.
    std::vector<std::string> requests = client.TakeRequests();
    requests.resize(expected.size());
    EXPECT_EQ(requests, expected);
    EXPECT_FALSE(client.Log().Contains("senseless"));
}
