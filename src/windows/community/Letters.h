#pragma once

#include "net/PacketFields.h"
#include "ui/Asker.h"
#include "world/items/ItemInstance.h"

#include <string>
#include <vector>

// What the two windows for letters share.

// One that is being read. An event's has only a title, which is its text too.
struct Letter
{
    struct Item
    {
        int32_t key = 0;
        ItemInstance item{};
    };

    bool IsEmpty() const { return money == 0 && items.empty(); }

    std::string title{};
    std::string text{};
    std::string sender{};
    int64_t money = 0;
    bool returned = false;
    std::vector<Item> items{};
};

// The title of a letter that has come back.
std::string MarkReturned(const std::string& title);

// Sends a request about letters. A player who hunts automatically has none: it is told so, and nothing is
// sent.
bool SendMail(const ByteWriter& request);

// Offers to delete letters that have nothing left in them.
void AskDeletion(const Asker& asker, std::vector<int32_t> letterIds);

inline constexpr int32_t kMessageTakeOutFirst = 2138;
