/*
 * Lets the player try out heads, faces and sizes directly on the character in the world. The
 * player object holds the look being tried, while m_saved holds the one from before the window
 * opened. The step methods change the player and show the text they get back. Hiding the window by
 * whatever way puts the saved look back, so Submit has to read the chosen one first.
 */
#include "windows/shell/UICustomize.h"

#include "data/CustomizeMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/SessionCommands.h"
#include "ui/ChildBinder.h"
#include "windows/shell/CommonTexts.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextHead = 585;
constexpr int32_t kTextFace = 586;
constexpr int32_t kTextScale = 587;
constexpr int32_t kTextTitle = 588;
}  // namespace

bool CUICustomize::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUICustomize");
    bind.Button("button_head_prev").OnEachClick([this] { StepHead(-1); });
    bind.Button("button_head_next").OnEachClick([this] { StepHead(1); });
    bind.Button("button_face_prev").OnEachClick([this] { StepFace(-1); });
    bind.Button("button_face_next").OnEachClick([this] { StepFace(1); });
    bind.Button("button_scale_prev").OnEachClick([this] { StepScale(-1); });
    bind.Button("button_scale_next").OnEachClick([this] { StepScale(1); });
    m_head = bind.Text("string_head_show");
    m_face = bind.Text("string_face_show");
    m_scale = bind.Text("string_scale_show");

    // The bar gives an absolute position but StepScale takes a difference: with the bar moved to 5
    // and the player at 3, the step is 2.
    m_scaleBar = bind.ScrollBar("scroll_scale").On(UIMessage::Scrolled, [this] {
        StepScale(m_scaleBar->GetCurrentPos() - CurrentLook().scaleStep);
    });
    m_scaleBar->SetPageStep(1);
    m_scaleBar->SetRange(CCustomizeMgr::kMinScale, CCustomizeMgr::kMaxScale);

    bind.Button("button_ok").Caption(GetUIString(kTextOk)).OnClick([this] { Submit(); });
    bind.Button("button_cancel").Caption(GetUIString(kTextCancel)).OnClick([this] { SetVisible(false); });
    bind.Button("button_close").OnClick([this] { SetVisible(false); });

    const ChildBinder labels = bind.Optional();
    labels.Text("string_head").Caption(GetUIString(kTextHead));
    labels.Text("string_face").Caption(GetUIString(kTextFace));
    labels.Text("string_scale").Caption(GetUIString(kTextScale));
    labels.Text("text_title").Caption(GetUIString(kTextTitle));
    return true;
}

// Needs a player, as do the step methods and Submit; only SetVisible checks for one.
CUICustomize::Look CUICustomize::CurrentLook()
{
    return {g_pMyPlayer->m_byNaturalScaleStep, g_pMyPlayer->m_iHeadId, g_pMyPlayer->m_iFaceId};
}

void CUICustomize::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    if (!g_pMyPlayer)
        return;

    if (visible)
        g_pCustomizeMgr->MakeLists(g_pMyPlayer->m_iClass);
    // Saves only when nothing is saved yet. Showing a window that is already open would otherwise
    // replace the true look with the one being tried, and closing could not bring it back.
    if (visible && !m_saved)
    {
        m_saved = CurrentLook();
        // Steps of 0 fill the three texts and set the scroll bar for the look the player has now.
        StepHead(0);
        StepFace(0);
        StepScale(0);
    }
    else if (!visible && m_saved)
    {
        g_pMyPlayer->SetLook(m_saved->scaleStep, m_saved->headId, m_saved->faceId);
        // An empty m_saved marks the window as closed, so hiding it a second time does not touch
        // the player.
        m_saved.reset();
    }
}

void CUICustomize::StepHead(int step)
{
    m_head->SetString(g_pMyPlayer->ChangeHead(step));
}

void CUICustomize::StepFace(int step)
{
    m_face->SetString(g_pMyPlayer->ChangeFace(step));
}

void CUICustomize::StepScale(int step)
{
    m_scale->SetString(g_pMyPlayer->ChangeScale(step));
    // Read back from the player instead of added up here, so the bar shows the step the player
    // really has.
    m_scaleBar->SetCurrentPos(CurrentLook().scaleStep);
}

void CUICustomize::Submit()
{
    // Must come before the window is hidden, since that puts the old look back on the player and
    // CurrentLook would then return it.
    const Look look = CurrentLook();
    Send(Request(Command::ZoneEntry, ZoneEntrySub::Look)
             .U8(static_cast<uint8_t>(look.scaleStep))
             .I32(look.headId)
             .I32(look.faceId));
    SetVisible(false);
}
