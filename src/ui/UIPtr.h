#pragma once

#include <memory>

class CJ8UIBase;

// Deletes a control. One that is in the middle of an event leaves its parent at once and is deleted
// when the event is over, so a window may drop the button that was just clicked, or itself.
struct UIDeleter
{
    void operator()(CJ8UIBase* control) const;
};

// The owner of a control.
template <class T>
using UIPtr = std::unique_ptr<T, UIDeleter>;

template <class T, class... Args>
UIPtr<T> MakeUI(Args&&... args)
{
    return UIPtr<T>(new T(std::forward<Args>(args)...));
}

// Refers to a control without owning it, and becomes null when the control is deleted.
template <class T = CJ8UIBase>
class UIRef
{
public:
    UIRef() = default;
    UIRef(T* control) : m_cell(control ? control->LifeCell() : nullptr) {}

    T* Get() const { return m_cell ? static_cast<T*>(*m_cell) : nullptr; }
    operator T*() const { return Get(); }
    T* operator->() const { return Get(); }

private:
    std::shared_ptr<CJ8UIBase*> m_cell;
};
