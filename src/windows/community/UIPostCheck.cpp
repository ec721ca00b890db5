/*
 * Loads a scrolling notice and two buttons: the first hides the window and then runs the callback
 * given to the constructor, the second only hides it.
 */
#include "windows/community/UIPostCheck.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/shell/CommonTexts.h"

namespace
{
constexpr int32_t kTextTitle = 1101;
constexpr int32_t kTableTextNotice = 3141;
}  // namespace

bool CUIPostCheck::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIPostCheck");
    bind.Text("String_0").Caption(GetUIString(kTextTitle));
    m_yes = bind.Button("Button_0").Caption(GetUIString(kTextOk)).OnClick([this] {
        SetVisible(false);
        m_onOk();
    });
    bind.Button("Button_1").Caption(GetUIString(kTextCancel)).OnClick([this] { SetVisible(false); });

    CJ8UIString& notice = *bind.Text("String_1").Caption(GetTableString(kTableTextNotice));
    m_notice.Attach(*this, *bind.Control("Area_0"), *bind.ScrollBar("Scrollbar"), notice.GetLinePitch());
    // The text moves into the pane and gives it its height, so the caption has to be set before
    // this.
    notice.SetParent(&m_notice.Content());
    m_notice.SetContentHeight(notice.GetTextSize().height);
    return true;
}

MouseResult CUIPostCheck::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // The wheel scrolls the notice only while the window takes the mouse.
    if (TakesMouse())
        m_notice.TakeWheel(point);
    return CJ8UIBase::MouseProc(flags, point, previous);
}
