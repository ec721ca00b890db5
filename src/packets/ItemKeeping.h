#pragma once

#include <cstdint>

class ByteReader;
enum class BasketSub : uint8_t;

// The locks of items and of the bag.
void RecvInvenLock(ByteReader& in);
// Whether the bag's second tab can be used.
void RecvSecondTabState(ByteReader& in);
// What the waste basket holds.
void RecvBasket(BasketSub sub, ByteReader& in);
