/*
 * Records what one test of the suite Journey requests and shows, and holds it against a text file
 * of accepted results. Judge, a googletest listener, opens the global record when such a test
 * starts and takes it away when the test ends; in between, AddRequest and AddPicture fill it, and
 * without a record they do nothing. At the end the accepted file is read, then either compared
 * with the new record or, with ACCEPT_JOURNEYS set, written anew. Format and Read share one layout
 * and must change together.
 */
#include "tests/support/JourneyRecord.h"

#include "base/Geometry.h"
#include "net/Command.h"
#include "tests/support/Paths.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <fstream>

namespace
{
// Read expects exactly 16 times 12 cells for each picture, so after a change of either number the
// accepted files no longer fit and have to be written anew.
constexpr int kColumns = 16;
constexpr int kRows = 12;
// Of 255, for each of red, green and blue. Graphics drivers round differently.
constexpr int kTolerance = 3;
// What sways or drifts may be caught a frame earlier or later, which moves a cell or two a little further.
constexpr int kMostStrays = 2;
// The limit for the few strays: a cell that is off by more than this fails the picture on its own.
constexpr int kStrayTolerance = 8;

using Cells = std::array<uint32_t, size_t{kColumns} * kRows>;

struct Picture
{
    std::string name;
    Cells cells{};
    std::vector<std::string> texts;  // but for windows that say the same as in the picture before
};

struct Record
{
    std::vector<std::string> requests;
    std::vector<Picture> pictures;
    // What the latest picture said in full, before repeats were dropped. It serves AddPicture and
    // is not written to the file.
    std::vector<std::string> lastTexts;

    bool IsEmpty() const { return requests.empty() && pictures.empty(); }
    const Picture* Find(std::string_view name) const
    {
        const auto found = std::ranges::find(pictures, name, &Picture::name);
        return found != pictures.end() ? &*found : nullptr;
    }
};

// Of the test that runs, if it is a journey.
std::optional<Record> g_record;

// ---- Requests

// Bytes that say where exactly somebody stands and looks.
struct Measured
{
    Command command;
    size_t first;
    size_t count;
};
// Offsets count from the command, which is byte 0: for CreatureMove, bytes 4 to 27 are left out.
// Describe replaces a range when its walk arrives exactly at the first byte.
constexpr Measured kMeasured[] = {
    {Command::CreatureMove, 4, 24},
    {Command::MyPosition, 2, 26},
    {Command::RunMove, 2, 26},
    {Command::Skill, 7, 12},
};

// As Hex reads it, but for the dots in place of what is measured and for long rows of zeros.
std::string Describe(ByteSpan body)
{
    // Shorter runs stay as digits, since one or two bytes of a number can look like letters by
    // chance. The bytes 14 00 00 41 42 43 give "14 0000 'ABC'".
    constexpr size_t kShortestText = 3;
    constexpr size_t kMostZeros = 8;
    // A quote does not count as text, because Hex would take it for the end of the text.
    const auto isText = [](uint8_t byte) { return byte >= ' ' && byte <= '~' && byte != '\''; };
    const auto isZero = [](uint8_t byte) { return byte == 0; };

    // The body must hold at least the command, which AddRequest makes sure of.
    std::string line = fmt::format("{:02X} ", body[0]);
    for (size_t i = 1; i < body.size();)
    {
        const ByteSpan rest = body.subspan(i);
        const size_t text = std::ranges::find_if_not(rest, isText) - rest.begin();
        const size_t zeros = std::ranges::find_if_not(rest, isZero) - rest.begin();
        // The measured ranges are tried first, so that coordinates which happen to look like text
        // or zeros are still left out.
        const auto* measured = std::ranges::find_if(kMeasured, [&](const Measured& bytes) {
            return static_cast<uint8_t>(bytes.command) == body[0] && bytes.first == i;
        });
        if (measured != std::end(kMeasured))
        {
            line += " .. ";
            // May go past the end of a short body; the loop's condition then ends it before rest
            // is taken again.
            i += measured->count;
        }
        else if (text >= kShortestText)
        {
            line += fmt::format(" '{}' ", AsText(rest.first(text)));
            i += text;
        }
        else if (zeros > kMostZeros)
        {
            line += fmt::format(" ({} zeros) ", zeros);
            i += zeros;
        }
        else
        {
            line += fmt::format("{:02X}", body[i++]);
        }
    }
    // Cuts the blank that a text or a gap at the end leaves behind. The command's digits come
    // first, so something is always left.
    return line.substr(0, line.find_last_not_of(' ') + 1);
}

// Removes the last lines if they repeat those just before them. As it runs after each new request,
// A B A B shrinks to A B when the second B arrives, and further rounds go the same way. Runs of
// more than 12 lines are kept.
void DropRepeat(std::vector<std::string>& lines)
{
    constexpr int kLongestRun = 12;
    // Two runs have to fit into the list, or the iterators below would reach before its beginning.
    for (int run = 1; run <= kLongestRun && 2 * run <= std::ssize(lines); ++run)
    {
        if (std::equal(lines.end() - run, lines.end(), lines.end() - 2 * run))
        {
            lines.erase(lines.end() - run, lines.end());
            return;
        }
    }
}

// ---- Pictures

uint32_t AverageColour(const platform::Image& picture, const Rect& area)
{
    // Sums each channel by itself, so that none carries over into its neighbour. The top byte of a
    // pixel is ignored, and the division rounds down. The area must not be empty, as its size is
    // the divisor.
    uint32_t average = 0;
    for (const int shift : {16, 8, 0})
    {
        int sum = 0;
        for (int y = area.top; y < area.bottom; ++y)
            for (int x = area.left; x < area.right; ++x)
                sum += static_cast<int>(picture.At(x, y) >> shift & 0xFF);
        average |= static_cast<uint32_t>(sum / (area.Width() * area.Height())) << shift;
    }
    return average;
}

// The picture must be at least 16 pixels wide and 12 high, so that each cell holds a pixel.
Cells CellsOf(const platform::Image& picture)
{
    Cells cells{};
    for (int i = 0; i < std::ssize(cells); ++i)
    {
        const int column = i % kColumns, row = i / kColumns;
        // Multiplying before dividing makes neighbouring cells meet without gaps and the last one
        // end at the edge. A width of 100 gives borders at 0, 6, 12, 18, 25 and so on up to 100.
        cells[i] = AverageColour(picture, {column * picture.width / kColumns, row * picture.height / kRows,
                                           (column + 1) * picture.width / kColumns,
                                           (row + 1) * picture.height / kRows});
    }
    return cells;
}

// Gives the largest gap in a single channel, not a sum: 102030 against 122A30 differs by 2, 10 and
// 0, which gives 10.
int Difference(uint32_t a, uint32_t b)
{
    int most = 0;
    for (const int shift : {16, 8, 0})
        most = std::max(most,
                        std::abs(static_cast<int>(a >> shift & 0xFF) - static_cast<int>(b >> shift & 0xFF)));
    return most;
}

// Cells may differ by up to 3 without counting. Two cells that are off by 8 still pass, while
// three that are off by 4 fail, and so does a single one that is off by 9.
bool LookAlike(const Cells& a, const Cells& b)
{
    int strays = 0, worst = 0;
    for (int i = 0; i < std::ssize(a); ++i)
    {
        const int difference = Difference(a[i], b[i]);
        strays += difference > kTolerance;
        worst = std::max(worst, difference);
    }
    return strays == 0 || (strays <= kMostStrays && worst <= kStrayTolerance);
}

std::string DescribeDifference(const Cells& accepted, const Cells& now)
{
    std::string map;
    // Here worst is the index of a cell, not a difference as in LookAlike. Of equal differences
    // the first is kept.
    int count = 0, worst = 0;
    for (int i = 0; i < std::ssize(now); ++i)
    {
        const bool differs = Difference(accepted[i], now[i]) > kTolerance;
        map += fmt::format("{}{}", i % kColumns == 0 ? "\n    " : "", differs ? '#' : '.');
        count += differs;
        if (Difference(accepted[i], now[i]) > Difference(accepted[worst], now[worst]))
            worst = i;
    }
    // Rows and columns are counted from 1 for the reader: index 37 is row 3, column 6. The map
    // marks with # the cells beyond the usual tolerance.
    return fmt::format(
        "{} of {} cells differ, by up to {} of 255: row {}, column {} was {:06X} and is {:06X}.{}", count,
        now.size(), Difference(accepted[worst], now[worst]), worst / kColumns + 1, worst % kColumns + 1,
        accepted[worst], now[worst], map);
}

std::string PicturePath(std::string_view name)
{
    return ShotPath(fmt::format("{}.png", name)).string();
}

// ---- The file

// The requests, one a line; then for each picture a blank line, its name, its cells and what its windows say.
std::string Format(const Record& record)
{
    std::string text;
    for (const std::string& request : record.requests)
        text += request + '\n';
    for (const auto& [name, cells, texts] : record.pictures)
    {
        text += "\n" + name;
        for (int i = 0; i < std::ssize(cells); ++i)
            text += fmt::format("{}{:06X}", i % kColumns == 0 ? '\n' : ' ', cells[i]);
        text += '\n';
        for (const std::string& shown : texts)
            text += shown + '\n';
    }
    return text;
}

// Takes apart what Format wrote. An empty line ends the requests and the texts of a picture, so
// neither may contain one. A file that does not exist gives an empty record, and Compare then
// reports each picture as new.
Record Read(const std::filesystem::path& path)
{
    Record record;
    std::ifstream file(path);
    std::string line;
    while (std::getline(file, line) && !line.empty())
        record.requests.push_back(line);
    while (std::getline(file, line))
    {
        Picture& picture = record.pictures.emplace_back(Picture{.name = line});
        for (uint32_t& cell : picture.cells)
            file >> std::hex >> cell;
        // Reading the cells stops before the line break of the last row. Without this call the
        // loop below would see an empty line at once and take no texts.
        std::getline(file, line);
        while (std::getline(file, line) && !line.empty())
            picture.texts.push_back(line);
    }
    return record;
}

// Fails the test for each difference.
void Compare(const Record& accepted, const Record& now)
{
    // Joined into one text, so that googletest shows a failure as a difference between lines.
    const auto inLines = [](const std::vector<std::string>& lines) {
        return fmt::format("{}", fmt::join(lines, "\n"));
    };
    EXPECT_EQ(inLines(accepted.requests), inLines(now.requests))
        << "The server is told something else than before.";

    for (const Picture& picture : now.pictures)
    {
        const Picture* before = accepted.Find(picture.name);
        if (!before)
        {
            // There are no accepted cells or texts to compare with, so the rest is skipped for
            // this picture.
            ADD_FAILURE() << PicturePath(picture.name) << " is new.";
            continue;
        }
        EXPECT_EQ(inLines(before->texts), inLines(picture.texts))
            << PicturePath(picture.name) << " says something else.";
        if (!LookAlike(before->cells, picture.cells))
            ADD_FAILURE() << PicturePath(picture.name) << " has changed. "
                          << DescribeDifference(before->cells, picture.cells);
    }
    // The loop above walks through the new pictures and cannot notice one that is gone, so this
    // one goes the other way.
    for (const Picture& picture : accepted.pictures)
        EXPECT_TRUE(now.Find(picture.name)) << PicturePath(picture.name) << " is no longer taken.";
}

// What looks the same keeps its cells, so that only changes show in the file.
void Accept(const std::filesystem::path& path, const Record& accepted, Record now)
{
    for (Picture& picture : now.pictures)
    {
        const Picture* before = accepted.Find(picture.name);
        // Keeping the accepted cells also stops small shifts within the tolerance from adding up
        // over several rewrites.
        if (before && LookAlike(before->cells, picture.cells))
            picture.cells = before->cells;
    }
    std::ofstream(path) << Format(now);
}

// googletest calls this around each test of the program, and whether g_record has a value tells a
// journey from the others.
class Judge : public testing::EmptyTestEventListener
{
    void OnTestStart(const testing::TestInfo& test) override
    {
        if (test.test_suite_name() == std::string_view("Journey"))
            g_record.emplace();
    }

    void OnTestEnd(const testing::TestInfo& test) override
    {
        // Takes the record away before anything else, so that the next test does not go on filling
        // it. A test that has already failed is neither compared nor accepted, since it may have
        // stopped halfway.
        const Record now = std::exchange(g_record, {}).value_or(Record{});
        if (now.IsEmpty() || test.result()->Failed())
            return;

        const std::filesystem::path path =
            SourceFolder() / "tests/journeys/accepted" / fmt::format("{}.txt", test.name());
        const Record accepted = Read(path);
        if (std::getenv("ACCEPT_JOURNEYS"))
            Accept(path, accepted, now);
        else
            Compare(accepted, now);
        // A failed test has returned above, so a failure here comes from Compare.
        if (test.result()->Failed())
            fmt::print("If this is as it should be, run ./check accept {} and commit {}\n", test.name(),
                       path.string());
    }
};

// The initializer runs before main, so the listener is in place when the tests start. googletest
// owns it from then on and deletes it. Listeners hear of a test's end in reverse order, so this
// one adds its failures before the default printer gives the result.
[[maybe_unused]] const bool g_judged = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new Judge);
    return true;
}();
}  // namespace

void journey_record::AddRequest(ByteSpan body)
{
    // Describe needs at least one byte. A keep-alive between two requests would also hide a
    // repeated run from DropRepeat.
    if (!g_record || body.empty() || body[0] == static_cast<uint8_t>(Command::KeepAlive))
        return;
    g_record->requests.push_back(Describe(body));
    DropRepeat(g_record->requests);
}

void journey_record::AddPicture(std::string_view name, const platform::Image& picture,
                                std::vector<std::string> texts)
{
    if (!g_record)
        return;
    // Stores the full texts before the repeats are erased. If the shortened list were kept
    // instead, a line shown in three pictures in a row would be dropped from the second and come
    // back in the third.
    const std::vector<std::string> before = std::exchange(g_record->lastTexts, texts);
    std::erase_if(texts, [&](const std::string& line) { return std::ranges::count(before, line) != 0; });
    g_record->pictures.push_back({std::string(name), CellsOf(picture), std::move(texts)});
}

void journey_record::LeaveOut()
{
    // Later requests and pictures then find no record, and the end of the test finds nothing to
    // judge.
    g_record.reset();
}
