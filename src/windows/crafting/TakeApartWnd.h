#pragma once

#include "data/Texts.h"
#include "windows/crafting/CraftingWnd.h"

// A window that gets something out of the item in its first cell. A tool may lie in the second. What has been
// got lies in the bag already, where it is not seen until the player has taken it out of the other cells.
class TakeApartWnd : public CraftingWnd
{
public:
    static constexpr size_t kResultCount = 4;
    // Without an item id where there is none.
    using Results = std::array<ItemInstance, kResultCount>;

protected:
    static constexpr int kMain = 0;
    static constexpr int kTool = 1;
    static constexpr int kFirstResult = 2;

    // The message asks the player to take the results out first.
    explicit TakeApartWnd(int32_t resultsMessage)
        : CraftingWnd(kFirstResult + kResultCount), m_resultsMessage(resultsMessage)
    {}

    template <size_t FrameCount>
    void BindParts(const ChildBinder& bind, int32_t caption)
    {
        bind.Text("String_0").Caption(GetUIString(caption));
        BindAreas(bind.Controls<kFirstResult + kResultCount>("Area_Inven_%d"));
        BindControls(bind, caption);
        AddEffectRow(0, 0.06f, bind.Images<FrameCount>("Img_Effect0_%d"));
        for (int row = kFirstResult; row < std::ssize(m_cells); ++row)
            AddEffectRow(1, 0.08f, bind.Images<10>(ChildBinder::NumberedID("Img_Effect%d_%d", row)));
    }

    virtual bool IsFitting(const ItemTableRow& row) const = 0;

    bool HasResults() const;
    // Says otherwise that they must be taken out.
    bool CheckNoResults() const;
    void ShowResults(const Results& results);
    static bool HasRoomForResults();

    int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) override;
    bool Put(const CUIItemIcon& icon, int cell) override;

private:
    int32_t m_resultsMessage;
};
