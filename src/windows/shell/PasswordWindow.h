#pragma once

#include "base/ByteWriter.h"
#include "ui/J8UIBase.h"
#include "ui/Pending.h"

#include <span>

class ChildBinder;
class CJ8UIEdit;

// What the windows that lock and unlock the inventory share. Each sends one request and stays open until
// the reply cancels it. No password outlasts the window's hiding.
class PasswordWindow : public CJ8UIBase
{
public:
    void SetVisible(bool visible) override;
    virtual void Cancel() = 0;

protected:
    static constexpr int32_t kMessageNoPassword = 30053;

    PasswordWindow() : CJ8UIBase(Escape::Closes) {}

    // The buttons, the first edit and the numbered texts.
    void Bind(const ChildBinder& bind, std::span<const int32_t> textIds);
    CJ8UIEdit* BindEdit(const ChildBinder& bind, std::string_view id);
    virtual void Confirm() = 0;
    // Adds the scrambled password to the request.
    void SendOnce(ByteWriter request, std::string_view password);

    CJ8UIEdit* m_input = nullptr;
    Pending m_request;

private:
    std::vector<CJ8UIEdit*> m_edits;
};
