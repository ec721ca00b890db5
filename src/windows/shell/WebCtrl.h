#pragma once

#include "base/Geometry.h"
#include "platform/Events.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace platform
{
class HelperProgram;
}

class CJ8UIBase;

// A web page over a part of the game's window, which it moves and closes with. It runs in a program of its
// own, started with the first address. Without that program the page opens in the player's browser.
class CWebCtrl
{
public:
    CWebCtrl();
    ~CWebCtrl();

    // Ends the page before, and gives the next one its place on the screen.
    void Create(const Rect& area);
    void Destroy();

    // Only a page that has been asked for can show.
    void Show(bool show);
    // Shows the page of that window once it has loaded, but never over what lies in front of the window: the
    // page would hide it. To be asked again and again.
    void ShowIn(const CJ8UIBase& window);
    void MoveTo(const Rect& area);

    // Hides the page until it is shown again. What follows the first '*' or '?' of the address is sent as
    // form data. False for anything but an http or https address with either sign.
    bool Navigate(std::string_view address);

    // Passes on what the page has reported since the last call.
    void Tick();

    // Once for each address, when its page has loaded.
    std::function<void()> onLoaded;
    // The page goes to an address that tells of a charge, or of the purchase of an item. Only pages on the
    // hosts that are set for the game are believed, in no other's frame, and only when they go to such a
    // host.
    std::function<void()> onCashComplete;
    std::function<void(int itemId, int count)> onItemBought;

private:
    void Load(const std::string& command);
    bool StartProgram();
    void OpenOutside();
    void OnNews(std::string_view line);
    void OnVisit(std::string_view visit);
    void OnEnd();

    std::unique_ptr<platform::HelperProgram> m_program;
    platform::Subscription m_clicks;
    Rect m_area;
    bool m_isShown = false;
    std::string m_page;
    std::string m_awaited;  // the command that loads it; empty once it has loaded
    bool m_triedAgain = false;
    bool m_isDistrusted = false;  // it has told of what it has no business with
};
