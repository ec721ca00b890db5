/*
 * Shows one line about the zone and below it one about the player's spot. The zone's line changes
 * only when SetZoneText is called, while Tick works out the spot's line itself and rewrites it
 * when its text or safety has changed.
 */
#include "windows/shell/UISafeZone.h"

#include "base/Changed.h"
#include "data/Texts.h"
#include "settings/OptionMgr.h"
#include "ui/ChildBinder.h"
#include "world/AutoHunt.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

namespace
{
constexpr Size kSpotSize{80, 25};
constexpr Size kZoneSize{120, 25};
constexpr Color kSafeColor = 0xFF00FF40;
constexpr Color kUnsafeColor = 0xFFB40000;

constexpr int32_t kTextFightingZone = 545;
constexpr int32_t kTextPeacefulZone = 546;
constexpr int32_t kTextSafe = 755;
constexpr int32_t kTextUnsafe = 756;
constexpr int32_t kTextAutoHunting = 764;

int FontHeight()
{
    switch (g_pOptionMgr->freeFont)
    {
    case 0: return 12;
    case 1: return 14;
    default: return 18;
    }
}

void Write(CJ8UIString& text, int32_t textId, bool safe)
{
    text.SetString(GetUIString(textId));
    text.SetColor(safe ? kSafeColor : kUnsafeColor);
    text.SetVisible(true);
}
}  // namespace

bool CUISafeZone::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    m_spot = ChildBinder(*this, "CUISafeZone").Text("string");
    m_spot->SetRegion(Rect::At({}, kSpotSize));
    m_spot->SetStyle(text_style::kLineRight | text_style::kOutline);
    m_spot->SetFontHeight(FontHeight());
    Write(*m_spot, kTextSafe, true);
    // The cleared pair has text 0, which none of the texts uses, so the next Tick that gets past
    // its first check is sure to write.
    m_shownSpot = {};

    // The copy is made once style and font height are set, so that it can start out with them.
    m_zone = &CreateCopyAs<CJ8UIString>(*m_spot);
    m_zone->SetID("string_zone");
    // The place works out as x = 80 - 120 = -40 and y = -25. The wider line thus sits right above
    // the other, and both end at x = 80.
    m_zone->SetRegion(Rect::At({kSpotSize.width - kZoneSize.width, -kSpotSize.height}, kZoneSize));
    Write(*m_zone, kTextFightingZone, false);
    return true;
}

int CUISafeZone::GetWidth() const
{
    return m_spot->GetWidth();
}

int CUISafeZone::GetHeight() const
{
    return m_spot->GetHeight() + m_zone->GetHeight();
}

void CUISafeZone::SetZoneText(const ZoneTableRow* zone, bool unsafe)
{
    // Without a zone the former text stays.
    if (zone)
        Write(*m_zone, unsafe ? kTextFightingZone : kTextPeacefulZone, !unsafe);
}

void CUISafeZone::Tick()
{
    if (!IsVisible() || !g_pMyPlayer)
        return;

    const bool safe = IsInSafeZone(g_pMyPlayer->GetPosition());
    // While auto-hunting the wording no longer tells whether the spot is safe, but the color still
    // does. That is why both are compared: crossing the border in the middle of a hunt must
    // recolor the same text.
    const int32_t text = g_AutoHunt.running ? kTextAutoHunting : safe ? kTextSafe : kTextUnsafe;
    if (Changed(m_shownSpot, std::pair(text, safe)))
        Write(*m_spot, text, safe);
    CJ8UIBase::Tick();
}
