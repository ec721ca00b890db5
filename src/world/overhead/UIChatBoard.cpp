/*
 * Fits a speech balloon around its text. SetText sizes the text box first, wrapping what is wider
 * than kLineWidth, and then lays the border pieces and the fill around that box. The tail keeps
 * its x: the box is centred on it, and ShowAt moves the whole balloon until the tail meets the
 * spot.
 */
#include "world/overhead/UIChatBoard.h"

#include "ui/ChildBinder.h"
#include "world/overhead/OverheadTemplates.h"
#include "world/overhead/SpeechColour.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr std::string_view kClassName = "CUIChatBoard";
constexpr int kBalloonLayer = 5;

constexpr int kLineWidth = 340;
constexpr int kLineHeight = 17;
constexpr int kTailOverlap = 3;

// Indices into m_images, which is filled by the numbers in the layout's image names; the order
// here and the numbering there must change together.
enum Piece
{
    kFill,
    kTail,
    kTopLeft,
    kTopRight,
    kBottomLeft,
    kBottomRight,
    kTop,
    kBottom,
    kLeft,
    kRight,
};

// Rounds up, for values from 0: 340 by 340 gives 1, 341 gives 2.
int DivideUp(int value, int divisor)
{
    return (value + divisor - 1) / divisor;
}
}  // namespace

UIPtr<CUIChatBoard> CUIChatBoard::Create()
{
    return CreateOverhead<CUIChatBoard>(g_UISBoardResManager, "UI\\ui_chatboard.uif", kBalloonLayer);
}

CUIChatBoard::CUIChatBoard()
{
    SetEnabled(false);
}

bool CUIChatBoard::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    BindChildren(ChildBinder(*this, kClassName));
    return true;
}

void CUIChatBoard::CopyTo(CJ8UIBase& target) const
{
    CJ8UIBase::CopyTo(target);
    // The target must point at its own children and not at this balloon's, so they are looked up
    // there once the base has copied them.
    if (auto* balloon = dynamic_cast<CUIChatBoard*>(&target))
        balloon->BindChildren(ChildBinder(*balloon, kClassName).Optional());
}

void CUIChatBoard::BindChildren(const ChildBinder& bind)
{
    m_text = bind.Text("Text_Title").Caption("");
    m_images = bind.Images<kImageCount>("ImageChat_%d");
}

void CUIChatBoard::SetImageColor(Color colour)
{
    for (CJ8UIImage* image : m_images)
        image->SetColor(colour);
}

void CUIChatBoard::SetKind(int chatKind)
{
    m_text->SetColor(SpeechColour(static_cast<ChatLineKind>(chatKind)));
}

void CUIChatBoard::SetText(std::string_view text)
{
    m_text->SetString(text);
    // An empty text leaves the frame at its last size.
    if (text.empty())
        return;

    FitText();
    FrameAround(m_text->GetRegion());
}

void CUIChatBoard::FitText()
{
    const int textWidth = m_text->GetFont().GetTextWidth(m_text->GetString());
    const uint32_t style = m_text->GetStyle();
    m_text->SetStyle(textWidth > kLineWidth ? (style & ~text_style::kSingleLine) | text_style::kWrap
                                            : (style & ~text_style::kWrap) | text_style::kLineCentre);

    const int width = std::min(textWidth, kLineWidth);
    Rect box = m_text->GetRegion();
    // The left edge is taken from the right one, so an odd width stays whole: 101 about a centre
    // of 200 runs from 149 to 250.
    box.right = TailCentre() + width / 2;
    box.left = box.right - width;
    m_text->SetRegion(box);

    // Breaking at blanks can take a line more than the width alone would.
    const int lines = std::max({1, DivideUp(textWidth, kLineWidth), m_text->GetLineCount()});
    // The box's present height tells how many lines it was made for, and only the top moves by the
    // difference. From 17 high to three lines it rises by 34, and a shorter text later brings it
    // down again.
    const int linesBefore = std::max(1, DivideUp(box.Height(), kLineHeight));
    box.top -= kLineHeight * (lines - linesBefore);
    m_text->SetRegion(box);
}

void CUIChatBoard::FrameAround(const Rect& text)
{
    const auto width = [this](Piece piece) { return m_images[piece]->GetWidth(); };
    const auto height = [this](Piece piece) { return m_images[piece]->GetHeight(); };

    m_images[kFill]->SetRegion(text);
    m_images[kTopLeft]->SetPos(text.left - width(kTopLeft), text.top - height(kTopLeft));
    m_images[kTopRight]->SetPos(text.right, text.top - height(kTopRight));
    m_images[kBottomLeft]->SetPos(text.left - width(kBottomLeft), text.bottom);
    m_images[kBottomRight]->SetPos(text.right, text.bottom);
    m_images[kTop]->SetRegion({text.left, text.top - height(kTop), text.right, text.top});
    m_images[kBottom]->SetRegion({text.left, text.bottom, text.right, text.bottom + height(kBottom)});
    m_images[kLeft]->SetRegion({text.left - width(kLeft), text.top, text.left, text.bottom});
    m_images[kRight]->SetRegion({text.right, text.top, text.right + width(kRight), text.bottom});
    m_images[kTail]->SetPos(m_images[kTail]->GetPos().x, text.bottom - kTailOverlap);
}

int CUIChatBoard::TailCentre() const
{
    return m_images[kTail]->GetPos().x + m_images[kTail]->GetWidth() / 2;
}

void CUIChatBoard::ShowAt(Point foot)
{
    // What is subtracted from the spot is the tail's offset within the balloon, so the present
    // position cancels out. At (100, 100) with the tail at (150, 180), a spot of (400, 300) puts
    // the balloon at (350, 220).
    SetPos(foot - (Point{TailCentre(), m_images[kTail]->GetRegion().bottom} - GetPos()));
    SetVisible(true);
}

void CUIChatBoard::Render()
{
    if (!g_pMyPlayer || !g_pMyPlayer->m_classChange.presenting)
        CJ8UIBase::Render();
}
