#pragma once

#include "windows/crafting/UpgradeWnd.h"

// Raises the grade of a pet. Each grade has a material of its own, of which up to three pieces are used. What
// lies in the window can be picked up again.
class CUIItemPetUpgrade : public UpgradeWnd
{
public:
    CUIItemPetUpgrade() : UpgradeWnd(kCellCount) {}

    bool Load(LoadContext& file) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;

    // The reply, if it was no refusal. Whatever became of the pet, the materials are used up.
    void OnUpgradeResult();

protected:
    void OnOK() override;
    void SendRequest() override;
    int64_t GetCost() const override;
    std::string FormatCost(int64_t cost) const override;
    int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) override;
    bool Put(const CUIItemIcon& icon, int cell) override;

private:
    static constexpr size_t kCellCount = 4;

    void PickUpAgain(const CJ8UIBase* icon);
};
