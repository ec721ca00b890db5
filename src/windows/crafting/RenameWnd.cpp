/*
 * Leads through a rename in two steps that share one confirm button. The first shows two fields
 * for the new name, the second a sentence that asks for a yes. ShowStep switches between them and
 * keeps m_isAsking, by which OnConfirm decides what a press means. A derived window gets
 * OnNameTyped after the first step, from where it can call ShowQuestion, and OnConfirmed after the
 * second.
 */
#include "windows/crafting/RenameWnd.h"

#include "data/Texts.h"
#include "ui/Attention.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/CommonTexts.h"
#include "world/WordFilter.h"

#include <fmt/format.h>

void RenameWnd::Bind(const ChildBinder& bind, int maxLength)
{
    m_confirm = bind.Button("BTN_CONFIRM").Caption(GetUIString(kTextOk)).OnClick([this] { OnConfirm(); });
    bind.Button("BTN_CANCEL").Caption(GetUIString(kTextCancel)).OnClick([this] { OnCancel(); });
    bind.Button("BTN_CLOSE").OnClick([this] { SetVisible(false); });
    m_labels = {bind.Text("STRING_CURRENT"), bind.Text("STRING_CHANGE"), bind.Text("STRING_CONFIRM")};
    m_question = bind.Texts<2>("STRING_CONTENT%d");
    m_edits = {bind.Edit("EDIT_CHANGE"), bind.Edit("EDIT_CONFIRM")};
    for (CJ8UIEdit* edit : m_edits)
    {
        edit->SetMaxLength(maxLength);
        Listen(*edit, UIMessage::EditEscape, [edit] { edit->KillFocus(); });
        Listen(*edit, UIMessage::EditTab, [this] { GoToOtherEdit(); });
    }
    m_oldName = bind.Optional().Text("current");
    m_oldNameFrame = bind.Optional().Image("nameBG");
}

void RenameWnd::SetLabels(const std::array<int32_t, 3>& tableTexts)
{
    for (size_t i = 0; i < m_labels.size(); ++i)
        m_labels[i]->SetString(GetTableString(tableTexts[i]));
}

void RenameWnd::SetVisible(bool visible)
{
    m_request.End();
    for (CJ8UIEdit* edit : m_edits)
    {
        edit->KillFocus();
        edit->SetString("");
    }
    if (visible)
    {
        m_oldName->SetString(GetOldName());
        ShowFields();
    }
    QuestionWnd::SetVisible(visible);
}

const std::string& RenameWnd::GetNewName() const
{
    return m_edits.front()->GetString();
}

void RenameWnd::ShowStep(bool asking)
{
    m_isAsking = asking;
    // The confirm button is the yes only while the question is shown. It is set before the
    // attention is renewed, so that this already finds the new state.
    m_yes = asking ? m_confirm : nullptr;
    g_Attention.Renew(*this);
    m_request.End();
    for (CJ8UIString* label : m_labels)
        label->SetVisible(!asking);
    for (CJ8UIEdit* edit : m_edits)
        edit->SetVisible(!asking);
    m_oldName->SetVisible(!asking);
    m_oldNameFrame->SetVisible(!asking);
    for (CJ8UIString* line : m_question)
        line->SetVisible(asking);
}

void RenameWnd::ShowFields()
{
    ShowStep(false);
}

void RenameWnd::ShowQuestion()
{
    const Question texts = GetQuestion();
    // The old name comes from the control that SetVisible filled. The text after each name follows
    // without a space and has to bring its own: "Rename", " to" and "?" with Red and Blue give
    // "Rename Red to Blue?".
    m_question[0]->SetString(fmt::format("{} {}{} {}{}", GetTableString(texts.beforeOldName),
                                         m_oldName->GetString(), GetTableString(texts.afterOldName),
                                         GetNewName(), GetTableString(texts.afterNewName)));
    m_question[1]->SetString(GetTableString(texts.secondLine));
    ShowStep(true);
}

void RenameWnd::OnConfirm()
{
    if (m_isAsking)
        OnConfirmed();
    else if (GetNewName() != m_edits.back()->GetString() || g_pWordFilter->Check(GetNewName()))
        Refuse(GetRefusal());
    else
        OnNameTyped();
}

void RenameWnd::GoToOtherEdit()
{
    // When neither field has the focus, the first one gets it.
    CJ8UIEdit* other = m_edits.front()->HasFocus() ? m_edits.back() : m_edits.front();
    other->SetFocus();
    other->SetCaretToEnd();
}
