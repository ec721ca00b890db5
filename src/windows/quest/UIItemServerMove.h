#pragma once

#include "ui/J8UIBase.h"
#include "ui/ScrolledPane.h"
#include "windows/items/PlacedItem.h"

#include <array>
#include <span>

class CJ8UIString;

// Moves the character to another server, for an item. It lists the servers, then what the chosen one still
// requires, and the server has the last word.
class CUIItemServerMove : public CJ8UIBase
{
public:
    static constexpr size_t kRequirementCount = 8;
    using Requirements = std::array<uint8_t, kRequirementCount>;

    CUIItemServerMove();

    // For an item of the bag. The window opens with the answer.
    void AskServers(const ItemInstance& item);
    // Ends at the first that it lists already.
    void SetServerList(std::span<const uint8_t> servers);
    void SetRequirements(const Requirements& requirements);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    struct Server
    {
        uint8_t index = 0;
        CJ8UIString* text = nullptr;
    };

    void Reset();
    void ClearLines();
    void ClearRequirements();
    void AddRequirementLine(int32_t textId);
    // All but the faction's, which the server judges.
    bool AllRequirementsMet() const;
    void ToggleServerList();
    void Choose(uint8_t server);
    void Confirm();
    void MoveTo(uint8_t server);

    CJ8UIString* m_chosenName = nullptr;
    CJ8UIString* m_linePattern = nullptr;
    CJ8UIBase* m_tick = nullptr;
    ScrolledPane m_lines;
    int m_lineCount = 0;

    std::vector<Server> m_servers;
    std::optional<uint8_t> m_chosen;
    Requirements m_requirements{};
    PlacedItem m_item;
};
