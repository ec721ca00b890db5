/*
 * Tests how objects read from files are shared, kept, dropped and saved, and how pooled objects
 * reuse memory. A file of the first test type names another such file, so one load pulls in a
 * chain through the manager of the same resource set. Counts and object addresses then show who
 * still holds what. The fixture writes a chain of two files into a temporary installation, while
 * the pool test at the end needs no files or engine.
 */
#include "base/ByteWriter.h"
#include "engine/core/J8Mng.h"
#include "engine/core/ObjectPool.h"
#include "engine/core/ResManager.h"
#include "platform/Desktop.h"
#include "platform/Files.h"
#include "tests/support/Hex.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestEngine.h"

#include <gmock/gmock.h>

namespace
{
// A file that holds its name and the name of another such file.
struct Link : CJ8FileObject
{
    // The base class must read first, since the object's own name precedes the link in the file.
    // The link is loaded into the set of its parent. An empty link is still a successful read,
    // which is how a chain ends.
    bool Load(LoadContext& file) override
    {
        CJ8FileObject::Load(file);
        next = CJ8Mng<Link>::Of(GetResourceSet()).GetOrLoad(file.ReadName());
        return true;
    }

    ResourceRef<Link> next;
};

struct Note : CJ8FileObject
{
    bool Save(ByteWriter& file) override
    {
        SaveName(file);
        return true;
    }
};

class Resources : public testing::Test
{
protected:
    Resources()
    {
        // Strings are stored as a 32-bit little-endian length and then the characters: one byte
        // for "a", six for "b.link". The second file ends the chain with a length of zero.
        platform::SaveFile("Dir\\A.link", Hex("01000000 'a' 06000000 'b.link'"));
        platform::SaveFile("b.link", Hex("01000000 'b' 00000000"));
    }

    TempInstallation m_installation;
    TestEngine m_engine;
    LogCapture m_log;
    CJ8Mng<Link>& m_zone = CJ8Mng<Link>::Of(ResourceSet::Zone);
    CJ8Mng<Link>& m_kept = CJ8Mng<Link>::Of(ResourceSet::Kept);
};

TEST_F(Resources, EverySpellingOfANameSharesOneObjectUntilTheLastUserLetsGo)
{
    ResourceRef<Link> first = m_zone.GetOrLoad("dir\\a.link");
    ASSERT_TRUE(first);
    EXPECT_EQ(first->GetName(), "a");
    EXPECT_EQ(m_zone.GetOrLoad("DIR/A.LINK"), first);
    EXPECT_EQ(m_zone.GetOrLoad(g_strBasePath + "Dir\\a.link"), first);
    // The two are a.link and the b.link it holds; the other spellings added nothing.
    EXPECT_EQ(m_zone.GetCount(), 2u);

    // Releasing the first link also releases the second, so the manager's own entries do not keep
    // objects alive.
    first.reset();
    EXPECT_FALSE(m_zone.IsExist("dir\\a.link"));
    EXPECT_EQ(m_zone.GetCount(), 0u);
}

TEST_F(Resources, EmptyingTheZoneSetSparesTheKeptSetAndLeavesNothingDangling)
{
    const ResourceRef<Link> zone = m_zone.GetOrLoad("dir\\a.link");
    const ResourceRef<Link> kept = m_kept.GetOrLoad("dir\\a.link");
    // Each set has its own b.link, because a link loads its successor into its own set.
    EXPECT_NE(zone->next, kept->next);

    // The manager forgets its objects here, but the references above still own them. That is why
    // the old chain stays readable and a new load gives a different object.
    DeleteAllEngineResources();
    CleanUpResources();
    EXPECT_EQ(m_zone.GetCount(), 0u);
    EXPECT_EQ(zone->next->GetName(), "b");
    EXPECT_NE(m_zone.GetOrLoad("dir\\a.link"), zone);
    EXPECT_EQ(m_kept.Get("dir\\a.link"), kept);
}

TEST_F(Resources, OnlyAMissingFileIsReportedToThePlayer)
{
    std::vector<std::string> boxes;
    platform::SetSystemMessageHook(
        [&](std::string_view, std::string_view text) { boxes.emplace_back(text); });
    // The second length stops after two of its four bytes.
    platform::SaveFile("short.link", Hex("01000000 's' 0600"));
    // The link differs from the file name in case, so finding the loop depends on comparing names
    // without regard to case.
    platform::SaveFile("self.link", Hex("00000000 09000000 'SELF.link'"));
    platform::SaveFile("ping.link", Hex("00000000 09000000 'pong.link'"));
    platform::SaveFile("pong.link", Hex("00000000 09000000 'ping.link'"));

    for (const std::string name : {"short.link", "self.link", "ping.link"})
    {
        EXPECT_FALSE(m_zone.GetOrLoad(name)) << name;
        EXPECT_TRUE(m_log.Contains(name + " - Damaged file")) << name;
    }
    EXPECT_FALSE(m_zone.GetOrLoad(""));
    EXPECT_THAT(boxes, testing::IsEmpty());

    // The box has to name the missing file first and then the file that asked for it.
    platform::SaveFile("needy.link", Hex("00000000 0C000000 'missing.link'"));
    m_zone.GetOrLoad("needy.link");
    EXPECT_TRUE(m_log.Contains("missing.link - Can't open file (read)"));
    EXPECT_THAT(boxes, testing::ElementsAre(testing::ContainsRegex("missing.link.*needy.link")));
    // The hook refers to the local vector, so it must be removed before the vector goes out of
    // scope.
    platform::SetSystemMessageHook({});
}

TEST_F(Resources, OnlyAClassWithAWriterReplacesItsFile)
{
    const ResourceRef<Link> link = m_zone.GetOrLoad("b.link");
    // Link does not override Save, so SaveAll reports failure and must leave the file on disk as
    // it was.
    EXPECT_FALSE(m_zone.SaveAll());
    EXPECT_EQ(platform::ReadFile("b.link"), Hex("01000000 'b' 00000000"));

    CJ8Mng<Note>& notes = CJ8Mng<Note>::Of(ResourceSet::Zone);
    // An object without a file name is refused. Below, the name is therefore set before ownership
    // passes to the manager.
    EXPECT_FALSE(notes.AddObject(std::make_unique<Note>()));
    auto made = std::make_unique<Note>();
    made->SetFileName("New.note");
    made->SetName("hi");
    const ResourceRef<Note> note = notes.AddObject(std::move(made));
    EXPECT_TRUE(notes.SaveAll());
    EXPECT_EQ(platform::ReadFile("new.note"), Hex("02000000 'hi'"));
}

TEST_F(Resources, ACacheKeepsPrototypesOfEachSetUntilItIsEmptied)
{
    CResManager<Link> cache;
    // With true as the last argument nothing is handed back, yet the prototype can be fetched
    // afterwards.
    EXPECT_FALSE(cache.GetOrLoad("b.link", ResourceSet::Kept, true));
    const Link* prototype = cache.Get("b.link", ResourceSet::Kept).get();
    ASSERT_TRUE(prototype);
    EXPECT_EQ(prototype->GetResourceSet(), ResourceSet::Kept);
    EXPECT_EQ(cache.Find("B.LINK", ResourceSet::Kept).get(), prototype);
    // Adding under a name already taken returns the present prototype and not the new object.
    EXPECT_EQ(cache.Add("b.link", std::make_unique<Link>(), ResourceSet::Kept).get(), prototype);
    EXPECT_FALSE(cache.Find("b.link", ResourceSet::Zone));

    cache.ReleaseAll();
    EXPECT_FALSE(cache.Find("b.link", ResourceSet::Kept));
}

struct Part : CJ8Object, Pooled<Part, 50>
{};

struct LargerPart : Part
{
    char more[100]{};
};

TEST(ObjectPool, GrowsOnlyWhenEmptyAndReusesTheLastCellFirst)
{
    std::vector<std::unique_ptr<CJ8Object>> parts;
    for (int round = 0; round < 2; ++round)
    {
        parts.clear();
        while (parts.size() < 100)
            parts.push_back(std::make_unique<Part>());
        // One hundred parts fill two blocks of 50 cells. The larger object does not fit a cell,
        // and if it took one a third block would be needed.
        parts.push_back(std::make_unique<LargerPart>());
        EXPECT_EQ(Part::Pool().GetBlockCount(), 2u);
    }

    // This address is kept for comparison and is not read once the part is gone.
    const CJ8Object* cell = parts[7].get();
    parts[7].reset();
    EXPECT_EQ(std::make_unique<Part>().get(), cell);
}
}  // namespace
