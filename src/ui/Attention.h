#pragma once

#include "base/TimePoint.h"
#include "platform/Events.h"
#include "platform/Key.h"
#include "ui/UIPtr.h"

#include <vector>

// What the player attends to, and so whom a key or a click is meant for.
//
// The keyboard follows the player's own hand: whatever that has brought up gets Enter and Escape. What has
// come up by itself takes no key that may be meant for something else, however long it has been up. And
// nothing is answered before it could be read.
class Attention
{
public:
    Attention();
    // With the windows of before, what was known of them goes.
    void Reset();

    // Whether a field, a number pad or the list of hotkeys gets what is typed.
    static bool IsTyping();

    // The window has come up, or says something else than before.
    void Renew(CJ8UIBase& window);
    void Renew(CJ8UIBase& window, bool byItself, bool mustBeRead);
    // A click or a key before that was meant for what had been there.
    bool CouldRead(const CJ8UIBase& window, platform::Key key = platform::Key::None) const;
    // Whether a key that answers is meant for the window. What others ask never gets Enter, and what has come
    // by itself gets Escape only in its turn, as any window does.
    bool IsFor(const CJ8UIBase& window, platform::Key key, bool isAskedByOthers) const;

    // What the player was typing into has gone by itself. The rest of the typing, up to a pause, a click or
    // the key that ends it, goes nowhere.
    void LoseTyping();
    void DropLostTyping();

private:
    struct News
    {
        UIRef<> window;
        bool byItself;  // or as good as that, since the player has typed on beside it
        TimePoint readAt;
        TimePoint enterReadAt;
    };
    const News* Find(const CJ8UIBase& window) const;
    void OnEvent(const platform::Event& event);

    std::vector<News> m_news;
    TimePoint m_typingUntil;  // unless another key follows
    TimePoint m_typingLostUntil;
    TimePoint m_secondEnterUntil;  // the rest of a double press does not answer what its first half has asked
    platform::Subscription m_presses;
};
inline Attention g_Attention;

// While one lives others act, such as the server: what comes up meanwhile comes up by itself.
class OthersAct
{
public:
    OthersAct();
    ~OthersAct();
    OthersAct(const OthersAct&) = delete;
    OthersAct& operator=(const OthersAct&) = delete;

    static bool Now() { return s_now; }

private:
    inline static bool s_now = false;
    bool m_before;
    bool m_wasTyping;
};

// Whether something that asks gets this key, and so nothing behind it.
bool IsAnswer(platform::Key key);
// Answers with what was pressed in this frame. To be called before anybody else reads the keys.
void ReadAnswers();
