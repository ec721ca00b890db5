/*
 * Runs a button from the mouse event to the picture. MouseProc filters the events, and once
 * TrackClick accepts a click, ApplyClick changes the state according to the kind before the click
 * is reported. Being checked is not stored: it means that the state equals m_checkedState. Render
 * takes the look from GetLook and uses its number both to find the image child and to pick the
 * caption's colour.
 */
#include "ui/J8UIButton.h"

#include "data/MsgMgr.h"
#include "ui/J8UIImage.h"
#include "ui/J8UIManager.h"
#include "ui/J8UIString.h"

CJ8UIButton::CJ8UIButton() : CJ8UIBase(UIType::Button)
{
    m_textColors.fill(kWhite);
    CJ8UIBase::SetState(UIState::Normal);
}

void CJ8UIButton::Release()
{
    CJ8UIBase::Release();
    SetState(UIState::Normal);
}

bool CJ8UIButton::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    m_kind = static_cast<Kind>(file.I32());
    for (Color& color : m_textColors)
        color = file.U32();
    // The kind comes from the file as a bare number, so it is checked before the button counts as
    // loaded.
    return !file.Failed() && m_kind >= Kind::Push && m_kind <= Kind::Radio;
}

void CJ8UIButton::CopyTo(CJ8UIBase& target) const
{
    CJ8UIBase::CopyTo(target);
    if (auto* button = dynamic_cast<CJ8UIButton*>(&target))
    {
        button->m_kind = m_kind;
        button->m_textColors = m_textColors;
        // The base part copies no state, so a fresh copy starts unchecked even if the pattern is
        // checked, and here takes the pattern's unchecked state.
        button->SetCheckStates(m_uncheckedState, m_checkedState);
    }
}

CJ8UIString* CJ8UIButton::Caption() const
{
    return static_cast<CJ8UIString*>(FindPart(UIType::String));
}

void CJ8UIButton::SetText(std::string_view text)
{
    CJ8UIString* caption = Caption();
    if (!caption)
    {
        caption = &CreateChild<CJ8UIString>();
        caption->SetRegion(GetRegion());
        caption->SetStyle(text_style::kLineCentre);
    }
    caption->SetString(text);
}

const std::string& CJ8UIButton::GetText() const
{
    static const std::string none;
    const CJ8UIString* caption = Caption();
    return caption ? caption->GetString() : none;
}

void CJ8UIButton::SetTextColor(Color color, std::optional<Look> look)
{
    if (look)
        m_textColors[static_cast<size_t>(*look)] = color;
    else
        m_textColors.fill(color);
}

void CJ8UIButton::SetColor(Color color)
{
    for (CJ8UIBase* child : GetChildren())
        if (child->GetType() == UIType::Image)
            static_cast<CJ8UIImage*>(child)->SetColor(color);
}

void CJ8UIButton::SetAlpha(uint8_t alpha)
{
    // Render overwrites the caption's colour from this table, so an alpha set on the caption alone
    // would be lost at the next drawing.
    for (Color& color : m_textColors)
        color = WithAlpha(color, alpha);
    CJ8UIBase::SetAlpha(alpha);
}

void CJ8UIButton::SetCheckStates(UIState unchecked, UIState checked)
{
    // Read before the states change, because IsChecked compares with m_checkedState. A disabled
    // button stays disabled.
    const bool wasChecked = IsChecked();
    m_uncheckedState = unchecked;
    m_checkedState = checked;
    if (GetState() != UIState::Disabled)
        SetChecked(wasChecked);
}

CJ8UIButton::Look CJ8UIButton::GetLook() const
{
    switch (GetState())
    {
    case UIState::Down:
    case UIState::DownHeld:
    case UIState::DownLatched: return Look::Down;
    case UIState::Highlighted: return Look::Highlighted;
    case UIState::Disabled: return Look::Disabled;
    default: break;
    }

    // The mouse counts only when the state has not settled the look. A pressed button looks
    // pressed only while the mouse is over it.
    if (!g_pJ8UIManager || !g_pJ8UIManager->IsHovered(*this))
        return Look::Normal;
    return g_pJ8UIManager->IsPressed(*this) ? Look::Down : Look::Highlighted;
}

MouseResult CJ8UIButton::MouseProc(MouseFlags flags, Point point, Point)
{
    if (!TakesMouse() || !g_pJ8UIManager || !IsHit(point))
        return kMouseIgnored;

    // A disabled button may still say what it is for.
    if (!GetTooltipText().empty())
        g_pJ8UIManager->OfferTooltip(*this);
    if (GetState() == UIState::Disabled)
        return kMouseInside;

    g_pJ8UIManager->OfferHover(*this);
    // Until the click is complete, a left press is already taken, so it goes no further. Other
    // events only report that the mouse is inside.
    if (!TrackClick(flags, point))
        return flags & mouse::kLeftPress ? kMouseTaken : kMouseInside;

    // The state changes before the notification, so a handler finds the new one. No member is used
    // after the notification.
    ApplyClick();
    if (g_pMsgMgr)
        g_pMsgMgr->PlayClickSound();
    // A tick shows what each click has done.
    m_kind == Kind::Check ? Notify(UIMessage::Click) : NotifyClick(flags);
    return kMouseTaken;
}

void CJ8UIButton::ApplyClick()
{
    if (m_kind == Kind::Check)
        SetChecked(!IsChecked());
    if (m_kind != Kind::Radio)
        return;

    // This button may be among those unchecked, so it is checked last. Without a parent there is
    // nothing to uncheck.
    if (GetParent())
        for (CJ8UIBase* sibling : GetParent()->GetChildren())
            if (auto* button = dynamic_cast<CJ8UIButton*>(sibling);
                button && button->m_kind == Kind::Radio && button->IsChecked())
                button->SetChecked(false);
    SetChecked(true);
}

void CJ8UIButton::Render()
{
    if (!IsVisible())
        return;

    const Look look = GetLook();
    // The image goes first, so that the caption and other children lie on top. A look without an
    // image of its own falls back to the normal one.
    CJ8UIBase* image = FindPart(UIType::Image, static_cast<int>(look));
    if (!image)
        image = FindPart(UIType::Image, static_cast<int>(Look::Normal));
    if (image)
        RenderChild(*image);

    if (CJ8UIString* caption = Caption())
        caption->SetColor(m_textColors[static_cast<size_t>(look)]);
    for (CJ8UIBase* child : GetChildren())
        if (child->GetType() != UIType::Image)
            RenderChild(*child);
}
