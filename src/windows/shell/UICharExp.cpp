/*
 * Shows the player's progress through the current level as ten bar segments and a percentage. Each
 * frame Tick compares the player's numbers with the pair last shown and calls Update only when
 * they differ. Update measures both numbers from the start of the level, fills the segments and
 * passes the same two differences on for the text. The text follows the settings, and while these
 * leave it off, a click on the bar toggles it.
 */
#include "windows/shell/UICharExp.h"

#include "base/Changed.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "settings/OptionMgr.h"
#include "ui/ChildBinder.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextExperience = 103;

// Far above any real value, and low enough that differences cannot overflow.
int64_t Bounded(int64_t experience)
{
    constexpr int64_t kLimit = std::numeric_limits<int64_t>::max() / 8;
    return std::clamp(experience, -kLimit, kLimit);
}

// The table row of the level before holds the start of a level: level 5 reads row 4. Levels below
// 2 start at 0, and a missing row gives no value, which Update takes as a reason to wait.
std::optional<int64_t> StartOfLevel(int level)
{
    if (level < 2)
        return 0;
    const ExpTableRow* row = ExpTable::Find(level - 1);
    return row ? std::optional(row->experience) : std::nullopt;
}
}  // namespace

CUICharExp::CUICharExp() : m_bTextVisible(g_pOptionMgr->uiValueView) {}

bool CUICharExp::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    ChildBinder bind(*this, "CUICharExp");
    m_pExpBar = bind.GetAll<J8UIProgress, kSegmentCount>("Progress_Exp_%d");
    m_pStrExp = bind.Text("StrExp");
    m_pStrExp->SetVisible(m_bTextVisible);
    // Zeros make the next Tick redraw as soon as the player has a number other than 0.
    m_i64ShownExp = m_i64ShownNext = 0;
    return true;
}

MouseResult CUICharExp::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (flags & mouse::kLeftPress)
        ToggleTextAt(point);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUICharExp::ToggleTextAt(Point point)
{
    const auto isHit = [point](const J8UIProgress* segment) { return segment->IsIn(point); };
    if (!g_pOptionMgr->uiValueView && std::ranges::any_of(m_pExpBar, isHit))
        m_pStrExp->SetVisible(!m_pStrExp->IsVisible());
}

void CUICharExp::Tick()
{
    if (!IsVisible())
        return;

    // A change of the setting overrides what a click has chosen.
    if (Changed(m_bTextVisible, g_pOptionMgr->uiValueView))
        m_pStrExp->SetVisible(m_bTextVisible);
    const CMyPlayer* me = g_pMyPlayer;
    if (me && (me->m_llExperience != m_i64ShownExp || me->m_info.nextLevelExperience != m_i64ShownNext))
        Update(me->m_llExperience, me->m_info.nextLevelExperience);
    CJ8UIBase::Tick();
}

// What cannot be shown yet is tried again in the next frame.
void CUICharExp::Update(int64_t experience, int64_t next)
{
    const std::optional<int64_t> start = StartOfLevel(g_pMyPlayer->GetLevel());
    if (!start)
        return;

    const int64_t gained = Bounded(experience) - Bounded(*start);
    const int64_t needed = Bounded(next) - Bounded(*start);
    // With 1000 needed and 250 gained, a segment holds 100: two are full, the third stands at 50
    // and the others at 0. The size is kept from going below 0 because std::clamp needs ordered
    // bounds.
    const int64_t size = std::max<int64_t>(needed / kSegmentCount, 0);
    for (int i = 0; i < kSegmentCount; ++i)
    {
        m_pExpBar[i]->SetRange(0, size);
        m_pExpBar[i]->SetValues(std::clamp<int64_t>(gained - i * size, 0, size));
    }
    // At the highest level there is nothing to gain.
    if (size == 0)
        return m_pStrExp->SetString("");

    // Recorded only here, after both early returns, so that these leave the difference standing
    // for Tick to find again.
    m_i64ShownExp = experience;
    m_i64ShownNext = next;
    ShowPercentage(gained, needed);
}

void CUICharExp::ShowPercentage(int64_t gained, int64_t needed)
{
    const std::string& label = GetTableString(kTextExperience);
    // Update gets here only with a segment size of at least 1, so needed is at least 10 and never
    // a zero divisor.
    const auto percent = static_cast<float>(static_cast<double>(gained) / static_cast<double>(needed) * 100);
    m_pStrExp->SetPos((GetWidth() - m_pStrExp->GetWidth()) / 2, m_pStrExp->GetPos().y);
    m_pStrExp->SetString(gained < 0 ? label + " 0%" : fmt::format("{} {:.2f}%", label, percent));
}
