// Plays at random, and wants the player to be able to go on afterwards. A finding names its seed, the fewest
// steps that lead there, and what is lost.
//
//     NEVER_STUCK=1..500 build/release/journey_tests --gtest_filter=Journey.NeverStuck

#include "base/Random.h"
#include "net/EntryWait.h"
#include "tests/journeys/stuck/Abilities.h"
#include "tests/journeys/stuck/Deeds.h"
#include "tests/support/JourneyRecord.h"
#include "ui/J8UIEdit.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <gtest/gtest.h>

#include <numeric>

namespace never_stuck
{
namespace
{
// Of the random part; Invent adds a beginning and an interruption, which makes 27.
constexpr int kSteps = 25;
// For a seed other than 0, to keep a single play short. Over many seeds the other rows get their
// turn.
constexpr size_t kHoldsToTry = 2;
constexpr size_t kMostSeeds = 1'000'000;

// One deed with everything needed to repeat it. Each step has dice of its own, so Shorten can
// leave out its neighbours without changing what this one draws.
struct Step
{
    const Deed* deed;
    Manner manner;  // in which the server answers what the player asks meanwhile
    uint32_t seed;
    // Written by Play, and replaced each time the step is played.
    std::string story{};
};
using Steps = std::vector<Step>;

// Walks down the table and takes weights off the number drawn until it falls below zero. With
// weights 2, 1, 1, 1 a drawn 2 becomes 0 at the first row and -1 at the second, which is taken.
const Deed& Draw(std::span<const Deed> deeds, Dice& dice)
{
    const int sum = std::accumulate(deeds.begin(), deeds.end(), 0,
                                    [](int total, const Deed& deed) { return total + deed.weight; });
    auto left = static_cast<int>(dice.Below(static_cast<size_t>(sum)));
    for (const Deed& deed : deeds)
        if ((left -= deed.weight) < 0)
            return deed;
    throw std::logic_error("no deed was drawn");
}

// None for seed 0, with which only the trials themselves are tried, and all of them.
Steps Invent(uint32_t seed)
{
    if (seed == 0)
        return {};
    // One set of dice draws deed, manner and seed in turn, so the same seed gives the same steps,
    // and one more draw anywhere would change all that come after it.
    Dice dice(seed);
    Steps steps;
    while (steps.size() < kSteps)
    {
        const Deed& deed = Draw(dice.Happens(70) ? Actions() : Events(), dice);
        // Done is among kManners as well, so an ordinary answer comes up more often than the first
        // draw alone would make it.
        const Manner manner = dice.Happens(50) ? Manner::Done : dice.OneOf(kManners);
        steps.push_back({&deed, manner, static_cast<uint32_t>(dice.Below(kMostSeeds))});
    }
    // What comes last is seen best.
    for (const auto deeds : {Beginnings(), Interruptions()})
        steps.push_back({&Draw(deeds, dice), Manner::Done, static_cast<uint32_t>(dice.Below(kMostSeeds))});
    return steps;
}

struct Outcome
{
    std::string lost;  // what the player can no longer do; empty when all is well
    std::string scene;
};

std::string DescribeScene(const Player& player)
{
    std::string text = "\n  The game's last words:";
    for (const std::string& message : player.messages.last)
        text += fmt::format(" \"{}\"", message);
    // Between zones there is no player to describe, so only the messages are given.
    if (!player.IsInWorld())
        return text;
    text += "\n  Open windows:";
    for (const CJ8UIBase* window : Player::OpenWindows())
        if (!player.IsUsual(*window))
            text += " " + Player::NameOfWindow(*window);
    const CMyPlayer& me = *g_pMyPlayer;
    const Vector3 place = me.GetPosition();
    text += fmt::format("\n  Zone {}, {:.0f} {:.0f}; health {}, mana {}; target {}", me.GetZoneId(), place.x,
                        place.z, me.GetHP(), me.GetMP(), g_pLifeEntityMgr->GetTargetSID());
    // Written so that zero means nothing special, since zeros are left out below. That is why the
    // last one is negated.
    const std::pair<std::string_view, int> states[] = {
        {"life", static_cast<int>(me.GetLifeState())},
        {"action", static_cast<int>(me.GetActionState())},
        {"motion", static_cast<int>(me.GetMotion())},
        {"clip", me.GetClip()},
        {"locked", me.IsMotionLocked()},
        {"busy", me.IsBusy()},
        {"ready", me.IsReadyForCommand()},
        {"armed", me.m_bCombatStance},
        {"sits", me.m_bMeditating},
        {"purpose", static_cast<int>(me.m_move.purpose)},
        {"repeats", me.m_attack.repeats},
        {"skill lock", me.m_skillLocks.skill.IsOut()},
        {"marked", static_cast<int>(me.GetMarkedCount())},
        {"follows", me.m_iFollowSid != kNoSid},
        {"held", me.IsMovementHeld()},
        {"awaits entry", g_EntryWait.awaitsAnswer},
        {"types", g_pFocusedEdit != nullptr},
        {"chats", g_pUIHandler->IsChatInputActive()},
        {"keys barred", !g_pUIHandler->IsWorldInputFree()},
    };
    text += "\n  Own state:";
    for (const auto& [name, value] : states)
        if (value != 0)
            text += fmt::format(" {} {}", name, value);
    // Names the edit that has the focus and then its parents up to the window, to show where the
    // keys go.
    if (g_pFocusedEdit)
        for (const CJ8UIBase* control = g_pFocusedEdit; control; control = control->GetParent())
            text += " < " + control->GetID();
    return text;
}

// Plays the steps with a new player and the same random start, so that equal steps and an equal
// seed end alike; Shorten depends on that. Writes the stories into the steps it is given.
Outcome Play(Steps& steps, uint32_t seed)
{
    Random::Seed(1);
    Player player;
    for (Step& step : steps)
    {
        // On the way to another zone there is nothing to do but to wait.
        if (player.answers.GiveOwed(); !player.client.RunUntil([&] { return player.IsInWorld(); }, 3))
            break;
        Dice dice(step.seed);
        player.story.clear();
        player.answers.manner = step.manner;
        step.deed->act(player, dice);
        // Up to a second, so the next deed may come in the middle of this one.
        player.client.RunFor(dice.Between(0, 1));
        step.story = player.story;
        // The next turn of the loop waits for the player to arrive. Until then, questions are not
        // looked at.
        if (!player.IsInWorld())
            continue;
        if (const std::string old = player.QuestionThatOutlived(); !old.empty())
            return {"be rid of \"" + old + "\"", DescribeScene(player)};
    }
    // The seed also chooses the trials, so a shortened play is put to the same ones.
    std::string lost = FindWhatIsLost(player, Dice(seed), seed == 0 ? kAllHolds : kHoldsToTry);
    // Then the fault may as well lie with the test.
    if (const auto senseless = player.client.Log().LinesWith("senseless"); lost.empty() && !senseless.empty())
        lost = "understand the server: " + senseless.front();
    return {std::move(lost), DescribeScene(player)};
}

// Leaves out whatever the fault does not need, as far as some patience goes.
Steps Shorten(Steps steps, uint32_t seed, const std::string& lost)
{
    // Shared by both passes. Once they are used up, nothing more is played and the steps stay as
    // they are.
    int tries = 60;
    // The very same loss must come out; another fault does not count.
    const auto stillFails = [&](Steps& fewer) { return tries-- > 0 && Play(fewer, seed).lost == lost; };
    // Cuts out ever smaller pieces: of 27 steps first 13, then 6, 3 and 1. After a successful cut
    // `start` stays, because the steps behind have moved up to it.
    for (size_t size = steps.size() / 2; size > 0; size /= 2)
        for (size_t start = 0; start < steps.size();)
        {
            Steps fewer = steps;
            const auto first = fewer.begin() + static_cast<ptrdiff_t>(start);
            fewer.erase(first, first + static_cast<ptrdiff_t>(std::min(size, steps.size() - start)));
            if (stillFails(fewer))
                steps = std::move(fewer);
            else
                start += size;
        }
    for (size_t i = 0; i < steps.size(); ++i)
    {
        Steps plain = steps;
        // Steps that are Done already are skipped without costing a try.
        if (std::exchange(plain[i].manner, Manner::Done) != Manner::Done && stillFails(plain))
            steps = std::move(plain);
    }
    return steps;
}

std::string Describe(const Steps& steps)
{
    std::string text;
    for (const Step& step : steps)
    {
        text += fmt::format("\n  {}", step.deed->name);
        if (!step.story.empty())
            text += ": " + step.story;
        if (step.manner != Manner::Done)
            text += fmt::format("  [{}]", NameOf(step.manner));
    }
    return text;
}

// "7" or "1..500". By default a few that take some seconds.
std::pair<uint32_t, uint32_t> ChosenSeeds()
{
    const char* const chosen = std::getenv("NEVER_STUCK");
    if (!chosen)
        return {0, 2};
    char* end = nullptr;
    // For "1..500" the number ends at the first dot, and two characters further the last seed
    // begins. For "7" there is no dot, and the range is 7 to 7.
    const auto first = static_cast<uint32_t>(std::strtoul(chosen, &end, 10));
    return {first, *end == '.' ? static_cast<uint32_t>(std::strtoul(end + 2, nullptr, 10)) : first};
}

TEST(Journey, NeverStuck)
{
    journey_record::LeaveOut();
    const auto [first, last] = ChosenSeeds();
    std::vector<std::string> findings;
    // The last seed is played too. Findings are printed as they come and reported as failures only
    // at the end, so one bad seed does not keep the others from being tried.
    for (uint32_t seed = first; seed <= last; ++seed)
    {
        fmt::print("seed {}\n", seed);
        std::fflush(stdout);
        Steps steps = Invent(seed);
        const std::string lost = Play(steps, seed).lost;
        if (lost.empty())
            continue;
        steps = Shorten(steps, seed, lost);
        findings.push_back(fmt::format("With seed {} the player can no longer {}, after this:{}{}", seed,
                                       lost, Describe(steps), Play(steps, seed).scene));
        fmt::print("{}\n", findings.back());
        std::fflush(stdout);
    }
    for (const std::string& finding : findings)
        ADD_FAILURE() << finding;
}
}  // namespace

}  // namespace never_stuck
