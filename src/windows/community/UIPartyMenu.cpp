/*
 * Builds a column of buttons from the entries given to the constructor and fits the window's
 * height to them. Load copies a hidden pattern button for each entry, and Render repeats one image
 * as the rows' background.
 */
#include "windows/community/UIPartyMenu.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"

namespace
{
constexpr Point kFirstItem{17, 43};
constexpr int kRowHeight = 25;
}  // namespace

bool CUIPartyMenu::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIPartyMenu");
    bind.Button("Button_0").OnClick([this] { SetVisible(false); });
    const CJ8UIButton& pattern = *bind.Button("Button_1").Hide();
    bind.Image("Image_Upper");
    m_middle = bind.Image("Image_Middle");
    CJ8UIBase& bottom = *bind.Image("Image_Under");
    for (size_t i = 0; i < m_items.size(); ++i)
        AddItem(i, pattern, bottom);
    return true;
}

int CUIPartyMenu::RowTop(size_t index) const
{
    return GetPos().y + kFirstItem.y + kRowHeight * static_cast<int>(index);
}

void CUIPartyMenu::AddItem(size_t index, const CJ8UIButton& pattern, CJ8UIBase& bottom)
{
    const Item& item = m_items[index];
    auto& button = CreateCopyAs<CJ8UIButton>(pattern);
    button.SetText(GetUIString(item.textId));
    button.SetPos(GetPos().x + kFirstItem.x, RowTop(index));
    button.SetVisible(true);
    // The handler keeps a reference into the span, so the entries must outlive the menu.
    Listen(button, UIMessage::Click, [this, &item] {
        if (item.choose())
            SetVisible(false);
    });

    // Each entry moves the lower edge on, which leaves it at the last one.
    bottom.SetPos(bottom.GetPos().x, RowTop(index));
    Rect region = GetRegion();
    region.bottom = bottom.GetRegion().bottom;
    SetRegion(region);
}

void CUIPartyMenu::Render()
{
    if (!IsVisible())
        return;
    // The last one is drawn with the other children.
    for (size_t row = m_items.size() - 1; row-- > 0;)
    {
        // With four entries, rows 2 and 1 are drawn here. Row 0 only gets its position, because
        // the base class draws the image there.
        m_middle->SetPos(m_middle->GetPos().x, RowTop(row));
        if (row > 0)
            m_middle->Render();
    }
    CJ8UIBase::Render();
}
