#pragma once

#include "world/characters/EntityTypes.h"

// How the character fights that holds an item of the kind.
AttackKind GetAttackKindOf(int itemKind);
