/*
 * Keeps a scrolled list of event boxes and removes those whose time is up. Load fills it with the
 * standing events of the table, and AddEvent later puts bonuses and the bidding in front of them.
 * A change to the list goes through Relayout, which places the boxes again and sets the alarm icon
 * from their seen flags. The boxes are children of the list's content, and m_boxes only holds
 * their order.
 */
#include "windows/events/UIEventProgress.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"

#include <algorithm>

namespace
{
constexpr int kScrollStep = 15;
constexpr int kBoxGap = 5;
constexpr int32_t kTextTitle = 1073;
}  // namespace

CUIEventProgress::CUIEventProgress() : CJ8UIBase(Escape::Closes) {}

bool CUIEventProgress::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIEventProgress");
    const auto texts = bind.Texts<2>("String_%d");
    for (CJ8UIString* text : texts)
    {
        text->SetString("");
        text->AddStyle(text_style::kLineCentre);
    }
    texts[0]->SetString(GetUIString(kTextTitle));
    bind.Button("Button_0").OnClick([this] { SetVisible(false); });
    m_boxes.clear();
    m_list.Attach(*this, *bind.Control("Area_0"), *bind.ScrollBar("Scrollbar"), kScrollStep);

    for (const EventTableRow& row : g_pTableMgr->events)
        if (row.shown == 1)
            AddEvent(CUIEventBox::Kind::Standing, 0, static_cast<uint32_t>(row.id));
    return true;
}

void CUIEventProgress::AddEvent(CUIEventBox::Kind kind, float rate, uint32_t value)
{
    const bool stands = kind == CUIEventBox::Kind::Standing;
    // Standing events are never looked up, so each gets a box of its own. Any other kind has one
    // box at most.
    const auto old = stands ? m_boxes.end() : std::ranges::find(m_boxes, kind, &CUIEventBox::GetKind);
    if (old == m_boxes.end())
    {
        CUIEventBox& box = m_list.Content().CreateChild<CUIEventBox>();
        box.LoadFromFile("ui\\ui_Eventbox.uif");
        box.SetVisible(true);
        box.SetEvent(kind, rate, value);
        m_boxes.insert(stands ? m_boxes.end() : m_boxes.begin(), &box);
    }
    else
    {
        CUIEventBox& box = **old;
        // A notice about a bonus that runs already names a rate that is higher by one.
        box.SetEvent(kind, box.IsBonus() ? rate - 1 : rate, value);
        // A value of 0 leaves the flag as it was, while any other value makes the box count as new
        // again.
        box.seen = box.seen && value == 0;
        // Moves the refreshed box to the front and keeps the order of the others: A, B, C with C
        // refreshed becomes C, A, B.
        std::rotate(m_boxes.begin(), old, old + 1);
    }
    Relayout();
}

void CUIEventProgress::Relayout()
{
    m_list.ScrollTo(0);
    int y = 0;
    for (CUIEventBox* box : m_boxes)
    {
        // Boxes of height 40 and 60 land at 0 and 45, and the content becomes 110 high, as the
        // last gap counts too.
        box->SetPos(m_list.Content().GetPos() + Point{0, y});
        y += box->GetHeight() + kBoxGap;
    }
    m_list.SetContentHeight(y);
    UpdateAlarm();
}

void CUIEventProgress::UpdateAlarm() const
{
    const bool news = std::ranges::any_of(m_boxes, [](const CUIEventBox* box) { return !box->seen; });
    g_pUIHandler->GetUIAlramButton()->SetBlink(AlarmKind::Events, news);
}

void CUIEventProgress::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    if (!visible)
        return;
    for (CUIEventBox* box : m_boxes)
    {
        box->seen = true;
        if (box->GetKind() == CUIEventBox::Kind::Bidding)
            box->StartBlinking();
    }
}

MouseResult CUIEventProgress::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (TakesMouse())
        m_list.TakeWheel(point);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIEventProgress::Tick()
{
    const size_t count = m_boxes.size();
    std::erase_if(m_boxes, [this](CUIEventBox* box) {
        const bool over = !box->Update();
        // The child is deleted while its pointer is still in m_boxes, so nothing may use that
        // pointer before erase_if has dropped it.
        if (over)
            m_list.Content().DeleteChild(box);
        return over;
    });
    if (m_boxes.size() != count)
        Relayout();
    CJ8UIBase::Tick();
}
