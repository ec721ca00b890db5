/*
 * Decodes the account's characters from a server message. Read takes three leading bytes, then for
 * each record a head and, unless the head says zone 0, the belongings. Reads must follow the wire
 * order exactly, since one field too few or too many shifts everything after it.
 */
#include "procedures/select/CharacterList.h"

#include "base/ByteReader.h"
#include "base/Log.h"

#include <algorithm>

namespace
{

constexpr size_t kLongestName = 20;

void ReadHead(ByteReader& in, CharSelectInfo& character)
{
    character.bySlot = in.U8();
    character.iCharID = in.I32();
    character.szName = in.Text8();
    character.byClass = in.U8();
    character.byJob = in.U8();
    character.iLevel = in.I32();
    character.byZone = in.U8();
    character.byWeaponSlot = in.U8();
    character.byScaleStep = in.U8();
    character.iHeadId = in.I32();
    character.iFaceId = in.I32();
    character.iDeleteSeconds = in.I32();

    // The cut comes after the whole head is read, so it shortens the stored name without moving
    // the reader. The limit counts bytes, not letters.
    if (character.szName.size() > kLongestName)
    {
        WriteLog("id길이가 너무 길어.");
        character.szName.resize(kLongestName);
    }
}

WornItem ReadListedItem(ByteReader& in)
{
    WornItem worn;
    worn.item.itemId = in.I32();
    worn.item.grade = in.U8();
    // Skipped bytes still belong to the item: 4+1+2+2+1+4+8 makes 22 bytes for each one.
    in.Skip(2);
    worn.item.slot = in.U16();
    worn.item.count = worn.upgrades = in.U8();
    worn.item.appearanceId = in.I32();
    in.Skip(8);
    worn.FillOptions();
    return worn;
}

void ReadBelongings(ByteReader& in, CharSelectInfo& character)
{
    for (WornItem& worn : character.equipment)
        worn = ReadListedItem(in);
    character.iHouseNpc = in.I32();
    character.byTaxState = static_cast<CharSelectInfo::TaxState>(in.U8());
    character.iInfectionID = in.I32();
    in.Skip(2);
}

}  // namespace

CharacterList CharacterList::Read(ByteReader& in)
{
    CharacterList list;
    list.factionChosen = in.U8() != 0;
    list.faction = in.U8();
    list.count = in.U8();
    // Returns with characters empty but count as announced, so a caller can tell 7 announced from
    // none.
    if (list.count > CharSelectInfo::kSlotCount)
        return list;

    for (int i = 0; i < list.count; ++i)
    {
        CharSelectInfo character;
        ReadHead(in, character);
        // Zone 0 ends the list right after the head; the belongings are not read and the character
        // is not added.
        list.brokenOff = character.byZone == 0;
        if (list.brokenOff)
            break;
        ReadBelongings(in, character);

        // Checked after the belongings are read, so a rejected record still leaves the reader at
        // the next one. Kept characters therefore have distinct slots from 0 to 5.
        if (character.bySlot >= CharSelectInfo::kSlotCount ||
            std::ranges::count(list.characters, character.bySlot, &CharSelectInfo::bySlot) > 0)
            WriteLog("캐릭터 위치가 이상한 값이 왔다.");
        else
            list.characters.push_back(std::move(character));
    }
    return list;
}
