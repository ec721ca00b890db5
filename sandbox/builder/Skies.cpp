// Writes sandbox/content/skies/*.sky as .j8sky files.

#include "base/ByteWriter.h"
#include "sandbox/builder/Outline.h"

#include <algorithm>

namespace
{
constexpr uint32_t kVersion = 0x00020000;

// A key's kind is its position here.
constexpr std::string_view kKinds[] = {"sky",    "fog",    "stars",  "phase",  "disk",   "glow",
                                       "flare",  "cloud1", "cloud2", "clouds", "light0", "light1",
                                       "light2", "clear",  "snow",   "rain"};

// "hours:minutes", perhaps with ":seconds".
uint32_t SecondOfDay(const Node& moment)
{
    std::vector<std::string> fields = Split(moment.Argument(0), ':');
    if (fields.size() < 2 || fields.size() > 3)
        moment.Fail("a time is hours:minutes or hours:minutes:seconds");
    // "6:30" gets a "0" for its seconds, so the loop below runs over three fields: 6, then 6 * 60
    // + 30 = 390, then 390 * 60 + 0 = 23400.
    fields.resize(3, "0");

    uint32_t second = 0;
    for (const std::string& field : fields)
        second = second * 60 + ToInt<uint32_t>(moment.ParseNumber(field));
    return second;
}

void WriteKey(ByteWriter& out, const Node& key, const Node& moment)
{
    // The position found here goes into the file as a number, "fog" as 1, so reordering kKinds or
    // inserting a name in its middle changes what the later keys mean.
    const auto kind = std::find(std::begin(kKinds), std::end(kKinds), key.keyword);
    if (kind == std::end(kKinds))
        key.Fail("no such key or definition");

    // Colours and numbers may be mixed on the line; each sort keeps its own order.
    std::vector<Color> colors;
    std::vector<int> numbers;
    for (size_t i = 0; i < key.arguments.size(); ++i)
    {
        if (key.Argument(i).starts_with('#'))
            colors.push_back(key.ParseColor(key.Argument(i)));
        else
            numbers.push_back(key.Int(i));
    }
    if (colors.size() > 3 || numbers.size() > 2)
        key.Fail("a key has at most three colours and two numbers");
    // Keys that give fewer values are filled up, so three colours and two numbers are written for
    // each key.
    colors.resize(3);
    numbers.resize(2);

    out.Text32(key.keyword).I32(static_cast<int32_t>(kind - std::begin(kKinds))).U32(SecondOfDay(moment));
    // A key's own fade wins over its moment's, and without either it is 0.
    out.Array(colors).Array(numbers).F32(key.Number("fade", moment.Number("fade", 0)));
    out.U8(ToInt<uint8_t>(key.Number("percent", 100)));
}

void WriteNames(ByteWriter& out, const Node& sky, std::string_view option, size_t count)
{
    // Only the names are written, without their count, so a list of another length would shift all
    // that follows.
    const std::vector<std::string> names = Split(sky.Text(option), ',');
    if (names.size() != count)
        sky.Fail(std::string(option) + "= takes " + std::to_string(count) + " pictures");
    for (const std::string& name : names)
        out.Text32("WORLD\\ENV\\" + name);
}
}  // namespace

void BuildSkies(const Build& build)
{
    for (const Node& sky : ReadOutlines(build, ".sky"))
    {
        if (sky.keyword != "day")
            sky.Fail("a file holds only days");

        // The keys gather in a buffer of their own because their count stands before them in the
        // file.
        ByteWriter keys;
        int32_t keyCount = 0;
        for (const Node& moment : sky.children)
        {
            if (moment.keyword != "at")
                moment.Fail("a day holds only moments");
            for (const Node& key : moment.children)
            {
                WriteKey(keys, key, moment);
                ++keyCount;
            }
        }

        ByteWriter out;
        out.U32(kVersion);
        WriteNames(out, sky, "sun", 3);
        WriteNames(out, sky, "clouds", 6);
        WriteNames(out, sky, "moon", 1);
        // The last byte says whether a light vector follows it.
        out.I32(keyCount).Append(keys.Data()).U8(sky.Has("light"));
        if (sky.Has("light"))
            out.Write(sky.Vector("light", {}));
        // This comes after the last option of the day has been asked for.
        sky.RejectUnusedOptions();
        build.Write(sky.Argument(0), out.Data());
    }
}
