// Files that have been cut short or corrupted, and a client that is killed while it writes one.

#include "base/CodePage.h"
#include "input/HotkeyMgr.h"
#include "net/EntryWait.h"
#include "platform/Files.h"
#include "procedures/GameProcMain.h"
#include "sandbox/server/Visit.h"
#include "settings/Account.h"
#include "settings/OptionMgr.h"
#include "tests/support/OnlineClient.h"
#include "world/CurrentZone.h"
#include "world/characters/LifeEntityMgr.h"

#include <gmock/gmock.h>
#include <sys/inotify.h>
#include <sys/ptrace.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <random>

namespace
{
namespace fs = std::filesystem;

// By their paths within the installation.
using Files = std::map<std::string, Bytes>;

// ---- Which files there are, and which are read

// Notes the files that are read in a folder, and in the folders that it has now.
class ReadWatcher
{
public:
    explicit ReadWatcher(const fs::path& root)
    {
        Watch(root, "");
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(root))
        {
            if (entry.is_directory())
                Watch(entry, entry.path().lexically_relative(root));
        }
    }
    ReadWatcher(const ReadWatcher&) = delete;
    ReadWatcher& operator=(const ReadWatcher&) = delete;
    ~ReadWatcher() { close(m_handle); }

    std::set<std::string> TakePaths()
    {
        std::set<std::string> paths;
        alignas(inotify_event) char buffer[4096];
        for (ssize_t size = 0; (size = read(m_handle, buffer, sizeof buffer)) > 0;)
        {
            for (const char* next = buffer; next < buffer + size;)
            {
                const auto* event = reinterpret_cast<const inotify_event*>(next);
                if (event->len > 0 && !(event->mask & IN_ISDIR))
                    paths.insert(m_folders[event->wd] / event->name);
                next += sizeof(inotify_event) + event->len;
            }
        }
        return paths;
    }

private:
    void Watch(const fs::path& folder, const fs::path& name)
    {
        m_folders[inotify_add_watch(m_handle, folder.c_str(), IN_ACCESS)] = name;
    }

    int m_handle = inotify_init1(IN_NONBLOCK);
    std::map<int, fs::path> m_folders;
};

// Its extension; but no two settings files are alike.
std::string KindOf(const fs::path& path)
{
    const std::string extension = cp949::ToLower(path.extension().string());
    return extension == ".ini" ? path.filename().string() : extension;
}

// ---- The road

// From the log-in into the valley, as far as the client lets a player get; true for all the way.
bool WalkTheRoad(OnlineClient& client)
{
    const auto isInWorld = [] {
        return g_bInMainGame && g_EntryWait.IsWorldShown() &&
               g_pLifeEntityMgr->Find(stand_in::Scene::kFirstNpc);
    };
    // Whose quest has a script.
    for (auto& [number, character] : client.server.account.characters)
        character.quests[1].state = stand_in::Quest::kRunning;
    if (!client.Start() || !client.LogIn() || !client.ChooseServer() || !client.EnterWorld() ||
        !client.RunUntil(isInWorld))
        return false;

    // The others are dressed, fade in and are drawn; the player hits one, and takes a few steps.
    const stand_in::Visit visit(client.server, client.server.Current());
    visit.Send(stand_in::Hit(stand_in::Scene::kFirstNpc, visit.Sid(), 1, 0, stand_in::kPlainBlow));
    client.KeyDown(platform::Key::W);
    for (int frame = 0; frame < 10; ++frame)
    {
        client.GetClock().Advance(0.1);
        client.Frames();
    }
    return client.IsRunning();
}

// What a first visit to the world shows of the installation.
struct Survey
{
    Files saved;
    Files victims;  // of each kind, the largest file that was read or saved
};

Survey MakeSurvey()
{
    OnlineClient client;
    const fs::path& root = client.Folder();
    ReadWatcher watcher(root);
    EXPECT_TRUE(WalkTheRoad(client));
    EXPECT_TRUE(g_HotkeyMgr.SaveFile(UserFilePath(kUserHotkeyFile)));
    client.Stop();
    const std::set<std::string> read = watcher.TakePaths();

    Survey survey;
    std::map<std::string, std::string> largest;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(root))
    {
        // The program and its log are there too, but are never read.
        const std::string path = entry.path().lexically_relative(root);
        if (!entry.is_regular_file() || !entry.path().has_extension() || path == "Log.txt")
            continue;

        // The others are still links to the sample's.
        const bool saved = entry.hard_link_count() == 1;
        if (saved)
            survey.saved[path] = platform::ReadFile(path).value();

        std::string& chosen = largest[KindOf(path)];
        if ((saved || read.contains(path)) &&
            (chosen.empty() || entry.file_size() > file_size(root / chosen)))
            chosen = path;
    }

    for (const auto& [kind, path] : largest)
    {
        if (path.empty())
            ADD_FAILURE() << "The road reads no file of the kind " << kind;
        else
            survey.victims[path] = platform::ReadFile(path).value();
    }
    return survey;
}

// ---- Damage

Bytes CutShort(Bytes contents)
{
    contents.resize(contents.size() / 2);
    return contents;
}

// Leaves the first tenth alone, so that the damage gets past the header's checks.
Bytes Corrupted(Bytes contents)
{
    std::minstd_rand random;
    const size_t first = contents.size() / 10;
    for (size_t left = 2 + contents.size() / 1000; left > 0; --left)
        contents[first + random() % (contents.size() - first)] ^= static_cast<uint8_t>(1 + random() % 255);
    return contents;
}

bool IsNamedIn(const std::vector<std::string>& lines, const fs::path& path)
{
    const std::string name = cp949::ToLower(path.filename().string());
    return std::ranges::any_of(
        lines, [&name](const std::string& line) { return cp949::ToLower(line).find(name) != line.npos; });
}

// Of these, whatever is left is as good as a shorter file.
bool HasNoEndToMiss(const fs::path& path)
{
    return std::set<fs::path>{".ini", ".qfw", ".EfDat", ".mp3", ".wav"}.contains(path.extension());
}

void ExpectToSurvive(const Files& saved, const std::string& path, const Bytes& damaged, bool failsItsLoad)
{
    OnlineClient client;
    for (const auto& [savedPath, contents] : saved.contains(path) ? saved : Files{})
        ASSERT_TRUE(platform::SaveFile(savedPath, contents));
    ASSERT_TRUE(platform::SaveFile(path, damaged));

    ReadWatcher watcher(client.Folder());
    const bool arrived = WalkTheRoad(client);
    EXPECT_EQ(client.Stop(), arrived ? Application::kSuccess : Application::kBadInstallation);
    EXPECT_TRUE(watcher.TakePaths().contains(path)) << "It was not read";

    // A file that does load may name another wrongly, which is then the one that the player is told of.
    const std::vector<std::string>& told = arrived ? client.Log().Lines() : client.SystemMessages();
    const bool anotherIsMissing = client.Log().Contains("Can't open file");
    if (failsItsLoad || !(arrived || anotherIsMissing))
    {
        EXPECT_TRUE(IsNamedIn(told, path));
    }
}

// The files are shared out among this many cases, which can run side by side.
constexpr int kShares = 4;

class Journey : public testing::TestWithParam<int>
{};

TEST_P(Journey, Damage)
{
    const Survey survey = MakeSurvey();
    int index = 0;
    for (const auto& [path, contents] : survey.victims)
    {
        if (index++ % kShares != GetParam())
            continue;

        // Printed, since a crash leaves no other trace of it.
        fmt::print(stderr, "{} is cut short\n", path);
        ExpectToSurvive(survey.saved, path, CutShort(contents), !HasNoEndToMiss(path));
        fmt::print(stderr, "{} is corrupted\n", path);
        ExpectToSurvive(survey.saved, path, Corrupted(contents), false);
    }
}

INSTANTIATE_TEST_SUITE_P(Share, Journey, testing::Range(0, kShares));

TEST(Journey, DamageThatWouldLeaveThePlayerStuckEndsTheProgram)
{
    for (const char* path : {"ui/Login.uif", "ui/ui_ServerSelect.uif", "ui/ui_ChrSelectBtn.uif",
                             "ui/ui_MsgBox.uif", "Data/tb_ZoneTable.tbl"})
    {
        OnlineClient client;
        ASSERT_TRUE(platform::SaveFile(path, CutShort(platform::ReadFile(path).value())));
        EXPECT_FALSE(WalkTheRoad(client)) << path;
        EXPECT_EQ(client.Stop(), Application::kBadInstallation) << path;
        EXPECT_TRUE(IsNamedIn(client.SystemMessages(), path)) << path;
    }
}

// ---- A kill

// Runs `work` in a copy of this process, which is killed as it enters or leaves a system call for the
// `stops`th time. False when it gets to its end before that.
bool KillAfter(int stops, const std::function<void()>& work)
{
    const pid_t child = fork();
    if (child == 0)
    {
        if (ptrace(PTRACE_TRACEME, 0, nullptr, nullptr) == 0 && raise(SIGSTOP) == 0)
            work();
        _exit(0);
    }

    int status = 0;
    while (waitpid(child, &status, 0) == child && WIFSTOPPED(status))
    {
        if (stops-- > 0)
            ptrace(PTRACE_SYSCALL, child, nullptr, nullptr);
        else
            kill(child, SIGKILL);
    }
    return WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL;
}

TEST(Journey, AKillWhileSavingLeavesTheOldFileOrTheNew)
{
    OnlineClient client;
    ASSERT_TRUE(client.Start());
    const auto save = [](int screenWidth) {
        g_pOptionMgr->screenWidth = screenWidth;
        g_pOptionMgr->Save();
        return platform::ReadTextFile(kSharedSettingsFile).value();
    };
    const std::string newFile = save(1280);
    const std::string oldFile = save(1024);

    std::set<std::string> outcomes;
    for (int stops = 0; KillAfter(stops, [&save] { save(1280); }); ++stops)
    {
        outcomes.insert(platform::ReadTextFile(kSharedSettingsFile).value_or("no file"));
        save(1024);
    }
    EXPECT_THAT(outcomes, testing::UnorderedElementsAre(oldFile, newFile));

    // The kills have left their temporary files behind.
    client.Stop();
    ASSERT_TRUE(WalkTheRoad(client));
    EXPECT_EQ(g_pOptionMgr->screenWidth, 1280);
    EXPECT_THAT(save(1024), testing::Not(testing::HasSubstr("1280")));
}
}  // namespace
