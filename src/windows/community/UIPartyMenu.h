#pragma once

#include "ui/J8UIBase.h"

#include <span>

class CJ8UIButton;
class CJ8UIImage;

// The base of the two menus that open over a player: a column of entries, as many as the menu has.
class CUIPartyMenu : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    void Render() override;

protected:
    struct Item
    {
        int32_t textId;
        // False leaves the menu open.
        bool (*choose)();
    };

    explicit CUIPartyMenu(std::span<const Item> items) : CJ8UIBase(Escape::Closes), m_items(items) {}

private:
    int RowTop(size_t index) const;
    void AddItem(size_t index, const CJ8UIButton& pattern, CJ8UIBase& bottom);

    std::span<const Item> m_items;
    CJ8UIImage* m_middle = nullptr;  // the background of one entry, drawn for each but the last
};
