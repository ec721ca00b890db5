#pragma once

#include "ui/UIPtr.h"

#include <cstddef>

// Marks a control as being in an event while code runs that may change or delete anything.
// Until the outermost scope ends, dropping the UIPtr of the control or of one of its ancestors only
// unlinks it. The scope also walks the control's children, however the list changes meanwhile.
class UIEventScope
{
public:
    explicit UIEventScope(CJ8UIBase& control);
    ~UIEventScope();
    UIEventScope(const UIEventScope&) = delete;
    UIEventScope& operator=(const UIEventScope&) = delete;

    // False once the control has been destroyed by an owner that is no UIPtr.
    bool IsAlive() const { return m_control != nullptr; }

    // The children that were there at the start and still are, each once; then null.
    CJ8UIBase* NextFromBack();
    CJ8UIBase* NextFromFront();

    static bool IsOpenOn(const CJ8UIBase& control);

private:
    friend class CJ8UIBase;
    friend struct UIDeleter;

    static bool IsOpenWithin(const CJ8UIBase& control);
    static void OnChildRemoved(const CJ8UIBase& parent, size_t index);
    static void OnDestroyed(const CJ8UIBase& control);

    static inline UIEventScope* s_innermost = nullptr;

    UIEventScope* m_outer;
    CJ8UIBase* m_control;
    size_t m_begin = 0;  // the children not visited yet
    size_t m_end;
};
