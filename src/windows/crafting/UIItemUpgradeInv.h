#pragma once

#include "windows/crafting/TakeApartWnd.h"

// Takes the stones out of gear.
class CUIItemUpgradeInv : public TakeApartWnd
{
public:
    CUIItemUpgradeInv();

    bool Load(LoadContext& file) override;

    // The reply, if it was no refusal. The tool is used up, and the gear has changed in the bag.
    void OnResult(const Results& stones);

protected:
    bool IsFitting(const ItemTableRow& row) const override;
    void OnOK() override;
    void SendRequest() override;
    int64_t GetCost() const override;
};
