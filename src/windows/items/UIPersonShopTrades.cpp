// Filling and opening the player's own stall, and buying at those of others.
#include "windows/items/UIPersonShop.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "net/EntryWait.h"
#include "net/commands/TradeCommands.h"
#include "ui/Attention.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIIcon.h"
#include "windows/crafting/UIItemCube.h"
#include "windows/items/OwnIcons.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/OpenWithBag.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UICalculation2.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/CurrentZone.h"
#include "world/VisitedStall.h"
#include "world/WordFilter.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/Player.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kMessageLevelTooLow = 1034;
constexpr int32_t kMessageNoTitle = 10012;
constexpr int32_t kMessageNoGoods = 10013;
constexpr int32_t kMessagePlaceTaken = 10050;
constexpr int32_t kMessageNotInThisZone = 53125;
constexpr int32_t kMessageNotInWar = 53141;

constexpr uint16_t kAreaWithoutStalls = 2;
constexpr int kLeastLevel = 10;
constexpr int kLevelForGradedGoods = 40;
constexpr SlotRange kUnsellableCharms{312, 315};

// Nothing goes out while a CUIItemCube is visible, and the caller then gets false just as for a
// failed send. Callers that change state on success must test the result first.
bool SendStallRequest(const ByteWriter& request)
{
    return !g_pUIHandler->IsAnyVisible<CUIItemCube>() && SendCommand(request);
}

// Stalls stand on a grid of two units.
std::pair<int, int> SpotOf(const CLifeEntity& character)
{
    // Two characters share a spot when both halved coordinates convert to the same whole numbers:
    // x of 20.2 and 20.6 become 10.1 and 10.3, so both give 10.
    const Vector3& position = character.GetPosition();
    return {ToInt(position.x / 2), ToInt(position.z / 2)};
}

// Without terrain, a tile map or a tile under the player, the place counts as allowed.
bool IsStallForbiddenHere()
{
    const Vector3& here = g_pMyPlayer->GetPosition();
    const CJ8TileMap* tiles = g_pTerrain ? g_pTerrain->GetTileMap() : nullptr;
    const Tile* tile = tiles ? tiles->GetTileAtWorldPos(here.x, here.z) : nullptr;
    return tile && tile->area == kAreaWithoutStalls;
}

bool IsSpotTaken()
{
    return std::ranges::any_of(g_pLifeEntityMgr->All(), [](const auto& entry) {
        const CPlayer* player = entry.second->AsPlayer();
        return player && !player->IsMyPlayer() && player->IsKeepingShop() &&
               SpotOf(*player) == SpotOf(*g_pMyPlayer);
    });
}

// Each refusal tells the player its reason, except for an item without a table row, which is
// turned down silently.
bool CanRegister(const ItemInstance& item)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    if (StaysWithItsOwner(item) || IsOneOf(item.state, ItemState::Locked, ItemState::Started))
        return Refuse(item_message::kNotTradable);
    if (!row)
        return false;
    // The level rule depends on the seller: at level 39 such an item is refused, at level 40 it
    // passes.
    if (IsOneOf(row->tradeRule, trade_rule::kBound, trade_rule::kBoundToBag) ||
        (row->tradeRule == trade_rule::kFromLevel40 && g_pMyPlayer->GetLevel() < kLevelForGradedGoods))
        return Refuse(item_message::kNotTradable);
    if (row->subKind == item_sub_kind::kPersonal)
        return Refuse(kMessagePersonal);
    // This test comes last, so that nobody is told to take off an item that could not be sold
    // anyway.
    if (item_slot::kEquipment.Holds(item.slot) || kUnsellableCharms.Holds(item.slot))
        return Refuse(item_message::kTakeOffFirst);
    return true;
}
}  // namespace

// ---- Putting goods out

bool CUIPersonShop::AskForStall()
{
    CMyPlayer& me = *g_pMyPlayer;
    CUIPersonShop& stall = *g_pUIHandler->GetUIPersonShop();
    const ZoneTableRow* zone = GetCurrentZone();
    if (!zone || stall.m_bSelling)
        return false;
    // The stall takes their place, and a trade would be called off.
    if (g_pUIHandler->IsAnyVisible<CUIChrInventory2, CUIItemExchange>())
        return Refuse(kMessageFinishFirst);
    // Refuse gives false, so the negation returns true here: lack of room is a passing obstacle,
    // unlike the refusals below, which say that no stall may be had.
    if (me.IsBusy() || IsStallForbiddenHere())
        return !Refuse(kMessagePlaceTaken);
    if (me.GetLevel() < kLeastLevel)
        return Refuse(kMessageLevelTooLow);
    if (me.IsRiding())
        return Refuse(kMessageNotNow);
    if (zone->zoneType == ZoneType::Battle)
        return Refuse(kMessageNotInWar);
    if (zone->noShop == 1)
        return Refuse(kMessageNotInThisZone);

    me.m_iFollowSid = kNoSid;
    // A visitor is told when the visited stall closes, which must not close the player's own.
    if (stall.m_visiting)
        stall.SetVisible(false);
    g_pUIHandler->SetInfo(InfoButton::Inventory, true);
    // The flag tells the server whether a premium charm is running. The result of the send is not
    // passed on, so true from this method does not prove that a request went out.
    SendStallRequest(
        Request(Command::PersonShop, PersonShopSub::State).U8(IsItemKindRunning(item_kind::kPremiumCharm)));
    return true;
}

void CUIPersonShop::OpenOwn(bool premium)
{
    if (m_bSelling || !MayBeginWithAnother())
        return;
    // A visit that was asked for before has begun meanwhile.
    if (m_visiting && IsVisible())
        LeaveShop();
    ClearAll();
    // From here on OnLeft returns early, so the server's word that the old visit has ended cannot
    // close the stall that is being opened.
    m_visiting = false;
    m_bPremium = premium;
    // Its width is known only now, and it must not lie over the bag, which fills it.
    OpenWithBag(*this);
}

void CUIPersonShop::TakeItem(const CUIItemIcon& icon)
{
    if (m_visiting)
        Refuse(item_message::kOtherWindowOpen);
    else
        ItemPlacingWnd::TakeItem(icon);
}

// With an area, gives the cell whose frame or present icon it is; without one, the first empty
// cell. While a price is awaited nothing more can be put in, since m_unpriced holds just one cell.
int CUIPersonShop::FindCell(const CUIItemIcon& icon, const CJ8UIBase* area)
{
    if (m_unpriced || !CanRegister(icon.item))
        return kNoCell;
    // A stall without premium stops at cell 5, so an area that belongs to cell 7 finds nothing.
    for (int i = 0; i < CountUsableCells(); ++i)
    {
        const CUIItemIcon* goods = Cell(i).Icon();
        if (area ? area == m_apArea[static_cast<size_t>(i)] || area == goods : !goods)
            return i;
    }
    return kNoCell;
}

bool CUIPersonShop::Put(const CUIItemIcon& icon, int cell)
{
    const auto index = static_cast<size_t>(cell);
    if (!m_cells[index].Put(*m_apArea[index], icon.item, PlacedItem::Hold::Whole))
        return false;

    UpdateAppraisalMark(*m_cells[index].Icon());
    m_pEditTitle->KillFocus();
    // The array may still hold the price of earlier goods in this cell. The cell is then marked as
    // unpriced before the keypad is asked, so that SetCellPrice or RemoveCell will accept its
    // answer.
    m_prices[index] = 0;
    m_unpriced = cell;
    g_pUIHandler->GetUICalculation()->Ask(*this, KeypadMode::ShopPrice, icon.item.Towards(cell));
    return true;
}

void CUIPersonShop::SetCellPrice(int cell, int64_t price)
{
    // An answer for a cell that no longer waits is dropped, for instance when OnTakenOut has
    // already ended the question because the item left the stall.
    if (m_unpriced != cell)
        return;
    m_prices[static_cast<size_t>(cell)] = price;
    m_unpriced.reset();
}

void CUIPersonShop::RemoveCell(int cell)
{
    if (m_unpriced != cell)
        return;
    // The cell must be empty before OnTakenOut runs, as that method keeps the question open for as
    // long as the unpriced cell has an icon.
    Cell(cell).GiveBack();
    OnTakenOut();
}

void CUIPersonShop::OnTakenOut()
{
    // Taking out goods that already have a price leaves the keypad open for the cell that is still
    // waiting.
    if (!m_unpriced || Cell(*m_unpriced).Icon())
        return;
    m_unpriced.reset();
    EndQuestions();
}

// ---- Selling

bool CUIPersonShop::MayStartHere() const
{
    // The checks stop at the first failure, so the player gets one message at a time.
    if (g_pMyPlayer->IsRiding())
        return Refuse(kMessageNotNow);
    if (m_pEditTitle->GetString().empty())
        return Refuse(kMessageNoTitle);
    if (g_pMyPlayer->IsBusy() || IsSpotTaken())
        return Refuse(kMessagePlaceTaken);
    // Check gives true for a title that must not be used. When no word filter exists, this step is
    // passed over.
    if (g_pWordFilter && g_pWordFilter->Check(m_pEditTitle->GetString()))
    {
        const std::string& text = GetTableString(kTextBannedWord);
        // A missing table text is replaced by a space, so the box never gets an empty string.
        g_pMsgMgr->ShowString(DisplayKind::Box, text.empty() ? " " : text);
        return false;
    }
    return CountCells() > 0 || Refuse(kMessageNoGoods);
}

void CUIPersonShop::StartSelling()
{
    // A cell that still waits for its price holds 0 in m_prices and would be offered at that,
    // hence the test of m_unpriced.
    if (m_visiting || m_unpriced || IsAnyOpen(while_open::kTakesNumber) || !MayStartHere())
        return;

    ByteWriter request = Request(Command::PersonShop, PersonShopSub::Open);
    // The count precedes the records, so it has to match the cells that the loop does not skip.
    // Goods in cells 0 and 4 give a count of 2, then two records of bag slot, cell and price.
    request.Text8(m_pEditTitle->GetString()).U8(static_cast<uint8_t>(CountCells()));
    for (size_t i = 0; i < kCellCount; ++i)
    {
        const CUIItemIcon* icon = m_cells[i].Icon();
        if (!icon)
            continue;
        request.U16(icon->item.slot).U16(static_cast<uint16_t>(i)).I64(m_prices[i]);
    }
    if (g_pMyPlayer->m_bMeditating)
        g_pUIHandler->GetUIGameInfo()->RequestModeToggle();
    // Up to here the window is unchanged, so after a failed send the player can still edit the
    // goods and press start again.
    if (!SendStallRequest(request))
        return;

    // Every entry is released first, including those whose cell is empty now; otherwise OnSold
    // could take an item of an earlier sale for one of this sale. The followers are separate from
    // m_cells, so emptying the window does not touch them.
    for (size_t i = 0; i < kCellCount; ++i)
    {
        m_onSale[i].GiveBack();
        if (const CUIItemIcon* icon = m_cells[i].Icon())
            m_onSale[i].Follow(*this, icon->item);
    }
    m_bSelling = true;
    m_pEditTitle->KillFocus();
    m_pBtnStart->SetVisible(false);
    m_pBtnStop->SetVisible(true);
    g_pUIHandler->SetInfo(InfoButton::Inventory, false);
}

void CUIPersonShop::StopSelling()
{
    // m_onSale is left as it is, so OnSold can still find the item when word of a sale arrives
    // after closing.
    SendStallRequest(Request(Command::PersonShop, PersonShopSub::Close));
    m_bSelling = false;
    // Whoever sits in a stall cannot move, so this must not wait for the answer.
    g_pMyPlayer->ShowMarketStall(false);
}

int32_t CUIPersonShop::OnSold(int cell)
{
    const ItemInstance* sold = cell < int{kCellCount} ? m_onSale[static_cast<size_t>(cell)].Item() : nullptr;
    if (!sold)
        return 0;
    // The id is read before the deletion, because sold points at what the follower holds, and the
    // follower loses the item along with the bag.
    const int32_t itemId = sold->itemId;
    // The cell empties itself, as it follows the item.
    g_pMyPlayer->DeleteInvenItem(sold->slot);
    return itemId;
}

void CUIPersonShop::CloseIfEmpty()
{
    if (IsVisible() && CountCells() == 0)
        SetVisible(false);
}

// ---- Buying

bool CUIPersonShop::Visit(int keeperSid, const std::string& title)
{
    const auto keeper = static_cast<uint16_t>(keeperSid);
    // The order matters: an open visit request stops a second from being sent, and the wait begins
    // only after a successful send, as no answer would come to end it otherwise.
    if (m_visitPending || !SendStallRequest(Request(Command::PersonShop, PersonShopSub::Visit).U16(keeper)))
        return false;
    m_visitPending.Begin();
    g_VisitedStall = {keeperSid, title};
    return true;
}

void CUIPersonShop::VisitPlayer(int sid)
{
    // A player who is not among the known entities is not visited, as the title is taken from the
    // entity.
    if (const CPlayer* keeper = g_pLifeEntityMgr->FindPlayer(sid))
        Visit(sid, keeper->m_strShopTitle);
}

void CUIPersonShop::ShowGoods(const std::vector<ItemInstance>& goods)
{
    // An answer that comes this late must take neither the player's own stall away nor a trade, nor cover the
    // way back to life.
    if (IsVisible() ? !m_visiting : !MayBeginWithAnother())
        return LeaveShop();

    // Read before SetVisible, which would make every arrival look like a refresh. Only an arrival
    // docks the bag; later lists leave it where the player has put it.
    const bool isArriving = !IsVisible();
    m_visiting = true;
    // Starts at half size; ShowGood raises it when goods lie in the second half of the cells.
    m_bPremium = false;
    for (size_t cell = 0; cell < kCellCount; ++cell)
    {
        // Cells are matched by toSlot and not by position in the list. A cell without an offer
        // gets an empty item, which clears what it showed.
        const auto offered = std::ranges::find(goods, cell, &ItemInstance::toSlot);
        ShowGood(cell, offered == goods.end() ? ItemInstance{} : *offered);
    }
    g_pUIHandler->SetInfo(InfoButton::Inventory, true);
    SetVisible(true);
    // What is bought is dropped into the bag, so that must not lie behind the stall.
    if (isArriving)
        g_pUIHandler->GetInventory()->Dock(*this);
}

void CUIPersonShop::ShowGood(size_t cell, const ItemInstance& item)
{
    // What is still on sale keeps its icon, as the visitor may be dragging it.
    if (const ItemInstance* shown = m_cells[cell].Item(); !shown || *shown != item)
    {
        // A click that was on its way agrees to no other price.
        if (shown && item.itemId != 0)
            g_Attention.Renew(*this);
        // The goods belong to the keeper, so the new icon is put in with Hold::Nothing, unlike the
        // player's own goods, which are held whole.
        m_cells[cell].GiveBack();
        m_prices[cell] = item.price;
        if (m_cells[cell].Put(*m_apArea[cell], item, PlacedItem::Hold::Nothing))
            UpdateAppraisalMark(*m_cells[cell].Icon());
    }
    // Goods in cell 7 switch to the full layout, since 7 is at least 6. The flag is only ever
    // raised here, so later empty cells do not undo it.
    m_bPremium |= m_cells[cell].Icon() && cell >= kCellCount / 2;
}

void CUIPersonShop::Buy(const ItemInstance& item, int bagSlot)
{
    // The next stall is named already, while the goods are still those of the last.
    if (m_visitPending.IsOut())
        return;
    ByteWriter request = Request(Command::PersonShop, PersonShopSub::Buy);
    request.U16(static_cast<uint16_t>(g_VisitedStall.keeperSid))
        .U16(item.toSlot)
        .U16(static_cast<uint16_t>(bagSlot));
    // Remembered only once the request is out, and as a full copy, so that OnBought can build the
    // bag item even if the stall shows other goods by then.
    if (SendStallRequest(request))
        m_wanted[item.toSlot] = item;
}

void CUIPersonShop::OnBought(int cell, int bagSlot)
{
    // Extracting removes the entry, so a repeated answer for the same cell adds nothing to the bag
    // a second time.
    const auto bought = m_wanted.extract(cell);
    if (bought.empty())
        return;
    ItemInstance item = bought.mapped();
    // By now the player may be at another stall.
    if (const ItemInstance* shown = m_visiting ? ItemIn(cell) : nullptr;
        shown && shown->itemId == item.itemId)
        Cell(cell).GiveBack();
    // The copy still describes an offer. It needs its bag slot, and must lose price and stall cell
    // before it goes into the bag.
    item.slot = static_cast<uint16_t>(bagSlot);
    item.price = 0;
    item.toSlot = 0;
    g_pMyPlayer->AddInvenItem(item);
}

void CUIPersonShop::OnLeft()
{
    if (!m_visiting || !IsVisible())
        return;
    // Cleared before the window is hidden, so that the hiding is no longer that of a visitor who
    // walks away.
    m_visiting = false;
    CancelPickedItem();
    SetVisible(false);
}

// Only drops the dragged item and tells the server. The window and m_visiting stay as they are, so
// callers must deal with those themselves.
void CUIPersonShop::LeaveShop()
{
    CancelPickedItem();
    SendStallRequest(Request(Command::PersonShop, PersonShopSub::Leave));
}
