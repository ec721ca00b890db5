/*
 * Shows two bars for the pet item the player has, health and loyalty, and a separate strip with
 * the pet's status effects. Tick builds a snapshot of item, health and whether the pet is out, and
 * redraws the bars only when it differs from the last one. The numbers on the bars follow three
 * things: the setting, a pin for each bar, and the pointer. MouseProc shows a number for the
 * pointer, and Render takes it away again after drawing.
 */
#include "windows/quest/UIPetStateNew.h"

#include "base/Changed.h"
#include "data/TableMgr.h"
#include "settings/OptionMgr.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIManager.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/quest/UIPetStateButton.h"
#include "windows/shell/UIHandler.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/items/ItemKinds.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr uint8_t kBarBackgroundAlpha = 83;

const CPet* FindPet()
{
    return g_pPetMgr ? g_pPetMgr->FindBySlot(0) : nullptr;
}
}  // namespace

void CUIPetStateNew::Release()
{
    // The strip was set up under the UI manager and not as a child of this window, so it is let go
    // here.
    m_strip.reset();
    CJ8UIBase::Release();
}

bool CUIPetStateNew::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIPetStateNew");
    m_bars = bind.GetAll<J8UIProgress, kBarCount>("Progress_%d");
    for (CJ8UIBase* background : bind.Controls<kBarCount>("ProgressBG_%d"))
        background->SetAlpha(kBarBackgroundAlpha);
    m_values = bind.Texts<kBarCount>("Text_Value_%d");
    // The setting is stored as it is applied, so the first Tick does nothing about it unless it
    // has changed since.
    ShowValueTexts(m_showsValues = g_pOptionMgr->uiValueView);

    m_strip = MakeUI<CUICharacterStatus2>();
    m_strip->InitWithMode(g_pJ8UIManager, CUICharacterStatus2::Mode::Target);
    m_strip->LoadFromFile(CUICharacterStatus2::kLayoutFile);
    m_strip->SetVisible(false);
    return true;
}

void CUIPetStateNew::SetVisible(bool visible)
{
    // Tick returns early while the window is hidden and could not hide the strip later. Showing
    // the window leaves the strip alone: the next Tick decides. The strip does not exist before
    // Load has made it.
    if (!visible && m_strip)
        m_strip->SetVisible(false);
    CJ8UIBase::SetVisible(visible);
}

void CUIPetStateNew::Tick()
{
    if (!IsVisible())
        return;

    if (Changed(m_showsValues, g_pOptionMgr->uiValueView))
        ShowValueTexts(m_showsValues);
    if (g_pMyPlayer)
    {
        const ItemInstance pet = g_pMyPlayer->GetPetItem();
        // If the table has no row for the item, the bars keep what they last showed.
        if (PetTable::Find(pet.itemId) &&
            Changed(m_shown, Shown{pet, PetGauge::Of(pet, PetGauge::kHealth), g_OwnPet.isOut}))
            ShowPet();
        RefreshStatusStrip();
    }
    CJ8UIBase::Tick();
}

void CUIPetStateNew::ShowPet()
{
    ShowBar(0, m_shown.health.now, m_shown.health.most);
    ShowBar(1, OwnPet::LoyaltyOf(m_shown.item), OwnPet::kFullCare);

    // A hungry pet does not fight.
    if (!m_shown.isOut || OwnPet::FoodOf(m_shown.item) != 0)
        return;
    // This runs when the snapshot changes, not at each frame. SelectAction drops the order for a
    // group that already follows.
    for (int group = 0; group < CUIPetStateButton::kGroupCount; ++group)
        g_pUIHandler->GetUIPetStateButton()->SelectAction(static_cast<int>(PetMode::Follow), group);
}

void CUIPetStateNew::ShowBar(size_t bar, int value, int maximum)
{
    m_bars.at(bar)->SetRange(0, maximum);
    m_bars.at(bar)->SetValues(value);
    m_values.at(bar)->SetString(fmt::format("{} / {}", value, maximum));
}

void CUIPetStateNew::RefreshStatusStrip()
{
    const CPet* pet = g_OwnPet.isOut ? FindPet() : nullptr;
    if (!pet || pet->m_buffs.empty())
        return m_strip->SetVisible(false);

    m_strip->Show(pet->m_buffs);
    // The place is worked out at each tick, so the strip goes along when the window is moved.
    m_strip->SetPos(GetRegion().right, GetPos().y);
    m_strip->SetVisible(true);
}

// ---- The value texts

void CUIPetStateNew::ShowValueTexts(bool on)
{
    // A change of the setting overrides the pins: on sets them all, off clears those the player
    // had set.
    m_pinned.fill(on);
    for (size_t bar = 0; bar < kBarCount; ++bar)
        ShowValueText(bar, on);
}

void CUIPetStateNew::ShowValueText(size_t bar, bool show)
{
    m_values.at(bar)->SetVisible(show || m_pinned.at(bar));
    // After ShowValueTexts(true) this holds bar 1, the last one. Render then asks to hide its
    // text, but the pin keeps it visible, and only m_hovered is cleared.
    m_hovered = show ? std::optional(bar) : std::nullopt;
}

// A text that is shown for the pointer lasts one frame.
void CUIPetStateNew::Render()
{
    CJ8UIBase::Render();
    if (m_hovered)
        ShowValueText(*m_hovered, false);
}

MouseResult CUIPetStateNew::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse() || g_pUIHandler->IsAnyVisible<CUIItemExchange>())
        return kMouseIgnored;

    if (CUIItemWndBase::IsItemPicked() && IsHit(point))
        CUIItemWndBase::DragPickedItem(point, false);
    // While the setting shows all the numbers the bars are skipped, so a click cannot unpin one.
    for (size_t bar = 0; bar < kBarCount && !g_pOptionMgr->uiValueView; ++bar)
    {
        if (!m_bars.at(bar)->IsIn(point))
            continue;
        if (flags & mouse::kLeftRelease)
            m_pinned.at(bar) = !m_pinned.at(bar);
        ShowValueText(bar, true);
        return kMouseTaken;
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}
