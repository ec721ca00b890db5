#pragma once

#include "ui/J8UIBase.h"
#include "windows/items/PlacedItem.h"
#include "world/items/ItemInstance.h"

class CJ8UIString;
enum class ItemSub : uint8_t;
struct ItemTableRow;

// The places that a teleport item remembers. The player goes to one, or has the item remember where he
// stands.
class CUIItem_Teleport : public CJ8UIBase
{
public:
    CUIItem_Teleport();

    // The item that has been used, with the window shown.
    void SetItem(const ItemTableRow& row, int slot);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr size_t kPlaceCount = 6;

    struct Place
    {
        CJ8UIBase* area = nullptr;
        CJ8UIString* name = nullptr;
        CJ8UIString* position = nullptr;
    };

    void UpdatePlaces(const ItemOptions& places);
    std::optional<size_t> PlaceAt(Point point) const;
    void SelectPlace(size_t place);

    bool HasChosen() const;
    void GoToPlace();
    void AskToSave();
    void SavePlace();
    void SendRequest(ItemSub sub) const;

    std::array<Place, kPlaceCount> m_places{};
    CJ8UIString* m_name = nullptr;
    CJ8UIBase* m_mark = nullptr;
    CJ8UIBase* m_onePlaceCover = nullptr;

    PlacedItem m_item;
    uint8_t m_subKind = 0;
    ItemOptions m_placesShown{};
    std::optional<size_t> m_selected;
    std::optional<size_t> m_pressedBefore;  // a double click must be on one place
};
