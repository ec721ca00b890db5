/*
 * Runs the form for a new character: clicks go through the bound handlers to the preview character
 * or to the procedure, and the text that comes back is shown between the arrows. Load has to bind
 * the controls first, since most methods use them unchecked. Turning works differently: Tick
 * clears the amount, MouseProc sets it again while a turn button is held, and the owner reads it
 * through GetTurnAmount.
 */
#include "procedures/select/UICharacterDetail.h"

#include "base/Clock.h"
#include "data/Texts.h"
#include "procedures/GameProcCharacterSelect.h"
#include "procedures/select/SelectStage.h"
#include "settings/Account.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIManager.h"
#include "world/characters/Player.h"

#include <fmt/format.h>

namespace
{

// Radians per second.
constexpr float kTurnSpeed = 5;

constexpr int32_t kUIStringCreate = 11;
constexpr int32_t kUIStringBack = 13;
constexpr std::pair<std::string_view, int32_t> kLabels[] = {
    {"string_faction", 583}, {"string_class", 584}, {"string_head", 585}, {"string_face", 586},
    {"string_scale", 587},   {"text_title", 588},   {"String_Name", 6},
};

// For the handlers, which ReceiveMessage runs only while both exist.
CGameProcCharacterSelect& Procedure()
{
    return *CGameProcCharacterSelect::Active();
}

CPlayer& Preview()
{
    return *Procedure().GetPreview();
}

// Two arrows, and between them the text that this returns.
CJ8UIString* BindStepper(const ChildBinder& bind, std::string_view topic,
                         const std::function<void(int)>& step)
{
    // The topic "class" gives button_class_prev, button_class_next and string_class_show. The
    // handlers copy step, because the reference to it does not outlive this call.
    bind.Button(fmt::format("button_{}_prev", topic)).OnEachClick([step] { step(-1); });
    bind.Button(fmt::format("button_{}_next", topic)).OnEachClick([step] { step(1); });
    return bind.Text(fmt::format("string_{}_show", topic));
}

}  // namespace

bool CUICharacterDetail::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUICharacterDetail");
    BindChoices(bind);
    BindCommands(bind.Optional());
    for (const auto& [id, text] : kLabels)
        bind.Optional().Text(id).Caption(GetUIString(text));
    return true;
}

void CUICharacterDetail::BindChoices(const ChildBinder& bind)
{
    // The two faction buttons each set a fixed side instead of stepping, so they do not go through
    // BindStepper.
    m_pFactionPrev =
        bind.Button("button_faction_prev").OnClick([] { Procedure().SetFaction(faction::kJustice); });
    m_pFactionNext =
        bind.Button("button_faction_next").OnClick([] { Procedure().SetFaction(faction::kEvil); });
    m_pFactionMark = bind.Optional().Control("faction_mask");

    // Goes through this window's own ChangeClass, because a new class also changes the texts of
    // the other steppers.
    m_pClassShow = BindStepper(bind, "class", [this](int step) { ChangeClass(Preview(), step); });
    // The handler captures this and reads m_pHeadShow when clicked, by which time the assignment
    // is done. The face and scale handlers rely on the same.
    m_pHeadShow =
        BindStepper(bind, "head", [this](int step) { m_pHeadShow->SetString(Preview().ChangeHead(step)); });
    m_pFaceShow =
        BindStepper(bind, "face", [this](int step) { m_pFaceShow->SetString(Preview().ChangeFace(step)); });
    m_pScaleShow = BindStepper(bind, "scale",
                               [this](int step) { m_pScaleShow->SetString(Preview().ChangeScale(step)); });
}

void CUICharacterDetail::BindCommands(const ChildBinder& bind)
{
    // Shared by the name field and the buttons, so Enter does the same as the create button and
    // Escape the same as the back button.
    const auto create = [] { Procedure().SendCreateCharacter(); };
    const auto goBack = [] { Procedure().ReturnToList(); };
    m_pEditName = bind.Edit("Edit_Name").On(UIMessage::EditEnter, create).On(UIMessage::EditEscape, goBack);
    bind.Button("button_create").Caption(GetUIString(kUIStringCreate)).OnClick(create);
    bind.Button("button_prev").Caption(GetUIString(kUIStringBack)).OnClick(goBack);

    // Layouts name these two the other way round from what they do.
    bind.Button("zoomin").OnClick([] { Procedure().Stage().StartZoom(SelectStage::Zoom::Far); });
    bind.Button("zoomout").OnClick([] { Procedure().Stage().StartZoom(SelectStage::Zoom::Near); });
    m_pTurnLeft = bind.Button("turnleft");
    m_pTurnRight = bind.Button("turnright");
}

void CUICharacterDetail::SetVisible(bool visible)
{
    // Forgets the turn on showing as well as hiding, so that time spent hidden is never counted as
    // time held.
    m_fTurnAmount = 0;
    m_fTurnLastTime.reset();
    // The field is still null if this runs before Load has bound it. Hiding gives up the keyboard
    // and the typed name, so the next opening starts empty.
    if (!visible && m_pEditName)
    {
        m_pEditName->KillFocus();
        m_pEditName->SetString("");
    }
    CJ8UIBase::SetVisible(visible);
    // Focus comes last, once the window itself is visible.
    if (visible && m_pEditName)
        m_pEditName->SetFocus();
}

bool CUICharacterDetail::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    const CGameProcCharacterSelect* procedure = CGameProcCharacterSelect::Active();
    // Without a procedure or a preview the message is dropped, since Procedure and Preview
    // dereference their pointers unchecked. It is reported as handled either way.
    if (procedure && procedure->GetPreview())
        CJ8UIBase::ReceiveMessage(sender, message);
    return true;
}

MouseResult CUICharacterDetail::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const TimePoint now = GetElapsedTime();
    // The first call with the button down finds no earlier time and just stores now. Later calls
    // measure from the call before: 0.02 seconds on the left button give 5 * 0.02 = 0.1 radians,
    // and on the right button -0.1. Letting go clears the time, so the pause before the next press
    // does not count.
    if (!(flags & mouse::kLeftHeld))
        m_fTurnLastTime.reset();
    else if (const std::optional<TimePoint> last = std::exchange(m_fTurnLastTime, now))
    {
        if (g_pJ8UIManager->IsPressed(*m_pTurnLeft))
            m_fTurnAmount = kTurnSpeed * (now - *last);
        else if (g_pJ8UIManager->IsPressed(*m_pTurnRight))
            m_fTurnAmount = -kTurnSpeed * (now - *last);
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

// It comes before the mouse in every frame, also when another window takes that.
void CUICharacterDetail::Tick()
{
    // Without this the last amount would stay and the character would go on turning after the
    // button is released.
    m_fTurnAmount = 0;
    CJ8UIBase::Tick();
}

const std::string& CUICharacterDetail::GetName() const
{
    return m_pEditName->GetString();
}

void CUICharacterDetail::ChangeClass(CPlayer& character, int step)
{
    m_pClassShow->SetString(character.ChangeClass(step));
    // The class change can alter the looks, so a step of 0 asks for each text again without
    // choosing another look.
    m_pHeadShow->SetString(character.ChangeHead(0));
    m_pFaceShow->SetString(character.ChangeFace(0));
    m_pScaleShow->SetString(character.ChangeScale(0));
    character.SetSelectMark(false, MarkMode::Hover);
    SelectStage::Place(character, SelectMode::Create);
}

void CUICharacterDetail::SetFactionMark(uint8_t kind)
{
    // The mark sits on the button of the chosen side. Any other kind leaves no button, and the
    // mark is hidden.
    const CJ8UIButton* button = kind == faction::kJustice ? m_pFactionPrev
                                : kind == faction::kEvil  ? m_pFactionNext
                                                          : nullptr;
    m_pFactionMark->SetPos(button ? button->GetPos() : Point{});
    m_pFactionMark->SetVisible(button != nullptr);

    // All characters of an account serve the same one.
    m_pFactionPrev->SetUsable(g_byAccountFaction != faction::kEvil);
    // An account without a faction can use both buttons. With kJustice the previous button stays
    // usable and this one does not, and with kEvil it is the reverse.
    m_pFactionNext->SetUsable(g_byAccountFaction != faction::kJustice);
}
