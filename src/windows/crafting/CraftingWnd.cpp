/*
 * Takes the items in the cells through three stages: idle, effect, waiting for the reply.
 * StartEffect records what the cells hold and plays the effect, which Tick carries on part by
 * part. After the last part the cells are compared with that record, and only if they still agree
 * does SendRequest run. EndWork leads back to idle after a reply, a lost item or a wait that has
 * run out. The stage also decides whether closing the window returns the items at once or leaves
 * that to EndWork.
 */
#include "windows/crafting/CraftingWnd.h"

#include "base/Changed.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "windows/crafting/CraftingSounds.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/Money.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextFirstLabel = 239;
constexpr int kLabelCount = 3;
}  // namespace

void CraftingWnd::BindControls(const ChildBinder& bind, int32_t okCaption)
{
    for (int i = 0; i < kLabelCount; ++i)
        bind.Optional()
            .Text(ChildBinder::NumberedID("String_%d", i + 1))
            .Caption(GetUIString(kTextFirstLabel + i));
    m_money = bind.Text("Text_Money").Caption("0");
    bind.Button("Button_OK").Caption(GetUIString(okCaption)).OnClick([this] { OnOK(); });
    bind.Button("Button_Cancel").Caption(GetUIString(kTextCancel)).OnClick([this] { OnCancel(); });
    bind.Button("Button_Close").OnClick([this] { OnClose(); });
}

void CraftingWnd::SetVisible(bool visible)
{
    if (!visible)
        BreakOff();
    CUIItemWndBase::SetVisible(visible);  // NOLINT(bugprone-parent-virtual-call): a request keeps its items
}

void CraftingWnd::BreakOff()
{
    // The items stay held here; EndWork gives them back later, when it finds the window closed.
    if (m_stage == Stage::AwaitingReply)
        return;
    StopEffect();
    GiveAllBack();
}

void CraftingWnd::OnCancel()
{
    if (!IsBusy())
        SetVisible(false);
}

// ---- What is in the cells

bool CraftingWnd::PutInCell(const CUIItemIcon& icon, int cell)
{
    const CJ8UIBase& area = *m_areas[static_cast<size_t>(cell)];
    return cell == 0 ? Cell(cell).Put(area, icon.item, PlacedItem::Hold::Whole, CellLook::Large)
                     : Cell(cell).Put(area, icon.item, PlacedItem::Hold::Units, CellLook::Small);
}

int CraftingWnd::FindArea(const CJ8UIBase* area) const
{
    const auto found = std::ranges::find(m_areas, area);
    return found == m_areas.end() ? -1 : static_cast<int>(found - m_areas.begin());
}

bool CraftingWnd::HasSmallCellAt(Point point) const
{
    // Cell 0 is the large one, so the search starts behind it. At least one area must have been
    // bound.
    return std::any_of(m_areas.begin() + 1, m_areas.end(),
                       [point](const CJ8UIBase* area) { return area->IsShown() && area->IsIn(point); });
}

std::string CraftingWnd::FormatCost(int64_t cost) const
{
    return cost == 0 ? "0" : FormatMoney(cost);
}

void CraftingWnd::UpdateCost()
{
    m_money->SetString(FormatCost(GetCost()));
}

// ---- The work

void CraftingWnd::StartEffect(size_t hiddenCells, size_t effectParts)
{
    m_stage = Stage::Effect;
    m_agreed = AgreedItems(m_cells);
    for (size_t i = 0; i < std::min(hiddenCells, m_cells.size()); ++i)
        if (CUIItemIcon* icon = m_cells[i].Icon())
            icon->SetVisible(false);
    // StartEffectPart(0) reads the first part without a check, so AddEffectRow must have been
    // called before any work starts.
    m_effectParts = std::min(effectParts, m_effect.size());
    StartEffectPart(0);
    g_pMsgMgr->PlaySound(kSoundWork, &g_pMyPlayer->GetPosition());
}

void CraftingWnd::StartEffectPart(size_t part)
{
    m_effectPart = part;
    for (EffectRow& row : m_effect[part].rows)
    {
        if (row.cell != kNoCell && !ItemIn(row.cell))
            continue;
        row.frames.Raise();
        row.frames.Start(m_effect[part].secondsPerFrame);
    }
}

void CraftingWnd::StopEffect()
{
    // Outside this stage m_effectPart points at no running part, and m_effect may even be empty.
    if (m_stage == Stage::Effect)
        for (EffectRow& row : m_effect[m_effectPart].rows)
            row.frames.Stop();
    m_stage = Stage::Idle;
}

void CraftingWnd::EndWork()
{
    StopEffect();
    m_reply.End();
    for (const PlacedItem& cell : m_cells)
        if (cell.Icon())
            cell.Icon()->SetVisible(true);
    UpdateCostSoon();
    // The window was closed during the wait, when BreakOff left the items held, so they are
    // released now.
    if (!IsVisible())
        GiveAllBack();
}

void CraftingWnd::ForgetRequest()
{
    // During the effect nothing has been sent yet, so there is nothing to forget and the effect
    // plays on.
    if (m_stage == Stage::AwaitingReply)
        EndWork();
}

void CraftingWnd::Tick()
{
    ItemPlacingWnd::Tick();
    // This stands before the visibility check because a closed window may still be waiting, and
    // its items would otherwise stay held if no reply came.
    if (m_reply.HasRunOut())
        ForgetRequest();
    if (!IsVisible())
        return;
    if (m_stage == Stage::Effect)
        TickEffect();
    if (!IsEffectRunning() && Changed(m_contentsShown, ItemsIn(m_cells)))
        UpdateCost();
}

void CraftingWnd::TickEffect()
{
    bool ended = false;
    // With |= each row is ticked even after another has ended; || would skip the rest.
    for (EffectRow& row : m_effect[m_effectPart].rows)
        ended |= row.frames.Tick();
    if (!ended)
        return;

    // They turn a moment apart, so some may not have come to their end.
    for (EffectRow& row : m_effect[m_effectPart].rows)
        row.frames.Stop();
    // With two parts, the end of part 0 gives 1 < 2 and starts part 1; the end of part 1 gives 2 <
    // 2 and goes on to the request.
    if (m_effectPart + 1 < m_effectParts)
        return StartEffectPart(m_effectPart + 1);
    if (!m_agreed.RequireUnchanged())
        return OnItemLost();
    // Set before sending, so that from here on BreakOff no longer returns the items.
    m_stage = Stage::AwaitingReply;
    m_reply.Restart();
    SendRequest();
}
