// The local player's level, attributes and combat figures, whenever the server has worked them out anew.

#include "packets/OwnCharacter.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "windows/chat/ChatMgr.h"
#include "windows/crafting/UISynthesisDataView.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIPremiumItemDraw.h"
#include "windows/shell/UIHandler.h"
#include "world/Premium.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

namespace
{

constexpr size_t kPremiumTextSize = 20;
constexpr uint8_t kStateBlinking = 4;
constexpr uint8_t kStateReturning = 12;

// Holds a whole packet between reading and applying, so that RecvMyStatus can drop a broken one
// before the player has been touched.
struct StatusReport
{
    int32_t level = 0;
    int32_t camp = kNoCamp;
    PlayerInfo info;
    int32_t techniqueData = 0;
    uint16_t artLevels = 0;
    int64_t experience = 0;
    GMMode gmMode = GMMode::None;
    std::array<int16_t, 6> bonuses{};
    MyStatus status;
    float skillAreaBonus = 0;
    uint8_t premiumCharm = 0;
    uint16_t premiumPlace = 0;
    std::string premiumPlaceText{};
    uint8_t state = 0;
    BodySize size = BodySize::Plain;
    uint8_t sizePercent = 0;
    uint8_t premiumAbility = 0;
    SkillDamageFactors skillDamage;
    uint16_t armourBonus = 0;
};

// The words and the bytes take turns on the wire.
void ReadCombatFigures(ByteReader& in, MyStatus& status)
{
    // Five words, a byte, two words, a byte, two words, a byte: nine words and three bytes in all,
    // which combatWords and combatBytes must have room for.
    constexpr size_t kWordsBeforeByte[] = {5, 2, 2};

    status.attackMin = in.U16();
    status.attackMax = in.U16();
    status.combatValues = in.Read<decltype(status.combatValues)>();
    auto word = status.combatWords.begin();
    auto byte = status.combatBytes.begin();
    for (const size_t count : kWordsBeforeByte)
    {
        // generate_n returns the position behind the last word it wrote, so the next round carries
        // on from there.
        word = std::generate_n(word, count, [&in] { return in.U16(); });
        *byte++ = in.U8();
    }
    status.combatTotals = in.Read<decltype(status.combatTotals)>();
}

void ReadStatus(ByteReader& in, StatusReport& report)
{
    ReadFigures(in, report.status);
    report.skillAreaBonus = ReadCoordinate(in);
    report.premiumCharm = in.U8();
    report.premiumPlace = in.U16();
    in.Skip(kPremiumTextSize);
    // Keeps at most 19 bytes; the last of the 20 does not count as text. The field before it has
    // the same size and is skipped.
    report.premiumPlaceText = in.FixedText(kPremiumTextSize).substr(0, kPremiumTextSize - 1);
}

// What the packet does not carry stays as it is in `known`.
StatusReport ReadReport(ByteReader& in, const PlayerInfo& known)
{
    StatusReport report;
    // Starts from the player's present details. The reads below replace the stat points, the
    // potency, the experience for the next level and the attributes.
    report.info = known;
    report.level = in.I32();
    report.camp = in.I32();
    for (int32_t& points : report.info.statPoints)
        points = in.U16();
    report.techniqueData = in.I32();
    report.artLevels = in.U16();
    report.experience = ReadExperience(in);
    report.info.potency = in.I32();
    report.gmMode = in.Read<GMMode>();
    report.info.nextLevelExperience = ReadExperience(in);
    ReadAttributes(in, report.info.attributes, report.bonuses);
    ReadStatus(in, report);
    report.state = in.U8();
    report.size = in.Read<BodySize>();
    report.sizePercent = in.U8();
    report.premiumAbility = in.U8();
    // A braced list is evaluated from left to right, so the three integers and two floats come off
    // in the order of the wire. Arguments of an ordinary function call would not promise that.
    report.skillDamage = {in.I32(), in.I32(), in.I32(), in.FiniteF32(), in.FiniteF32()};
    report.armourBonus = in.U16();
    return report;
}

void ApplyGMMode(CMyPlayer& me, GMMode mode)
{
    // The former mode is kept, because the transparency below depends on what the player is coming
    // from.
    const GMMode previous = std::exchange(me.m_byGMMode, mode);
    me.m_bGM = me.IsGameMaster();
    g_pUIHandler->GetChatMgr()->SetGameMaster(me.m_bGM);
    if (me.m_bGM)
    {
        me.RefreshPlateName();
        g_pUIHandler->GetUISynthesisDataView()->ShowGMMark();
    }

    g_pLifeEntityMgr->ShowDebugNameTags(mode);
    // Invisible always sets the stealth transparency. Otherwise the player is made opaque only
    // when coming from some other mode than None and without a Stealth buff. A status that merely
    // repeats None leaves the transparency alone.
    if (mode == GMMode::Invisible)
        me.SetAlpha(CHumanEntity::kStealthAlpha);
    else if (previous != GMMode::None && !me.HasBuff(BuffKind::Stealth))
        me.SetAlpha(1);
}

// The figures live in two places, in m_status as a whole and in the player's own fields and
// setters, so both have to be updated together.
void ApplyStatus(CMyPlayer& me, const MyStatus& status)
{
    me.m_status = status;
    me.SetSpeeds(status.walkSpeed, status.runSpeed);
    me.m_wAttackSpeed = status.attackSpeed;
    me.m_fReach = status.reach;
    me.SetMaxHP(status.maxHp);
    me.SetMaxMP(status.maxMp);
}

void ApplyPremium(const StatusReport& report)
{
    g_Premium.abilityRow = report.premiumAbility;
    g_Premium.activeCharm = report.premiumCharm;
    g_Premium.secondEntitlement = report.premiumPlace;
    // The time is not part of the report; the one already held in g_Premium is used.
    g_pUIHandler->GetInventory()->ShowSecondTabState(g_Premium.secondTabUntil);

    CUIPremiumItemDraw& premium = *g_pUIHandler->GetUIPremiumItemDraw();
    premium.SetActiveKind();
    premium.SetGoldPcState(report.premiumPlace, report.premiumPlaceText);
    premium.ShowIfLoaded();
}

// Half a percent for every 100 points of the attribute, on top of 5 and the bonus. With 1000
// points and a bonus of 10 that is 5 + 5 + 10 = 20; a sum above 90 is cut to 90.
float GetArmourPercent(const StatusReport& report)
{
    constexpr double kPerPoint = 0.005;
    constexpr double kBase = 5;
    constexpr float kMost = 90;
    return std::min(static_cast<float>(report.info.attributes[1] * kPerPoint + kBase + report.armourBonus),
                    kMost);
}

void RecvMyStatus(ByteReader& in)
{
    CMyPlayer& me = *g_pMyPlayer;
    // Everything is read before anything is applied. The old details are passed in to fill what
    // the packet leaves out.
    const StatusReport report = ReadReport(in, me.m_info);
    if (in.Failed())
        return;

    me.m_iLevel = report.level;
    me.m_iCamp = report.camp;
    me.UpdateNameColor();
    me.m_info = report.info;
    g_SkillBook.levelCount = report.artLevels;
    g_SkillBook.availablePoints = static_cast<uint32_t>(report.techniqueData);
    g_SkillBook.experience = me.m_llExperience = report.experience;
    ApplyGMMode(me, report.gmMode);
    me.RefreshLevelAura();

    // One byte holds the state, so blinking and returning exclude each other, and any other value
    // ends both.
    me.SetBlink(report.state == kStateBlinking);
    me.m_bReturning = report.state == kStateReturning;
    me.SetBodySize(report.size, report.sizePercent);
    ApplyStatus(me, report.status);
    ApplyPremium(report);
    // Copies six values without checking the room in the destination, which must hold at least as
    // many.
    std::ranges::copy(report.bonuses, me.m_attributeBonuses.begin());
    me.m_skillDamage = report.skillDamage;
    me.m_fSkillAreaBonus = report.skillAreaBonus;
    me.m_armourPercent = GetArmourPercent(report);
}
}  // namespace

// Stands outside the unnamed namespace, unlike its helper ReadCombatFigures, so other code can
// read the same block. It does not test the reader; the caller has to do so before it uses the
// status.
void ReadFigures(ByteReader& in, MyStatus& status)
{
    in.Skip(1);
    status.walkSpeed = ReadSpeed(in);
    status.runSpeed = ReadSpeed(in);
    status.attackSpeed = in.U16();
    status.reach = ReadCoordinate(in);
    status.maxHp = in.I32();
    status.maxMp = in.I32();
    ReadCombatFigures(in, status);
}

PacketRows StatusPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::MyStatus, RecvMyStatus},
    };
    return kRows;
}
