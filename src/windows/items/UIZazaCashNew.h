#pragma once

#include "ui/Pending.h"
#include "ui/ScrolledPane.h"
#include "ui/UIPtr.h"
#include "windows/items/CashGoods.h"

class CJ8UIButton;
class CJ8UIImage;
class CJ8UIString;
class ChildBinder;
class CUIChr_View;
class CUIZazaSaveCash;

// The cash shop. Its goods come from the tables; the server tells the account's two balances and what is left
// of limited goods, and decides each purchase.
class CUIZazaCashNew : public CJ8UIBase
{
public:
    CUIZazaCashNew();
    ~CUIZazaCashNew() override;

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    // Asks the server, and is hidden by its answer or when none comes.
    void Close() override;
    void Tick() override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

    // With the first such goods chosen, if the tab has any.
    void SelectTabAndGoods(int tab, int32_t itemId);
    bool IsChargePageShown() const;
    CUIChr_View* GetChrView();

    // ---- The server's replies

    void SetBalances(int32_t first, int32_t second);
    void ShowBalanceMessage(int32_t messageId);
    void OnStockCount(int32_t itemId, int count);

private:
    // A scrolled text with its heading and background.
    struct Description
    {
        ScrolledPane pane;
        CJ8UIBase* area = nullptr;
        CJ8UIString* pattern = nullptr;
        CJ8UIBase* barBackground = nullptr;
    };

    ChildBinder Within(CJ8UIBase& part);
    void BindTexts(const ChildBinder& bind);
    void BindDescriptions(const ChildBinder& bind);

    void ShowTab(int tab);
    void RequestStock(const CashGoods& goods) const;
    void FillGoodsList();
    void HighlightCell(std::optional<size_t> index);

    void SelectGoods(const CashGoods& goods);
    void ShowSelectedGoods();
    void ClearSelection();
    void ShowNotice(bool show);
    static void SetDescription(Description& description, std::string_view text);

    void ShowOwnCharacter();
    void Preview();
    void Buy();
    void OpenChargePage() const;

    Pending m_leaving;
    CashGoodsLists m_goods;
    int m_tab = 0;
    const CashGoods* m_selected = nullptr;
    bool m_noticeShown = false;
    std::array<int64_t, 2> m_balances{};

    ScrolledPane m_list{ScrolledPane::Bar::Always};
    std::vector<CJ8UIBase*> m_cells;  // of the shown tab, in its order
    std::optional<size_t> m_highlighted;
    std::array<Description, 2> m_descriptions;

    UIPtr<CUIZazaSaveCash> m_chargeWnd;
    CUIChr_View* m_chrView = nullptr;  // from its first use on
    UIPtr<CJ8UIBase> m_selectedIcon;
    CJ8UIImage* m_expiredMark = nullptr;

    std::array<CJ8UIButton*, CashGoodsLists::kTabCount> m_tabs{};
    std::array<CJ8UIString*, 2> m_balanceTexts{};
    std::array<CJ8UIString*, 4> m_labels{};
    std::array<CJ8UIBase*, 4> m_labelImages{};
    std::array<CJ8UIString*, 2> m_notice{};
    CJ8UIBase* m_cellPattern = nullptr;
    CJ8UIBase* m_listArea = nullptr;
    CJ8UIBase* m_previewArea = nullptr;
    CJ8UIBase* m_selectedPanel = nullptr;
    CJ8UIBase* m_cannotTryOn = nullptr;
    CJ8UIString* m_stockText = nullptr;
    CJ8UIButton* m_buyButton = nullptr;
};
