// Chooses the tooltip of an icon.
#include "ui/J8UITooltip.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/tooltip/ItemTooltip.h"
#include "windows/items/tooltip/ShinkungTooltip.h"
#include "windows/items/tooltip/SkillTooltip.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

// Fills the tooltip for this icon: the kind of icon picks one builder, and the builders append to
// the same writer. The item id line is written before any of them runs, so it stands on top.
void CUIItemIcon::BuildTooltip()
{
    if (!m_pTooltip)
        return;

    m_pTooltip->SetOwner(this);
    TooltipWriter out(*m_pTooltip);
    if (g_pMyPlayer && g_pMyPlayer->m_byGMMode == GMMode::Invisible)
        out.Line(kWhite, "[ ITEM_ID : {} ]", item.itemId);

    const CJ8UITooltip* second = g_pUIHandler ? g_pUIHandler->Existing<CJ8UITooltip>() : nullptr;
    // `m_pTooltip` is not null here, so when it equals `second` the latter is not null either, and
    // `IsPinned()` can be called without a test of its own.
    const ItemTooltip::Setting setting{
        .isComparison = m_isComparison,
        .previewHidden = m_pTooltip == second && second->IsPinned() && m_pPreview && !m_pPreview->IsVisible(),
    };

    switch (m_iconKind)
    {
    // Without a table row neither item builder runs, as both take the row by reference.
    case IconKind::Item:
        if (m_pItemRow)
            ItemTooltip(out, *this, *m_pItemRow, setting).BuildItemTooltip();
        break;
    case IconKind::UkungItem:
        if (m_pItemRow)
            ItemTooltip(out, *this, *m_pItemRow, setting).BuildUkungItemTooltip();
        break;
    case IconKind::SkillEntry: BuildOwnTooltip(out); break;
    case IconKind::Skill: SkillTooltip::BuildSkillTooltip(out, *this); break;
    case IconKind::Shinkung: BuildShinkungTooltip(out, *this); break;
    case IconKind::NoTooltip: break;
    }
}
