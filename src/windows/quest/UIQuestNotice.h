#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"

class CJ8UIString;
enum class QuestKind : uint8_t;

// Says that a quest has been taken or finished, and fades away.
class CUIQuestNotice : public CJ8UIBase
{
public:
    // Before the quest's record takes that kind.
    void Show(int32_t questId, QuestKind kind);

    bool Load(LoadContext& file) override;
    void Tick() override;

private:
    CJ8UIString* m_text = nullptr;
    TimePoint m_shownAt;
};
