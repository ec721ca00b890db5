/*
 * Resets the account state shared by log-in and character select, and turns an account name into
 * the folder that holds its files. UserFilePath depends on g_strAccount, so its result changes
 * with the account.
 */
#include "settings/Account.h"

#include "base/Text.h"

#include <fmt/format.h>

void ForgetAccount()
{
    for (std::string* text : {&g_strAccount, &g_strLoginKey, &g_strPassword, &g_strWebKey, &g_strSessionKey})
        text->clear();

    g_bShowLoginScene = true;
    g_bAutoLogin = false;
    g_bAutoLoginFlag = false;
    g_bLoginKeyKept = false;
    g_byLoginGroup = 0;
    g_byAccountFaction = faction::kNone;
    g_strCharacterName.clear();
    g_LauncherServer = {};
}

std::string MakeUserFolderName(std::string_view account)
{
    std::string name;
    // "abc" becomes "098099097": b, c, then a. The cast keeps bytes above 127 positive and so at
    // three digits.
    for (size_t i = 0; i < account.size(); ++i)
        name += fmt::format("{:03}", static_cast<uint8_t>(account[(i + 1) % account.size()]));
    return name;
}

bool IsUserFolderName(std::string_view folder)
{
    constexpr size_t kDigits = 3;
    if (folder.empty() || folder.size() % kDigits != 0)
        return false;
    for (; !folder.empty(); folder.remove_prefix(kDigits))
    {
        // Each group must be a number from 33 to 255, so "032" and "256" are refused.
        const auto byte = ParseNumber<int>(folder.substr(0, kDigits));
        if (!byte || *byte <= ' ' || *byte > UINT8_MAX)
            return false;
    }
    return true;
}

std::string UserFilePath(std::string_view fileName)
{
    return fmt::format("{}\\{}\\{}", kUserDataFolder, MakeUserFolderName(g_strAccount), fileName);
}
