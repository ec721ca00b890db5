/*
 * Looks up table strings by id or by item kind and turns the grade of an item's name into a
 * colour, white for a grade without a case.
 */
#include "windows/items/tooltip/TooltipTexts.h"

#include "world/items/ItemInstance.h"
#include "world/items/ItemKinds.h"

bool HasTableString(int32_t id)
{
    return g_StringTable.Find(id) != nullptr;
}

std::string_view GetLabel(int32_t id)
{
    // The id is tested first, so GetTableString is called only for a text that exists.
    return HasTableString(id) ? std::string_view(GetTableString(id)) : " ";
}

std::string_view GetItemKindText(uint8_t kind)
{
    return GetTableString(KindOf(kind).text);
}

Color GetGradeColour(uint8_t nameGrade)
{
    switch (nameGrade)
    {
    case item_grade::kFine: return 0xFF009600;
    case item_grade::kSuperior: return 0xFFD2D200;
    case item_grade::kRare: return 0xFFFFFF00;
    case item_grade::kPrecious: return 0xFF00FF00;
    case item_grade::kHeroic: return 0xFFFF8000;
    case item_grade::kLegendary: return 0xFF405FED;
    default: return kWhite;
    }
}
