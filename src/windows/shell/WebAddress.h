#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// What the game makes of the addresses of web pages, apart from the program that shows them.

struct WebRequest
{
    std::string_view page;
    std::string_view data;  // to be posted; empty for a plain request
};

// The first '*' or '?' parts the two. Nothing without either sign, or for anything but an http or https page.
std::optional<WebRequest> SplitWebRequest(std::string_view address);

// Keeps a value in one piece within form data.
std::string EncodeFormValue(std::string_view value);

// What a page tells the game by the address that it goes to.
struct WebSignal
{
    enum class Kind
    {
        None,
        CashComplete,  // money has been charged
        ItemBought,
    };

    Kind kind = Kind::None;
    int32_t itemId = 0;
    int count = 0;
};
WebSignal ReadWebSignal(std::string_view address);

// Settings of the section WEB of Server.ini. They are scheme and host, such as "https://shop.example.org", or
// a whole address for EVENT_1 to EVENT_4. Without its setting a page does not open.
namespace web_setting
{
inline constexpr std::string_view kPortal = "PORTAL";
inline constexpr std::string_view kPayment = "PAYMENT";
inline constexpr std::string_view kEventPages[] = {"EVENT_1", "EVENT_2", "EVENT_3", "EVENT_4"};
}  // namespace web_setting

std::string GetWebSetting(std::string_view key);
// The address on the set host; empty without one.
std::string MakeWebAddress(std::string_view hostKey, std::string_view path);

// That a page cannot be opened.
void TellNoPage();
// In the player's own browser. The player reads when there is no address, or the address when there is no
// browser.
void OpenInBrowser(std::string_view address);

// Whether the page lies on one of the set hosts. Only those may tell the game anything.
bool IsOnSetHost(std::string_view address);
