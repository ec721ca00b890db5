/*
 * Shows a notice of the war for ore and keeps the alarm button in step with it. SetNotice fills
 * the window, switches the alarm off and shows the window in the ore war's zone alone. Hiding it
 * in that zone, or closing it anywhere, switches the alarm on.
 */
#include "windows/maps/UIZazaWarNotice.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "world/ZoneIds.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextTitle = 383;
constexpr int32_t kTextNoSide = 390;
constexpr int32_t kTextFirstLine = 393;

constexpr Color kOwnSideColour = 0xFFFF0000;

void SetAlarm(bool on)
{
    g_pUIHandler->GetUIAlramButton()->SetAlarm(AlarmKind::WarNotice, on);
}
}  // namespace

CUIZazaWarNotice::CUIZazaWarNotice() : CJ8UIBase(Escape::Closes) {}

bool CUIZazaWarNotice::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIZazaWarNotice");
    bind.Text("String_text_0").Caption(GetUIString(kTextTitle));
    bind.Text("string_0");
    // These are string_3 to string_6, and they get the texts 393 to 396 in turn.
    m_lines = bind.Texts<4>("string_%d", 3);
    for (int32_t text = kTextFirstLine; CJ8UIString * line : m_lines)
        line->SetString(GetUIString(text++));
    m_noSide = bind.Text("String_text_3").Caption(GetUIString(kTextNoSide)).Hide();
    m_guild = bind.Text("string_munpa");
    m_sideImages = bind.Controls<2>("image_%d").Hide();
    bind.Area("area").On(UIMessage::IconLeftPress, [this] { Close(); });

    // Layouts have these from notices with more to say.
    bind.Button("Button_Close").Hide().OnClick([this] { Close(); });
    bind.Texts<2>("string_%d", 1).Hide();
    bind.Text("string_7").Hide();
    bind.Optional().Text("string_8").Hide();
    bind.Texts<6>("string_time_%d").Hide();
    return true;
}

void CUIZazaWarNotice::SetVisible(bool visible)
{
    if (!visible && g_pMyPlayer->GetZoneId() == zone_id::kOreWar)
        SetAlarm(true);
    CJ8UIBase::SetVisible(visible);
}

void CUIZazaWarNotice::Close()
{
    // Set here as well because SetVisible leaves the alarm alone outside the zone of the ore war.
    SetAlarm(true);
    SetVisible(false);
}

void CUIZazaWarNotice::SetNotice(int32_t side, const std::string& guild)
{
    if (!guild.empty())
        m_guild->SetString(guild);
    m_guild->SetVisible(side != 0);
    m_noSide->SetVisible(side == 0);
    // Raised before the comparison, i runs from 1 as the sides do: side 2 shows the second image
    // and 0 shows neither.
    for (int32_t i = 0; CJ8UIBase * image : m_sideImages)
        image->SetVisible(++i == side);
    // Without the test for 0, a player whose faction is 0 would match a notice that names no side.
    const bool isOwn = side != 0 && side == g_pMyPlayer->m_byFaction;
    for (CJ8UIString* line : m_lines)
        line->SetColor(isOwn ? kOwnSideColour : kWhite);

    SetAlarm(false);
    SetVisible(g_pMyPlayer->GetZoneId() == zone_id::kOreWar);
}
