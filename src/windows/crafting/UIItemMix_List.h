#pragma once

#include "ui/Pager.h"
#include "windows/items/UIItemWndBase.h"

class CJ8UIImage;
class CJ8UIString;
struct ItemMixRow;

// The recipes for mixing, six to a page. A recipe item that has one of its own shows that alone.
class CUIItemMix_List : public CUIItemWndBase
{
public:
    CUIItemMix_List();

    // The recipe item with which the list is opened. One that is open already shows what the new item has.
    void SetMixId(int32_t itemId);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    static constexpr int kRowCount = 6;

    struct Row
    {
        CJ8UIBase* place = nullptr;  // of the icon
        CJ8UIBase* clickArea = nullptr;
        std::array<CJ8UIString*, 3> names{};
        UIPtr<CUIItemIcon> icon;
    };

    // The recipe that is shown alone; null when the pages are shown.
    const ItemMixRow* GetSingle() const;
    const ItemMixRow* RecipeIn(int row) const;
    void Turn(int by);
    void ShowFirstPage();
    void ShowRows();
    void ShowRow(Row& row, const ItemMixRow* recipe) const;
    void OpenMix();

    std::array<Row, kRowCount> m_rows;
    CJ8UIString* m_pageNumber = nullptr;
    CJ8UIImage* m_mark = nullptr;  // at the chosen row

    std::vector<int32_t> m_mixIds;  // of the recipes on the pages
    Pager m_pages{kRowCount};
    int32_t m_givenId = 0;
    int m_chosen = 0;
};
