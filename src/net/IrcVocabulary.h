#pragma once

#include <string_view>

// What can be asked of the messenger's server. The numbers are those of the events that answer, where there
// is one.
enum class IrcRequest
{
    Connect = 1000,      // name, number: the server's address and port
    ConnectById = 1001,  // the same, to log in by ID
    ReconnectLater = 1002,
    LogIn = 1010,      // name
    LogInById = 1011,  // name
    Quit = 1030,
    EndOtherClient = 1031,
    SetReplyPrefix = 1032,  // text
    KeepAlive = 1040,

    GetAllLists = 2010,
    AddFriend = 2020,          // name, number: its group
    AddFriendWithText = 2021,  // and a text
    DeleteFriend = 2030,
    DeleteAllFriends = 2031,
    GetFriendsByGroup = 2034,
    GetFriends = 2035,
    GetFriendRequests = 2036,
    DeclineFriend = 2037,
    AcceptFriend = 2038,
    AddGroup = 2040,
    DeleteGroup = 2050,
    GetGroups = 2055,
    Block = 2060,
    Unblock = 2070,
    GetBlocked = 2075,
    Ignore = 2080,
    StopIgnoring = 2090,
    GetIgnored = 2095,
    RenameGroup = 2100,  // name, text: the new one
    MoveFriend = 2110,   // name, number: its new group
    SetArea = 2120,
    SetData = 2130,
    SetInfo = 2140,
    GetAreas = 2150,  // name: one or more, joined by commas
    GetData = 2160,
    GetInfo = 2170,

    Join = 2190,
    Leave = 2200,
    Invite = 2210,
    Tell = 2300,  // target, text
    SaveMessage = 2310,
    Reply = 2350,  // Tell with the reply prefix
    Say = 2400,    // room, text

    SendMemo = 8001,
    GetSentMemos = 8011,
    GetReceivedMemos = 8021,
    GetSentMemo = 8031,
    GetReceivedMemo = 8041,
    DeleteSentMemo = 8051,
    DeleteReceivedMemo = 8061,
    MarkMemoRead = 8071,
};

struct IrcArgs
{
    std::string_view name{};
    std::string_view target{};
    std::string_view room{};  // without its '#'
    std::string_view text{};
    int number = 0;
};

enum class IrcEvent
{
    Undelivered = -5009,  // target, text
    NoUserNames = -1031,
    InvalidInfoFlag = -1030,
    NoInfoFlag = -1032,
    NotConnecting = -1004,  // an attempt could not be begun

    Error = 5000,
    Connected = 5010,
    ConnectedById = 5011,
    LoggedIn = 5020,  // or refused, with an error
    LoggedInById = 5021,
    OtherClientEnded = 5031,
    ReplyPrefixSet = 5032,

    AllLists = 6010,
    FriendAdded = 6020,
    FriendDeleted = 6030,
    AllFriendsDeleted = 6031,
    Friends = 6035,
    NoFriends = 6036,
    FriendsByGroup = 6037,
    FriendRequest = 6038,
    FriendAccepted = 6039,
    GroupAdded = 6040,
    GroupDeleted = 6050,
    Groups = 6055,
    NoGroups = 6056,
    Blocked = 6060,
    Unblocked = 6070,
    BlockedNames = 6075,
    NoBlockedNames = 6076,
    Ignored = 6080,
    IgnoringStopped = 6090,
    IgnoredNames = 6095,
    NoIgnoredNames = 6096,
    GroupRenamed = 6100,
    FriendMoved = 6110,
    AreaSet = 6120,
    DataSet = 6130,
    Areas = 6150,
    Data = 6160,
    Joined = 6190,   // name, room
    Left = 6200,     // name, room; without a room the whole server
    Invited = 6235,  // name, room
    Members = 6250,  // room, text: the names
    TellFailed = 6300,
    MessageSaved = 6310,
    Told = 6500,  // name, text
    Said = 6600,  // name, room, text
    FriendOnline = 6700,
    FriendOffline = 6800,
    EndedByOtherClient = 6900,
    ConnectionClosed = 7000,

    MemoSent = 8002,
    MemoArrived = 8003,
    SentMemos = 8012,
    ReceivedMemos = 8022,
    SentMemo = 8032,
    ReceivedMemo = 8042,
    SentMemoDeleted = 8052,
    ReceivedMemoDeleted = 8062,
    MemoRead = 8072,
};

enum class IrcError
{
    None = 0,
    NoSuchUser = -1002,
    NotConnected = -1004,
    CommandRejected = -1005,
    AlreadyConnected = -1010,
    NameInUse = -1011,
    NameUnavailable = -1012,
    NoService = -1013,
    Query = -1020,
    NotFound = -1021,
    FriendExists = -1022,
    GroupExists = -1023,
    BlockedExists = -1024,
    IgnoredExists = -1025,
    NoSuchFriend = -1026,
    NoSuchGroup = -1027,
    NoSuchBlocked = -1028,
    NoSuchIgnored = -1029,
    InvalidInfoFlag = -1030,
    NoUserNames = -1031,
    NoInfoFlag = -1032,
    TooManyFriends = -1033,
    OtherHasTooManyFriends = -1034,
    AlreadyInRoom = -1050,
    NotInRoom = -1060,
    NoSuchRoom = -1070,
    SendFailed = -5000,
    ConnectFailed = -5008,
    WrongDeleteKey = -5010,
    NoDeleteKey = -5011,
};

// What an event tells. The texts last as long as the call.
struct IrcNews
{
    IrcError error = IrcError::None;
    std::string_view name{};
    std::string_view room{};  // without its '#'
    std::string_view text{};
};
