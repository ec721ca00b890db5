#pragma once

#include "base/Math.h"
#include "base/TimePoint.h"
#include "world/PlayerData.h"
#include "world/items/ItemInstance.h"
#include "world/player/SkillInHand.h"

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>

// What the local player does while it hunts by itself, as chosen and stored by the player. An item without an
// id is an empty choice.
struct AutoHuntOptions
{
    // The choices have running numbers: the skills, the technique, the character's items and the pet's.
    static constexpr int kTechniqueChoice = 15;
    static constexpr int kFirstCharacterChoice = 16;
    static constexpr int kTimedChoice = 22;
    static constexpr int kFirstPetChoice = 23;
    static constexpr int kChoiceCount = 26;

    // What has been chosen; a skill or technique has only its id.
    ItemInstance& ChoiceAt(int choice);
    // The interval, range or threshold beside it.
    int32_t& ValueAt(int choice);

    struct Skills
    {
        std::array<int32_t, 15> intervals{};  // seconds
        std::array<ItemInstance, 15> skills{};
        bool inOrder = true;
    };

    struct Technique
    {
        bool use = true;
        ItemInstance item;
    };

    struct Range
    {
        bool limited = false;
        int32_t range = 20;  // around the point where the hunt began
    };

    struct CharacterItems
    {
        bool IsOn(size_t item) const { return flags[kFlagOfItem[item]]; }
        bool GoesHome() const { return flags.back(); }

        static constexpr std::array<size_t, 7> kFlagOfItem{0, 1, 2, 3, 5, 4, 6};
        std::array<bool, 8> flags{true, true, true, true, true, true, true, true};
        std::array<int32_t, 7> thresholds{70, 50, 70, 50, 70, 50, 10};  // per cent, and minutes for the last
        std::array<ItemInstance, 7> items{};                            // the first two restore health
    };

    struct PetItems
    {
        std::array<bool, 4> flags{true, true, true, false};
        std::array<int32_t, 3> thresholds{70, 70, 70};
        std::array<ItemInstance, 3> items{};
    };

    struct Looting
    {
        bool plain = true;  // what is no equipment
        bool equipment = true;
        bool unappraised = true;
        bool finest = true;
        std::array<int32_t, 5> itemIds{};
    };

    enum class Reaction : int32_t
    {
        FightBack = 0,
        FightEquals = 1,
        UseItem = 2,
        Ignore = 3,
    };

    Skills skills;
    Technique technique;
    Range range;
    CharacterItems character;
    PetItems pet;
    Looting looting;
    bool revive = true;
    Reaction reaction = Reaction::FightEquals;  // to a player who attacks
    int32_t mixing = 1;                         // 1 to 3
};

// The local player hunts by itself.
struct AutoHunt
{
    // How far the player strays without a range of its own.
    static constexpr int kWanderSpread = 10;

    std::optional<int> Range() const;
    bool IsLooting() const;
    bool IsLoot(const ItemInstance& item) const;
    // With an item, which the player must have as well.
    bool MayRevive() const;
    bool Avoids(int sid) const;

    bool running = false;
    Vector3 home;
    uint32_t secondsLeft = 0;
    AutoHuntOptions options;
    std::array<bool, 5> lootingSlots{};  // which of the chosen items the server lets it look for

    std::map<int, TimePoint> avoidedUntil;  // by SID: whom the player has struck in vain

    TimePoint lastItemUse;
};
inline AutoHunt g_AutoHunt = PlayerFact(&g_AutoHunt);

// Who plays in the player's place works windows and buttons as the player would, and so lives above the
// world.
struct AutoHuntHooks
{
    // Each frame while the hunt is running.
    std::function<void()> tick;
    // A skill that waited for the body to be free has been tried.
    std::function<void(SkillResult)> skillTried;
    std::function<int()> nextSkill;
};
inline AutoHuntHooks g_AutoHuntHooks;
