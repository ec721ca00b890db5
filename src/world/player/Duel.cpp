#include "world/player/Duel.h"

#include "engine/character/J8Shape.h"
#include "engine/world/J8Terrain.h"
#include "net/EntryWait.h"
#include "net/commands/CombatCommands.h"

namespace
{
constexpr const char* kFlagFile = "world\\Obj\\vsflag.j8shape";
constexpr int32_t kMessageAskDuel = 32074;
constexpr float kSecondsToAnswer = 10;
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
    DeclineChallenge();
    m_flag.reset();
    running = false;
}

void Duel::OnChallenged(int challengerSid, const std::string& name)
{
    const auto challenger = static_cast<uint32_t>(challengerSid);
    if (m_challenges.HasOther(challenger))
        return Answer(challengerSid, false);
    m_challenges.Ask(challenger, kMessageAskDuel, name, [=](bool accept) { Answer(challengerSid, accept); })
        .DeclineAfter(kSecondsToAnswer);
}

void Duel::Answer(int challengerSid, bool accept)
{
    SendCommand(Request(Command::Duel, DuelSub::Answer).U16(challengerSid).U8(accept));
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
