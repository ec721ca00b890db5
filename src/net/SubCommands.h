/*
 * Fixes the numbers that tell apart the messages sharing one command byte. Request writes the
 * command and then casts one of these values to a byte, so TradeSub::AddItem goes out as 4. A
 * number means something only together with its command: 1 is TradeSub::Invite but also
 * ItemSub::PickUp. Request takes any type as its sub-command, so the compiler does not notice an
 * enum paired with the wrong command. The values travel as they stand, so renumbering one or
 * closing a gap changes the protocol.
 */
#pragma once

#include <cstdint>

// The second byte of a body, by command. A request and its reply mostly share it.

// Command::ZoneEntry at character select.
enum class CharSelectSub : uint8_t
{
    // These are written in hexadecimal while the other enums use decimal: 0xB2 and 0xB3 are 178
    // and 179, just below ZoneEntrySub::Customize at 180.
    Greet = 0x01,
    List = 0x02,
    Create = 0x03,
    Deleted = 0x04,
    Select = 0x05,
    Faction = 0xA6,
    Delete = 0xB2,
    CancelDeletion = 0xB3,
};

// No number here occurs in CharSelectSub, so the two sets can be told apart by value alone.
enum class ZoneEntrySub : uint8_t
{
    Enter = 7,
    Customize = 180,
    Look = 181,
    Camp = 182,
    Area = 185,
};

enum class SessionSub : uint8_t
{
    LeaveGame = 6,
    MoveServer = 7,
    ToLogin = 8,
    ToCharacterSelect = 9,
};

enum class ChatSub : uint8_t
{
    Normal = 1,
    Whisper = 2,
    Party = 3,
    Guild = 4,
    Shout = 5,
    Notice = 6,
    Command = 7,
    SystemLine = 8,
    Emote = 9,
    MessageNotice = 11,
    Question = 12,
    Answer = 13,
    PlayerNotice = 14,
    PostNotice = 15,
    Alarm = 16,
    Faction = 17,
    World = 18,
    Banner = 20,
    RankBanner = 22,
    ItemNews = 25,
    // The highest value a byte can hold, so nothing can be numbered after it.
    Unsigned = 255,  // an ordinary line without a sender
};

enum class FriendSub : uint8_t
{
    Add = 3,
    Remove = 4,
    Memo = 5,
};

enum class DuelSub : uint8_t
{
    Challenge = 1,
    Answer = 2,
};

enum class KillerSearchSub : uint8_t
{
    PKState = 241,
    List = 242,
    Locate = 243,
    Remove = 244,
    Standing = 253,
    Rank = 254,
    Faction = 255,
};

enum class QuickSlotDelaySub : uint8_t
{
    Skill = 17,
    Global = 18,
};

enum class TimedStateSub : uint8_t
{
    // Zero is a real value here, so a zeroed byte reads as Time and cannot stand for "none".
    Time = 0,
    CoolDowns = 1,
    Update = 2,
    Remove = 3,
};

enum class GroundSub : uint8_t
{
    Present = 1,
    Drop = 2,
    Owner = 3,
    Gone = 4,
};

enum class PKSub : uint8_t
{
    Register = 1,
    Answer = 2,
    List = 3,
    Entry = 4,
    Penalty = 8,
};

// The names recur in DungeonSub with other numbers: Remove is 6 here, which there means Leave.
enum class PartySub : uint8_t
{
    Invite = 1,
    Leave = 3,
    Remove = 6,
};

enum class TradeSub : uint8_t
{
    Invite = 1,
    Cancel = 3,
    AddItem = 4,
    Money = 6,
    TakeBack = 7,
    MoveItem = 8,
    State = 9,
};

enum class ItemCraftSub : uint8_t
{
    Change = 1,
    Combine = 2,
    Single = 3,
    OpenCube = 19,
    CloseCube = 20,
    ChangeDress = 34,
    ChangeSecond = 40,
};

// Buy is 4 here, 1 in NpcShopSub and 5 in CashShopSub, so the three are not interchangeable.
enum class PersonShopSub : uint8_t
{
    Open = 1,
    Visit = 3,
    Buy = 4,
    State = 9,
};

enum class NpcServiceSub : uint8_t
{
    Talk = 1,
    Answer = 2,
    Confirm = 34,
    DeleteItems = 39,
    Rags = 40,
    Channels = 41,
    WarpAnswer = 48,
    Quest = 53,
};

enum class NpcShopSub : uint8_t
{
    Buy = 1,
    Sell = 2,
};

// The numbering jumps, as from 9 to 16 and from 39 to 48, so a new entry's number cannot be had by
// counting on from its neighbour.
enum class ItemSub : uint8_t
{
    PickUp = 1,
    ThrowAway = 2,
    Move = 3,
    Use = 4,
    SwitchWeapon = 5,
    Merge = 6,
    Swap = 7,
    Gamble = 8,
    Split = 9,
    Reset = 16,
    Look = 17,
    Detection = 18,
    Dice = 21,
    StartPeriod = 22,
    RemainingTime = 25,
    AskStart = 32,
    EquipTimed = 33,
    SwapTimed = 34,
    Effect = 35,
    SavePlace = 36,
    Return = 37,
    Notice = 38,
    FillBottle = 39,
    Destroy = 48,
    QuickStripToBag = 64,
    Appraise = 65,
    OpenRandomBox = 66,
};

enum class QuickSlotSub : uint8_t
{
    // As in TimedStateSub, zero is taken: a byte left at its default asks for Save.
    Save = 0,
    Load = 1,
};

enum class InvenLockSub : uint8_t
{
    Lock = 3,
    Unlock = 4,
};

enum class MoneySub : uint8_t
{
    Deposit = 1,
    Withdraw = 2,
};

enum class MailSub : uint8_t
{
    List = 1,
    Read = 2,
    Send = 3,
    Delete = 4,
    Change = 5,
    Attach = 6,
    Detach = 7,
    TakeMoney = 9,
    Return = 16,
    TakeAttachments = 21,
};

enum class MasterSub : uint8_t
{
    Found = 1,
    Invite = 2,
    AnswerInvitation = 3,
    Expel = 4,
    Leave = 5,
    Dissolve = 6,
    Seek = 9,
    AnswerApplication = 10,
    Refresh = 15,
};

enum class MessengerNameSub : uint8_t
{
    AddFriend = 1,
    Find = 2,
};

enum class SurveySub : uint8_t
{
    Ask = 1,
    Vote = 3,
};

enum class MemorialSub : uint8_t
{
    Save = 2,
    Delete = 3,
    Select = 4,
};

// Challenge and Answer have the same numbers as in DuelSub, so only the command byte separates the
// two.
enum class BoardGameSub : uint8_t
{
    Challenge = 1,
    Answer = 2,
    Move = 3,
    GiveUp = 6,
};

enum class PremiumDrawSub : uint8_t
{
    Switch = 1,
};

enum class RefreshSub : uint8_t
{
    Ask = 1,
};

enum class BattleRealmSub : uint8_t
{
    OpenGate = 1,
    CloseGate = 5,
};

enum class OtherItemsSub : uint8_t
{
    View = 1,
    Permit = 2,
};

enum class CashShopSub : uint8_t
{
    Open = 1,
    Close = 2,
    Balance = 3,
    Gift = 4,
    Buy = 5,
    Stock = 20,
};

enum class SystemSub : uint8_t
{
    Channel = 1,
    SightDistance = 2,
    Message = 3,
    Question = 5,
    // Each question has its own result number, 5 with 6 and 16 with 17, which keeps the answers to
    // the two apart.
    QuestionResult = 6,
    Firework = 9,
    Sound = 10,
    BattleFieldOptions = 13,
    TimeCheck = 14,
    SecondQuestion = 16,
    SecondQuestionResult = 17,
};

enum class GuildSub : uint8_t
{
    Mark = 9,
    MoveStorageItem = 16,
    StorageMoney = 19,
};

// Leave and Remove are 6 and 5 here but 3 and 6 in PartySub.
enum class DungeonSub : uint8_t
{
    Invite = 3,
    Remove = 5,
    Leave = 6,
    Enter = 18,
};

enum class SortSub : uint8_t
{
    Sort = 1,
    Slot = 2,
};

enum class ServerMoveSub : uint8_t
{
    Open = 1,
    Servers = 2,
    Choose = 3,
    Requirements = 4,
    Confirm = 5,
};

enum class CastingSub : uint8_t
{
    Start = 16,
    Cancel = 17,
};

enum class HouseSub : uint8_t
{
    Build = 2,
    Motion = 7,
    Harvest = 9,
    Function = 12,
};

enum class TechniqueSub : uint8_t
{
    Learned = 1,
    RaiseSkill = 2,
    LowerSkill = 3,
    // Removed and Remove are separate values, 4 and 6, while TechniqueEquipSub::Remove is 4 as
    // well.
    Removed = 4,
    SpendPoint = 5,
    Remove = 6,
    Lock = 7,
};

enum class TechniqueEquipSub : uint8_t
{
    Added = 1,
    Raise = 2,
    Lower = 3,
    Remove = 4,
    Stance = 5,
};
