#pragma once

#include "sandbox/server/Socket.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace stand_in
{

// Plays the messenger's server, on a port of its own, for one client at a time. It speaks in lines. Two of
// the character's friends are online; who is invited comes, and answers once. Whoever is asked for friendship
// agrees.
class MessengerPeer
{
public:
    uint16_t Port() const { return m_listener.Port(); }
    // Accepts, reads, answers and writes.
    void Poll();
    void AddSocketsTo(std::vector<const Socket*>& watched) const;
    // Has this friend begin a talk with the player.
    void InviteToTalk(std::string_view user, std::string_view greeting = "Have you a moment?");
    void AskForFriendship(std::string_view user) { Succeed("ISADDFRIENDLIST:" + std::string(user)); }

    // ---- For tests

    // A whole line, without its end; text is code page 949.
    void Send(std::string_view line) { SendRaw(std::string(line) + "\r\n"); }
    void SendRaw(std::string_view bytes) { m_outgoing.insert(m_outgoing.end(), bytes.begin(), bytes.end()); }
    // After what has been sent has gone out.
    void HangUp() { m_hangingUp = true; }
    bool HasClient() const { return m_client && m_client->IsOpen(); }
    // Every line since the last call, in order.
    std::vector<std::string> TakeLines() { return std::exchange(m_lines, {}); }

    std::map<std::string, int> groups{{"Herbalists", 1}, {"Hunters", 2}};
    std::map<std::string, int> friends{{"Daon", 1}, {"Sora", 2}, {"Yuna", 0}};  // with their groups

private:
    void Answer(const std::string& line);
    void Succeed(std::string_view result) { Send("_COMMAND_SUCCESS_[[" + std::string(result) + "]]"); }
    void SendList(std::string_view name, const std::map<std::string, int>& entries);
    void SendAreas(std::string_view names);
    void SendFrom(std::string_view user, std::string_view line);

    Socket m_listener = Socket::Listen();
    std::optional<Socket> m_client;
    Bytes m_incoming;
    Bytes m_outgoing;
    bool m_hangingUp = false;
    std::string m_name;
    std::vector<std::string> m_lines;
};

}  // namespace stand_in
