/*
 * Swaps a label for an edit field and back, with at most one of the two set visible.
 */
#include "ui/EditableText.h"

void EditableText::Bind(CJ8UIBase& window, CJ8UIString* label, CJ8UIEdit& edit, Commit commit)
{
    m_label = label;
    m_edit = &edit;
    window.Listen(edit, UIMessage::EditEscape, [this] { End(); });
    window.Listen(edit, UIMessage::EditEnter, [this, commit = std::move(commit)] {
        // The text is copied and the field closed before commit runs, so a commit may call Begin
        // again.
        const std::string text = m_edit->GetString();
        End();
        commit(text);
    });
    End();
}

void EditableText::Begin(std::string_view text)
{
    m_edit->SetString(text);
    Open(true);
    m_edit->SetFocus();
}

void EditableText::Open(bool open)
{
    m_edit->SetVisible(open);
    if (m_label)
        m_label->SetVisible(!open);
}
