#include "platform/HelperProgram.h"

#include "base/Log.h"
#include "platform/Files.h"

#include <cerrno>
#include <csignal>
#include <cstring>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace platform
{
namespace
{

constexpr size_t kReadSize = 4096;

// Gives the child `channel` as its input and output, and nothing else of ours: a copy of the game's
// connection would keep that open after we have closed it.
int Spawn(const std::string& path, int channel, pid_t& process)
{
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, channel, STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&actions, channel, STDOUT_FILENO);
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);

    std::string name = path;
    char* const arguments[] = {name.data(), nullptr};
    const int error = posix_spawn(&process, path.c_str(), &actions, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&actions);
    return error;
}

}  // namespace

std::unique_ptr<HelperProgram> HelperProgram::Start(std::string_view name)
{
    // A socket, since a write to a broken pipe would raise a signal.
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0)
    {
        WriteLog("Can't start {} ({})", name, std::strerror(errno));
        return nullptr;
    }

    pid_t process = 0;
    const int error = Spawn((InstallationFolder() / name).string(), ends[1], process);
    close(ends[1]);
    if (error != 0)
    {
        close(ends[0]);
        WriteLog("Can't start {} ({})", name, std::strerror(error));
        return nullptr;
    }
    return std::unique_ptr<HelperProgram>(new HelperProgram(process, ends[0]));
}

HelperProgram::~HelperProgram()
{
    close(m_channel);
    kill(m_process, SIGKILL);
    // The system may take a while to clear a large program away.
    std::thread([process = m_process] { waitpid(process, nullptr, 0); }).detach();
}

void HelperProgram::Send(std::string_view line)
{
    const std::string text = std::string(line) + '\n';
    const ssize_t sent = send(m_channel, text.data(), text.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
    m_ended = m_ended || sent != static_cast<ssize_t>(text.size());
}

std::vector<std::string> HelperProgram::Receive()
{
    char buffer[kReadSize];
    const ssize_t count = recv(m_channel, buffer, sizeof buffer, MSG_DONTWAIT);
    if (count == 0 || (count < 0 && errno != EAGAIN && errno != EINTR))
        m_ended = true;

    std::vector<std::string> lines;
    for (ssize_t i = 0; i < count; ++i)
    {
        if (buffer[i] == '\n')
            lines.push_back(std::exchange(m_line, {}));
        else
            m_line += buffer[i];
    }
    return lines;
}

}  // namespace platform
