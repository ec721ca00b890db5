#include "windows/items/tooltip/TooltipTexts.h"

#include "base/CodeSet.h"
#include "world/items/ItemInstance.h"

namespace
{
struct KindText
{
    int32_t text;
    CodeSet kinds;
};

// clang-format off
constexpr KindText kKindTexts[] = {
    {106, {101}}, {107, {102}}, {108, {103}}, {109, {104}}, {110, {105}}, {111, {106}}, {112, {107}},
    {113, {108}}, {114, {121, 135}}, {115, {122}}, {116, {123, 137}}, {117, {124, 136}}, {118, {131}},
    {119, {132}}, {120, {133}}, {121, {134}}, {122, {141}}, {123, {151, 233, 255}}, {124, {161}},
    {125, {162}}, {126, {171}}, {127, {181}}, {128, {182}}, {129, {183}}, {130, {184}}, {131, {190, 191}},
    {132, {91, 192}}, {134, {194}}, {135, {195}}, {136, {196}}, {137, {197}}, {138, {201}}, {139, {202}},
    {140, {114, 203}}, {141, {211}}, {142, {221}}, {143, {222}}, {144, {223}},
    {145, {{110, 113}, {117, 120}, 180, 188}}, {146, {47, 55, 56, {146, 150}}}, {147, {66, 67, 152}},
    {148, {163}}, {149, {164}}, {270, {153, 154, 155, 156, 157}}, {271, {158, 160}}, {272, {219}},
    {273, {165}}, {276, {185}}, {277, {186}}, {278, {187}}, {279, {193}}, {302, {72, 85, 167}},
    {307, {21, 48, 53, 58, {74, 76}, 82, 95, 96, 159, 173, 176, 209, 213, 217, 218, 224, 226, 228, 249}},
    {343, {0, 97, 98, 169, 220, 253}}, {437, {240, 241, 242}}, {438, {166, 227}}, {488, {230, 231, 232}},
    {493, {170}}, {523, {100}}, {524, {99}}, {568, {70}}, {569, {71}}, {570, {49}}, {580, {44}},
    {800, {45}}, {801, {46, 92, 172}}, {802, {50, 69, 73, 80, 83}},
    {803, {51, 52, {60, 63}, 86, 87, {204, 208}, 210}}, {804, {54}}, {805, {57}}, {806, {59, 198, 237}},
    {807, {64}}, {809, {68, 94}}, {810, {77, 251}}, {811, {79, 216}}, {812, {81}}, {813, {88, 89, 90}},
    {815, {93}}, {816, {174}}, {817, {175}}, {818, {189}}, {819, {225}}, {820, {229}}, {821, {238}},
    {822, {239}}, {823, {250}}, {824, {254}}, {3023, {116}}, {3024, {115}}, {3029, {243, 248}},
};
// clang-format on
}  // namespace

bool HasTableString(int32_t id)
{
    return g_StringTable.Find(id) != nullptr;
}

std::string_view GetLabel(int32_t id)
{
    return HasTableString(id) ? std::string_view(GetTableString(id)) : " ";
}

std::string_view GetItemKindText(uint8_t kind)
{
    for (const KindText& entry : kKindTexts)
        if (entry.kinds.Holds(kind))
            return GetTableString(entry.text);
    return "!!";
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
