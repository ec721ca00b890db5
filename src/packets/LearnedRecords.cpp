#include "packets/LearnedRecords.h"

#include "windows/character/UISingong.h"

void LearnedRecords::Read(ByteReader& in)
{
    for (Technique& technique : techniques)
    {
        technique.id = in.I32();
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

void LearnedRecords::ShowIn(CUISingong& book, int classCode) const
{
    const uint8_t allowance = CUISingong::AllowanceOf(classCode);
    for (int row = 0; const Technique& technique : techniques)
    {
        if (technique.id != 0)
        {
            book.SetRowItemIcon(row, technique.id);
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
            book.AddSlotIcon(code, art.id, art.level);
        ++code;
    }
}
