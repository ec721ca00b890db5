#pragma once

#include "base/TimePoint.h"
#include "windows/crafting/CraftingWnd.h"

struct ItemMakingRow;
struct MakingMode;

// Makes an item out of another one and two materials, by the recipe of the first. A fourth item may be needed
// or bring luck. There are two ways of making, and a fine variant of each that works on jewels.
class CUIItemMaking : public CraftingWnd
{
public:
    CUIItemMaking();

    // 0 to 3.
    void SetMode(int mode);
    // The reply, if it was no refusal. The bag's changes are told apart from it.
    void OnResult(bool succeeded);

    bool Load(LoadContext& file) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    void Tick() override;

protected:
    int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) override;
    bool Put(const CUIItemIcon& icon, int cell) override;
    bool HasSmallCellAt(Point point) const override;
    void OnOK() override;
    void SendRequest() override;
    int64_t GetCost() const override;

private:
    const MakingMode& GetMode() const;
    void ShowMode();
    void ArrangeCells();
    void FadeItems();

    const ItemMakingRow* FindRecipe(int32_t itemId) const;
    const ItemMakingRow* GetRecipe() const;
    // Why the item cannot go into the cell: a message, or one of two codes without a text.
    int32_t FindObstacle(const CUIItemIcon& icon, int cell) const;
    // Why the items do not make anything: a message, or 0 if they do.
    int32_t FindFault() const;
    int32_t FindFaultOfMaterials(const ItemMakingRow& recipe) const;
    bool IsAllowed(const ItemMakingRow& recipe) const;
    void TellRecipe(const ItemMakingRow& recipe) const;

    static constexpr size_t kCellCount = 6;
    static constexpr size_t kFrameCount = 16;

    CJ8UIString* m_title = nullptr;
    std::array<CJ8UIString*, 5> m_descriptions{};
    std::array<CJ8UIImage*, 5> m_frames{};  // around the cells that take something
    std::array<CJ8UIImage*, 4> m_backgrounds{};
    std::array<CJ8UIImage*, 2> m_labelPlates{};
    std::array<std::array<CJ8UIImage*, kFrameCount>, 5> m_flames{};

    int m_mode = 0;
    int m_targetSlot = 0;  // the bag's free place for what is made
    TimePoint m_startedAt;
};
