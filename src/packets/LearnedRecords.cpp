/*
 * Reads learned techniques and arts from a packet and copies the used ones into a SkillBook. Read
 * takes in empty entries too, as the layout has no counts. Fill skips entries with id 0 but still
 * counts them, which keeps the later positions right.
 */
#include "packets/LearnedRecords.h"

void LearnedRecords::Read(ByteReader& in)
{
    for (Technique& technique : techniques)
    {
        technique.id = in.I32();
        // Braces evaluate from left to right, so the bytes are read in wire order.
        technique.points = {in.U8(), in.U8(), in.U8()};
    }
    for (Technique& technique : techniques)
    {
        for (Skill& skill : technique.skills)
            skill = {in.I32(), in.U8()};
    }
    for (Skill& art : arts)
        art = {in.I32(), in.U8()};
}

void LearnedRecords::Fill(SkillBook& book, int classCode) const
{
    const uint8_t allowance = SkillBook::AllowanceOf(classCode);
    for (int row = 0; const Technique& technique : techniques)
    {
        if (technique.id != 0)
        {
            book.SetRow(row, technique.id);
            for (int cell = 0; const Skill& skill : technique.skills)
            {
                if (skill.id != 0)
                    book.SetRowItem(row, cell, skill.id, skill.level);
                ++cell;
            }
            book.SetRowPoints(row, technique.points, allowance);
        }
        ++row;
    }

    for (int code = 0; const Skill& art : arts)
    {
        if (art.id != 0)
            book.AddArt(code, art.id, art.level);
        ++code;
    }
}
