/*
 * Writes small Lua scripts for quests, has them loaded directly or by server packets, and checks
 * the records in g_pMsInfoMgr and the windows that show them. All tests but the last build a
 * TestWorld before they use the managers. In packets that begin with 57 40, a four-byte quest id
 * and a two-byte state follow, then up to 40 bytes of values that scripts read through getdata.
 * State 1 accepts a quest, 2 finishes it, 3 offers it and 0 removes it.
 */
#include "base/Clock.h"
#include "platform/Files.h"
#include "settings/Account.h"
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIManager.h"
#include "ui/J8UIString.h"
#include "windows/quest/UIQuestHelper.h"
#include "windows/quest/UIRequest.h"
#include "windows/shell/UIHandler.h"
#include "world/ServerClock.h"
#include "world/characters/HumanEntity.h"
#include "world/player/MyPlayer.h"
#include "world/quests/MsInfoMgr.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace
{
using testing::ElementsAre;
using testing::IsEmpty;

// The text in before runs when the file is loaded, body only when the function is called, so a
// test can make either stage fail. A failed ASSERT in here leaves this helper but not the test
// that called it.
void WriteScript(int id, const std::string& body, const std::string& before = "")
{
    ASSERT_TRUE(platform::SaveFile(fmt::format("quest\\msinfo_{}.lua", id),
                                   fmt::format("{}\nfunction msinfo_{}()\n{}\nend", before, id, body)));
}

TEST(Quests, AScriptDeclaresItsQuestFromWhatTheServerKeeps)
{
    TestWorld world;
    WriteScript(50, R"(
        group("Quests") title(getstring(2)) scenario(getlevel() .. " " .. getclass() .. " " .. getzone())
        requestkill("Wolf", 3, 1) requestitem(4001, 2) requesttime(0, 600) requestconversation(4)
        rewardgold(1, 500) rewardexp(1, getdata(3)) rewarditem(2, 3001, getdata(11) + 5))");
    // getdata counts from 1, so getdata(3) is the largest 32-bit value. It must get through the
    // script's numbers without stopping it.
    const QuestValues values{2, 0, 4294967295, 1003};
    const MsInfo* quest = g_pMsInfoMgr->Load(50, &values);
    ASSERT_TRUE(quest);
    EXPECT_EQ(quest->title, "Grey Wolf");
    EXPECT_EQ(quest->scenario, "10 53 2");

    const auto requestOf = [](const QuestRequest& request) {
        return std::tuple(request.kind, request.count, request.itemId, request.valueIndex, request.name);
    };
    using Request = QuestRequest::Kind;
    // Scripts count values from 1 and the record from 0: the 1 given for the wolf becomes index 0,
    // and the 4 of the conversation becomes 3.
    EXPECT_EQ(requestOf(quest->requests.at(0)), std::tuple(Request::Kill, 3, 0, 0, "Wolf"));
    EXPECT_EQ(requestOf(quest->requests.at(1)), std::tuple(Request::Item, 2, 4001, 0, ""));
    EXPECT_EQ(requestOf(quest->requests.at(2)), std::tuple(Request::Time, 600, 0, 0, ""));
    EXPECT_EQ(requestOf(quest->requests.at(3)), std::tuple(Request::Talk, 0, 0, 3, ""));
    EXPECT_EQ(quest->rewards.at(0).amount, 500);
    // getdata(11) lies past the values and gives 0, so 0 + 5 is left.
    EXPECT_EQ(quest->rewards.at(2).amount, 5);

    // Loading it again keeps the record and its kind.
    g_pMsInfoMgr->Find(50)->kind = QuestKind::Running;
    // The same object is filled again, so pointers to it stay good. Its requests are replaced and
    // not added to, which would make eight.
    EXPECT_EQ(g_pMsInfoMgr->Load(50), quest);
    EXPECT_EQ(quest->requests.size(), 4u);
    EXPECT_EQ(quest->kind, QuestKind::Running);
}

TEST(Quests, WhatIsToBeFetchedIsCountedInTheBag)
{
    TestWorld world;
    WriteScript(55, "title('Pelts') requestitem(4001, 2)");
    ASSERT_TRUE(g_pMsInfoMgr->Load(55));
    CUIQuestHelper& helper = *g_pUIHandler->GetUIQuestHelper();
    helper.AddQuest(55, false);
    helper.SetVisible(true);
    // The count goes up past the need and back to nothing, so the row has to follow both ways.
    // Five pelts show as 2 / 2.
    for (const int count : {1, 5, 0})
    {
        g_pMyPlayer->UpdateInvenItem(ItemAt(11, sample_item::kPelt, count));
        // The helper gets a frame to take up the change in the bag.
        world.Frames();
        std::vector<std::string> shown;
        // The rows sit two levels down: the helper holds request parts, and these hold the texts.
        for (const CJ8UIBase* part : helper.GetChildren())
            if (dynamic_cast<const CUIRequest*>(part))
                for (const CJ8UIBase* row : part->GetChildren())
                    if (const auto* text = dynamic_cast<const CJ8UIString*>(row))
                        shown.push_back(text->GetString());
        EXPECT_THAT(shown, testing::Contains(fmt::format("{} / 2", std::min(count, 2))));
    }
}

TEST(Quests, WhatAQuestFollowsIsFinished)
{
    TestWorld world;
    // The three scripts form a ring, 51 after 52 after 53 after 51, so following it back has to
    // stop by itself. The 53.9 is cut to 53.
    WriteScript(51, "previously = 52");
    WriteScript(52, "previously = 53.9 title('Second')");
    WriteScript(53, "previously = 51");
    WriteScript(54, "title('On its own')");
    ASSERT_TRUE(g_pMsInfoMgr->Load(51));
    EXPECT_EQ(g_pMsInfoMgr->Find(52)->kind, QuestKind::Finished);
    EXPECT_EQ(g_pMsInfoMgr->Find(53)->kind, QuestKind::Finished);
    EXPECT_EQ(g_pMsInfoMgr->Load(54)->previous, 0);  // nothing is left of another's script
    // The quest loaded last stands at index 0, and an index equal to the count gives null.
    EXPECT_EQ(g_pMsInfoMgr->GetAt(0)->id, 54);
    EXPECT_EQ(g_pMsInfoMgr->GetAt(g_pMsInfoMgr->Count()), nullptr);
}

TEST(Quests, ARepeatedQuestIsNotEndedByTheOneThatFollowsIt)
{
    TestWorld world;
    WriteScript(55, "title('First')");
    // Here previously is set when the file loads, not inside the function; both places are read.
    WriteScript(56, "title('Second')", "previously = 55");
    const struct
    {
        const char* news;
        QuestKind first;
    } kSteps[] = {
        {"37000000 0100", QuestKind::Accepted}, {"38000000 0100", QuestKind::Finished},
        {"37000000 0100", QuestKind::Accepted}, {"38000000 0100", QuestKind::Accepted},
        {"38000000 0000", QuestKind::Accepted}, {"37000000 0300", QuestKind::Offered},
        {"38000000 0200", QuestKind::Offered},
    };
    for (const auto& step : kSteps)
    {
        world.Receive(std::string("57 40 ") + step.news + HexZeros(40));
        EXPECT_EQ(g_pMsInfoMgr->Find(55)->kind, step.first) << step.news;
    }
}

TEST(Quests, ABrokenScriptIsStoppedAndTheOthersGoOn)
{
    // Some of these catch the error meant to stop them, and some spend their time or memory inside
    // a single library call. Others go too deep, pass wrong types or reach for functions a quest
    // may not use. Each has to end with an error and not hang the test.
    const struct
    {
        const char* name;
        std::string body;
    } kScripts[] = {
        {"endless loop", "while true do end"},
        {"endless loop that catches errors", "while true do pcall(function() while true do end end) end"},
        {"endless loop in an error's handler", "xpcall(error, function() while true do end end)"},
        {"endless sorting", "local t = {} for i = 1, 9999 do t[i] = -i end while true do table.sort(t) end"},
        {"endless repetition of nothing", "(''):rep(1e9)"},
        {"endless text", "local s = 'x' while true do s = s .. s end"},
        {"long text", "('x'):rep(1e9)"},
        {"deep recursion", "local function f() return 1 + f() end f()"},
        {"deep recursion through errors", "local function f() pcall(f) error(f) end f()"},
        {"long pattern", "('a'):rep(1e6):find(('a?'):rep(1e6))"},
        {"endless requests", "while true do requestitem(1, 1) end"},
        {"wrong types", "requestkill({}, 'x')"},
        {"system calls", "os.execute('true')"},
        {"files", "io.open('Server.ini')"},
        {"other code", "loadstring('')()"},
        {"an error that cannot be read", "error(setmetatable({}, {__tostring = error}))"},
        {"globals that fail", "setmetatable(_G, {__index = function() error('x') end}) local a = nothing"},
    };

    TestWorld world;
    for (const auto& script : kScripts)
    {
        SCOPED_TRACE(script.name);
        world.Log().Clear();
        // The second title is reached only if the body runs through, so a title of Broken shows
        // that the script stopped there and that what it had declared is kept.
        WriteScript(60, "title('Broken') " + script.body + " title('Whole')");
        const MsInfo* quest = g_pMsInfoMgr->Load(60);
        ASSERT_TRUE(quest);
        EXPECT_EQ(quest->title, "Broken");
        // The endless requests must not fill the record without bound; at most 100 are kept.
        EXPECT_LE(quest->requests.size(), 100u);
        EXPECT_TRUE(world.Log().Contains("Quest 60"));
    }

    // One whose file itself fails leaves the quest as it was.
    for (const std::string before : {"title('Early') error('x')", "while true do end", "function"})
    {
        WriteScript(60, "", before);
        EXPECT_EQ(g_pMsInfoMgr->Load(60), nullptr);
    }
    // These bytes open a precompiled Lua chunk, which is refused like a broken text.
    ASSERT_TRUE(platform::SaveFile("quest\\msinfo_60.lua", std::string("\x1bLua")));
    EXPECT_EQ(g_pMsInfoMgr->Load(60), nullptr);
    EXPECT_EQ(g_pMsInfoMgr->Load(61), nullptr);
    EXPECT_EQ(g_pMsInfoMgr->Find(60)->title, "Broken");
    // After all these failures another quest still loads. Its script is not written in this test.
    EXPECT_TRUE(g_pMsInfoMgr->Load(1));
}

TEST(Quests, AnNpcsMarkOutlastsTheNpc)
{
    TestWorld world;
    // 274E is 20007 and EA030000 is 1002. The mark arrives before the NPC exists and is kept by
    // both ids.
    world.Receive("31 03 274E 04 EA030000");
    EXPECT_EQ(world.AddNpc(20007, 1002, TestWorld::Near(2, 0), kNoCamp).GetQuestMark(), 0);
    EXPECT_EQ(g_pMsInfoMgr->GetQuestMark(20007, 1002), 4);
    world.Receive("31 03 274E 02 EA030000");
    // A 2 that meets the standing 4 clears it to 0. The same news again finds no mark and is kept
    // as 2.
    EXPECT_EQ(g_pMsInfoMgr->GetQuestMark(20007, 1002), 0);
    world.Receive("31 03 274E 02 EA030000");
    EXPECT_EQ(g_pMsInfoMgr->GetQuestMark(20007, 1002), 2);
}

TEST(Quests, TheHelperFollowsTheServerAndRemembersIt)
{
    // 80 digits are 40 bytes, ten values of zero.
    const std::string kNone(80, '0');
    TestWorld world;
    CUIQuestHelper& helper = *g_pUIHandler->GetUIQuestHelper();
    // A file that is not there reads as empty, so the comparison fails instead of the read.
    const auto saved = [] { return platform::ReadFile(UserFilePath("questHelper.ini")).value_or(Bytes{}); };
    const auto titles = [&] {
        std::vector<std::string> texts;
        // The window's title and the quests' titles share one id, so the first match has to be
        // dropped afterwards.
        for (const CJ8UIBase* child : helper.GetChildren())
            if (const auto* text = dynamic_cast<const CJ8UIString*>(child);
                text && text->GetID() == "string_0")
                texts.push_back(text->GetString());
        texts.erase(texts.begin());  // the window's own
        return texts;
    };
    for (const int id : {7, 3})
        WriteScript(id, "title('Step ' .. getdata(1))");
    WriteScript(9, "title('Quest')", "previously = 3");

    world.Receive("57 40 07000000 0100" + kNone);
    world.Receive("57 40 03000000 0100" + kNone);
    EXPECT_TRUE(helper.IsVisible());
    // The file holds a count and then the ids, each in four bytes with the lowest first. Here that
    // is 2, then 7 and 3 in the order they were accepted.
    EXPECT_THAT(saved(), ElementsAre(2, 0, 0, 0, 7, 0, 0, 0, 3, 0, 0, 0));
    world.Receive("57 40 07000000 0200");
    EXPECT_FALSE(helper.IsTracked(7));
    EXPECT_EQ(g_pMsInfoMgr->Find(7)->kind, QuestKind::Finished);
    world.Receive("57 40 03000000 0000");
    EXPECT_EQ(g_pMsInfoMgr->Find(3), nullptr);
    EXPECT_FALSE(helper.IsVisible());
    // Quests no longer followed stay in the file, behind those that are. When 7 was finished, 3
    // moved ahead of it.
    EXPECT_THAT(saved(), ElementsAre(2, 0, 0, 0, 3, 0, 0, 0, 7, 0, 0, 0)) << "others may be at them";

    // One that is only offered has no tick in the book to be rid of it: given up, or another character's.
    world.Receive("57 40 03000000 0100" + kNone);
    EXPECT_TRUE(helper.IsTracked(3));
    world.Receive("57 40 03000000 0300");
    EXPECT_FALSE(helper.IsTracked(3));
    // Puts 3 alone into the file while it is only on offer. Loading must not start to follow it,
    // yet its id stays for later.
    ASSERT_TRUE(platform::SaveFile(UserFilePath("questHelper.ini"), Bytes{1, 0, 0, 0, 3, 0, 0, 0}));
    helper.LoadFile();
    EXPECT_FALSE(helper.IsTracked(3));
    world.Receive("57 40 07000000 0000");
    world.Receive("57 40 07000000 0100" + kNone);
    EXPECT_THAT(saved(), ElementsAre(2, 0, 0, 0, 7, 0, 0, 0, 3, 0, 0, 0));
    // Unlike the server's news, this removal takes the id out of the file too.
    helper.RemoveQuest(7, true);
    EXPECT_THAT(saved(), ElementsAre(1, 0, 0, 0, 3, 0, 0, 0));
    world.Receive("57 40 03000000 0100" + kNone);
    EXPECT_TRUE(helper.IsTracked(3)) << "what was on offer is accepted";

    // Its title may go with what has been done, and a quest that follows it ends it.
    world.Receive("57 40 03000000 0000");
    world.Receive("57 40 03000000 0100" + kNone);
    // The first byte of the values becomes 2 and the length stays the same. getdata(1) then gives
    // 2, and the title changes in place without a second entry.
    world.Receive("57 40 03000000 0100 02" + kNone.substr(2));
    EXPECT_THAT(titles(), ElementsAre("Step 2"));
    // Script 9 names 3 as the quest before it, so accepting 9 finishes 3 and takes it off the
    // list.
    world.Receive("57 40 09000000 0100" + kNone);
    EXPECT_THAT(titles(), ElementsAre("Quest"));

    // A new one joins the others in the folded list.
    world.Click("OnOff");
    WriteScript(10, "title('Next')");
    world.Receive("57 40 0A000000 0100" + kNone);
    EXPECT_THAT(titles(), ElementsAre("Quest", "Next"));
    // The new entry is in the list but hidden, since the list is folded.
    EXPECT_FALSE(helper.GetChildren().back()->IsVisible());
}

// What quest 8 asks for.
struct Requests : CUIRequest
{
    // Needs the manager that TestWorld sets up, so the world has to be made first. The layout is
    // loaded before any Refresh can fill its rows.
    Requests()
    {
        Init(g_pJ8UIManager);
        LoadFromFile(kLayoutFile);
        questId = 8;
    }

    // The text must match in full, and hidden rows do not count, as a row may keep text while it
    // is not shown.
    bool Shows(std::string_view text) const
    {
        return std::ranges::any_of(GetChildren(), [text](const CJ8UIBase* row) {
            const auto* label = dynamic_cast<const CJ8UIString*>(row);
            return label && label->IsVisible() && label->GetString() == text;
        });
    }
};

TEST(Quests, AQuestThatDoesNotRunShowsWhatItAsksForAndNoProgress)
{
    TestWorld world;
    WriteScript(8, "requestitem(1001, 3) requesttime(1, 600) requestconversation(2)");
    Requests requests;
    const struct
    {
        QuestKind kind;
        const char* count;
        const char* time;
    } kCases[] = {
        {QuestKind::Offered, "0 / 3", " 10:00"},
        {QuestKind::Running, "0 / 3", " 00:00"},
        {QuestKind::Finished, "3 / 3", " 10:00"},
    };
    world.Receive("72 01 01 0141 01 1700 0500 0700 0A00 0000 0000 0000 0A00 0000 0000");
    for (const auto& c : kCases)
    {
        // Loading again keeps the kind of the last round, so it is set afterwards and before
        // Refresh reads it.
        g_pMsInfoMgr->Load(8)->kind = c.kind;
        requests.Refresh();
        EXPECT_TRUE(requests.Shows(c.count));
        EXPECT_TRUE(requests.Shows(c.time)) << c.time;
        // Nobody has been named to talk to.
        EXPECT_EQ(requests.Shows("Null"), c.kind == QuestKind::Running);
    }
}

TEST(Quests, TheTimeLeftIsRightInAnotherTimeZoneToo)
{
    TestWorld world;
    WriteScript(8, "requesttime(1, 600)");
    Requests requests;
    MsInfo& quest = *g_pMsInfoMgr->Load(8);
    quest.kind = QuestKind::Running;
    // The first value is the start of the quest. 60 of its 600 seconds are gone, which leaves 540,
    // or 09:00.
    quest.values[0] = static_cast<uint32_t>(Clock::Now() - 60);

    for (const double hoursAhead : {0.0, 9.0, -3.5})
    {
        const std::time_t there = Clock::Now() + std::lround(hoursAhead * 3600);
        // gmtime keeps the time zone of the machine out of it; only hoursAhead moves the server's
        // clock. Its years count from 1900 and its months from 0, hence the additions below.
        const std::tm time = *std::gmtime(&there);
        g_ServerClock.Set(
            {time.tm_year + 1900, time.tm_mon + 1, time.tm_mday, time.tm_hour, time.tm_min, time.tm_sec});
        requests.Refresh();
        // The start is a count of seconds and the server's clock a local date, so taking one from
        // the other directly would be off by hoursAhead.
        EXPECT_TRUE(requests.Shows(" 09:00")) << hoursAhead;
    }
}

TEST(Quests, TheTimeLeftIsWrittenFromItsLargestPartOn)
{
    EXPECT_EQ(FormatRemainingTime(0), " 00:00");
    // 3725 is 3600 + 125, and 125 seconds are 02:05. Minutes and seconds are always written,
    // larger parts only when they are not zero.
    EXPECT_EQ(FormatRemainingTime(3725), " 1 hour 02:05");
    EXPECT_EQ(FormatRemainingTime(86400 + 3600 + 61), " 1 day 1 hour 01:01");
    // A year is taken as 365 days, so 366 leave one day. The hours are zero and left out, and a
    // text that begins with a year has no space in front.
    EXPECT_EQ(FormatRemainingTime(366 * 86400), "1 year 1 day 00:00");
}
}  // namespace
