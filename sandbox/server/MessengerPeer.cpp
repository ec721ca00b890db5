/*
 * Imitates a chat server in the style of IRC, with groups and friends added, for a single client.
 * Each poll takes in new connections, cuts the received bytes into lines, answers each line at
 * once and writes what has piled up. Answers are only queued in the outgoing buffer, so nothing
 * reaches the client until a poll writes it. Group and friend commands change two maps, which the
 * list commands read back. The name given with NICK is used in later messages, so it has to come
 * before them.
 */
#include "sandbox/server/MessengerPeer.h"

#include <fmt/format.h>

#include <algorithm>

namespace stand_in
{
namespace
{

// This friend is reported as NO_SUCH_USER and does not begin a talk after a friendship request.
constexpr std::string_view kOffline = "Yuna";

// Cuts the first word off the text and drops the separator: "Sora,2" with a comma returns "Sora"
// and leaves "2". Without a separator the whole text is returned and nothing is left.
std::string TakeWord(std::string& text, char end = ' ')
{
    std::string word = text.substr(0, text.find(end));
    text.erase(0, std::min(word.size() + 1, text.size()));
    return word;
}

}  // namespace

void MessengerPeer::Poll()
{
    // The newest connection replaces the one before. The buffers are emptied with it, so that half
    // a line from the old client is not joined to the new one's first. Lines already collected for
    // TakeLines stay.
    while (std::optional<Socket> client = m_listener.Accept())
    {
        client->TakeUrgentInLine();
        m_client.reset();
        m_client.emplace(std::move(*client));
        m_incoming.clear();
        m_outgoing.clear();
        m_hangingUp = false;
    }
    if (!HasClient())
        return;

    m_client->Read(m_incoming);
    constexpr std::string_view kEnd = "\r\n";
    const auto findEnd = [&] {
        return std::search(m_incoming.begin(), m_incoming.end(), kEnd.begin(), kEnd.end());
    };
    // Erasing invalidates iterators, so the end is searched anew each time. A line without its end
    // stays in the buffer for a later poll.
    for (auto end = findEnd(); end != m_incoming.end(); end = findEnd())
    {
        m_lines.emplace_back(m_incoming.begin(), end);
        m_incoming.erase(m_incoming.begin(), end + kEnd.size());
        // Answer gets a reference into m_lines, so it must not add to that list itself.
        Answer(m_lines.back());
    }
    m_client->Write(m_outgoing);
    // Closing waits until the outgoing buffer is empty; otherwise the last answers could be lost.
    if (m_hangingUp && m_outgoing.empty())
        m_client->Close();
}

// The pointers lead to this object's own sockets. A poll may close or replace the client, so the
// list should be gathered again after it.
void MessengerPeer::AddSocketsTo(std::vector<const Socket*>& watched) const
{
    watched.push_back(&m_listener);
    if (HasClient())
        watched.push_back(&*m_client);
}

// For Sora the room is "#Sora_talk". The invitation and the greeting have to name the same room.
void MessengerPeer::InviteToTalk(std::string_view user, std::string_view greeting)
{
    const std::string room = fmt::format("#{}_talk", user);
    SendFrom(user, fmt::format("INVITE {} :{}", m_name, room));
    SendFrom(user, fmt::format("PRIVMSG {} : {}", room, greeting));
}

// Takes the command off the front, so each branch finds only the arguments in rest. An unknown
// command gets no answer, but Poll has already recorded its line.
void MessengerPeer::Answer(const std::string& line)
{
    std::string rest = line;
    const std::string command = TakeWord(rest);
    if (command == "NICK")
        m_name = rest;
    else if (command == "USER")
        Send("Welcome_portal_irc_server");
    else if (command == "QUIT")
        HangUp();
    else if (command == "GETGROUPLIST")
        SendList(command, groups);
    else if (command == "GETFRIENDLIST")
        SendList(command, friends);
    else if (command == "GETUSERAREA")
        SendAreas(rest);
    else if (command == "ADDGROUPLIST")
    {
        // With two groups present the new one gets number 3. A name that already exists keeps its
        // number.
        groups.emplace(rest, static_cast<int>(groups.size()) + 1);
        Succeed(command);
    }
    else if (command == "DELGROUPLIST")
    {
        groups.erase(rest);
        Succeed(command);
    }
    else if (command == "CHGGROUPNAME")
    {
        // Moving the map node to a new key keeps the group's number, so friends who refer to it
        // stay in the group. An unknown name changes nothing, yet success is reported.
        if (auto group = groups.extract(TakeWord(rest)))
        {
            group.key() = rest;
            groups.insert(std::move(group));
        }
        Succeed(command);
    }
    else if (command == "ADDFRIENDLIST")
    {
        const std::string name = TakeWord(rest, ',');
        // The text after the comma must begin with a number, since std::stoi throws otherwise.
        friends[name] = std::stoi(rest);
        Succeed("ADDFRIENDLIST:" + name);
    }
    // The client itself tells a new friend.
    else if (command == "PRIVMSG" && rest.find("_ISADDFRIENDLIST_") != std::string::npos)
    {
        const std::string user = TakeWord(rest);
        SendFrom(user, fmt::format("PRIVMSG {} :_YESADDFRIENDLIST_[[{}]]", m_name, user));
        if (user != kOffline)
            InviteToTalk(user, "I am glad to be your friend!");
    }
    else if (command == "SETFRIENDTRUST")
    {
        const std::string name = TakeWord(rest);
        // Any other value is passed over without an answer. With 20 the friend is entered in group
        // 0.
        if (rest != "20")
            return;
        friends[name] = 0;
        Succeed("YESADDFRIENDLIST:" + name);
    }
    else if (command == "DELFRIENDLIST")
    {
        friends.erase(rest);
        Succeed(command);
    }
    else if (command == "CHGGROUPIDX")
    {
        const std::string name = TakeWord(rest);
        friends[name] = std::stoi(rest);
        Succeed(command);
    }
    else if (command == "JOIN")
    {
        // A join is answered as in IRC: the join itself, the list of names (353) and the end of
        // that list (366). The list holds only the player.
        SendFrom(m_name, "JOIN :" + rest);
        Send(fmt::format(":messenger 353 {0} = {1} :@{0}", m_name, rest));
        Send(fmt::format(":messenger 366 {} {} :End of NAMES list", m_name, rest));
    }
    else if (command == "INVITE")
    {
        const std::string user = TakeWord(rest);
        SendFrom(user, "JOIN :" + rest);
        SendFrom(user, fmt::format("PRIVMSG {} : Hello, {}!", rest, m_name));
    }
}

// Entries come in the order of their names, as in "Daon,1,Sora,2". An empty map needs the special
// word in place of a list.
void MessengerPeer::SendList(std::string_view name, const std::map<std::string, int>& entries)
{
    std::string list;
    for (const auto& [entry, number] : entries)
        list += fmt::format("{}{},{}", list.empty() ? "" : ",", entry, number);
    Succeed(fmt::format("{}:{}", name, list.empty() ? "NOT_FOUND_RESULT" : list));
}

void MessengerPeer::SendAreas(std::string_view names)
{
    std::string rest(names), areas;
    while (!rest.empty())
    {
        const std::string name = TakeWord(rest, ',');
        areas += fmt::format("{}[[{}:{}]]", areas.empty() ? "" : ",", name,
                             name == kOffline ? "NO_SUCH_USER" : "Plum@Willow_Valley");
    }
    // The areas follow after the closing brackets, so Succeed, which puts its whole text inside
    // them, does not fit here.
    Send("_COMMAND_SUCCESS_[[GETUSERAREA]]" + areas);
}

// The user fills both the nickname and the user name of the IRC prefix, so the line seems to come
// from that person.
void MessengerPeer::SendFrom(std::string_view user, std::string_view line)
{
    Send(fmt::format(":{0}!{0}@127.0.0.1 {1}", user, line));
}

}  // namespace stand_in
