#pragma once

#include <string_view>

class CJ8Chr;
class CJ8FXPlugList;
class CPlayer;
struct ItemTableRow;
struct ModelPair;

// How items look on the classes that wear them.

// Null for an item without an appearance row, and for a class that has no column in it.
const ModelPair* FindAppearance(int itemId, int classCode);
bool IsHiddenForTier2(const CPlayer& player, const ItemTableRow* row);

// The shape-shifters' forms are numbered from 1.
inline constexpr int kFormCount = 8;
bool IsClassOfForm(int classCode, int form);

// The overlay texture of an upgrade level: the plain shine when it has none of its own.
std::string_view GetUpgradeTexture(int level);
// The last three levels of some items have textures of their own.
int GetShownUpgradeLevel(const ItemTableRow& row, int level);

void SetFxPlugScale(CJ8FXPlugList& effects, float scale);
// Times the effects of a weapon with thirty sockets by how many are filled.
void PaceWeaponEffects(const CJ8Chr& model, const ItemTableRow& weapon, int level);
