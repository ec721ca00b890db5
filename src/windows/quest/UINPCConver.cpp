/*
 * Runs a full-screen conversation, with text turned in pages of five lines, answers to click and
 * the player's own model drawn in the lower left. Showing the window empties the lines, so they
 * have to be filled after SetVisible(true) and then brought to the rows by ScrollTo. Clicks on a
 * button or an answer first pass IsRefused, which may end the conversation instead. Tick blinks
 * the turning buttons and advances the animation frame that Render draws.
 */
#include "windows/quest/UINPCConver.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "engine/character/PreviewRequest.h"
#include "engine/core/CameraState.h"
#include "ui/ChildBinder.h"
#include "ui/UIScreen.h"
#include "windows/quest/NpcTalk.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/Conversation.h"
#include "world/ConversationMusic.h"
#include "world/GameEng.h"
#include "world/player/MyPlayer.h"

namespace
{

constexpr Color kPointedAt = 0xFFFFFFFF;
constexpr Color kAnswerColour = 0xFFFF0000;

constexpr float kLitSeconds = 0.5f;
constexpr float kBlinkPeriod = 1;

// The close-up, on a screen of the reference size
constexpr int kCloseUpClip = 21;
constexpr int kCloseUpTop = 300;
constexpr int kCloseUpRight = 250;
constexpr float kFovDivisor = 8;

struct Lens
{
    float distance;
    float aside;
    float height;
};

// Class codes ten apart share a lens, such as 54 and 64. Any other code gets distance 1 without an
// offset.
Lens LensFor(int classCode)
{
    switch (classCode)
    {
    case 53:
    case 63: return {7, 0.25f, 1.2f};
    case 54:
    case 64: return {5, 0.15f, 0.8f};
    case 56:
    case 66: return {9, 0.15f, 1.5f};
    case 57:
    case 59:
    case 67:
    case 69: return {6, 0.15f, 1};
    default: return {1, 0, 0};
    }
}
}  // namespace

CUINPCConver::CUINPCConver() : CJ8UIBase(Escape::Closes) {}

bool CUINPCConver::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUINPCConver");
    bind.Text("Text_Script0");
    m_rows = bind.Texts<kLineCount>("Text_Script%d", 1);
    m_answers = bind.Texts<kLineCount>("Text_Menu%d");
    m_buttons = bind.Buttons<3>("Button_%d").OnEachClick([this](int button) {
        // IsRefused has already closed the window when it returns true, so the click must do
        // nothing more.
        if (IsRefused())
            return;
        button == 0 ? TurnUp() : button == 1 ? TurnDown() : Close();
    });
    // AdjustToScreen adds to these and not to the current positions; otherwise each further call
    // would push the buttons on.
    for (size_t i = 0; i < m_buttons.size(); ++i)
        m_designed[i] = m_buttons[i]->GetPos();
    m_up.button = m_buttons[0];
    m_down.button = m_buttons[1];
    return true;
}

void CUINPCConver::AdjustToScreen()
{
    const Size grown{g_UIScreen.size.width - UIScreen::kReference.width,
                     g_UIScreen.size.height - UIScreen::kReference.height};
    for (size_t i = 0; i < m_buttons.size(); ++i)
        m_buttons[i]->SetPos(m_designed[i] + Point{grown.width, grown.height});
}

void CUINPCConver::LeaveCloseUp()
{
    g_pGameEng->SetCameraMode(CameraMode::Returning);
    g_pUIHandler->ShowHUD(true);
    g_ConversationMusic.Stop();
}

void CUINPCConver::EndConversation()
{
    LeaveCloseUp();
    g_pUIHandler->CloseAll();
}

void CUINPCConver::SetVisible(bool visible)
{
    if (visible)
    {
        lines.clear();
        for (CJ8UIString* answer : m_answers)
            answer->SetString("");
        // Only after the lines are cleared does this blank the rows and stop both blinking
        // buttons.
        ScrollTo(0);
        // Without a clip, the next Render takes the model's current one from its start frame.
        m_closeUp = {};
    }
    g_bFullScreenTalk = visible;
    CJ8UIBase::SetVisible(visible);
}

// ---- The text

void CUINPCConver::Turn::SetPossible(bool possible)
{
    possible ? blink.Start() : blink.Stop();
}

void CUINPCConver::Turn::Show() const
{
    // A stopped blink leaves the button normal, so a direction without more text never lights up.
    const bool lit = blink.IsRunning() && blink.IsLit(kLitSeconds, kBlinkPeriod);
    button->SetState(lit ? UIState::Highlighted : UIState::Normal);
}

// Clamps to the text and fills the rows past its end with blanks. Of 12 lines, ScrollTo(10) shows
// the last two and three blanks; up stays possible, down does not, as 10 + 5 is not below 12.
void CUINPCConver::ScrollTo(int first)
{
    const int count = static_cast<int>(lines.size());
    m_first = std::clamp(first, 0, count);
    m_up.SetPossible(m_first > 0);
    m_down.SetPossible(m_first + kLineCount < count);
    for (int line = m_first; CJ8UIString * row : m_rows)
    {
        row->SetString(line < count ? lines[line] : "");
        ++line;
    }
}

void CUINPCConver::TurnUp()
{
    // May go below 0, as from 3 to -2; the clamp in ScrollTo makes that the top.
    ScrollTo(m_first - kLineCount);
}

void CUINPCConver::TurnDown()
{
    // The clamp does not help here: from 10 of 12 lines it would stop at 12 and show an empty
    // page.
    if (m_first + kLineCount < static_cast<int>(lines.size()))
        ScrollTo(m_first + kLineCount);
}

// ---- Input

bool CUINPCConver::IsRefused()
{
    // More than a test: when it returns true the conversation is over, so call it only for a click
    // that is about to act. It uses LeaveCloseUp and not EndConversation, whose CloseAll would
    // also shut the window that the player has to finish with.
    if (!IsAnyOpen(while_open::kBlocksSignboards))
        return false;
    g_pMsgMgr->ShowMessage(kMessageFinishFirst);
    LeaveCloseUp();
    SetVisible(false);
    return true;
}

void CUINPCConver::Choose(int answer)
{
    // The refusal comes first, so even a click on an empty answer can end the conversation.
    // Otherwise an empty answer sends nothing.
    if (!IsRefused() && !m_answers[answer]->GetString().empty())
        npc_talk::SendAnswer(answer);
}

MouseResult CUINPCConver::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    for (int i = 0; i < kLineCount; ++i)
    {
        const bool pointedAt = m_answers[i]->IsIn(point);
        m_answers[i]->SetColor(pointedAt ? kPointedAt : kAnswerColour);
        // By the second click of a double one the NPC may have said something else.
        if (pointedAt && (flags & mouse::kLeftRelease) && !(flags & mouse::kSecondPress))
        {
            Choose(i);
            return kMouseTaken;
        }
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUINPCConver::Tick()
{
    if (!IsVisible())
        return;
    CJ8UIBase::Tick();
    if (g_pLocalInput->TakeNewEnter())
        TurnDown();
    m_up.Show();
    m_down.Show();
    m_closeUp.AdvancePrimary(g_fFrameTime);
}

// ---- The close-up

void CUINPCConver::Render()
{
    CJ8UIBase::Render();
    if (!IsVisible() || g_pMyPlayer->m_classChange.presenting)
        return;

    CJ8Chr& model = g_pMyPlayer->Model();
    // The model's clip can change while the window is open. A frame of the old clip need not lie
    // within the new one, so the animation restarts whenever the pointer differs.
    if (const J8AnimClip* clip = model.GetAnimClip(kCloseUpClip); clip && clip != m_closeUp.clip)
        m_closeUp = {.clip = clip, .frame = clip->startFrame};
    const Lens lens = LensFor(g_pMyPlayer->m_iClass);
    // The area reaches from the left edge to the bottom of the screen; only its top and right
    // scale. At twice the reference size they are 600 and 500.
    model.RenderInRect({
        .area = {0, static_cast<int>(kCloseUpTop * g_UIScreen.ScaleY()),
                 static_cast<int>(kCloseUpRight * g_UIScreen.ScaleX()), g_UIScreen.size.height},
        .distance = lens.distance,
        .offset = {lens.aside, lens.height, 0},
        .fovDivisor = kFovDivisor,
        .frame = m_closeUp.frame,
    });
}
