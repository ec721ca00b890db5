#pragma once

#include "ui/J8UIBase.h"
#include "ui/RowList.h"

#include <array>

class CJ8UIButton;
class CJ8UIString;
struct MunpaMember;

// The positions of the guild's members, which its leader can change. He can also send members away.
class CUIMunpa_MemberOfficial : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr size_t kRowCount = 10;
    static constexpr size_t kPositionCount = 5;

    struct Row
    {
        CJ8UIString* name = nullptr;
        CJ8UIString* position = nullptr;
        CJ8UIButton* change = nullptr;
        CJ8UIButton* expel = nullptr;
    };

    void Follow();
    void ListMembers();
    void FillRow(int row, std::optional<int> item);
    void TogglePositions(int row);
    void ShowPositions(bool show);
    void AskPosition(uint8_t position) const;
    const MunpaMember* MemberInRow(int row) const;

    std::array<Row, kRowCount> m_rowParts;
    RowList m_rows;
    CJ8UIBase* m_scrollBar = nullptr;
    std::array<CJ8UIButton*, kPositionCount> m_positions{};  // the lowest first
    int32_t m_chosen = 0;                                    // the member whose position is being changed
    int m_chosenRow = 0;
    int m_changesSeen = 0;
};
