#include "world/player/Duel.h"

#include "engine/character/J8Shape.h"
#include "engine/world/J8Terrain.h"
#include "net/EntryWait.h"
#include "net/commands/CombatCommands.h"
#include "ui/Invitations.h"

namespace
{
constexpr const char* kFlagFile = "world\\Obj\\vsflag.j8shape";
}  // namespace

Duel::Duel() = default;
Duel::~Duel() = default;

void Duel::CreateVsFlag(float x, float z)
{
    m_flag.reset();
    if (!g_pTerrain || !g_pTerrain->IsInside(x, z))
        return;

    // The player, and so its flag, outlasts the zone's resources.
    m_flag = std::make_unique<CJ8Shape>();
    m_flag->SetResourceSet(ResourceSet::Kept);
    m_flag->LoadFromFile(kFlagFile);
    m_flag->PosSet({x, g_pTerrain->GetHeightAlternating(x, z), z});
    m_flag->ReCalcMatrix();
}

void Duel::End()
{
    g_Invitations.Decline(Invitation::Duel);
    m_flag.reset();
    running = false;
}

void Duel::Answer(int challengerSid, bool accept)
{
    // On the way to another zone there is nothing to accept, but the challenger hears of it.
    Send(Request(Command::Duel, DuelSub::Answer).U16(challengerSid).U8(accept && !g_EntryWait.awaitsAnswer));
}

void Duel::Tick()
{
    if (m_flag)
        m_flag->Tick();
}

void Duel::Render()
{
    if (m_flag)
        m_flag->RenderAlpha();
}
