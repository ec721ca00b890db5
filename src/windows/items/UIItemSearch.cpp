#include "windows/items/UIItemSearch.h"

#include "base/CodePage.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "input/LocalInput.h"
#include "ui/Attention.h"
#include "ui/ChildBinder.h"
#include "windows/events/UIAuto2.h"
#include "windows/shell/UIHandler.h"

namespace
{
constexpr int32_t kTextChoose = 565;
constexpr int32_t kTextFind = 792;
constexpr int32_t kTextNothingFound = 870;

constexpr Color kSelectedColor = 0xFFFFFF00;
constexpr Color kFrameColor = 0xFFC0C0C0;

// The second byte of one character and the first of the next are no character.
bool Contains(std::string_view name, std::string_view part)
{
    while (name.size() > part.size() && !name.starts_with(part))
        name.remove_prefix(cp949::CharSize(name));
    return name.starts_with(part);
}
}  // namespace

bool CUIItemSearch::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemSearch");
    bind.Button("btn_0").Caption(GetUIString(kTextFind)).OnClick([this] {
        const std::string text = m_typing.IsOpen() ? m_edit->GetString() : m_text->GetString();
        m_typing.End();
        SearchFor(text);
    });
    bind.Button("btn_1").Caption(GetUIString(kTextChoose)).OnClick([this] { Choose(); });
    bind.Button("btn_2").OnClick([this] { SetVisible(false); });

    m_names = bind.Texts<kRowCount>("szName_%d").On(UIMessage::TextLeftPress, [this](int row) {
        m_list.SelectRow(row);
    });
    for (CJ8UIString* name : m_names)
        name->SetClickable(true);
    m_text = bind.Text("szSearch").On(UIMessage::TextLeftPress, [this] { m_typing.Begin(""); });
    m_text->SetClickable(true);
    m_nothingFound = bind.Text("sz_notice").Caption(GetUIString(kTextNothingFound)).Hide();
    m_edit = bind.Edit("edit_itemsearch");
    m_typing.Bind(*this, m_text, *m_edit, [this](const std::string& text) { SearchFor(text); });
    for (CJ8UIImage* piece : bind.Images<3>("Image_edit_%d"))
        piece->SetColor(kFrameColor);
    m_list.Attach(*this, *bind.ScrollBar("scbar"), kRowCount,
                  [this](int row, std::optional<int> item) { FillRow(row, item); });
    return true;
}

void CUIItemSearch::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    if (visible)
    {
        SearchFor("");
        if (!m_found.empty())
            m_typing.Begin("");
        return;
    }
    m_typing.End();
    m_text->SetString("");
    m_found.clear();
    m_list.Reset(0);
    requester = Requester::None;
}

void CUIItemSearch::Tick()
{
    if (!IsVisible())
        return;
    // While the field is open, it takes these keys itself.
    if (g_pLocalInput->TakeKeyDown(Key::Enter) || g_pLocalInput->TakeKeyDown(Key::KeypadEnter))
    {
        const PlayerActs key;
        m_typing.Begin("");
    }
    CJ8UIBase::Tick();
}

MouseResult CUIItemSearch::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    m_list.TakeWheel(*this, point);
    const auto row =
        std::ranges::find_if(m_names, [point](const CJ8UIString* name) { return name->IsIn(point); });
    if (!(flags & mouse::kLeftDoubleClick) || row == m_names.end())
        return CJ8UIBase::MouseProc(flags, point, previous);

    if (m_list.SelectRow(static_cast<int>(row - m_names.begin())))
        Choose();
    return kMouseTaken;
}

void CUIItemSearch::FillRow(int row, std::optional<int> item) const
{
    CJ8UIString& name = *m_names[static_cast<size_t>(row)];
    name.SetString(item ? m_found[static_cast<size_t>(*item)].name : "");
    name.SetColor(item && item == m_list.GetSelection() ? kSelectedColor : kWhite);
}

void CUIItemSearch::SearchFor(const std::string& text)
{
    m_text->SetString(text);
    m_found.clear();
    for (const ItemTableRow& row : g_pTableMgr->items)
        if (row.inSearch && !row.name.empty() && Contains(row.name, text))
            m_found.push_back({row.name, row.id});
    std::ranges::stable_sort(m_found, {}, &Found::name);

    m_list.Reset(static_cast<int>(m_found.size()));
    m_nothingFound->SetVisible(m_found.empty());
}

void CUIItemSearch::Choose()
{
    const std::optional<int> selected = m_list.GetSelection();
    if (!selected || requester != Requester::AutoHunting)
        return;

    const Found found = m_found[static_cast<size_t>(*selected)];
    g_pUIHandler->GetUIAuto2()->SetSearchedItem(found.itemId, found.name);
    SetVisible(false);
}
