#pragma once

#include "ui/J8UIBase.h"
#include "ui/Pending.h"

#include <array>

class ByteWriter;
class CJ8UIButton;
class CJ8UIString;
struct Disciple;

// The group of a master and its disciples: who belongs to it, and how many more the master's level allows.
// Here it is founded, left and dissolved.
class CUIMasterInfo : public CJ8UIBase
{
public:
    CUIMasterInfo();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;

    // Asks a player to become a disciple, or says why that cannot be.
    void InviteTarget(int sid);
    void EndRequest() { m_request.End(); }

private:
    static constexpr size_t kRowCount = 11;

    struct Row
    {
        CJ8UIString* name = nullptr;
        CJ8UIString* level = nullptr;
        CJ8UIString* place = nullptr;
        CJ8UIButton* button = nullptr;
        uint32_t discipleId = 0;
        std::string discipleName{};
    };

    void Refresh();
    void FillRow(Row& row, const Disciple* disciple, bool isMe);
    void UpdateMask();
    void AskDismissal(const Row& row);

    Pending m_request{5};  // one that founds, leaves or changes the group
    int m_shownRevision = -1;
    std::array<CJ8UIString*, 2> m_master{};
    std::array<Row, kRowCount> m_rows;
    CJ8UIButton* m_foundButton = nullptr;
    CJ8UIButton* m_dissolveButton = nullptr;
    CJ8UIBase* m_mask = nullptr;
};
