#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIButton;
class CJ8UIString;
class J8UIProgress;

// The members of the dungeon party, in two columns. A click makes one of them the target; the leader's right
// click offers to hand over the lead, or to expel the member.
class CUIDunGeon : public CJ8UIBase
{
public:
    static constexpr size_t kRowCount = 20;

    bool IsMenuOpen() const { return m_contextMember != kNobody; }
    // Also takes the mark off the row that was clicked.
    void HideContextMenu();

    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr size_t kColumnRows = 10;
    static constexpr int32_t kNobody = 0;

    struct Row
    {
        J8UIProgress* hp = nullptr;
        CJ8UIString* name = nullptr;
        CJ8UIString* percent = nullptr;
        CJ8UIBase* image = nullptr;
        CJ8UIBase* absent = nullptr;
    };

    void ShowMembers();
    void MarkChosen();
    void FitToRows();
    std::optional<size_t> RowAt(Point point) const;
    void Select(size_t row);
    void OpenContextMenu(size_t row);
    void PassLead();
    void Expel();

    CJ8UIBase* m_title = nullptr;
    CJ8UIBase* m_choice = nullptr;
    std::array<Row, kRowCount> m_rows;
    std::array<CJ8UIButton*, 2> m_menu{};
    int32_t m_chosenMember = kNobody;
    int32_t m_contextMember = kNobody;  // whom the menu is about
    size_t m_contextRow = 0;            // beside which it stands
    uint32_t m_shownRevision = 0;
};
