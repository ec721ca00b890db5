#include "world/player/Duel.h"

#include "base/Clock.h"
#include "engine/character/J8Shape.h"
#include "engine/world/J8Terrain.h"
#include "net/commands/CombatCommands.h"
#include "ui/UIMsgBox.h"
#include "world/player/MyPlayerRequests.h"

namespace
{
constexpr const char* kFlagFile = "world\\Obj\\vsflag.j8shape";
constexpr float kSecondsToAnswer = 10;
}  // namespace

Duel::Duel() = default;
Duel::~Duel() = default;

void Duel::CreateVsFlag(float x, float z)
{
    DeleteVsFlag();
    if (!g_pTerrain || !g_pTerrain->IsInside(x, z))
        return;

    // The player, and so its flag, outlasts the zone's resources.
    m_flag = std::make_unique<CJ8Shape>();
    m_flag->SetResourceSet(ResourceSet::Kept);
    m_flag->LoadFromFile(kFlagFile);
    m_flag->PosSet({x, g_pTerrain->GetHeightAlternating(x, z), z});
    m_flag->ReCalcMatrix();
}

void Duel::DeleteVsFlag()
{
    m_flag.reset();
}

void Duel::OnDuelAnswer(BoxAnswer answer)
{
    accepted = answer == BoxAnswer::Ok;
    SendDuel(DuelSub::Answer);
    g_pMsgBox->SetLayer(kFrontLayer);
    askedAt = 0;
}

void Duel::DeclineQuestion()
{
    // Another message may have taken the question's place, and then no answer comes to clear the time.
    askedAt = 0;
    g_pMsgBox->Close(BoxAnswer::Cancel);
}

void Duel::Tick()
{
    if (askedAt > 0 && GetElapsedTime() > askedAt + kSecondsToAnswer)
        DeclineQuestion();
    if (m_flag)
        m_flag->Tick();
}

void Duel::Render()
{
    if (m_flag)
        m_flag->RenderAlpha();
}
