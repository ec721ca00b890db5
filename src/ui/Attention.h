#pragma once

#include "base/TimePoint.h"
#include "platform/Events.h"
#include "platform/Key.h"
#include "ui/UIPtr.h"

#include <vector>

class CJ8UIEdit;

// What the player attends to, and so whom a key or a click is meant for.
//
// The keyboard follows the player's own hand: whatever that has brought up gets Enter and Escape, until the
// player writes on in a field. What has come up by itself takes no key that may be meant for something else,
// however long it has been up: Enter only closes a notice, or pays the price that a villager names. And
// nothing is answered before it could be read, nor by the second half of a double Enter.
class Attention
{
public:
    Attention();
    // With the windows of before, what was known of them goes.
    void Reset();

    // Whether a field, a number pad or the list of hotkeys gets what is typed.
    static bool IsTyping();
    // Whether a field that comes up by itself must leave the keyboard where it is: the player writes there,
    // as the last press was a key or a click into the field.
    bool IsWriting() const;
    // The player has clicked into the field that has the keyboard.
    void GoOnWriting() { m_writesOn = true; }
    // The player has changed the field's text, be it by typing or otherwise.
    void NoteWriting(CJ8UIEdit& field);
    // What has been written in the field's window has been sent off.
    void EndWriting(const CJ8UIEdit& field);

    // The window has come up, or says something else than before.
    void Renew(CJ8UIBase& window);
    void Renew(CJ8UIBase& window, bool byItself, bool mustBeRead);
    // What the window says now must not be agreed to by a steady click that is meant for the world: a click
    // needs a whole second. A key does not, as it is not pressed for what lies under the pointer.
    void TakeCare(const CJ8UIBase& window);
    // The time for reading begins when the player sees the window, and anew when that was hidden meanwhile.
    void Tick();
    // A click, or the key that is given, was meant for what had been there before that.
    bool CouldRead(const CJ8UIBase& window, platform::Key key = platform::Key::None) const;
    // A click has come too early. It is one of several, so that the time begins anew, but not for ever.
    void ReadLater(const CJ8UIBase& window);
    enum class Saying
    {
        Question,
        Price,  // named by a villager, at the player's wish
        Notice,
    };
    // Whether a key that answers is meant for the window. What has come by itself gets Escape only in its
    // turn, as any window does.
    bool IsFor(const CJ8UIBase& window, platform::Key key, Saying what) const;

    // What the player was typing into has gone by itself. The rest of the typing, up to a pause, a click or
    // the key that ends it, goes nowhere.
    void LoseTyping();
    void DropLostTyping();

private:
    struct News
    {
        UIRef<> window;
        bool byItself;
        bool mustBeRead;
        bool needsCare;
        bool isSeen;
        TimePoint seenAt;
        TimePoint readAt;
        TimePoint readWithCareAt;
        TimePoint writtenOnAfter;  // whoever writes after that goes on with the text
    };
    static bool IsSeen(const CJ8UIBase& window);
    // Whether something written in the field's window is still to be sent.
    bool IsWritten(const CJ8UIEdit& field) const;
    const News* Find(const CJ8UIBase& window) const;
    void OnEvent(const platform::Event& event);

    std::vector<News> m_news;
    std::vector<UIRef<CJ8UIEdit>> m_written;  // and not sent: the last field in each window
    TimePoint m_writtenAt;                    // the last text for any field
    bool m_writesOn = false;                  // the last press was a key or went into the field
    TimePoint m_typingUntil;                  // unless another key follows
    TimePoint m_typingLostUntil;
    TimePoint m_secondEnterUntil;
    bool m_isSecondEnter = false;
    platform::Subscription m_presses;
};
inline Attention g_Attention;

// While one lives others act, such as the server or the time: what comes up meanwhile comes up by itself.
class OthersAct
{
public:
    OthersAct() : m_begins(!s_now)
    {
        if (m_begins)
            Begin();
    }
    ~OthersAct()
    {
        if (m_begins)
            End();
    }
    OthersAct(const OthersAct&) = delete;
    OthersAct& operator=(const OthersAct&) = delete;

    static bool Now() { return s_now; }

private:
    friend class PlayerActs;
    static void Begin();
    static void End();

    inline static bool s_now = false;
    inline static bool s_wasTyping = false;
    bool m_begins;
};

// For a window that reads keys while others act.
class PlayerActs
{
public:
    PlayerActs() : m_interrupts(OthersAct::s_now)
    {
        if (m_interrupts)
            OthersAct::End();
    }
    ~PlayerActs()
    {
        if (m_interrupts)
            OthersAct::Begin();
    }
    PlayerActs(const PlayerActs&) = delete;
    PlayerActs& operator=(const PlayerActs&) = delete;

private:
    bool m_interrupts;
};

// Whether something that asks gets this key, and so nothing behind it.
bool IsAnswer(platform::Key key);
// Answers with what was pressed in this frame. To be called before anybody else reads the keys.
void ReadAnswers();
