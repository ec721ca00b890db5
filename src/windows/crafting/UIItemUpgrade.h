#pragma once

#include "windows/crafting/UpgradeWnd.h"

struct ItemTableRow;

// Upgrades gear. An aid and a guard may lie beside the materials.
class CUIItemUpgrade : public UpgradeWnd
{
public:
    enum class Mode
    {
        Ordinary = 0,
        Appraised = 1,  // for gear that carries an appraisal, with a material of its own
    };

    CUIItemUpgrade() : UpgradeWnd(kCellCount) {}

    // Before the window is shown.
    void SetMode(int mode);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;

    // The reply, if it was no refusal. The gear has changed in the bag, or else it is destroyed.
    void OnUpgradeResult(bool destroyed);

protected:
    void OnOK() override;
    void SendRequest() override;
    int64_t GetCost() const override;
    int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) override;
    bool Put(const CUIItemIcon& icon, int cell) override;

private:
    static constexpr int kAid = 4;
    static constexpr int kGuard = 5;
    static constexpr size_t kCellCount = 6;
    static constexpr size_t kDescriptionCount = 5;

    void ShowMode();
    int FindCellByKind(const CUIItemIcon& icon) const;
    bool MayPut(const CUIItemIcon& icon, int cell) const;
    bool IsUpgradable(const ItemInstance& item, const ItemTableRow& row) const;
    bool IsMaterial(const ItemInstance& item, const ItemTableRow& row) const;
    bool IsAid(const ItemTableRow& row) const;
    bool FitsMaterials(const ItemTableRow& aid) const;
    // Only a guard of the ordinary sort takes part.
    bool HasGuard() const;

    Mode m_mode = Mode::Ordinary;
    CJ8UIString* m_title = nullptr;
    std::array<CJ8UIString*, kDescriptionCount> m_descriptions{};
    std::array<CJ8UIImage*, 2> m_decorations{};
    std::array<CJ8UIImage*, 2> m_backgrounds{};
};
