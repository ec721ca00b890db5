/*
 * Picks the next or previous class, head, face or body scale for a character and gives each choice
 * with its text. Classes come from the creatable rows of the player table. Heads and faces come
 * from two lists that MakeLists fills for one class, so it or ChangeClass has to run before
 * ChangeHead and ChangeFace have anything to offer. The present choice is not kept here; the
 * caller passes it in each time.
 */
#include "data/CustomizeMgr.h"

#include "data/ClassCode.h"
#include "data/TableMgr.h"
#include "data/Texts.h"

#include <algorithm>

CCustomizeMgr* g_pCustomizeMgr = nullptr;

namespace
{

constexpr int32_t kUIStringUnnamed = 589;
constexpr int32_t kUIStringScaleUnit = 590;

// Also with step 0 a value that is not in the list gives way to the first one.
int32_t StepAround(const std::vector<int32_t>& values, int32_t present, int step)
{
    const auto found = std::find(values.begin(), values.end(), present);
    if (found == values.end())
        return values.empty() ? present : values.front();

    const auto count = std::ssize(values);
    // Adding count keeps the index from going negative: of 3 values, index 0 with step -1 gives (0
    // - 1 + 3) % 3 = 2, the last. The inner remainder does the same for steps longer than the
    // list.
    return values.begin()[(found - values.begin() + step % count + count) % count];
}

// The rows carry unpromoted class codes, so a promoted code is reduced first: 71 looks for rows of
// 51.
template <class Row>
std::vector<int32_t> ItemsOfClass(const J8TableBase<Row>& table, int classCode)
{
    std::vector<int32_t> items;
    for (const Row& row : table)
        if (row.classCode == GetUnpromotedClass(classCode))
            items.push_back(row.itemId);
    return items;
}

// An item that is missing or has no name still gets a text, while its id is passed on unchanged.
CCustomizeMgr::Choice NamedItem(int32_t itemId)
{
    const ItemTableRow* item = ItemTable::Find(itemId);
    return {itemId, item && !item->name.empty() ? item->name : GetUIString(kUIStringUnnamed)};
}

}  // namespace

CCustomizeMgr::CCustomizeMgr()
{
    g_pCustomizeMgr = this;
}

CCustomizeMgr::~CCustomizeMgr()
{
    g_pCustomizeMgr = nullptr;
}

void CCustomizeMgr::MakeLists(int classCode)
{
    m_heads = ItemsOfClass(g_pTableMgr->heads, classCode);
    m_faces = ItemsOfClass(g_pTableMgr->faces, classCode);
}

CCustomizeMgr::Choice CCustomizeMgr::ChangeClass(int classCode, int step)
{
    std::vector<int32_t> classes;
    for (const PlayerTableRow& row : g_pTableMgr->players)
        if (row.creatable)
            classes.push_back(row.id);

    // A promoted class is looked up by its unpromoted code, so the result is an unpromoted class
    // as well.
    const int32_t chosen = StepAround(classes, GetUnpromotedClass(classCode), step);
    MakeLists(chosen);
    const PlayerTableRow* row = g_pTableMgr->players.Find(chosen);
    return {chosen, row ? row->name : std::string()};
}

CCustomizeMgr::Choice CCustomizeMgr::ChangeHead(int32_t headId, int step) const
{
    return NamedItem(StepAround(m_heads, headId, step));
}

CCustomizeMgr::Choice CCustomizeMgr::ChangeFace(int32_t faceId, int step) const
{
    return NamedItem(StepAround(m_faces, faceId, step));
}

CCustomizeMgr::Choice CCustomizeMgr::ChangeScale(int scale, int step)
{
    const int chosen = std::clamp(scale + step, kMinScale, kMaxScale);
    // Scale stops at its ends instead of going round. The text counts from zero: -2 shows as 0 and
    // 2 as 4.
    return {chosen, std::to_string(chosen - kMinScale) + " " + GetUIString(kUIStringScaleUnit)};
}
