/*
 * Declares a window that pairs a scrolled list of eleven rows, three texts to a row, with five
 * totals and a field for an amount. The row list hands FillRow a row and perhaps an item.
 */
#pragma once

#include "ui/J8UIBase.h"
#include "ui/Pending.h"
#include "ui/RowList.h"

#include <array>

class CJ8UIEdit;
class CJ8UIString;
class ChildBinder;

// What the members have given to the guild. It takes the place of the guild's window.
class CUIDonation : public CJ8UIBase
{
public:
    CUIDonation();

    // Public, so that code outside the window can end the wait kept in m_donation.
    void EndRequest() { m_donation.End(); }

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr size_t kRowCount = 11;
    static constexpr size_t kColumnCount = 3;
    static constexpr size_t kTotalCount = 5;
    static constexpr float kAnswerSeconds = 3;

    void Refresh();
    void FillRow(int row, std::optional<int> item);
    void Donate();

    // The row is the first index, the column the second.
    std::array<std::array<CJ8UIString*, kColumnCount>, kRowCount> m_rowTexts{};
    RowList m_rows;
    CJ8UIBase* m_listArea = nullptr;
    std::array<CJ8UIString*, kTotalCount> m_totals{};
    CJ8UIEdit* m_amount = nullptr;
    Pending m_donation{kAnswerSeconds};
    int m_changesSeen = 0;
    int64_t m_moneyShown = -1;
    bool m_isOpen = false;
};
