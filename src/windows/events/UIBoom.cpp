/*
 * Lets the player paint a grid of coloured dots and sends it to the server with the firework it is
 * for. A press on the canvas only sets m_painting; the hover messages that follow do the painting,
 * through PointedCell and Paint, until the button comes up or the pointer leaves the grid. Paint
 * and LoadPreset write m_design and keep m_dotCount in step with it; Tick shows how many dots are
 * left, and Render draws the design.
 */
#include "windows/events/UIBoom.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "engine/core/ScreenDraw.h"
#include "input/LocalInput.h"
#include "net/PacketFields.h"
#include "net/commands/SystemCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Tabs.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/CommonTexts.h"

namespace
{
constexpr int kSide = FireworkDesign::kSide;
constexpr int kCellPixels = 17;
constexpr int kDotPixels = 16;
constexpr int kMostDots = 180;

// In the order of the palette. A cell holds the index plus 1, since erasing writes 0: red is 1 and
// white is 7.
constexpr Color kColours[] = {0xFFFF0000, 0xFF00FF00, 0xFF0000FF, 0xFFFFFF00,
                              0xFFFF00FF, 0xFF00FFFF, 0xFFFFFFFF};
constexpr Color kHoverColour = 0x22FFFFFF;

constexpr int32_t kTextReset = 78;
constexpr int32_t kTextDraw = 111;
constexpr int32_t kTextErase = 112;

// A red heart. The leftmost cell of a row is its highest bit.
constexpr std::array<uint16_t, kSide> kPreset = {
    0b0000000000000000, 0b0011100000011100, 0b0111110000111110, 0b0111111001111110,
    0b1111111111111111, 0b1111111111111111, 0b1111111111111111, 0b1111111111111111,
    0b0111111111111110, 0b0111111111111110, 0b0011111111111100, 0b0001111111111000,
    0b0000111111110000, 0b0000011111100000, 0b0000001111000000, 0b0000000110000000};
}  // namespace

bool CUIBoom::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIBoom");
    m_canvas = bind.Area("Area_Blank")
                   .On(UIMessage::IconLeftPress, [this] { m_painting = true; })
                   .On(UIMessage::IconHover, [this] { OnHover(); });
    m_palette = bind.Area("Area_Palette").On(UIMessage::IconLeftPress, [this] { OnPalette(); });
    m_dotsLeft = bind.Text("Text_Count").Caption("");
    m_tools = {bind.Button("Button_Draw").Caption(GetUIString(kTextDraw)),
               bind.Button("Button_Erase").Caption(GetUIString(kTextErase))};
    m_reset = bind.Button("Button_Reset").Caption(GetUIString(kTextReset));
    bind.Button("Button_Ok").Caption(GetUIString(kTextOk)).OnClick([this] { SendPicture(); });
    bind.Button("Button_Cancel").Caption(GetUIString(kTextCancel)).OnClick([this] { Cancel(); });
    bind.Button("Button_Close").OnClick([this] { Cancel(); });

    const Rect swatch = bind.Control("Area_Color")->GetRegion();
    // All seven lie on the same spot, a quarter of the way into Area_Color, and SelectColour
    // leaves one of them visible.
    m_swatches = bind.Images<kColourCount>("Image_Color_%d");
    for (CJ8UIImage* image : m_swatches)
        image->SetPos(swatch.left + swatch.Width() / 4, swatch.top + swatch.Height() / 4);
    SelectColour(0);
    SelectTool(false);
    return true;
}

void CUIBoom::Cancel()
{
    SetVisible(false);
    ClearCanvas();
}

void CUIBoom::ClearCanvas()
{
    // LoadPreset counts up from the 0 set here. The tool and the colour stay.
    m_design = {};
    m_dotCount = 0;
    m_painting = false;
    m_hovered.reset();
    SelectTool(m_erases);
}

void CUIBoom::LoadPreset()
{
    // Row 1 is 0b0011100000011100: for column 2 the shift is 13, which brings down the first set
    // bit. The heart has 162 dots in colour 1, so 18 of the 180 are left to the player.
    ClearCanvas();
    for (int row = 0; row < kSide; ++row)
        for (int column = 0; column < kSide; ++column)
            if (kPreset[static_cast<size_t>(row)] >> (kSide - 1 - column) & 1)
            {
                m_design.SetCell({column, row}, true, 1);
                ++m_dotCount;
            }
}

// The last word of the colours travels twice.
void CUIBoom::SendPicture()
{
    // Without the item there is nothing to use up, so the window just hides; the drawing stays in
    // m_design.
    const ItemInstance* firework = m_firework.Item();
    if (!firework)
        return SetVisible(false);
    ByteWriter request =
        Request(Command::System, SystemSub::Firework).I32(firework->itemId).U16(firework->slot);
    for (const uint16_t mask : m_design.rowMasks)
        request.U16(mask);
    for (const uint32_t word : m_design.colourWords)
        request.U32(word);
    m_request.Send(request.U32(m_design.colourWords.back()));
}

// ---- Drawing

std::optional<Point> CUIBoom::PointedCell() const
{
    const Point offset = g_pLocalInput->MousePos() - m_canvas->GetPos();
    const Point cell{offset.x / kCellPixels, offset.y / kCellPixels};
    // The sign of the offset needs its own test, because division rounds towards zero: an offset
    // of -5 would give cell 0. An offset of 40 gives cell 2.
    const bool inside = offset.x >= 0 && offset.y >= 0 && cell.x < kSide && cell.y < kSide;
    return inside ? std::optional(cell) : std::nullopt;
}

Rect CUIBoom::AreaOf(Point cell, int pixels) const
{
    return Rect::At(m_canvas->GetPos() + Point{cell.x * kCellPixels, cell.y * kCellPixels}, {pixels, pixels});
}

void CUIBoom::OnHover()
{
    const std::optional<Point> cell = PointedCell();
    // A stroke that leaves the grid ends, and coming back with the button still down does not
    // resume it.
    if (m_painting && cell)
        Paint(*cell);
    else
        m_painting = false;
    m_hovered = CUIItemWndBase::IsItemPicked() ? std::nullopt : cell;
}

void CUIBoom::Paint(Point cell)
{
    const bool hadDot = m_design.HasDot(cell);
    // At the limit a cell that has a dot can still be recoloured, and the count moves by 0. Only a
    // new dot is turned down.
    const bool hasDot = !m_erases && (hadDot || m_dotCount < kMostDots);
    m_dotCount += int{hasDot} - int{hadDot};
    // A cell that the limit keeps empty takes the colour all the same.
    m_design.SetCell(cell, hasDot, m_erases ? 0 : m_colour);
}

void CUIBoom::OnPalette()
{
    const Point offset = g_pLocalInput->MousePos() - m_palette->GetPos();
    // The colours stand one below another, each as high as a cell: an offset of 40 gives index 2,
    // and from 119 on there is none.
    if (offset.x > 0 && offset.y > 0 && offset.y / kCellPixels < int{kColourCount})
        SelectColour(static_cast<size_t>(offset.y / kCellPixels));
}

void CUIBoom::SelectColour(size_t colour)
{
    m_colour = static_cast<uint8_t>(colour + 1);
    for (size_t i = 0; i < kColourCount; ++i)
        m_swatches[i]->SetVisible(i == colour);
}

void CUIBoom::SelectTool(bool erases)
{
    m_erases = erases;
    SelectTab(m_tools, erases);
}

// The tools are there at the press already.
MouseResult CUIBoom::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;
    // Comes before the base class handles the message, so that a hover it may report no longer
    // paints.
    if (flags & mouse::kLeftRelease)
        m_painting = false;
    const MouseResult result = CJ8UIBase::MouseProc(flags, point, previous);
    // Load gives these three buttons no click handler; what they do is done here.
    if (flags & mouse::kLeftPress)
    {
        for (const bool erases : {false, true})
            if (m_tools[erases]->IsIn(point))
                SelectTool(erases);
        if (m_reset->IsIn(point))
            ClearCanvas();
    }
    return result;
}

void CUIBoom::Tick()
{
    if (!IsVisible())
        return;
    if (!PointedCell())
        m_hovered.reset();
    SelectTab(m_tools, m_erases);
    m_dotsLeft->SetNumber(kMostDots - m_dotCount);
    CJ8UIBase::Tick();
}

void CUIBoom::Render()
{
    if (!IsVisible())
        return;

    CJ8UIBase::Render();
    if (m_hovered && !m_design.HasDot(*m_hovered))
        DrawRectOutline(AreaOf(*m_hovered, kCellPixels), kHoverColour);
    // A dot's colour is from 1 to 7, as Paint and LoadPreset set it, so the index stays within
    // kColours.
    for (int row = 0; row < kSide; ++row)
        for (int column = 0; column < kSide; ++column)
            if (m_design.HasDot({column, row}))
                DrawFilledRect(AreaOf({column, row}, kDotPixels),
                               kColours[m_design.ColourOf({column, row}) - 1]);
}
