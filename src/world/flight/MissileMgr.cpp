/*
 * Owns the missiles and runs them through Tick and Render. Each method that adds one builds it
 * first and keeps it only if its launch succeeds; otherwise it dies with its unique_ptr.
 */
#include "world/flight/MissileMgr.h"

#include "data/TableMgr.h"
#include "world/flight/ChainMissile.h"
#include "world/flight/TargetMissile.h"

CMissileMgr::CMissileMgr()
{
    g_pMissileMgr = this;
}

CMissileMgr::~CMissileMgr()
{
    g_pMissileMgr = nullptr;
}

bool CMissileMgr::AddTableMissile(int32_t missileId, const MissileShot& shot)
{
    const MissileTableRow* row = g_pTableMgr->missiles.Find(missileId);
    auto missile = std::make_unique<CTargetMissile>(shot);
    if (!row || !missile->LaunchFromTable(*row))
        return false;
    m_missiles.push_back(std::move(missile));
    return true;
}

void CMissileMgr::AddMissile(float speed, const MissileShot& shot, const MissileEffects& effects,
                             bool aimsAtPetJoint)
{
    auto missile = std::make_unique<CTargetMissile>(shot);
    if (missile->Launch(speed, effects, aimsAtPetJoint))
        m_missiles.push_back(std::move(missile));
}

bool CMissileMgr::AddChainMissile(const ChainShot& shot)
{
    if (shot.targetSids.empty())
        return false;

    auto missile = std::make_unique<CChainMissile>(shot);
    // The result tells only whether there were targets: a chain that fails to launch still gives
    // true.
    if (missile->LaunchChain())
        m_missiles.push_back(std::move(missile));
    return true;
}

void CMissileMgr::Tick()
{
    // Done before the updates, so a missile that finishes in this Tick stays in the list for
    // Render and GetChainAim until the next one.
    std::erase_if(m_missiles, [](const auto& missile) { return missile->IsFinished(); });

    // By index: a character that reacts to a hit may shoot.
    for (size_t i = 0; i < m_missiles.size(); ++i)
        m_missiles[i]->Update();
}

void CMissileMgr::Render()
{
    for (const auto& missile : m_missiles)
        missile->Render();
}

std::optional<Vector3> CMissileMgr::GetChainAim(int sourceSid) const
{
    // Backwards, so that the newest chain is found first; other missiles give no aim and are
    // passed over.
    for (auto missile = m_missiles.rbegin(); missile != m_missiles.rend(); ++missile)
    {
        const std::optional<Vector3> aim = (*missile)->GetChainAim();
        if (aim && (*missile)->GetSourceSid() == sourceSid)
            return aim;
    }
    return std::nullopt;
}
