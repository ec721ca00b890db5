#pragma once

#include "net/PacketFields.h"
#include "windows/crafting/CraftingWnd.h"

enum class ItemCraftSub : uint8_t;

// What the upgrades of gear and of pets have in common: the item lies in the first cell and up to three of
// one material in the next ones. Only a reply tells that they were used, so closing the window during the
// effect breaks the upgrade off.
class UpgradeWnd : public CraftingWnd
{
public:
    using CraftingWnd::CraftingWnd;

    void SetVisible(bool visible) override;

protected:
    static constexpr int kMain = 0;
    static constexpr int kFirstMaterial = 1;
    static constexpr int kLastMaterial = 3;

    void BindEffect(const ChildBinder& bind);
    // Refuses without an item, without a material, or without the money.
    bool MayStart() const;
    void StartUpgradeEffect() { StartEffect(1); }
    int CountMaterials() const;
    bool FitsOtherMaterials(int32_t itemId) const;
    // Names the item and the materials.
    ByteWriter UpgradeRequest(ItemCraftSub sub) const;

    void OnCancel() override { SetVisible(false); }
    void OnItemLost() override;
    void OnTakenOut() override;
};
