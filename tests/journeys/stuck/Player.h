#pragma once

#include "procedures/GameMessageSink.h"
#include "sandbox/server/Visit.h"
#include "tests/journeys/stuck/Answers.h"
#include "tests/support/PlayingClient.h"

#include <random>

class CJ8UIBase;

namespace never_stuck
{

// The chance of one step, so that a step does the same whatever came before it.
class Dice
{
public:
    explicit Dice(uint32_t seed) : m_generator(seed) {}

    size_t Below(size_t bound) { return m_generator() % bound; }
    bool Happens(int percent) { return Below(100) < static_cast<size_t>(percent); }
    float Between(float low, float high);

    template <class List>
    decltype(auto) OneOf(const List& list)
    {
        return *(std::begin(list) + Below(std::size(list)));
    }

    template <class List>
    void Shuffle(List& list)
    {
        for (size_t left = list.size(); left > 1; --left)
            std::swap(list[left - 1], list[Below(left)]);
    }

private:
    std::mt19937 m_generator;
};

// Remembers what the game has told the player last.
class Messages : public GameMessageSink
{
public:
    void ShowBox(const std::string& text, BoxStyle style, AnswerCallback onAnswer) override;
    void AddChatLine(const std::string& text, uint32_t colour) override;
    void ShowNotice(DisplayKind kind, const std::string& text, uint32_t colour) override;

    std::deque<std::string> last;

private:
    void Add(const std::string& text);
};

// Somebody who plays in the valley, before a server that answers as it pleases: eyes, hands, and a voice that
// tells what they do.
class Player
{
public:
    Player();
    // As the player comes into the world.
    static stand_in::Character Wanderer();

    // ---- The server

    stand_in::Visit Visit() { return {client.server, client.server.Current()}; }
    // Has somebody appear a few steps from the player, on open ground, and gives the id. Whoever had that id
    // goes.
    uint16_t Bring(stand_in::Figure figure, std::optional<uint16_t> sid = {}, float distance = 2.5f);
    void BringSora();
    void SendAway(uint16_t sid);
    // As if the client had sent it.
    void AskServer(const stand_in::Body& request);
    // What a villager's answer of that number leads to.
    void BeServed(int32_t answer);
    // By way of the list of characters.
    bool ComeBack();
    // Whether the server has got a request that begins so since the last call.
    bool HasAsked(std::initializer_list<uint8_t> start);
    // All whom Bring has brought.
    void SendGuestsAway();

    // ---- Eyes

    bool IsInWorld() const;
    // A question that is still open though its window has closed, or the zone has been left, since the last
    // call.
    std::string QuestionThatOutlived();
    static std::vector<CJ8UIBase*> OpenWindows();
    // Open from the start.
    bool IsUsual(const CJ8UIBase& window) const { return m_usual.contains(NameOfWindow(window)); }
    static std::string NameOfWindow(const CJ8UIBase& window);

    // ---- Hands. Where the test world's own would fail the test, these give false.

    bool ClickPoint(const Vector3& point, TestClient::MouseButton button = TestClient::MouseButton::Left);
    // On whoever has that id. False when nothing could be seen of them.
    bool ClickOn(int sid, TestClient::MouseButton button = TestClient::MouseButton::Left);
    bool ClickButton(std::string_view id, const CJ8UIBase* within = nullptr);
    // Has Sora come near, and chooses the entry with that text from her menu.
    bool AskSora(int32_t textId);
    // Between the valley and its neighbour.
    void WalkIntoPortal();
    // With a click where no other window lies over it.
    void BringToFront(const CJ8UIBase& window);
    // Tries again for as long as a player would.
    bool Until(double seconds, const std::function<bool()>& done, const std::function<void()>& act);
    void Hold(platform::Key key);
    void LetGo();

    // ---- Voice

    void Tell(std::string_view what) { story += fmt::format("{}{}", story.empty() ? "" : ", ", what); }
    std::string story;  // of the present step

    Messages messages;
    PlayingClient client;
    Answers answers{client.server};

private:
    static constexpr uint16_t kFirstGuest = 21'000;
    uint16_t m_nextGuest = kFirstGuest;
    std::vector<platform::Key> m_held;
    std::string m_question;  // that was open when it last looked, in that zone
    int m_zone = 0;
    std::set<std::string> m_usual;
};

}  // namespace never_stuck
