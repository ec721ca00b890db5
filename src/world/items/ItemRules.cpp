/*
 * Answers questions about items from fixed tables of codes, from the item's table row and from its
 * own grade, state and option bytes. The class and group checks look a requirement up in an
 * admission table and fall back on simpler comparisons. The socket functions all read the option
 * bytes through GetSockets, so they agree on which bytes count. Nothing here changes an item or
 * keeps state between calls.
 */
#include "world/items/ItemRules.h"

#include "data/ClassCode.h"
#include "data/TableMgr.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"

#include <algorithm>

namespace
{
struct Admission
{
    int requirement;
    CodeSet codes;
};

// Besides the required class itself and its promotions.
constexpr Admission kClassAdmissions[] = {
    {0, {{0, 255}}},
    {1, {50, 52, 53, 56, 60, 62, 63, 66, 70, 72, 73, 76}},
    {2, {51, 54, 57, 59, 61, 64, 67, 69, 71, 74, 77, 79}},
    {3, {50, 51, 60, 61, 70, 71}},
    {10, {{60, 255}}},
    {11, {62, 63, 66, 72, 73, 76}},
    {12, {64, 67, 69, 74, 77, 79}},
    {20, {{70, 255}}},
    {21, {70, 72, 73, 76}},
    {22, {71, 74, 77, 79}},
    {55, {53, 54, 63, 64, 73, 74}},
    {58, {56, 57, 66, 67, 76, 77}},
    {65, {63, 64, 73, 74}},
    {68, {66, 67, 76, 77}},
    {75, {73, 74}},
    {78, {76, 77}},
};

constexpr int kAnyGroup = 1;
constexpr int kHighGroups = 30;  // admits every group above it
// Unlike the class table, a row here must list its own number if that group is to pass: row 11
// holds 11, while row 20 starts at 21 and so refuses group 20.
constexpr Admission kGroupAdmissions[] = {
    {10, {{3, 19}}},
    {11, {11, 21, 22, 31, {41, 43}}},
    {12, {12, 23, 24, 32, {41, 43}}},
    {13, {13, 25, 26, 33, {41, 43}}},
    {14, {14, 27, 28, 34, {41, 43}}},
    {20, {{21, 29}}},
};
constexpr CodeSet kGroupsOfOtherRequirements{{21, 28}};

// Null means that the requirement has no row, which the callers treat differently from a row that
// lacks the code. The pointer leads into the constant tables and stays valid.
const CodeSet* FindAdmitted(std::span<const Admission> admissions, int requirement)
{
    const auto found = std::ranges::find(admissions, requirement, &Admission::requirement);
    return found == admissions.end() ? nullptr : &found->codes;
}

struct CodeName
{
    CodeSet codes;
    int32_t textId;
};

// A pair such as {53, 73} is two single codes here, not a range; 63 has an entry of its own.
constexpr CodeName kClassNames[] = {
    {{0}, 246},          {{1}, 247},          {{2}, 248},          {{3}, 712},      {{10}, 370},
    {{11}, 371},         {{12}, 372},         {{20}, 678},         {{21}, 679},     {{22}, 680},
    {{50, 60, 70}, 713}, {{51, 61, 71}, 714}, {{52, 62, 72}, 565}, {{53, 73}, 249}, {{54, 74}, 250},
    {{55, 75}, 251},     {{56, 76}, 252},     {{57, 77}, 253},     {{58, 78}, 254}, {{59, 69, 79}, 522},
    {{63}, 373},         {{64}, 374},         {{65}, 375},         {{66}, 376},     {{67}, 377},
    {{68}, 378},
};

constexpr CodeName kWeaponKindNames[] = {
    {{44}, 580},  {{49}, 570},  {{70, 71}, 565}, {{99}, 524},  {{100}, 523}, {{101}, 106}, {{102, 103}, 269},
    {{104}, 109}, {{105}, 110}, {{106}, 111},    {{107}, 112}, {{108}, 113}, {{109}, 206},
};

// The first entry that holds the code wins, so a code belongs in one entry only.
int32_t FindTextId(std::span<const CodeName> names, int code)
{
    for (const CodeName& name : names)
        if (name.codes.Holds(code))
            return name.textId;
    return 0;
}

// Both lie beyond the 15 bytes that GetSockets gives for ordinary gear.
constexpr size_t kJudgeStateByte = 25;
constexpr size_t kAppraisalKeyByte = 26;
}  // namespace

bool CanClassUseItem(int classCode, int classReq)
{
    // Each step down takes 10 off the code, so a class also meets the requirements of the classes
    // it was promoted from. With a tier of 2, code 21 meets 1, 11 and 21.
    for (int tier = GetClassTier(classCode); tier >= 0; --tier)
        if (classReq == classCode - 10 * tier)
            return true;

    // Reached when the class is not in the required line. Class 63 meets requirement 11 through
    // its row, but class 62 fails 21, whose row holds only 70, 72, 73 and 76.
    const CodeSet* admitted = FindAdmitted(kClassAdmissions, classReq);
    return admitted && admitted->Holds(classCode);
}

bool IsGroupAllowedForItem(int group, int groupReq)
{
    if (groupReq == kAnyGroup)
        return true;
    // Returns before the equality test below, so group 30 itself is refused and 31 is the first to
    // pass.
    if (groupReq == kHighGroups)
        return group > kHighGroups;
    if (const CodeSet* admitted = FindAdmitted(kGroupAdmissions, groupReq))
        return admitted->Holds(group);
    // Only requirements without a row get here. Requirement 5 admits group 5 and also 21 to 28,
    // but not 29.
    return group == groupReq || kGroupsOfOtherRequirements.Holds(group);
}

int32_t ClassReqToTextId(int classCode)
{
    return FindTextId(kClassNames, classCode);
}

int32_t KindReqToTextId(int kind)
{
    return FindTextId(kWeaponKindNames, kind);
}

JudgeState GetItemJudgeState(const ItemInstance& item, int32_t* appraisalKey)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    // kUnused (316) lies between the charms and the pet equipment, outside the ranges of IsGear,
    // and has to be named separately.
    if (!row || !(equip_pos::IsGear(row->equipPos) || row->equipPos == item_slot::kUnused))
        return JudgeState::NotAppraisable;

    const auto state = static_cast<JudgeState>(item.options[kJudgeStateByte]);
    // The key is written in this case alone; otherwise the caller's variable keeps its value.
    if (state == JudgeState::Appraised && appraisalKey)
        *appraisalKey = static_cast<int32_t>(item.OptionU32(kAppraisalKeyByte));
    // Any byte but 1 or 2 becomes NoAppraisal, so gear with a 0 there does not come out as
    // NotAppraisable.
    return IsOneOf(state, JudgeState::Unappraised, JudgeState::Appraised) ? state : JudgeState::NoAppraisal;
}

std::span<const uint8_t> GetSockets(const ItemInstance& item, const ItemTableRow& row)
{
    // The result is a view into the item's own bytes and must not outlive the item.
    const std::span<const uint8_t> all = item.options;
    return row.subKind == item_sub_kind::kThirtySockets ? all : all.first(kUsualSocketCount);
}

std::vector<const ItemTableRow*> GetSetItems(const ItemInstance& item, const ItemTableRow& row)
{
    std::vector<const ItemTableRow*> setItems;
    // A 0 is an empty socket, and an id without a table row is skipped. The list can therefore be
    // shorter than GetOptionCount, and an id set twice appears twice.
    for (const uint8_t id : GetSockets(item, row))
        if (const ItemTableRow* setItem = id != 0 ? ItemTable::Find(id) : nullptr)
            setItems.push_back(setItem);
    return setItems;
}

int GetOptionCount(const ItemInstance& item, const ItemTableRow& row)
{
    // The grade overrules the bytes, which are not even looked at.
    if (item.grade == item_grade::kNoSockets)
        return 0;
    return static_cast<int>(std::ranges::count_if(GetSockets(item, row), [](uint8_t id) { return id != 0; }));
}

bool IsSameItem(const ItemInstance& meant, const ItemInstance& now)
{
    // A pet's health, mana and experience come first. They change as it lives.
    constexpr ptrdiff_t kVitalBytes = 8;
    const ItemTableRow* row = ItemTable::Find(meant.itemId);
    // The row of `meant` serves for both, since differing ids fail the comparison anyway. An item
    // without a row is compared in all its bytes.
    const ptrdiff_t first = row && row->kind == item_kind::kPet ? kVitalBytes : 0;
    return meant.itemId == now.itemId && meant.state == now.state && meant.grade == now.grade &&
           meant.appearanceId == now.appearanceId &&
           std::equal(meant.options.begin() + first, meant.options.end(), now.options.begin() + first);
}

bool StaysWithItsOwner(const ItemInstance& item)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    return item.grade == item_grade::kNotStorable && !(row && row->kind == item_kind::kPet);
}

bool IsCountedInPieces(const ItemTableRow& row)
{
    // Pets are refused by kind because IsGear leaves out their slot, 10.
    return row.kind != item_kind::kPet && row.periodType == item_period::kPermanent &&
           !equip_pos::IsGear(row.equipPos);
}

bool IsPeriodUnstarted(const ItemInstance& item, const ItemTableRow& row)
{
    return item.state == ItemState::Plain &&
           IsOneOf(row.periodType, item_period::kFromFirstUse, item_period::kBoundFromFirstUse);
}

bool IsBoundByPeriod(const ItemInstance& item, const ItemTableRow& row)
{
    return item.state == ItemState::Started && row.periodType == item_period::kBoundFromFirstUse;
}
