/*
 * Checks each ingredient against the recipe and against those already in, plays a fade and then
 * sends the three bag slots to the server. The state is in m_step: at kIdle items can be put in,
 * from 0 to kLastStep Tick drives the fade, and at kSent the request is out. ShowResult fills the
 * fourth cell, while OnRefused goes back to kIdle. Since IsBusy holds in every state but kIdle, a
 * successful mix leaves the window locked until it is closed.
 */
#include "windows/crafting/UIItemMix.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "data/CommonMessages.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/CraftingCommands.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/OpenWithBag.h"
#include "windows/shell/WhileOpen.h"
#include "world/items/ItemRules.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextMix = 381;
constexpr int32_t kTableTextResult = 518;
constexpr int32_t kTableTextIngredients = 519;
constexpr int32_t kTableTextIngredientTip = 520;
constexpr int32_t kTableTextResultTip = 521;

constexpr int32_t kMessageNotInRecipe = 4110;
constexpr int32_t kMessageUpgradedOtherwise = 4111;

// Alpha passes 255 after about 0.64 seconds, so the five steps take a little over 3 seconds.
constexpr float kFadePerSecond = 400;

const std::string& FindText(int32_t id, std::string_view name)
{
    const std::string& text = GetTableString(id);
    if (text.empty())
        WriteLog("EASY_MSG_ITEMMIX_{} NULL ", name);
    return text;
}

std::string NameOf(int32_t itemId)
{
    const ItemTableRow* row = ItemTable::Find(itemId);
    return row ? row->name : "";
}
}  // namespace

CUIItemMix::CUIItemMix() : ItemPlacingWnd(kCellCount) {}

bool CUIItemMix::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemMix");
    m_areas = bind.Controls<kCellCount>("Area_%d");
    m_images = bind.Images<kCellCount>("Image_%d").Hide();
    m_line = bind.Text("String");
    m_ok = bind.Button("BUT_OK").Caption(GetUIString(kTextMix)).OnClick([this] { OnOK(); });
    bind.Button("BUT_CLOSE").OnClick([this] {
        // Holds for kSent and kIdle, so this button does nothing while the fade runs.
        if (m_step >= kSent)
            SetVisible(false);
    });
    for (int cell = 0; cell < kIngredientCount; ++cell)
        m_areas[static_cast<size_t>(cell)]->SetTooltipText(FindText(kTableTextIngredientTip, "TIP1"));
    m_areas[kResult]->SetTooltipText(FindText(kTableTextResultTip, "TIP3"));
    return true;
}

void CUIItemMix::Open(int32_t mixId)
{
    // Checked here as well as in SetVisible, because otherwise a second call would change m_mixId
    // under ingredients that were accepted for the first recipe.
    if (IsVisible() || FindOpen(while_open::kExcludesOthers, this))
        return;
    SetVisible(true);
    KeepOffBag(*this);
    m_mixId = mixId;
    if (const ItemMixRow* recipe = GetRecipe())
        m_ok->SetTooltipText(fmt::format("{}, {}, {}{}", NameOf(recipe->itemIds[0]),
                                         NameOf(recipe->itemIds[1]), NameOf(recipe->itemIds[2]),
                                         FindText(kTableTextIngredients, "TITLE")));
}

void CUIItemMix::SetVisible(bool visible)
{
    if (visible == IsVisible() || (visible && FindOpen(while_open::kExcludesOthers, this)))
        return;
    // Items are given back on closing, in whatever step the window is; a fade that is cut off here
    // sends no request.
    if (!visible)
        Clear();
    ItemPlacingWnd::SetVisible(visible);
}

void CUIItemMix::Clear()
{
    CancelPickedItem();
    GiveAllBack();
    m_mixId = 0;
    StopEffect();
    m_line->SetString("");
}

void CUIItemMix::StopEffect()
{
    m_step = kIdle;
    for (CJ8UIImage* image : m_images)
    {
        image->SetAlpha(0);
        image->SetVisible(false);
    }
    m_ok->SetState(UIState::Normal);
}

const ItemMixRow* CUIItemMix::GetRecipe() const
{
    return g_pTableMgr->itemMixes.Find(m_mixId);
}

// ---- The ingredients

MouseResult CUIItemMix::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (TakesMouse() && !IsBusy() && IsItemPicked() && (flags & mouse::kLeftPress))
    {
        const auto area =
            std::ranges::find_if(m_areas, [point](CJ8UIBase* each) { return each->IsIn(point); });
        if (area != m_areas.end())
        {
            // The area itself is passed as the sender, as if its icon had been pressed, so that a
            // press on an empty area places the item too. Items picked elsewhere than in the bag
            // are refused.
            if (s_iPickMode == PickMode::Bag)
                ReceiveMessage(*area, UIMessage::IconLeftPress);
            else
                Refuse(kMessageLocked);
            return kMouseTaken;
        }
    }
    // What has been put in stays until the window closes.
    return ItemPlacingWnd::MouseProc(flags & ~mouse::kRightPress, point, previous);
}

int CUIItemMix::FindCell(const CUIItemIcon& icon, const CJ8UIBase* area)
{
    // An unknown area gives index 4 and the result cell 3, and both are turned away by the first
    // condition. The lock is asked about last, so it matters only for an empty ingredient cell.
    const int cell = static_cast<int>(std::ranges::find(m_areas, area) - m_areas.begin());
    if (cell >= kIngredientCount || ItemIn(cell) || !RequireUnlocked(icon.item))
        return kKeepPicked;
    if (!IsUpgradedAlike(icon.item))
        Refuse(kMessageUpgradedOtherwise);
    else if (!IsStillNeeded(icon.item.itemId))
        Refuse(kMessageNotInRecipe);
    else
        return cell;
    return kKeepPicked;
}

bool CUIItemMix::IsUpgradedAlike(const ItemInstance& item) const
{
    // The usual sockets must match place by place, not just in number. The first ingredient has
    // nothing to be compared with and fits with any options.
    for (int cell = 0; cell < kIngredientCount; ++cell)
        if (ItemIn(cell) && !std::equal(item.options.begin(), item.options.begin() + kUsualSocketCount,
                                        ItemIn(cell)->options.begin()))
            return false;
    return true;
}

bool CUIItemMix::IsStillNeeded(int32_t itemId) const
{
    const ItemMixRow* recipe = GetRecipe();
    if (!recipe)
        return false;
    // Counts how often the recipe asks for the item, less those already in. With ingredients 7, 7
    // and 9 and one 7 placed, 2 - 1 leaves 1 and another 7 is taken; after that 0 are left and a
    // third is refused.
    auto left = std::ranges::count(recipe->itemIds, itemId);
    for (int cell = 0; cell < kIngredientCount; ++cell)
        if (ItemIn(cell) && ItemIn(cell)->itemId == itemId)
            --left;
    return left > 0;
}

bool CUIItemMix::Put(const CUIItemIcon& icon, int cell)
{
    PutIn(icon.item, cell, PlacedItem::Hold::Whole);
    // PutIn reports no failure, so the cell is asked whether it holds the item now.
    return ItemIn(cell) != nullptr;
}

void CUIItemMix::PutIn(const ItemInstance& item, int cell, PlacedItem::Hold hold)
{
    const ItemMixRow* recipe = GetRecipe();
    if (!recipe || !Cell(cell).Put(*m_areas[static_cast<size_t>(cell)], item, hold))
        return;
    // The number of options before the first 0: 5, 5, 0 gives +2, but 5, 0, 5 gives only +1. With
    // no 0 among the usual sockets it is kUsualSocketCount.
    const auto upgrades =
        std::find(item.options.begin(), item.options.begin() + kUsualSocketCount, 0) - item.options.begin();
    m_line->SetString(
        fmt::format("+{} {}{}", upgrades, NameOf(recipe->resultId), FindText(kTableTextResult, "TITLE")));
}

void CUIItemMix::ShowResult(const ItemInstance& result)
{
    if (!GetRecipe())
        return WriteLog(" pItemMaking NULL ");
    // A copy is changed, and it goes into its cell with Hold::Nothing, unlike the ingredients,
    // which are held whole.
    ItemInstance shown = result;
    shown.slot = 0;
    PutIn(shown, kResult, PlacedItem::Hold::Nothing);
}

void CUIItemMix::OnRefused()
{
    // A refusal counts only while a request is out, so it cannot break off a fade. The ingredients
    // were given back on sending and have to be put in again.
    if (m_step == kSent)
        StopEffect();
}

// ---- Mixing

bool CUIItemMix::HasAll() const
{
    return std::all_of(m_cells.begin(), m_cells.begin() + kIngredientCount, std::mem_fn(&PlacedItem::Icon));
}

void CUIItemMix::OnOK()
{
    if (IsBusy())
        return;
    if (FindEmptyBagSlot() == item_slot::kNone)
        Refuse(kMessageBagTooFull);
    else if (HasAll())
    {
        // Remembers what the player agreed to, for SendRequest to compare after the fade. Setting
        // m_step to 0 makes the window busy, which keeps a second press from starting again. A
        // missing ingredient ends up here without any message.
        m_agreed = AgreedItems(m_cells);
        m_step = 0;
        m_stepStart = GetElapsedTime();
    }
}

void CUIItemMix::Tick()
{
    ItemPlacingWnd::Tick();
    if (IsVisible() && m_step <= kLastStep)
        TickEffect();
}

void CUIItemMix::TickEffect()
{
    m_ok->SetState(UIState::Highlighted);
    const float alpha = (GetElapsedTime() - m_stepStart) * kFadePerSecond;
    for (int i = 0; i < std::ssize(m_images); ++i)
    {
        // Steps 0 to 3 touch only the picture of that number, and earlier ones stay fully opaque.
        // In step 4 all four start from 0 again and rise together.
        if (m_step != i && m_step != kLastStep)
            continue;
        m_images[static_cast<size_t>(i)]->SetVisible(true);
        // Alpha runs past 255 before the step ends, and a larger value would not fit into the
        // byte.
        m_images[static_cast<size_t>(i)]->SetAlpha(static_cast<uint8_t>(std::min(alpha, 255.0f)));
    }
    if (alpha <= 255)
        return;

    // Once this reaches kSent, Tick no longer calls TickEffect, so the request goes out once per
    // fade.
    ++m_step;
    m_stepStart = GetElapsedTime();
    if (m_step == kSent)
        SendRequest();
}

void CUIItemMix::SendRequest()
{
    // The bag may have been filled meanwhile. The player can mend that.
    const int target = FindEmptyBagSlot();
    // Changed items are looked for first, so the full bag is mentioned only if they are still as
    // agreed. Stopping here leaves the ingredients in their cells for another try.
    if (!m_agreed.RequireUnchanged() || (target == item_slot::kNone && !Refuse(kMessageBagTooFull)))
        return StopEffect();

    ByteWriter request = Request(Command::ItemCraft, ItemCraftSub::Mix).I32(m_mixId).U8(kIngredientCount);
    for (int cell = 0; cell < kIngredientCount; ++cell)
        request.U16(SlotIn(cell));
    // The slots are read from the cells, so the request has to be complete before GiveAllBack
    // empties them. The step stays at kSent.
    Send(request.U16(static_cast<uint16_t>(target)));
    GiveAllBack();
}
