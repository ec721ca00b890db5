#pragma once

#include "sandbox/server/Account.h"

#include <string_view>
#include <vector>

namespace stand_in
{

// A straight way from one place to another.
struct Walk
{
    static Walk StandingAt(Place place) { return {place, place}; }
    Place At(double now) const;

    Place from;
    Place to;
    float speed = 0;
    double startTime = 0;
};

// An NPC, a monster, a pet or another player.
struct Figure
{
    enum class Kind
    {
        Villager,
        Monster,
        Player,
        Pet,
    };

    Kind kind = Kind::Villager;
    int32_t tableId = 0;  // a player's is its class
    Place home;
    int32_t level = 1;
    std::string_view name{};      // of a player, or of a pet's owner
    std::string_view stall{};     // its title, for a player who keeps one
    int32_t camp = kPlayersCamp;  // of a player

    int32_t MaxHp() const { return 15 * level; }

    int32_t hp = MaxHp();
    int32_t mp = 0;  // which shows whom the keeper of a war leans to
    int32_t maxMp = 0;
    Walk walk = Walk::StandingAt(home);
    bool provoked = false;
    int turns = 0;
};

struct GroundItem
{
    Item item;
    int64_t money = 0;  // in place of an item
};

inline constexpr int32_t kPlainBlow = -1;  // the cause of a hit that is no skill's

// A blow that has been allowed, and does its damage when the client reports that it has landed.
struct Blow
{
    std::vector<uint16_t> targets;
    int32_t cause = 0;  // a skill, or kPlainBlow
    int32_t damage = 0;
};

// For a prize at the feast.
struct Bid
{
    int32_t event = 0;
    int64_t amount = 0;
};

// Something on the player's stall.
struct Offer
{
    uint16_t slot = 0;
    int64_t price = 0;
};

// What one client has around it. Nobody shares it: every entry into a zone finds that zone new.
struct Scene
{
    static constexpr uint8_t kValley = 2;
    static constexpr uint8_t kHollow = 3;
    static constexpr uint16_t kFirstNpc = 20001;
    // The other players of the valley. Sora says yes to everything, and Daon keeps a stall.
    static constexpr uint16_t kSora = 101;
    static constexpr uint16_t kDaon = 102;

    // Everybody of that zone, at home.
    static Scene Of(uint8_t zone);
    // As she or he is at home.
    static Figure OtherPlayer(uint16_t sid) { return Of(kValley).figures.at(sid); }
    // Where the fallen come back.
    static Place HomeOf(uint8_t zone);
    // What has only one way in is entered from there, and left to there.
    static constexpr bool IsOpenLand(uint8_t zone) { return zone == kValley || zone == kHollow; }

    // Null unless that is a living monster, or the rival in a duel.
    Figure* FindFoe(uint16_t sid);

    std::map<uint16_t, Figure> figures;
    std::map<uint16_t, GroundItem> groundItems;
    uint16_t lastGroundId = 0;
    bool shown = false;  // the client has been told of the figures

    int64_t promisedExperience = 0;  // for a dungeon
    bool hasMixed = false;
    uint16_t rival = 0;  // in a duel
    std::vector<Bid> bids{};
    double warEnd = 0;  // 0 when there is none, or no longer
    int beatenLords = 0;
    int sitting = 0;  // grows whenever the player sits down or gets up

    uint16_t target = 0;
    std::map<uint8_t, Blow> blows;  // by their sequence numbers
    uint8_t lastSequence = 0;

    std::map<uint8_t, uint16_t> offeredSlots;  // in an exchange, by cell
    int64_t offeredMoney = 0;
    std::optional<uint16_t> openedSlot{};  // of the item whose window is open
    std::optional<uint16_t> keySlot{};     // of the storehouse's key, until the password is right
    std::vector<uint16_t> attachedSlots;   // to the letter that is being written
    std::map<uint16_t, Offer> stall;       // by cell
    std::vector<uint16_t> boughtCells{};   // of the stall that the character looks at
};

}  // namespace stand_in
