#pragma once

#include "base/ByteWriter.h"
#include "net/Command.h"
#include "net/SubCommands.h"
#include "world/items/ItemInstance.h"

#include <memory>
#include <optional>

class CMsInfoMgr;

// What a builder gives: nothing when it declines.
using RequestBody = std::optional<ByteWriter>;

// Set from the request to enter a zone until its reply.
inline bool g_bZoneRequestSent = false;

// Handles every packet of the main game, and builds the requests that depend on the game's state.
class CPacketHandler
{
public:
    CPacketHandler();
    CPacketHandler(const CPacketHandler&) = delete;
    CPacketHandler& operator=(const CPacketHandler&) = delete;
    ~CPacketHandler();

    // ---- Receiving

    // A command without a handler is ignored.
    void ProcessPacket(ByteReader& in);
    // Handles a body that QueueRawPacket has left with the character manager.
    void RunQueuedPacket(ByteSpan body);

    // ---- Sending

    // False when the request was held back or its builder declined. The argument is mostly the
    // sub-command; `extra` holds the fields that only the caller knows, in wire order.
    template <class Argument = int>
    bool SendCommand(Command command, Argument argument = 0, const ByteWriter& extra = {})
    {
        return SendRequest(command, static_cast<int>(argument), extra.Data());
    }

    // Holds back nearly every other request until the server has answered.
    void RequestPortal(uint32_t portal);
    void SendBattleRealm(BattleRealmSub subCommand, uint16_t value);
    void SetPendingItemOp(const ItemSwap& swap) { m_PendingItemOp = swap; }

    // What the next requests concern. Windows fill these before they call SendCommand.
    ItemInstance m_PendingItem;
    ItemSwap m_PendingItemOp;
    std::array<int32_t, 5> m_ChangeSlots = {-1, -1, -1, -1, -1};
    std::string m_strPendingName;

    bool m_bWaitReply = false;     // for the answer to an entry or a portal
    bool m_bEntryPending = false;  // from the entry request until the first system packet

private:
    using Handler = void (CPacketHandler::*)(ByteReader&);

    static Handler FindHandler(uint8_t command);

    // Requests (Requests.cpp)
    bool SendRequest(Command command, int argument, ByteSpan extra);
    bool IsHeldBack(Command command) const;
    RequestBody Build(Command command, int argument, ByteSpan extra);
    void AfterSending(Command command);

    // Requests about items (RequestsItems.cpp)
    static int64_t KeypadAmount();
    RequestBody BuildTrade(TradeSub sub) const;
    RequestBody BuildItemCraft(ItemCraftSub sub) const;
    RequestBody BuildPersonShop(PersonShopSub sub) const;
    RequestBody BuildNpcShop(NpcShopSub sub) const;
    RequestBody BuildItemAction(ItemSub sub, ByteSpan extra);
    RequestBody BuildCashShop(CashShopSub sub) const;
    RequestBody BuildGuild(GuildSub sub) const;

    // Requests of the local player, which also act on it (RequestsPlayer.cpp)
    RequestBody BuildMove(int mode);
    RequestBody BuildRunMove();
    RequestBody BuildRegionCell();
    RequestBody BuildDuel(DuelSub sub);
    RequestBody BuildSkill();
    RequestBody BuildMultiAttack();

    // World entry and the own character (PacketsWorld.cpp, PacketsMyCharacter.cpp)
    void RecvZoneEntry(ByteReader& in);
    void RecvMyCharacter(ByteReader& in);
    void RecvReconnect(ByteReader& in);
    void RecvExperience(ByteReader& in);
    void RecvRespawn(ByteReader& in);
    void RecvRevive(ByteReader& in);
    void RecvEndTransform(ByteReader& in);
    void RecvWaitAnswer(ByteReader& in);
    void RecvMyStateByte(ByteReader& in);
    void RecvTransform(ByteReader& in);
    void RecvMyFlag(ByteReader& in);
    void RecvTeleport(ByteReader& in);
    void RecvForceClose(ByteReader& in);
    void RecvIgnored(ByteReader& in);
    void RecvServerInfo(ByteReader& in);
    void RecvCameraPath(ByteReader& in);
    void RecvAutoPassword(ByteReader& in);
    void RecvMyMark(ByteReader& in);

    // The own status (PacketsStatus.cpp)
    void RecvMyStatus(ByteReader& in);

    // Characters and creatures in view (PacketsAppear.cpp, PacketsView.cpp)
    void RecvLevelUp(ByteReader& in);
    void QueueRawPacket(ByteReader& in);
    void RecvMyPosition(ByteReader& in);
    void RecvMoveEx(ByteReader& in);
    void RecvEntity(ByteReader& in);
    void RecvMove(ByteReader& in);
    void RecvStealth(ByteReader& in);
    void RecvBossHP(ByteReader& in);
    void RecvRest(ByteReader& in);
    void RecvPetButtons(ByteReader& in);
    void RecvPetRename(ByteReader& in);
    void RecvNpcShareBars(ByteReader& in);

    // Combat, skills and buffs (PacketsCombat.cpp, PacketsHits.cpp)
    void RecvKillerSearch(ByteReader& in);
    void RecvAttack(ByteReader& in);
    void RecvSkillResult(ByteReader& in);
    void RecvMultiAttack(ByteReader& in);
    void RecvRangedAttack(ByteReader& in);
    void RecvCasting(ByteReader& in);
    void RecvHitResult(ByteReader& in);
    void RecvWarpMenu(ByteReader& in);
    void RecvTimedStates(ByteReader& in);
    void RecvPK(ByteReader& in);

    // Items (PacketsItems.cpp, PacketsItemActions.cpp)
    void RecvQuickSlotDelay(ByteReader& in);
    void RecvNpcShop(ByteReader& in);
    void RecvItemAction(ByteReader& in);
    void RecvItemChange(ByteReader& in);
    void RecvItemChange2(ByteReader& in);
    void RecvOtherItems(ByteReader& in);
    void RecvMoney(ByteReader& in);
    void RecvCashShop(ByteReader& in);
    void RecvGroundItems(ByteReader& in);
    void RecvBagSlot(ByteReader& in);
    void RecvGroundItemsGone(ByteReader& in);
    void RecvInven2Slot(ByteReader& in);
    void RecvServerMove(ByteReader& in);
    void RecvQuickSlots(ByteReader& in);

    // Chat and notices (PacketsNotices.cpp, PacketsSystem.cpp)
    void RecvNotice(ByteReader& in);
    void RecvChat(ByteReader& in);
    void RecvSystem(ByteReader& in);
    void RecvTextMessage(ByteReader& in);
    void RecvAlarmNotice(ByteReader& in);
    void RecvAlarmMessage(ByteReader& in);

    // Those that only pass something on (PacketsWindows.cpp)
    void RecvAuctionHouse(ByteReader& in);
    void RecvInitiate(ByteReader& in);
    void RecvAuctionAlarm(ByteReader& in);
    void RecvWorldMap(ByteReader& in);
    void RecvField(ByteReader& in);
    void RecvRename(ByteReader& in);

    // For the commands whose handlers come with their windows.
    void RecvUnbuilt(ByteReader& in);

    std::unique_ptr<CMsInfoMgr> m_questScripts;
};

inline CPacketHandler* g_pPacketHandler = nullptr;
