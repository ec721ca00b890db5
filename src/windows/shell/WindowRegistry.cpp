#include "windows/shell/WindowRegistry.h"

#include "ui/J8UIBase.h"
#include "windows/shell/WindowTable.h"

#include <algorithm>

OwnedWindow& WindowRegistry::Obtain(WindowKey key)
{
    OwnedWindow& window = m_windows[key];
    if (!window.control)
    {
        // It is stored before it is loaded, because windows ask for each other while they are set up.
        const WindowRow& row = *std::ranges::find(WindowTable(), key, &WindowRow::key);
        window = row.make();
        row.Build(m_handler, *window.control);
    }
    return window;
}

CJ8UIBase* WindowRegistry::Find(WindowKey key) const
{
    const auto found = m_windows.find(key);
    return found == m_windows.end() ? nullptr : found->second.control.get();
}

CJ8UIBase* WindowRegistry::Shown(WindowKey key) const
{
    CJ8UIBase* window = Find(key);
    return window && window->IsVisible() ? window : nullptr;
}

void WindowRegistry::Hide(WindowKey key)
{
    if (CJ8UIBase* window = Find(key))
        window->SetVisible(false);
}

void WindowRegistry::DeleteWindows()
{
    // A window that goes may ask for one that has gone already, which makes that one anew.
    while (!m_windows.empty())
    {
        for (const WindowRow& row : WindowTable())
            m_windows.extract(row.key);
    }
}
