/*
 * Drives the chat client without a network: text goes in through Receive, and the events it
 * reports and the lines it sends are compared with lists. A subclass collects both, using the
 * event hook and a static sink for outgoing lines. Most tests are tables of cases with a fresh,
 * logged-in client for each. A rule that runs through them is that words typed by users must not
 * act as commands or server replies.
 */
#include "net/IrcClient.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace testing;

namespace
{
// Writes down what it is told and what it sends.
class Listener : public CIrcClient
{
public:
    // Logging in teaches the client its own name, Mira, which the server lines below refer to.
    // What the login itself sent and told is cleared, so tests see only their own traffic.
    Listener()
    {
        s_lineSink = [this](std::string_view line) { sent.emplace_back(line); };
        Request(IrcRequest::LogIn, {.name = "Mira"});
        sent.clear();
        told.clear();
    }
    // The sink is static and holds this object's address, so it must be emptied before the object
    // is gone.
    ~Listener() override { s_lineSink = {}; }

    std::vector<std::string> told;
    std::vector<std::string> sent;

private:
    void OnEvent(IrcEvent event, const IrcNews& news) override
    {
        // No server is connected in these tests, so this error would only clutter the list.
        if (news.error == IrcError::NotConnected)
            return;
        std::string text = std::to_string(static_cast<int>(event));
        if (news.error != IrcError::None)
            text += fmt::format(" {}", static_cast<int>(news.error));
        // A text equal to the name is written once, so "6235|Sora|r" cannot show whether the text
        // was empty or repeated the name.
        for (const std::string_view part : {news.name, news.room, news.text == news.name ? "" : news.text})
            text += part.empty() ? "" : fmt::format("|{}", part);
        told.push_back(text);
    }
};

TEST(IrcClient, MakesLinesOfTheStream)
{
    // Only a carriage return directly followed by a line feed ends a line, even when the pair is
    // split between two reads; either one alone is part of the text. In the last case a line grows
    // past what is kept: it is dropped together with its end, and the next line is read normally.
    const struct
    {
        const char* description;
        std::vector<std::string> reads;
        size_t messages;
    } cases[] = {
        {"two in one read", {":a!a@h PRIVMSG Mira : 1\r\n:a!a@h PRIVMSG Mira : 2\r\n"}, 2},
        {"parted anywhere", {":a!a@h PRI", "VMSG Mira : 1\r", "\n"}, 1},
        {"lone ends belong to the line", {":a!a@h PRIVMSG Mira : 1\r2\n3\r\r\n"}, 1},
        {"endless ones are dropped",
         {std::string(9000, 'x'), std::string(70000, 'y') + "\r", "\n:a!a@h PRIVMSG Mira : 1\r\n"},
         1},
    };
    for (const auto& c : cases)
    {
        Listener client;
        for (const std::string& read : c.reads)
            client.Receive(read);
        EXPECT_EQ(client.told.size(), c.messages) << c.description;
    }
}

TEST(IrcClient, TellsWhatTheServerSays)
{
    // Replies marked CONTINUE are gathered until the SUCCESS that ends them, so "x,1" and "a,1"
    // arrive as one list, and the following reply starts empty. NOT_FOUND_RESULT in place of data
    // gives a different event or an error. The answer to PING stops at the lone line feed, so "
    // QUIT" is not passed on. Where a line is a PART or QUIT, the words after it do not change the
    // event.
    const struct
    {
        std::vector<std::string> lines;
        std::vector<std::string> told;
        std::vector<std::string> sent = {};
    } cases[] = {
        {{"Welcome_portal_irc_server"}, {"5020"}},
        {{"_ERROR_ALREADY_CONNECTED_"}, {"5020 -1010"}},
        {{":irc 433 * Mira :Nickname is already in use."}, {"5020 -1011"}},
        {{"PING :irc\n QUIT"}, {}, {"PING :irc", ""}},

        {{"_COMMAND_SUCCESS_[[GETFRIENDLIST:a,1,b,2]]"}, {"6035|a,1,b,2"}},
        {{"_COMMAND_CONTINUE_[[GETFRIENDLIST:x,1]]", "_COMMAND_SUCCESS_[[GETFRIENDLIST:a,1]]",
          "_COMMAND_SUCCESS_[[GETFRIENDLIST:b,1]]"},
         {"6035|x,1,a,1", "6035|b,1"}},
        {{"_COMMAND_SUCCESS_[[GETGROUPLIST:a],1]]]"}, {"6055|a],1]"}},
        {{"_COMMAND_SUCCESS_[[GETUSERAREA]][[a:X@Y]],[[b:NO_DATA]]"}, {"6150|a:X@Y,b:NO_DATA"}},
        {{"_COMMAND_SUCCESS_[[GETRECVMEMOLIST]][[1]]"}, {"8022|1"}},
        {{"_COMMAND_SUCCESS_[[GETRECVMEMOLIST]][[Nickname is already in use]]"},
         {"8022|Nickname is already in use"}},
        {{"_COMMAND_SUCCESS_[[GETLISTALL:a]],[[b]]"}, {"6010|[[a]],[[b]]"}},
        {{"_COMMAND_SUCCESS_[[GETFRIENDLIST:NOT_FOUND_RESULT]]"}, {"6036"}},
        {{"_COMMAND_SUCCESS_[[ISADDFRIENDLIST:NOT_FOUND_RESULT]]"}, {"5000 -1021"}},
        {{"_COMMAND_SUCCESS_[[ADDFRIENDLIST:Sora]]"}, {"6020"}, {"PRIVMSG Sora : _ISADDFRIENDLIST_[[Mira]]"}},
        {{"_COMMAND_ERROR_[[NOT_EXIST_GROUP]]"}, {"5000 -1027"}},

        {{":Mira!m@h JOIN :#r"}, {"6190|Mira|r"}, {"MODE #r"}},
        {{":irc 353 Mira = #r :@Mira Sora"}, {"6250|r|@Mira Sora"}},
        {{":irc 366 Mira #r :End of NAMES list"}, {}},
        {{":Sora!s@h PART #r :JOIN me"}, {"6200|Sora|r"}},
        {{":Sora!s@h QUIT :Nickname is already in use"}, {"6200|Sora"}},
        {{":Sora!s@h INVITE Mira :#r"}, {"6235|Sora|r"}},
        {{":Sora!s@h PRIVMSG Mira : _FRIENDLOGINCHECK_ON_[[Daon]]"}, {"6700|Daon"}},
        {{":Sora!s@h PRIVMSG Mira : Kq7TzWm3Hs9PdLx2Vb5NcRf8"},
         {"6900"},
         {"PRIVMSG Sora : (Sora:Mira)Userkill_End", "QUIT"}},
    };
    for (const auto& c : cases)
    {
        Listener client;
        for (const std::string& line : c.lines)
            client.Receive(line + "\r\n");
        EXPECT_EQ(client.told, c.told) << c.lines.front();
        EXPECT_EQ(client.sent, c.sent) << c.lines.front();
    }
}

TEST(IrcClient, TakesWordsOfUsersForWordsOnly)
{
    // Each text would mean something as a command or a server reply. Said in a room, it must come
    // out once as plain speech, unchanged and with nothing sent in return.
    for (const char* text :
         {"JOIN :#r", "QUIT", "reject command", "Nickname is already in use", "_ERROR_ALREADY_CONNECTED_",
          "PING", "_COMMAND_SUCCESS_[[GETFRIENDLIST:a,1]]", "_FRIENDLOGINCHECK_OFF_[[Daon]]",
          "Kq7TzWm3Hs9PdLx2Vb5NcRf8", " 401 353 End of NAMES list"})
    {
        Listener client;
        client.Receive(fmt::format(":Sora!s@h PRIVMSG #r : {}\r\n", text));
        EXPECT_THAT(client.told, ElementsAre(fmt::format("6600|Sora|r|{}", text)));
        EXPECT_THAT(client.sent, IsEmpty());

        client.Receive(fmt::format(":Sora!s@h NOTICE Mira :{}\r\n", text));
        // The count stays at the one message from before: a notice with the same words is not
        // reported at all.
        EXPECT_EQ(client.told.size(), 1u) << text;
    }
}

TEST(IrcClient, WritesARequestAsOneLine)
{
    // Accepting and declining a friend use the same command and differ only in the number, 20 or
    // 99. Braces and percent signs are sent as typed. A carriage return, line feed or zero byte in
    // an argument stops the whole request, because a line break would let the rest pass as a
    // second command.
    const struct
    {
        IrcRequest request;
        IrcArgs args;
        std::vector<std::string> sent;
    } cases[] = {
        {IrcRequest::LogIn, {.name = "Ann"}, {"NICK Ann", "USER Ann * * Ann"}},
        {IrcRequest::AddFriend, {.name = "Sora", .number = 2}, {"ADDFRIENDLIST Sora,2"}},
        {IrcRequest::DeclineFriend, {.name = "Sora"}, {"SETFRIENDTRUST Sora 99"}},
        {IrcRequest::AcceptFriend, {.name = "Sora"}, {"SETFRIENDTRUST Sora 20"}},
        {IrcRequest::RenameGroup, {.name = "Old", .text = "New"}, {"CHGGROUPNAME Old New"}},
        {IrcRequest::Invite, {.name = "Sora", .room = "r"}, {"INVITE Sora #r"}},
        {IrcRequest::Say, {.room = "r", .text = "{name} %s"}, {"PRIVMSG #r : {name} %s"}},
        {IrcRequest::DeleteAllFriends, {}, {"ALLDELETEFRIENDLIST Td4MwQp9Ln2GzXs6Hc8RbKv3"}},
        {IrcRequest::EndOtherClient, {}, {"USERKILL "}},
        {IrcRequest::Say, {.room = "r", .text = "a\r\nQUIT"}, {}},
        {IrcRequest::AddGroup, {.name = "a\nQUIT"}, {}},
        {IrcRequest::Say, {.room = "r", .text = std::string_view("a\0b", 3)}, {}},
    };
    for (const auto& c : cases)
    {
        Listener client;
        client.Request(c.request, c.args);
        EXPECT_EQ(client.sent, c.sent) << static_cast<int>(c.request);
    }
}

TEST(IrcClient, NamesTheMessageThatDidNotArrive)
{
    Listener client;
    client.Request(IrcRequest::Tell, {.target = "Sora", .text = "hello"});
    // Drops what the request itself reported, so that only the server's replies count.
    client.told.clear();
    // The server's refusal names the person but not the text, so the client supplies the message
    // it remembered. It is reported once: the second refusal finds nothing waiting and gives only
    // a general error.
    client.Receive(":irc 401 Mira Sora :No such nick\r\n:irc 401 Mira Sora :No such nick\r\n");
    EXPECT_THAT(client.told, ElementsAre("6300 -1002", "-5009|Sora|hello", "5000 -1002"));
}
}  // namespace
