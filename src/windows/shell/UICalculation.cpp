#include "windows/shell/UICalculation.h"

#include "base/CodeSet.h"
#include "data/CommonMessages.h"
#include "net/EntryWait.h"
#include "net/commands/GuildCommands.h"
#include "net/commands/ItemCommands.h"
#include "net/commands/TradeCommands.h"
#include "ui/ChildBinder.h"
#include "windows/character/UIInitiate.h"
#include "windows/community/UIPostSub.h"
#include "windows/crafting/UIItemExchange.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/events/UIPrice.h"
#include "windows/items/AgreedItems.h"
#include "windows/items/ItemMoves.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIAuctionHouse.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIPersonShop.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemRequests.h"
#include "world/player/MyPlayer.h"

#include <limits>

namespace
{
constexpr uint8_t kIntoGuildStorage = 1;
constexpr uint8_t kOutOfGuildStorage = 2;

constexpr int32_t kMessageStackTooSmall = 10063;

bool IsOutOfThePurse(KeypadMode mode)
{
    using enum KeypadMode;
    return IsOneOf(mode, TradeMoney, Deposit, GuildDeposit, Initiation, MailMoney);
}

// There, nothing takes back what has been put in before.
bool MayBeNothing(KeypadMode mode)
{
    return IsOneOf(mode, KeypadMode::TradeMoney, KeypadMode::MailMoney);
}

void MoveGuildMoney(uint8_t direction, int64_t amount)
{
    SendCommand(Request(Command::Guild, GuildSub::StorageMoney).U8(direction).I64(amount));
}
}  // namespace

bool CUICalculation::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUICalculation");
    BindButtons(bind);
    m_money = bind.Text("Text_Money");
    return true;
}

void CUICalculation::SetVisible(bool visible)
{
    if (!visible)
        m_asker = Asker::Player;
    Keypad::SetVisible(visible);
}

void CUICalculation::Ask(const Asker& asker, KeypadMode mode, const ItemInstance& about)
{
    if (asker.IsHidden())
        return;
    m_asker = asker;
    m_mode = mode;
    item = about;
    SetVisible(true);
}

void CUICalculation::EndFor(const CJ8UIBase& window)
{
    if (m_asker.IsWithin(window))
        SetVisible(false);
}

int64_t CUICalculation::Limit() const
{
    return m_mode == KeypadMode::Purchase ? std::numeric_limits<uint16_t>::max() : kLimit;
}

void CUICalculation::Reset()
{
    amount = 1;
    m_fresh = true;
    m_isTyped = false;
    ShowAmount();
}

void CUICalculation::ShowAmount()
{
    m_money->SetString(FormatNumber(amount));
    SetMoneyColor(m_money, amount);
}

void CUICalculation::PreviewAuctionPrice() const
{
    if (m_mode == KeypadMode::AuctionPrice)
        g_pUIHandler->GetUIAuctionHouse()->SetPrice(amount);
}

void CUICalculation::TypeDigit(int digit)
{
    m_isTyped = true;
    if (std::exchange(m_fresh, false))
        amount = 0;

    Append(amount, digit);
    ShowAmount();
    PreviewAuctionPrice();
}

void CUICalculation::Backspace()
{
    m_fresh = false;
    amount /= 10;
    if (amount < 1)
        Reset();
    ShowAmount();
    PreviewAuctionPrice();
}

void CUICalculation::Confirm()
{
    // Goods are offered at once, and bought at once for the single coin that the pad begins with.
    if (m_money->GetString().empty() || (m_mode == KeypadMode::ShopPrice && !m_isTyped))
        Refuse(kMessageNoAmount);
    else if (IsOutOfThePurse(m_mode) && amount > g_pMyPlayer->m_llMoney)
    {
        Refuse(kMessageMoneyMissing);
        m_fresh = true;
    }
    else if ((amount > 0 || MayBeNothing(m_mode)) && HandOver())
        SetVisible(false);
}

bool CUICalculation::HandOver()
{
    switch (m_mode)
    {
    case KeypadMode::Purchase: return Purchase();
    case KeypadMode::ShopPrice: SetShopPrice(); break;
    case KeypadMode::TradeMoney: SendCommand(Request(Command::Trade, TradeSub::Money).I64(amount)); break;
    case KeypadMode::Deposit: SendCommand(Request(Command::Money, MoneySub::Deposit).I64(amount)); break;
    case KeypadMode::Withdraw: SendCommand(Request(Command::Money, MoneySub::Withdraw).I64(amount)); break;
    case KeypadMode::Split: Split(); break;
    case KeypadMode::GuildDeposit: MoveGuildMoney(kIntoGuildStorage, amount); break;
    case KeypadMode::GuildWithdraw: MoveGuildMoney(kOutOfGuildStorage, amount); break;
    case KeypadMode::Initiation: g_pUIHandler->GetUIInitiate()->OfferMoney(amount); break;
    case KeypadMode::MailMoney: g_pUIHandler->GetUIPostSub()->SetMoney(amount); break;
    case KeypadMode::Bid:
        g_pUIHandler->GetUIPrice()->ConfirmBid(g_pUIHandler->GetUIPrice()->GetBidEventId(), amount);
        break;
    case KeypadMode::AuctionPrice: PreviewAuctionPrice(); break;
    }
    return true;
}

bool CUICalculation::Purchase()
{
    // What has been bought last may still be on its way to the same slot.
    if (g_PendingItems.buy)
        return false;

    g_PendingItems.buy = g_pUIHandler->GetUIItemShop()->SendPurchase(item, static_cast<int>(amount));
    return true;
}

void CUICalculation::SetShopPrice()
{
    g_pUIHandler->GetUIPersonShop()->SetCellPrice(item.toSlot, amount);
}

void CUICalculation::WithdrawShopItem()
{
    g_pUIHandler->GetUIPersonShop()->RemoveCell(item.toSlot);
    item = {};
}

void CUICalculation::Split()
{
    const ItemInstance* stack = FindAgain(item);
    if (!stack)
        return;
    if (amount > stack->count)
    {
        Refuse(kMessageStackTooSmall);
        return;
    }

    const std::optional<int> target = RequireStillEmpty(item.toSlot);
    if (!target)
        return;

    ItemInstance part = stack->Towards(*target);
    part.toSlot2 = static_cast<uint16_t>(amount);
    if (amount == stack->count)
        g_PendingItems.move = SendItemRequest(ItemSub::Move, part);
    else
        g_PendingItems.merge = SendItemRequest(ItemSub::Split, part);
}

void CUICalculation::Cancel()
{
    switch (m_mode)
    {
    case KeypadMode::ShopPrice: WithdrawShopItem(); break;
    case KeypadMode::TradeMoney: g_pUIHandler->GetUIItemExchange()->EnableMoneyButton(); break;
    case KeypadMode::Split: g_PendingItems.merge.End(); break;
    case KeypadMode::AuctionPrice: g_pUIHandler->GetUIAuctionHouse()->SetPrice(0); break;
    default: break;
    }
    SetVisible(false);
}
