#include "sandbox/server/Scene.h"

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

using enum Figure::Kind;

const std::vector<Figure> kValleyFigures = {
    {Monster, 2101, {232, 290}, 4},       {Monster, 2101, {226, 296}, 4},
    {Monster, 2101, {239, 297}, 4},       {Monster, 2001, {256, 186}, 8},
    {Monster, 2003, {266, 165}, 15},      {Villager, 1001, {246, 238}},
    {Villager, 1002, {257, 238}},         {Villager, 1003, {240, 221}},
    {Villager, 1004, {262, 222}},         {Villager, 1101, {284, 233}},
    {Player, 54, {243, 232}, 12, "Sora"}, {Player, 52, {258, 228}, 21, "Daon", "Herbs and ores"},
};

const std::vector<Figure> kHollowFigures = {
    {Monster, 2102, {128, 116}, 12},
    {Villager, 1004, {120, 132}},
};

const std::vector<Figure> kDungeonFigures = {
    {Monster, 2102, {122, 118}, 4},
    {Monster, 2102, {128, 122}, 4},
    {Monster, 2102, {126, 112}, 4},
};

const std::vector<Figure>& FiguresOf(uint8_t zone)
{
    static const std::vector<Figure> kNobody;
    if (zone == Scene::kValley)
        return kValleyFigures;
    if (zone == kGardenZone)
        return kNobody;
    return zone == kDungeonZone ? kDungeonFigures : kHollowFigures;
}

bool IsAtWar(uint8_t zone)
{
    return std::ranges::count(kWarZones, zone) > 0;
}

}  // namespace

Place Walk::At(double now) const
{
    return from.Towards(to, speed * static_cast<float>(now - startTime));
}

Scene Scene::Of(uint8_t zone)
{
    Scene scene;
    uint16_t npc = kFirstNpc;
    uint16_t player = kSora;
    for (const Figure& figure : FiguresOf(zone))
        scene.figures[figure.kind == Player ? player++ : npc++] = figure;
    return scene;
}

Place Scene::HomeOf(uint8_t zone)
{
    if (zone == kValley)
        return Character().place;
    // Whoever goes to war does not arrive beside the portal, which leads out.
    return IsAtWar(zone) ? Place{126, 128} : Place{112, 128};
}

Figure* Scene::FindMonster(uint16_t sid)
{
    const auto entry = figures.find(sid);
    return entry != figures.end() && entry->second.kind == Monster && entry->second.hp > 0 ? &entry->second
                                                                                           : nullptr;
}

}  // namespace stand_in
