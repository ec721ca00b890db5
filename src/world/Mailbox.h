#pragma once

#include "world/PlayerData.h"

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

// What an event has brought: an item, and a title that is all of its text.
struct EventMail
{
    int32_t id = 0;
    std::string title;
    int32_t itemId = 0;
    std::string date;
    std::string time;
};

struct Mailbox
{
    bool IsEmpty() const { return letters.empty() && events.empty(); }

    std::vector<MailEntry> letters;
    std::vector<EventMail> events;
};
inline Mailbox g_Mailbox = PlayerFact(&g_Mailbox);
