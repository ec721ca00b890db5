#pragma once

#include "world/items/ItemInstance.h"

#include <span>
#include <vector>

struct ItemTableRow;

bool CanClassUseItem(int classCode, int classReq);
bool IsGroupAllowedForItem(int group, int groupReq);

// String-table ids; 0 for a code without a name.
int32_t ClassReqToTextId(int classCode);
int32_t KindReqToTextId(int kind);

enum class JudgeState
{
    NotAppraisable = 0,
    Unappraised = 1,
    Appraised = 2,
    NoAppraisal = 3,
};

// `appraisalKey` receives the id of an appraised item's row in the appraisal table.
JudgeState GetItemJudgeState(const ItemInstance& item, int32_t* appraisalKey = nullptr);

// The first so many option bytes hold what is set into ordinary gear.
inline constexpr size_t kUsualSocketCount = 15;
// The option bytes that may name items set into this one.
std::span<const uint8_t> GetSockets(const ItemInstance& item, const ItemTableRow& row);
// The rows of the items that are set into it.
std::vector<const ItemTableRow*> GetSetItems(const ItemInstance& item, const ItemTableRow& row);
// How many sockets are filled, which decides how the item looks when it is worn.
int GetOptionCount(const ItemInstance& item, const ItemTableRow& row);
// Whether an item is still the one that was meant, wherever it lies and however many there are of it by now.
bool IsSameItem(const ItemInstance& meant, const ItemInstance& now);
// By its grade; but a pet's grade is its level.
bool StaysWithItsOwner(const ItemInstance& item);
// False where the count is a level, a time or a wear, so that the slot holds just one piece.
bool IsCountedInPieces(const ItemTableRow& row);
// A limited-period item whose period would start if it were put on.
bool IsPeriodUnstarted(const ItemInstance& item, const ItemTableRow& row);
// One that must stay with its owner, because its period has started.
bool IsBoundByPeriod(const ItemInstance& item, const ItemTableRow& row);
