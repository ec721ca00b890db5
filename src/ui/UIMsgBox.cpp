#include "ui/UIMsgBox.h"

#include "data/Texts.h"
#include "input/LocalInput.h"
#include "platform/Desktop.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIManager.h"
#include "ui/UIScreen.h"

namespace
{

constexpr std::string_view kLayoutFile = "UI\\ui_MsgBox.uif";

constexpr int32_t kUIStringOk = 1;
constexpr int32_t kUIStringCancel = 2;
constexpr int kButtonGap = 8;

constexpr Key kAnswerKeys[] = {Key::Enter, Key::KeypadEnter, Key::Escape};

// Makes room at the height `y`: what lies below it moves down, and what spans it grows.
void InsertRows(CJ8UIBase& control, int y, int rows)
{
    const Rect region = control.GetRegion();
    if (region.top >= y)
        control.MoveOffset(0, rows);
    else if (region.bottom >= y)
    {
        for (CJ8UIBase* child : control.GetChildren())
            InsertRows(*child, y, rows);
        control.CJ8UIBase::SetRegion({region.left, region.top, region.right, region.bottom + rows});
    }
}

}  // namespace

UIPtr<CUIMsgBox> CUIMsgBox::CreateShared()
{
    UIPtr<CUIMsgBox> box = MakeUI<CUIMsgBox>();
    box->Init(g_pJ8UIManager);
    if (!box->LoadFromFile(kLayoutFile))
        platform::ReportDamagedFile(kLayoutFile);
    box->SetLayer(kFrontLayer);
    box->SetAnchor(UIAnchor::Middle);
    box->SetVisible(false);
    return box;
}

CUIMsgBox::CUIMsgBox()
{
    g_pMsgBox = this;
}

CUIMsgBox::~CUIMsgBox()
{
    if (g_pMsgBox == this)
        g_pMsgBox = nullptr;
}

bool CUIMsgBox::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    ChildBinder bind(*this, "CUIMsgBox");
    m_message = bind.Text("Text_Message");
    m_ok = bind.Button("Button_OK").OnClick([this] { Close(BoxAnswer::Ok); });
    m_cancel = bind.Button("Button_Cancel").OnClick([this] { Close(BoxAnswer::Cancel); });
    m_centre = bind.Button("Button_Center").OnClick([this] {
        Close(m_boxStyle == BoxStyle::ThreeButtons ? BoxAnswer::Third : BoxAnswer::Ok);
    });
    m_addedHeight = m_textDrop = 0;
    return true;
}

void CUIMsgBox::Show(std::string_view text, BoxStyle style, AnswerCallback onAnswer)
{
    m_boxStyle = style;
    m_onAnswer = std::move(onAnswer);
    m_message->SetString(text);
    m_ok->SetVisible(Asks());
    m_cancel->SetVisible(Asks());
    m_centre->SetVisible(style != BoxStyle::OkCancel && style != BoxStyle::Waiting);
    m_centre->SetText(GetUIString(kUIStringOk));
    ResetButtonTexts();
    FitToText();
    ArrangeButtons();
    SetVisible(true);

    // What was pressed before is no answer.
    for (const Key key : kAnswerKeys)
        if (g_pLocalInput && TakesKey(key))
            g_pLocalInput->ClearKey(key);
    SetCenter(g_UIScreen.size.width / 2, g_UIScreen.size.height / 2);
}

void CUIMsgBox::Show(std::string_view text, BoxStyle style, AnswerCallback onAnswer, CJ8UIBase& owner)
{
    Show(text, style, [onAnswer = std::move(onAnswer), owner = UIRef<>(&owner)](BoxAnswer answer) {
        if (owner && onAnswer)
            onAnswer(answer);
    });
}

void CUIMsgBox::Close(BoxAnswer answer)
{
    const AnswerCallback onAnswer = std::exchange(m_onAnswer, {});
    SetVisible(false);
    if (onAnswer)
        onAnswer(answer);
}

void CUIMsgBox::Cancel()
{
    Close(m_boxStyle == BoxStyle::Ok ? BoxAnswer::Ok : BoxAnswer::Cancel);
}

bool CUIMsgBox::TakesKey(Key key) const
{
    return IsVisible() && m_boxStyle != BoxStyle::Waiting && !(Asks() && g_pFocusedEdit) &&
           std::ranges::count(kAnswerKeys, key) > 0;
}

void CUIMsgBox::ReadKeys()
{
    const auto pressed = std::ranges::find_if(
        kAnswerKeys, [this](Key key) { return TakesKey(key) && g_pLocalInput->WasKeyPressed(key); });
    if (pressed == std::end(kAnswerKeys))
        return;

    g_pLocalInput->ClearKey(*pressed);
    *pressed == Key::Escape ? Cancel() : Close(BoxAnswer::Ok);
}

void CUIMsgBox::SetVisible(bool visible)
{
    if (!visible)
    {
        m_onAnswer = {};
        m_marked = false;
    }
    CJ8UIBase::SetVisible(visible);
}

const std::string& CUIMsgBox::GetText() const
{
    return m_message->GetString();
}

void CUIMsgBox::SetButtonTexts(std::string_view yes, std::string_view no)
{
    m_ok->SetText(yes);
    m_cancel->SetText(no);
}

void CUIMsgBox::ResetButtonTexts()
{
    SetButtonTexts(GetUIString(kUIStringOk), GetUIString(kUIStringCancel));
}

// The buttons stay on the screen however long the text is.
void CUIMsgBox::FitToText()
{
    if (m_message->GetParent() != this)
        return;

    m_message->MoveOffset(0, -std::exchange(m_textDrop, 0));
    const int lacking = m_message->GetTextSize().height - m_message->GetHeight();
    const int rows = std::max(std::min(lacking, g_UIScreen.size.height - GetHeight()), -m_addedHeight);
    InsertRows(*this, m_message->GetRegion().bottom, rows);
    m_addedHeight += rows;
    m_message->SetClipRect(m_message->GetRegion());

    if (m_boxStyle == BoxStyle::Waiting)
        m_textDrop = (m_centre->GetRegion().bottom - m_message->GetRegion().bottom) / 2;
    m_message->MoveOffset(0, m_textDrop);
}

void CUIMsgBox::ArrangeButtons()
{
    const Rect middle = m_centre->GetRegion();
    const bool three = m_boxStyle == BoxStyle::ThreeButtons;
    const int apart = three ? middle.Width() / 2 + kButtonGap : kButtonGap / 2;
    m_ok->SetPos(middle.Center().x - apart - m_ok->GetWidth(), middle.top);
    m_cancel->SetPos(middle.Center().x + apart, middle.top);
}
