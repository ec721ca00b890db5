#pragma once

#include "windows/crafting/TakeApartWnd.h"

// Melts gear down.
class CUIItemMakingInv : public TakeApartWnd
{
public:
    CUIItemMakingInv();

    bool Load(LoadContext& file) override;

    // The reply, if it was no refusal. The bag's changes are told apart from it.
    void OnMeltingDone(const Results& results);

protected:
    bool IsFitting(const ItemTableRow& row) const override;
    void OnOK() override;
    void SendRequest() override;
    int64_t GetCost() const override;

private:
    void AskAboutStones();
};
