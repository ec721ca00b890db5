/*
 * Carries the character selection's talk with the server. The greeting's reply brings the key
 * words, and once these are set the list is requested; its reply fills the slots, restores a
 * selection and leads to a preview. Creating and deleting a character both end in a fresh list
 * rather than a change to the old one. m_iEnterState guards the way into the game: it goes from
 * Idle to Asked with the request and to Accepted with a good answer, and outside Idle an ordinary
 * list or a deletion reply leaves the slots as they are.
 */
#include "base/Clock.h"
#include "base/Log.h"
#include "data/ClassCode.h"
#include "data/MsgMgr.h"
#include "engine/fx/J8FXManager.h"
#include "net/GameSocket.h"
#include "net/PacketFields.h"
#include "net/TickEcho.h"
#include "net/commands/SessionCommands.h"
#include "packets/OwnCharacter.h"
#include "procedures/GameProcCharacterSelect.h"
#include "procedures/GameProcMain.h"
#include "procedures/select/QuickSlotFile.h"
#include "procedures/select/SelectStage.h"
#include "procedures/select/UICharDelete.h"
#include "procedures/select/UICharSelectButtons.h"
#include "procedures/select/UICharSelectName.h"
#include "procedures/select/UICharacterDetail.h"
#include "procedures/select/UISelectFaction.h"
#include "settings/IniFile.h"
#include "ui/Question.h"
#include "ui/UIMsgBox.h"
#include "world/CurrentZone.h"
#include "world/characters/Player.h"

namespace
{

// Goes out with the greeting and with the list request; OnKeyWords goes on only if the server's
// reply holds the same number.
constexpr int32_t kClientVersion = 100157;
constexpr int kNoZone = -1;
constexpr int kLeaveClip = 8;
constexpr int64_t kRestartMilliseconds = 1000;
constexpr std::string_view kCharIndexKey = "CHARINDEX";

constexpr uint16_t kResultRestart = 1032;
constexpr uint16_t kResultLogInAgain = 53100;
constexpr int32_t kMessageNoZone = 6003;
constexpr int32_t kMessageBadName = 6011;
constexpr int32_t kMessageNoCharacters = 10003;
constexpr int32_t kMessageGreeting = 20001;
constexpr int32_t kMessageWrongVersion = 20002;
constexpr int32_t kMessageFetchingList = 20003;

void ShowInPlaceOfWaiting(int32_t message)
{
    g_pMsgMgr->HideWaitingWindow();
    g_pMsgMgr->ShowWarning(message);
}

}  // namespace

// ---- Requests

void CGameProcCharacterSelect::SendEnterServer()
{
    s_pMsgMgr->ShowMessage(kMessageGreeting, {}, kMessageOwnColour, BoxStyle::Waiting);
    Send(
        Request(Command::ZoneEntry, CharSelectSub::Greet).Text8(g_strAccount).Text8("0").I32(kClientVersion));
}

void CGameProcCharacterSelect::RequestCharacterList()
{
    // The waiting box takes the place of any other, whose answer then never comes.
    m_deleteFailure = DeleteFailure::None;
    // Whoever asks for the list has not chosen, so that the server would let nobody in.
    if (m_iEnterState != EnterState::Idle)
        return;
    s_pMsgMgr->ShowMessage(kMessageFetchingList, {}, kMessageOwnColour, BoxStyle::Waiting);
    Send(Request(Command::ZoneEntry, CharSelectSub::List).U8(1).I32(kClientVersion));
    // Off until ApplyList sets them by the number of characters, so that they don't act on the old
    // list meanwhile.
    UpdateButtons(false);
}

void CGameProcCharacterSelect::SendCreateCharacter()
{
    const std::string name = m_pUICreate->GetName();
    if (!IsCharacterName(name))
        return s_pMsgMgr->ShowWarning(kMessageBadName);

    // The layout varies: the faction byte follows the class only while the account has no faction,
    // and the fields after it then start one byte later.
    ByteWriter request = Request(Command::ZoneEntry, CharSelectSub::Create);
    request.U8(0).Text8(name).U8(static_cast<uint8_t>(m_pPreview->m_iClass));
    if (g_byAccountFaction == faction::kNone)
        request.U8(m_byCreateFaction);
    request.I8(m_pPreview->m_byNaturalScaleStep).I32(m_pPreview->m_iHeadId).I32(m_pPreview->m_iFaceId);
    // The name is noted only when Send reports success, because ApplyList searches a later list
    // for it to find the new character.
    if (m_creation.Send(request))
        m_strCreatedName = name;
}

void CGameProcCharacterSelect::TrySendSelectCharacter()
{
    // A deletion still unanswered may concern the very character chosen, and a change of procedure
    // under way must not be crossed by a request to enter.
    if (!m_pUIDelete->IsAwaitingAnswer() && s_pProcActive == this && s_pProcNext == this)
        SendSelectCharacter();
}

void CGameProcCharacterSelect::SendSelectCharacter()
{
    const CharSelectInfo* character = GetSelected();
    // Any state but Idle means that a request is already out or accepted, so a second try sends
    // nothing.
    if (!character || m_iEnterState != EnterState::Idle)
        return;

    pGameTime->Reset();
    m_iEnterState = EnterState::Asked;
    UpdateButtons(false);
    SharedMessageBox().DropQuestions();  // whether to delete whoever sets off
    WriteLog("SendSelectCharacter()");
    Send(Request(Command::ZoneEntry, CharSelectSub::Select)
             .I32(character->iCharID)
             .I32(g_LauncherServer.id)
             .U16(g_bAutoLoginFlag)
             .Text8(g_strSessionKey));
    // Set before the answer is known; OnSelectResult puts kNoZone back on a refusal.
    g_iEnterZoneID = character->byZone;
    // A listed character was found above, so the slot stored here is a real one, for
    // RestoreSelection to take up on a later visit.
    SaveCharIndex();
}

void CGameProcCharacterSelect::SendFaction(uint8_t kind)
{
    Send(Request(Command::ZoneEntry, CharSelectSub::Faction).U8(kind));
}

// ---- Replies

bool CGameProcCharacterSelect::ProcessPacket(ByteReader& packet)
{
    // Other commands are left to the caller, with the command byte already read from the packet.
    if (static_cast<Command>(packet.U8()) != Command::ZoneEntry)
        return false;

    // Keeps a packet too short for its result from reaching a handler as though it held one.
    const auto withResult = [&packet](const auto& handle) {
        const uint16_t result = packet.U16();
        if (!packet.Failed())
            handle(result);
    };

    switch (const auto sub = static_cast<CharSelectSub>(packet.U8()))
    {
    case CharSelectSub::Greet: OnKeyWords(packet); break;
    case CharSelectSub::List: ParseCharacterList(packet); break;
    case CharSelectSub::Create: withResult([this](uint16_t result) { OnCreateResult(result); }); break;
    case CharSelectSub::Select: withResult([this](uint16_t result) { OnSelectResult(result); }); break;
    case CharSelectSub::Faction: OnFactionReply(packet); break;
    // These three share a handler, but a cancelled deletion passes false, which keeps the quick
    // slot records.
    case CharSelectSub::Deleted:
    case CharSelectSub::Delete:
    case CharSelectSub::CancelDeletion:
        withResult([&](uint16_t result) { OnDeleteResult(result, sub != CharSelectSub::CancelDeletion); });
        break;
    default: break;
    }
    // An unknown sub-command counts as handled too, since the command itself belongs to this
    // scene.
    return true;
}

void CGameProcCharacterSelect::OnKeyWords(ByteReader& in)
{
    // A packet too short for the version is not reported as a wrong version; the check after the
    // key words drops it silently.
    if (in.I32() != kClientVersion && !in.Failed())
    {
        s_pMsgMgr->ShowMessage(kMessageWrongVersion, {}, kMessageOwnColour, BoxStyle::Ok, QuitOnOk);
        return s_pSocket->Close();  // or the news that the server hangs up would take its place
    }

    const uint32_t first = in.U32();
    const uint32_t second = in.U32();
    if (in.Failed())
        return;
    s_pSocket->SetKey(first, second);
    // Must come before the list is requested: that request opens a waiting box of its own, which
    // would otherwise be closed at once.
    s_pMsgMgr->HideWaitingWindow();
    RequestCharacterList();
}

void CGameProcCharacterSelect::ParseCharacterList(ByteReader& in)
{
    const uint16_t result = in.U16();
    // A restart result carries a list just as success does. After any other result nothing more is
    // read, and the list stays empty.
    const bool hasList = IsSuccess(result) || result == kResultRestart;
    const CharacterList list = hasList ? CharacterList::Read(in) : CharacterList{};
    if (in.Failed())
        return;

    // One that was asked for just before the choice must not take the chosen character and its zone away.
    if (result != kResultLogInAgain && m_iEnterState != EnterState::Idle)
        return ShowInPlaceOfWaiting(result);

    // Nor may it disturb the making of a new one. The way back from there asks for another list.
    if (hasList && m_byMode == SelectMode::Create)
    {
        // Only the faction is taken from this list. The player's own choice is then applied again,
        // as it counts only while the account has none.
        SetAccountFaction(list.faction);
        return SetFaction(m_byCreateFaction);
    }

    g_iEnterZoneID = kNoZone;
    m_Chars = {};
    s_pFX->Release();
    HideNamePanels();

    if (result == kResultLogInAgain)
    {
        m_iEnterState = EnterState::Idle;  // nobody goes on into the world
        return BackToLogin();
    }
    // A restart result is reported and then goes on to ApplyList like a success. Other failures
    // stop here, with the slots already emptied.
    if (result == kResultRestart)
    {
        Clock::Sleep(kRestartMilliseconds);
        WriteLog("wErrorCode == SYS_MSG_RESTART {}", 0);
        ShowInPlaceOfWaiting(result);
    }
    else if (!AcceptResult(result))
        return;

    ApplyList(list);
    BuildPreview();
}

void CGameProcCharacterSelect::ApplyList(const CharacterList& list)
{
    SetAccountFaction(list.faction);
    // A count above kSlotCount discredits the whole list, so it is treated as zero characters and
    // none of the entries is used.
    const bool sensible = list.count <= kSlotCount;
    m_byCount = sensible ? list.count : 0;
    // Once true, this stays true: a later list that is too long doesn't take it back.
    m_bListReceived |= sensible;
    UpdateButtons(m_byCount > 0);
    if (!sensible)
        return WriteLog("CGameProcCharacterSelect - a list of {} characters is too long", list.count);

    if (list.count == 0)
    {
        // Without characters there is nobody to preview or select. The removal is forced, so it
        // runs even if the deletion window holds no name.
        m_pPreview.reset();
        MarkSelected(kNoSlot);
        ShowInPlaceOfWaiting(kMessageNoCharacters);
        return RemoveQuickSlotEntry(true);
    }

    for (const CharSelectInfo& character : list.characters)
    {
        // The index is the character's own slot, not its place in the list, so gaps between
        // characters stay empty. It has to be below kSlotCount.
        m_Chars[character.bySlot] = character;
        m_pUINames[character.bySlot]->SetCharacter(character);
        m_pUINames[character.bySlot]->SetVisible(true);
    }
    // The characters read before the break are already on show, but no selection is restored and
    // nobody is sent into the game.
    if (list.brokenOff)
        return ShowInPlaceOfWaiting(kMessageNoZone);

    RestoreSelection();
    s_pMsgMgr->HideWaitingWindow();
    ShowFactionWindow(!list.factionChosen);

    const auto created = std::ranges::find(list.characters, m_strCreatedName, &CharSelectInfo::szName);
    // The exchange stands first so that this list uses up the flag even when the name isn't in it;
    // otherwise some later list could start the game unasked.
    if (std::exchange(m_bSelectCreated, false) && created != list.characters.end())
    {
        MarkSelected(created->bySlot);
        NoteLoadingClass();
        // While the faction is still open, the new character is merely selected, and entering is
        // left to the player.
        if (list.factionChosen)
            TrySendSelectCharacter();
    }
}

// Whoever is selected stays so; otherwise the character that was played last, or else the last one that can
// be played.
void CGameProcCharacterSelect::RestoreSelection()
{
    const auto isPlayable = [this](uint8_t slot) { return Listed(slot) && !Listed(slot)->IsBeingDeleted(); };

    uint8_t chosen = isPlayable(m_bySelected) ? m_bySelected : LoadCharIndex();
    // The saved slot may be empty by now or hold a character being deleted. The loop keeps
    // overwriting its choice, so the highest playable slot wins: with 0 and 1 playable it takes 0,
    // then 1, and ends with 1.
    if (!isPlayable(chosen))
    {
        chosen = kNoSlot;
        for (uint8_t slot = 0; slot < kSlotCount; ++slot)
            if (isPlayable(slot))
                chosen = slot;
    }
    // With nobody playable this marks kNoSlot, GetSelected returns null, and the preview goes.
    MarkSelected(chosen);

    const CharSelectInfo* character = GetSelected();
    if (!character)
        return m_pPreview.reset();
    g_iLoadingClassCode = character->byClass;
    if (IsClassLine4(character->byClass))
        NoteLoadingClass();
}

void CGameProcCharacterSelect::OnCreateResult(uint16_t result)
{
    // Comes before the result is looked at, so that a refusal ends the pending request as well.
    m_creation.End();
    if (!AcceptResult(result))
        return;
    // Has to be read before ReturnToList, which leaves the creation mode.
    const bool isAwaited = m_byMode == SelectMode::Create;  // the player may have gone back meanwhile
    ReturnToList();
    m_bSelectCreated = isAwaited;
}

void CGameProcCharacterSelect::OnSelectResult(uint16_t result)
{
    const CharSelectInfo* character = GetSelected();
    // Only the first answer to a request counts, since it moves the state on from Asked.
    if (m_iEnterState != EnterState::Asked)
        return WriteLog("CGameProcCharacterSelect - an answer came though no character was chosen");
    // Back to Idle, so that the player can choose again and lists are accepted once more.
    if (!AcceptResult(result) || !character)
    {
        m_iEnterState = EnterState::Idle;
        g_iEnterZoneID = kNoZone;  // or the previews would stand in that zone's light
        return UpdateButtons(true);
    }

    m_iEnterState = EnterState::Accepted;
    m_dwEnterStart = Clock::Milliseconds();
    UpdateButtons(false);
    g_strCharacterName = character->szName;
    if (m_pPreview)
        m_pPreview->Model().SetAnimation(kLeaveClip, false, false, 0);
}

void CGameProcCharacterSelect::OnDeleteResult(uint16_t result, bool deleted)
{
    // Done even when the rest is skipped, because TrySendSelectCharacter holds back for as long as
    // an answer is awaited.
    m_pUIDelete->OnAnswer();
    // Neither a new list nor a notice may break into creation or entering.
    if (m_byMode == SelectMode::Create || m_iEnterState != EnterState::Idle)
        return;

    if (IsSuccess(result))
    {
        if (deleted)
            RemoveQuickSlotEntry(false);
        HideNamePanels();
        return RequestCharacterList();
    }

    s_pMsgMgr->ShowMessage(result, {}, kMessageOwnColour, BoxStyle::Ok, [](BoxAnswer) {
        // A notice outlasts the scene.
        if (s_pProcCharacterSelect)
            s_pProcCharacterSelect->OnDeleteFailAnswer();
    });
    // A message that is not shown in a box gets no answer.
    m_deleteFailure = SharedMessageBox().IsVisible() ? DeleteFailure::Shown : DeleteFailure::Acknowledged;
    UpdateButtons(false);
}

void CGameProcCharacterSelect::OnDeleteFailAnswer()
{
    // RequestCharacterList may have set None in the meantime, and a late answer must not bring the
    // failure back.
    if (m_deleteFailure == DeleteFailure::Shown)
        m_deleteFailure = DeleteFailure::Acknowledged;
}

void CGameProcCharacterSelect::OnFactionReply(ByteReader& in)
{
    const uint8_t kind = in.U8();
    if (in.Failed())
        return;

    // kNone means that the account still has no faction, so the window is shown for another
    // choice; any other value closes the matter.
    if (kind == faction::kNone)
        s_pMsgMgr->HideWaitingWindow();
    else
        SetAccountFaction(kind);
    ShowFactionWindow(kind == faction::kNone);
}

// ---- Files

void CGameProcCharacterSelect::RemoveQuickSlotEntry(bool force)
{
    const std::string& name = m_pUIDelete->GetCharacterName();
    // An empty name means that there is no character to remove records for, unless the caller
    // insists.
    if (force || !name.empty())
        RemoveQuickSlotRecords(name);
}

uint8_t CGameProcCharacterSelect::LoadCharIndex()
{
    // A missing entry gives slot 0. The cast can turn odd values into others, such as -1 into 255,
    // which is kNoSlot, so RestoreSelection tests the slot before using it.
    return static_cast<uint8_t>(CIniFile(UserFilePath(kUserDataFile)).GetInt(kGameSection, kCharIndexKey, 0));
}

void CGameProcCharacterSelect::SaveCharIndex() const
{
    CIniFile(UserFilePath(kUserDataFile)).SetInt(kGameSection, kCharIndexKey, m_bySelected);
}
