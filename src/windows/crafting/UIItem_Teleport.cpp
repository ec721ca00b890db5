/*
 * Shows the places stored in a teleport item and lets the player travel to the selected one or
 * store his present position in it. The window has to be shown before SetItem is called, because
 * SetVisible clears the held item, the selection and the visible areas. From then on Tick compares
 * the item's option bytes with those last shown and rewrites the texts when they differ, so a
 * newly saved place appears by itself. Both requests carry the index of the selected place and the
 * bag slot of the held item.
 */
#include "windows/crafting/UIItem_Teleport.h"

#include "base/Changed.h"
#include "data/CommonMessages.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/ItemCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/CurrentZone.h"
#include "world/items/ItemKinds.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextReturn = 354;
constexpr int32_t kTextSave = 624;
constexpr int32_t kTextPlace = 625;
constexpr int32_t kTextPosition = 626;

constexpr int32_t kMessageNothingRemembered = 53012;
constexpr int32_t kMessageAskToSave = 53016;
constexpr int32_t kMessageOneLeafOnly = 53236;

// While the player is in this zone, GoToPlace and SavePlace both refuse.
constexpr int kZoneWithoutTeleport = 21;

std::string GetZoneName(uint8_t zoneId)
{
    // Zone 0 marks an empty place and is not looked up. A zone without a table row also gives an
    // empty name, which GoToPlace later takes to mean that nothing is remembered there.
    const ZoneTableRow* zone = zoneId != 0 ? ZoneTable::Find(zoneId) : nullptr;
    return zone ? zone->name : "";
}
}  // namespace

CUIItem_Teleport::CUIItem_Teleport() : CJ8UIBase(Escape::Closes) {}

bool CUIItem_Teleport::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItem_Teleport");
    m_name = bind.Text("String_0").Caption("");
    bind.Text("String_1").Caption(GetUIString(kTextPlace));
    bind.Text("String_2").Caption(GetUIString(kTextPosition));
    const auto names = bind.Texts<kPlaceCount>("String_Place_%d");
    const auto positions = bind.Texts<kPlaceCount>("String_Position_%d");
    const auto areas = bind.Controls<kPlaceCount>("Area_%d");
    for (size_t i = 0; i < kPlaceCount; ++i)
        m_places[i] = {areas[i], names[i], positions[i]};
    bind.Button("Button_0").OnClick([this] { SetVisible(false); });
    bind.Button("Button_1").Caption(GetUIString(kTextReturn)).OnClick([this] { GoToPlace(); });
    bind.Button("Button_2").Caption(GetUIString(kTextSave)).OnClick([this] { AskToSave(); });
    m_mark = bind.Image("Image_Mask").Hide();
    m_onePlaceCover = bind.Image("Image_Hidden").Hide();
    return true;
}

void CUIItem_Teleport::SetVisible(bool visible)
{
    // Showing and hiding both start from an empty window, so nothing of an earlier item or
    // selection is left for the next one.
    m_item.GiveBack();
    m_subKind = 0;
    m_selected.reset();
    m_pressedBefore.reset();
    m_mark->SetVisible(false);
    m_onePlaceCover->SetVisible(false);
    for (const Place& place : m_places)
        place.area->SetVisible(false);
    // The zeroed options blank the texts and become m_placesShown, so an item with any saved place
    // differs from them at the next Tick and is then displayed.
    UpdatePlaces({});
    CJ8UIBase::SetVisible(visible);
}

void CUIItem_Teleport::SetItem(const ItemTableRow& row, int slot)
{
    // The icon is hidden because it only keeps hold of the item: Tick reads the options from it
    // and SendRequest the slot. An empty bag slot leaves no icon, and the next Tick closes the
    // window.
    if (const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot);
        item && m_item.Put(*m_name, *item, PlacedItem::Hold::Whole))
        m_item.Icon()->SetVisible(false);

    m_subKind = row.subKind;
    m_name->SetString(row.name);
    const bool hasOne = row.subKind == item_sub_kind::kOnePlace;
    m_onePlaceCover->SetVisible(hasOne);
    // One area for the one-place kind, all six for the six-place kind, none for any other. Areas
    // are only switched on here; SetVisible has switched them off before.
    const size_t count = hasOne ? 1 : row.subKind == item_sub_kind::kSixPlaces ? kPlaceCount : 0;
    for (size_t i = 0; i < count; ++i)
        m_places[i].area->SetVisible(true);
}

// ---- The places

void CUIItem_Teleport::Tick()
{
    // Only SetItem makes m_subKind nonzero, so a kind without an icon means that the item is no
    // longer held.
    const bool isItemGone = m_subKind != 0 && !m_item.Icon();
    if (IsVisible() && (isItemGone || g_pMyPlayer->IsDyingOrDead()))
        SetVisible(false);
    // The server changes the item itself when it has saved a place.
    if (m_item.Icon() && Changed(m_placesShown, m_item.Icon()->item.options))
        UpdatePlaces(m_placesShown);
    CJ8UIBase::Tick();
}

// Each place has five bytes: the zone, 0 for none, and two coordinates.
void CUIItem_Teleport::UpdatePlaces(const ItemOptions& places)
{
    m_placesShown = places;
    ByteReader in(places);
    for (const Place& place : m_places)
    {
        // The reader moves on by 1 + 2 + 2 = 5 bytes for each place, so hidden places must be read
        // too. The zone of place 2, for example, is byte 10.
        const uint8_t zone = in.U8();
        const uint16_t x = in.U16();
        const uint16_t z = in.U16();
        const bool isSaved = place.area->IsVisible() && zone != 0;
        place.name->SetString(isSaved ? GetZoneName(zone) : "");
        place.position->SetString(isSaved ? fmt::format("[ {}, {} ]", x, z) : "");
    }
}

std::optional<size_t> CUIItem_Teleport::PlaceAt(Point point) const
{
    for (size_t i = 0; i < kPlaceCount; ++i)
        if (m_places[i].area->IsVisible() && m_places[i].area->IsIn(point))
            return i;
    return std::nullopt;
}

void CUIItem_Teleport::SelectPlace(size_t place)
{
    // Keeps the selection from before this press, or the place itself if there was none. With
    // place 2 selected, a press on 4 leaves 2 here and 4 in m_selected; another press on 4 makes
    // both 4, which a double click needs in order to travel.
    m_pressedBefore = m_selected.value_or(place);
    // An open question about saving belongs to the old place. SavePlace reads m_selected only when
    // the answer comes, so a yes would otherwise save to the new one.
    if (std::exchange(m_selected, place) != place)
        EndQuestions();
    m_mark->SetPos(m_places[place].area->GetPos());
    m_mark->SetVisible(true);
}

MouseResult CUIItem_Teleport::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;
    const std::optional<size_t> place = PlaceAt(point);
    if (place && (flags & mouse::kLeftPress))
        SelectPlace(*place);
    else if (place && (flags & mouse::kLeftDoubleClick) && m_selected == m_pressedBefore)
        GoToPlace();
    return CJ8UIBase::MouseProc(flags, point, previous);
}

// ---- Requests

bool CUIItem_Teleport::HasChosen() const
{
    // The message is shown only when nothing is selected, as || does not reach Refuse otherwise.
    return m_selected || Refuse(kMessageChooseFirst);
}

void CUIItem_Teleport::GoToPlace()
{
    // The selection is tested first because the code below and SendRequest dereference m_selected.
    if (!HasChosen() || g_pMyPlayer->IsUsingSkill())
        return;
    CUIChrInventory_New& bag = *g_pUIHandler->GetInventory();
    const bool hasOne = m_subKind == item_sub_kind::kOnePlace;
    if (hasOne && CountItemsOfKind(item_kind::kTeleportBook, item_sub_kind::kOnePlace) > 1)
        Refuse(kMessageOneLeafOnly);
    else if (m_places[*m_selected].name->GetString().empty())
        Refuse(kMessageNothingRemembered);
    else if (g_pMyPlayer->GetZoneId() == kZoneWithoutTeleport)
        Refuse(kMessageNoTravelHere);
    else
    {
        g_pMyPlayer->BreakOffMove();
        // Must come before SetVisible(false), which gives the item back and resets the selection
        // that the request is built from.
        SendRequest(ItemSub::Return);
        g_pMyPlayer->m_travel.Restart();
        SetVisible(false);
        if (bag.IsVisible())
            g_pUIHandler->SetInfo(InfoButton::Inventory, false);
    }
}

void CUIItem_Teleport::AskToSave()
{
    if (HasChosen())
        AskYesNo(*this, kMessageAskToSave, {}, [this] { SavePlace(); });
}

void CUIItem_Teleport::SavePlace()
{
    // Tested again because time has passed since the question was asked, and the selection or the
    // player's state may have changed.
    if (!HasChosen() || g_pMyPlayer->IsUsingSkill())
        return;
    const ZoneTableRow* zone = GetCurrentZone();
    if (!zone)
        return;
    if (zone->warpAllowed == 0 || zone->id == kZoneWithoutTeleport)
        Refuse(kMessageNoTravelHere);
    else
        SendRequest(ItemSub::SavePlace);
}

void CUIItem_Teleport::SendRequest(ItemSub sub) const
{
    // Without a held item the slot is sent as 0.
    const uint16_t slot = m_item.Icon() ? m_item.Icon()->item.slot : uint16_t{0};
    Send(Request(Command::ItemAction, sub).U8(static_cast<uint8_t>(*m_selected)).U16(slot));
}
