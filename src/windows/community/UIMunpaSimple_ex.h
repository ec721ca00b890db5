#pragma once

#include "ui/EditableText.h"
#include "ui/J8UIBase.h"
#include "ui/RowList.h"
#include "windows/community/GuildMembers.h"

#include <array>

class CJ8UIButton;
class CJ8UIString;
class ChildBinder;

// The player's guild, and the list of its members with a menu for each of them.
class CUIMunpaSimple_ex : public CJ8UIBase
{
public:
    CUIMunpaSimple_ex();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

    // Shown in place of the guild's name, and to a player without a guild from then on.
    void SetDateText(const std::string& text);
    const GuildOrder& GetOrder() const { return m_order; }
    // The other way round when the list is sorted by that column already.
    void SortBy(GuildColumn column);

private:
    static constexpr size_t kRowCount = 15;
    static constexpr size_t kColumnCount = 4;

    enum Button
    {
        kEmblem,
        kOfficials,
        kBattleRealm,
        kBoard,
        kDonation,
        kLeave,
        kClose,
        kButtonCount,
    };

    enum MenuButton
    {
        kWhisper,
        kMail,
        kMemo,
        kExpel,
        kMenuButtonCount,
    };

    struct Row
    {
        CJ8UIBase* base = nullptr;
        std::array<CJ8UIString*, kColumnCount> texts{};
        CJ8UIBase* memoIcon = nullptr;
    };

    void BindList(const ChildBinder& bind);
    void BindMenu(const ChildBinder& bind);

    // Shows what is new about the guild.
    void Follow();
    void ShowGuild();
    void ShowButtons();
    // Again after somebody has come or gone; in the same order otherwise.
    void ListMembers(bool sortAgain);
    void FillRow(int row, std::optional<int> item);
    void MarkColumn();
    bool TakeRowClick(MouseFlags flags, Point point);

    void OnButton(Button button);
    void ToggleEmblemChooser();
    void ToggleOfficials();
    void ToggleBoard();
    void OpenDonation();
    static void OpenBattleRealm();
    void AskLeave();

    void OpenMenu(const MunpaMember& member, Point point);
    void OnMenu(MenuButton button);
    void WriteMail(const std::string& name);
    void BeginMemo(const MunpaMember& member);
    void SendMemo(std::string text) const;
    // Null for no item, and for one that has just gone.
    const MunpaMember* MemberOf(std::optional<int> item) const;

    std::array<CJ8UIButton*, kButtonCount> m_buttons{};
    std::array<CJ8UIString*, 4> m_lines{};  // name, grade, power, and who is in the game
    std::array<CJ8UIBase*, 2> m_factions{};
    std::string m_dateText;

    std::array<Row, kRowCount> m_rowParts;
    RowList m_rows;
    CJ8UIBase* m_listArea = nullptr;
    CJ8UIButton* m_showAll = nullptr;
    std::vector<int> m_sorted;  // indices of the guild's members
    std::vector<int> m_listed;  // those of them that the list shows

    std::array<CJ8UIString*, kColumnCount> m_headers{};
    std::array<CJ8UIBase*, 2> m_arrows{};  // down and up
    GuildOrder m_order;

    CJ8UIBase* m_menu = nullptr;
    int m_menuRow = 0;         // beside which it stands
    int32_t m_menuMember = 0;  // whom the menu was opened for, and whose memo is typed
    std::array<CJ8UIButton*, kMenuButtonCount> m_menuButtons{};
    EditableText m_memo;
    CJ8UIEdit* m_memoField = nullptr;

    bool m_isOpen = false;
    int m_changesSeen = 0;
    int m_listChangesSeen = 0;
};
