#include "ui/J8UITooltip.h"

#include "base/Log.h"
#include "engine/core/ScreenDraw.h"
#include "platform/Files.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIManager.h"
#include "ui/UIScreen.h"

#include <span>

namespace
{

constexpr int kPadding = 8;
constexpr int kLineGap = 3;
constexpr int kMaxTextWidth = 320;
// Clear of the pointer's picture.
constexpr Point kPointerOffset{14, 20};
constexpr int kTallestCell = 48;
constexpr Color kBorderColor = 0xFF8C7850;

int HeightOf(const CJ8UIString& line)
{
    return line.IsVisible() ? line.GetLineHeight() + kLineGap : 0;
}

int WidthOf(const CJ8UIString& line)
{
    int width = line.GetTextSize().width;
    for (const CJ8UIBase* child : line.GetChildren())
    {
        if (const auto* suffix = dynamic_cast<const CJ8UIString*>(child))
            width += suffix->GetTextSize().width;
    }
    return width;
}

// After the pointer if there is room, else up to `end`, but never starting off the screen.
int PlaceAlong(int pointer, int offset, int length, int screen, int end)
{
    if (pointer + offset + length <= screen)
        return pointer + offset;
    return std::max(std::min(end, screen) - length, 0);
}

}  // namespace

UIPtr<CJ8UITooltip> CJ8UITooltip::CreateShared()
{
    UIPtr<CJ8UITooltip> tooltip = MakeUI<CJ8UITooltip>();
    tooltip->LoadFromFile("UI\\tooltip.uif");
    g_pUITooltip = tooltip.get();
    return tooltip;
}

CJ8UITooltip::CJ8UITooltip() : CJ8UIBase(UIType::Tooltip)
{
    CJ8UIBase::SetVisible(false);
    m_text.SetStyle(text_style::kWrap);
    m_text.SetLineGap(kLineGap);
    m_icon.SetVisible(false);
}

CJ8UITooltip::~CJ8UITooltip()
{
    if (g_pUITooltip == this)
        g_pUITooltip = nullptr;
}

void CJ8UITooltip::Release()
{
    SetVisible(false);
    Clear();
    CJ8UIBase::Release();
}

bool CJ8UITooltip::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    ChildBinder bind(*this, "CJ8UITooltip");
    m_text.SetFont(bind.Text("Text_Font").Hide()->GetFont());
    m_closeButton = &*bind.Button("Button_Close").Hide().OnClick([this] { SetVisible(false); });
    AddStyle(ui_style::kInFront);
    Clear();
    return true;
}

// ---- Filling

void CJ8UITooltip::Clear()
{
    for (const UIPtr<CJ8UIString>& line : m_lines)
    {
        if (!line)
            continue;
        line->DeleteChildren();
        line->SetString({});
        line->SetFont(m_text.GetFont());
        line->SetVisible(false);
    }
    m_lineCount = 0;
    m_icon.SetVisible(false);
    m_text.SetString({});
    m_text.SetColor(kWhite);
    m_background = kDefaultBackground;
}

void CJ8UITooltip::SetText(std::string_view text)
{
    const Color color = m_text.GetColor();
    Clear();
    m_text.SetColor(color);
    m_text.SetString(text);
    if (text.empty())
        SetVisible(false);
    else
        Present();
}

void CJ8UITooltip::ShowFor(CJ8UIBase& owner, std::string_view text)
{
    SetOwner(&owner);
    SetText(text);
}

void CJ8UITooltip::SetLine(int index, std::string_view text, Color color, bool isIcon)
{
    CJ8UIString* line = GetLine(index);
    if (!line)
        return;

    m_text.SetString({});
    m_lineCount = std::max(m_lineCount, index + 1);
    line->SetVisible(!isIcon);
    line->SetString(isIcon ? std::string_view() : text);
    line->SetStyle(m_textStyle | text_style::kSingleLine);
    line->SetColor(color);
    if (isIcon)
        LoadIcon(text);
    Present();
}

CJ8UIString* CJ8UITooltip::GetLine(int index)
{
    if (index < 0 || index >= kMaxLines)
        return nullptr;

    UIPtr<CJ8UIString>& line = m_lines[index];
    if (!line)
    {
        line = MakeUI<CJ8UIString>();
        line->SetFont(m_text.GetFont());
        line->SetVisible(false);
    }
    return line.get();
}

// A table that names a missing icon should not end the game, as a missing layout otherwise does.
void CJ8UITooltip::LoadIcon(std::string_view fileName)
{
    if (fileName != m_iconFile)
    {
        m_iconFile = fileName;
        m_icon.Release();
        if (platform::FileExists(fileName))
            m_icon.LoadFromFile(fileName);
        else
            WriteLog("CJ8UITooltip: there is no icon {}", fileName);

        // An item's layout also holds the large picture for when it is carried around.
        CJ8UIBase* large = m_icon.GetChildByID("Image");
        if (large && m_icon.GetChildByID("Image_Icon"))
            large->SetVisible(false);
    }
    m_icon.SetVisible(!m_icon.GetRegion().IsEmpty());
}

// ---- Size and place

int CJ8UITooltip::GetTextOffset() const
{
    return m_icon.IsVisible() ? m_icon.GetWidth() + kPadding : 0;
}

void CJ8UITooltip::Present()
{
    m_text.SetSize(kMaxTextWidth, 0);
    const Size content = ContentSize();
    const Size size{content.width + 2 * kPadding, content.height + 2 * kPadding};
    const Point corner = m_pinned && IsVisible() ? GetPos() : PlaceFor(size);
    CJ8UIBase::SetVisible(true);
    Arrange(Rect::At(corner, size));
}

Size CJ8UITooltip::ContentSize() const
{
    Size size = m_text.GetTextSize();
    for (const UIPtr<CJ8UIString>& line : std::span(m_lines).first(m_lineCount))
    {
        if (line)
            size = {std::max(size.width, WidthOf(*line)), size.height + HeightOf(*line)};
    }
    // The icon and the button get their room on both sides, so that centred lines stay centred.
    if (m_icon.IsVisible())
        size = {size.width + 2 * GetTextOffset(), std::max(size.height, m_icon.GetHeight())};
    if (m_pinned && m_closeButton)
        size.width += 2 * m_closeButton->GetWidth();
    return size;
}

Point CJ8UITooltip::PlaceFor(Size size) const
{
    const Point pointer = g_pJ8UIManager ? g_pJ8UIManager->GetPointer() : Point{};
    // What lies beside a cell or a button is not covered.
    const bool isForCell = m_subject && m_subject->GetHeight() <= kTallestCell;
    return {PlaceAlong(pointer.x, kPointerOffset.x, size.width, g_UIScreen.size.width, pointer.x),
            PlaceAlong(pointer.y, kPointerOffset.y, size.height, g_UIScreen.size.height,
                       isForCell ? m_subject->GetRegion().top : pointer.y)};
}

void CJ8UITooltip::Arrange(const Rect& region)
{
    const auto place = [this](CJ8UIBase& part, Point corner) {
        if (part.GetParent() != this)
            part.SetParent(this);
        part.SetPos(corner);
    };

    SetRegion(region);
    SetDragRect(m_pinned ? region : Rect{});
    const Rect inside = region.Shrunk(kPadding);
    place(m_text, inside.TopLeft());
    place(m_icon, inside.TopLeft());

    Point corner{inside.left + GetTextOffset(), inside.top};
    for (const UIPtr<CJ8UIString>& line : std::span(m_lines).first(m_lineCount))
    {
        if (!line)
            continue;
        place(*line, corner);
        line->SetSize(inside.Width() - 2 * GetTextOffset(), HeightOf(*line));
        corner.y += HeightOf(*line);
    }
    if (m_closeButton)
        m_closeButton->SetPos(region.right - m_closeButton->GetWidth() - kPadding / 2,
                              region.top + kPadding / 2);
}

// ---- Showing

void CJ8UITooltip::SetPinned(bool pinned)
{
    m_pinned = pinned;
    if (m_closeButton)
        m_closeButton->SetVisible(pinned);
}

void CJ8UITooltip::SetOwner(CJ8UIBase* owner)
{
    m_subject = owner;
    SetLayer(owner ? std::min(kTooltipLayer, owner->GetWindow().GetLayer()) : kTooltipLayer);
}

void CJ8UITooltip::SetVisible(bool visible)
{
    if (!visible)
    {
        SetPinned(false);
        SetOwner(nullptr);
    }
    CJ8UIBase::SetVisible(visible);
}

MouseResult CJ8UITooltip::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!IsVisible())
        return kMouseIgnored;
    if (m_pinned)
        return CJ8UIBase::MouseProc(flags, point, previous);

    if (!m_subject || !m_subject->IsShown() || !m_subject->IsIn(point))
        SetVisible(false);
    return kMouseIgnored;
}

void CJ8UITooltip::Render()
{
    if (!IsVisible())
        return;

    DrawFilledRect(GetRegion(), m_background);
    DrawRectOutline(GetRegion(), kBorderColor);
    CJ8UIBase::Render();
}
