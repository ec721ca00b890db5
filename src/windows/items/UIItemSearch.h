#pragma once

#include "ui/EditableText.h"
#include "ui/RowList.h"

#include <array>

// Finds items by a part of their name, for another window. That one names itself as the requester and shows
// this window, which gives it the item that the player has chosen.
class CUIItemSearch : public CJ8UIBase
{
public:
    enum class Requester
    {
        None,
        AutoHunting,
    };

    CUIItemSearch() : CJ8UIBase(Escape::Closes) {}

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

    Requester requester = Requester::None;

private:
    static constexpr int kRowCount = 8;

    struct Found
    {
        std::string name;
        int32_t itemId;
    };

    void FillRow(int row, std::optional<int> item) const;
    void SearchFor(const std::string& text);
    void Choose();

    std::vector<Found> m_found;
    RowList m_list;
    EditableText m_typing;
    std::array<CJ8UIString*, kRowCount> m_names{};
    CJ8UIString* m_text = nullptr;
    CJ8UIString* m_nothingFound = nullptr;
    CJ8UIEdit* m_edit = nullptr;
};
