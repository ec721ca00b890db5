/*
 * Lists the zones that a travel item can lead to and sends the request for the chosen one.
 * SetVisible gathers the places anew at each opening, FillRow shows them under the names of their
 * zones, and GoTo checks the rules before it sends the item and the place. The numbers of the list
 * are indexes into m_places, so the list is reset whenever that is rebuilt. SetItem has to name
 * the item first, as without one GoTo closes the window and sends nothing.
 */
#include "windows/items/UIMoveCash.h"

#include "data/ClassCode.h"
#include "data/CommonMessages.h"
#include "data/TableMgr.h"
#include "net/PacketFields.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnItems.h"
#include "windows/items/TravelRules.h"
#include "world/Premium.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTableTextTitle = 456;

constexpr int32_t kMessageWrongTier = 10109;

constexpr Color kChosenColor = 0xFF00FF00;

// By SavePointRow::factionRule: which of the factions 0, 1 and 2 may go there.
constexpr std::array<std::array<bool, 3>, 8> kFactionRules{{
    {false, false, false},
    {true, true, true},
    {false, true, false},
    {false, false, true},
    {true, false, false},
    {false, true, true},
    {true, true, false},
    {true, false, true},
}};

bool AdmitsFaction(const SavePointRow& place, uint8_t faction)
{
    // Both indexes are checked before the table is read, so a rule of 8 or a faction of 3 admits
    // nobody. Rule 5, for example, admits factions 1 and 2 but not 0.
    return place.factionRule < kFactionRules.size() && faction < kFactionRules[0].size() &&
           kFactionRules[place.factionRule][faction];
}

bool AdmitsTier(const SavePointRow& place, int tier)
{
    enum class TierRule : uint8_t
    {
        Any = 0,
        Unpromoted = 1,
        Promoted = 2,
    };

    switch (static_cast<TierRule>(place.tierRule))
    {
    case TierRule::Any: return true;
    case TierRule::Unpromoted: return tier == 0;
    case TierRule::Promoted: return tier != 0;
    }
    // Reached by a rule other than 0, 1 and 2, which closes the place to everybody.
    return false;
}

bool MayGoTo(const SavePointRow& place)
{
    // The faction comes first, so a player who fails both tests is told only about that.
    if (!AdmitsFaction(place, g_pMyPlayer->m_byFaction))
        return Refuse(kMessageNoWayThere);
    return AdmitsTier(place, GetClassTier(g_pMyPlayer->m_iClass)) || Refuse(kMessageWrongTier);
}
}  // namespace

bool CUIMoveCash::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;
    Bind(ChildBinder(*this, "CUIMoveCash"), kTableTextTitle);
    return true;
}

void CUIMoveCash::SetVisible(bool visible)
{
    if (visible)
    {
        m_places.clear();
        for (const SavePointRow& place : g_pTableMgr->savePoints)
            if (place.listed && ZoneTable::Find(place.id))
                m_places.push_back(place.id);
        m_list.Reset(static_cast<int>(m_places.size()));
    }
    else
        m_list.Select({});
    CJ8UIBase::SetVisible(visible);
}

void CUIMoveCash::FillRow(CJ8UIString& text, std::optional<int> item)
{
    const ZoneTableRow* zone = item ? ZoneTable::Find(m_places[static_cast<size_t>(*item)]) : nullptr;
    text.SetString(zone ? zone->name : "");
    // The item is tested first, or a row without one would equal a selection that is empty.
    text.SetColor(item && item == m_list.GetSelection() ? kChosenColor : kWhite);
}

void CUIMoveCash::GoTo(int item)
{
    if (g_Premium.teleports)
    {
        Refuse(item_message::kAlreadyRunning);
        return;
    }
    const SavePointRow* place = g_pTableMgr->savePoints.Find(m_places[static_cast<size_t>(item)]);
    // A refusal leaves the window open, so that another place can be chosen.
    if (!RequireShopsClosed() || !RequireTravelGround() || !place || !MayGoTo(*place))
        return;

    // The place travels as one byte, whatever its number.
    if (const ItemInstance* used = m_item.Item())
        Send(Request(Command::SavePoint)
                 .I32(used->itemId)
                 .U16(used->slot)
                 .U8(static_cast<uint8_t>(place->id)));
    SetVisible(false);
}
