/*
 * Stores the hunting options in a binary file of the account and reads them back. Reading and
 * writing follow one fixed order of fields, so a change to one side needs the same change in the
 * other, and in the version. Choices are stored sparsely, each with its running number. Values
 * that no options have make the load fail, while a file that merely ends early leaves the
 * remaining fields as they were.
 */
#include "world/AutoHuntFile.h"

#include "base/ByteReader.h"
#include "base/ByteWriter.h"
#include "base/Log.h"
#include "platform/Files.h"
#include "settings/Account.h"
#include "world/AutoHunt.h"

#include <algorithm>
#include <type_traits>

namespace
{
using Options = AutoHuntOptions;

constexpr std::string_view kFileName = "autohunting.ini";
constexpr uint32_t kVersion = 1'000'008;
constexpr int kMostReactions = 5;
// Fills an id record up to 8 bytes: 4 for the id, 2 for the place and these 2.
constexpr size_t kPadding = 2;

bool IsPercent(int32_t value)
{
    return value >= 0 && value <= 100;
}

// Of a skill or technique.
void WriteId(ByteWriter& out, const ItemInstance& chosen, int choice)
{
    // Matters for the technique, which is written even when empty and then gets place 0; empty
    // skills are left out by `WriteChoices`.
    const int place = chosen.itemId == 0 ? 0 : choice;
    out.I32(chosen.itemId).U16(static_cast<uint16_t>(place)).Zeros(kPadding);
}

// A record takes 12 bytes: id 4, grade 1, a gap of 1, then count, slot and choice with 2 each.
// `ReadItem` must step through the same layout.
void WriteItem(ByteWriter& out, const ItemInstance& item, int choice)
{
    out.I32(item.itemId).U8(item.grade).Zeros(1).U16(item.count).U16(item.slot);
    out.U16(static_cast<uint16_t>(choice));
}

// Those of the choices that have been made.
void WriteChoices(ByteWriter& out, Options& options, int first, int end,
                  void (*write)(ByteWriter&, const ItemInstance&, int))
{
    // Counted in a pass of its own, because the number stands before the records. With skills only
    // at 0 and 4, the file gets the count 2 and records that carry 0 and 4, so the gap survives.
    uint32_t count = 0;
    for (int choice = first; choice < end; ++choice)
        count += options.ChoiceAt(choice).itemId != 0;
    out.U32(count);
    for (int choice = first; choice < end; ++choice)
        if (const ItemInstance& chosen = options.ChoiceAt(choice); chosen.itemId != 0)
            write(out, chosen, choice);
}

ItemInstance ReadId(ByteReader& in, int& choice)
{
    const ItemInstance chosen{.itemId = in.I32()};
    choice = in.U16();
    in.Skip(kPadding);
    return chosen;
}

ItemInstance ReadItem(ByteReader& in, int& choice)
{
    // Braced initializers are evaluated from left to right, so the id is read before the grade, as
    // the file has them.
    ItemInstance item{.itemId = in.I32(), .grade = in.U8()};
    in.Skip(1);
    item.count = in.U16();
    item.slot = in.U16();
    choice = in.U16();
    return item;
}

// A field that lies past the end of a file that was cut off keeps its value.
template <class T>
void Take(const ByteReader& in, T& field, std::type_identity_t<T> value)
{
    // `value` has been read from `in` before this body runs, so the test already covers that very
    // read.
    if (!in.Failed())
        field = value;
}

template <size_t N>
void ReadFlags(ByteReader& in, std::array<bool, N>& flags)
{
    for (bool& flag : flags)
        Take(in, flag, in.Bool8());
}

template <size_t N>
void ReadNumbers(ByteReader& in, std::array<int32_t, N>& numbers)
{
    for (int32_t& number : numbers)
        Take(in, number, in.I32());
}

// These are false for a value that no options have.

bool ReadChoices(ByteReader& in, Options& options, int first, int end,
                 ItemInstance (*read)(ByteReader&, int&))
{
    const uint32_t count = in.U32();
    // Also bounds the loop below: the skills, for instance, allow at most 15 records.
    if (count > static_cast<uint32_t>(end - first))
        return false;
    for (uint32_t i = 0; i < count; ++i)
    {
        int choice = 0;
        const ItemInstance chosen = read(in, choice);
        // Comes before the range check, so that a record cut off by the end of the file is passed
        // over and not taken for damage.
        if (chosen.itemId == 0 || in.Failed())
            continue;
        // Keeps a record inside its own section and `ChoiceAt` within its arrays. A pet's number,
        // such as 24, among the character's items fails the load.
        if (choice < first || choice >= end)
            return false;
        options.ChoiceAt(choice) = chosen;
    }
    return true;
}

void ReadTechnique(ByteReader& in, Options::Technique& technique)
{
    int choice = 0;
    const ItemInstance item = ReadId(in, choice);
    const bool use = in.Bool8();
    // The flag and the item are taken together: if the file ends between them, both keep their old
    // values.
    Take(in, technique, {use, item});
}

bool ReadRange(ByteReader& in, Options::Range& range)
{
    Take(in, range.limited, in.Bool8());
    // The flag is written as 32 bits; one byte has been read, and the other three are passed over.
    in.Skip(sizeof(int32_t) - 1);
    Take(in, range.range, in.I32());
    // Tests the field, not the bytes read, so a range missing from a short file is judged by the
    // value it already had.
    return range.range >= 0;
}

bool ReadCharacterItems(ByteReader& in, Options& options)
{
    auto& thresholds = options.character.thresholds;
    ReadNumbers(in, thresholds);
    // The last is in minutes.
    return std::all_of(thresholds.begin(), thresholds.end() - 1, IsPercent) &&
           ReadChoices(in, options, Options::kFirstCharacterChoice, Options::kFirstPetChoice, ReadItem);
}

bool ReadPetItems(ByteReader& in, Options& options)
{
    ReadFlags(in, options.pet.flags);
    ReadNumbers(in, options.pet.thresholds);
    return std::ranges::all_of(options.pet.thresholds, IsPercent) &&
           ReadChoices(in, options, Options::kFirstPetChoice, Options::kChoiceCount, ReadItem);
}

bool Read(ByteReader& in, Options& options)
{
    if (in.U32() != kVersion)
        return false;
    Take(in, options.skills.inOrder, in.Bool8());
    ReadNumbers(in, options.skills.intervals);
    if (!ReadChoices(in, options, 0, Options::kTechniqueChoice, ReadId))
        return false;
    ReadTechnique(in, options.technique);
    if (!ReadRange(in, options.range))
        return false;

    Options::Looting& looting = options.looting;
    for (bool* flag : {&looting.plain, &looting.equipment, &looting.unappraised, &looting.finest})
        Take(in, *flag, in.Bool8());
    ReadNumbers(in, looting.itemIds);

    // Held as a plain number, so that `Take` can leave it alone and the range check below can see
    // any value from the file.
    auto reaction = static_cast<int32_t>(options.reaction);
    Take(in, reaction, in.I32());
    options.reaction = static_cast<Options::Reaction>(reaction);
    Take(in, options.revive, in.Bool8());
    ReadFlags(in, options.character.flags);
    Take(in, options.mixing, in.I32());
    // The last two calls also read from the file, so their order is that of the file. A bad
    // reaction or mixing value stops before them.
    return reaction >= 0 && reaction < kMostReactions && options.mixing >= 1 && options.mixing <= 3 &&
           ReadCharacterItems(in, options) && ReadPetItems(in, options);
}
}  // namespace

// The options are not const only because `ChoiceAt` gives a reference that can be written through;
// nothing is changed here.
bool SaveAutoHuntOptions(AutoHuntOptions& options)
{
    const Options::Looting& looting = options.looting;
    ByteWriter out;
    out.U32(kVersion).U8(options.skills.inOrder).Array(options.skills.intervals);
    WriteChoices(out, options, 0, Options::kTechniqueChoice, WriteId);
    WriteId(out, options.technique.item, Options::kTechniqueChoice);
    out.U8(options.technique.use).U32(options.range.limited).I32(options.range.range);
    out.U8(looting.plain).U8(looting.equipment).U8(looting.unappraised).U8(looting.finest);
    out.Array(looting.itemIds).I32(static_cast<int32_t>(options.reaction)).U8(options.revive);
    out.Array(options.character.flags).I32(options.mixing).Array(options.character.thresholds);
    WriteChoices(out, options, Options::kFirstCharacterChoice, Options::kFirstPetChoice, WriteItem);
    out.Array(options.pet.flags).Array(options.pet.thresholds);
    WriteChoices(out, options, Options::kFirstPetChoice, Options::kChoiceCount, WriteItem);
    return platform::SaveFile(UserFilePath(kFileName), out.Data());
}

bool LoadAutoHuntOptions(AutoHuntOptions& options)
{
    const std::optional<Bytes> file = platform::ReadFile(UserFilePath(kFileName));
    if (!file)
        return false;

    ByteReader in(*file);
    // Reads straight into the caller's options, so a caller that wants defaults after a failure
    // must reset them itself.
    const bool valid = Read(in, options);
    if (!valid)
        WriteLog("{} is damaged: the options for hunting start afresh", kFileName);
    return valid;
}

void DeleteAutoHuntFile()
{
    if (const std::string path = UserFilePath(kFileName); platform::FileExists(path))
        platform::RemoveFile(path);
}
