#pragma once

#include "ui/ChildBinder.h"
#include "ui/FlipBook.h"
#include "ui/Pending.h"
#include "windows/items/ItemPlacingWnd.h"

// A window in which something is done to the items that the player puts into it. OK plays an effect, after
// which the request goes out if nothing has changed in the cells. Until the reply has come nothing can be put
// in or taken out, and the bag's items stay held even if the window is closed, because the server may have
// used them up.
//
//     void CUIExample::OnOK() { if (!IsBusy() && ItemIn(0)) StartEffect(); }
//     void CUIExample::SendRequest() { Send(Request(Command::ItemCraft, kExample).U16(SlotIn(0))); }
//     void CUIExample::OnResult() { Cell(1).Consume(); EndWork(); }  // called with the reply
class CraftingWnd : public ItemPlacingWnd
{
public:
    using ItemPlacingWnd::ItemPlacingWnd;

    void SetVisible(bool visible) override;
    void Tick() override;
    void ForgetRequest() override;

    // The reply has come, and what it used up is out of the cells.
    void EndWork();

protected:
    // The button OK, the two that close the window, and the text of the cost.
    void BindControls(const ChildBinder& bind, int32_t okCaption);
    // The area of each cell.
    template <class Areas>
    void BindAreas(const Areas& areas)
    {
        m_areas.assign(areas.begin(), areas.end());
    }
    // The effect's parts follow each other, and the rows of frames of one part play side by side. A row that
    // lies over a cell plays only if there is something in it.
    template <class Frames>
    void AddEffectRow(size_t part, float secondsPerFrame, const Frames& frames, int cell = kNoCell)
    {
        m_effect.resize(std::max(m_effect.size(), part + 1));
        m_effect[part].secondsPerFrame = secondsPerFrame;
        m_effect[part].rows.emplace_back().frames.Bind(frames);
        m_effect[part].rows.back().cell = cell;
    }

    virtual void OnOK() = 0;
    virtual void OnCancel();
    virtual void OnClose() { OnCancel(); }
    virtual void SendRequest() = 0;
    // Something in the cells has changed before the request could be sent.
    virtual void OnItemLost() { EndWork(); }
    virtual int64_t GetCost() const = 0;
    virtual std::string FormatCost(int64_t cost) const;
    // Shows what depends on the items in the cells, when these have changed or the work is over.
    virtual void UpdateCost();
    void UpdateCostSoon() { m_contentsShown.clear(); }

    bool IsBusy() const override { return m_stage != Stage::Idle; }
    bool IsEffectRunning() const { return m_stage == Stage::Effect; }
    bool HasSmallCellAt(Point point) const override;
    // Hides the icons of that many cells while it lasts, and plays that many parts of the effect.
    void StartEffect(size_t hiddenCells = SIZE_MAX, size_t effectParts = SIZE_MAX);

    // Ends an effect and gives everything back, unless the server is at work on it already.
    void BreakOff();

    // The first cell is large and takes the whole stack; the others take a unit each.
    bool PutInCell(const CUIItemIcon& icon, int cell);
    // The area's number; -1 when it is none.
    int FindArea(const CJ8UIBase* area) const;

    std::vector<CJ8UIBase*> m_areas;

private:
    enum class Stage
    {
        Idle,
        Effect,
        AwaitingReply,
    };

    struct EffectRow
    {
        FlipBook frames;
        int cell = kNoCell;
    };

    struct EffectPart
    {
        float secondsPerFrame = 0;
        std::vector<EffectRow> rows;
    };

    void StartEffectPart(size_t part);
    void StopEffect();
    void TickEffect();

    CJ8UIString* m_money = nullptr;
    std::vector<ItemInstance> m_contentsShown;
    AgreedItems m_agreed;
    std::vector<EffectPart> m_effect;
    size_t m_effectPart = 0;
    size_t m_effectParts = 0;
    Stage m_stage = Stage::Idle;
    Pending m_reply{30};  // a late one still says what has been used up
};
