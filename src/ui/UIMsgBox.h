#pragma once

#include "data/BoxStyle.h"
#include "platform/Key.h"
#include "ui/J8UIBase.h"

class CJ8UIButton;
class CJ8UIString;

// The shared message box. It holds one message at a time: a new one, or SetVisible(false), drops the
// one before without an answer.
class CUIMsgBox : public CJ8UIBase
{
public:
    // Loaded, hidden, and in the front layer of the UI manager.
    static UIPtr<CUIMsgBox> CreateShared();

    // Sets g_pMsgBox.
    CUIMsgBox();
    ~CUIMsgBox() override;

    bool Load(LoadContext& file) override;

    void Show(std::string_view text, BoxStyle style = BoxStyle::Ok, AnswerCallback onAnswer = {});
    // The answer is dropped if `owner` has been deleted by then.
    void Show(std::string_view text, BoxStyle style, AnswerCallback onAnswer, CJ8UIBase& owner);
    // Hides the box and then gives the answer, so the callback may show the next message.
    void Close(BoxAnswer answer);
    // What Escape stands for. A box with a single button has only that one answer.
    void Cancel();

    // Whether this key answers the box, and so is meant for nothing behind it. Someone who types in a field
    // does not mean a question that comes up meanwhile.
    bool TakesKey(platform::Key key) const;
    // Answers with what was pressed in this frame. To be called before anybody else reads the keys.
    void ReadKeys();
    void SetVisible(bool visible) override;

    const std::string& GetText() const;

    // The mark lasts until the box is hidden.
    void SetMarked() { m_marked = true; }
    bool IsMarked() const { return m_marked; }

    // For the question that has just been shown; the next one has the usual captions again.
    void SetButtonTexts(std::string_view yes, std::string_view no);
    void ResetButtonTexts();

private:
    bool Asks() const { return m_boxStyle == BoxStyle::OkCancel || m_boxStyle == BoxStyle::ThreeButtons; }
    void FitToText();
    void ArrangeButtons();

    CJ8UIString* m_message = nullptr;
    CJ8UIButton* m_ok = nullptr;
    CJ8UIButton* m_centre = nullptr;
    CJ8UIButton* m_cancel = nullptr;

    BoxStyle m_boxStyle = BoxStyle::Ok;
    AnswerCallback m_onAnswer;
    int m_addedHeight = 0;  // beyond that of the layout
    int m_textDrop = 0;     // without buttons, the text moves down into the middle
    bool m_marked = false;
};

inline CUIMsgBox* g_pMsgBox = nullptr;
