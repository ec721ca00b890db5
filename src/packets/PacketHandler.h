#pragma once

#include "base/ByteWriter.h"
#include "base/Unbuilt.h"
#include "net/Command.h"
#include "packets/SubCommands.h"
#include "windows/items/ItemInstance.h"

// Handles every packet of the main game, and builds the requests that depend on the game's state.
class CPacketHandler
{
public:
    // False when the request was held back or its builder declined. `extra` holds the fields that only
    // the caller knows, in wire order.
    template <class Argument = int>
    bool SendCommand(Command command, Argument argument = 0, const ByteWriter& extra = {})
    {
        return SendRequest(command, static_cast<int>(argument), extra);
    }

    void SetPendingItemOp(const ItemSwap& swap) { m_PendingItemOp = swap; }

    // What the item requests are built from, and their replies still read.
    ItemInstance m_PendingItem;
    ItemSwap m_PendingItemOp;

private:
    bool SendRequest(Command, int, const ByteWriter&)
    {
        UNBUILT();
        return false;
    }
};

inline CPacketHandler* g_pPacketHandler = nullptr;
