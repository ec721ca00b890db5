#pragma once

class CJ8UIBase;

// Who asks something, and so what ends the question without an answer: what it was about has gone.
class Asker
{
public:
    enum Who
    {
        Player,  // the player's own question, that no window asks: it ends with the zone
        Npc,     // ends when the player walks away, too, and that is a No
        Others,  // other players and the server: nothing ends it but an answer
    };

    Asker(Who who) : m_who(who) {}
    // A window or a part of one: the question ends when that is hidden, by whichever road, and with the zone.
    // While it is hidden it asks nothing.
    Asker(const CJ8UIBase& window) : m_window(&window) {}

    bool Is(Who who) const { return m_who == who; }
    bool IsWithin(const CJ8UIBase& window) const;
    bool IsHidden() const;

private:
    Who m_who = Player;
    const CJ8UIBase* m_window = nullptr;  // the message box hears of its end
};
