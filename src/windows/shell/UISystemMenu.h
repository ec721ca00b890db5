#pragma once

#include "ui/J8UIBase.h"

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

    float m_fExitStart = 0;  // of the countdown; 0 while none runs
    ExitKind m_exitKind = ExitKind::LeaveGame;

private:
    void OpenOptions();
    void ChooseCharacterSelect();
    void ChooseLeaveGame();
    void Choose(ExitKind kind);
    void Close();
};
