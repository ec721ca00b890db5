/*
 * Splits, encodes and judges web addresses as plain text, and reads the hosts from the settings
 * file. A page signals a charge or a purchase by certain words in the address it goes to, which
 * ReadWebSignal finds without asking where the page lies. Its caller has to ask IsOnSetHost before
 * it acts on the signal.
 */
#include "windows/shell/WebAddress.h"

#include "base/CodePage.h"
#include "data/MsgMgr.h"
#include "platform/Desktop.h"
#include "settings/IniFile.h"
#include "settings/Scramble.h"

#include <fmt/format.h>

#include <charconv>

namespace
{
constexpr int32_t kMessageNoPage = 20012;

constexpr std::string_view kSection = "WEB";
constexpr std::string_view kCashComplete = "zeltcashcomplete";
constexpr std::string_view kItemBought = "pcbangitem.asp";

// The number at the start; 0 for none.
int LeadingNumber(std::string_view text)
{
    // Without a digit in front from_chars leaves the 0 in place. It stops at the first other
    // character, so "15&2&" gives 15.
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

// A host may be set with or without a slash behind it.
std::string_view TrimHost(std::string_view host)
{
    while (host.ends_with('/'))
        host.remove_suffix(1);
    return host;
}

bool IsOnHost(std::string_view address, std::string_view setting)
{
    const std::string_view host = TrimHost(setting);
    // An unset host matches nothing; as an empty prefix it would match every address.
    if (host.empty() || address.size() < host.size() ||
        !cp949::EqualsNoCase(address.substr(0, host.size()), host))
        return false;
    const std::string_view rest = address.substr(host.size());
    // The host must end here. A host "abc" accepts "abc/x" but not "abcd".
    return rest.empty() || rest.starts_with('/') || rest.starts_with('?') || rest.starts_with('#');
}
}  // namespace

std::optional<WebRequest> SplitWebRequest(std::string_view address)
{
    const size_t separator = address.find_first_of("*?");
    if (separator == std::string_view::npos || !platform::IsWebAddress(address.substr(0, separator)))
        return std::nullopt;
    // Both parts are views into the caller's text, which has to outlive them.
    return WebRequest{address.substr(0, separator), address.substr(separator + 1)};
}

std::string EncodeFormValue(std::string_view value)
{
    std::string encoded;
    for (const char character : value)
    {
        // These three would split or change the value when it is decoded: '&' becomes %26, '+' %2B
        // and '%' %25.
        if (character == '&' || character == '+' || character == '%')
            encoded += fmt::format("%{:02X}", static_cast<uint8_t>(character));
        else
            encoded += character;
    }
    return encoded;
}

WebSignal ReadWebSignal(std::string_view address)
{
    if (address.find(kCashComplete) != std::string_view::npos)
        return {WebSignal::Kind::CashComplete};

    // "pcbangitem.asp?ITEM&COUNT&"
    const size_t word = address.find(kItemBought);
    // One more character is skipped for the '?'. If the word is missing the sum wraps around, but
    // the next check returns before it is used.
    const size_t item = word + kItemBought.size() + 1;
    if (word == std::string_view::npos || item > address.size())
        return {};
    const size_t afterItem = address.find('&', item);
    // Both '&' are required: "pcbangitem.asp?12&3&" gives item 12 and count 3, and without the
    // last '&' there is no signal.
    if (afterItem == std::string_view::npos || address.find('&', afterItem + 1) == std::string_view::npos)
        return {};
    return {WebSignal::Kind::ItemBought, LeadingNumber(address.substr(item)),
            LeadingNumber(address.substr(afterItem + 1))};
}

std::string GetWebSetting(std::string_view key)
{
    return CIniFile(kServerSettingsFile).FindString(kSection, key).value_or("");
}

std::string MakeWebAddress(std::string_view hostKey, std::string_view path)
{
    const std::string host = GetWebSetting(hostKey);
    // The host loses its slashes, so the path has to bring its own.
    return host.empty() ? host : std::string(TrimHost(host)).append(path);
}

void TellNoPage()
{
    g_pMsgMgr->ShowMessage(kMessageNoPage);
}

void OpenInBrowser(std::string_view address)
{
    if (platform::OpenWebAddress(address))
        return;
    TellNoPage();
    if (!address.empty())
        g_pMsgMgr->ShowString(DisplayKind::ChatLine, std::string(address));
}

bool IsOnSetHost(std::string_view address)
{
    return IsOnHost(address, GetWebSetting(web_setting::kPortal)) ||
           IsOnHost(address, GetWebSetting(web_setting::kPayment));
}
