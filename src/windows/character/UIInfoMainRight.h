#pragma once

#include "ui/Asker.h"
#include "windows/character/UIInfoPanel.h"

// Skills, quests, friends, game information and the system menu. It also asks before the cash shop opens.
class CUIInfoMainRight : public CUIInfoPanel
{
public:
    CUIInfoMainRight();

    // False when the shop cannot be opened now.
    bool AskOpenCashShop(const Asker& asker);
    void ResetCashShopConfirm(bool reset);

    void Tick() override;

private:
    bool m_cashShopConfirmed = false;
};
