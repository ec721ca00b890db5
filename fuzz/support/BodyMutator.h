#pragma once

#include "fuzz/support/Bodies.h"

#include <functional>
#include <random>
#include <string_view>

// Changes a list of bodies so that most of it stays well formed. Blind changes of bytes break the lengths,
// and hardly ever hit upon an id that the client knows.
class BodyMutator
{
public:
    // Values that can stand in for each other, such as the ids of one table. All have the same size.
    using Family = std::vector<Bytes>;

    // The seeds of that target stay at hand, or the handlers that are explored first would get all the
    // attention.
    explicit BodyMutator(std::string_view target);

    template <class Number>
    void AddFamily(const std::vector<Number>& numbers)
    {
        Family family;
        for (const Number& number : numbers)
        {
            const auto* bytes = reinterpret_cast<const uint8_t*>(&number);
            family.emplace_back(bytes, bytes + sizeof(Number));
        }
        if (!family.empty())
            m_families.push_back(std::move(family));
    }

    // The ids of every table that is loaded, and numbers that break careless arithmetic.
    void AddGameFamilies();

    // Now and then a few bodies of its making go to the front. It gets a random number.
    std::function<Bytes(uint32_t)> makeLeader;

    size_t Mutate(std::span<uint8_t> room, size_t size, unsigned seed);
    size_t CrossOver(ByteSpan first, ByteSpan second, std::span<uint8_t> room, unsigned seed);

private:
    size_t Below(size_t bound) { return bound == 0 ? 0 : m_random() % bound; }
    template <class List>
    auto& AnyOf(List& list)
    {
        return list[Below(list.size())];
    }

    void ChangeList(Bodies& bodies);
    void ChangeBody(Bytes& body);
    Bytes MakeBody();
    size_t ChooseField(const Bytes& body);
    void ChangeBytes(Bytes& body);
    void SwapRelative(Bytes& body);

    std::vector<Bodies> m_seeds;
    std::vector<Family> m_families;
    std::minstd_rand m_random;
};

// A target that uses the class defines this, and libFuzzer then leaves all changes to it.
BodyMutator& TargetMutator();
