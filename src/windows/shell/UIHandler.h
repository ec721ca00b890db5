#pragma once

#include "base/Color.h"
#include "base/Geometry.h"
#include "ui/Pending.h"
#include "windows/shell/InfoButton.h"
#include "windows/shell/WindowRegistry.h"

#include <array>
#include <string>
#include <vector>

class CChatMgr;
class CMSNTalkMgr;
class OwnIcons;
class WorldHooks;
class ZoneMapWnd;
struct Vector3;
class CUIInfoPanel;
class CUIItemIcon;
enum class CashShopSub : uint8_t;
enum class ChatLineKind;
struct ItemInstance;

// The way to every window of the main game. It keeps the stack of open windows that Escape works on,
// and offers the services that several windows share.
class CUIHandler : public WindowRegistry
{
public:
    CUIHandler();
    CUIHandler(const CUIHandler&) = delete;
    CUIHandler& operator=(const CUIHandler&) = delete;
    ~CUIHandler();

    CMSNTalkMgr* GetTalkMgr() const { return m_pTalkMgr.get(); }
    CChatMgr* GetChatMgr();

    // ---- Each frame (UIHandlerFrame.cpp)

    // True when the interface took the mouse.
    bool Tick();
    void Render();
    bool IsChatInputActive();
    void AddChatMessage(ChatLineKind kind, const std::string& name, const std::string& text, Color colour);
    // Whether the movement keys may move the player.
    bool IsWorldInputFree();

    // ---- Open windows

    // One thing at a time: what is in front, then all open windows; with nothing open comes the system menu.
    void OnEscape();
    // Only says no to what has been asked, for where the key has another meaning.
    void RefuseQuestion();
    // Makes room for something new. If that is a window, it stays open, and so does the bag beside it. What
    // the player does with another one goes on.
    void CloseOpenWindows(const CJ8UIBase* opening = nullptr);
    // Hides what does not outlast a conversation, a death or a change of zone.
    void CloseAll();
    // What the own state and the dungeon party unfold beside them. False when there was nothing.
    bool CloseHudMenus();
    // Forgets what is told only about the zone that the player leaves.
    void LeaveZone();
    // Answers whoever has asked the player something.
    void LeaveWorld();
    void ShowHUD(bool show);

    // Shows or hides the window of an info button.
    void SetInfo(InfoButton button, bool on);
    void ToggleInfo(InfoButton button) { SetInfo(button, !IsInfoOn(button)); }
    bool IsInfoOn(InfoButton button) const;
    void StopInfoAlerts();

    // ---- Items (UIHandlerItems.cpp)

    // Picks one of the player's icons up under the mode of its slot.
    void PickUpItem(CUIItemIcon* icon);
    void PickUpStorageItem(CUIItemIcon* icon);
    // True for an item that may not be traded. The first also ends the pick.
    bool RejectPickedItem();
    bool RejectItem(CUIItemIcon* icon);
    void AddInvenItem(const ItemInstance& item);
    // After a sale.
    void RemoveInvenItem(const ItemInstance& item);
    // Whatever has been asked of the server about items will get no reply any more.
    void ForgetItemRequests();

    // ---- Maps, the cash shop, renaming and conversations (UIHandlerServices.cpp)

    void UpdateMapPosition(const Vector3& position, float direction);
    void SetMapWorldSize();
    // The small and the large one, which show the same marks.
    std::array<ZoneMapWnd*, 2> ZoneMaps();
    void ShowWorldMap();
    // The map key: the zone's map, then the world's, then none.
    void ToggleMap();

    void RequestCashShop();
    bool IsCashShopRequested() const { return m_cashShopRequest.IsOut(); }
    // The server's reply.
    void OnZazaCashCommand(CashShopSub command, bool failed, int first = 0, int second = 0);

    void OnCharacterRenamed(int32_t characterId, const std::string& oldName, const std::string& newName);
    void OnGuildRenamed(int32_t guildId, const std::string& newName);

    void RestoreWebViews();
    void ShowItemShop(bool show);

private:
    enum class MapShown
    {
        None,
        Zone,
        World,
    };

    bool HasDraggedTo(Point pointer) const;
    void PutDownDragged(Point pointer);
    bool PressWithItem(Point point) const;
    bool HasPlaceForItems(const CJ8UIBase* window) const;
    void CallOffLateTrade();
    // Gives back what has been offered.
    void ForgetTrade();
    void ShowInfoWindow(InfoButton button, bool on);
    void MakeRoomForBag(InfoButton opened);
    void OnWindowVisible(bool visible, CJ8UIBase& window);
    // These three tell whether there was anything to close.
    bool CloseMaps();
    bool CloseFrontmost();
    bool CloseStack(const CJ8UIBase* opening = nullptr);

    std::unique_ptr<OwnIcons> m_ownIcons;
    std::unique_ptr<WorldHooks> m_worldHooks;
    std::unique_ptr<CMSNTalkMgr> m_pTalkMgr;
    std::unique_ptr<CChatMgr> m_pChatMgr;

    MapShown m_iMapToggleState = MapShown::None;
    Pending m_cashShopRequest;

    UIRef<> m_dragged;  // what the button that is held has picked up
    Point m_dragStart;

    std::vector<UIRef<>> m_openWindows;  // those that Escape closes, the newest first
    std::vector<WindowKey> m_setAside;   // until the head-up display is shown again
};

inline CUIHandler* g_pUIHandler = nullptr;
