#pragma once

#include "base/Math.h"
#include "tests/support/OnlineClient.h"

// An OnlineClient that has gone all the way into the valley with the sample character.
class PlayingClient : public OnlineClient
{
public:
    // Throws when it does not get there. A character given here, such as stand_in::Veteran(), is the only
    // one.
    explicit PlayingClient(Screen screen = Screen::Counting, std::optional<Size> screenSize = {},
                           std::optional<stand_in::Character> character = {});

    // Until the zone is shown with everybody in it.
    [[nodiscard]] bool AwaitArrival(int zone);
    stand_in::Character& OnServer() { return server.CharacterOf(server.Current()); }

    // Has the server put the item into that slot.
    void GiveItem(uint16_t slot, const stand_in::Item& item);
    // Has the server open what the word stands for, as "/open WORD" does in the chat.
    void OpenByWord(std::string_view word);
    // Has the server put the character there.
    void Warp(stand_in::Place place);
    // Turns the camera until the point is in sight, and clicks on it.
    void ClickInWorld(const Vector3& point);
    // Clicks on the ground and waits until the character stands again.
    void WalkTo(stand_in::Place place);
    // By its number from the top.
    void ChooseInSystemMenu(int entry);
};
