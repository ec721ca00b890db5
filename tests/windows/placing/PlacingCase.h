#pragma once

#include "base/ByteReader.h"
#include "base/ByteWriter.h"
#include "world/items/ItemInstance.h"

#include <deque>
#include <functional>
#include <map>

class CJ8UIBase;

// What the server makes of a request.
enum class Outcome
{
    Success,
    Failure,  // something is lost or used up all the same
    Refusal,
    SilentRefusal,
};

// The server's side of the random sequence in PlacingTest.cpp: the bag as it really is, and what the client
// has yet to hear. The bag's items can be changed freely. ShowSlot tells the client; when the window's own
// reply does so, nothing else may.
struct PlacingServer
{
    // These fail the test when the client names an item that is not there any more.
    ItemInstance& At(int slot);
    void Take(int slot, int count = 1);
    // Into a free slot, which it gives.
    int Give(int32_t itemId, int count = 1);

    void ShowSlot(int slot);
    void Reply(const ByteWriter& body) { onTheWay.push_back(body.Data()); }

    std::map<int, ItemInstance> bag;  // by slot
    std::deque<Bytes> onTheWay;
};

// The long form, as replies carry it.
ByteWriter& PutRecord(ByteWriter& body, const ItemInstance& item);

// A window that holds items of the bag. Each has a file with a line
//
//     [[maybe_unused]] const bool kAdded = AddPlacingCase({...});
//
// and the sequence then opens it, puts random items into random cells, presses random buttons and so on.
struct PlacingCase
{
    const char* name;
    std::vector<ItemInstance> items;     // what it takes; the slots do not matter
    std::function<void()> open;          // as the game would
    std::function<CJ8UIBase*()> window;  // null before it has been made
    // False when the request is another window's.
    std::function<bool(PlacingServer&, ByteReader& request, Outcome)> answer;
};
bool AddPlacingCase(PlacingCase placing);
