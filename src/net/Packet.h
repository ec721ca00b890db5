#pragma once

#include "base/Bytes.h"

// The body of one received frame.
struct CPacket
{
    Bytes data;
};
