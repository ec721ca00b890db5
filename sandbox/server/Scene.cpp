/*
 * Lists who stands in which zone, and makes a new Scene from those lists. Scene::Of copies the
 * figures and numbers them by their order, so changes in one scene do not reach the lists or
 * another scene. The other methods answer where a walker is by now, where a zone is entered, and
 * whom one may strike.
 */
#include "sandbox/server/Scene.h"

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

using enum Figure::Kind;

// Order matters: Sora must stay the first player and Daon the second, as their ids are counted
// from kSora.
const std::vector<Figure> kValleyFigures = {
    {Monster, 2101, {232, 290}, 4},       {Monster, 2101, {226, 296}, 4},
    {Monster, 2101, {239, 297}, 4},       {Monster, 2001, {256, 186}, 8},
    {Monster, 2003, {174, 215}, 15},      {Villager, 1001, {246, 238}},
    {Villager, 1002, {257, 238}},         {Villager, 1003, {240, 221}},
    {Villager, 1004, {262, 222}},         {Villager, 1101, {284, 233}},
    {Player, 54, {243, 232}, 12, "Sora"}, {Player, 52, {267, 237}, 21, "Daon", "Herbs and ores"},
};

const std::vector<Figure> kHollowFigures = {
    {Monster, 2102, {128, 116}, 6},
    {Monster, 2102, {136, 108}, 6},
    {Villager, 1010, {120, 132}},
};

const std::vector<Figure> kDungeonFigures = {
    {Monster, 2102, {122, 118}, 6},
    {Monster, 2102, {128, 122}, 6},
    {Monster, 2102, {126, 112}, 6},
};

// Defined above the lists that copy it, since the constants of a file are initialised from top to
// bottom.
const Figure kHerald{Villager, 2911, {120, 133}};

// Each in a realm of its own
const std::vector<Figure> kLordFigures = {
    {Monster, kFirstLord, {98, 100}, 8},      {Monster, kFirstLord + 1, {134, 96}, 8},
    {Monster, kFirstLord + 2, {176, 128}, 8}, {Monster, kFirstLord + 3, {128, 164}, 8},
    {Monster, kFirstLord + 4, {92, 156}, 8},  kHerald,
};

const std::vector<Figure> kRaiderFigures = {
    {Monster, 2004, {112, 106}, 5},
    {Monster, 2004, {126, 104}, 5},
    {Monster, 2004, {112, 150}, 5},
    {Monster, 2004, {126, 152}, 5},
    kHerald,
};

const Figure kKeeper{.kind = Villager, .tableId = 2924, .home = {128, 136}, .mp = 50, .maxMp = 100};

std::vector<Figure> With(const Figure& another, std::vector<Figure> figures)
{
    figures.push_back(another);
    return figures;
}

const std::vector<Figure>& FiguresOf(uint8_t zone)
{
    static const std::map<uint8_t, std::vector<Figure>> kFigures = {
        {Scene::kValley, kValleyFigures},
        {Scene::kHollow, kHollowFigures},
        {kDungeonZone, kDungeonFigures},
        {kEndlessWarZone, kLordFigures},
        {kRealmZone, kLordFigures},
        {kOreWarZone, kRaiderFigures},
        {kTwoSidedWarZone, With(kKeeper, kRaiderFigures)},
    };
    // Static, because a reference to it is returned.
    static const std::vector<Figure> kNobody;
    const auto entry = kFigures.find(zone);
    return entry == kFigures.end() ? kNobody : entry->second;
}

}  // namespace

Place Walk::At(double now) const
{
    // The distance is speed times elapsed time: 4 for 2.5 seconds is 10. The times are subtracted
    // as doubles, since a large clock value would lose its fractions in a float.
    return from.Towards(to, speed * static_cast<float>(now - startTime));
}

Scene Scene::Of(uint8_t zone)
{
    Scene scene;
    uint16_t npc = kFirstNpc;
    uint16_t player = kSora;
    // Players count up from 101, everybody else from 20001. In the valley the five monsters get
    // 20001 to 20005, and the first villager 20006.
    for (const Figure& figure : FiguresOf(zone))
        scene.figures[figure.kind == Player ? player++ : npc++] = figure;
    return scene;
}

Place Scene::HomeOf(uint8_t zone)
{
    if (zone == kValley)
        return Character().place;
    // Whichever way one faces, the first steps do not lead out again.
    if (zone == kDungeonZone)
        return {118, 136};
    // Whoever goes to war arrives near the herald, who leads home.
    return IsBattlefield(zone) ? Place{126, 128} : Place{112, 128};
}

Figure* Scene::FindFoe(uint16_t sid)
{
    const auto entry = figures.find(sid);
    // The fallen remain in the map with 0 hp, but count as absent here.
    if (entry == figures.end() || entry->second.hp == 0)
        return nullptr;
    return entry->second.kind == Monster || sid == rival ? &entry->second : nullptr;
}

}  // namespace stand_in
