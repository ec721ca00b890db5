// Where the plate's parts go. The layout file decides the rows; this spaces them across.
#include "world/overhead/UISelectEntity.h"

#include "ui/J8UIProgress.h"
#include "ui/J8UIString.h"

#include <algorithm>

namespace
{
constexpr int kTextPadding = 10;
constexpr int kGuildPadding = 15;
constexpr int kBarInset = 2;
constexpr int kMarkGap = 2;

void FitToText(CJ8UIString& line, int padding = kTextPadding)
{
    line.SetSize(line.GetFont().GetTextWidth(line.GetString()) + padding, line.GetHeight());
}
}  // namespace

// Only the shown parts move with the plate. The same shift is added to m_hiddenLag, which the
// hidden parts are owed until BringHiddenPartsAlong pays it. With a row 120 wide and top.x at 300,
// the left edge lands on 240.
void CUISelectEntity::ShowAt(Point top)
{
    SetVisible(true);

    const Point by = Point{top.x - m_iRowWidth / 2, top.y} - GetPos();
    SetRegion(GetRegion().Moved(by));
    for (CJ8UIBase* part : m_shownParts)
        part->MoveOffset(by.x, by.y);
    m_hiddenLag = m_hiddenLag + by;
}

void CUISelectEntity::ShowPart(CJ8UIBase& part, bool show)
{
    if (part.IsVisible() == show)
        return;

    // The lag must be settled before the visibility flips. A part shown first would stay behind at
    // its old place, and a part hidden first would be shifted a second time.
    BringHiddenPartsAlong();
    part.SetVisible(show);
    ListShownParts();
}

// ShowAt moves nothing but this list, so it has to be rebuilt whenever a part is shown or hidden.
void CUISelectEntity::ListShownParts()
{
    m_shownParts.clear();
    std::ranges::copy_if(GetChildren(), std::back_inserter(m_shownParts), &CJ8UIBase::IsVisible);
}

void CUISelectEntity::BringHiddenPartsAlong()
{
    // Taking the lag also zeroes it, so a second call in a row moves nothing.
    const Point lag = std::exchange(m_hiddenLag, {});
    for (CJ8UIBase* part : GetChildren())
    {
        if (!part->IsVisible())
            part->MoveOffset(lag.x, lag.y);
    }
}

// The order matters: the name's right edge gives m_iRowWidth, and CentredLeft needs that for the
// guild line, the bars and the marks. With neither title nor name the old layout stays.
void CUISelectEntity::Relayout()
{
    const bool titled = !m_pTitleText->GetString().empty();
    if (!titled && m_pNameText->GetString().empty())
        return;

    BringHiddenPartsAlong();
    const Point anchor = m_pFlagArea->GetPos();
    FitToText(*m_pNameText);
    if (titled)
        LayOutWithTitle(anchor);
    else
        LayOutNameOnly(anchor);

    const Rect name = m_pNameText->GetRegion();
    m_iRowWidth = name.right - anchor.x;
    FitToText(*m_pGuildText, kGuildPadding);
    m_pGuildText->SetPos(CentredLeft(*m_pGuildText), m_pGuildText->GetPos().y);
    m_pAutoHunting->SetPos(name.right, name.top);
    LayOutBars();
    LayOutMarks();

    // These are kept relative to the guild line's top, so they stay true when the plate moves.
    const int top = m_pGuildText->GetRegion().top;
    m_iNameBottom = name.bottom - top;
    m_iGuildLineHeight = m_pGuildText->GetHeight();
    m_iBarsBottom = m_pHPBack->GetRegion().bottom - top;
}

void CUISelectEntity::LayOutWithTitle(Point anchor)
{
    FitToText(*m_pTitleText);
    m_pTitleText->SetPos(anchor.x + (m_bEmblem ? GuildEmblem::kSize : 0), anchor.y);
    m_pNameText->SetPos(m_pTitleText->GetRegion().right, anchor.y);
}

void CUISelectEntity::LayOutNameOnly(Point anchor)
{
    // Room for the emblem is left as soon as there is a guild, with or without an emblem.
    m_pNameText->SetPos(anchor.x + (m_strGuild.empty() ? 0 : GuildEmblem::kSize), anchor.y);
    if (!m_pOwnerText)
        return;

    const Rect& name = m_pNameText->GetRegion();
    FitToText(*m_pOwnerText);
    m_pOwnerText->SetPos(name.Center().x - m_pOwnerText->GetWidth() / 2, name.top - name.Height());
}

void CUISelectEntity::LayOutBars()
{
    const Point back{CentredLeft(*m_pHPBack), m_pHPBack->GetPos().y};
    m_pHPBack->SetPos(back);
    m_pPetBack->SetPos(back);
    m_pHPBar->SetPos(back.x + kBarInset, m_pHPBar->GetPos().y);
    m_pMPBar->SetPos(back.x + kBarInset, m_pHPBar->GetRegion().bottom);
}

void CUISelectEntity::LayOutMarks()
{
    BringHiddenPartsAlong();
    const bool both = m_pCakeMark->IsVisible() && m_pHaksamoMark->IsVisible();
    const auto place = [this](CJ8UIBase& mark, int left) {
        mark.SetPos(left, m_pGuildText->GetPos().y - mark.GetHeight() - kMarkGap);
    };
    // Two marks stand side by side. If both are 20 wide and the middle is at 100, this one covers
    // 80 to 100 and the next starts at 100, so it has to be placed first.
    place(*m_pCakeMark, CentredLeft(*m_pCakeMark) - (both ? m_pCakeMark->GetWidth() / 2 : 0));
    place(*m_pHaksamoMark, both ? m_pCakeMark->GetRegion().right : CentredLeft(*m_pHaksamoMark));
    place(*m_pPKMark, CentredLeft(*m_pPKMark));
}

// Gives the left edge that centres the part on the row. From a flag at 100, a row of 120 and a
// part of 40 give 140; a gap moves the centre right by half its size.
int CUISelectEntity::CentredLeft(const CJ8UIBase& part) const
{
    // A guild line makes room for an emblem even when there is none, and that gap must not count.
    const bool hasGap = !m_bEmblem && !m_strGuild.empty() && m_pTitleText->GetString().empty();
    return m_pFlagArea->GetPos().x + (m_iRowWidth + (hasGap ? GuildEmblem::kSize : 0) - part.GetWidth()) / 2;
}
