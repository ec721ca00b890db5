/*
 * Shows short-lived texts over the game view. AddLine wraps a text into its area's queue, Refresh
 * copies the newest lines onto that area's row controls, and Tick fades a started area until its
 * lines are dropped. The zone texts share one fade of their own, and the PK notice has a plain end
 * time. Load only binds the controls; Layout must follow it to make the rows, and until then lines
 * are queued but have no row to stand in. Fades run on GetElapsedTime, tips on
 * Clock::Milliseconds.
 */
#include "windows/chat/UIChatNotice.h"

#include "base/Clock.h"
#include "base/CodePage.h"
#include "base/Log.h"
#include "base/Math.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "settings/OptionMgr.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIManager.h"
#include "ui/TextWrap.h"
#include "ui/UIScreen.h"
#include "windows/chat/ChatMgr.h"
#include "windows/shell/UIHandler.h"
#include "world/CurrentZone.h"

namespace
{
// Limits both the lines kept for an area and the rows made for it.
constexpr size_t kMaxLines = 100;
constexpr float kTopAtReferenceSize = 100;
constexpr int kSmallScreenWidth = 800;
constexpr int kPKNoticeLift = 20;
constexpr float kPKNoticeSeconds = 10;
constexpr int64_t kMillisecondsBetweenTips = 60'000;

constexpr int32_t kTextTipTitle = 233;
constexpr int32_t kTextPKNotice = 394;
constexpr int32_t kUIStringFightZone = 545;
constexpr int32_t kUIStringPeacefulZone = 546;
// From fight kind 1 on; the last kind has no rule to tell.
constexpr int32_t kFightRuleStrings[] = {547, 548, 549};

constexpr Color kPeacefulColour = 0xFF00A800;
constexpr Color kHighlightedTipColour = 0xFFEECE3D;

int ExtraSystemRowHeight(int screenWidth)
{
    // Only these exact widths get extra height; a width such as 1920 gets none.
    return screenWidth == 1600 ? 4 : screenWidth == 800 || screenWidth == 1024 || screenWidth == 1280 ? 2 : 0;
}

int ExtraFontHeight(int screenWidth)
{
    return screenWidth == 1600 ? 3 : screenWidth == 1280 ? 1 : 0;
}

void CentreOnScreen(CJ8UIBase& control)
{
    control.SetPos((g_UIScreen.size.width - control.GetWidth()) / 2, control.GetPos().y);
}

// Whether the player has opened something there.
bool IsCovered(Point point)
{
    // Windows in other layers do not count, nor do hidden ones.
    return std::ranges::any_of(g_pJ8UIManager->GetChildren(), [point](const CJ8UIBase* window) {
        return window->IsVisible() && window->GetLayer() == kWindowLayer && window->IsIn(point);
    });
}

void LogNoRows(CUIChatNotice::Kind kind)
{
    if (kind == CUIChatNotice::eSysMsg)
        WriteLog("채팅 라인 카운트가 0이거나 폰트 이름이 없습니다.");
    else if (kind == CUIChatNotice::eImportanceMsg)
        WriteLog("중요 라인 카운트가 0이거나 폰트 이름이 없습니다.");
    else
        WriteLog("공지 라인 카운트가 0이거나 폰트 이름이 없습니다.");
}
}  // namespace

CUIChatNotice::CUIChatNotice() : m_lastTipTime(Clock::Milliseconds())
{
    // The system area keeps the default fade, but nothing starts it, so its lines stay until newer
    // ones push them out.
    m_areas[eNoticeMsg].fade = {.holdSeconds = 25};
    m_areas[eImportanceMsg].fade = {.holdSeconds = 3, .leastAlpha = 48};
    m_areas[eNoticeItemMsg].fade = {.holdSeconds = 5};
}

bool CUIChatNotice::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIChatNotice");
    m_zoneText = bind.Text("Text_ZoneText").Caption("").Hide();
    m_zoneType = bind.Text("Text_ZoneType").Caption("").Hide();
    m_areas[eSysMsg].control = bind.Text("Text_SystemArea");
    m_areas[eNoticeMsg].control = bind.Text("Text_Notice").Hide();
    m_areas[eImportanceMsg].control = bind.Text("Text_Importance").Hide();
    m_areas[eNoticeItemMsg].control = bind.Text("Text_NoticeItem").Hide();
    m_pkNotice = bind.Text("Text_PKNotice").Caption(GetTableString(kTextPKNotice)).Hide();
    for (Area& area : m_areas)
        area.rows.clear();  // they went with the old children

    SetEnabled(false);
    return true;
}

void CUIChatNotice::OnScreenResized()
{
    // Layout scales regions, lifts the PK notice and appends rows in place, so it needs freshly
    // loaded controls. Run twice on the same ones, it would add up.
    Reload();
    Layout();
}

void CUIChatNotice::Layout()
{
    const int screenWidth = g_UIScreen.size.width;
    SetPos((screenWidth - GetWidth()) / 2, ToInt(kTopAtReferenceSize * g_UIScreen.ScaleY()));

    CentreOnScreen(*m_areas[eNoticeMsg].control);
    for (CJ8UIString* text : {m_areas[eImportanceMsg].control, m_areas[eNoticeItemMsg].control, m_pkNotice,
                              m_zoneText, m_zoneType})
    {
        Rect region = text->GetRegion();
        // The width must be final before CentreOnScreen reads it. Only the right edge is scaled:
        // at a ScaleX of 0.5, a region from 100 to 500 ends at 250.
        if (screenWidth == kSmallScreenWidth)
            region.right = ToInt(static_cast<float>(region.right) * g_UIScreen.ScaleX());
        text->SetRegion(region);
        CentreOnScreen(*text);
    }
    if (screenWidth != kSmallScreenWidth)
        m_pkNotice->MoveOffset(0, -kPKNoticeLift);

    for (const Kind kind : {eSysMsg, eNoticeMsg, eImportanceMsg, eNoticeItemMsg})
    {
        // A kind that gets no rows ends the loop, so the kinds after it get none either.
        if (!CreateRows(kind))
            break;
        // Loading clears the rows but not the lines, so the texts from before a reload appear
        // again here.
        Refresh(m_areas[kind]);
    }
}

bool CUIChatNotice::CreateRows(Kind kind)
{
    const std::string sample = cp949::FromUtf8("가");
    Size character;
    if (!DFont::Shared().GetTextExtent(sample, sample.size(), character) || character.height == 0)
    {
        WriteLog("3DFont의 글씨 사이즈를 얻는데 실패했습니다.");
        return false;
    }

    Area& area = m_areas[kind];
    const Rect region = area.control->GetRegion();
    const int screenWidth = g_UIScreen.size.width;
    // With a character 12 high on a screen 1280 wide, system rows are 12 + 2 + 2 = 16 apart and
    // the others 14. A height of 0 was turned away above, so the division below cannot be by zero.
    const int step = character.height + 2 + (kind == eSysMsg ? ExtraSystemRowHeight(screenWidth) : 0);
    // Notices are counted with a step one smaller than the one they are placed by: 130 / 13 gives
    // 10 rows, which at 14 apart take 140, so the last may hang over the area's edge.
    const int count = std::min<int>(region.Height() / (kind == eNoticeMsg ? step - 1 : step), kMaxLines);
    for (int i = 0; i < count; ++i)
    {
        CJ8UIString& row = CreateCopyAs<CJ8UIString>(*area.control);
        row.SetID("");
        row.SetFontHeight(row.GetFont().GetHeight() + ExtraFontHeight(screenWidth));
        row.SetRegion(Rect::At({region.left, region.top + i * step}, {region.Width(), step}));
        area.rows.push_back(&row);
    }
    if (count <= 0)
        LogNoRows(kind);
    return count > 0;
}

void CUIChatNotice::AddLine(Kind kind, std::string_view text, Color colour)
{
    if (text.empty())
        return;

    Area& area = m_areas[kind];
    // An item notice with bars is broken only at the bars and never wrapped; "a||b" gives two
    // lines, as empty pieces are dropped.
    if (kind == eNoticeItemMsg && text.find('|') != text.npos)
    {
        for (const std::string_view piece : SplitText(text, "|"))
            if (!piece.empty())
                area.lines.push_back({std::string(piece), colour});
    }
    else
    {
        for (std::string& line : WrapText(area.control->GetFont(), text, area.control->GetWidth()))
            area.lines.push_back({std::move(line), colour});
    }
    while (area.lines.size() > kMaxLines)
        area.lines.pop_front();
    Refresh(area);

    // These two areas share their start, so a new line in either, or a warning, brings both back
    // to full alpha and holds them anew.
    if (kind != eSysMsg)
        m_areas[eNoticeMsg].fade.start = m_areas[eNoticeItemMsg].fade.start = GetElapsedTime();
}

void CUIChatNotice::AddRedNotice(std::string_view text)
{
    // AddLine does not start the fade of this area, so it has to be done here.
    m_areas[eImportanceMsg].fade.start = GetElapsedTime();
    AddLine(eImportanceMsg, text, chat_colour::kWarning);
}

// The newest line stands in the bottom row.
void CUIChatNotice::Refresh(Area& area)
{
    // Both are walked from the end. With 10 rows and 3 lines the bottom three are filled and the
    // seven above emptied; with more lines than rows the oldest stay in the queue unseen.
    auto line = area.lines.rbegin();
    for (auto row = area.rows.rbegin(); row != area.rows.rend(); ++row)
    {
        const ChatNoticeLine shown = line == area.lines.rend() ? ChatNoticeLine{} : *line++;
        (*row)->SetString(shown.text);
        (*row)->SetColor(shown.colour);
    }
}

void CUIChatNotice::ShowZoneNotice(const ZoneTableRow& zone)
{
    // With g_byZoneFight at 0 every zone is announced as peaceful. Otherwise kind 2, for example,
    // shows the fight text with string 548 below it, and a kind above 3 shows the fight text
    // alone.
    const size_t fightKind = g_byZoneFight != 0 ? zone.fightKind : 0;
    const bool hasRule = fightKind >= 1 && fightKind <= std::size(kFightRuleStrings);
    m_zoneText->SetString(GetUIString(fightKind == 0 ? kUIStringPeacefulZone : kUIStringFightZone));
    m_zoneType->SetString(hasRule ? GetUIString(kFightRuleStrings[fightKind - 1]) : "");
    for (CJ8UIString* text : {m_zoneText, m_zoneType})
    {
        text->SetColor(fightKind == 0 ? kPeacefulColour : chat_colour::kWarning);
        text->SetVisible(true);
    }
    m_zoneFade.start = GetElapsedTime();
}

void CUIChatNotice::ShowPKNotice()
{
    m_pkNotice->SetVisible(true);
    m_pkNoticeEnd = GetElapsedTime() + kPKNoticeSeconds;
}

bool CUIChatNotice::Fade::Step()
{
    // The caller must have checked that start is set. With the default loss of 60 a second, alpha
    // is 255 - 120 = 135 two seconds after the hold, and the fade ends after about four, when
    // alpha drops below 16.
    const float fading = std::max(GetElapsedTime() - *start - holdSeconds, 0.0f);
    alpha = kOpaque - ToInt(alphaLoss * fading);
    if (alpha >= leastAlpha)
        return true;

    start.reset();
    // Opaque again, so that the next text does not begin with the alpha at which this one ended.
    alpha = kOpaque;
    return false;
}

void CUIChatNotice::Tick()
{
    // Fades are measured from their start, so time spent hidden counts, and an overdue one ends in
    // the first tick after.
    if (!IsVisible())
        return;

    CJ8UIBase::Tick();
    if (g_pOptionMgr->chatHelp)
        TickTip();
    for (Area& area : m_areas)
        TickArea(area);
    TickZoneTexts();
    if (m_pkNotice->IsVisible() && GetElapsedTime() > m_pkNoticeEnd)
        m_pkNotice->SetVisible(false);
}

void CUIChatNotice::TickArea(Area& area)
{
    if (!area.fade.start)
        return;

    // In its last tick the area is emptied before its rows become opaque again, so the old text
    // does not flash up.
    if (!area.fade.Step())
    {
        area.lines.clear();
        Refresh(area);
    }
    for (CJ8UIString* row : area.rows)
        row->SetAlpha(static_cast<uint8_t>(area.fade.alpha));
}

void CUIChatNotice::TickZoneTexts()
{
    if (!m_zoneFade.start)
        return;

    const bool running = m_zoneFade.Step();
    for (CJ8UIString* text : {m_zoneText, m_zoneType})
    {
        // Worked out anew in each tick, so a text returns once the window over its centre is gone.
        text->SetVisible(running && !IsCovered(text->GetRegion().Center()));
        text->SetAlpha(static_cast<uint8_t>(m_zoneFade.alpha));
    }
}

void CUIChatNotice::TickTip()
{
    const int64_t now = Clock::Milliseconds();
    // The constructor sets the time too, so the first tip also waits for a minute.
    if (now - m_lastTipTime <= kMillisecondsBetweenTips)
        return;

    const TipMessageRow* tip = nullptr;
    do
        tip = g_pTableMgr->tips.GetRowByIndex(m_nextTip++);
    while (tip && tip->kind == TipKind::Skipped);
    if (!tip)
    {
        // The end of the table leaves m_lastTipTime alone, so the next tick goes on with the first
        // row instead of waiting another minute.
        m_nextTip = 0;
        return;
    }
    g_pChatMgr->AddChatLine(ChatLineKind::System, "[" + GetTableString(kTextTipTitle) + "] : " + tip->text,
                            tip->highlighted == 1 ? kHighlightedTipColour : chat_colour::kNotice);
    m_lastTipTime = now;
}

void CUIChatNotice::Render()
{
    // Only the drawing stops; Tick goes on, so texts can run out behind the conversation.
    if (!g_pUIHandler->IsAnyVisible<CUINPCConver>())
        CJ8UIBase::Render();
}
