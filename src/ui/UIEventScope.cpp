/*
 * Keeps controls alive, and walks over their children valid, while event code may delete or
 * rearrange them. Open scopes form a chain from s_innermost outwards, which the checks and notices
 * here follow. A control dropped while it or something inside it has an open scope is unlinked and
 * parked in g_dropped, which is emptied when the outermost scope ends.
 */
#include "ui/UIEventScope.h"

#include "ui/J8UIBase.h"

namespace
{
// Controls that were dropped during an event of their own.
std::vector<std::unique_ptr<CJ8UIBase>> g_dropped;
}  // namespace

void UIDeleter::operator()(CJ8UIBase* control) const
{
    // Owns the control with the plain deleter, so the early return destroys it at once and does
    // not come back here.
    std::unique_ptr<CJ8UIBase> doomed(control);
    if (!UIEventScope::IsOpenWithin(*control))
        return;

    control->Unlink();
    control->ExpireRefs();
    control->m_owner = nullptr;
    g_dropped.push_back(std::move(doomed));
}

// The end is fixed now, so children appended during the event are not visited.
UIEventScope::UIEventScope(CJ8UIBase& control)
    : m_outer(s_innermost), m_control(&control), m_end(control.m_children.size())
{
    s_innermost = this;
}

UIEventScope::~UIEventScope()
{
    s_innermost = m_outer;
    // Taken out first, since a destructor may start another event.
    if (!m_outer && !g_dropped.empty())
        std::exchange(g_dropped, {}).clear();
}

CJ8UIBase* UIEventScope::NextFromBack()
{
    return m_control && m_begin < m_end ? m_control->m_children[m_begin++] : nullptr;
}

CJ8UIBase* UIEventScope::NextFromFront()
{
    return m_control && m_begin < m_end ? m_control->m_children[--m_end] : nullptr;
}

bool UIEventScope::IsOpenOn(const CJ8UIBase& control)
{
    for (const UIEventScope* scope = s_innermost; scope; scope = scope->m_outer)
        if (scope->m_control == &control)
            return true;
    return false;
}

bool UIEventScope::IsOpenWithin(const CJ8UIBase& control)
{
    for (const UIEventScope* scope = s_innermost; scope; scope = scope->m_outer)
        if (scope->m_control && scope->m_control->IsWithin(control))
            return true;
    return false;
}

void UIEventScope::OnChildRemoved(const CJ8UIBase& parent, size_t index)
{
    for (UIEventScope* scope = s_innermost; scope; scope = scope->m_outer)
    {
        if (scope->m_control != &parent)
            continue;
        // Keeps the range on the same children. With two of four visited, begin is 2 and end 4;
        // when child 0 goes, they become 1 and 3, and the third child is still next.
        if (index < scope->m_begin)
            --scope->m_begin;
        if (index < scope->m_end)
            --scope->m_end;
    }
}

// A scope whose control is gone stays in the chain, but it is no longer alive and its walk yields
// null.
void UIEventScope::OnDestroyed(const CJ8UIBase& control)
{
    for (UIEventScope* scope = s_innermost; scope; scope = scope->m_outer)
        if (scope->m_control == &control)
            scope->m_control = nullptr;
}
