/*
 * Runs a child process and talks to it in lines of text, with Send and Receive both returning
 * without waiting for the other side. The tests therefore poll until the answers are there or
 * HasEnded reports the end.
 */
#include "platform/HelperProgram.h"

#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"

#include <gmock/gmock.h>

using namespace platform;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{

// Programs of the system stand in for the client's own.
class Helper : public testing::Test
{
protected:
    // Callable once per test, as copy_file throws when "helper" already exists.
    std::unique_ptr<HelperProgram> Start(const char* program)
    {
        std::filesystem::copy_file(program, m_installation.Folder() / "helper");
        return HelperProgram::Start("helper");
    }

    TempInstallation m_installation;
    LogCapture m_log;
};

TEST_F(Helper, AnswersInWholeLines)
{
    const auto echo = Start("/bin/cat");
    ASSERT_TRUE(echo);
    echo->Send("first");
    echo->Send("second line");
    std::vector<std::string> heard;
    // One Receive may bring no line or several, and HasEnded keeps a dead helper from hanging the
    // loop.
    while (heard.size() < 2 && !echo->HasEnded())
        std::ranges::move(echo->Receive(), std::back_inserter(heard));
    EXPECT_THAT(heard, ElementsAre("first", "second line"));
}

TEST_F(Helper, IsNotWaitedForWhenItStopsReading)
{
    const auto talker = Start("/usr/bin/yes");
    ASSERT_TRUE(talker);
    // The program never reads its input, so the pipe fills up; Send must not block, and the loop
    // ends only once the helper is given up.
    while (!talker->HasEnded())
        talker->Send("unheard");
}

TEST_F(Helper, IsMissedInTheLogAndItsEndIsNoticed)
{
    EXPECT_FALSE(HelperProgram::Start("helper"));
    EXPECT_THAT(m_log.Lines(), ElementsAre(HasSubstr("helper (No such file")));

    const auto brief = Start("/bin/true");
    ASSERT_TRUE(brief);
    while (!brief->HasEnded())
        brief->Receive();
    // Writing to a pipe without a reader raises SIGPIPE, which by default would end the test
    // program.
    brief->Send("raises no signal");
}

}  // namespace
