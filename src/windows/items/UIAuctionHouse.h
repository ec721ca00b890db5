#pragma once

#include "ui/EditableText.h"
#include "ui/FlipBook.h"
#include "ui/Pending.h"
#include "ui/RowList.h"
#include "windows/items/auction/AuctionRow.h"
#include "windows/items/auction/AuctionSale.h"
#include "windows/items/auction/AuctionSearch.h"

class CJ8UITree;

// The auction house: on one tab the player searches and buys, on the other it sells. The server does the
// searching, and sends a page at a time.
class CUIAuctionHouse : public CJ8UIBase
{
public:
    CUIAuctionHouse();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

    // An item of the bag that the player wants to sell.
    void PlaceItemForSale(const CUIItemIcon& icon);
    // As it is typed on the keypad.
    void SetPrice(int64_t price) { m_registerPanel.SetPrice(price); }

    // The reply to any of its requests. Nothing is read while the window is hidden.
    void OnAuctionPacket(ByteReader& in);

private:
    enum class Tab
    {
        Search,
        Sales,
        None,
    };
    static constexpr size_t kTabCount = 2;
    static constexpr size_t kRowCount = 8;
    static constexpr size_t kRegistrationLimit = 10;
    static constexpr size_t kColumnCount = 4;
    static constexpr size_t kPageButtonCount = 3;

    // What a tab lists.
    struct Listing
    {
        std::vector<AuctionEntry> entries;
        std::vector<size_t> shown;  // those whose item is known
        RowList rows;
        CJ8UIBase* scrollBar = nullptr;

        AuctionEntry* Find(int32_t id);
    };

    // A field for one of the things to search for. While it is closed, its text shows what is in force.
    struct Input
    {
        EditableText text;
        CJ8UIEdit* field = nullptr;
        CJ8UIString* value = nullptr;
    };
    static constexpr size_t kInputCount = 5;

    static constexpr size_t FirstRow(Tab tab) { return tab == Tab::Search ? 1 : 0; }
    Listing& ListOf(Tab tab) { return tab == Tab::Sales ? m_sales : m_results; }

    void BindList(const ChildBinder& bind);
    void BindSearch(const ChildBinder& bind);
    void BindSales(const ChildBinder& bind);
    void Open();
    void Reset();
    void SelectTab(Tab tab);
    // From the start, or from where it is scrolled to.
    void ShowList(Tab tab);
    void RefreshRows(Tab tab);
    void SetRow(Tab tab, size_t row, std::optional<int> item);
    void UpdateCountText();
    std::optional<AuctionEntry> TakeEntryById(Tab tab, int32_t id);

    // ---- Waiting for a reply. For a new list, that is said in place of the old one.

    void Await();
    void AwaitList();
    void EndWaiting();
    void SetControlsEnabled(bool usable);
    void ShowListMessage(int32_t textId);

    // ---- Searching (UIAuctionHouseSearch.cpp)

    void BeginEdit(int index);
    void EndEdits();
    void CommitEdit(int index, const std::string& text);
    // Takes over what has been typed, if the field is open.
    void FinishEdit(int index);
    void ReleaseAt(Point point);
    void SearchFromInputs(int32_t page, int16_t order);
    void SearchFromTree();
    void SendSearch(const AuctionSearchCriteria& search);
    void SortBy(int column);
    void SetSortMark();
    void GoToPage(int page);
    void SetPageButtons();

    // ---- Buying and selling (UIAuctionHouseTrades.cpp)

    void OnAction(size_t row);
    void AskBuy(const AuctionEntry& entry);
    void SendBuy(int32_t id);
    void AskCancel(const AuctionEntry& entry);
    void DropOnSale();
    bool CanRegister(const CUIItemIcon& icon);
    void OpenPriceKeypad();
    void AskRegister();
    void SendRegister(const ItemInstance& item, int64_t price);
    void RequestMySales();
    void Collect(int32_t id);
    void CollectAll();
    void SendCollect(std::span<const AuctionEntry* const> entries);

    void OnSearchResult(ByteReader& in);
    void OnRegistered(ByteReader& in);
    void OnBought(ByteReader& in);
    void OnMySalesList(ByteReader& in);
    void OnCollected(ByteReader& in);
    void SortSales();

    Tab m_currentTab = Tab::None;  // none while the window is closed
    std::array<CJ8UIButton*, kTabCount> m_tabs{};
    Listing m_results;
    Listing m_sales;
    std::array<AuctionRow, kRowCount> m_rows;
    CJ8UIBase* m_listArea = nullptr;
    CJ8UIString* m_listMessage = nullptr;
    FlipBook m_loading;
    Pending m_answer;
    bool m_searchAgain = false;  // the player has changed the search while an answer was awaited

    CJ8UITree* m_tree = nullptr;
    std::vector<CJ8UIBase*> m_searchControls;  // shown on the first tab only
    std::array<Input, kInputCount> m_inputs;
    std::array<CJ8UIButton*, 2> m_options{};
    CJ8UIButton* m_searchButton = nullptr;
    AuctionSearchCriteria m_criteria;      // as the inputs say
    AuctionSearchCriteria m_lastCriteria;  // as sent
    int16_t m_sortOrder = 1;

    CJ8UIBase* m_titleBar = nullptr;
    std::array<CJ8UIString*, kColumnCount> m_titles{};
    std::array<CJ8UIBase*, 2> m_sortMarks{};
    std::array<CJ8UIString*, kPageButtonCount> m_pages{};
    std::array<CJ8UIButton*, 2> m_pageButtons{};
    std::array<int, kPageButtonCount> m_shownPages{};  // 0 for none
    int m_currentPage = 1;
    int m_pageCount = 1;

    AuctionSale m_registerPanel;
    CJ8UIString* m_entryCount = nullptr;
    CJ8UIButton* m_registerButton = nullptr;
    CJ8UIButton* m_collectButton = nullptr;
    AuctionEntry m_selectedEntry;  // asked for last
};
