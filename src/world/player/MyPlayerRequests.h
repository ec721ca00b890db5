#pragma once

#include <cstdint>

class ByteWriter;
enum class MoveReport;
struct Vector3;

// As requests name one: the height comes last.
ByteWriter& PutPoint(ByteWriter& out, const Vector3& point);

// The requests that report what the local player does. Some of them also act on it. While requests are held
// back, and when there is nothing to report, they give false.

bool SendMove(MoveReport report);
bool SendRunMove();
bool SendRegionCell();
bool SendSkill();
// An attack on all who stand around.
bool SendSweep();
// To an NPC, or to a companion that the player may talk to.
bool SendTalk(int sid);
// Holds back nearly every other request until the server has answered.
void RequestPortal(uint32_t portal);
