#pragma once

#include "ui/J8UIBase.h"
#include "ui/RowList.h"

#include <array>

class CJ8UIButton;
class CJ8UIString;

// How a war has ended: the fighters of either side, or the guilds. A click on a heading sorts the list anew.
class CUIZazaWarEnd : public CJ8UIBase
{
public:
    struct Fighter
    {
        std::string name;
        uint8_t side = 0;
        uint32_t damage = 0;
        uint32_t kills = 0;
        int grade = 0;  // the place by damage, from 1
    };

    struct Guild
    {
        std::string name;
        std::array<uint32_t, 3> values{};
    };

    // Those of neither side are left out.
    void ShowSideRanking(uint8_t winner, const std::vector<Fighter>& fighters);
    void ShowGuildRanking(const std::string& title, std::vector<Guild> guilds);
    void SetTitleText(std::string_view text);

    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    static constexpr size_t kRowCount = 20;
    static constexpr size_t kColumnCount = 4;

    enum class Order
    {
        Name,
        Damage,
        Grade,
        Kills,
    };

    // The name, the damage, the grade and the kills; or what guilds have in their place.
    using Row = std::array<CJ8UIString*, kColumnCount>;

    const std::vector<Fighter>& ShownSide() const { return m_sides.at(m_shownSide); }
    void SelectSide(size_t side);
    void SetOrder(Order order);
    void SortSide(size_t side);
    void SortGuilds();
    void FillRow(size_t row, std::optional<int> item);
    static void SetRow(const Row& row, const std::array<std::string, kColumnCount>& texts, bool isOwn);

    std::array<CJ8UIBase*, 2> m_sideMarks{};
    std::array<CJ8UIString*, 2> m_sideNames{};
    std::array<CJ8UIButton*, kColumnCount> m_headings{};
    CJ8UIString* m_winLine = nullptr;
    std::array<Row, kRowCount> m_rows{};
    RowList m_list;

    bool m_forGuilds = false;
    uint8_t m_winner = 0;
    std::array<std::vector<Fighter>, 2> m_sides;
    size_t m_shownSide = 1;
    std::vector<Guild> m_guilds;
    Order m_order = Order::Damage;
};
