/*
 * Makes the objects that the procedures share, held by the static owners of CGameProc, and deletes
 * them again in an order of its own. The start goes from the tables and the graphics device to
 * input, sound, effects and interface, and then to the procedures and the services around them. If
 * the device fails, the start ends there and leaves later owners empty, which the release accepts
 * because resetting an empty owner does nothing. The release also takes back the hooks that the
 * start put into other modules and resets global flags that outlive the objects.
 */
#include "procedures/SharedObjects.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "data/CustomizeMgr.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/core/J8ColorCorrection.h"
#include "engine/fx/J8FXManager.h"
#include "engine/sound/J8SoundMgr.h"
#include "input/CursorMgr.h"
#include "input/LocalInput.h"
#include "net/GameSocket.h"
#include "platform/Window.h"
#include "procedures/GameMessageSink.h"
#include "procedures/GameProcCredits.h"
#include "procedures/GameProcMain.h"
#include "procedures/GameProcOption.h"
#include "procedures/ModelCharactor.h"
#include "procedures/ProcedureSwitch.h"
#include "settings/OptionMgr.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIManager.h"
#include "ui/J8UITooltip.h"
#include "ui/UIHooks.h"
#include "ui/UILoadingDlg.h"
#include "ui/UIMsgBox.h"
#include "windows/messenger/MSNEventHandler.h"
#include "world/CurrentZone.h"
#include "world/GameEng.h"
#include "world/WordFilter.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/flight/DamageFonts.h"

std::unique_ptr<CGameSocket> CGameProc::s_pSocket;
std::unique_ptr<CGameEng> CGameProc::s_pEng;
std::unique_ptr<CJ8UIManager> CGameProc::s_pUIMgr;
std::unique_ptr<CTableMgr> CGameProc::s_pTableMgr;
std::unique_ptr<CMsgMgr> CGameProc::s_pMsgMgr;
std::unique_ptr<CJ8FXManager> CGameProc::s_pFX;
std::unique_ptr<CLocalInput> CGameProc::s_pLocalInput;
std::unique_ptr<CCursorMgr> CGameProc::s_pCursorMgr;
std::unique_ptr<CIrcClient> CGameProc::s_pIrc;
std::unique_ptr<CWordFilter> CGameProc::s_pWCManager;
std::unique_ptr<CModelCharactor> CGameProc::s_pModelCharactor;
std::unique_ptr<CDissolve> CGameProc::s_pDissolve;
std::unique_ptr<CCustomizeMgr> CGameProc::s_pCustomizeMgr;
UIPtr<CUIMsgBox> CGameProc::s_pMsgBox;
std::unique_ptr<CGameProcMain> CGameProc::s_pProcMain;
std::unique_ptr<CGameProcOption> CGameProc::s_pProcOption;
std::unique_ptr<CGameProcCredits> CGameProc::s_pProcCredits;

namespace
{

constexpr float kFadeSeconds = 1.0f;

UIPtr<CJ8UITooltip> g_tooltip;
GameMessageSink g_messageSink;

bool CreateEngine(platform::Window& window)
{
    COptionMgr& options = *g_pOptionMgr;
    CGameProc::s_pEng = std::make_unique<CGameEng>();
    if (!CGameProc::s_pEng->CreateDevice(window))
    {
        // The size may be what failed, so the next start tries one that always works.
        options.SaveScreen(Options::kBaseWidth, Options::kBaseHeight);
        return false;
    }

    // A display without the wanted full-screen mode gives a window, and one that is too small a smaller one.
    options.windowed = !window.IsFullScreen();
    // Only the size of a window is stored; a full-screen start leaves the saved size as it is.
    if (options.windowed)
        options.SaveScreen(window.ClientSize().width, window.ClientSize().height);
    return true;
}

void CreateInterface(Size screen)
{
    // The interface code plays its sounds through this hook. It captures nothing and looks up
    // g_pSoundMgr at each call.
    g_UIHooks.playSoundFile = [](const std::string& fileName) { g_pSoundMgr->PlaySound(fileName); };

    CGameProc::s_pUIMgr = std::make_unique<CJ8UIManager>();
    CGameProc::s_pUIMgr->SetID("J8UIManager");
    CGameProc::s_pUIMgr->SetScreen(screen, g_pOptionMgr->windowed);
    CJ8UIEdit::CreateEditWindow(Rect::At({}, screen));
    g_tooltip = CJ8UITooltip::CreateShared();
}

// What a closed connection said of its characters must not reach those of the next one.
void ForgetQueuedCharacterPackets()
{
    CLifeEntityMgr::ClearRawQueue();
    CLifeEntityMgr::ClearDeferredQueue();
}

// Deletes objects one by one, and logs after each how long the whole release has taken so far.
class TimedRelease
{
public:
    // Needs no more of an owner than reset(), so it takes both std::unique_ptr and UIPtr. An owner
    // that is already empty still gets its log line.
    template <class Owner>
    void operator()(std::string_view name, Owner& owner) const
    {
        owner.reset();
        Log(name);
    }

    void Log(std::string_view name) const { WriteLog("      {} ({:.1f})", name, GetElapsedTime() - m_start); }

private:
    // Set once, when the release begins. A step logged as 0.5 right after one logged as 0.2
    // therefore took about 0.3 itself.
    TimePoint m_start = GetElapsedTime();
};

}  // namespace

bool InitSharedObjects(platform::Window& window)
{
    CGameProc::s_pCursorMgr = std::make_unique<CCursorMgr>();
    CGameProc::s_pTableMgr = std::make_unique<CTableMgr>();
    // The effects, the interface and the fade are made further down, once there is a device.
    if (!CreateEngine(window))
        return false;

    window.Focus();
    CGameProc::s_pLocalInput = std::make_unique<CLocalInput>();
    CGameProc::s_pLocalInput->Init();
    g_pSoundMgr->OpenDriver();
    CJ8ColorCorrection::Init(true);
    g_pOptionMgr->hooks.applyColor = CJ8ColorCorrection::ApplyGammaRamp;
    CGameProc::s_pFX = std::make_unique<CJ8FXManager>();
    CreateInterface(window.ClientSize());

    // The constructor loads the player models at once and reads the player table for it, so the
    // table manager must exist by now.
    CGameProc::s_pModelCharactor = std::make_unique<CModelCharactor>();
    CGameProc::s_pProcMain = std::make_unique<CGameProcMain>();
    CGameProc::s_pProcOption = std::make_unique<CGameProcOption>();
    CGameProc::s_pProcCredits = std::make_unique<CGameProcCredits>();
    CGameProc::s_pMsgMgr = std::make_unique<CMsgMgr>();
    // The manager gets a plain pointer. The sink is a static object of this file, so it is not
    // deleted together with the manager.
    CGameProc::s_pMsgMgr->SetSink(&g_messageSink);
    CGameProc::s_pDissolve = std::make_unique<CDissolve>("ui\\FadeInOut.bmp", kFadeSeconds);

    // Set on the class and not on one socket, as no socket is made here. It applies to those that
    // are opened later.
    CGameSocket::s_onClose = ForgetQueuedCharacterPackets;
    CGameProc::s_pIrc = std::make_unique<CMSNEventHandler>();
    CGameProc::s_pWCManager = std::make_unique<CWordFilter>();
    CGameProc::s_pWCManager->LoadFromResource();
    CGameProc::s_pCustomizeMgr = std::make_unique<CCustomizeMgr>();
    // A box that is there already is kept, so nothing that points to it is cut off.
    if (!CGameProc::s_pMsgBox)
        CGameProc::s_pMsgBox = CUIMsgBox::CreateShared();
    return true;
}

void ReleaseSharedObjects()
{
    const TimedRelease release;
    WriteLog(" ##########  Release Start ########## ");

    release("ToolTip", g_tooltip);
    // s_pProcActive is a plain pointer, so it is cleared while the credits still exist and does
    // not outlive them.
    if (CGameProc::s_pProcActive == CGameProc::s_pProcCredits.get())
        CGameProc::s_pProcActive = nullptr;
    release("s_pProcCredits", CGameProc::s_pProcCredits);

    // The flag falls before the main game is deleted, so its destructor already finds it false.
    // The release of s_pProcMain further down then meets an empty owner and only writes its log
    // line.
    if (std::exchange(g_bInMainGame, false))
        CGameProc::s_pProcMain.reset();
    // Deletes the procedures made for one visit while the tables, the interface and the engine are
    // still there for their destructors.
    DropProcedures();
    release.Log("Current Scene");
    release("s_pProcMain", CGameProc::s_pProcMain);

    // The loading window and the message box go before the interface manager.
    g_pLoadingDlg.reset();
    release("s_pMsgBox", CGameProc::s_pMsgBox);
    release("s_pTableMgr", CGameProc::s_pTableMgr);
    release("s_pMsgMgr", CGameProc::s_pMsgMgr);
    release("s_pUIMgr", CGameProc::s_pUIMgr);
    release("s_pFX", CGameProc::s_pFX);
    release("s_pProcOption", CGameProc::s_pProcOption);
    release("s_pLocalInput", CGameProc::s_pLocalInput);
    release("s_pCursorMgr", CGameProc::s_pCursorMgr);
    release("s_pSocket", CGameProc::s_pSocket);

    // Null when the start gave up at the graphics device.
    if (CGameProc::s_pIrc)
        CGameProc::s_pIrc->Close();
    release("s_pIrc", CGameProc::s_pIrc);
    release("s_pWCManager", CGameProc::s_pWCManager);
    release("s_pModelCharactor", CGameProc::s_pModelCharactor);
    release("s_pDissolve", CGameProc::s_pDissolve);
    DamageFonts::Release();
    // Goes after the effects, the interface and the fade, which were all made after it.
    release("s_pEng", CGameProc::s_pEng);
    release("s_pCustomizeMgr", CGameProc::s_pCustomizeMgr);

    // Back to how the program starts, so that one process can run the client twice.
    g_UIHooks = {};
    CGameSocket::s_onClose = nullptr;
    g_pOptionMgr->hooks.applyColor = nullptr;
    CGameProc::s_keepAliveDeadline.reset();
    // Left set, this would make UpdateProcedureSwitch return at once in the next run, so that it
    // never switched to a procedure. A window still marked as minimised would likewise keep
    // RenderOrRecover from drawing.
    g_bDisconnected = false;
    g_bUIInputEnabled = true;
    g_bWindowMinimized = false;
    g_bHoldListener = false;
    g_iBgmHandle = kNoSound;
}
