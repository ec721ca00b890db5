/*
 * Keeps a map from window class to its one instance and fills it as windows are asked for. The
 * public templates turn a class into a key with KeyOf, and Obtain, Find, Shown and Hide then work
 * on that key without knowing the class. Get and the accessors built on it go through Obtain,
 * which makes and sets up a missing window from its table row. Existing, IfVisible, IsAnyVisible
 * and the hiding methods look in the map and add nothing to it. A window is in the map before its
 * setup runs, so the steps of its row can ask for it by class.
 */
#pragma once

#include "ui/UIPtr.h"
#include "windows/shell/GameWindows.h"

#include <unordered_map>

// A declaration is enough, because the registry holds the handler by reference and its inline code
// calls nothing on it.
class CUIHandler;

// Names a window class without needing its header.
using WindowKey = const void*;

// Gives one key per class. The template parameter is used as a name alone, so a class that is
// merely declared will do. The type has to match exactly: a const-qualified class would be another
// instantiation with another key.
template <class Window>
WindowKey KeyOf()
{
    // Each instantiation has its own static, and two objects alive at the same time never share an
    // address. The value of the char is not read.
    static char key;
    // The address stays the same for the whole run, so it can be kept in the table and used as a
    // map key.
    return &key;
}

// One window seen two ways. Both pointers are set together by the make step of its row and point
// at the same object. An entry without a control counts as not made yet, which is what Obtain
// tests.
struct OwnedWindow
{
    // Kept apart from control because a base class pointer need not hold the same address as a
    // pointer to the full class. It may be cast back only to the class it was stored from, which
    // the key ensures. It does not own the window.
    void* object = nullptr;  // as its own class
    // The owner of the window: when the map entry goes, the window goes with it and object must no
    // longer be used.
    UIPtr<CJ8UIBase> control;
};

// The part of the UI handler that owns the game windows, one of each class. A window is made on first
// use as its row of WindowTable.cpp says, and lasts as long as the handler.
class WindowRegistry
{
public:
    // Makes the window on first use, including its layout, place and finishing step, so the first
    // call can do far more than a lookup. The class needs a row in the table, as Obtain takes the
    // row it searches for as found. Asked for during the window's own setup, it returns that same
    // window.
    template <class Window>
    Window* Get()
    {
        // The cast is valid because Row stored a pointer to this very class under this key. Coming
        // from void* it works even where the class is merely declared.
        return static_cast<Window*>(Obtain(KeyOf<Window>()).object);
    }

    // Null when the window has not been made yet.
    template <class Window>
    Window* Existing() const
    {
        // Uses find, because the index operator would add an empty entry for a window that was not
        // made.
        const auto found = m_windows.find(KeyOf<Window>());
        // The result is also null while the window's constructor runs: Obtain has added the entry
        // by then, but object is not filled in yet.
        return found == m_windows.end() ? nullptr : static_cast<Window*>(found->second.object);
    }

    // Null unless the window exists and is visible.
    template <class Window>
    Window* IfVisible() const
    {
        // The visibility test goes through the base class and the result through object, so the
        // caller gets the window as its own class. That costs two lookups in the map.
        return IsVisible(KeyOf<Window>()) ? Existing<Window>() : nullptr;
    }

    // These two make no window and need no window's header.
    template <class... Windows>
    bool IsAnyVisible() const
    {
        // Stops at the first visible window, so the ones after it are not looked up. With no
        // classes given the result is false.
        return (IsVisible(KeyOf<Windows>()) || ...);
    }
    // Goes through the classes from left to right. A window that was not made is passed over, but
    // one that is already hidden still gets SetVisible(false). HideVisible leaves that second call
    // out.
    template <class... Windows>
    void HideExisting()
    {
        (Hide(KeyOf<Windows>()), ...);
    }
    // For windows that do more than vanish when they are hidden.
    template <class... Windows>
    void HideVisible()
    {
        ((IsAnyVisible<Windows>() ? HideExisting<Windows>() : void()), ...);
    }

    // The pointer is dropped, as the call is made for its effect: from then on GetUIZazaCashNew
    // finds the window. Calling it again changes nothing.
    void CreateUIZazaCashNew() { Get<CUIZazaCashNew>(); }
    // Making this window ends with ShowHelpToBeginners, so the player's level at the time of the
    // first call decides whether it shows. Later calls do not decide it again.
    void CreateUIHelpTip() { Get<CUIHelpTip>(); }
    // Null until CreateUIZazaCashNew.
    CUIZazaCashNew* GetUIZazaCashNew() const { return Existing<CUIZazaCashNew>(); }

    // From here to GetUIZazaWarNotice each accessor forwards to Get, so calling it makes the
    // window if need be. Code that just wants to know whether a window is there or open should use
    // Existing, IfVisible or IsAnyVisible instead.
    CJ8UITooltip* GetJ8UITooltip() { return Get<CJ8UITooltip>(); }
    CUIAlramButton* GetUIAlramButton() { return Get<CUIAlramButton>(); }
    CUIAlramMsg* GetUIAlramMsg() { return Get<CUIAlramMsg>(); }
    CUIAlramMsgNotice* GetUIAlramMsgNotice() { return Get<CUIAlramMsgNotice>(); }
    CUIAuctionHouse* GetUIAuctionHouse() { return Get<CUIAuctionHouse>(); }
    CUIAuto2* GetUIAuto2() { return Get<CUIAuto2>(); }
    CUIAutoPassword* GetUIAutoPassword() { return Get<CUIAutoPassword>(); }
    CUIBFOption* GetUIBFOption() { return Get<CUIBFOption>(); }
    CUIBattleRealm* GetUIBattleRealm() { return Get<CUIBattleRealm>(); }
    CUIBoardGame* GetUIBoardGame() { return Get<CUIBoardGame>(); }
    CUIBoom* GetUIBoom() { return Get<CUIBoom>(); }
    CUIBossNPC_HP* GetUIBossNPC_HP() { return Get<CUIBossNPC_HP>(); }
    CUIBottle* GetUIBottle() { return Get<CUIBottle>(); }
    CUICalculation* GetUICalculation() { return Get<CUICalculation>(); }
    CUICalculation2* GetUICalculation2() { return Get<CUICalculation2>(); }
    CUIChamhap* GetUIChamhap() { return Get<CUIChamhap>(); }
    CUICharExp* GetUICharExp() { return Get<CUICharExp>(); }
    CUICharacterInfo* GetUICharacterInfo() { return Get<CUICharacterInfo>(); }
    CUICharacterStatus2* GetUICharacterStatus2() { return Get<CUICharacterStatus2>(); }
    CUIChrInventory2* GetUIChrInventory2() { return Get<CUIChrInventory2>(); }
    CUIChr_View* GetUIChr_View() { return Get<CUIChr_View>(); }
    CUIClock* GetUIClock() { return Get<CUIClock>(); }
    CUICouponInfo* GetUICouponInfo() { return Get<CUICouponInfo>(); }
    CUICustomize* GetUICustomize() { return Get<CUICustomize>(); }
    CUIDicePlay* GetUIDicePlay() { return Get<CUIDicePlay>(); }
    CUIDisplayOption* GetUIDisplayOption() { return Get<CUIDisplayOption>(); }
    CUIDonation* GetUIDonation() { return Get<CUIDonation>(); }
    CUIDunGeon* GetUIDunGeon() { return Get<CUIDunGeon>(); }
    CUIDunGeonMission* GetUIDunGeonMission() { return Get<CUIDunGeonMission>(); }
    CUIDunGeonTime* GetUIDunGeonTime() { return Get<CUIDunGeonTime>(); }
    CUIEventProgress* GetUIEventProgress() { return Get<CUIEventProgress>(); }
    CUIFileList* GetUIFileList() { return Get<CUIFileList>(); }
    CUIFriendList* GetUIFriendList() { return Get<CUIFriendList>(); }
    CUIFuryNew* GetUIFuryNew() { return Get<CUIFuryNew>(); }
    CUIGameInfo* GetUIGameInfo() { return Get<CUIGameInfo>(); }
    CUIGameOption* GetUIGameOption() { return Get<CUIGameOption>(); }
    CUIGraphicOption* GetUIGraphicOption() { return Get<CUIGraphicOption>(); }
    CUIHotkeyOption* GetUIHotkeyOption() { return Get<CUIHotkeyOption>(); }
    CUIHouse* GetUIHouse() { return Get<CUIHouse>(); }
    CUIHunterList* GetUIHunterList() { return Get<CUIHunterList>(); }
    CUIHunterStatus* GetUIHunterStatus() { return Get<CUIHunterStatus>(); }
    CUIHurtEffect* GetUIHurtEffect() { return Get<CUIHurtEffect>(); }
    CUIInfoMainLeft* GetUIInfoMainLeft() { return Get<CUIInfoMainLeft>(); }
    CUIInfoMainRight* GetUIInfoMainRight() { return Get<CUIInfoMainRight>(); }
    // The window that the table marks as ItemPlace::Bag. CUIChrInventory2 is another window with a
    // row of its own.
    CUIChrInventory_New* GetInventory() { return Get<CUIChrInventory_New>(); }
    CUIInitiate* GetUIInitiate() { return Get<CUIInitiate>(); }
    CUIItemChange* GetUIItemChange() { return Get<CUIItemChange>(); }
    CUIItemChange2* GetUIItemChange2() { return Get<CUIItemChange2>(); }
    CUIItemChangeDress* GetUIItemChangeDress() { return Get<CUIItemChangeDress>(); }
    CUIItemChangeName* GetUIItemChangeName() { return Get<CUIItemChangeName>(); }
    CUIItemCube* GetUIItemCube() { return Get<CUIItemCube>(); }
    CUIItemDelete* GetUIItemDelete() { return Get<CUIItemDelete>(); }
    CUIItemExchange* GetUIItemExchange() { return Get<CUIItemExchange>(); }
    CUIItemFood* GetUIItemFood() { return Get<CUIItemFood>(); }
    CUIItemHandover* GetUIItemHandover() { return Get<CUIItemHandover>(); }
    CUIItemLock* GetUIItemLock() { return Get<CUIItemLock>(); }
    CUIItemMaking* GetUIItemMaking() { return Get<CUIItemMaking>(); }
    CUIItemMakingInv* GetUIItemMakingInv() { return Get<CUIItemMakingInv>(); }
    CUIItemMix* GetUIItemMix() { return Get<CUIItemMix>(); }
    CUIItemMix_List* GetUIItemMix_List() { return Get<CUIItemMix_List>(); }
    CUIItemPetRename* GetUIItemPetRename() { return Get<CUIItemPetRename>(); }
    CUIItemPetUpgrade* GetUIItemPetUpgrade() { return Get<CUIItemPetUpgrade>(); }
    CUIItemProduction* GetUIItemProduction() { return Get<CUIItemProduction>(); }
    CUIItemRags* GetUIItemRags() { return Get<CUIItemRags>(); }
    CUIItemSearch* GetUIItemSearch() { return Get<CUIItemSearch>(); }
    CUIItemServerMove* GetUIItemServerMove() { return Get<CUIItemServerMove>(); }
    CUIItemShop* GetUIItemShop() { return Get<CUIItemShop>(); }
    CUIItemSocket* GetUIItemSocket() { return Get<CUIItemSocket>(); }
    CUIItemUpgrade* GetUIItemUpgrade() { return Get<CUIItemUpgrade>(); }
    CUIItemUpgradeInv* GetUIItemUpgradeInv() { return Get<CUIItemUpgradeInv>(); }
    CUIItemUpgradeSocket* GetUIItemUpgradeSocket() { return Get<CUIItemUpgradeSocket>(); }
    CUIItem_Teleport* GetUIItem_Teleport() { return Get<CUIItem_Teleport>(); }
    CUIJewel* GetUIJewel() { return Get<CUIJewel>(); }
    CUIKillerSearch* GetUIKillerSearch() { return Get<CUIKillerSearch>(); }
    CUILockInven2* GetUILockInven2() { return Get<CUILockInven2>(); }
    CUIMSNLogMessage* GetUIMSNLogMessage() { return Get<CUIMSNLogMessage>(); }
    CUIMap* GetUIMap() { return Get<CUIMap>(); }
    CUIMapMax* GetUIMapMax() { return Get<CUIMapMax>(); }
    CUIMasterInfo* GetUIMasterInfo() { return Get<CUIMasterInfo>(); }
    CUIMemorial* GetUIMemorial() { return Get<CUIMemorial>(); }
    CUIMessanger* GetUIMessanger() { return Get<CUIMessanger>(); }
    CUIMoveCash* GetUIMoveCash() { return Get<CUIMoveCash>(); }
    CUIMuhanWarView* GetUIMuhanWarView() { return Get<CUIMuhanWarView>(); }
    CUIMunpaBoard* GetUIMunpaBoard() { return Get<CUIMunpaBoard>(); }
    CUIMunpaInfo* GetUIMunpaInfo() { return Get<CUIMunpaInfo>(); }
    CUIMunpaInvenRental* GetUIMunpaInvenRental() { return Get<CUIMunpaInvenRental>(); }
    CUIMunpaInventory* GetUIMunpaInventory() { return Get<CUIMunpaInventory>(); }
    CUIMunpaSimple_ex* GetUIMunpaSimple_ex() { return Get<CUIMunpaSimple_ex>(); }
    CUIMunpa_Create* GetUIMunpa_Create() { return Get<CUIMunpa_Create>(); }
    CUIMunpa_MemberOfficial* GetUIMunpa_MemberOfficial() { return Get<CUIMunpa_MemberOfficial>(); }
    CUIMunpa_Recommend* GetUIMunpa_Recommend() { return Get<CUIMunpa_Recommend>(); }
    CUIMyStateButton* GetUIMyStateButton() { return Get<CUIMyStateButton>(); }
    CUIMyStateNew* GetUIMyStateNew() { return Get<CUIMyStateNew>(); }
    CUINPCConver* GetUINPCConver() { return Get<CUINPCConver>(); }
    CUINPC_HP* GetUINPC_HP() { return Get<CUINPC_HP>(); }
    CUIOccupation* GetUIOccupation() { return Get<CUIOccupation>(); }
    CUIOption* GetUIOption() { return Get<CUIOption>(); }
    CUIOtherItemView* GetUIOtherItemView() { return Get<CUIOtherItemView>(); }
    CUIPKSystem* GetUIPKSystem() { return Get<CUIPKSystem>(); }
    CUIParty* GetUIParty() { return Get<CUIParty>(); }
    CUIPartyInfo* GetUIPartyInfo() { return Get<CUIPartyInfo>(); }
    CUIPartyInvite* GetUIPartyInvite() { return Get<CUIPartyInvite>(); }
    CUIPartyMenuSelf* GetUIPartyMenuSelf() { return Get<CUIPartyMenuSelf>(); }
    CUIPartyMenuTarget* GetUIPartyMenuTarget() { return Get<CUIPartyMenuTarget>(); }
    CUIPersonShop* GetUIPersonShop() { return Get<CUIPersonShop>(); }
    CUIPetStateButton* GetUIPetStateButton() { return Get<CUIPetStateButton>(); }
    CUIPetStateNew* GetUIPetStateNew() { return Get<CUIPetStateNew>(); }
    CUIPost* GetUIPost() { return Get<CUIPost>(); }
    CUIPostSub* GetUIPostSub() { return Get<CUIPostSub>(); }
    CUIPremiumItemDraw* GetUIPremiumItemDraw() { return Get<CUIPremiumItemDraw>(); }
    CUIPremiumItemState* GetUIPremiumItemState() { return Get<CUIPremiumItemState>(); }
    CUIPrice* GetUIPrice() { return Get<CUIPrice>(); }
    CUIQuestHelper* GetUIQuestHelper() { return Get<CUIQuestHelper>(); }
    CUIQuestIllustration* GetUIQuestIllustration() { return Get<CUIQuestIllustration>(); }
    CUIQuestInfo* GetUIQuestInfo() { return Get<CUIQuestInfo>(); }
    CUIQuestNotice* GetUIQuestNotice() { return Get<CUIQuestNotice>(); }
    CUIQuestText* GetUIQuestText() { return Get<CUIQuestText>(); }
    CUIQuestWindow* GetUIQuestWindow() { return Get<CUIQuestWindow>(); }
    CUIQuestion* GetUIQuestion() { return Get<CUIQuestion>(); }
    CUIQuickSlot* GetUIQuickSlot() { return Get<CUIQuickSlot>(); }
    CUIRest* GetUIRest() { return Get<CUIRest>(); }
    CUISafeZone* GetUISafeZone() { return Get<CUISafeZone>(); }
    CUIServerInfo* GetUIServerInfo() { return Get<CUIServerInfo>(); }
    CUIShopLIstCash* GetUIShopLIstCash() { return Get<CUIShopLIstCash>(); }
    CUISingong* GetUISingong() { return Get<CUISingong>(); }
    CUISurvey* GetUISurvey() { return Get<CUISurvey>(); }
    CUISynthesisDataView* GetUISynthesisDataView() { return Get<CUISynthesisDataView>(); }
    CUISystemMenu* GetUISystemMenu() { return Get<CUISystemMenu>(); }
    CUITriWarScore* GetUITriWarScore() { return Get<CUITriWarScore>(); }
    CUIUnlockInven2* GetUIUnlockInven2() { return Get<CUIUnlockInven2>(); }
    CUIWarMap* GetUIWarMap() { return Get<CUIWarMap>(); }
    CUIWarpMenu* GetUIWarpMenu() { return Get<CUIWarpMenu>(); }
    CUIWasteBasket* GetUIWasteBasket() { return Get<CUIWasteBasket>(); }
    CUIWebPage* GetUIWebPage() { return Get<CUIWebPage>(); }
    CUIWorldMap* GetUIWorldMap() { return Get<CUIWorldMap>(); }
    CUIZazaHome* GetUIZazaHome() { return Get<CUIZazaHome>(); }
    CUIZazaWarNotice* GetUIZazaWarNotice() { return Get<CUIZazaWarNotice>(); }

protected:
    // The handler is stored here and first used when a window is built, so nothing is asked of it
    // during construction.
    explicit WindowRegistry(CUIHandler& handler) : m_handler(handler) {}

    // Makes the window if need be.
    CJ8UIBase& Control(WindowKey key) { return *Obtain(key).control; }
    // Adds no entry. Null also comes back for an entry whose window is still being constructed.
    CJ8UIBase* Find(WindowKey key) const;
    // Null unless it exists and is visible.
    CJ8UIBase* Shown(WindowKey key) const;
    // A window that was never made counts as hidden.
    bool IsVisible(WindowKey key) const { return Shown(key) != nullptr; }
    // Does nothing for a window that was not made. It does not ask whether the window is visible
    // before hiding it.
    void Hide(WindowKey key);
    // Takes windows out in table order and starts over until the map is empty, so each key in the
    // map must belong to a row or the loop would not end. An entry leaves the map before its
    // window is destroyed, so a lookup made meanwhile does not find a half-destroyed window.
    void DeleteWindows();

private:
    // The reference stays good until the window is deleted, even if more windows are made in the
    // meantime.
    OwnedWindow& Obtain(WindowKey key);

    // Passed on to the row when a window is built, so that its steps can ask for other windows.
    CUIHandler& m_handler;
    // Setting up one window may add others while Obtain still holds a reference to the first
    // entry. References into an unordered_map survive a rehash, so a container that moves its
    // elements could not take its place.
    std::unordered_map<WindowKey, OwnedWindow> m_windows;
};
