/*
 * Sells goods to the player, takes items from the bag for sale and offers sold items for buying
 * back. Goods and buy-back items share one array of icons, numbered by slot, and each tab shows a
 * stretch of it. OpenShop fills the goods from the tables, while the buy-back part comes from
 * OnBuyBackList. A right press starts buying at once and a left press picks an item up. Buying
 * looks for a free bag slot, asks the player and then tests that slot again before sending, since
 * the bag may have changed meanwhile.
 */
#include "windows/crafting/UIItemShop.h"

#include "base/CodeSet.h"
#include "data/CommonMessages.h"
#include "data/Placeholder.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "input/LocalInput.h"
#include "net/EntryWait.h"
#include "net/commands/BuyBackCommands.h"
#include "net/commands/TradeCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "ui/Tabs.h"
#include "windows/items/AgreedItems.h"
#include "windows/items/ItemMoves.h"
#include "windows/items/OwnIcons.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/Money.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/ItemPrices.h"
#include "world/items/ItemRequests.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextTitle = 244;
constexpr int32_t kTextBuyBackTab = 934;
constexpr int32_t kTextBuyBackWarning = 1000;

constexpr int32_t kMessageAskBuy = 10088;
constexpr int32_t kMessageNotEnoughItems = 53191;

constexpr Color kBuyBackTint = 0xFF804040;

// Equipment positions of goods that are bought by the piece.
constexpr CodeSet kSoldByPiece{11, 14, 18};

// The slot that is to take something bought; nothing, after saying why, when there is none.
std::optional<int> FindTarget(std::optional<int> bagSlot)
{
    if (bagSlot)
        return g_pMyPlayer->GetInvenItem(*bagSlot) ? std::nullopt : bagSlot;

    return RequireEmptyBagSlot();
}

bool CanAfford(const ItemTableRow& row)
{
    const int64_t price = GetGoodsPrice(row);
    // The same price means money for ordinary goods and a number of items for barter goods: with a
    // barterItemId and a price of 5, the player needs five of that item. How many pieces are
    // wanted is not looked at here.
    if (row.barterItemId == 0)
        return g_pMyPlayer->m_llMoney >= price || Refuse(kMessageNotEnoughMoney);
    return CountItemById(row.barterItemId, false) >= price || Refuse(kMessageNotEnoughItems);
}
}  // namespace

bool CUIItemShop::Load(LoadContext& file)
{
    if (!CUIItemWndBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemShop");
    bind.Button("Button_Close").OnClick([this] { SetVisible(false); });
    m_grid.Bind(*bind.Area("Area_Shop"));
    m_tabs = bind.Buttons<3>("Button_Item_%d", 1).OnClick([this](int tab) { ShowTab(tab); });
    m_tabs[kBuyBackTab]->SetText(GetUIString(kTextBuyBackTab));
    m_background = bind.Image("image_use");
    m_warning = bind.Text("sz_warning").Caption(GetUIString(kTextBuyBackWarning)).Hide();
    bind.Text("String_0").Caption(GetUIString(kTextTitle));
    return true;
}

// Opening starts on the first tab and notes the NPC whose id goes out with each purchase, or 0 if
// it is not found. Closing ends a drag only if it began in this shop; an item from the bag stays
// picked up.
void CUIItemShop::SetVisible(bool visible)
{
    CUIItemWndBase::SetVisible(visible);
    if (visible)
    {
        ShowTab(0);
        const CLifeEntity* npc = FindEntity(g_pMyPlayer->m_interaction.talkPartnerSid);
        m_npcId = npc ? npc->GetTID() : 0;
    }
    else if (IsOneOf(s_iPickMode, PickMode::ShopGoods, PickMode::ShopBuyBack))
        CancelPickedItem();
}

void CUIItemShop::Render()
{
    if (!IsVisible())
        return;
    SelectTab(m_tabs, m_tab, UIState::Highlighted);
    CUIItemWndBase::Render();
}

// ---- The goods

void CUIItemShop::OpenShop(int32_t shopId)
{
    // Emptied before the shop is looked up, so an unknown id leaves no goods of the previous shop
    // on show. The buy-back slots are not touched.
    for (const int slot : kGoods)
        IconAt(slot).reset();
    const ShopRow* shop = g_pTableMgr->shops.Find(shopId);
    if (!shop)
        return;

    m_shopId = shopId;
    for (const int32_t pageId : shop->pageIds)
    {
        const ShopPageRow* page = g_pTableMgr->shopPages.Find(pageId);
        if (!page)
            continue;
        // The test of the slot keeps a table row from landing among the buy-back items, which lie
        // in the same array.
        for (const ShopGood& good : page->goods)
            if (const ItemTableRow* row = ItemTable::Find(good.itemId); row && kGoods.Holds(good.slot))
                SetSlotItem({.itemId = good.itemId, .count = row->defaultCount, .slot = good.slot});
    }
    ShowTab(m_tab);
}

// The icons do not remember their page, so SendPurchase has it looked up here. If several pages
// hold the item, the first one counts; 0 means that none does.
int32_t CUIItemShop::FindPageOfItem(int32_t itemId) const
{
    const ShopRow* shop = g_pTableMgr->shops.Find(m_shopId);
    if (!shop)
        return 0;
    for (const int32_t pageId : shop->pageIds)
    {
        const ShopPageRow* page = g_pTableMgr->shopPages.Find(pageId);
        if (page && std::ranges::count(page->goods, itemId, &ShopGood::itemId) > 0)
            return pageId;
    }
    return 0;
}

void CUIItemShop::SetSlotItem(const ItemInstance& item)
{
    if (item.slot > kBuyBack.last || !ItemTable::Find(item.itemId))
        return;
    // A reference, so that the assignment below replaces the icon in the array.
    UIPtr<CUIItemIcon>& icon = IconAt(item.slot);
    // The list comes anew with each sale, while the player may be dragging something out of it.
    if (icon && icon->item == item)
        return;
    icon = CUIItemIcon::Create(item, this);
    UpdateAppraisalMark(*icon);
}

void CUIItemShop::ShowTab(int tab)
{
    m_tab = tab;
    // Each tab starts one full grid after the one before. With 5 columns and 8 rows, for example,
    // tab 2 would begin at slot 80.
    m_grid.ShowFrom(tab * kTabShape.columns * kTabShape.rows);
    m_background->SetColor(IsOnBuyBackTab() ? kBuyBackTint : kWhite);
    m_warning->SetVisible(IsOnBuyBackTab());
    // The list is asked for when its tab is first shown, and again on later showings until an
    // answer has come.
    if (IsOnBuyBackTab() && !m_buyBackKnown)
        m_buyBackRequest.Send(Request(Command::ItemShopAndBin, BuyBackSub::List));
    for (const UIPtr<CUIItemIcon>& icon : m_icons)
        if (icon)
            m_grid.Place(icon.get(), icon->item.slot);
}

void CUIItemShop::RefreshSlots()
{
    // A hidden window needs no update, since SetVisible lays out the icons when it opens.
    if (IsVisible())
        ShowTab(m_tab);
}

void CUIItemShop::SetCellsEnabled(bool enabled)
{
    // Only the icons on show are switched; those of the other tabs keep the state they had.
    for (const UIPtr<CUIItemIcon>& icon : m_icons)
        if (icon && icon->IsVisible())
            icon->SetEnabled(enabled);
}

// ---- Buying

void CUIItemShop::BuyItem(const CUIItemIcon& icon, std::optional<int> bagSlot)
{
    const ItemTableRow* row = icon.GetRow();
    if (!row || !CanAfford(*row))
        return;
    const std::optional<int> target = FindTarget(bagSlot);
    if (!target || g_pMyPlayer->IsDyingOrDead() || !CanPutItem(*target))
        return;

    ItemInstance goods = icon.item;
    // From here on the slot is the one in the bag that takes the goods, no longer the one in the
    // shop. SendPurchase relies on this.
    goods.slot = static_cast<uint16_t>(*target);
    goods.price = GetGoodsPrice(*row);
    // These goods go to the keypad, which asks for a number; all others are bought one at a time
    // after a plain question.
    if (kSoldByPiece.Holds(row->equipPos))
    {
        g_pUIHandler->GetUICalculation()->Ask(*this, KeypadMode::Purchase, goods);
        return;
    }
    goods.count = 1;
    AskToBuy(goods, *row);
}

void CUIItemShop::AskToBuy(const ItemInstance& goods, const ItemTableRow& row)
{
    if (g_PendingItems.buy)
        return;

    const ItemTableRow* payment = ItemTable::Find(row.barterItemId);
    const std::string price =
        payment ? fmt::format("{} {} {}", payment->name, goods.price, GetUIString(kTextPieces))
                : FormatMoney(goods.price);
    // The goods are captured as a copy, because the icon may be gone by the time the player
    // answers. What SendPurchase returns becomes the pending mark, so a purchase that was not sent
    // does not block the next one.
    Ask(kMessageAskBuy, price, row, [this, goods] { g_PendingItems.buy = SendPurchase(goods, goods.count); });
}

void CUIItemShop::Ask(int32_t messageId, const std::string& price, const ItemTableRow& goods,
                      std::function<void()> onYes)
{
    // Each of the texts has a mark for the price, and may have a second one for the goods.
    std::string text = MessageArg(price).PutInto(GetMessageText(messageId));
    // This must follow the price: done first, the name would take the mark meant for the price.
    FillPlaceholder(text, goods.name);
    AskYesNoWithText(*this, messageId, text, std::move(onYes));
}

bool CUIItemShop::SendPurchase(const ItemInstance& goods, int count) const
{
    // FindTarget chose this slot before the question, and something may have been put there since.
    const std::optional<int> target = RequireStillEmpty(goods.slot);
    return target && SendCommand(Request(Command::NpcShop, NpcShopSub::Buy)
                                     .I32(goods.itemId)
                                     .U16(count)
                                     .I32(FindPageOfItem(goods.itemId))
                                     .U16(*target)
                                     .I32(m_npcId));
}

bool CUIItemShop::SendSale(const ItemInstance& item, int count)
{
    // The slot here is the item's own in the bag, and no question is asked at this point.
    return SendCommand(
        Request(Command::NpcShop, NpcShopSub::Sell).I32(item.itemId).U16(count).U16(item.slot));
}

// ---- Buying back

void CUIItemShop::AskBuyBack(const CUIItemIcon& icon, std::optional<int> bagSlot)
{
    if (!icon.GetRow() || g_pMyPlayer->IsDyingOrDead() || g_PendingItems.takeBack)
        return;
    const std::optional<int> target = FindTarget(bagSlot);
    if (!target)
        return;

    const int64_t price = GetBuyBackPrice(icon.item);
    if (g_pMyPlayer->m_llMoney < price)
    {
        Refuse(kMessageNotEnoughMoney);
        return;
    }

    // The copy keeps its slot in the list and carries the bag slot separately as toSlot, as
    // SendBuyBack needs both.
    AskYesNo(*this, FormatTakeBack(*icon.GetRow(), price),
             [this, item = icon.item.Towards(*target)] { SendBuyBack(item); });
}

void CUIItemShop::SendBuyBack(const ItemInstance& item) const
{
    // The list may have changed since the question was asked.
    const CUIItemIcon* icon = kBuyBack.Holds(item.slot) ? m_icons[item.slot].get() : nullptr;
    if (!RequireSameGoods(item, icon))
        return;
    // The request counts cells from the start of the buy-back range, so the item in slot
    // kBuyBack.first + 3 is sent as 3.
    if (const std::optional<int> target = RequireStillEmpty(item.toSlot))
        g_PendingItems.takeBack = Send(Request(Command::ItemShopAndBin, BuyBackSub::Take)
                                           .I32(item.itemId)
                                           .U8(item.slot - kBuyBack.first)
                                           .U16(*target));
}

void CUIItemShop::OnBuyBackList(std::span<const ItemInstance> items)
{
    // This has to come before the return below, so that an empty answer counts as known too and
    // ShowTab does not ask again.
    m_buyBackKnown |= m_buyBackRequest.IsOut();  // a sale tells of goods too, but is no answer
    if (items.empty() || std::ssize(items) > kBuyBack.Count())
        return;

    int next = kBuyBack.first;
    for (ItemInstance item : items)
    {
        if (item.slot >= kBuyBack.Count())
            continue;
        item.slot = static_cast<uint16_t>(item.slot + kBuyBack.first);
        SetSlotItem(item);
        // What lies behind the last item is cleared below, which relies on the cells coming in
        // rising order. Items in cells 0, 1 and 2 leave next at kBuyBack.first + 3, and everything
        // from there to the end is emptied.
        next = item.slot + 1;
    }
    for (; next <= kBuyBack.last; ++next)
        IconAt(next).reset();
    ShowTab(m_tab);
}

void CUIItemShop::OnBuyBackRemoved(int cell)
{
    // The cell counts from the start of the buy-back range, as in the request. The other items
    // keep their places.
    if (cell < kBuyBack.Count())
        IconAt(kBuyBack.first + cell).reset();
}

// ---- The mouse

bool CUIItemShop::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    const CUIItemIcon* icon = FindShownIcon(sender);
    switch (message)
    {
    // While an item is held, clicks on buttons are swallowed, so neither the tab nor the window
    // changes under the drag.
    case UIMessage::Click: return IsItemPicked() || CUIItemWndBase::ReceiveMessage(sender, message);
    case UIMessage::IconLeftPress:
        if (IsItemPicked())
            DropPickedItem();
        else if (icon)
            PickUpItem(IconAt(icon->item.slot).get(),
                       IsOnBuyBackTab() ? PickMode::ShopBuyBack : PickMode::ShopGoods);
        return true;
    case UIMessage::IconRightPress:
        // By the second press of a double click, the list may have moved on.
        if (icon && !IsItemPicked() && !g_pLocalInput->IsSecondPress())
            IsOnBuyBackTab() ? AskBuyBack(*icon) : BuyItem(*icon);
        return true;
    default: return CUIItemWndBase::ReceiveMessage(sender, message);
    }
}

CUIItemIcon* CUIItemShop::FindShownIcon(const CJ8UIBase* control) const
{
    const auto found = std::ranges::find(m_icons, control, [](const auto& icon) { return icon.get(); });
    // Empty slots hold null, so a null control would match one of them; it is tested first, before
    // the icon is looked into.
    return control && found != m_icons.end() && (*found)->IsVisible() ? found->get() : nullptr;
}

void CUIItemShop::DropPickedItem() const
{
    if (!m_grid.IsIn(g_pLocalInput->MousePos()))
        return;
    // Goods dropped back on the shop are simply let go, and nothing is bought or sold.
    if (IsOneOf(s_iPickMode, PickMode::ShopGoods, PickMode::ShopBuyBack) || !s_pPickSource)
        return CancelPickedItem();
    if (s_iPickMode != PickMode::Bag)
        return;

    // A handle of its own, since CancelPickedItem ends the pick that s_pPickSource belongs to. It
    // is tested once more after that call, before the sale is confirmed.
    const UIRef<CUIItemIcon> source = s_pPickSource;
    if (!RequireUnlocked(source->item))
        return;
    PlayOwnItemSound(source->item.itemId);
    CancelPickedItem();
    if (source && source->GetRow() && source->GetRow()->sellAllowed)
        g_pUIHandler->GetInventory()->ConfirmSell(*source);
}

MouseResult CUIItemShop::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    DragPickedItem(point, m_grid.IsIn(point));
    // A press on a tab is passed on as a click at once, without waiting for the button to be
    // released.
    if (flags & mouse::kLeftPress)
        for (CJ8UIButton* tab : m_tabs)
            if (tab->IsIn(point))
                ReceiveMessage(tab, UIMessage::Click);
    return CUIItemWndBase::MouseProc(flags, point, previous);
}
