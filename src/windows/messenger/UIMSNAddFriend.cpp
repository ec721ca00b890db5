/*
 * Runs a dialog of two steps: typing a name, and showing what came of it. Confirm sends the name
 * to the server and notes the time in m_askedAt, which stays set for as long as an answer is
 * awaited. OnCheckResult ends that wait, either with the answer or when Tick finds it overdue, and
 * hands a name that was found to the messenger. SetStep alone decides which controls each step
 * shows.
 */
#include "windows/messenger/UIMSNAddFriend.h"

#include "base/Clock.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/FriendCommands.h"
#include "ui/ChildBinder.h"
#include "windows/messenger/MSNEventHandler.h"
#include "windows/messenger/UIMessanger.h"

namespace
{
constexpr int kMaxTypedBytes = 20;
constexpr float kAnswerSeconds = 3;

constexpr int32_t kTextButtons[] = {118, 182, 2, 183, 169};

constexpr int32_t kMessageTypeName = 50009;
constexpr int32_t kMessageOwnName = 50010;
constexpr int32_t kMessageAsked = 50011;
constexpr int32_t kMessageNoSuchCharacter = 50013;
constexpr int32_t kMessageChecking = 50020;

// The server looks names up in this form. It treats the second byte of a character as a letter too.
std::string ToServerCase(std::string name)
{
    for (char& byte : name)
        if (byte >= 'a' && byte <= 'z')
            byte = static_cast<char>(byte - 'a' + 'A');
    return name;
}
}  // namespace

bool CUIMSNAddFriend::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMSNAddFriend");
    m_buttons = bind.Buttons<5>("Button_%d");
    for (size_t i = 0; i < m_buttons.size(); ++i)
        m_buttons[i]->SetText(GetUIString(kTextButtons[i]));
    m_images = bind.Images<3>("Image_Desc%d");
    m_texts = bind.Texts<2>("Text_Desc%d");
    // Enter in an empty field does nothing; MouseProc does the same for a click on button 1, so
    // Confirm is not reached without a name by either way.
    m_name = bind.Edit("Edit_Input").On(UIMessage::EditEnter, [this] {
        if (!m_name->GetString().empty())
            Confirm();
    });
    m_name->SetMaxLength(kMaxTypedBytes);
    m_name->TakeName();

    const auto back = [this] { SetStep(Step::Typing); };
    bind.Button("Button_0").OnClick(back);
    bind.Button("Button_1").OnClick([this] { Confirm(); });
    bind.Button("Button_2").OnClick([this] { Cancel(); });
    bind.Button("Button_3").OnClick(back);
    bind.Button("Button_4").OnClick([this] { Cancel(); });
    return true;
}

void CUIMSNAddFriend::SetVisible(bool visible)
{
    // Entering the kept step again refreshes its controls; for Typing this also empties the field
    // and gives it the focus.
    if (visible)
        SetStep(m_step);
    else
    {
        // An answer that arrives after closing must find no wait, or it would still ask for the
        // friend once the dialog is open again.
        m_askedAt.reset();
        m_messenger.OnDialogClosed();
    }
    CJ8UIBase::SetVisible(visible);
}

void CUIMSNAddFriend::SetStep(Step step)
{
    m_step = step;
    const bool typing = step == Step::Typing;
    for (size_t i = 0; i < m_buttons.size(); ++i)
    {
        m_buttons[i]->SetState(UIState::Normal);
        // Typing shows buttons 0, 1 and 2. The result shows 1 and 4, and 3 as well when the player
        // has typed their own name.
        m_buttons[i]->SetVisible(i == 1 || (typing ? i < 3 : i == 4 || (i == 3 && m_isOwnName)));
    }
    // Images 0 and 1 belong to typing, image 2 to the result.
    for (size_t i = 0; i < m_images.size(); ++i)
        m_images[i]->SetVisible(typing == (i < 2));
    m_texts[0]->SetVisible(typing);
    m_texts[1]->SetVisible(!typing);

    m_name->SetVisible(typing);
    if (typing)
    {
        m_name->SetString("");
        m_name->SetFocus();
        m_texts[0]->SetString(GetMessageText(kMessageTypeName));
    }
    else
        m_texts[1]->SetString(GetMessageText(m_isOwnName ? kMessageOwnName : kMessageChecking));
}

void CUIMSNAddFriend::Cancel()
{
    // The step goes back before the window hides, as SetVisible opens with whatever step was kept.
    m_step = Step::Typing;
    m_name->KillFocus();
    m_name->SetString("");
    SetVisible(false);
}

void CUIMSNAddFriend::Confirm()
{
    // Button 1 serves both steps: here it leads back to typing instead of sending anything.
    if (m_step == Step::Result)
        return SetStep(Step::Typing);

    const std::string& name = m_name->GetString();
    // The player's own name is settled here: nothing is sent and no wait begins, so the mouse
    // keeps working in the result step.
    m_isOwnName = name == GetMSNID();
    if (!m_isOwnName)
    {
        if (!name.empty())
            SendCommand(Request(Command::WebAnswer, WebAnswerSub::NameCheck).Text8(ToServerCase(name)));
        m_askedAt = GetElapsedTime();
    }
    // Comes after m_isOwnName is set, since SetStep chooses the text and button 3 by it. The
    // result step leaves the typed name in the hidden field, where OnCheckResult reads it.
    SetStep(Step::Result);
}

void CUIMSNAddFriend::OnCheckResult(bool found)
{
    if (!m_askedAt || !IsVisible())
        return;
    // Ending the wait frees the mouse again and makes a second answer to the same question go
    // unheeded.
    m_askedAt.reset();
    const std::string& name = m_name->GetString();
    if (found)
        m_messenger.RequestAddFriend(name);
    m_texts[1]->SetString(name + GetMessageText(found ? kMessageAsked : kMessageNoSuchCharacter));
}

MouseResult CUIMSNAddFriend::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // While an answer is awaited the window swallows the mouse, so none of its buttons can change
    // the step or close it in between.
    if (m_askedAt && IsIn(point))
        return kMouseTaken;
    if (m_step == Step::Typing && m_name->GetString().empty() && m_buttons[1]->IsIn(point))
    {
        m_buttons[1]->SetState(UIState::Normal);
        return kMouseTaken;
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIMSNAddFriend::Tick()
{
    // Silence counts as a name that does not exist. Asked at second 10, the first tick after
    // second 13 shows that message, and a later answer is ignored.
    if (m_askedAt && GetElapsedTime() - *m_askedAt > kAnswerSeconds)
        OnCheckResult(false);
    CJ8UIBase::Tick();
}

void CUIMSNAddFriend::Render()
{
    if (IsVisible())
        m_buttons[1]->SetState(UIState::Down);
    CJ8UIBase::Render();
}
