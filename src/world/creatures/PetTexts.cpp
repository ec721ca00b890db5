/*
 * Turns pet types and grades into string-table texts through one shared list of ids.
 */
#include "world/creatures/PetTexts.h"

#include "data/Texts.h"

#include <array>

namespace
{
// String-table ids by type. The grades begin after the first three types.
constexpr std::array kTexts{255, 256, 257, 258, 259, 142, 260, 261, 513, 514, 515, 516,
                            517, 246, 247, 248, 249, 250, 251, 252, 253, 254, 522, 370,
                            371, 372, 373, 374, 375, 376, 377, 378, 522, 522};
constexpr size_t kFirstGrade = 3;

const std::string& TextAt(size_t index)
{
    // An index past the list asks for string 0 instead of reading beyond the array.
    return GetTableString(index < kTexts.size() ? kTexts[index] : 0);
}
}  // namespace

const std::string& GetPetTypeText(PetType type)
{
    return TextAt(static_cast<size_t>(type));
}

const std::string& GetPetGradeText(uint8_t grade)
{
    // Grade 0 is entry 3, and grade 30 is entry 33, the last one.
    return TextAt(kFirstGrade + grade);
}
