/*
 * Fills a popup with one line per group name, follows the mouse with a highlight and hands the
 * pressed name to the messenger. BuildRows() has to run before each showing, because hiding the
 * window deletes its rows. Names and rows are parallel lists, so one index, worked out from the
 * mouse position, serves for both.
 */
#include "windows/messenger/UIMSNMoveGroup.h"

#include "ui/ChildBinder.h"
#include "windows/messenger/MessengerText.h"
#include "windows/messenger/UIMessanger.h"

namespace
{
constexpr size_t kMaxRows = 50;
constexpr int kRowStep = 20;
constexpr int kRowHeight = 18;

constexpr Color kPlainColour = 0xFFAAAAAA;
constexpr Color kHighlightColour = 0xFFFFFFFF;
}  // namespace

bool CUIMSNMoveGroup::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;
    const ChildBinder bind(*this, "CUIMSNMoveGroup");
    m_pattern = bind.Text("Text_Group").Hide();
    m_background = bind.Image("Image_BG");
    m_selection = bind.Image("Image_SelectGroup");
    return true;
}

void CUIMSNMoveGroup::Clear()
{
    for (CJ8UIString* row : m_rows)
        DeleteChild(row);
    m_rows.clear();
    m_names.clear();
}

bool CUIMSNMoveGroup::BuildRows(std::vector<std::string> names)
{
    Clear();
    m_names = std::move(names);
    m_names.resize(std::min(m_names.size(), kMaxRows));
    if (m_names.empty())
        return false;

    // Three names make the background and the window 3 * 20 = 60 high. MouseProc() divides by the
    // same step to find the row.
    Rect list = m_background->GetRegion();
    list.bottom = list.top + kRowStep * static_cast<int>(m_names.size());
    m_background->SetRegion(list);
    SetRegion(list);

    Rect place = m_pattern->GetRegion();
    for (const std::string& name : m_names)
    {
        CJ8UIString& row = CreateCopyAs<CJ8UIString>(*m_pattern);
        place.bottom = place.top + kRowHeight;
        row.SetRegion(place);
        row.SetString(ShortenName(name, 14, 14));
        row.SetColor(kPlainColour);
        row.SetVisible(true);
        m_rows.push_back(&row);
        place.top += kRowStep;
    }
    // The old index may come from a longer list, and Highlight() uses it to address a row before
    // it sets the new one.
    m_highlighted = 0;
    Highlight(0);
    return true;
}

void CUIMSNMoveGroup::Highlight(size_t row)
{
    m_rows[m_highlighted]->SetColor(kPlainColour);
    m_highlighted = row;
    m_rows[row]->SetColor(kHighlightColour);
    m_selection->SetPos(m_background->GetPos() + Point{0, kRowStep * static_cast<int>(row)});
}

void CUIMSNMoveGroup::SetVisible(bool visible)
{
    if (!visible)
        Clear();
    CJ8UIBase::SetVisible(visible);
}

MouseResult CUIMSNMoveGroup::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (IsIn(point))
    {
        const auto row = static_cast<size_t>((point.y - m_background->GetPos().y) / kRowStep);
        if (row < m_rows.size() && row != m_highlighted)
            Highlight(row);
        // The press must hit the label itself, while the highlight also follows the pointer
        // between labels.
        if ((flags & mouse::kLeftPress) && row < m_rows.size() && m_rows[row]->IsIn(point))
        {
            // The copy keeps the name valid if the call hides this window, since Clear() then
            // empties m_names.
            m_messenger.MoveSelectedFriend(std::string(m_names[row]));
            return kMouseTaken;
        }
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIMSNMoveGroup::Tick()
{
    if (IsVisible())
        CJ8UIBase::Tick();
}
