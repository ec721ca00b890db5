#pragma once

#include "ui/J8UIBase.h"
#include "ui/Pending.h"

#include <array>
#include <span>

class CJ8UIButton;
class CJ8UIString;

// Somebody who has killed the local player.
struct KillerEntry
{
    uint32_t dwID = 0;
    std::string strName;
    // These five are 0 until the killer has been located.
    uint32_t dwLevel = 0;
    uint32_t dwChannel = 0;
    uint8_t byZone = 0;
    float fPosX = 0;
    float fPosZ = 0;
    // When it happened
    uint8_t byMonth = 0;
    uint8_t byDay = 0;
    uint8_t byHour = 0;
    uint8_t byMinute = 0;
    int32_t dwCount = 0;  // raises the fee for locating
};

// The last who have killed the local player. For a fee the server tells where one of them is.
class CUIKillerSearch : public CJ8UIBase
{
public:
    CUIKillerSearch();

    const KillerEntry* FindEntry(uint32_t id) const;
    // A new one comes first.
    void SetEntry(const KillerEntry& entry);
    void RemoveEntry(uint32_t id);
    void ClearEntries() { m_entries.clear(); }
    void Refresh();
    // The server has located somebody, or refuses to.
    void EndLocating() { m_locating.End(); }

    bool Load(LoadContext& file) override;

private:
    static constexpr size_t kRowCount = 3;

    struct Row
    {
        CJ8UIBase* mark = nullptr;
        CJ8UIString* name = nullptr;
        CJ8UIString* zone = nullptr;
        CJ8UIString* place = nullptr;
        CJ8UIString* time = nullptr;
        CJ8UIString* server = nullptr;
        CJ8UIButton* locate = nullptr;
        CJ8UIButton* remove = nullptr;
    };

    void FillRow(const Row& row, const KillerEntry* entry);
    void ShowMark(const Row& row, const KillerEntry& entry);
    void Locate(uint32_t id);
    void AskRemove(size_t row) const;

    std::array<Row, kRowCount> m_rows{};
    CJ8UIBase* m_stronger = nullptr;
    CJ8UIBase* m_equal = nullptr;
    CJ8UIBase* m_weaker = nullptr;
    std::vector<KillerEntry> m_entries;
    Pending m_locating;  // which raises the fee
};
