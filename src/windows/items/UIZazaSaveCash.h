#pragma once

#include "ui/J8UIBase.h"
#include "windows/shell/WebCtrl.h"

// The page on which money is charged for the cash shop, inside a window of its own.
class CUIZazaSaveCash : public CJ8UIBase
{
public:
    CUIZazaSaveCash();

    // Of the page on the set host; empty without one.
    static std::string ChargeAddress();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;

private:
    void OpenChargePage();

    CWebCtrl m_page;
};
