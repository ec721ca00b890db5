/*
 * Runs an Xvfb process and points the DISPLAY variable of the whole test process at it. The
 * constructor learns the display's number through a pipe, so whatever opens a window there has to
 * start after it.
 */
#include "tests/support/SpareDisplay.h"

#include "tests/support/Paths.h"

#include <csignal>
#include <cstdlib>
#include <fmt/format.h>
#include <fstream>
#include <iterator>
#include <spawn.h>
#include <stdexcept>
#include <sys/wait.h>
#include <unistd.h>

SpareDisplay::SpareDisplay()
{
    int number[2];
    if (pipe(number) != 0)
        throw std::runtime_error("no pipe");

    // The server writes the number of the free display that it has found.
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    // "-displayfd 1" has the server write to its standard output, which is the pipe from here on.
    posix_spawn_file_actions_adddup2(&actions, number[1], STDOUT_FILENO);
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
    const char* const arguments[] = {"Xvfb", "-displayfd", "1", "-screen", "0", "1280x1024x24", nullptr};
    const int error =
        posix_spawnp(&m_server, arguments[0], &actions, nullptr, const_cast<char**>(arguments), environ);
    posix_spawn_file_actions_destroy(&actions);
    // With this end left open, the read below would wait forever if the server ended without a
    // word.
    close(number[1]);

    std::string text;
    // Reads up to the line break, so "99\n" becomes the display ":99". Without a line break the
    // start has failed.
    for (char letter = 0; error == 0 && letter != '\n' && read(number[0], &letter, 1) == 1;)
        text += letter;
    close(number[0]);
    if (!text.ends_with('\n'))
        throw std::runtime_error("Xvfb does not start");
    text.pop_back();
    setenv("DISPLAY", (":" + text).c_str(), 1);
}

SpareDisplay::~SpareDisplay()
{
    unsetenv("DISPLAY");
    kill(m_server, SIGTERM);
    // Collects the ended process, which would otherwise remain as a zombie.
    waitpid(m_server, nullptr, 0);
}

platform::Image SpareDisplay::Shot(std::string_view name) const
{
    const std::string path = ShotPath(fmt::format("{}.png", name)).string();
    if (std::system(fmt::format("import -window root '{}'", path).c_str()) != 0)
        throw std::runtime_error("no picture of the display");

    std::ifstream file(path, std::ios::binary);
    const Bytes bytes(std::istreambuf_iterator<char>(file), {});
    return platform::DecodeImage(bytes).value();
}
