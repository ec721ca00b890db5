#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace platform
{

// A program that lies beside the client and works for it in a process of its own. The two send each other
// lines of text. No call waits for the program, and it ends with this object or with the client.
class HelperProgram
{
public:
    // Null, with the reason logged, when the installation has no such program or it does not run.
    static std::unique_ptr<HelperProgram> Start(std::string_view name);

    HelperProgram(const HelperProgram&) = delete;
    HelperProgram& operator=(const HelperProgram&) = delete;
    ~HelperProgram();

    // A program that has stopped reading counts as ended.
    void Send(std::string_view line);
    // The lines that have arrived, as many as fit a small buffer.
    std::vector<std::string> Receive();
    bool HasEnded() const { return m_ended; }

private:
    HelperProgram(int process, int channel) : m_process(process), m_channel(channel) {}

    int m_process;
    int m_channel;
    bool m_ended = false;
    std::string m_line;  // as far as it has arrived
};

}  // namespace platform
