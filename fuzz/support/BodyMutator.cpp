/*
 * Mutates an input as a list of packet bodies, so that the length before each stays right and most
 * changes land in fields. The two libFuzzer hooks at the end hand their buffers to the target's
 * BodyMutator, whose Mutate and CrossOver split the input, change the list and join it again.
 * Their material is the seeds that the constructor reads and the families of like values that the
 * target adds before the first mutation. Each call reseeds the random numbers, so its choices do
 * not hang on earlier calls.
 */
#include "fuzz/support/BodyMutator.h"

#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "tests/support/Paths.h"

#include <algorithm>
#include <cmath>
#include <fstream>

extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t maxSize);

namespace
{

// From this many on, ChangeList only removes, and CrossOver cuts down to it; the leaders that
// Mutate adds come on top.
constexpr size_t kMostBodies = 24;
constexpr size_t kLeaders = 8;
constexpr size_t kMostGrowth = 64;
// The few bodies that are longer are mostly empty lists after this.
constexpr size_t kDenseLength = 400;

// Lengthens the body if the value reaches past its end: four bytes written at 3 into a body of 4
// make it 7 long.
void Overwrite(Bytes& body, size_t position, const Bytes& value)
{
    body.resize(std::max(body.size(), position + value.size()));
    std::ranges::copy(value, body.begin() + static_cast<ptrdiff_t>(position));
}

template <class Table>
std::vector<int32_t> IdsOf(const Table& table)
{
    std::vector<int32_t> ids;
    for (const auto& row : table)
        ids.push_back(row.id);
    return ids;
}

}  // namespace

BodyMutator::BodyMutator(std::string_view target)
{
    for (const auto& seed : std::filesystem::directory_iterator(SourceFolder() / "fuzz/seeds" / target))
    {
        std::ifstream file(seed.path(), std::ios::binary);
        m_seeds.push_back(SplitBodies(Bytes(std::istreambuf_iterator<char>(file), {})));
    }
}

void BodyMutator::AddGameFamilies()
{
    const GameTables& tables = *g_pTableMgr;
    for (const std::vector<int32_t>& ids :
         {IdsOf(tables.items), IdsOf(tables.buffs), IdsOf(tables.skills), IdsOf(tables.ukungs),
          IdsOf(tables.shinkungs), IdsOf(tables.npcs), IdsOf(tables.pets), IdsOf(tables.houses),
          IdsOf(tables.heads), IdsOf(tables.faces), IdsOf(tables.messages)})
        AddFamily(ids);

    // These ids become single bytes, since a family's element type sets the width at which its
    // values are sought and written.
    for (const std::vector<int32_t>& ids :
         {IdsOf(tables.players), IdsOf(tables.zones), IdsOf(tables.abilities)})
        AddFamily(std::vector<uint8_t>(ids.begin(), ids.end()));

    AddFamily<uint8_t>({0, 1, 2, 3, 4, 5, INT8_MAX, INT8_MAX + 1, UINT8_MAX});
    AddFamily<int16_t>({0, 1, -1, kMessageSuccess, INT16_MAX, INT16_MIN});
    AddFamily<int32_t>({0, 1, -1, 10, 100, 1000, INT32_MAX, INT32_MAX - 1, INT32_MIN});
    AddFamily<int64_t>({0, -1, INT64_MAX, INT64_MIN});
    AddFamily<float>({0, 1, -1, 4, 8, 1e-3f, 1e-30f, 9999, -9999, 99999, -99999, 3e9f, 3e38f, -3e38f, NAN});
}

size_t BodyMutator::Mutate(std::span<uint8_t> room, size_t size, unsigned seed)
{
    m_random.seed(seed);
    Bodies bodies = Below(8) == 0 ? AnyOf(m_seeds) : SplitBodies(room.first(size));
    if (bodies.empty() || Below(2) == 0)
        ChangeList(bodies);

    // A run costs far more than a body does, so each run tries several changes.
    for (size_t left = Below(bodies.size() / 2 + 1) + 1; left > 0 && !bodies.empty(); --left)
        ChangeBody(AnyOf(bodies));
    // Comes after the changes above, which so leave the new leaders whole; at the front, they also
    // get room first in JoinBodies.
    for (size_t left = makeLeader && Below(3) == 0 ? kLeaders : 0; left > 0; --left)
        bodies.insert(bodies.begin(), makeLeader(static_cast<uint32_t>(m_random())));
    return JoinBodies(bodies, room);
}

size_t BodyMutator::CrossOver(ByteSpan first, ByteSpan second, std::span<uint8_t> room, unsigned seed)
{
    m_random.seed(seed);
    Bodies bodies = SplitBodies(first);
    const Bodies others = Below(2) == 0 ? AnyOf(m_seeds) : SplitBodies(second);
    const auto from = others.begin() + static_cast<ptrdiff_t>(Below(others.size()));
    // The run may be empty: from index 2 of five others, it takes zero to three bodies.
    const auto count = static_cast<ptrdiff_t>(Below(static_cast<size_t>(others.end() - from) + 1));
    bodies.insert(bodies.begin() + static_cast<ptrdiff_t>(Below(bodies.size() + 1)), from, from + count);
    bodies.resize(std::min(bodies.size(), kMostBodies));
    return JoinBodies(bodies, room);
}

void BodyMutator::ChangeList(Bodies& bodies)
{
    const auto anywhere = [&](size_t bound) { return bodies.begin() + static_cast<ptrdiff_t>(Below(bound)); };
    if (bodies.size() >= kMostBodies || (!bodies.empty() && Below(3) == 0))
    {
        bodies.erase(anywhere(bodies.size()));
        return;
    }

    const Bodies& models = Below(3) == 0 ? bodies : AnyOf(m_seeds);
    // A copy, since the models may be the very list that the insertion then shifts.
    Bytes body = models.empty() || Below(8) == 0 ? MakeBody() : AnyOf(models);
    bodies.insert(anywhere(bodies.size() + 1), std::move(body));
}

// Zeros are a sensible value for nearly every field, and a body may be longer than its fields.
Bytes BodyMutator::MakeBody()
{
    Bytes body(Below(2 * kMostGrowth));
    Overwrite(body, 0, {static_cast<uint8_t>(m_random()), static_cast<uint8_t>(Below(Below(2) ? 8 : 256))});
    if (Below(2) == 0)
        Overwrite(body, 1 + Below(2), {kMessageSuccess, 0});
    return body;
}

void BodyMutator::ChangeBody(Bytes& body)
{
    // An empty body has a meaning of its own.
    if (body.empty())
        return;

    // Of eight cases, three swap a known value for a relative, two write a family's value
    // anywhere, and three change bytes, though a quarter of case 5 only appends zeros.
    switch (Below(8))
    {
    case 0:
    case 1:
    case 2: return SwapRelative(body);
    case 3:
    case 4: return Overwrite(body, ChooseField(body), AnyOf(AnyOf(m_families)));
    case 5:
        if (Below(4) == 0)
            return body.resize(body.size() + Below(kMostGrowth));
        [[fallthrough]];
    default: return ChangeBytes(body);
    }
}

// Never the command.
size_t BodyMutator::ChooseField(const Bytes& body)
{
    // In a body of 1000 bytes, this is a place from 1 to 400 three times in four, and from 1 to
    // 999 otherwise.
    return 1 + Below(Below(4) == 0 ? body.size() - 1 : std::min(body.size() - 1, kDenseLength));
}

// As libFuzzer does it, with what it has learnt from comparisons. Mostly the other fields keep their places.
void BodyMutator::ChangeBytes(Bytes& body)
{
    const size_t size = body.size();
    if (Below(4) == 0)
    {
        // Longer first, for the spare room that the call may fill, then cut to the size it
        // returns. One byte stays at least, since an empty body would mean something else.
        body.resize(size + kMostGrowth);
        return body.resize(std::max<size_t>(LLVMFuzzerMutate(body.data(), size, body.size()), 1));
    }

    const size_t start = ChooseField(body);
    if (const size_t length = std::min(size - start, 1 + Below(16)); length > 0)
        LLVMFuzzerMutate(&body[start], length, length);
}

// Finds a field by its value, and gives it another of the same family.
void BodyMutator::SwapRelative(Bytes& body)
{
    // Families are drawn at random, so some may be tried twice and others not at all before the
    // body is left as it is.
    for (size_t attempt = 0; attempt < m_families.size(); ++attempt)
    {
        const Family& family = AnyOf(m_families);
        const auto size = static_cast<ptrdiff_t>(family.front().size());
        for (auto field = body.begin() + static_cast<ptrdiff_t>(ChooseField(body));
             body.end() - field >= size && field - body.begin() < static_cast<ptrdiff_t>(kDenseLength);
             ++field)
        {
            const auto isThere = [field](const Bytes& value) {
                return value[0] == *field && std::equal(value.begin(), value.end(), field);
            };
            // Zeros are too common to tell a field by, so a value that starts with one is not
            // looked for.
            if (*field != 0 && std::ranges::any_of(family, isThere))
                return Overwrite(body, static_cast<size_t>(field - body.begin()), AnyOf(family));
        }
    }
}

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t maxSize, unsigned seed)
{
    // The result overwrites the input in the same buffer, which works because SplitBodies has
    // copied the bodies out before JoinBodies writes.
    return TargetMutator().Mutate({data, maxSize}, size, seed);
}

extern "C" size_t LLVMFuzzerCustomCrossOver(const uint8_t* first, size_t firstSize, const uint8_t* second,
                                            size_t secondSize, uint8_t* out, size_t maxSize, unsigned seed)
{
    return TargetMutator().CrossOver({first, firstSize}, {second, secondSize}, {out, maxSize}, seed);
}
