/*
 * Adapts the general production window to cooking: the overrides supply lists, recipes, price text
 * and request, and one text is added for descriptions.
 */
#pragma once

#include "windows/crafting/ProductionWnd.h"

// The herbalist's kitchen.
class CUIItemFood : public ProductionWnd
{
public:
    bool Load(LoadContext& file) override;

private:
    std::vector<Entry> LoadCategories() const override;
    std::vector<Entry> ListRecipes(int category) const override;
    std::optional<Recipe> FindRecipe(int category, int recipe) const override;
    void SendRequest(const Recipe& recipe, Phase phase) override;
    std::string FormatCost(const std::string& total, const std::string& each) const override;
    int CountInBag(int32_t itemId) const override;
    void SelectCategory(int row) override;
    void ClearRecipe() override;
    void ShowRecipe() override;

    // Takes the id of a dish or of a category, as both have rows in one table.
    void Describe(int32_t cookId);

    CJ8UIString* m_description = nullptr;
};
