#pragma once

#include <cstdint>

class ByteReader;
enum class BasketSub : uint8_t;

// The locks of items and of the bag.
void RecvInvenLock(ByteReader& in);
// What the waste basket holds. False, with nothing read, for a reply that is about something else.
bool RecvBasket(BasketSub sub, ByteReader& in);
