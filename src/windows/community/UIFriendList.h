#pragma once

#include "ui/J8UIBase.h"
#include "ui/RowList.h"
#include "world/Friends.h"

#include <array>

class CJ8UIButton;
class CJ8UIEdit;
class CJ8UIString;

// The player's friends, and on a second tab those whom it has blocked. Each has a memo. A right press on a
// friend offers what can be done together.
class CUIFriendList : public CJ8UIBase
{
public:
    CUIFriendList();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;

private:
    static constexpr size_t kRowCount = 15;

    struct Row
    {
        CJ8UIString* name = nullptr;
        CJ8UIButton* memo = nullptr;
    };

    void ShowTab(FriendKind tab);
    void Refresh();
    void ShowNote(const Row& row, const FriendEntry* entry) const;
    void FillRow(const Row& row, const FriendEntry* entry);
    FriendEntry* EntryInRow(int row) const;
    void Select(const FriendEntry& entry);
    void Deselect();
    // Puts the highlight and the menu where the selected entry is shown now.
    void FollowSelected();

    void Add();
    void Remove();
    void ToggleMemo(int row);
    void SaveMemo();
    void CloseMemo();
    void ShowMenu(bool show);
    // Ends the typing of a name, closes the menu and gives the selected friend's name.
    std::string TakeChosenName();
    void ToggleMessenger();
    void Invite();
    void WriteLetter();
    void Whisper();

    FriendKind m_tab = FriendKind::Friend;
    std::vector<int32_t> m_listed;  // the ids of the tab's entries
    RowList m_list;
    std::optional<int32_t> m_selectedId;
    int m_shownRevision = -1;

    std::array<Row, kRowCount> m_rows;
    std::array<CJ8UIButton*, 2> m_tabs{};
    std::array<CJ8UIButton*, 3> m_menu{};
    CJ8UIButton* m_messengerButton = nullptr;
    CJ8UIBase* m_highlight = nullptr;
    CJ8UIBase* m_scrollBar = nullptr;
    CJ8UIBase* m_scrollFrame = nullptr;
    CJ8UIEdit* m_name = nullptr;
    CJ8UIEdit* m_memo = nullptr;
};
