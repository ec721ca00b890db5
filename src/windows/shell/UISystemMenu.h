#pragma once

#include "ui/J8UIBase.h"

enum class ExitKind : uint8_t;

// The menu that Escape opens. A way out is only chosen here; the main procedure counts down and takes it.
class CUISystemMenu : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;

private:
    void OpenOptions();
    void ChooseCharacterSelect();
    void ChooseLeaveGame();
    void Choose(ExitKind kind);
};
