#pragma once

#include "base/TimePoint.h"
#include "windows/items/ChoiceListWnd.h"

class ByteReader;

// Lists the stalls of the server, which the player can visit from afar.
class CUIShopLIstCash : public ChoiceListWnd
{
public:
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Close() override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

    // Hides the window, or asks for the list that will open it.
    void ToggleShopList();
    void OnShopListPacket(ByteReader& in);

private:
    enum class Status : uint8_t
    {
        Open = 2,
        Listed = 3,  // but not to be visited
    };

    struct Stall
    {
        uint16_t keeper = 0;
        Status status = Status::Listed;
        std::string title;
    };

    void FillRow(CJ8UIString& text, std::optional<int> item) override;
    void GoTo(int item) override;
    void OnChosen() override;

    std::vector<Stall> m_stalls;
    std::optional<TimePoint> m_lastVisit;
};
