#pragma once

#include "ui/J8UIButton.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIIcon.h"
#include "ui/J8UIImage.h"
#include "ui/J8UIProgress.h"
#include "ui/J8UIScrollBar.h"
#include "ui/J8UIString.h"

#include <array>

// A child found by a ChildBinder. It converts to a pointer that is never null.
template <class T>
class Bound
{
public:
    Bound(CJ8UIBase& window, T& control) : m_window(window), m_control(control) {}

    operator T*() const { return &m_control; }
    T* operator->() const { return &m_control; }
    T& operator*() const { return m_control; }

    // The handler runs in the window's base ReceiveMessage.
    Bound On(UIMessage message, const std::function<void()>& handler) const
    {
        m_window.Listen(m_control, message, handler);
        return *this;
    }
    // A double click counts as one, so that it does not undo or repeat what it has done.
    Bound OnClick(const std::function<void()>& handler) const { return On(UIMessage::Click, handler); }
    // For what steps on with each click, however quick.
    Bound OnEachClick(const std::function<void()>& handler) const
    {
        return OnClick(handler).On(UIMessage::SecondClick, handler);
    }
    Bound Caption(std::string_view text) const
    {
        if constexpr (std::is_base_of_v<CJ8UIButton, T>)
            m_control.SetText(text);
        else
            m_control.SetString(text);
        return *this;
    }
    Bound Hide() const
    {
        m_control.SetVisible(false);
        return *this;
    }

private:
    CJ8UIBase& m_window;
    T& m_control;
};

// Numbered children found by a ChildBinder. They convert to an array of pointers that are never null.
template <class T, size_t N>
class BoundArray : public std::array<T*, N>
{
public:
    explicit BoundArray(CJ8UIBase& window) : std::array<T*, N>{}, m_window(window) {}

    // The handler is given the child's index in the array.
    BoundArray On(UIMessage message, const std::function<void(int)>& handler) const
    {
        for (size_t i = 0; i < N; ++i)
            m_window.Listen(*(*this)[i], message, [handler, i] { handler(static_cast<int>(i)); });
        return *this;
    }
    BoundArray OnClick(const std::function<void(int)>& handler) const
    {
        return On(UIMessage::Click, handler);
    }
    BoundArray OnEachClick(const std::function<void(int)>& handler) const
    {
        return OnClick(handler).On(UIMessage::SecondClick, handler);
    }
    BoundArray Hide() const
    {
        for (T* control : *this)
            control->SetVisible(false);
        return *this;
    }

private:
    CJ8UIBase& m_window;
};

// Finds a window's children by ID in its Load. A child that is missing, or of another type, is logged
// and replaced by a stand-in that takes every call but is never drawn and never gets input.
class ChildBinder
{
public:
    ChildBinder(CJ8UIBase& window, std::string_view className);

    // A binder for the children of a container; the handlers still run in the window.
    ChildBinder Within(std::string_view id) const { return Within(*Control(id)); }
    ChildBinder Within(CJ8UIBase& container) const;
    // A binder that logs nothing, for children that a layout need not have.
    ChildBinder Optional() const;

    template <class T>
    Bound<T> Get(std::string_view id) const
    {
        T* child = m_container->GetChildByID<T>(id);
        return {*m_window, child ? *child : static_cast<T&>(StandIn(id, MakeUI<T>()))};
    }

    // The "%d" of the pattern counts from `first`.
    template <class T, size_t N>
    BoundArray<T, N> GetAll(std::string_view pattern, int first = 0) const
    {
        BoundArray<T, N> children(*m_window);
        for (size_t i = 0; i < N; ++i)
            children[i] = Get<T>(NumberedID(pattern, first + static_cast<int>(i)));
        return children;
    }

    Bound<CJ8UIBase> Control(std::string_view id) const { return Get<CJ8UIBase>(id); }
    Bound<CJ8UIButton> Button(std::string_view id) const { return Get<CJ8UIButton>(id); }
    Bound<CJ8UIString> Text(std::string_view id) const { return Get<CJ8UIString>(id); }
    Bound<CJ8UIImage> Image(std::string_view id) const { return Get<CJ8UIImage>(id); }
    Bound<CJ8UIEdit> Edit(std::string_view id) const { return Get<CJ8UIEdit>(id); }
    Bound<CJ8UIIcon> Area(std::string_view id) const { return Get<CJ8UIIcon>(id); }
    Bound<J8UIProgress> Progress(std::string_view id) const { return Get<J8UIProgress>(id); }
    Bound<CJ8UIScrollBar> ScrollBar(std::string_view id) const { return Get<CJ8UIScrollBar>(id); }

    template <size_t N>
    auto Controls(std::string_view pattern, int first = 0) const
    {
        return GetAll<CJ8UIBase, N>(pattern, first);
    }
    template <size_t N>
    auto Buttons(std::string_view pattern, int first = 0) const
    {
        return GetAll<CJ8UIButton, N>(pattern, first);
    }
    template <size_t N>
    auto Texts(std::string_view pattern, int first = 0) const
    {
        return GetAll<CJ8UIString, N>(pattern, first);
    }
    template <size_t N>
    auto Images(std::string_view pattern, int first = 0) const
    {
        return GetAll<CJ8UIImage, N>(pattern, first);
    }
    template <size_t N>
    auto Areas(std::string_view pattern, int first = 0) const
    {
        return GetAll<CJ8UIIcon, N>(pattern, first);
    }

    // The pattern with its first "%d" replaced by the number.
    static std::string NumberedID(std::string_view pattern, int number);

private:
    CJ8UIBase& StandIn(std::string_view id, UIPtr<CJ8UIBase> control) const;

    CJ8UIBase* m_window;
    CJ8UIBase* m_container;
    std::string_view m_className;
    bool m_logsMissing = true;
};
