/*
 * Makes variants of a binder by copying it, fills numbers into ID patterns, and supplies the
 * hidden control that Get hands out when a lookup fails.
 */
#include "ui/ChildBinder.h"

#include "base/Log.h"

ChildBinder::ChildBinder(CJ8UIBase& window, std::string_view className)
    : m_window(&window), m_container(&window), m_className(className)
{}

ChildBinder ChildBinder::Within(CJ8UIBase& container) const
{
    ChildBinder binder = *this;
    binder.m_container = &container;
    return binder;
}

ChildBinder ChildBinder::Optional() const
{
    ChildBinder binder = *this;
    binder.m_logsMissing = false;
    return binder;
}

std::string ChildBinder::NumberedID(std::string_view pattern, int number)
{
    constexpr std::string_view kNumberMark = "%d";
    std::string id(pattern);
    if (const size_t mark = id.find(kNumberMark); mark != std::string::npos)
        id.replace(mark, kNumberMark.size(), std::to_string(number));
    return id;
}

CJ8UIBase& ChildBinder::StandIn(std::string_view id, UIPtr<CJ8UIBase> control) const
{
    if (m_logsMissing)
        WriteLog("{} , {} / Load Fail", m_className, id);

    control->SetID(id);
    control->SetVisible(false);
    control->SetEnabled(false);  // or an edit that its window shows would keep the keyboard
    return m_window->Own(std::move(control));
}
