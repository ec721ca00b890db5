/*
 * Runs the scene in which the player picks, creates or deletes a character. m_Chars holds the
 * listed characters and m_bySelected the chosen slot; a click on a name panel selects a slot and
 * builds its 3D preview, and a second click or Enter tries to enter the game. m_iEnterState guards
 * that path: selecting and returning to the list need Idle, and once it is Accepted, Tick waits a
 * moment and requests the main procedure. SetMode switches the windows, the stage and the preview
 * between the list and the creation of a character.
 */
#include "procedures/GameProcCharacterSelect.h"

#include "base/Clock.h"
#include "data/ClassCode.h"
#include "data/CommonMessages.h"
#include "data/CustomizeMgr.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/fx/J8FXManager.h"
#include "input/LocalInput.h"
#include "platform/Cursor.h"
#include "procedures/GameProcMain.h"
#include "procedures/LoadWindow.h"
#include "procedures/ProcedureSwitch.h"
#include "procedures/select/SelectStage.h"
#include "procedures/select/UICharDelete.h"
#include "procedures/select/UICharSelectButtons.h"
#include "procedures/select/UICharSelectName.h"
#include "procedures/select/UICharSelectRotate.h"
#include "procedures/select/UICharacterDetail.h"
#include "procedures/select/UISelectFaction.h"
#include "ui/Question.h"
#include "ui/UIMsgBox.h"
#include "ui/UIScreen.h"
#include "world/CurrentZone.h"
#include "world/GameEng.h"
#include "world/ServerList.h"
#include "world/characters/Player.h"
#include "world/items/ItemRules.h"

namespace
{

constexpr int64_t kLeaveMilliseconds = 800;
constexpr float kRotateRate = 6;  // radians a second
constexpr int kStandClip = 21;

constexpr int kPanelLayer = 1;
constexpr int kFactionLayer = 2;
constexpr int kButtonBarLayer = 7;

constexpr int kMargin = 10;
constexpr int kCreateWindowMargin = 25;
constexpr int kDeleteWindowTop = 96;
constexpr int kRotateBarRight = 150;   // from the middle of the screen
constexpr int kRotateBarBottom = 250;  // from its foot

constexpr int32_t kMessageAskDelete = 10014;

void ShowPleaseWait()
{
    g_pMsgMgr->ShowMessage(kMessageStillWaiting, {}, kMessageOwnColour, BoxStyle::Waiting);
}

// The scale step is read as a signed byte before it is clamped, so a stored 255 counts as -1 and
// not as a huge step.
CharacterInfo InfoOf(const CharSelectInfo& character)
{
    return {
        .name = character.szName,
        .classCode = character.byClass,
        .job = character.byJob,
        .weaponSlot = character.byWeaponSlot,
        .scaleStep = std::clamp<int8_t>(static_cast<int8_t>(character.byScaleStep), CCustomizeMgr::kMinScale,
                                        CCustomizeMgr::kMaxScale),
        .lookItems = {character.iHeadId, character.iFaceId},
    };
}

void Dress(CPlayer& preview, const CharSelectInfo& character)
{
    using namespace item_slot;
    // Every slot is cleared first, so one whose item is passed over below stays empty.
    for (const int slot : kEquipment)
        preview.m_outfit.ResetEquipPart(slot);

    bool armed = false;
    for (const int slot : kEquipment)
    {
        const auto& [item, upgrades] = character.equipment[static_cast<size_t>(slot)];
        const ItemTableRow* row = ItemTable::Find(item.itemId);
        // Of the weapon slots only the one in use is shown; items that the table does not know are
        // passed over.
        if (!row || (kWeapons.Holds(slot) && slot != character.byWeaponSlot))
            continue;

        // A row for kWeapon may lie in any of the weapon slots, while everything else must name
        // the very slot that it was listed in.
        const bool fits = row->equipPos == kWeapon ? kWeapons.Holds(slot) : item.slot == slot;
        if (!fits || !CanClassUseItem(character.byClass, row->classReq))
            continue;

        preview.m_outfit.SetEquipPartAny(item, item.slot, upgrades);
        // Only an item that goes into the weapon slot in use counts as a weapon; the check below
        // relies on this.
        armed |= kWeapons.Holds(item.slot) && item.slot == character.byWeaponSlot;
    }

    // Without a weapon the slot in use gets the bare hands of the class, except for classes that
    // IsClassLine4 accepts.
    if (!armed && !IsClassLine4(character.byClass))
        preview.m_outfit.SetEquipPartAny(CPlayerOutfit::BareHands(character.byClass, character.byWeaponSlot),
                                         character.byWeaponSlot, 0);
}

}  // namespace

CGameProcCharacterSelect* CGameProcCharacterSelect::Active()
{
    // Null while another procedure is active, or none.
    return dynamic_cast<CGameProcCharacterSelect*>(s_pProcActive);
}

CGameProcCharacterSelect::CGameProcCharacterSelect() = default;
CGameProcCharacterSelect::~CGameProcCharacterSelect() = default;

void CGameProcCharacterSelect::Init()
{
    s_pTableMgr->LoadZoneAndTipTables(s_pProcMain->GetTableSet());
    ApplyServerRules();
    g_bHoldListener = false;
    SendEnterServer();

    // The stage and the windows must exist before UpdateButtons and SetMode, which use them
    // without a check.
    m_stage = std::make_unique<SelectStage>();
    CreateWindows();
    g_bUIInputEnabled = true;
    // Set before UpdateButtons, which reads it to decide whether Create and BackToLogin can be
    // used.
    m_iEnterState = EnterState::Idle;

    // These were meant for the screen before.
    for (const Key key : {Key::Enter, Key::KeypadEnter, Key::Escape})
        s_pLocalInput->ClearKey(key);
    UpdateButtons(false);
    SetMode(SelectMode::Select);
}

void CGameProcCharacterSelect::CreateWindows()
{
    const auto [width, height] = g_UIScreen.size;

    m_pUIButtons = LoadWindow<CUICharSelectButtons>("UI\\ui_ChrSelectBtn.uif");
    m_pUIButtons->SetLayer(kButtonBarLayer);
    m_pUIButtons->SetPos(width / 2 - m_pUIButtons->GetWidth() / 2, height - m_pUIButtons->GetHeight());

    m_pUIRotate = LoadWindow<CUICharSelectRotate>("UI\\ui_chrselectrot.uif");
    m_pUIRotate->SetLayer(kPanelLayer);  // under the questions
    // The constants place the bar's right and bottom edges: on a screen of 1024x768 they lie at x
    // = 662 and y = 518.
    m_pUIRotate->SetPos(width / 2 + kRotateBarRight - m_pUIRotate->GetWidth(),
                        height - kRotateBarBottom - m_pUIRotate->GetHeight());

    // On a low screen they move closer together, or the last ones would lie on the buttons.
    const int roomForEach = m_pUIButtons->GetPos().y / kSlotCount;
    for (int slot = 0; UIPtr<CUICharSelectName> & panel : m_pUINames)
    {
        panel = LoadWindow<CUICharSelectName>("UI\\ui_CharSelectName.uif");
        panel->SetLayer(kPanelLayer);
        panel->SetVisible(false);
        // The gap is what the panel leaves of its share, at most half its height. With a share of
        // 150 and a height of 120 it is 30, and the panels start at 30, 180 and 330; with a share
        // of 100 it is 0 and they touch.
        const int gap = std::clamp(roomForEach - panel->GetHeight(), 0, panel->GetHeight() / 2);
        panel->SetPos(width - panel->GetWidth() - kMargin, (panel->GetHeight() + gap) * slot++ + gap);
    }

    m_pUIDelete = LoadWindow<CUICharDelete>("UI\\ui_chardelete.uif");
    m_pUIDelete->SetLayer(kPanelLayer);  // a small screen has no room beside the names
    m_pUIDelete->SetVisible(false);
    m_pUIDelete->SetPos(width / 2 - m_pUIDelete->GetWidth() / 2, kDeleteWindowTop);

    m_pUIBackground = LoadWindow<CJ8UIImage>("UI\\ui_characterSelect.uif");
    m_pUIBackground->SetPos(kMargin, kMargin);

    m_pUICreate = LoadWindow<CUICharacterDetail>("ui\\ui_characterCreate.uif");
    m_pUICreate->SetLayer(kPanelLayer);
    m_pUICreate->SetPos(width - m_pUICreate->GetWidth() - kCreateWindowMargin,
                        (height - m_pUICreate->GetHeight()) / 2);

    m_pUIFaction = LoadWindow<CUISelectFaction>("ui\\ui_selectfaction.uif");
    m_pUIFaction->SetLayer(kFactionLayer);
    m_pUIFaction->FitToScreen();
    m_pUIFaction->SetVisible(false);
}

void CGameProcCharacterSelect::Release()
{
    m_pUIFaction.reset();
    s_pFX->Release();
    m_pPreview.reset();
    m_pUIRotate.reset();
    m_pUINames = {};
    m_pUICreate.reset();
    m_pUIButtons.reset();
    m_pUIDelete.reset();
    m_pUIBackground.reset();
    m_stage.reset();

    // Init does not touch the selection or the list, so they are cleared here for an object that
    // is used again.
    m_bySelected = kNoSlot;
    m_Chars = {};
    platform::SetCursorVisible(true);
}

void CGameProcCharacterSelect::Tick()
{
    TickEntering();
    m_stage->TickCamera();
    // This reads the input and handles received packets, so the checks below see what has arrived
    // in this very tick.
    CGameProc::Tick();

    if (s_pLocalInput->TakeKeyLatch(Key::Escape))
        ReturnToList();

    if (m_pPreview)
        m_pPreview->Tick();
    m_stage->TickLights();

    if (m_deleteFailure == DeleteFailure::Acknowledged)
        return RequestCharacterList();
    // While the failure is on screen, the scenery, the zoom and the scene's own input stand still;
    // the preview and the lights above go on.
    if (m_deleteFailure == DeleteFailure::Shown)
        return;

    m_stage->TickScenery();
    TurnPreview(m_pUICreate->GetTurnAmount());
    if (m_pPreview)
        m_stage->TickZoom();
    ProcessInput();
}

// Requests the main procedure once more than kLeaveMilliseconds have passed since m_dwEnterStart:
// at 800 it still waits, at 801 it goes ahead. The change to Switching keeps later ticks from
// requesting it again.
void CGameProcCharacterSelect::TickEntering()
{
    if (m_iEnterState != EnterState::Accepted || Clock::Milliseconds() - m_dwEnterStart <= kLeaveMilliseconds)
        return;
    RequestProcedure(s_pProcMain.get(), Fade::Out);
    m_iEnterState = EnterState::Switching;
}

void CGameProcCharacterSelect::ProcessInput()
{
    // Taken even when it cannot count, or it would enter the game once the way is free.
    const bool enter = s_pLocalInput->TakeEnterLatch();
    // The comparison relies on the order of EnterState, in which Switching must come after
    // Accepted.
    if (m_iEnterState >= EnterState::Accepted || m_pUIDelete->IsVisible() || m_pUIFaction->IsVisible())
        return;

    const MouseFlags flags = s_pLocalInput->GetMouseFlags();
    const Point cursor = s_pLocalInput->MousePos();
    // Each pixel of a drag counts as one degree: 10 pixels to the left add 10 degrees to the yaw,
    // 10 to the right take them away.
    if (flags & mouse::kLeftHeld)
        TurnPreview(ToRadians(static_cast<float>(s_pLocalInput->PrevMousePos().x - cursor.x)));

    const CUIMsgBox& message = SharedMessageBox();
    // A click on a visible message box must not also reach a name panel beneath it.
    const bool onMessage = message.IsVisible() && message.IsIn(cursor);
    if ((flags & mouse::kLeftPress) && m_bListReceived && !onMessage)
    {
        // The first panel under the cursor wins. One that shows a countdown cannot be selected.
        for (uint8_t slot = 0; slot < kSlotCount; ++slot)
        {
            const CUICharSelectName& panel = *m_pUINames[slot];
            if (panel.IsVisible() && panel.IsIn(cursor) && !panel.ShowsCountdown())
                return SelectSlot(slot);
        }
    }
    else if (enter && !message.IsVisible() && m_byMode == SelectMode::Select)
        TrySendSelectCharacter();
}

void CGameProcCharacterSelect::Render()
{
    m_stage->Render(m_pPreview.get());
    // The windows and the fade go over the scene, and Present comes last because it shows the
    // finished frame.
    CGameProc::Render();
    s_pEng->Present();
}

// ---- Modes and buttons

void CGameProcCharacterSelect::SetMode(SelectMode mode)
{
    m_byMode = mode;
    // Made even when no character is selected, since both the creation window and Place need a
    // preview to work on.
    CPlayer& preview = EnsurePreview();
    m_stage->SetMode(mode);

    const bool creating = mode == SelectMode::Create;
    m_pUIBackground->SetVisible(!creating);
    m_pUIButtons->SetVisible(!creating);
    m_pUIRotate->SetVisible(!creating && !m_pUIFaction->IsVisible());
    m_pUICreate->SetVisible(creating);
    if (creating)
    {
        // Open questions are about a character in the list, which is leaving the screen.
        SharedMessageBox().DropQuestions();
        HideNamePanels();
        m_pUICreate->ChangeClass(preview, 0);
        // The account's faction is stored first because SetFaction leaves m_byCreateFaction alone
        // when the account has one. Without one, both the mark and the value become kNone until
        // the player chooses.
        m_byCreateFaction = g_byAccountFaction;
        SetFaction(faction::kNone);
        // Takes down the waiting box that StartCreation puts up just before it calls SetMode.
        s_pMsgMgr->HideWaitingWindow();
    }
    SelectStage::Place(preview, mode);
}

// The name panels and the rotate bar lie in front of it, and a click on a panel would enter the game.
void CGameProcCharacterSelect::ShowFactionWindow(bool show)
{
    m_pUIFaction->SetVisible(show);

    // Closing the window brings the panels back only in the list, and only for slots that hold a
    // character.
    const bool showsList = !show && m_byMode == SelectMode::Select;
    m_pUIRotate->SetVisible(showsList);
    for (uint8_t slot = 0; slot < kSlotCount; ++slot)
        m_pUINames[slot]->SetVisible(showsList && Listed(slot));
}

void CGameProcCharacterSelect::EnterWithSelected()
{
    if (CheckNoSelection())
        s_pMsgMgr->ShowWarning(kMessageChooseCharacter);
    else
        TrySendSelectCharacter();
}

// Besides giving the answer it switches the buttons on, whether or not a character is selected.
bool CGameProcCharacterSelect::CheckNoSelection()
{
    UpdateButtons(true);
    return !GetSelected();
}

void CGameProcCharacterSelect::AskToDelete()
{
    if (!GetSelected())
        return s_pMsgMgr->ShowWarning(kMessageChooseCharacter);
    // The slot is copied now, so the answer applies to the character that the question was about
    // and not to a later selection.
    AskYesNo(Asker::Player, kMessageAskDelete, {}, [this, slot = m_bySelected] { OnDeleteConfirm(slot); });
}

void CGameProcCharacterSelect::OnDeleteConfirm(uint8_t slot)
{
    // Looked up again, because the list may have changed while the question was open.
    const CharSelectInfo* character = Listed(slot);
    if (character && !character->szName.empty())
        m_pUIDelete->Open(slot, character->szName);
    else
        s_pMsgMgr->ShowWarning(kMessageChooseCharacter);
}

void CGameProcCharacterSelect::StartCreation()
{
    ShowPleaseWait();
    SetMode(SelectMode::Create);
    UpdateButtonsForCreate();
}

void CGameProcCharacterSelect::ReturnToList()
{
    // In any other state an attempt to enter is under way, and Escape must not replace the list
    // beneath it.
    if (m_iEnterState != EnterState::Idle)
        return;
    ShowPleaseWait();
    RequestCharacterList();
    SetMode(SelectMode::Select);
}

// An account that has a faction keeps it: the argument is ignored and the mark shows the account's
// own. Otherwise the given kind is both shown and kept for the new character.
void CGameProcCharacterSelect::SetFaction(uint8_t kind)
{
    if (g_byAccountFaction != faction::kNone)
        return m_pUICreate->SetFactionMark(g_byAccountFaction);
    m_pUICreate->SetFactionMark(kind);
    m_byCreateFaction = kind;
}

void CGameProcCharacterSelect::UpdateButtons(bool enable)
{
    const auto stateIf = [](bool usable) { return usable ? UIState::Normal : UIState::Disabled; };
    // This comes first, as it sets all the buttons; the two below have conditions of their own and
    // then override it. With enable false, Create and BackToLogin can therefore still be usable.
    m_pUIButtons->SetAllStates(stateIf(enable));
    // Only the list tells whether a new character must name its faction.
    const bool mayCreate = m_bListReceived && m_byCount < kSlotCount && m_iEnterState == EnterState::Idle &&
                           !m_pUIDelete->IsVisible() && m_deleteFailure == DeleteFailure::None;
    m_pUIButtons->SetButtonState(CUICharSelectButtons::Create, stateIf(mayCreate));
    // The way out of a server that says nothing more.
    m_pUIButtons->SetButtonState(CUICharSelectButtons::BackToLogin,
                                 stateIf(m_iEnterState < EnterState::Accepted));
}

void CGameProcCharacterSelect::UpdateButtonsForCreate()
{
    UpdateButtons(std::ranges::all_of(m_Chars, [](const auto& character) { return character.has_value(); }));
}

// ---- The selection and its preview

const CharSelectInfo* CGameProcCharacterSelect::Listed(uint8_t slot) const
{
    // Null for a slot out of range as well as for an empty one, so callers need a single test. The
    // pointer leads into m_Chars and must not be kept when the list changes.
    return slot < kSlotCount && m_Chars[slot] ? &*m_Chars[slot] : nullptr;
}

void CGameProcCharacterSelect::SelectSlot(uint8_t slot)
{
    // The answer that is awaited is about the character that is selected now.
    if (m_iEnterState != EnterState::Idle)
        return;

    // Choosing the selected slot again means entering the game with it.
    if (slot == m_bySelected)
    {
        TrySendSelectCharacter();
        return;
    }
    // The selection has to be set first, since the next two calls take their character from
    // GetSelected().
    MarkSelected(slot);
    NoteLoadingClass();
    BuildPreview();
}

void CGameProcCharacterSelect::MarkSelected(uint8_t slot)
{
    // Compared before m_bySelected is overwritten. Marking the same slot again leaves an open
    // question standing.
    if (slot != m_bySelected)
        SharedMessageBox().DropQuestions();  // "this character" was the other one
    m_bySelected = slot;
    for (uint8_t i = 0; i < kSlotCount; ++i)
        m_pUINames[i]->SetSelected(i == slot);
}

// The first loading screen shows the selected character in the shape that it has.
void CGameProcCharacterSelect::NoteLoadingClass() const
{
    const CharSelectInfo* character = GetSelected();
    if (!character)
        return;
    // An infected character takes the class code of its infection's row. If the table has no such
    // row, the code that was noted before stays.
    if (character->iInfectionID == 0)
        g_iLoadingClassCode = character->byClass;
    else if (const auto* infection = BuffTable::Find(character->iInfectionID))
        g_iLoadingClassCode = infection->classCode;
}

// Going back to SelectMode::Select does not undo this by itself; ShowFactionWindow(false) shows
// the panels of filled slots again.
void CGameProcCharacterSelect::HideNamePanels()
{
    for (const auto& panel : m_pUINames)
        panel->SetVisible(false);
}

CPlayer& CGameProcCharacterSelect::EnsurePreview()
{
    if (!m_pPreview)
        m_pPreview = std::make_unique<CPlayer>();
    return *m_pPreview;
}

void CGameProcCharacterSelect::BuildPreview()
{
    const CharSelectInfo* character = GetSelected();
    if (!character)
        return;

    // A new one, so that nothing of the last character's shape stays.
    m_pPreview.reset();
    CPlayer& preview = EnsurePreview();
    // An infection that the table does not know counts as none here, and the character appears in
    // its ordinary shape.
    const auto* infection = character->iInfectionID != 0 ? BuffTable::Find(character->iInfectionID) : nullptr;
    if (infection)
        preview.SetFormClass(infection->classCode, character->byClass);
    // On failure the preview still exists, but without animation, placement or equipment.
    if (!preview.ApplyCharacterInfo(InfoOf(*character), false))
        return;

    preview.Model().SetAnimation(kStandClip);
    SelectStage::Place(preview, SelectMode::Select);
    m_stage->ResetCamera();
    // Done after the character's class and looks have been applied, so that the equipment goes
    // onto the finished body.
    Dress(preview, *character);
    // A click is handled after this frame's tick of the preview, so without this call the new one
    // would be drawn before it had ever been ticked.
    preview.Tick();
}

void CGameProcCharacterSelect::RotatePreview(bool right)
{
    // Scaled by the frame time, so the speed does not depend on the frame rate: a frame of 0.02
    // seconds turns it by 0.12 radians.
    TurnPreview((right ? kRotateRate : -kRotateRate) * g_fFrameTime);
}

// Dragging, the rotate bar and the creation window all turn the preview through here, each adding
// to the yaw it already has. Nothing happens while there is no preview.
void CGameProcCharacterSelect::TurnPreview(float radians)
{
    if (m_pPreview)
        m_pPreview->SetYaw(m_pPreview->GetYaw() + radians, true);
}
