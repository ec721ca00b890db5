#pragma once

#include "ui/J8UIBase.h"
#include "ui/Pending.h"
#include "windows/items/PlacedItem.h"
#include "world/flight/FireworkPicture.h"

#include <optional>

class CJ8UIButton;
class CJ8UIImage;
class CJ8UIString;

// Draws the picture with which a firework is to burst: dots in seven colours.
class CUIBoom : public CJ8UIBase
{
public:
    CUIBoom() : CJ8UIBase(Escape::Closes) {}

    void ClearCanvas();
    // The picture that some fireworks are sold with.
    void LoadPreset();
    // Uses the firework up.
    void SendPicture();
    // The player's own firework has been launched.
    void OnLaunched() { m_request.End(); }

    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;

    void SetFirework(const ItemInstance& item) { m_firework.Follow(*this, item); }

private:
    static constexpr size_t kColourCount = 7;

    // Nothing outside the canvas.
    std::optional<Point> PointedCell() const;
    Rect AreaOf(Point cell, int pixels) const;
    void OnHover();
    void Paint(Point cell);
    void OnPalette();
    void SelectTool(bool erases);
    void SelectColour(size_t colour);
    void Cancel();

    CJ8UIBase* m_canvas = nullptr;
    CJ8UIBase* m_palette = nullptr;
    CJ8UIString* m_dotsLeft = nullptr;
    std::array<CJ8UIButton*, 2> m_tools{};  // to draw and to erase
    CJ8UIButton* m_reset = nullptr;
    std::array<CJ8UIImage*, kColourCount> m_swatches{};

    PlacedItem m_firework;  // the one that is being used
    FireworkDesign m_design;
    int m_dotCount = 0;
    uint8_t m_colour = 1;
    bool m_erases = false;
    bool m_painting = false;  // until the button comes up
    std::optional<Point> m_hovered;
    Pending m_request;  // one picture, one firework
};
