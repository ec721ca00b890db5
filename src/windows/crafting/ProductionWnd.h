#pragma once

#include "base/TimePoint.h"
#include "ui/ChildBinder.h"
#include "ui/Pending.h"
#include "ui/RowList.h"
#include "world/items/ItemInstance.h"

class CUIItemIcon;

// Makes things of what is in the bag, by a recipe that the player chooses from two lists. Each piece is a
// round: the server is asked whether the work may begin, a bar fills, the server is asked for the result, and
// the next round begins, until there are enough or the materials run out. The player's items are held still
// while the bar fills.
class ProductionWnd : public CJ8UIBase
{
public:
    ~ProductionWnd() override;

    void Release() override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

    // The server's answers.
    void OnWorkAllowed();
    void OnRoundDone();
    void OnRefused();

protected:
    struct Material
    {
        int32_t itemId = 0;  // 0: none in this line
        int count = 0;       // for one piece
    };

    struct Recipe
    {
        int32_t id = 0;
        int32_t productId = 0;
        uint32_t cost = 0;  // of one piece
        std::vector<Material> materials{};
        bool oneAtATime = false;
    };

    struct Entry
    {
        int32_t id;
        std::string name;
    };

    // A list of names, of which one can be chosen.
    struct List
    {
        RowList rows;
        std::vector<Entry> entries;
        std::vector<CJ8UIString*> texts;
        std::vector<CJ8UIIcon*> areas;
        CJ8UIBase* mark = nullptr;
        CJ8UIBase* wheelArea = nullptr;
    };

    struct MaterialLine
    {
        CJ8UIBase* area = nullptr;
        CJ8UIBase* frame = nullptr;
        CJ8UIString* text = nullptr;
        UIPtr<CUIItemIcon> icon;
    };

    struct Product
    {
        CJ8UIBase* area = nullptr;
        CJ8UIBase* frame = nullptr;
        CJ8UIString* name = nullptr;
        UIPtr<CUIItemIcon> icon;
    };

    // What is said of the recipe as a whole.
    struct Totals
    {
        CJ8UIString* cost = nullptr;
        CJ8UIString* money = nullptr;
        CJ8UIString* maximum = nullptr;
    };

    enum class Phase : uint8_t
    {
        Begin = 0,
        Finish = 1,
    };

    ProductionWnd() : CJ8UIBase(Escape::Closes) {}

    // With the buttons, the bar and the count.
    void BindControls(const ChildBinder& bind, Product product, const Totals& totals);
    template <size_t kRows>
    void BindList(const ChildBinder& bind, List& list, int number, std::string_view texts,
                  std::string_view areas)
    {
        const auto rowTexts = bind.Texts<kRows>(texts);
        const auto rowAreas = bind.Areas<kRows>(areas).On(UIMessage::IconLeftPress,
                                                          [this, &list](int row) { OnRowPress(list, row); });
        list.texts.assign(rowTexts.begin(), rowTexts.end());
        list.areas.assign(rowAreas.begin(), rowAreas.end());
        list.mark = bind.Image(ChildBinder::NumberedID("Image_Mask_%d", number)).Hide();
        list.wheelArea = bind.Area(ChildBinder::NumberedID("AreaWheel_%d", number));
        list.rows.Attach(*this, *bind.ScrollBar(ChildBinder::NumberedID("ScrollBar_%d", number)),
                         static_cast<int>(kRows),
                         [this, &list](int row, std::optional<int> item) { FillRow(list, row, item); });
    }
    template <size_t kLines>
    void BindMaterials(const ChildBinder& bind, std::string_view texts, std::string_view areas,
                       std::string_view frames)
    {
        const auto lineTexts = bind.Texts<kLines>(texts);
        const auto lineAreas = bind.Areas<kLines>(areas).Hide();
        const auto lineFrames = bind.Images<kLines>(frames).Hide();
        m_materials = std::vector<MaterialLine>(kLines);
        for (size_t i = 0; i < kLines; ++i)
        {
            m_materials[i].text = lineTexts[i];
            m_materials[i].area = lineAreas[i];
            m_materials[i].frame = lineFrames[i];
        }
    }

    virtual std::vector<Entry> LoadCategories() const = 0;
    virtual std::vector<Entry> ListRecipes(int category) const = 0;
    virtual std::optional<Recipe> FindRecipe(int category, int recipe) const = 0;
    // False, and the player is told, when there is nothing to work with.
    virtual bool CheckMaterials();
    virtual void SendRequest(const Recipe& recipe, Phase phase) = 0;
    virtual std::string FormatCost(const std::string& total, const std::string& each) const = 0;
    virtual int CountInBag(int32_t itemId) const = 0;
    // The player's own choice, for a recipe that takes one particular item. It must lie still while the work
    // is done.
    virtual ItemInstance ChosenItem() const { return {}; }
    virtual UIPtr<CUIItemIcon> ShowMaterial(const MaterialLine& line, const Recipe& recipe, int32_t itemId);

    virtual void FillRow(List& list, int row, std::optional<int> item);
    virtual void SelectCategory(int row);
    virtual void SelectRecipe(int row);
    virtual void ClearRecipe();
    // Shows the chosen one, if the table has it.
    virtual void ShowRecipe();

    // False, and the player is told, while a locked item is on the pointer.
    static bool AllowsPress();
    // How many pieces the bag has the materials for.
    int GetMaxCount(const Recipe& recipe) const;
    const std::optional<Recipe>& GetRecipe() const { return m_recipe; }
    void RefreshMaterials();
    void DimInventory();
    // The player has chosen another.
    void OnItemChosen();

    List m_categories;
    List m_recipes;
    std::vector<MaterialLine> m_materials;

private:
    enum class Stage
    {
        Idle,
        AwaitingStart,
        Working,
        AwaitingResult,
    };

    enum class Goal
    {
        AsMany,   // as the materials last for
        Counted,  // as the player has typed
    };

    // What the texts about the materials and the money depend on.
    struct Belongings
    {
        int64_t money = 0;
        std::vector<std::array<int, 3>> items{};  // ids, counts and slots

        bool operator==(const Belongings&) const = default;
    };

    void FollowPlayer();
    void OnRowPress(List& list, int row);
    void ShowProduct();
    void RefreshTexts();
    void UpdateCostText();

    int GetMaximum() const { return m_recipe ? GetMaxCount(*m_recipe) : 0; }
    int GetEnteredCount() const;
    void SetCount(int count);
    void ClampCount();
    void ChangeCount(int by);

    bool CheckMoney();
    bool CheckBagSpace();
    void OnMake(Goal goal);
    void BeginRound(Goal goal);
    void Ask(Phase phase);
    void TickWork();
    bool IsWorkDisturbed() const;
    void Stop();
    void ReleaseItems();

    Product m_product;
    Totals m_totals;
    CJ8UIEdit* m_count = nullptr;
    J8UIProgress* m_progress = nullptr;

    std::optional<Recipe> m_recipe;
    Belongings m_belongingsShown;
    int m_countShown = 0;
    int m_ordered = 0;  // and not made yet
    Stage m_stage = Stage::Idle;
    Pending m_request;
    Goal m_goal = Goal::AsMany;
    TimePoint m_workBegun;
    ItemInstance m_begunWith;  // as ChosenItem was then
    std::vector<int> m_heldSlots;
};
