/*
 * Checks the launcher's words in order: the token, the mode word, then that mode's own parameters.
 * The parsers fill one CommandLine and hand back the first fault they meet, so Parse yields either
 * a wholly checked line or an error text. Nothing global changes until Apply copies the values
 * into the log-in's variables.
 */
#include "app/CommandLine.h"

#include "base/Text.h"
#include "settings/IniFile.h"
#include "settings/Scramble.h"

#include <fmt/format.h>

namespace
{

using Words = std::span<const std::string>;

constexpr std::string_view kDefaultToken = "!QorvaBelmintStartup~#";

// Both travel behind a length byte.
constexpr size_t kMaxCredentialBytes = 255;

// The parsers give what is wrong, or nothing.
using Fault = std::optional<std::string_view>;

Fault ParsePort(std::string_view word, CommandLine& line)
{
    // A word that gives no number becomes 0 here and so shares the refusal of a real port 0.
    line.server.port = ParseNumber<uint16_t>(word).value_or(0);
    return line.server.port == 0 ? Fault("The port must be a number from 1 to 65535.") : std::nullopt;
}

// The four bytes of the address, the first one lowest. A launcher may write the number signed.
Fault ParseAddressNumber(std::string_view word, CommandLine& line)
{
    // 64 bits hold both the signed and the unsigned 32-bit range, so either spelling passes the
    // check below.
    const auto number = ParseNumber<int64_t>(word);
    if (!number || *number < INT32_MIN || *number > UINT32_MAX)
        return "The server address must be a 32-bit number.";

    const auto byte = [&number](int index) { return *number >> (8 * index) & 0xFF; };
    line.server.address = fmt::format("{}.{}.{}.{}", byte(0), byte(1), byte(2), byte(3));
    return std::nullopt;
}

Fault ParseTypedLogin(Words words, CommandLine& line)
{
    if (words.size() != 2)
        return "XPROCESS takes a server address and a port.";

    line.server.address = words[0];
    return ParsePort(words[1], line);
}

Fault ParseAutoLogin(Words words, CommandLine& line)
{
    if (words.size() != 7)
        return "INET takes an account, a key, a server address, a port, a server id, a number and 0 or 1.";

    line.autoLogin = true;
    line.account = words[0];
    line.loginKey = words[1];
    // Only the account must not be empty; an empty key passes.
    if (line.account.empty() || std::max(line.account.size(), line.loginKey.size()) > kMaxCredentialBytes)
        return "The account or its key has a wrong length.";

    const auto serverId = ParseNumber<int>(words[4]);
    if (!serverId)
        return "The server id must be a number.";
    line.server.id = *serverId;

    // The sixth word means nothing to the client.
    if (words[6] != "0" && words[6] != "1")
        return "The last word must be 0 or 1.";
    line.autoLoginFlag = words[6] == "1";

    // The address is checked before the port, so when both are wrong the player is told of the
    // address.
    const Fault fault = ParseAddressNumber(words[2], line);
    return fault ? fault : ParsePort(words[3], line);
}

Fault ParseWords(Words words, std::string_view token, CommandLine& line)
{
    if (words.empty() || words[0] != token)
        return "Please start the game from its launcher: the command line lacks the launcher's token.";

    // subspan(2) drops the token and the mode word, so index 0 in the mode's parser is the first
    // parameter.
    if (words.size() > 1 && words[1] == "XPROCESS")
        return ParseTypedLogin(words.subspan(2), line);
    if (words.size() > 1 && words[1] == "INET")
        return ParseAutoLogin(words.subspan(2), line);
    return "The word after the launcher's token must be XPROCESS or INET.";
}

}  // namespace

std::optional<CommandLine> CommandLine::Parse(Words words, std::string_view token, std::string& error)
{
    CommandLine line;
    // A parser may have filled some fields before it found the fault; that half-filled line is
    // dropped here.
    if (const Fault fault = ParseWords(words, token, line))
    {
        error = *fault;
        return std::nullopt;
    }
    return line;
}

void CommandLine::Apply() const
{
    g_LauncherServer = server;
    g_strAccount = account;
    g_strLoginKey = loginKey;
    g_bAutoLogin = autoLogin;
    g_bAutoLoginFlag = autoLoginFlag;
    g_bLoginKeyKept = autoLogin;
    g_bShowLoginScene = !autoLogin;
}

std::string HandOffToken()
{
    // The built-in token counts only when the settings file yields none.
    return CIniFile(kServerSettingsFile).FindString("LAUNCHER", "TOKEN").value_or(std::string(kDefaultToken));
}
