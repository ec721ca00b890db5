#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// What the server keeps for a quest's script.
using QuestValues = std::array<uint32_t, 10>;

enum class QuestKind : uint8_t
{
    None = 0,
    Accepted = 1,
    Finished = 2,
    Offered = 3,
    Running = 4,  // shown like an accepted one
    Failed = 5,
};

// Something that the player has to do.
struct QuestRequest
{
    enum class Kind
    {
        Item,
        Kill,
        Talk,
        Time,
    };

    Kind kind;
    int32_t count = 0;  // of items or kills; of seconds
    int32_t itemId = 0;
    int32_t valueIndex = 0;  // in MsInfo::values: the kills so far, the NPC's id, or when the time began
    std::string name{};      // of what is to be killed
};

struct QuestReward
{
    enum class Kind
    {
        Money,
        Experience,
        Item,
    };

    Kind kind;
    int32_t group = 0;  // the player gets one of those with the first reward's group
    int32_t amount = 0;
    int32_t itemId = 0;
};

// A quest that has been loaded.
struct MsInfo
{
    // 0 for an index that there is not, as scripts may name any.
    uint32_t ValueAt(int32_t index) const
    {
        return index >= 0 && index < std::ssize(values) ? values[static_cast<size_t>(index)] : 0;
    }
    bool IsRunning() const { return kind == QuestKind::Accepted || kind == QuestKind::Running; }
    bool HasTimeLimit() const
    {
        for (const QuestRequest& request : requests)
            if (request.kind == QuestRequest::Kind::Time)
                return true;
        return false;
    }

    int32_t id = 0;
    QuestKind kind = QuestKind::None;
    QuestValues values{};

    // As the script declares them
    std::string group;  // the caption of the quest book's tab that lists it
    std::string title;
    std::string scenario;
    std::vector<QuestRequest> requests;
    std::vector<QuestReward> rewards;
    int32_t previous = 0;  // the quest that this one follows; 0: none
};
