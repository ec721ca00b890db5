#pragma once

#include <cstdint>

class ByteReader;
enum class BasketSub : uint8_t;

// The locks of items and of the bag.
void RecvInvenLock(ByteReader& in);
// What the waste basket holds.
void RecvBasket(BasketSub sub, ByteReader& in);
