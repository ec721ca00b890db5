#pragma once

#include "ui/J8UIBase.h"

class CUIMessanger;

// What can be done with the selected group.
class CUIMSNGroupMenu : public CJ8UIBase
{
public:
    explicit CUIMSNGroupMenu(CUIMessanger& messenger) : m_messenger(messenger) {}

    bool Load(LoadContext& file) override;
    void Tick() override;

private:
    void OnButton(int index);

    CUIMessanger& m_messenger;
};
