/*
 * Moves options from one costume to another in timed steps. OnStart checks cost and options, Ask
 * has the player agree, and Tick then drives the bar for kSeconds; only at its end does
 * TickProgress send the request. Until then nothing has reached the server and the work can be
 * stopped. Afterwards the stage waits for EndWork, called on the reply, or for ForgetRequest when
 * the wait runs out. The items agreed to are noted in m_agreed and compared again just before
 * sending.
 */
#include "windows/crafting/UIItemHandover.h"

#include "base/Changed.h"
#include "base/Clock.h"
#include "data/Placeholder.h"
#include "data/Texts.h"
#include "data/rows/ItemRows.h"
#include "net/PacketFields.h"
#include "net/commands/CraftingCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/Money.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextTitle = 561;
constexpr int32_t kTextWarning = 592;

constexpr int32_t kMessageNothingToHandOver = 53021;
constexpr int32_t kMessageCostumesOnly = 53022;
constexpr int32_t kMessageHasAsMany = 53023;
constexpr int32_t kMessageTooExpensive = 53024;
constexpr int32_t kMessageAsk = 53025;
constexpr int32_t kMessageWillLoseAll = 53095;
constexpr int32_t kMessageKeepsItsOptions = 53242;

constexpr int64_t kCostPerOption = 10000;
constexpr float kSeconds = 5;
constexpr float kFramesPerSecond = 60;

// Those up to the first free place.
int CountLeading(const ItemOptions& options)
{
    // Counting ends at the first 0: options 5, 0, 7 count as 1 here, while GetCost charges for 2.
    return static_cast<int>(std::ranges::find(options, 0) - options.begin());
}
}  // namespace

CUIItemHandover::CUIItemHandover() : ItemPlacingWnd(2) {}

bool CUIItemHandover::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemHandover");
    m_areas = {bind.Control("Area_BeforeItem"), bind.Control("Area_AfterItem")};
    bind.Text("Text_Title").Caption(GetUIString(kTextTitle));
    bind.Text("Text_Result").Caption(GetUIString(kTextTitle));
    bind.Text("Text_Warnning").Caption(GetUIString(kTextWarning));
    m_cost = bind.Text("Text_Cost");
    m_progress = bind.Progress("Progress_ING");
    m_progress->SetRange(0, 100);
    m_frames = bind.Images<kFrameCount>("image_effect_%d");
    bind.Button("Button_Close").OnClick([this] { SetVisible(false); });
    m_start = bind.Button("Button_Start").OnClick([this] { OnStart(); });
    StopProgress();
    return true;
}

void CUIItemHandover::SetVisible(bool visible)
{
    if (visible == IsVisible())
        return;
    // Only work that has not been sent is stopped here. AwaitingReply is left to the reply or its
    // timeout.
    if (!visible && m_stage == Stage::Progress)
        StopProgress();
    ItemPlacingWnd::SetVisible(visible);
}

// ---- The two costumes

bool CUIItemHandover::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    if (!IsBusy() || message != UIMessage::IconLeftPress)
        return ItemPlacingWnd::ReceiveMessage(sender, message);
    CancelPickedItem();
    return false;
}

int CUIItemHandover::FindCell(const CUIItemIcon& icon, const CJ8UIBase* area)
{
    const auto found = std::ranges::find(m_areas, area);
    // For an unknown area this is 2, which is no valid cell; the test against end below keeps it
    // from ItemIn.
    const int cell = static_cast<int>(found - m_areas.begin());
    if (!RequireUnlocked(icon.item))
        return kKeepPicked;
    if (!item_slot::kCostume.Holds(icon.GetEquipPos()))
        Refuse(kMessageCostumesOnly);
    else if (found != m_areas.end() && !ItemIn(cell) &&
             (cell == kAfter || !GetSetItems(icon.item, *icon.GetRow()).empty() ||
              Refuse(kMessageNothingToHandOver)))
        return cell;
    return kKeepPicked;
}

bool CUIItemHandover::Put(const CUIItemIcon& icon, int cell)
{
    if (!Cell(cell).Put(*m_areas[static_cast<size_t>(cell)], icon.item, PlacedItem::Hold::Whole,
                        CellLook::Large))
        return false;
    if (cell == kBefore)
        Refuse(kMessageWillLoseAll);
    return true;
}

int64_t CUIItemHandover::GetCost() const
{
    const ItemInstance* before = ItemIn(kBefore);
    if (!before)
        return 0;
    // With three options set the cost is 3 * 10000 = 30000, wherever the empty places lie.
    const auto empty = std::ranges::count(before->options, 0);
    return kCostPerOption * (static_cast<int64_t>(before->options.size()) - empty);
}

// ---- The work

void CUIItemHandover::OnStart()
{
    const ItemInstance* before = ItemIn(kBefore);
    const ItemInstance* after = ItemIn(kAfter);
    if (m_stage == Stage::AwaitingReply)
        return;
    // Equal counts are refused too, 3 against 3 for instance. A first costume with no leading
    // option is refused against any second one, as 0 >= 0 holds already.
    if (GetCost() > g_pMyPlayer->m_llMoney)
        Refuse(kMessageTooExpensive);
    else if (before && after && CountLeading(after->options) >= CountLeading(before->options))
        Refuse(kMessageHasAsMany);
    else if (m_stage == Stage::Progress)
        StopProgress();
    else if (before && after)
        Ask();
}

std::string CUIItemHandover::Describe(int cell) const
{
    return fmt::format("+{} {}", CountLeading(ItemIn(cell)->options), RowIn(cell)->name);
}

void CUIItemHandover::Ask()
{
    if (RowIn(kBefore)->handoverValue == 0 || RowIn(kAfter)->handoverValue == 0)
    {
        Refuse(kMessageKeepsItsOptions);
        return;
    }

    const std::string& question = GetMessageText(kMessageAsk);
    if (question.empty())
        return;
    // Runs on the player's yes, which may come late, so the stage is tested again. The items are
    // noted at this moment, and RequireUnchanged checks them when the bar is full.
    const auto start = [this] {
        if (IsBusy())
            return;
        m_stage = Stage::Progress;
        m_startedAt = GetElapsedTime();
        m_agreed = AgreedItems(m_cells);
    };
    AskYesNo(*this, FillAfterBrackets(question, {Describe(kBefore), Describe(kAfter)}),
             IfStillThere(m_cells, start));
}

void CUIItemHandover::StopProgress()
{
    m_stage = Stage::Idle;
    // The value is set before ShowFrame, which places the frames by the fill of the bar.
    m_progress->SetValues(0);
    m_start->SetState(UIState::Normal);
    ShowFrame(kFrameCount);
}

void CUIItemHandover::EndWork()
{
    m_reply.End();
    StopProgress();
    GiveAllBack();
}

void CUIItemHandover::ForgetRequest()
{
    if (m_stage == Stage::AwaitingReply)
        EndWork();
}

void CUIItemHandover::Tick()
{
    ItemPlacingWnd::Tick();
    if (m_reply.HasRunOut())
        ForgetRequest();
    // Computed anew on each Tick, so that the text follows the cells without Put or EndWork having
    // to write it.
    if (Changed(m_costShown, GetCost()))
        m_cost->SetString(m_costShown == 0 ? "0" : FormatMoney(m_costShown));
    if (m_stage == Stage::Progress)
        TickProgress();
}

void CUIItemHandover::TickProgress()
{
    const float elapsed = GetElapsedTime() - m_startedAt;
    if (elapsed < kSeconds)
    {
        // After 2 of 5 seconds the bar stands at 40 and the frame is 120 % 6 = 0. Remainder 5
        // shows no frame, which makes a gap in each round.
        m_progress->SetValues(static_cast<int64_t>(elapsed * 100 / kSeconds));
        ShowFrame(ToInt<size_t>(elapsed * kFramesPerSecond) % (kFrameCount + 1));
        return;
    }

    // If an item has changed meanwhile, the work ends without a request.
    if (!m_agreed.RequireUnchanged())
        return EndWork();
    m_progress->SetValues(100);
    ShowFrame(kFrameCount);
    m_stage = Stage::AwaitingReply;
    m_reply.Restart();
    Send(Request(Command::ItemCraft, ItemCraftSub::HandOver).U16(SlotIn(kBefore)).U16(SlotIn(kAfter)));
}

void CUIItemHandover::ShowFrame(size_t frame)
{
    // In the middle of what is filled of the bar.
    const Rect& bar = m_progress->GetRegion();
    const int filled = ToInt(static_cast<float>(bar.Width()) * m_progress->GetFill());
    for (size_t i = 0; i < m_frames.size(); ++i)
    {
        // A bar from x = 100 that is 200 wide and 40 percent full has filled = 80, so the centre
        // lies at 140.
        m_frames[i]->SetCenter(bar.left + filled / 2, bar.bottom);
        m_frames[i]->SetVisible(i == frame);
    }
}
