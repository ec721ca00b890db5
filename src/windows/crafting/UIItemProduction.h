#pragma once

#include "windows/crafting/ProductionWnd.h"
#include "windows/items/PlacedItem.h"

struct ProductionRow;

// The forge of the production NPCs. Some recipes take one particular item, which the player picks from those
// that fit; these show beside the first material when it is pressed.
class CUIItemProduction : public ProductionWnd
{
public:
    CUIItemProduction();
    ~CUIItemProduction() override;

    void Release() override;
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;

    // 0 is a failure, 1 a success, 2 a great one.
    void PlayResultEffect(uint8_t outcome);

    uint8_t productionKind = 0;  // of the recipes that are listed; set before the window is shown

private:
    static constexpr int kCategoryRows = 7;
    static constexpr int kRecipeRows = 11;

    std::vector<Entry> LoadCategories() const override;
    std::vector<Entry> ListRecipes(int category) const override;
    std::optional<Recipe> FindRecipe(int category, int recipe) const override;
    bool CheckMaterials() override;
    void SendRequest(const Recipe& recipe, Phase phase) override;
    std::string FormatCost(const std::string& total, const std::string& each) const override;
    int CountInBag(int32_t itemId) const override;
    ItemInstance ChosenItem() const override;
    UIPtr<CUIItemIcon> ShowMaterial(const MaterialLine& line, const Recipe& recipe, int32_t itemId) override;
    void FillRow(List& list, int row, std::optional<int> item) override;
    void SelectCategory(int row) override;
    void SelectRecipe(int row) override;
    void ClearRecipe() override;
    void ShowRecipe() override;

    std::vector<const ProductionRow*> RecipesOf(int category) const;
    static Recipe ToRecipe(const ProductionRow& row);
    const ItemInstance* KeepPiece(int32_t itemId);
    const CUIItemIcon* FirstMaterial() const { return m_materials.front().icon.get(); }
    bool OnIconPress(const CJ8UIBase* icon);
    void FindCandidates();

    std::array<CJ8UIString*, kCategoryRows> m_makeableMarks{};
    std::array<CJ8UIString*, kRecipeRows> m_makeableCounts{};
    CJ8UIString* m_heading = nullptr;
    std::array<CJ8UIImage*, 3> m_effects{};
    int m_categoryScroll = 0;  // when the category was chosen
    std::vector<UIPtr<CUIItemIcon>> m_candidates;
    PlacedItem m_piece;  // that a recipe takes which wants a particular one
};
