#pragma once

#include "base/Bytes.h"
#include "data/BoxStyle.h"
#include "ui/UIPtr.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

class ByteReader;
class CCursorMgr;
class CCustomizeMgr;
class CDissolve;
class CGameEng;
class CGameProcCharacterSelect;
class CGameProcCredits;
class CGameProcLogin;
class CGameProcMain;
class CGameProcOption;
class CGameProcServerSelect;
class CGameSocket;
class CIrcClient;
class CJ8FXManager;
class CJ8UIManager;
class CLocalInput;
class CModelCharactor;
class CMsgMgr;
class CTableMgr;
class CUIMsgBox;
class CWordFilter;

// The base Tick gives the windows their tick and the mouse only while this is set.
inline bool g_bUIInputEnabled = true;
// Nothing is drawn meanwhile.
inline bool g_bWindowMinimized = false;
// The sound handle of the background music; -1 while there is none.
inline int g_iBgmHandle = -1;

// One scene of the client, such as the log-in or the main game. Exactly one is active at a time.
// The static members hold what all of them share, from InitSharedObjects to ReleaseSharedObjects.
class CGameProc
{
public:
    CGameProc() = default;
    virtual ~CGameProc() = default;
    CGameProc(const CGameProc&) = delete;
    CGameProc& operator=(const CGameProc&) = delete;

    // Builds the scene when the procedure becomes active.
    virtual void Init() = 0;
    // Frees what Init made; the object can be used again.
    virtual void Release() = 0;
    // Input, windows, effects, sound and received packets.
    virtual void Tick();
    // The windows, then the fade.
    virtual void Render();
    // False for a packet that the procedure does not know.
    virtual bool ProcessPacket(ByteReader& packet);
    virtual void OnWindowMove() {}

    static void SendKeepAlive();
    // Hands received bodies to ProcessPacket, those inside bundles one by one, until a share of the tick is
    // used up. The others wait for the next.
    void PumpPackets();

    // False when the player is back at the log-in, and told why.
    static bool ConnectGameServer(const std::string& host, uint16_t port);
    static void BackToLogin();
    static void BackToCharacterSelect();
    static void ReconnectZoneServer(std::string_view host, uint16_t port);
    static void ChangeZone(int zone);

    static void ShowMessageBox(std::string_view text, BoxStyle style = BoxStyle::Ok,
                               AnswerCallback onAnswer = {});

    static std::unique_ptr<CGameSocket> s_pSocket;
    static std::unique_ptr<CGameEng> s_pEng;
    static std::unique_ptr<CJ8UIManager> s_pUIMgr;
    static std::unique_ptr<CTableMgr> s_pTableMgr;
    static std::unique_ptr<CMsgMgr> s_pMsgMgr;
    static std::unique_ptr<CJ8FXManager> s_pFX;
    static std::unique_ptr<CLocalInput> s_pLocalInput;
    static std::unique_ptr<CCursorMgr> s_pCursorMgr;
    static std::unique_ptr<CIrcClient> s_pIrc;
    static std::unique_ptr<CWordFilter> s_pWCManager;
    static std::unique_ptr<CModelCharactor> s_pModelCharactor;
    static std::unique_ptr<CDissolve> s_pDissolve;
    static std::unique_ptr<CCustomizeMgr> s_pCustomizeMgr;
    static UIPtr<CUIMsgBox> s_pMsgBox;

    static std::unique_ptr<CGameProcMain> s_pProcMain;
    static std::unique_ptr<CGameProcOption> s_pProcOption;
    static std::unique_ptr<CGameProcCredits> s_pProcCredits;

    // These are made for each visit and belong to the procedure switch, which clears them afterwards.
    static inline CGameProcLogin* s_pProcLogin = nullptr;
    static inline CGameProcServerSelect* s_pProcServerSelect = nullptr;
    static inline CGameProcCharacterSelect* s_pProcCharacterSelect = nullptr;

    static inline CGameProc* s_pProcActive = nullptr;
    static inline CGameProc* s_pProcNext = nullptr;

protected:
    static CUIMsgBox& SharedMessageBox();

private:
    friend void ReleaseSharedObjects();

    void HandleBody(ByteSpan body);

    static inline std::optional<int64_t> s_keepAliveDeadline;
};

// The answer to a message box that ends the program.
void QuitOnOk(BoxAnswer answer);
