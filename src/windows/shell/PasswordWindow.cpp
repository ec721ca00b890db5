#include "windows/shell/PasswordWindow.h"

#include "data/Texts.h"
#include "net/PacketFields.h"
#include "settings/Scramble.h"
#include "ui/ChildBinder.h"
#include "windows/shell/CommonTexts.h"

namespace
{
constexpr int kMaxPasswordLength = 8;
}

void PasswordWindow::Bind(const ChildBinder& bind, std::span<const int32_t> textIds)
{
    bind.Button("Button_OK").Caption(GetUIString(kTextOk)).OnClick([this] { Confirm(); });
    bind.Button("Button_Cancel").Caption(GetUIString(kTextCancel)).OnClick([this] { Cancel(); });
    bind.Button("Button_Close").OnClick([this] { Cancel(); });
    m_edits.clear();
    m_input = BindEdit(bind, "Edit_Input");

    int number = 0;
    for (const int32_t textId : textIds)
        bind.Text(ChildBinder::NumberedID("String_%d", number++)).Caption(GetUIString(textId));
}

CJ8UIEdit* PasswordWindow::BindEdit(const ChildBinder& bind, std::string_view id)
{
    CJ8UIEdit* edit = bind.Edit(id)
                          .Caption("")
                          .On(UIMessage::EditEnter, [this] { Confirm(); })
                          .On(UIMessage::EditEscape, [this] { Cancel(); });
    edit->SetMaxLength(kMaxPasswordLength);
    return m_edits.emplace_back(edit);
}

void PasswordWindow::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    if (visible)
        return m_input->SetFocus();

    for (CJ8UIEdit* edit : m_edits)
    {
        edit->KillFocus();
        edit->SetString("");
    }
    m_request.End();
}

void PasswordWindow::SendOnce(ByteWriter request, std::string_view password)
{
    m_request.Send(request.Text8(ScrambleString(password)));
}
