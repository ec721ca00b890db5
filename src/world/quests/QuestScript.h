#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

struct MsInfo;
struct QuestSandbox;

// One run of a quest's script, which has a function msinfo_<id> that declares the quest. A script can
// calculate and declare, and nothing else; one that takes too much time or memory is stopped. What fails is
// logged.
class QuestScript
{
public:
    explicit QuestScript(int32_t questId);
    QuestScript(const QuestScript&) = delete;
    QuestScript& operator=(const QuestScript&) = delete;
    ~QuestScript();

    // The file itself, which declares nothing yet.
    bool Run(std::string_view source);
    // Calls its function. What that has declared before it fails stays.
    void Declare(MsInfo& quest);

private:
    bool RunChunk(std::string_view chunk, int results);

    int32_t m_questId;
    std::unique_ptr<QuestSandbox> m_sandbox;
};
