#include "packets/PacketHandler.h"

#include "base/Unbuilt.h"
#include "windows/quest/MsInfoMgr.h"

CPacketHandler::CPacketHandler() : m_questScripts(std::make_unique<CMsInfoMgr>())
{
    g_pPacketHandler = this;
    g_pMsInfoMgr = m_questScripts.get();
    SendCommand(Command::OtherItems, OtherItemsSub::Permit);
}

CPacketHandler::~CPacketHandler()
{
    g_pMsInfoMgr = nullptr;
    g_pPacketHandler = nullptr;
}

CPacketHandler::Handler CPacketHandler::FindHandler(uint8_t command)
{
    static constexpr std::pair<Command, Handler> kHandlers[] = {
        {Command::ZoneEntry, &CPacketHandler::RecvZoneEntry},
        {Command::MyCharacter, &CPacketHandler::RecvMyCharacter},
        {Command::Session, &CPacketHandler::RecvReconnect},
        {Command::LevelUp, &CPacketHandler::RecvLevelUp},
        {Command::WarpMenu, &CPacketHandler::RecvWarpMenu},
        {Command::Experience, &CPacketHandler::RecvExperience},
        {Command::MyStatus, &CPacketHandler::RecvMyStatus},
        {Command::HitResult, &CPacketHandler::RecvHitResult},
        {Command::Revive, &CPacketHandler::RecvRevive},
        {Command::PlayerInView, &CPacketHandler::QueueRawPacket},
        {Command::MyPosition, &CPacketHandler::RecvMyPosition},
        {Command::Respawn, &CPacketHandler::RecvRespawn},
        {Command::RunMove, &CPacketHandler::RecvMoveEx},
        {Command::Portal, &CPacketHandler::RecvWaitAnswer},
        {Command::Duel, &CPacketHandler::RecvUnbuilt},
        {Command::MyStateByte, &CPacketHandler::RecvMyStateByte},
        {Command::KillerSearch, &CPacketHandler::RecvKillerSearch},
        {Command::Entity, &CPacketHandler::RecvEntity},
        {Command::Move, &CPacketHandler::RecvMove},
        {Command::MoveEx, &CPacketHandler::RecvMoveEx},
        {Command::Stealth, &CPacketHandler::RecvStealth},
        {Command::Transform, &CPacketHandler::RecvTransform},
        {Command::Greeting, &CPacketHandler::RecvEndTransform},
        {Command::BossHP, &CPacketHandler::RecvBossHP},
        {Command::AuctionHouse, &CPacketHandler::RecvAuctionHouse},
        {Command::AuctionAlarm, &CPacketHandler::RecvAuctionAlarm},
        {Command::Notice, &CPacketHandler::RecvNotice},
        {Command::Attack, &CPacketHandler::RecvAttack},
        {Command::Skill, &CPacketHandler::RecvSkillResult},
        {Command::Rest, &CPacketHandler::RecvRest},
        {Command::MultiAttack, &CPacketHandler::RecvMultiAttack},
        {Command::RangedAttack, &CPacketHandler::RecvRangedAttack},
        {Command::MyFlag, &CPacketHandler::RecvMyFlag},
        {Command::Casting, &CPacketHandler::RecvCasting},
        {Command::QuickSlotDelay, &CPacketHandler::RecvQuickSlotDelay},
        {Command::TimedStates, &CPacketHandler::RecvTimedStates},
        {Command::PremiumDraw, &CPacketHandler::RecvUnbuilt},
        {Command::WorldMap, &CPacketHandler::RecvWorldMap},
        {Command::PetButtons, &CPacketHandler::RecvPetButtons},
        {Command::Party, &CPacketHandler::RecvUnbuilt},
        {Command::Trade, &CPacketHandler::RecvUnbuilt},
        {Command::ItemCraft, &CPacketHandler::RecvUnbuilt},
        {Command::PersonShop, &CPacketHandler::RecvUnbuilt},
        {Command::InvenLock, &CPacketHandler::RecvUnbuilt},
        {Command::NpcService, &CPacketHandler::RecvUnbuilt},
        {Command::NpcShop, &CPacketHandler::RecvNpcShop},
        {Command::ItemAction, &CPacketHandler::RecvItemAction},
        {Command::ItemChange, &CPacketHandler::RecvItemChange},
        {Command::ItemChange2, &CPacketHandler::RecvItemChange2},
        {Command::OtherItems, &CPacketHandler::RecvOtherItems},
        {Command::Money, &CPacketHandler::RecvMoney},
        {Command::CashShop, &CPacketHandler::RecvCashShop},
        {Command::WarHome, &CPacketHandler::RecvUnbuilt},
        {Command::TriWarScore, &CPacketHandler::RecvUnbuilt},
        {Command::GroundItems, &CPacketHandler::RecvGroundItems},
        {Command::Coupon, &CPacketHandler::RecvUnbuilt},
        {Command::Chat, &CPacketHandler::RecvChat},
        {Command::System, &CPacketHandler::RecvSystem},
        {Command::Teleport, &CPacketHandler::RecvTeleport},
        {Command::PremiumState, &CPacketHandler::RecvUnbuilt},
        {Command::YesNo, &CPacketHandler::RecvUnbuilt},
        {Command::ForceClose, &CPacketHandler::RecvForceClose},
        {Command::BagSlot, &CPacketHandler::RecvBagSlot},
        {Command::GroundItemsGone, &CPacketHandler::RecvGroundItemsGone},
        {Command::Inven2Slot, &CPacketHandler::RecvInven2Slot},
        {Command::Technique, &CPacketHandler::RecvUnbuilt},
        {Command::TechniqueEquip, &CPacketHandler::RecvUnbuilt},
        {Command::Guild, &CPacketHandler::RecvUnbuilt},
        {Command::Ignored, &CPacketHandler::RecvIgnored},
        {Command::MapMarks, &CPacketHandler::RecvUnbuilt},
        {Command::PK, &CPacketHandler::RecvPK},
        {Command::MasterGroup, &CPacketHandler::RecvUnbuilt},
        {Command::Mail, &CPacketHandler::RecvUnbuilt},
        {Command::PartyHarmony, &CPacketHandler::RecvUnbuilt},
        {Command::ServerMove, &CPacketHandler::RecvServerMove},
        {Command::WebAnswer, &CPacketHandler::RecvUnbuilt},
        {Command::WarNotice, &CPacketHandler::RecvUnbuilt},
        {Command::Chamhap, &CPacketHandler::RecvUnbuilt},
        {Command::InvenExpansion, &CPacketHandler::RecvUnbuilt},
        {Command::BoardGame, &CPacketHandler::RecvUnbuilt},
        {Command::Initiate, &CPacketHandler::RecvInitiate},
        {Command::Field, &CPacketHandler::RecvField},
        {Command::Rename, &CPacketHandler::RecvRename},
        {Command::ServerInfo, &CPacketHandler::RecvServerInfo},
        {Command::Memorial, &CPacketHandler::RecvUnbuilt},
        {Command::Dice, &CPacketHandler::RecvUnbuilt},
        {Command::House, &CPacketHandler::RecvUnbuilt},
        {Command::CameraPath, &CPacketHandler::RecvCameraPath},
        {Command::ItemShopAndBin, &CPacketHandler::RecvUnbuilt},
        {Command::TextMessage, &CPacketHandler::RecvTextMessage},
        {Command::BattleRealm, &CPacketHandler::RecvUnbuilt},
        {Command::AlarmNotice, &CPacketHandler::RecvAlarmNotice},
        {Command::BattleRealmTime, &CPacketHandler::RecvUnbuilt},
        {Command::Bidding, &CPacketHandler::RecvUnbuilt},
        {Command::Dungeon, &CPacketHandler::RecvUnbuilt},
        {Command::Friends, &CPacketHandler::RecvUnbuilt},
        {Command::QuickSlots, &CPacketHandler::RecvQuickSlots},
        {Command::PetRename, &CPacketHandler::RecvPetRename},
        {Command::Target, &CPacketHandler::RecvNpcShareBars},
        {Command::SurveyState, &CPacketHandler::RecvUnbuilt},
        {Command::AlarmMessage, &CPacketHandler::RecvAlarmMessage},
        {Command::SurveyItem, &CPacketHandler::RecvUnbuilt},
        {Command::HouseHunter, &CPacketHandler::RecvUnbuilt},
        {Command::AutoPassword, &CPacketHandler::RecvAutoPassword},
        {Command::MailNotice, &CPacketHandler::RecvUnbuilt},
        {Command::EventProgress, &CPacketHandler::RecvUnbuilt},
        {Command::MyMark, &CPacketHandler::RecvMyMark},
        {Command::AutoHunting, &CPacketHandler::RecvUnbuilt},
    };
    static constexpr auto kByCommand = [] {
        std::array<Handler, UINT8_MAX + 1> table{};
        for (const auto& entry : kHandlers)
            table[static_cast<uint8_t>(entry.first)] = entry.second;
        return table;
    }();
    return kByCommand[command];
}

void CPacketHandler::ProcessPacket(ByteReader& in)
{
    if (const Handler handler = FindHandler(in.U8()))
        (this->*handler)(in);
}

void CPacketHandler::RecvUnbuilt(ByteReader&)
{
    UNBUILT();
}
