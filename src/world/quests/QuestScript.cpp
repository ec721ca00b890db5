/*
 * Runs a quest's script in a Lua state of its own, with limits on memory, processor time and
 * library functions. Run executes the file, which defines the script's functions; Declare then
 * calls msinfo_<id> in the same state, so it has to come second. While it does, the sandbox points
 * to the MsInfo, and functions such as title and requestitem write into it. An error in a script
 * unwinds to the protected call in RunChunk, which logs it.
 */
#include "world/quests/QuestScript.h"

#include "base/Log.h"
#include "data/TableMgr.h"
#include "world/player/MyPlayer.h"
#include "world/quests/MsInfo.h"

#include <fmt/format.h>
#include <lua.hpp>

#include <algorithm>
#include <cstdlib>
#include <ctime>

// The state that a script runs in.
struct QuestSandbox
{
    QuestSandbox();
    // Lua keeps this object's address as its allocator's data, so the object can't be copied.
    QuestSandbox(const QuestSandbox&) = delete;
    QuestSandbox& operator=(const QuestSandbox&) = delete;
    ~QuestSandbox() { lua_close(lua); }

    // The bytes that Lua holds now. It must be declared before lua, whose initializer already
    // allocates through Allocate and counts here.
    size_t memory = 0;
    // Set once, so the file and the later call of its function share one allowance of time.
    std::clock_t start = std::clock();
    MsInfo* quest = nullptr;  // while it is being declared
    lua_State* lua;
};

namespace
{
constexpr size_t kMostMemory = 8 << 20;
constexpr std::clock_t kMostTime = CLOCKS_PER_SEC / 4;  // of the processor
constexpr int kInstructionsBetweenChecks = 1000;
// Requests and rewards together.
constexpr size_t kMostEntries = 100;

// Matching goes one call deeper for each item of a pattern.
constexpr size_t kLongestPattern = 1000;
// Nothing looks at the time within one call of the library.
constexpr lua_Number kMostRepetitions = 1 << 20;
constexpr size_t kLongestSortedTable = 10000;

// They load code, or leave something to run that nobody could stop.
constexpr const char* kForbidden[] = {"coroutine",  "dofile",   "load",  "loadfile",
                                      "loadstring", "newproxy", "xpcall"};
constexpr const char* kClockFunctions[] = {"clock", "date", "difftime", "time"};

// The allocator's data is the sandbox, which gives the C functions and the hook their way from a
// lua_State back to it.
QuestSandbox& SandboxOf(lua_State* lua)
{
    void* sandbox = nullptr;
    lua_getallocf(lua, &sandbox);
    return *static_cast<QuestSandbox*>(sandbox);
}

// Lua's allocator: a size of 0 frees the block, and other sizes create or resize it. Null makes
// Lua raise a memory error, which ends the script like any other error.
void* Allocate(void* sandbox, void* block, size_t oldSize, size_t newSize)
{
    size_t& memory = static_cast<QuestSandbox*>(sandbox)->memory;
    if (newSize > oldSize && memory + newSize - oldSize > kMostMemory)
        return nullptr;

    void* moved = nullptr;
    if (newSize == 0)
        std::free(block);
    else if (moved = std::realloc(block, newSize); !moved)
        return nullptr;
    // Also right when a block shrinks, as unsigned numbers wrap: with 100 bytes held, going from
    // 40 to 10 leaves 70. A failed call has returned before this, so it does not change the count.
    memory += newSize - oldSize;
    return moved;
}

// The hook that stops a script after a quarter of a second of processor time. Time spent waiting
// does not count.
void CheckTime(lua_State* lua, lua_Debug*)
{
    if (std::clock() - SandboxOf(lua).start < kMostTime)
        return;
    // From now on at each instruction, or a loop round a call that catches errors would go on.
    lua_sethook(lua, CheckTime, LUA_MASKCALL | LUA_MASKCOUNT, 1);
    luaL_error(lua, "takes too long");
}

// ---- The functions of a script. A wrong argument leaves them by longjmp, so they read all arguments before
// they make anything that has a destructor.

int32_t CheckNumber(lua_State* lua, int argument)
{
    return static_cast<int32_t>(luaL_checkinteger(lua, argument));
}

// Scripts count from 1.
int32_t CheckIndex(lua_State* lua, int argument)
{
    // 1 becomes 0 and 10 becomes 9; 0 and negative numbers become 0 too. There is no upper limit
    // here, since MsInfo::ValueAt answers for an index that is too large.
    return std::max(CheckNumber(lua, argument), 1) - 1;
}

// The quest that is being declared; null while the file itself runs.
MsInfo* QuestOf(lua_State* lua)
{
    // The limit is checked before something is added, so the 100th entry still goes in. After
    // that, whichever function asks for the quest ends the script, even title or getdata.
    MsInfo* quest = SandboxOf(lua).quest;
    if (quest && quest->requests.size() + quest->rewards.size() >= kMostEntries)
        luaL_error(lua, "declares too much");
    return quest;
}

// One function for the three texts, chosen by the member pointer. While the file itself runs there
// is no quest, and the text is checked but dropped.
template <std::string MsInfo::*text>
int SetText(lua_State* lua)
{
    MsInfo* quest = QuestOf(lua);
    size_t size = 0;
    const char* value = luaL_checklstring(lua, 1, &size);
    if (quest)
        (quest->*text).assign(value, size);
    return 0;
}

int RequestItem(lua_State* lua)
{
    // The script gives the item before the count.
    const int32_t itemId = CheckNumber(lua, 1);
    const int32_t count = CheckNumber(lua, 2);
    if (MsInfo* quest = QuestOf(lua))
        quest->requests.push_back({.kind = QuestRequest::Kind::Item, .count = count, .itemId = itemId});
    return 0;
}

int RequestKill(lua_State* lua)
{
    // The text belongs to Lua and lasts while it is on the stack; push_back copies it into the
    // request.
    const char* name = luaL_checkstring(lua, 1);
    const int32_t count = CheckNumber(lua, 2);
    const int32_t index = CheckIndex(lua, 3);
    if (MsInfo* quest = QuestOf(lua))
        quest->requests.push_back(
            {.kind = QuestRequest::Kind::Kill, .count = count, .valueIndex = index, .name = name});
    return 0;
}

int RequestConversation(lua_State* lua)
{
    const int32_t index = CheckIndex(lua, 1);
    if (MsInfo* quest = QuestOf(lua))
        quest->requests.push_back({.kind = QuestRequest::Kind::Talk, .valueIndex = index});
    return 0;
}

int RequestTime(lua_State* lua)
{
    // Here the index comes first, whereas requestkill has it last.
    const int32_t index = CheckIndex(lua, 1);
    const int32_t seconds = CheckNumber(lua, 2);
    if (MsInfo* quest = QuestOf(lua))
        quest->requests.push_back({.kind = QuestRequest::Kind::Time, .count = seconds, .valueIndex = index});
    return 0;
}

// An item has one argument more, in the middle: rewarditem(1, 500, 2) is two of item 500 in group
// 1, while rewardgold(1, 500) is an amount of 500 in group 1.
template <QuestReward::Kind kind>
int Reward(lua_State* lua)
{
    const int32_t group = CheckNumber(lua, 1);
    const bool isItem = kind == QuestReward::Kind::Item;
    const int32_t itemId = isItem ? CheckNumber(lua, 2) : 0;
    const int32_t amount = CheckNumber(lua, isItem ? 3 : 2);
    if (MsInfo* quest = QuestOf(lua))
        quest->rewards.push_back({kind, group, amount, itemId});
    return 0;
}

// getdata(1) reads values[0]. It gives 0 while the file itself runs, so a script has to ask from
// within its msinfo function.
int GetData(lua_State* lua)
{
    const int32_t index = CheckIndex(lua, 1);
    const MsInfo* quest = QuestOf(lua);
    lua_pushnumber(lua, quest ? quest->ValueAt(index) : 0);
    return 1;
}

// The lambda is a template argument because Lua takes a plain function pointer, which can't carry
// a capture. g_pMyPlayer must be set when a script calls one of these.
template <auto value>
int OfPlayer(lua_State* lua)
{
    lua_pushinteger(lua, value(*g_pMyPlayer));
    return 1;
}

int GetString(lua_State* lua)
{
    const QuestStringRow* row = g_pTableMgr->questStrings.Find(CheckNumber(lua, 1));
    // No result reaches the script as nil.
    if (!row)
        return 0;
    lua_pushlstring(lua, row->text.data(), row->text.size());
    return 1;
}

constexpr luaL_Reg kFunctions[] = {
    {"group", SetText<&MsInfo::group>},
    {"title", SetText<&MsInfo::title>},
    {"scenario", SetText<&MsInfo::scenario>},
    {"requestitem", RequestItem},
    {"requestkill", RequestKill},
    {"requestconversation", RequestConversation},
    {"requesttime", RequestTime},
    {"rewardgold", Reward<QuestReward::Kind::Money>},
    {"rewardexp", Reward<QuestReward::Kind::Experience>},
    {"rewarditem", Reward<QuestReward::Kind::Item>},
    {"getdata", GetData},
    {"getlevel", OfPlayer<[](const CMyPlayer& me) { return me.GetLevel(); }>},
    {"getclass", OfPlayer<[](const CMyPlayer& me) { return me.m_iClass; }>},
    {"getjob", OfPlayer<[](const CMyPlayer& me) { return me.m_iJob; }>},
    {"getzone", OfPlayer<[](const CMyPlayer& me) { return me.GetZoneId(); }>},
    {"getstring", GetString},
};

// ---- What else a script has

// Goes on with the library's own function, which a guard has taken the place of.
int CallGuarded(lua_State* lua)
{
    // The upvalue is the library's function. It is put below the arguments, so with three of them
    // the top is 4 and 3 are passed on. The call consumes them all, and what is then on the stack
    // is the results.
    lua_pushvalue(lua, lua_upvalueindex(1));
    lua_insert(lua, 1);
    lua_call(lua, lua_gettop(lua) - 1, LUA_MULTRET);
    return lua_gettop(lua);
}

// In the functions guarded with this, the pattern is argument 2.
int MatchPattern(lua_State* lua)
{
    if (lua_objlen(lua, 2) > kLongestPattern)
        return luaL_argerror(lua, 2, "pattern too long");
    return CallGuarded(lua);
}

// The memory limit is no substitute, as repeating an empty text takes no memory. What is not a
// number counts as 0 here and is left to the library's own check.
int RepeatText(lua_State* lua)
{
    if (lua_tonumber(lua, 2) > kMostRepetitions)
        return luaL_argerror(lua, 2, "too many repetitions");
    return CallGuarded(lua);
}

// Without a comparison function of the script's, sorting runs no Lua instructions at which the
// hook could look at the time.
int SortTable(lua_State* lua)
{
    if (lua_objlen(lua, 1) > kLongestSortedTable)
        return luaL_argerror(lua, 1, "table too long");
    return CallGuarded(lua);
}

// In the library on top of the stack.
void Guard(lua_State* lua, const char* name, lua_CFunction guard)
{
    // The closure takes the original off the stack as its upvalue and is stored under the same
    // name, so the library is on top again afterwards.
    lua_getfield(lua, -1, name);
    lua_pushcclosure(lua, guard, 1);
    lua_setfield(lua, -2, name);
}

// Of the system's library a script has the time alone.
void OpenClock(lua_State* lua)
{
    // Opens the whole library, then puts a new table in place of the global one with just the
    // clock functions copied into it. Those for files and processes are not carried over.
    lua_pushcfunction(lua, luaopen_os);
    lua_pushstring(lua, LUA_OSLIBNAME);
    lua_call(lua, 1, 0);
    lua_getglobal(lua, LUA_OSLIBNAME);
    lua_newtable(lua);
    for (const char* name : kClockFunctions)
    {
        lua_getfield(lua, -2, name);
        lua_setfield(lua, -2, name);
    }
    lua_setglobal(lua, LUA_OSLIBNAME);
    lua_pop(lua, 1);
}

int OpenLibraries(lua_State* lua)
{
    constexpr luaL_Reg kLibraries[] = {{"", luaopen_base},
                                       {LUA_TABLIBNAME, luaopen_table},
                                       {LUA_STRLIBNAME, luaopen_string},
                                       {LUA_MATHLIBNAME, luaopen_math}};
    for (const luaL_Reg& library : kLibraries)
    {
        lua_pushcfunction(lua, library.func);
        lua_pushstring(lua, library.name);
        lua_call(lua, 1, 0);
    }
    OpenClock(lua);
    // Has to follow the opening of the libraries, which would define these names again.
    for (const char* name : kForbidden)
    {
        lua_pushnil(lua);
        lua_setglobal(lua, name);
    }
    // The guards go into the string table itself, because a method call such as text:find() looks
    // there too.
    lua_getglobal(lua, LUA_STRLIBNAME);
    for (const char* name : {"find", "gfind", "gmatch", "gsub", "match"})
        Guard(lua, name, MatchPattern);
    Guard(lua, "rep", RepeatText);
    lua_getglobal(lua, LUA_TABLIBNAME);
    Guard(lua, "sort", SortTable);
    for (const luaL_Reg& function : kFunctions)
        lua_register(lua, function.name, function.func);
    return 0;
}
}  // namespace

QuestSandbox::QuestSandbox() : lua(lua_newstate(Allocate, this))
{
    // The protected call catches an error while the libraries open, such as running out of memory;
    // outside one, Lua would end the process.
    lua_cpcall(lua, OpenLibraries, nullptr);
    // Calls are checked as well as every thousandth instruction, so a script that mostly calls
    // functions is noticed sooner.
    lua_sethook(lua, CheckTime, LUA_MASKCALL | LUA_MASKCOUNT, kInstructionsBetweenChecks);
}

// ---- One run

QuestScript::QuestScript(int32_t questId) : m_questId(questId), m_sandbox(std::make_unique<QuestSandbox>()) {}

// Defined here because unique_ptr needs the complete QuestSandbox to delete it, and the header
// merely declares that type.
QuestScript::~QuestScript() = default;

bool QuestScript::Run(std::string_view source)
{
    // The first byte alone makes luaL_loadbuffer take a chunk for bytecode. An empty file passes
    // and runs; Declare then fails, as there is no function to call.
    if (source.starts_with(LUA_SIGNATURE[0]))
    {
        WriteLog("Quest {}: the script is compiled", m_questId);
        return false;
    }
    return RunChunk(source, 0);
}

void QuestScript::Declare(MsInfo& quest)
{
    // Set for this one call. With the pointer null again, what runs afterwards can't write into
    // the quest.
    m_sandbox->quest = &quest;
    RunChunk(fmt::format("msinfo_{}()", m_questId), 0);
    m_sandbox->quest = nullptr;

    // The script names the quest before it in the global variable previously. It is read after
    // both the file and the function have run, so either may set it, and even if the function
    // failed. Nil or a text, also one made of digits, gives 0.
    const bool known = RunChunk("return previously", 1) && lua_type(m_sandbox->lua, -1) == LUA_TNUMBER;
    quest.previous = known ? static_cast<int32_t>(lua_tointeger(m_sandbox->lua, -1)) : 0;
}

bool QuestScript::RunChunk(std::string_view chunk, int results)
{
    lua_State* lua = m_sandbox->lua;
    // The equals sign has Lua show the name as it stands in its messages, instead of quoting the
    // chunk.
    const std::string name = fmt::format("=msinfo_{}.lua", m_questId);
    // Loading and running both leave their error value on top of the stack, so one report serves
    // for syntax errors and for failures at run time.
    if (luaL_loadbuffer(lua, chunk.data(), chunk.size(), name.c_str()) == 0 &&
        lua_pcall(lua, 0, results, 0) == 0)
        return true;

    // An error can be any value, and to turn one into text could fail in its turn.
    const bool isText = lua_type(lua, -1) == LUA_TSTRING;
    WriteLog("Quest {}: {}", m_questId, isText ? lua_tostring(lua, -1) : "the script has failed");
    return false;
}
