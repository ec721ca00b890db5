/*
 * Plays a board game against another player, from the challenge to the end. Start sets up an empty
 * board, and then the turns alternate: a press marks a cell, OnOk or the clock in Tick turns it
 * into a move through EndTurn, and OnOpponentMove gives the turn back. g_AtGameBoard tells whether
 * a game is on, and hiding the window while it is set gives the game up. Cells are kept and sent
 * in the same coordinates on both sides; only pointing and drawing mirror them for the player who
 * was asked.
 */
#include "windows/events/UIBoardGame.h"

#include "base/Clock.h"
#include "base/CodeSet.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/Placeholder.h"
#include "data/Texts.h"
#include "input/LocalInput.h"
#include "net/EntryWait.h"
#include "net/commands/GameCommands.h"
#include "net/commands/TechniqueCommands.h"
#include "settings/OptionMgr.h"
#include "ui/ChildBinder.h"
#include "ui/Invitations.h"
#include "windows/events/BoardRules.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/characters/CharacterRef.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/PlayerBody.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int kCellPixels = 17;
constexpr float kTurnSeconds = 22;
// Shorter than the turn, so for the first 2 of its 22 seconds the text stays as it is.
constexpr float kClockSeconds = 20;  // the last of them are counted

constexpr int32_t kSoundStone = 81;
constexpr int32_t kTextGiveUp = 113;
constexpr int32_t kTableTextOwnTurn = 465;
constexpr int32_t kTableTextSecondsLeft = 466;
constexpr int32_t kTableTextOpponentsTurn = 467;
constexpr int32_t kTableTextTimeUp = 468;

constexpr int32_t kMessageInvited = 41005;
constexpr int32_t kMessageAskLeave = 41009;
constexpr int32_t kMessageAskGiveUp = 41012;

// A player at the board neither rides nor sits, follows nobody, and holds no weapon.
void GetReady(CMyPlayer& me)
{
    me.m_iFollowSid = kNoSid;
    me.PutMountAway();
    if (me.m_bCombatStance)
    {
        SendCommand(Request(Command::Rest, false));
        me.SetCombatStance(false, false);
    }
    if (me.m_bMeditating)
    {
        SendCommand(Request(Command::TechniqueEquip, TechniqueEquipSub::Stance).U8(false));
        g_pLifeEntityMgr->SetStance(me.GetSID(), false, false);
    }
}

// The opponent's character is still on its way to the board and back.
bool IsPlacingStone(int sid)
{
    // An opponent whose character cannot be found does not hold up the game.
    const CLifeEntity* character = g_pLifeEntityMgr->Find(sid);
    return character && IsOneOf(character->GetClip(), leap_clip::kOut, leap_clip::kStrike, leap_clip::kBack);
}
}  // namespace

bool CUIBoardGame::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIBoardGame");
    m_area = bind.Optional()
                 .Area("Area_Blank")
                 .On(UIMessage::IconLeftPress, [this] { OnPress(); })
                 .On(UIMessage::IconHover, [this] { OnHover(); });
    m_count = bind.Text("Text_Count").Caption("");
    m_blue = bind.Image("Image_Blue").Hide();
    m_red = bind.Image("Image_Red").Hide();
    m_hoverMark = bind.Image("Image_Rect").Hide();
    // A mark of its own, since the last stone and the pointed cell are marked at the same time.
    m_lastMark = &CreateCopy(*m_hoverMark);
    m_lastMark->SetVisible(false);
    bind.Button("Button_Lose").Caption(GetUIString(kTextGiveUp)).OnClick([this] {
        AskGiveUp(kMessageAskGiveUp);
    });
    bind.Button("Button_Ok").Caption(GetUIString(kTextOk)).OnClick([this] { OnOk(); });
    bind.Button("Button_Cancel").Caption(GetUIString(kTextCancel)).OnClick([this] { OnClose(); });
    bind.Button("Button_Close").OnClick([this] { OnClose(); });
    return true;
}

void CUIBoardGame::SetVisible(bool visible)
{
    if (visible)
    {
        g_pUIHandler->CloseOpenWindows();
        g_pLifeEntityMgr->SelectTarget(kNoSid);
    }
    else
    {
        g_Invitations.Decline(Invitation::BoardGame);
        // Whatever closes the board: the other would wait for the next stone.
        if (g_AtGameBoard)
            Send(Request(Command::BoardGame, BoardGameSub::GiveUp));
    }
    g_AtGameBoard = visible;
    CJ8UIBase::SetVisible(visible);
}

// ---- The beginning and the end

void CUIBoardGame::Challenge()
{
    // Walks to the target and challenges it in one go. Without a way there nothing is sent, and a
    // target that is no player is only walked to.
    const CLifeEntity* target = g_pLifeEntityMgr->GetTarget();
    if (!target || g_AtGameBoard)
        return;

    CMyPlayer& me = *g_pMyPlayer;
    m_opponentSid = target->GetSID();
    if (!me.SetMoveTarget({MoveKind::Path, me.GetPosition(), target->GetPosition(), me.GetModeSpeed()}))
        g_pMsgMgr->ShowWarning(kMessageCannotGoThere);
    else if (target->GetKind() == EntityKind::Player)
        SendCommand(Request(Command::BoardGame, BoardGameSub::Challenge).U16(m_opponentSid));
}

void CUIBoardGame::OnInvited(int challengerSid)
{
    // Refused without asking when the player cannot begin a game or has switched such invitations
    // off.
    if (!MayBeginWithAnother() || !g_pOptionMgr->omockPermit)
        return Answer(challengerSid, false);

    const CLifeEntity* challenger = g_pLifeEntityMgr->Find(challengerSid);
    if (!challenger)
        return;
    // Whether the challenger is still there is looked up when the player accepts, not when the
    // question is put.
    const auto accept = [this, challengerSid, asked = CharacterRef(*challenger)] {
        Accept(challengerSid, asked.Find() != nullptr);
    };
    g_Invitations.Ask(Invitation::BoardGame, static_cast<uint32_t>(challengerSid), kMessageInvited,
                      challenger->GetName(),
                      [=](bool accepted) { accepted ? accept() : Answer(challengerSid, false); });
}

// Another game may have begun meanwhile, or the other may have gone.
void CUIBoardGame::Accept(int challengerSid, bool isStillThere)
{
    // Worked out before Start, which sets g_AtGameBoard and so changes the conditions for
    // beginning a game.
    const bool accepted = MayBeginWithAnother() && isStillThere;
    if (accepted)
    {
        m_opponentSid = challengerSid;
        Start(true);
    }
    Answer(challengerSid, accepted);
}

void CUIBoardGame::Answer(int challengerSid, bool accepted)
{
    Send(Request(Command::BoardGame, BoardGameSub::Answer).U8(accepted).U16(challengerSid));
}

void CUIBoardGame::OnAccepted()
{
    // The challenger's side of the beginning, where the opponent moves first. If no game can begin
    // here, giving up releases the other, unless the player is already at a board.
    if (MayBeginWithAnother())
        Start(false);
    else if (!g_AtGameBoard)
        SendCommand(Request(Command::BoardGame, BoardGameSub::GiveUp));
}

void CUIBoardGame::OnRefused(BoardGameSub request)
{
    if (!g_AtGameBoard)
        return;
    // Whom the player has accepted does not play after all.
    if (request == BoardGameSub::Answer && m_turnedRound && !m_lastStone)
        End();
    else if (request == BoardGameSub::Move && !m_myTurn && m_lastStone)
        TakeBackStone();
}

void CUIBoardGame::Start(bool wasAsked)
{
    SetVisible(true);
    GetReady(*g_pMyPlayer);
    // A move of the last game may have come after its end.
    m_cells = {};
    m_chosen.reset();
    m_lastStone.reset();
    // The player who was asked sees the board mirrored and has the first move.
    m_turnedRound = wasAsked;
    m_myTurn = wasAsked;
    m_turnStart = GetElapsedTime();
    UpdateTurnText();
}

// Takes whichever of the two is not the player: with own sid 7, both (7, 12) and (12, 7) give 12.
void CUIBoardGame::OnPlayersNamed(int firstSid, int secondSid)
{
    const int ownSid = g_pMyPlayer->GetSID();
    if (g_AtGameBoard && (firstSid == ownSid || secondSid == ownSid))
        m_opponentSid = firstSid == ownSid ? secondSid : firstSid;
}

void CUIBoardGame::End()
{
    // Cleared first, so that SetVisible does not send a giving up for a game that is already over.
    g_AtGameBoard = false;
    SetVisible(false);
}

void CUIBoardGame::AskGiveUp(int32_t messageId)
{
    // A yes only hides the window; SetVisible then sends the giving up if the game is still on.
    if (g_AtGameBoard)
        AskYesNo(*this, messageId, {}, [this] { SetVisible(false); });
}

void CUIBoardGame::OnClose()
{
    if (!g_AtGameBoard)
        SetVisible(false);
    else if (m_myTurn)
        AskGiveUp(kMessageAskLeave);
}

// ---- The board

Point CUIBoardGame::PointedCell() const
{
    // A cell as seen on the screen, not yet turned: 40 pixels from the left edge is column 40 / 17
    // = 2.
    const Point offset = g_pLocalInput->MousePos() - m_area->GetPos();
    return {offset.x / kCellPixels, offset.y / kCellPixels};
}

Point CUIBoardGame::Turned(Point cell) const
{
    // Mirrors the columns only. Doing it twice gives the first cell again, so the same method
    // serves for pointing and for drawing.
    return m_turnedRound ? Point{kBoardSide - 1 - cell.x, cell.y} : cell;
}

Point CUIBoardGame::ScreenPos(Point cell) const
{
    const Point place = Turned(cell);
    return m_area->GetPos() + Point{place.x * kCellPixels, place.y * kCellPixels};
}

void CUIBoardGame::OnHover()
{
    const Point cell = PointedCell();
    m_hoverMark->SetVisible(BoardCells::Holds(cell));
    // The pointed cell is already one of the screen, so it is not turned as in ScreenPos.
    m_hoverMark->SetPos(m_area->GetPos() + Point{cell.x * kCellPixels, cell.y * kCellPixels});
}

void CUIBoardGame::OnPress()
{
    // Turned first, because m_cells and the rules know only the cells of the board.
    const Point cell = Turned(PointedCell());
    if (!m_myTurn || !m_cells.IsFree(cell) || !IsLegalMove(m_cells, cell))
        return;
    m_cursor = cell;
    // The stone is not in m_cells until EndTurn, so the player can still press another cell.
    m_chosen = cell;
    PlaceStone(cell);
}

void CUIBoardGame::PlaceStone(Point cell)
{
    m_lastStone = cell;
    g_pMsgMgr->PlaySound(kSoundStone);
}

void CUIBoardGame::OnOpponentMove(Point cell)
{
    // The cursor now lies on a taken cell, so OnOk does nothing until the player has chosen, and
    // OnTimeUp has to look for a free cell.
    m_cursor = cell;
    m_chosen.reset();
    PlaceStone(cell);
    m_cells[cell] = kOpponentStone;
    m_myTurn = true;
    m_turnStart = GetElapsedTime();
}

void CUIBoardGame::OnOk()
{
    if (!m_myTurn || IsPlacingStone(m_opponentSid) || !m_cells.IsFree(m_cursor))
        return;
    // A chosen stone was already placed by the press. Without one the cursor is used, for instance
    // to repeat a move that TakeBackStone has removed.
    if (!m_chosen)
        PlaceStone(m_cursor);
    EndTurn();
}

void CUIBoardGame::EndTurn()
{
    m_myTurn = false;
    m_chosen.reset();
    // Entered before the server has agreed; OnRefused has it taken back if need be.
    m_cells[m_cursor] = kOwnStone;
    UpdateTurnText();
    SendCommand(Request(Command::BoardGame, BoardGameSub::Move).U16(m_cursor.x).U16(m_cursor.y));
}

void CUIBoardGame::TakeBackStone()
{
    // Needs m_lastStone to be set, which OnRefused checks. The player then has a full turn again.
    m_cells[*m_lastStone] = 0;
    m_lastStone.reset();
    m_myTurn = true;
    m_turnStart = GetElapsedTime();
    UpdateTurnText();
}

void CUIBoardGame::OnTimeUp()
{
    if (!m_cells.IsFree(m_cursor))
    {
        const std::optional<Point> free = FindFreeCell(m_cells, m_cursor);
        if (!free)
        {
            // With no cell left there is no move to send. Ending the turn stops the clock, which
            // would otherwise call this in every tick.
            m_myTurn = false;
            return m_count->SetString(GetTableString(kTableTextTimeUp));
        }
        m_cursor = *free;
    }
    PlaceStone(m_cursor);
    EndTurn();
}

void CUIBoardGame::UpdateTurnText()
{
    m_count->SetString(GetTableString(m_myTurn ? kTableTextOwnTurn : kTableTextOpponentsTurn));
}

void CUIBoardGame::UpdateTimer(float secondsLeft)
{
    if (secondsLeft < 0)
        OnTimeUp();
    else if (secondsLeft < kClockSeconds)
    {
        std::string text = GetTableString(kTableTextSecondsLeft);
        FillPlaceholder(text, std::to_string(ToInt(secondsLeft)));
        m_count->SetString(text);
    }
}

void CUIBoardGame::Tick()
{
    if (!IsVisible())
        return;
    // OnHover places the mark only while the pointer is on the board, so it is hidden here once
    // the pointer has left.
    if (!m_area->IsIn(g_pLocalInput->MousePos()))
        m_hoverMark->SetVisible(false);
    // Only the player's own turn is timed here.
    if (m_myTurn)
        UpdateTimer(m_turnStart + kTurnSeconds - GetElapsedTime());
    CJ8UIBase::Tick();
}

// The one who was asked plays with the blue stones.
void CUIBoardGame::DrawStone(Point cell, bool own)
{
    // For the player who was asked, own stones are blue (true == true) and the others red. For the
    // challenger, own stones are red (true == false) and the others blue (false == false).
    CJ8UIImage& stone = own == m_turnedRound ? *m_blue : *m_red;
    stone.SetVisible(true);
    stone.SetPos(ScreenPos(cell));
    stone.Render();
    // One image per colour draws all the stones in turn, and is hidden again so that it does not
    // appear by itself.
    stone.SetVisible(false);
}

void CUIBoardGame::Render()
{
    if (!IsVisible())
        return;

    // The window comes first, so that the stones lie on top of it.
    CJ8UIBase::Render();
    m_cells.ForEachStone([this](Point cell, uint8_t stone) { DrawStone(cell, stone == kOwnStone); });
    // Drawn separately, as it is not among the cells before the turn ends.
    if (m_chosen)
        DrawStone(*m_chosen, true);
    if (m_lastStone)
    {
        m_lastMark->SetVisible(true);
        m_lastMark->SetPos(ScreenPos(*m_lastStone));
        m_lastMark->Render();
        m_lastMark->SetVisible(false);
    }
}
