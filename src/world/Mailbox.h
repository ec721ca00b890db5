#pragma once

#include <cstdint>
#include <string>
#include <vector>

// The letters that wait for the local player, as the server has listed them.

struct MailEntry
{
    std::string sender;
    std::string title;
    int32_t id = 0;
    int32_t minutes = 0;
    bool hasAttachments = false;
    bool opened = false;
};

struct Mailbox
{
    std::vector<MailEntry> letters;
};
inline Mailbox g_Mailbox;
