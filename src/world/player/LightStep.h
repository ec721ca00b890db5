#pragma once

struct MoveRecord;
struct ShinkungTableRow;
struct Vector3;

// What the local player's light step allows. Without that art, nothing.

// Shortens a light step to what the art and the ground allow.
void ClampTechniqueMove(MoveRecord& record);
bool IsWithinTechniqueRange(const Vector3& point);
bool HasTechniqueMana(bool doubled);
// What one step costs at a level of the art.
int GetStepManaCost(const ShinkungTableRow& art, int level);
