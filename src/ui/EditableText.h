#pragma once

#include "ui/J8UIEdit.h"

#include <functional>

// A text that turns into a field while the player changes it. Enter hands over what was typed; Escape only
// ends the typing.
//
//     m_memo.Bind(*this, bind.Text("Text_Memo"), *bind.Edit("Edit_Memo"), [](const auto& memo) {
//     SendMemo(memo); }); bind.Button("Button_Memo").OnClick([this] { m_memo.Begin(g_OwnGuild.memo); });
class EditableText
{
public:
    using Commit = std::function<void(const std::string& text)>;

    // `label` may be null.
    void Bind(CJ8UIBase& window, CJ8UIString* label, CJ8UIEdit& edit, Commit commit);
    void Begin(std::string_view text);
    // Without handing anything over, as when the window is hidden.
    void End() { Open(false); }
    bool IsOpen() const { return m_edit->IsVisible(); }

private:
    void Open(bool open);

    CJ8UIString* m_label = nullptr;
    CJ8UIEdit* m_edit = nullptr;
};
