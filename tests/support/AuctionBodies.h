/*
 * Builds the bodies of auction house replies for tests. FoundPage and OwnOffers each write a short
 * head with the number of offers, then a prefix of their own before each offer, while PutOffer
 * writes the offer itself in one layout for both.
 */
#pragma once

#include "base/ByteWriter.h"

#include <string_view>
#include <vector>

// Replies of the auction house, put together in code.
struct AuctionOffer
{
    int32_t id;
    int32_t itemId;
    int64_t price;
    uint16_t count = 1;
    uint8_t status = 0;  // of one of the player's own
    std::vector<uint8_t> options{};
    std::string_view endDate = "2026-12-30";
};

inline void PutOffer(ByteWriter& out, const AuctionOffer& offer)
{
    constexpr size_t kTextSize = 20;
    constexpr size_t kOptionCount = 30;
    out.I32(offer.id).I32(500).FixedText("Daon", kTextSize).I64(offer.price);
    // The amount after the date is derived from the id, so offer 7 carries 70 there.
    out.FixedText(offer.endDate, kTextSize).I64(offer.id * 10).I32(offer.itemId).U8(0).U8(0).U16(offer.count);
    // Options are padded to 30 bytes: four of them are followed by 26 zeros. An offer must hold no
    // more than 30, because the subtraction is unsigned.
    out.Append(offer.options).Zeros(kOptionCount - offer.options.size()).I32(0);
}

// Behind the byte of the command.
inline Bytes FoundPage(const std::vector<AuctionOffer>& offers, int pageCount = 1)
{
    ByteWriter out;
    out.U8(0).U16(10).U16(static_cast<uint16_t>(offers.size()));
    for (const AuctionOffer& offer : offers)
    {
        // The page count travels with each offer, so a reply without offers carries none.
        out.I32(pageCount);
        PutOffer(out, offer);
    }
    return out.Data();
}

inline Bytes OwnOffers(const std::vector<AuctionOffer>& offers)
{
    ByteWriter out;
    out.U8(3).U16(10).U16(static_cast<uint16_t>(offers.size()));
    for (const AuctionOffer& offer : offers)
    {
        out.U8(offer.status);
        PutOffer(out, offer);
    }
    return out.Data();
}
