#pragma once

#include "base/Clock.h"
#include "base/Log.h"
#include "engine/world/BgmMgr.h"
#include "engine/world/J8GlobalEffectMgr.h"
#include "engine/world/J8GrassMng.h"
#include "engine/world/J8PickDecal.h"
#include "engine/world/J8River2.h"
#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Sky.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/MapDynLightMgr.h"
#include "engine/world/ProjectShadow.h"
#include "engine/world/WaterFallMgr.h"
#include "packets/PacketHandler.h"
#include "procedures/GameProcMain.h"
#include "windows/events/AutoHunter.h"
#include "windows/shell/UIHandler.h"
#include "world/MunpaDataMgr.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/CompanionMgr.h"
#include "world/creatures/PetMgr.h"
#include "world/creatures/RegionMgr.h"
#include "world/flight/BoomObjectMgr.h"
#include "world/flight/MissileMgr.h"
#include "world/flight/SkillEntityMgr.h"
#include "world/items/DropedItemMgr.h"
#include "world/movement/PathGrid.h"
#include "world/player/HouseSiteMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/PlayStats.h"

// What the main game owns, in two sets. The order of the members is that of their lives: each is made before
// those below it, and outlives them.

inline TimePoint g_releaseStart{};  // since when objects are being deleted

template <class T>
class Owned
{
public:
    // With a name, the log tells when the object has gone.
    explicit Owned(std::string_view name = {}) : m_name(name), m_object(std::make_unique<T>()) {}
    Owned(const Owned&) = delete;
    Owned& operator=(const Owned&) = delete;
    ~Owned()
    {
        m_object.reset();
        if (!m_name.empty())
            WriteLog("\t\t\t{} ({:.1f})", m_name, GetElapsedTime() - g_releaseStart);
    }

    void Renew()
    {
        // The old one goes first, or it would clear the new one's global pointer.
        m_object.reset();
        m_object = std::make_unique<T>();
    }

    T* operator->() const { return m_object.get(); }
    T& operator*() const { return *m_object; }

private:
    std::string_view m_name;
    std::unique_ptr<T> m_object;
};

// From entering the world to leaving it.
struct CGameProcMain::Session
{
    Owned<CPlayStats> stats;
    Owned<CMunpaDataMgr> guildMarks{"m_pMunpaDataMgr"};
    Owned<CMyPlayer> player{"m_pMyPlayer"};
    Owned<CLifeEntityMgr> characters{"m_pLifeEntityMgr"};
    Owned<CPetMgr> pets;
    Owned<CCompanionMgr> companions;
    Owned<CRegionMgr> regions{"m_pRegionMgr"};
    Owned<CUIHandler> windows{"m_pUIHandler"};
    Owned<CAutoHunter> autoHunter;
    Owned<CPacketHandler> packets{"m_pPacketHandler"};
};

// A session outlasts it, and must not point into it.
struct CGameProcMain::Zone
{
    Owned<CJ8River2> river{"m_pPond"};
    Owned<CPathGrid> pathGrid;
    Owned<CBoomObjectMgr> booms{"m_pBoomObjectMgr"};
    Owned<CSkillEntityMgr> skills{"m_pSKillEntityMgr"};
    Owned<CDropedItemMgr> items{"m_pDropedItemMgr"};
    Owned<CJ8GrassMng> grass{"m_pGrassMng"};
    Owned<CProjectShadow> shadows{"m_pProjectShadow"};
    Owned<CMapDynLightMgr> lamps{"m_pMapDynLightMgr"};
    Owned<CMissileMgr> missiles{"m_pMissileMgr"};
    Owned<CWaterFallMgr> waterFalls{"m_pWaterFallMgr"};
    Owned<CBgmMgr> music{"m_pBgmMgr"};
    Owned<CJ8PickDecal> decals{"m_pDecalMgr"};
    Owned<CJ8Terrain> terrain{"m_pxTerrain"};
    Owned<CJ8GlobalEffectMgr> weather{"m_pGlobalEffectMgr"};
    Owned<CJ8Sky> sky{"m_pSky"};
    Owned<CJ8ShapeMgr> shapes{"m_pShapes"};
    Owned<CHouseSiteMgr> houseSites;
};
