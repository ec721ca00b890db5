#include "engine/character/CharacterCaches.h"

#include "engine/character/J8CPart.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8Chr.h"

namespace
{
std::unique_ptr<CJ8Chr> LoadCharacter(std::string_view fileName, ResourceSet set)
{
    auto character = std::make_unique<CJ8Chr>();
    character->SetResourceSet(set);
    if (!character->Load2FromFile(fileName))
        return nullptr;
    return character;
}
}  // namespace

CResManager<CJ8CPart> g_PartResManager;
CResManager<CJ8CPlug> g_PlugsResManager;
CResManager<CJ8Chr> g_ChrResManager(&LoadCharacter);

void ReleaseCharacterCaches()
{
    g_ChrResManager.ReleaseAll();
    g_PartResManager.ReleaseAll();
    g_PlugsResManager.ReleaseAll();
}
