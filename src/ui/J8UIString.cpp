#include "ui/J8UIString.h"

#include "base/CodePage.h"
#include "engine/core/Device.h"
#include "ui/UIDraw.h"

namespace
{

constexpr size_t kMaxFaceLength = 64;
constexpr size_t kMaxTextLength = 0x10000;
constexpr int kMaxLineGap = 256;

}  // namespace

CJ8UIString::CJ8UIString(UIType type) : CJ8UIBase(type) {}

void CJ8UIString::Release()
{
    CJ8UIBase::Release();
    SetString({});
    m_pDFont = &DFont::Shared();
    m_color = kWhite;
    m_lineGap = 0;
    m_clickable = false;
    m_textAsTooltip = false;
}

bool CJ8UIString::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const std::string face = file.Text32(kMaxFaceLength);
    const int height = file.I32();
    const uint32_t flags = file.U32();
    const Color color = file.U32();
    const std::string text = file.Text32(kMaxTextLength);
    const int lineGap = file.I32();
    if (file.Failed())
        return false;

    SetFont(DFont::Get(face, height, flags));
    SetColor(color);
    SetLineGap(lineGap);
    SetString(text);
    return true;
}

void CJ8UIString::CopyTo(CJ8UIBase& target) const
{
    CJ8UIBase::CopyTo(target);
    auto* copy = dynamic_cast<CJ8UIString*>(&target);
    if (!copy)
        return;

    copy->m_pDFont = m_pDFont;
    copy->m_color = m_color;
    copy->m_lineGap = m_lineGap;
    copy->m_clickable = m_clickable;
    copy->m_textAsTooltip = m_textAsTooltip;
    copy->SetString(m_text);
}

void CJ8UIString::SetString(std::string_view text)
{
    m_text = cp949::Cut(text, kMaxTextLength);
    if (m_textAsTooltip)
        SetTooltipText({}, true);  // one that is shown follows the text
    OnShownTextChanged();
}

void CJ8UIString::SetNumber(int64_t number)
{
    SetString(std::to_string(number));
}

void CJ8UIString::SetAlpha(uint8_t alpha)
{
    m_color = WithAlpha(m_color, alpha);
    CJ8UIBase::SetAlpha(alpha);
}

void CJ8UIString::SetFont(std::string_view face, int height, bool bold, bool italic)
{
    SetFont(DFont::Get(face, height, (bold ? DFont::kBold : 0) | (italic ? DFont::kItalic : 0)));
}

void CJ8UIString::SetFontHeight(int height)
{
    SetFont(DFont::Get(m_pDFont->GetFace(), height, m_pDFont->GetFlags()));
}

void CJ8UIString::SetLineGap(int gap)
{
    m_lineGap = std::clamp(gap, -kMaxLineGap, kMaxLineGap);
}

const std::string& CJ8UIString::GetTooltipText() const
{
    return m_textAsTooltip ? m_text : CJ8UIBase::GetTooltipText();
}

MouseResult CJ8UIString::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const bool pressed = (flags & (mouse::kLeftPress | mouse::kRightPress)) != 0;
    if (!pressed || !m_clickable || !TakesMouse() || !IsHit(point))
        return CJ8UIBase::MouseProc(flags, point, previous);

    Notify(flags & mouse::kLeftPress ? UIMessage::TextLeftPress : UIMessage::TextRightPress);
    return kMouseTaken;
}

void CJ8UIString::Render()
{
    if (!IsVisible())
        return;

    CJ8UIBase::Render();
    if (m_text.empty() || !g_pD3DDevice)
        return;

    const UIDrawState state;
    Layout().Draw(*g_pD3DDevice, TextCorner(), m_color);
}

TextLayout& CJ8UIString::Layout() const
{
    const TextFormat format{m_pDFont, GetStyle(), TextBox().Width(), m_lineGap};
    if (std::exchange(m_textChanged, false) || format != m_layout.GetFormat())
        m_layout.Set(ShownText(), format);
    return m_layout;
}

Point CJ8UIString::TextCorner() const
{
    const Rect box = TextBox();
    const int room = box.Height() - std::max(GetTextSize().height, GetLineHeight());
    if (GetStyle() & text_style::kBottom)
        return {box.left, box.top + room};
    // Of more lines than fit, the first ones stay in the box.
    if ((GetStyle() & text_style::kMiddle) && (room > 0 || GetLineCount() <= 1))
        return {box.left, box.top + room / 2};
    return box.TopLeft();
}
