#pragma once

#include "ui/Pending.h"
#include "ui/QuestionWnd.h"

#include <array>

class ChildBinder;
class CJ8UIEdit;
class CJ8UIString;

// Takes a new name, which must be typed twice. A sentence with the old name and the new one then asks whether
// that is what the player wants.
class RenameWnd : public QuestionWnd
{
public:
    void SetVisible(bool visible) override;
    // The name may be sent again, or another one.
    void OnRefused() { m_request.End(); }

protected:
    // String-table texts.
    struct Question
    {
        int32_t beforeOldName;
        int32_t afterOldName;
        int32_t afterNewName;
        int32_t secondLine;
    };

    RenameWnd() : QuestionWnd(Escape::Closes) {}

    void Bind(const ChildBinder& bind, int maxLength);
    void SetLabels(const std::array<int32_t, 3>& tableTexts);
    // Back to the two fields, which keep what has been typed.
    void ShowFields();
    void ShowQuestion();
    bool IsAsking() const { return m_isAsking; }
    const std::string& GetNewName() const;

    virtual std::string GetOldName() const = 0;
    virtual Question GetQuestion() const = 0;
    // The two names differ, or hold a banned word.
    virtual int32_t GetRefusal() const = 0;
    virtual void OnNameTyped() = 0;
    virtual void OnConfirmed() = 0;
    virtual void OnCancel() { SetVisible(false); }

    Pending m_request{3};

private:
    void ShowStep(bool asking);
    void OnConfirm();
    void GoToOtherEdit();

    std::array<CJ8UIString*, 3> m_labels{};
    std::array<CJ8UIString*, 2> m_question{};
    std::array<CJ8UIEdit*, 2> m_edits{};
    CJ8UIBase* m_confirm = nullptr;
    CJ8UIString* m_oldName = nullptr;
    CJ8UIBase* m_oldNameFrame = nullptr;
    bool m_isAsking = false;
};
