/*
 * Makes items by recipe, from the choice in two lists to the requests to the server. A category
 * fills the recipe list, a recipe fills the texts, and OnMake starts a round. BeginRound asks to
 * begin, OnWorkAllowed starts the bar, TickWork asks for the result, and OnRoundDone goes on with
 * the next round. m_stage tells which of these steps is due, and Stop leads back to Idle from each
 * of them. While the stage is not Idle, m_ordered stands in for the typed count.
 */
#include "windows/crafting/ProductionWnd.h"

#include "base/Changed.h"
#include "base/Clock.h"
#include "base/CodeSet.h"
#include "base/Text.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/Question.h"
#include "windows/crafting/CraftingSounds.h"
#include "windows/items/AgreedItems.h"
#include "windows/items/ItemCell.h"
#include "windows/items/OwnItems.h"
#include "windows/items/PlacedItem.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemRules.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextMoney = 491;
constexpr int32_t kTextMakeAll = 608;
constexpr int32_t kTextMakeCount = 609;

constexpr int32_t kMessageAtWork = 4108;

constexpr float kWorkSeconds = 2;
constexpr Color kEnoughColor = 0xFFD6AC02;

// How a frame lies around a picture of that size, along one axis of the product's area.
struct FrameFit
{
    int picture;
    int frame;
    int pictureAt;
    int frameAt;
};
// A picture of 64 by 96 stands at 1, 1 in a frame of 66 by 96 at 0, 1. One of 32 by 32 matches no
// entry, so both axes take the last one: it stands at 17, 33 in a frame of 38 by 38 at 14, 30,
// with 3 to spare on each side.
constexpr std::array kWidthFits{FrameFit{64, 66, 1, 0}, FrameFit{0, 38, 17, 14}};
constexpr std::array kHeightFits{FrameFit{96, 96, 1, 1}, FrameFit{64, 64, 17, 17}, FrameFit{0, 38, 33, 30}};

// The last one is for all other sizes.
template <size_t N>
const FrameFit& FindFit(const std::array<FrameFit, N>& fits, int picture)
{
    const auto fit = std::ranges::find(fits, picture, &FrameFit::picture);
    return fit == fits.end() ? fits.back() : *fit;
}

// False, for the caller to return.
bool GiveNotice(int32_t messageId)
{
    g_pMsgMgr->ShowString(DisplayKind::Notice, GetMessageText(messageId));
    return false;
}
}  // namespace

ProductionWnd::~ProductionWnd() = default;

void ProductionWnd::Release()
{
    m_product.icon.reset();
    m_materials.clear();
    CJ8UIBase::Release();
}

void ProductionWnd::BindControls(const ChildBinder& bind, Product product, const Totals& totals)
{
    m_product = std::move(product);
    m_totals = totals;
    m_progress = bind.Progress("Progress_Making");
    m_progress->SetRange(0, 100);
    m_progress->SetValues(0);
    m_count = bind.Edit("Edit_ItemCount").On(UIMessage::EditEnter, [this] { ClampCount(); });

    bind.Button("Button_0").OnClick([this] { SetVisible(false); });
    bind.Button("Button_1").Caption(GetUIString(kTextCancel)).OnClick([this] {
        // What has been typed meanwhile went on with the number of this order.
        if (m_stage != Stage::Idle)
            SetCount(m_ordered);
        // The stage is tested before this, since Stop makes it Idle. With 5 ordered and 2 made,
        // the field shows 3 again, whatever was typed.
        Stop();
    });
    bind.Button("Button_2").Caption(GetUIString(kTextMakeAll)).OnClick([this] { OnMake(Goal::AsMany); });
    bind.Button("Button_3").OnEachClick([this] { ChangeCount(-1); });
    bind.Button("Button_4").OnEachClick([this] { ChangeCount(1); });
    bind.Button("Button_5").Caption(GetUIString(kTextMakeCount)).OnClick([this] { OnMake(Goal::Counted); });
}

void ProductionWnd::SetVisible(bool visible)
{
    // Opening and closing both stop the work, so no items stay held behind a hidden window.
    Stop();
    m_count->KillFocus();
    const bool shows = visible && !g_pUIHandler->IsAnyVisible<CUIPost>();
    if (shows)
    {
        ClearRecipe();
        m_recipes.entries.clear();
        m_recipes.rows.Reset(0);
        m_categories.entries = LoadCategories();
        m_categories.rows.Reset(static_cast<int>(m_categories.entries.size()));
    }
    CJ8UIBase::SetVisible(shows);
}

MouseResult ProductionWnd::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;
    for (List* list : {&m_categories, &m_recipes})
        list->rows.TakeWheel(*list->wheelArea, point);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void ProductionWnd::Tick()
{
    if (IsVisible() && g_pMyPlayer->IsBusy())
        SetVisible(false);
    // This comes before TickWork, so that a choice that was moved or exchanged ends the work even
    // in the tick that would fill the bar, and no result is asked for.
    if (IsWorkDisturbed())
        Stop();
    if (IsVisible())
        FollowPlayer();
    if (IsVisible() && m_stage == Stage::Working)
        TickWork();
    // An answer that does not come in time counts as a refusal.
    if (m_request.HasRunOut())
        OnRefused();
    CJ8UIBase::Tick();
}

// ---- The two lists

void ProductionWnd::FillRow(List& list, int row, std::optional<int> item)
{
    const auto index = static_cast<size_t>(row);
    list.texts[index]->SetString(item ? " " + list.entries[static_cast<size_t>(*item)].name : "");
    // The mark goes with the first row and comes back with the row of the selection, so row 0 has
    // to be filled before the others. A selection that is scrolled out of view leaves it hidden.
    if (row == 0)
        list.mark->SetVisible(false);
    if (item && item == list.rows.GetSelection())
    {
        list.mark->SetPos(list.areas[index]->GetPos());
        list.mark->SetVisible(true);
    }
}

bool ProductionWnd::AllowsPress()
{
    const CUIItemIcon* picked = CUIItemWndBase::s_pPickedIcon.get();
    return !picked || RequireUnlocked(picked->item);
}

void ProductionWnd::OnRowPress(List& list, int row)
{
    if (!AllowsPress())
        return;
    if (&list == &m_categories)
        SelectCategory(row);
    else
        SelectRecipe(row);
}

void ProductionWnd::SelectCategory(int row)
{
    if (!m_categories.rows.SelectRow(row))
        return;
    ClearRecipe();
    m_recipes.entries = ListRecipes(*m_categories.rows.GetSelection());
    m_recipes.rows.Reset(static_cast<int>(m_recipes.entries.size()));
}

void ProductionWnd::SelectRecipe(int row)
{
    ClearRecipe();
    m_recipes.rows.Select(m_recipes.rows.ItemInRow(row));
    ShowRecipe();
}

// ---- The recipe

void ProductionWnd::ClearRecipe()
{
    // The work needs m_recipe, so it stops first. RefreshMaterials and SetCount come after the
    // reset, because finding no recipe is what empties the material lines and leaves the count
    // blank instead of 0.
    Stop();
    m_recipe.reset();
    m_product.icon.reset();
    for (CJ8UIBase* part : {m_product.area, m_product.frame})
        part->SetVisible(false);
    for (CJ8UIString* text : {m_product.name, m_totals.cost, m_totals.money, m_totals.maximum})
        text->SetString("");
    RefreshMaterials();
    SetCount(0);
}

void ProductionWnd::ShowRecipe()
{
    const std::optional<int> category = m_categories.rows.GetSelection();
    const std::optional<int> recipe = m_recipes.rows.GetSelection();
    // Without a selection in both lists, or when FindRecipe has nothing, the window stays as
    // ClearRecipe left it.
    m_recipe = category && recipe ? FindRecipe(*category, *recipe) : std::nullopt;
    if (!m_recipe)
        return;

    m_product.area->SetVisible(true);
    m_product.frame->SetVisible(true);
    ShowProduct();
    SetCount(0);
    RefreshTexts();
}

void ProductionWnd::ShowProduct()
{
    const ItemTableRow* row = ItemTable::Find(m_recipe->productId);
    m_product.name->SetString(row ? " " + row->name : "");
    if (!row)
        return;

    m_product.icon = ShowItemIn(*m_product.area, {.itemId = row->id}, CellLook::Large);
    m_product.icon->SetCount(0, true);
    const Size picture = m_product.icon->GetImageSize();
    const FrameFit& width = FindFit(kWidthFits, picture.width);
    const FrameFit& height = FindFit(kHeightFits, picture.height);
    const Point corner = m_product.area->GetPos();
    m_product.icon->SetPos(corner + Point{width.pictureAt, height.pictureAt});
    Rect frame = Rect::At(corner + Point{width.frameAt, height.frameAt}, {width.frame, height.frame});
    // Beside a picture 64 wide the frame reaches one further up and down. Around 64 by 96 it grows
    // from 96 to 98 high, which leaves 1 on each side.
    if (width.picture != 0)
    {
        --frame.top;
        ++frame.bottom;
    }
    m_product.frame->SetRegion(frame);
}

void ProductionWnd::RefreshTexts()
{
    RefreshMaterials();
    UpdateCostText();
    m_totals.money->SetString(
        fmt::format("{} : {}", GetUIString(kTextMoney), FormatMoney(g_pMyPlayer->m_llMoney)));
    m_totals.maximum->SetString(fmt::format("[ {} ]", GetMaximum()));
}

// Materials and money come and go while the window is open, and a count is typed.
void ProductionWnd::FollowPlayer()
{
    if (Changed(m_countShown, GetEnteredCount()))
        UpdateCostText();

    // The slot is part of the comparison, so moving a stack counts as a change although the totals
    // stay the same.
    Belongings now{.money = g_pMyPlayer->m_llMoney};
    for (int slot = 0; slot < item_slot::kCount; ++slot)
        if (const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot))
            now.items.push_back({item->itemId, item->count, slot});
    if (!Changed(m_belongingsShown, now))
        return;
    if (m_recipe)
        RefreshTexts();
    m_categories.rows.Refresh();
    m_recipes.rows.Refresh();
}

void ProductionWnd::RefreshMaterials()
{
    for (size_t i = 0; i < m_materials.size(); ++i)
    {
        MaterialLine& line = m_materials[i];
        const Material material =
            m_recipe && i < m_recipe->materials.size() ? m_recipe->materials[i] : Material{};
        const ItemTableRow* row = ItemTable::Find(material.itemId);
        const int held = row ? CountInBag(row->id) : 0;
        line.area->SetVisible(material.itemId != 0);
        line.frame->SetVisible(material.itemId != 0);
        line.icon = row ? ShowMaterial(line, *m_recipe, row->id) : nullptr;
        line.text->SetString(row ? fmt::format(" {} X {}  [ {} ] ", row->name, material.count, held) : "");
        // Without the test for 0, a material with a count of 0 would look sufficient with none in
        // the bag.
        line.text->SetColor(held != 0 && held >= material.count ? kEnoughColor : kWhite);
    }
}

UIPtr<CUIItemIcon> ProductionWnd::ShowMaterial(const MaterialLine& line, const Recipe&, int32_t itemId)
{
    UIPtr<CUIItemIcon> icon = ShowItemIn(*line.area, {.itemId = itemId});
    icon->SetCount(1, true);
    return icon;
}

void ProductionWnd::UpdateCostText()
{
    // The cost is widened before it is multiplied, as 3000000000 times 2 does not fit in 32 bits.
    if (m_recipe)
        m_totals.cost->SetString(FormatCost(FormatMoney(int64_t{m_recipe->cost} * GetEnteredCount()),
                                            FormatMoney(m_recipe->cost)));
}

// The scarcest material decides, rounded down: with 3 and 2 needed and 10 and 5 held, there is
// enough for 3 and for 2 pieces, so the result is 2. Lines without an item or a count are passed
// over, and a recipe with no other lines gives 0 instead of an endless number.
int ProductionWnd::GetMaxCount(const Recipe& recipe) const
{
    std::optional<int> makeable;
    for (const Material& material : recipe.materials)
        if (material.itemId != 0 && material.count != 0)
            makeable = std::min(makeable.value_or(INT_MAX), CountInBag(material.itemId) / material.count);
    return std::min(makeable.value_or(0), recipe.oneAtATime ? 1 : INT_MAX);
}

// ---- How many

// What is typed while the work goes on is not for that.
int ProductionWnd::GetEnteredCount() const
{
    if (m_stage != Stage::Idle)
        return m_ordered;
    return static_cast<int>(std::clamp<int64_t>(TypedNumber(m_count->GetString()), -1, INT_MAX));
}

// Keeps m_ordered and the field in step. The count is held between 0 and the limit of a
// one-at-a-time recipe, while the maximum that the bag allows is left to the callers.
void ProductionWnd::SetCount(int count)
{
    const int most = m_recipe && m_recipe->oneAtATime ? 1 : INT_MAX;
    m_ordered = std::clamp(count, 0, most);
    m_count->SetString(m_recipe ? std::to_string(m_ordered) : "");
    m_count->KillFocus();
}

void ProductionWnd::ClampCount()
{
    const int count = GetEnteredCount();
    // A negative number asks for as many as possible: with materials for 7, both -5 and 12 become
    // 7.
    SetCount(count < 0 ? GetMaximum() : std::min(count, GetMaximum()));
}

// With materials for 7 and 12 typed, up gives 7 and down gives 11. Taking the maximum instead of
// adding also keeps INT_MAX from overflowing. During the work this changes the running order, and
// a counted one ends at 0.
void ProductionWnd::ChangeCount(int by)
{
    const int count = GetEnteredCount();
    SetCount(by > 0 && count >= GetMaximum() ? GetMaximum() : count + by);
}

// ---- The work

bool ProductionWnd::CheckMoney()
{
    if (!m_recipe || g_pMyPlayer->m_llMoney >= m_recipe->cost)
        return true;
    Stop();
    return GiveNotice(kMessageNotEnoughMoney);
}

bool ProductionWnd::CheckBagSpace()
{
    if (FindEmptyBagSlot() != item_slot::kNone)
        return true;
    Stop();
    return GiveNotice(kMessageBagFull);
}

bool ProductionWnd::CheckMaterials()
{
    return GetMaximum() > 0 || GiveNotice(kMessageNoMaterials);
}

void ProductionWnd::OnMake(Goal goal)
{
    if (!CheckMoney())
        return;
    if (m_stage != Stage::Idle)
        GiveNotice(kMessageAtWork);
    else if (CheckBagSpace() && CheckMaterials())
    {
        // Who has not said how many wants one.
        if (goal == Goal::Counted && GetEnteredCount() < 1)
            SetCount(1);
        // A chosen item with options is used only after a yes. BeginRound counts anew, since the
        // bag may have changed while the question was open.
        const ItemInstance chosen = ChosenItem();
        if (chosen.options == ItemOptions{})
            BeginRound(goal);
        else
            AskYesNo(*this, kMessageAskMeltStones, {},
                     IfStillThere(chosen, [this, goal](const ItemInstance&) { BeginRound(goal); }));
    }
}

void ProductionWnd::BeginRound(Goal goal)
{
    m_goal = goal;
    // Each round cuts the order down to what the bag has materials for. Without a recipe the
    // maximum is 0 and the round ends below, which is why Ask can rely on m_recipe.
    SetCount(goal == Goal::AsMany ? GetMaximum() : std::min(GetEnteredCount(), GetMaximum()));
    // Whoever has got all that was ordered needs neither room nor money any more.
    if (GetEnteredCount() == 0)
        return Stop();
    if (!CheckBagSpace() || !CheckMoney())
        return;

    DimInventory();
    // The choice is recorded once the items are held, and IsWorkDisturbed compares with it until
    // the bar is full.
    m_begunWith = ChosenItem();
    Ask(Phase::Begin);
}

void ProductionWnd::Ask(Phase phase)
{
    // The stage is set before the request goes out, because OnWorkAllowed and OnRoundDone drop an
    // answer that comes in another stage.
    m_stage = phase == Phase::Begin ? Stage::AwaitingStart : Stage::AwaitingResult;
    m_request.Restart();
    SendRequest(*m_recipe, phase);
}

void ProductionWnd::OnWorkAllowed()
{
    // An answer that arrives after the player has cancelled finds Idle here and must not start the
    // bar.
    if (m_stage != Stage::AwaitingStart)
        return;
    m_request.End();
    m_stage = Stage::Working;
    m_workBegun = GetElapsedTime();
}

void ProductionWnd::TickWork()
{
    if ((m_goal == Goal::AsMany ? GetMaximum() : GetEnteredCount()) <= 0)
        return Stop();

    const float elapsed = GetElapsedTime() - m_workBegun;
    m_progress->SetValues(static_cast<int64_t>(elapsed * 100 / kWorkSeconds));
    if (elapsed < kWorkSeconds)
        return;
    // Stop has to come before Ask, or it would put the stage back to Idle and end the request just
    // made. From here on the items are free again.
    Stop();
    Ask(Phase::Finish);
}

void ProductionWnd::OnRoundDone()
{
    if (!IsVisible() || m_stage != Stage::AwaitingResult)
        return;

    g_pMsgMgr->PlaySound(kSoundWork, &g_pMyPlayer->GetPosition());
    // The count is lowered while the stage is still AwaitingResult, as GetEnteredCount reads the
    // field once it is Idle.
    if (m_goal == Goal::Counted)
        SetCount(GetEnteredCount() - 1);
    m_request.End();
    m_stage = Stage::Idle;
    // Another round would use up a piece that the player has not chosen.
    if (m_recipe->oneAtATime)
        SetCount(0);
    else
        BeginRound(m_goal);
}

void ProductionWnd::OnRefused()
{
    // Stop alone would keep the rest of the order, so the count is cleared as well.
    Stop();
    SetCount(0);
}

bool ProductionWnd::IsWorkDisturbed() const
{
    if (!IsOneOf(m_stage, Stage::AwaitingStart, Stage::Working))
        return false;
    const ItemInstance chosen = ChosenItem();
    return !IsSameItem(m_begunWith, chosen) || chosen.slot != m_begunWith.slot;
}

// The result of a request that is out already is still shown, but nothing follows it.
void ProductionWnd::Stop()
{
    EndQuestions();
    ReleaseItems();
    m_request.End();
    m_stage = Stage::Idle;
    m_progress->SetValues(0);
}

void ProductionWnd::OnItemChosen()
{
    // What is out already ends with the former one.
    if (m_stage != Stage::AwaitingResult)
        Stop();
    RefreshTexts();
}

// ---- The player's items

void ProductionWnd::DimInventory()
{
    CUIItemWndBase::CancelPickedItem();
    for (const SlotRange& range : {item_slot::kEquipment, item_slot::kFirstTab, item_slot::kSecondTab})
        for (const int slot : range)
            if (CUIItemIcon* icon = OwnIconAt(slot); icon && !icon->IsDisabled())
            {
                // Only slots that are dimmed here are noted, so that ReleaseItems leaves alone
                // what was disabled before.
                icon->SetDisabled(true);
                m_heldSlots.push_back(slot);
            }
}

void ProductionWnd::ReleaseItems()
{
    // The list is emptied before the loop, so a second call finds nothing to do. A slot whose icon
    // is gone is skipped.
    for (const int slot : std::exchange(m_heldSlots, {}))
        if (CUIItemIcon* icon = OwnIconAt(slot))
        {
            icon->SetDisabled(false);
            PlacedItem::ShowWhatIsLeft(slot);
        }
}
