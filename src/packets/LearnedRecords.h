#pragma once

#include "base/ByteReader.h"
#include "world/player/SkillBook.h"

// All that a character has learned, as the server tells it of the local player and of a partner.
struct LearnedRecords
{
    struct Skill
    {
        int32_t id = 0;
        uint8_t level = 0;
    };

    struct Technique
    {
        int32_t id = 0;
        TechniquePoints points{};
        std::array<Skill, 24> skills{};
    };

    void Read(ByteReader& in);
    void Fill(SkillBook& book, int classCode) const;

    std::array<Technique, SkillBook::kTechniqueCount> techniques;
    std::array<Skill, 10> arts;  // by their codes
};
