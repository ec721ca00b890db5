#pragma once

#include "base/Bytes.h"
#include "platform/Image.h"

#include <string>
#include <string_view>
#include <vector>

// Notes what a journey says to the server and what it shows. After the test this is held against
// tests/journeys/accepted/<test>.txt, and a difference fails it. The stand-in server of an OnlineClient and
// SaveShot call these, so a journey itself does nothing for it. `./check accept` writes the files anew.
namespace journey_record
{
// What is measured (places, angles) is left out, and a run of requests that repeats itself is noted once.
void AddRequest(ByteSpan body);
// Kept as the average colours of a few cells, and what the windows in it say.
void AddPicture(std::string_view name, const platform::Image& picture, std::vector<std::string> texts);
// For a journey that runs on real time, or says the same all over again.
void LeaveOut();
}  // namespace journey_record
