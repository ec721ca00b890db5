#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"

#include <optional>

enum class ExitKind : uint8_t
{
    LeaveGame = 0,
    ToLogin = 1,
    ToCharacterSelect = 2,
};

// The menu that Escape opens. A way out is only chosen here; the main procedure counts down and takes it.
class CUISystemMenu : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;

    std::optional<TimePoint> m_fExitStart;  // of the countdown, while one runs
    ExitKind m_exitKind = ExitKind::LeaveGame;

private:
    void OpenOptions();
    void ChooseCharacterSelect();
    void ChooseLeaveGame();
    void Choose(ExitKind kind);
};
