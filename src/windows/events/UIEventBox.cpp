/*
 * Shows one event as a box with a picture, texts and, for the bidding, a button. SetEvent stores
 * what the event is and puts the box into its starting state. Update then works from that stored
 * state, rewriting a bonus's text and blinking the button, and its result tells the owner whether
 * to keep the box. Load must come first, since the other methods use the controls it binds.
 */
#include "windows/events/UIEventBox.h"

#include "data/MessageArg.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/events/UIPrice.h"
#include "windows/shell/UIHandler.h"

namespace
{
constexpr uint8_t kOpaque = 255;
constexpr uint8_t kBackgroundAlpha = 128;

constexpr int32_t kTextBiddingRuns = 1070;
constexpr int32_t kTextNoBidding = 1071;
constexpr int32_t kTableTextBidding = 3112;
constexpr int32_t kMessageFirstBonus = 53210;
}  // namespace

bool CUIEventBox::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIEventBox");
    m_background = bind.Controls<3>("Image_Box_%d");
    for (CJ8UIBase* part : m_background)
        part->SetAlpha(kBackgroundAlpha);
    m_pictures = bind.Controls<3>("Image_%d").Hide();
    m_texts = bind.Texts<2>("String_%d");
    m_bidding = bind.Button("Button_0").Hide().OnClick([this] { OpenBidding(); });
    m_bidding->SetTooltipText(GetTableString(kTableTextBidding));
    return true;
}

void CUIEventBox::SetEvent(Kind kind, float rate, uint32_t value)
{
    m_kind = kind;
    m_rate = rate;
    m_value = value;
    m_startedAt = GetElapsedTime();
    m_blink.Stop();
    // The pictures are matched by the kind's number, so 0 to 2 each show one, while Bidding (3)
    // and Standing (4) match none and hide all three.
    for (size_t i = 0; i < m_pictures.size(); ++i)
        m_pictures[i]->SetVisible(i == static_cast<size_t>(kind));
    for (CJ8UIString* text : m_texts)
        text->SetString("");
    m_bidding->SetVisible(kind == Kind::Bidding);
    m_bidding->SetAlpha(kOpaque);

    if (kind == Kind::Standing)
        return ShowStandingEvent();
    m_texts[0]->AddStyle(text_style::kLineCentre);
    if (kind != Kind::Bidding)
        return;
    const bool runs = value == 1;
    if (runs)
        StartBlinking();
    CJ8UIString& text = *m_texts[runs ? 0 : 1];
    text.AddStyle(text_style::kLineCentre);
    text.SetString(GetUIString(runs ? kTextBiddingRuns : kTextNoBidding));
}

// The box grows with a text of several lines.
void CUIEventBox::ShowStandingEvent()
{
    const EventTableRow* row = g_pTableMgr->events.Find(static_cast<int32_t>(m_value));
    if (!row)
        return;
    CJ8UIString& text = *m_texts[1];
    text.SetString(row->text);
    if (text.GetLineCount() <= 1)
        return text.AddStyle(text_style::kLineCentre);

    // The order matters: the middle takes the text's height first, because the bottom is placed at
    // the middle's new lower edge and the box's height is the sum of all three.
    text.SetSize(text.GetWidth(), text.GetTextSize().height);
    const auto& [top, middle, bottom] = m_background;
    middle->SetSize(middle->GetWidth(), text.GetHeight());
    bottom->SetPos(top->GetPos().x, middle->GetRegion().bottom);
    SetSize(GetWidth(), top->GetHeight() + middle->GetHeight() + bottom->GetHeight());
}

void CUIEventBox::OpenBidding()
{
    g_pUIHandler->GetUIPrice()->SetVisible(true);
    // Blinking may stop in its dark phase, when alpha is 0, and Update leaves the alpha alone from
    // then on, so the button is made opaque here.
    m_blink.Stop();
    m_bidding->SetAlpha(kOpaque);
}

bool CUIEventBox::Update()
{
    if (m_kind == Kind::Bidding && m_blink.IsRunning())
        m_bidding->SetAlpha(m_blink.IsLit(1, 2) ? kOpaque : 0);
    if (!IsBonus())
        return true;

    const float remaining = static_cast<float>(m_value) - (GetElapsedTime() - m_startedAt);
    // The small addition keeps a product just below a whole percent from losing one. For the
    // minutes, 90 seconds left give 90 / 60 + 1 = 2.5 before conversion.
    const MessageArg percent = ToInt((m_rate + 0.00001f) * 100);
    const MessageArg minutes = ToInt(remaining / 60 + 1);
    const int32_t message = kMessageFirstBonus + static_cast<int32_t>(m_kind);
    m_texts[0]->SetString(minutes.PutInto(percent.PutInto(GetMessageText(message))));
    return remaining > 0;
}
