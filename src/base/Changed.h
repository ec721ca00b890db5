#pragma once

#include <utility>

// Whether the value is another than the one last shown, which it becomes. How a window that looks at the
// game's state finds out that there is something new to show:
//
//     if (Changed(m_moneyShown, g_pMyPlayer->m_llMoney))
//         m_money->SetString(FormatMoney(m_moneyShown));
template <class Shown, class Now>
bool Changed(Shown& shown, const Now& now)
{
    return std::exchange(shown, now) != now;
}
