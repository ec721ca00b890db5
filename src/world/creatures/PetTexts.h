#pragma once

#include <cstdint>
#include <string>

enum class PetType : uint8_t;

// What a pet's type and the grade of its growth are called. Empty for one without a word.
const std::string& GetPetTypeText(PetType type);
const std::string& GetPetGradeText(uint8_t grade);
