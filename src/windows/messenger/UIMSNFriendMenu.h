#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIButton;
class CUIMessanger;

// What can be done with the selected friend.
class CUIMSNFriendMenu : public CJ8UIBase
{
public:
    explicit CUIMSNFriendMenu(CUIMessanger& messenger) : m_messenger(messenger) {}

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;
    void Render() override;

private:
    void UpdateButtons();
    void OnButton(int index);

    CUIMessanger& m_messenger;
    bool m_moving = false;  // the list of groups to move to is open
    std::array<CJ8UIButton*, 4> m_buttons{};
};
