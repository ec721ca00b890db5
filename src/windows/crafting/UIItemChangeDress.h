/*
 * Declares a window whose places, areas and cells share one numbering, so a Place serves as the
 * index into m_areas and m_cells alike. Beside the cells it keeps a preview, which is only shown
 * and not sent, and a pending request that IsBusy reports to the base class.
 */
#pragma once

#include "ui/Pending.h"
#include "windows/items/ItemPlacingWnd.h"

class ChildBinder;
class CJ8UIButton;
class CJ8UIString;

// Gives an item the look of another one, at the price of a dye, or its own look back.
class CUIItemChangeDress : public ItemPlacingWnd
{
public:
    enum class Mode
    {
        TakeLook,
        RestoreLook,
    };

    CUIItemChangeDress();

    // Ignored while the server is at work.
    void Open(Mode mode);
    void OnReply(Mode mode, bool changed);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;
    void ForgetRequest() override;

private:
    // The order is the one in which Load fills m_areas. A further place needs an area there and a
    // higher kPlaceCount.
    enum Place
    {
        kItem,
        kLook,
        kDye,
        kResult,
    };
    static constexpr size_t kPlaceCount = 4;

    int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) override;
    bool Put(const CUIItemIcon& icon, int cell) override;
    bool IsBusy() const override { return m_request.IsOut(); }
    bool TakesPick(PickMode) const override { return true; }
    bool HasSmallCellAt(Point point) const override { return AreaAt(point); }
    CJ8UIBase* AreaAt(Point point) const override { return FindAreaAt(m_areas, point); }

    void ApplyMode();
    void EndExplanationAt(int bottom, int buttonTop);
    void SetCostText(int64_t money);
    int PlaceOf(const CJ8UIBase* control) const;
    bool Accepts(const CUIItemIcon& icon, int place) const;
    bool MatchesOther(const CUIItemIcon& icon, const CUIItemIcon* other) const;
    void ShowPreview();
    void ShowResultIcon();

    void Ask();
    void AskToTakeLook();
    void AskToRestoreLook();
    void SendRequest();

    CJ8UIBase* m_itemPanel = nullptr;
    CJ8UIBase* m_resultPanel = nullptr;
    std::array<CJ8UIBase*, kPlaceCount> m_areas{};
    CJ8UIString* m_resultTitle = nullptr;
    // The title, two lines below it, the two numbered headings of the explanation and last the
    // cost, which is shown only for restoring.
    std::array<CJ8UIString*, 6> m_texts{};
    // Each is the upper part and the end of a stretched background.
    std::array<CJ8UIBase*, 2> m_explanation{};
    std::array<CJ8UIBase*, 2> m_background{};
    CJ8UIBase* m_secondExplanation = nullptr;
    CJ8UIBase* m_confirm = nullptr;
    CJ8UIBase* m_cancel = nullptr;

    Mode m_mode = Mode::TakeLook;
    Pending m_request{3};
    PlacedItem m_preview;
    // What the preview was last built from, compared in each tick to see whether it must be built
    // again.
    ItemInstance m_previewed;
};
