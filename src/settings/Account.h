#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Who is playing, as the command line, the log-in window and the log-in server told us.
// The keys and the password are secrets: they never reach the log or a file.

inline std::string g_strAccount;
inline std::string g_strLoginKey;
inline std::string g_strPassword;
inline std::string g_strWebKey;
inline std::string g_strSessionKey;

inline bool g_bShowLoginScene = true;  // false: log in at once with what is remembered here
inline bool g_bAutoLogin = false;      // the launcher handed over an account and its key
inline bool g_bAutoLoginFlag = false;  // the launcher's last word; it ends every log-in request
inline bool g_bLoginKeyKept = false;
inline uint8_t g_byLoginGroup = 0;

namespace faction
{
inline constexpr uint8_t kNone = 0;
inline constexpr uint8_t kJustice = 1;
inline constexpr uint8_t kEvil = 2;
}  // namespace faction

// As character select learns them.
inline uint8_t g_byAccountFaction = faction::kNone;
inline std::string g_strCharacterName;

inline void SetAccountFaction(uint8_t kind)
{
    g_byAccountFaction = kind;
}

// The server that the launcher named.
struct LauncherServer
{
    static constexpr int kNoId = 1000;

    std::string address;
    uint16_t port = 0;
    int id = kNoId;
};
inline LauncherServer g_LauncherServer;

// Puts all of the above back to how the program starts.
void ForgetAccount();

inline constexpr std::string_view kUserDataFolder = "userdata";
// The file of an account's folder that holds its last choices, and the section that they stand in.
inline constexpr std::string_view kUserDataFile = "Data.ini";
inline constexpr std::string_view kGameSection = "Zaza Online";

// The name of an account's folder: its first byte moved to the end, then three digits a byte.
std::string MakeUserFolderName(std::string_view account);
// Whether MakeUserFolderName could have made it.
bool IsUserFolderName(std::string_view folder);

// The path of a file in the logged-in account's folder.
std::string UserFilePath(std::string_view fileName);
