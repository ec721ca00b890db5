#pragma once

#include "ui/J8UIBase.h"
#include "ui/Pager.h"
#include "ui/Pending.h"

#include <array>

class CJ8UIButton;
class CJ8UIEdit;
class CJ8UIIcon;
class CJ8UIString;
class ChildBinder;

// Who has a price on the head, and the form to put one there or to raise it.
class CUIPKSystem : public CJ8UIBase
{
public:
    struct Entry
    {
        std::string name;
        int64_t amount = 0;
    };

    CUIPKSystem();

    // Also shows the window.
    void SetMode(bool listOnly);
    void OnRequestAnswer(bool accepted);
    // Each is new, or replaces the one of that name.
    void SetList(const std::vector<Entry>& entries);
    // An amount of 0 takes the entry off the list. Others of that name change nothing.
    void UpdateEntry(const Entry& entry);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    static constexpr int kRowCount = 20;
    static constexpr int kPageNumbers = 10;

    enum class Tab : uint8_t
    {
        Register = 0,
        Raise = 1,
        List = 2,
    };

    enum class Order
    {
        Name,
        Amount,
        Grade,
    };

    enum class Grade
    {
        High,
        Middle,
        Low,
    };

    struct Row
    {
        CJ8UIString* name = nullptr;
        CJ8UIString* amount = nullptr;
        CJ8UIString* grade = nullptr;
    };

    void BindForm(const ChildBinder& bind);
    void BindList(const ChildBinder& bind);
    void ReadThresholds();

    void ShowTab(Tab tab);
    void SelectOption(int option);
    void Ask();
    void SendRequest();

    Grade Classify(int64_t amount) const;
    bool IsBefore(const Entry& a, const Entry& b) const;
    void SetSortType(Order order);
    void Sort();
    void ShowPage();
    void ShowRow(const Row& row, const Entry* entry) const;
    void ChoosePage(int page);
    void SetPageGroup(int by);

    std::array<CJ8UIButton*, 3> m_tabs{};
    std::vector<CJ8UIBase*> m_formParts;
    std::vector<CJ8UIBase*> m_listParts;
    Tab m_tab = Tab::List;
    bool m_listOnly = false;

    CJ8UIEdit* m_name = nullptr;
    CJ8UIBase* m_check = nullptr;
    std::array<CJ8UIIcon*, 3> m_optionAreas{};
    std::array<std::array<CJ8UIString*, 3>, 3> m_references{};
    std::optional<uint8_t> m_option;

    std::string m_requestedName;
    Tab m_requestedTab = Tab::List;
    Pending m_request{10};

    std::array<Row, kRowCount> m_rows;
    std::array<CJ8UIString*, kPageNumbers> m_pageNumbers{};
    std::vector<Entry> m_entries;  // as they are shown
    Order m_order = Order::Name;
    Pager m_pages{kRowCount};
    int64_t m_leastForHigh = 0;
    int64_t m_leastForMiddle = 0;
};
