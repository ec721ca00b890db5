/*
 * Keeps a bar and its tooltip in step with the two numbers in g_OwnHouse.rest, touching them only
 * when those change.
 */
#include "windows/quest/UIRest.h"

#include "base/Changed.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "world/House.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTableTextRest = 3099;
}

bool CUIRest::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;
    const ChildBinder bind(*this, "CUIRest");
    m_bar = bind.Progress("val");
    m_home = bind.Control("Home").Hide();
    return true;
}

void CUIRest::Tick()
{
    CJ8UIBase::Tick();
    if (!Changed(m_shown, g_OwnHouse.rest))
        return;
    const auto [value, maximum] = m_shown;
    // A maximum of 0 still gives the bar a range of 0 to 1, while the tooltip shows the 0.
    m_bar->SetRange(0, std::max(maximum, 1));
    m_bar->SetValues(value);
    m_bar->UpdateBar();
    SetTooltipText(fmt::format("{} : {} / {}", GetTableString(kTableTextRest), value, maximum));
}
