#pragma once

#include "base/ByteReader.h"
#include "world/items/ItemInstance.h"

#include <string>

// An item that somebody has put up for sale at the auction house.
struct AuctionEntry
{
    enum class Status : uint8_t
    {
        OnSale = 0,
        Sold = 1,    // the money waits for the seller
        Unsold = 2,  // the item does
        Found = 3,   // by a search
    };

    ItemInstance item;
    int32_t entryId = 0;
    int32_t sellerId = 0;
    int64_t price = 0;
    int64_t serverKey = 0;  // goes back with the wish to buy it
    Status status = Status::Found;
    std::string sellerName;
    int daysLeft = 0;  // 0: not known

    // All that a search result and an entry of the player's own have in common.
    void ReadOffer(ByteReader& in);
    void ReadPrice(ByteReader& in);
    void ReadItem(ByteReader& in);
    // The item's name with its upgrades and appraisal.
    std::string GetName() const;
};

// The greatest price, and also the most money that a player can have.
inline constexpr int64_t kMostMoney = 50'000'000'000;

// What it costs to offer something at the price; -1 without one.
int64_t AuctionFee(int64_t price);
// By the code of its length: three, five or seven.
int GetSaleDays(uint8_t code);
// From today to a date whose month goes unread, as a sale lasts a few days only. 0 for no date.
int CountDaysLeft(std::string_view endDate);
