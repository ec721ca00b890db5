// The skills and items that have been chosen, and the list that they are chosen from.

#include "base/CodeSet.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/events/AutoHuntChoices.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemSearch.h"
#include "windows/shell/UIHandler.h"

#include <algorithm>
#include <ranges>

namespace
{
using Options = AutoHuntOptions;

constexpr int32_t kMessageUsedUp = 53168;
constexpr int32_t kMessageSlotClosed = 53199;
constexpr int32_t kTextRemove = 112;
constexpr int32_t kTextChoose = 565;

constexpr Point kCellEdge{3, 3};

// The icon gets the same parent as its cell, so it is placed at the cell's own position plus the
// offset. The number of the choice decides the kind: below kTechniqueChoice a skill, at it a
// shinkung, above it an item. An empty choice gives nullptr, which leaves its place without an
// icon.
UIPtr<CUIItemIcon> ShowChoice(int choice, const ItemInstance& chosen, const CJ8UIBase& cell, Point offset)
{
    if (chosen.itemId == 0)
        return nullptr;

    UIPtr<CUIItemIcon> icon = MakeUI<CUIItemIcon>();
    icon->SetItem(chosen, choice < Options::kTechniqueChoice    ? IconKind::Skill
                          : choice == Options::kTechniqueChoice ? IconKind::Shinkung
                                                                : IconKind::Item);
    icon->SetParent(cell.GetParent());
    icon->SetPos(cell.GetPos() + offset);
    icon->SetVisible(true);
    return icon;
}

// Brings a choice up to date, of several bottles with the last. False when there is none left: then it is
// none.
bool Follow(ItemInstance& chosen, const std::vector<ItemInstance>& offered)
{
    // Searched from the back, so that of several entries with the same id the last one is taken.
    // The search has to come before the assignment, which overwrites the id that is looked for.
    const auto latest =
        std::ranges::find(offered.rbegin(), offered.rend(), chosen.itemId, &ItemInstance::itemId);
    chosen = latest != offered.rend() ? *latest : ItemInstance{};
    return chosen.itemId != 0;
}

bool IsCharacterItem(int choice)
{
    return choice >= Options::kFirstCharacterChoice && choice < Options::kFirstPetChoice;
}

// Asked only after IsCharacterItem has agreed: for a lower choice the difference would be
// negative, and the cast would make a huge index of it.
bool IsItemInUse(int choice)
{
    return g_AutoHunt.options.character.IsOn(static_cast<size_t>(choice - Options::kFirstCharacterChoice));
}
}  // namespace

void CUIAuto2::ShowIcon(int choice)
{
    Place& place = m_places[static_cast<size_t>(choice)];
    place.icon = ShowChoice(choice, m_draft.ChoiceAt(choice), *place.cell, kCellEdge);
}

// Empties the choice in the draft alone; the options that a running hunt uses stay as they are.
void CUIAuto2::Forget(int choice)
{
    m_draft.ChoiceAt(choice) = {};
    m_forgotten.insert(choice);
    ShowIcon(choice);
}

// Follows both the choices applied in g_AutoHunt and those of the draft, since the two may differ
// until the draft is saved. Only the applied ones can cause a warning, and only the draft ones
// have icons to renew.
void CUIAuto2::RefreshSlots()
{
    std::vector<ItemInstance> offered;
    for (int choice = 0; choice < Options::kChoiceCount; ++choice)
    {
        // Choices of one group share a list, which is fetched at the first of the group and kept
        // until the next group begins. The loop must therefore start at 0 and go upwards.
        if (IsOneOf(choice, 0, Options::kTechniqueChoice, Options::kFirstCharacterChoice,
                    Options::kTimedChoice, Options::kFirstPetChoice))
            offered = ListAutoHuntChoices(choice, false);

        ItemInstance& applied = g_AutoHunt.options.ChoiceAt(choice);
        // Follow empties a choice that is gone, so the copy is what still knows which item to name
        // in the warning.
        if (const ItemInstance former = applied; !Follow(applied, offered))
        {
            const ItemTableRow* row = ItemTable::Find(former.itemId);
            if (row && g_AutoHunt.running && IsCharacterItem(choice) && IsItemInUse(choice))
                g_pMsgMgr->ShowWarning(kMessageUsedUp, row->name);
        }
        // The player may be choosing another in its place.
        ItemInstance& chosen = m_draft.ChoiceAt(choice);
        const ItemInstance former = chosen;
        Follow(chosen, offered);
        if (chosen != former)
            ShowIcon(choice);
    }

    // The open list may still offer what has left the bag, so it is fetched again for the same
    // choice.
    if (m_chooser->IsVisible())
        OpenChooser(m_choosing);
}

// ---- The list

void CUIAuto2::BindChooser(const ChildBinder& bind)
{
    m_chooser = bind.Control("base_Slot").Hide();
    const ChildBinder chooser = bind.Within(*m_chooser);
    m_chooserCells = chooser.Controls<kChooserColumns * kChooserRows>("bs_Area_%d");
    m_offeredRows.Attach(*this, *chooser.ScrollBar("scbar_0"), kChooserRows,
                         [this](int row, auto item) { FillChooserRow(row, item); });
}

void CUIAuto2::OpenChooser(int choice)
{
    m_choosing = choice;
    // The list has to be there before the rows are counted, because FillChooserRow reads
    // m_offered.
    m_offered = ListAutoHuntChoices(choice, true);
    m_chooser->SetParent(this);
    m_chooser->SetVisible(true);
    PlaceChooser();
    // Rounded up, so that a last row that is not full still counts: 7 offers make (7 + 2) / 3 = 3
    // rows, and none make 0.
    m_offeredRows.SetItemCount((static_cast<int>(m_offered.size()) + kChooserColumns - 1) / kChooserColumns);
}

// Beside the button that opened it.
void CUIAuto2::PlaceChooser()
{
    const Rect& button = m_places[static_cast<size_t>(m_choosing)].open->GetRegion();
    const int left = button.left - m_chooser->GetWidth();
    // Skills open downwards from the button's left edge, the technique downwards but to the left
    // of the button. Character items open to the left with the tops level, and those after them
    // with the bottoms level, so that the list grows upwards.
    if (m_choosing < Options::kTechniqueChoice)
        m_chooser->SetPos(button.left, button.bottom);
    else if (m_choosing == Options::kTechniqueChoice)
        m_chooser->SetPos(left, button.bottom);
    else
        m_chooser->SetPos(left,
                          IsCharacterItem(m_choosing) ? button.top : button.bottom - m_chooser->GetHeight());
}

void CUIAuto2::CloseChooser()
{
    m_chooser->SetVisible(false);
    m_offered.clear();
    m_offeredRows.Reset(0);
}

bool CUIAuto2::CloseLists()
{
    // Asked before closing, after which neither list would be visible any more.
    const bool any = m_chooser->IsVisible() || m_reactions->IsVisible();
    CloseChooser();
    CloseReactions();
    return any;
}

// The row is one of those on the screen, the item a row of the whole list. With row 1 showing item
// 4, column 2 fills cell 5 with offer 14.
void CUIAuto2::FillChooserRow(int row, std::optional<int> item)
{
    for (int column = 0; column < kChooserColumns; ++column)
    {
        const auto cell = static_cast<size_t>(row * kChooserColumns + column);
        const auto index = static_cast<size_t>(item.value_or(0) * kChooserColumns + column);
        // Without an item, value_or(0) would point at the first offers, so the item itself is
        // tested too. Cells past the last offer lose their icon.
        m_chooserIcons[cell] = item && index < m_offered.size()
                                   ? ShowChoice(m_choosing, m_offered[index], *m_chooserCells[cell], {})
                                   : nullptr;
    }
}

// An empty cell empties the place.
void CUIAuto2::Choose(size_t cell)
{
    // The cell counts from the first row in view: with the list scrolled down by 2 rows, cell 4
    // means offer 2 * 3 + 4 = 10.
    const size_t index = cell + static_cast<size_t>(m_offeredRows.GetFirstItem() * kChooserColumns);
    Forget(m_choosing);
    if (index < m_offered.size())
    {
        // Copied before CloseChooser, which clears m_offered.
        m_draft.ChoiceAt(m_choosing) = m_offered[index];
        ShowIcon(m_choosing);
    }
    CloseChooser();
}

// True means that the mouse has been dealt with here. While the list is open it takes each left
// press, also one beside it, which closes the list and does nothing else.
bool CUIAuto2::TakeChooserMouse(MouseFlags flags, Point point)
{
    if (!m_chooser->IsVisible())
        return false;
    if (m_offeredRows.TakeWheel(*m_chooser, point))
        return true;
    if (!(flags & mouse::kLeftPress))
        return false;

    if (!m_chooser->IsIn(point))
    {
        CloseChooser();
        return true;
    }
    const auto cell =
        std::ranges::find_if(m_chooserCells, [point](const CJ8UIBase* area) { return area->IsIn(point); });
    if (cell != m_chooserCells.end())
        Choose(static_cast<size_t>(cell - m_chooserCells.begin()));
    else
        m_chooser->MouseProc(flags, point, point);  // nothing behind it
    return true;
}

// ---- Items to look for by name

void CUIAuto2::ShowLootingItem(size_t slot)
{
    const ItemTableRow* row = ItemTable::Find(m_draft.looting.itemIds[slot]);
    m_looting[slot].name->SetString(row ? row->name : "");
    m_looting[slot].button->SetState(UIState::Normal);
    m_looting[slot].button->SetText(GetUIString(row ? kTextRemove : kTextChoose));
}

// Forgetting the slot makes SetSearchedItem ignore a result that still arrives.
void CUIAuto2::EndItemSearch()
{
    m_searchingFor.reset();
    g_pUIHandler->HideExisting<CUIItemSearch>();
}

void CUIAuto2::OnLootingButton(size_t slot)
{
    EndItemSearch();
    // A filled slot is emptied by its button, even when its time is over; only a new search needs
    // the slot to be open.
    if (int32_t& itemId = m_draft.looting.itemIds[slot]; itemId != 0)
    {
        itemId = 0;
        return ShowLootingItem(slot);
    }
    if (!g_AutoHunt.lootingSlots[slot])
    {
        Refuse(kMessageSlotClosed);
        return;
    }

    // Set after EndItemSearch, which would have cleared it.
    m_searchingFor = slot;
    CUIItemSearch& search = *g_pUIHandler->GetUIItemSearch();
    search.requester = CUIItemSearch::Requester::AutoHunting;
    search.SetVisible(true);
}

// Takes a result only while a search is pending and its slot is still open. The search stays
// pending afterwards, so another result replaces the item in the same slot. The name is only
// checked; the one shown comes from the item table.
void CUIAuto2::SetSearchedItem(int32_t itemId, const std::string& name)
{
    if (itemId == 0 || name.empty() || !m_searchingFor || !g_AutoHunt.lootingSlots[*m_searchingFor])
        return;
    m_draft.looting.itemIds[*m_searchingFor] = itemId;
    ShowLootingItem(*m_searchingFor);
}
