/*
 * Turns the mouse over the game world into a cursor shape and, on a press, into one action. A left
 * press passes through a chain in which each stage may use the click up: meditation, open windows,
 * a dropped item, a character, and at last the ground as a goal for walking or for an aimed skill.
 * The click handlers that return a bool say whether the click is used up; false lets the ground
 * have it. Selection lives in the entity manager, so a first click selects and a click on the
 * selected target acts. Walks, queued commands and repeated attacks are state of the player
 * object, which most paths here clear before they start something new.
 */
#include "procedures/MainInput.h"

#include "base/Clock.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "engine/fx/J8FXManager.h"
#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Terrain.h"
#include "input/CursorMgr.h"
#include "input/HotkeyMgr.h"
#include "input/LocalInput.h"
#include "net/EntryWait.h"
#include "net/commands/TradeCommands.h"
#include "net/commands/WarCommands.h"
#include "procedures/GameProcMain.h"
#include "settings/OptionMgr.h"
#include "ui/J8UIEdit.h"
#include "ui/Question.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/UIChatInput.h"
#include "windows/community/UIPartyMenuSelf.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/events/UIHouse.h"
#include "windows/items/UIPersonShop.h"
#include "windows/items/UIWebPage.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/GameEng.h"
#include "world/House.h"
#include "world/characters/CharacterRef.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/CompanionMgr.h"
#include "world/creatures/PetMgr.h"
#include "world/items/DropedItem.h"
#include "world/items/DropedItemMgr.h"
#include "world/movement/MoveController.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"
#include "world/player/WalkUpTo.h"

namespace
{
constexpr float kObjectPickRange = 70;
constexpr float kGateReach = 20;
constexpr float kCombinationSeconds = 2;
constexpr int32_t kEffectClick = 3;
constexpr int kTalkingSoldierType = 35;
constexpr int kEnterableHouse = 1;

constexpr int32_t kQuestionOpenGate = 50059;
constexpr int32_t kQuestionCloseGate = 53175;

// The order is the priority: a character hides a pet, and a pet hides a companion, whichever is
// nearer to the eye. Null means that none of the three was hit.
CLifeEntity* PickEntity(Point pixel)
{
    if (CLifeEntity* character = g_pLifeEntityMgr->Pick(pixel.x, pixel.y))
        return character;
    if (CLifeEntity* pet = g_pPetMgr->PickAt(pixel.x, pixel.y))
        return pet;
    return g_pCompanionMgr->PickAt(pixel.x, pixel.y);
}

const CHouseEntity* PickHouse(Point pixel)
{
    // The cast gives null both when nothing was hit and when the hit is no house, so callers need
    // just one test.
    return dynamic_cast<const CHouseEntity*>(g_pLifeEntityMgr->Pick(pixel.x, pixel.y));
}

// The middle of a tile is an odd coordinate.
float SnapToCellCentre(float coordinate)
{
    // For example, a whole part of 6 lies in the tile from 6 to 8 and gives 7, while 7 is a centre
    // already and stays.
    const int whole = ToInt(coordinate);
    return static_cast<float>(whole % 2 == 0 ? whole + 1 : whole < 0 ? whole + 2 : whole);
}

bool IsOnTerrain(const Vector3& point)
{
    // Height plays no part here, so a point on a roof or a bridge counts as well.
    return g_pTerrain->IsInside(point.x, point.z);
}

// A part that reacts does so, unless a skill is being aimed.
std::optional<Vector3> PickObject(Point pixel)
{
    Vector3 point;
    const ZonePickResult hit = g_pShapeMgr->Pick(CGameEng::ReachFromEye(kObjectPickRange), pixel.x, pixel.y,
                                                 g_pMyPlayer->GetPosition(), &point);
    if (!hit.bFound)
        return std::nullopt;
    // ActivateEvent is not told which part was hit, so it has to follow the Pick directly. The
    // point is still returned afterwards: a click on a part that reacts can also be a goal to walk
    // to.
    if (hit.iValue > 0 && !g_pMyPlayer->IsAiming())
        g_pShapeMgr->ActivateEvent(false);
    return point;
}

std::optional<Vector3> PickTerrain(Point pixel)
{
    // The picked position is read only after Pick has succeeded; otherwise there is no hit for it
    // to describe.
    if (!g_pTerrain->Pick(pixel.x, pixel.y) || !IsOnTerrain(g_pTerrain->GetPickedPos()))
        return std::nullopt;
    return g_pTerrain->GetPickedPos();
}

void TakeCombatStance()
{
    CMyPlayer& me = *g_pMyPlayer;
    // The stance changes here only if the request went out, so a refused send leaves the player as
    // before.
    if (me.GivesWayTo(ActionType::DrawWeapon) && SendCommand(Request(Command::Rest, true)))
        me.SetCombatStance(true, false);
}

// What the player was on its way to talk to or to pick up.
void DropInteraction()
{
    // Only the purpose changes. The walk itself goes on, but as a plain one.
    if (g_pMyPlayer->m_move.purpose == MovePurpose::Interaction)
        g_pMyPlayer->m_move.purpose = MovePurpose::Plain;
}

// A gate's state is its second gauge.
bool IsOpenGate(const CLifeEntity& target)
{
    // A full gauge means closed, anything else open: 100 of 100 is a closed gate, 0 of 100 an open
    // one.
    return target.IsNpc() && target.m_iNPCType == NpcType::Gate && target.GetMP() != target.GetMaxMP();
}

bool MayUseGate(const CLifeEntity& gate)
{
    // The distance must be below the reach, so a player exactly 20 away is refused. This is tested
    // before the question and again on the answer, as the player may have walked off or died in
    // between.
    return gate.GetPosition().Distance(g_pMyPlayer->GetPosition()) < kGateReach &&
           !g_pMyPlayer->IsDyingOrDead();
}

void AskAboutGate(const CLifeEntity& gate)
{
    const bool open = IsOpenGate(gate);
    // The state is captured with the question, so the answer does what was asked even if the gate
    // has moved since. The gate is held as a reference that is looked up again, because it may be
    // gone by the time of the answer.
    AskYesNo(Asker::Npc, open ? kQuestionCloseGate : kQuestionOpenGate, {},
             [open, asked = CharacterRef(gate)] {
                 if (const CLifeEntity* character = asked.Find(); character && MayUseGate(*character))
                     Send(Request(Command::BattleRealm,
                                  open ? BattleRealmSub::CloseGate : BattleRealmSub::OpenGate)
                              .U16(character->GetSID()));
             });
}

void ShowAtPointer(CJ8UIBase& menu)
{
    menu.SetPos(g_pLocalInput->MousePos());
    menu.SetVisible(true);
}

// A click on a player while typing addresses that player, unless there are words already: they may be about
// that very one. Any other click ends the typing.
void AddressOrEndTyping(const CLifeEntity* target)
{
    // A null target stands for a click on something that is no character, and ends the typing.
    CChatMgr& chat = *g_pUIHandler->GetChatMgr();
    if (!g_pUIHandler->IsChatInputActive())
        return;
    if (!target || target->GetKind() != EntityKind::Player)
        chat.SetInputActive(false);
    else if (!chat.GetChatInput()->HasWords())
        chat.SetWhisperTarget(target->GetName());
}
}  // namespace

CursorKind MainInput::ChooseCursor() const
{
    // Nobody behind a window is pointed at, nor marked any longer.
    constexpr Point kNowhere{-10'000, -10'000};
    const Point pointer = m_isOnWindow ? kNowhere : g_pLocalInput->MousePos();
    // Items come before characters, as they do in ClickGround when no skill is aimed, so the
    // cursor shows what a click would take.
    if (g_pDropedItemMgr->PickNearest(pointer.x, pointer.y))
        return CursorKind::PickUp;
    const CLifeEntity* entity = PickEntity(pointer);
    if (!entity)
        return CursorKind::Normal;
    if (GetRelationTo(*entity) == Relation::Hostile)
        return CursorKind::Attack;
    return entity->IsNpc() && !entity->HasCamp() ? CursorKind::Talk : CursorKind::Normal;
}

void MainInput::WorldMouse()
{
    const MouseFlags flags = g_pLocalInput->GetMouseFlags();
    const Point pixel = g_pLocalInput->MousePos();
    // The keys are the world's again. In the chat, a click on a player addresses that one.
    if ((flags & mouse::kLeftPress) && !g_pUIHandler->IsChatInputActive())
        CJ8UIEdit::ReleaseAllFocus();

    if (flags & mouse::kLeftRelease)
        g_pUIHandler->GetChatMgr()->HideListSettings();
    if (flags & mouse::kLeftPress)
        LeftPress(pixel);
    // In the midst of a blow it only turns the camera.
    if ((flags & mouse::kRightPress) && (!g_pMyPlayer->IsMotionLocked() || g_pMyPlayer->IsLeaping()))
        OnHouseDoubleClick(pixel);
}

void MainInput::LeftPress(Point pixel)
{
    CUIHandler& ui = *g_pUIHandler;
    ui.CloseHudMenus();
    ui.HideExisting<CUIPartyMenuSelf, CUIPartyMenuTarget>();
    ui.GetTalkMgr()->OnWorldClick();

    // While meditating, the click asks for the mode change and does nothing else in the world.
    if (g_pMyPlayer->m_bMeditating)
        return ui.GetUIGameInfo()->RequestModeToggle();
    if (IsAnyOpen(while_open::kHoldsGround))
        g_pMsgMgr->ShowMessage(kMessageFinishFirst);
    else if (!ui.IsAnyVisible<CUIWebPage>() || !ui.GetUIWebPage()->IsIn(pixel))
        ClickGround(pixel);
}

// Called on a right press. A house wins over the context click; the result of ClickCharacter is
// dropped, since there is no walk to fall back on.
void MainInput::OnHouseDoubleClick(Point pixel)
{
    if (const CHouseEntity* house = PickHouse(pixel))
        g_pUIHandler->GetUIHouse()->OpenFor(house);
    else if (g_HotkeyMgr.IsPushed(Hotkey::ContextClick))
        ClickCharacter(pixel);
}

void MainInput::ClickGround(Point pixel)
{
    CMyPlayer& me = *g_pMyPlayer;
    CGameEng& engine = *CGameProc::s_pEng;
    if (g_EntryWait.zoneRequestSent || g_pUIHandler->IsAnyVisible<CUIBoardGame>() ||
        me.m_classChange.presenting)
        return;

    // This only remembers the house. The click is not used up and goes on to the steps below.
    if (const CHouseEntity* house = PickHouse(pixel); house && house->GetRow()->kind == kEnterableHouse)
        g_OwnHouse.clickedId = house->m_iHouseId;
    // A skill may be aimed at whoever or whatever is there.
    const bool aims = me.IsAiming();
    if (!aims && ClickDroppedItem(pixel))
        return;
    // ClickCharacter acts as well as tests, so it must stay last in the condition: with an aimed
    // skill or a camera that isn't following it must not run.
    if (!aims && engine.IsFollowing() && ClickCharacter(pixel))
    {
        // A walk ends, but neither a leap nor the approach that this very click has begun.
        if (me.GetActionState() == ActionState::Moving && me.m_move.purpose == MovePurpose::Plain)
            me.ReportMove(MoveReport::StopNow);
        return;
    }
    // Tested only now, so a dying or dead player can still select characters but not set off.
    if (me.IsDyingOrDead())
        return;

    AddressOrEndTyping(nullptr);
    if (engine.GetCameraMode() == CameraMode::Held)
        engine.SetCameraMode(CameraMode::Returning);
    // An aimed skill needs the ground even when walking by mouse is switched off in the options.
    if (engine.GetCameraMode() == CameraMode::Follow && !engine.IsFreeCamera() && !me.HasBuffFlag() &&
        (aims || g_pOptionMgr->mouseMove))
        WalkOrAimAt(pixel);
}

void MainInput::WalkOrAimAt(Point pixel)
{
    CMyPlayer& me = *g_pMyPlayer;
    const bool aims = me.IsAiming();
    if (!aims)
        HideWindows(while_open::kClosesOnLeaving);
    std::optional<Vector3> point = PickDestination(pixel);
    if (!point || !me.CanMoveTo(*point))
        return;
    // Height is kept; only the two ground coordinates move to the middle of the tile.
    point = {SnapToCellCentre(point->x), point->y, SnapToCellCentre(point->z)};
    // Compared with where the mover is at this moment. A walk to the tile one stands on is
    // pointless, but a skill may be aimed at one's own feet. The terrain is tested again because
    // snapping can push a point near the edge over it.
    const bool isThere = point->Flat().IsNear(me.Mover().GetPos(GetElapsedTime()).Flat());
    if ((isThere && !aims) || !IsOnTerrain(*point))
        return;

    g_pFXManager->TriggerFX(kEffectClick, *point);
    me.SetClickCommand(ClickCommand::None);
    // Cleared before setting off, or the old attack could go on repeating against the new order.
    me.m_attack.repeats = false;
    aims ? me.UseAimedSkill(*point) : me.SetOff(*point);
}

bool MainInput::ClickDroppedItem(Point pixel)
{
    const CDropedItem* item = g_pDropedItemMgr->PickNearest(pixel.x, pixel.y);
    if (!item)
        return false;

    CMyPlayer& me = *g_pMyPlayer;
    me.m_attack.repeats = false;
    me.SetClickCommand(ClickCommand::None);
    // An item without a table row is still approached, with 0 as its kind.
    const ItemTableRow* row = ItemTable::Find(item->GetItem().itemId);
    WalkUpTo(InteractKind::GroundObject, item->GetGroundId(), item->GetPos(), row ? row->kind : 0);
    AddressOrEndTyping(nullptr);
    return true;
}

std::optional<Vector3> MainInput::PickDestination(Point pixel)
{
    const CMyPlayer& me = *g_pMyPlayer;
    const Vector3& eye = CGameProc::s_pEng->GetCamera().GetEye();
    // The object is picked first and may react to the click, even if its point is discarded below.
    std::optional<Vector3> object = PickObject(pixel);
    // A roof between the eye and the player is in the way, not the goal.
    if (object && object->y > m_game.GetMoveHeight() + 1.5f * me.GetHeight() &&
        eye.Distance(*object) < eye.Distance(me.GetPosition()))
        object.reset();

    const std::optional<Vector3> ground = PickTerrain(pixel);
    // The object wins where it lies above the ground or where no ground was hit, so one can click
    // onto a bridge. Otherwise the ground counts, which may be empty too.
    return object && IsOnTerrain(*object) && (!ground || object->y > ground->y) ? object : ground;
}

bool MainInput::ClickCharacter(Point pixel)
{
    CLifeEntity* target = g_HotkeyMgr.IsDown(Hotkey::ClickThrough) ? nullptr : PickEntity(pixel);
    if (!target)
        return false;
    HideWindows(while_open::kClosesOnLeaving);

    // This comes before the open gate test, or a player could no longer ask to close an open gate.
    if (g_HotkeyMgr.IsPushed(Hotkey::ContextClick))
        return ContextClick(*target);
    if (IsOpenGate(*target))
    {
        // An open gate is no target: it is deselected, and false lets the click through to the
        // ground behind.
        g_pLifeEntityMgr->SelectTarget(kNoSid);
        return false;
    }
    if (!CanAimAt(*target))
        return false;
    // There is no time limit: a click on the selected target counts as the second, however long
    // ago the first was.
    if (target->GetSID() == g_pLifeEntityMgr->GetTargetSID())
        SecondClick(*target);
    else
        FirstClick(*target);
    return true;
}

bool MainInput::ContextClick(CLifeEntity& target)
{
    const CMyPlayer& me = *g_pMyPlayer;
    g_pLifeEntityMgr->SelectTarget(target.GetSID());
    if (target.IsMyPlayer())
        ShowAtPointer(*g_pUIHandler->GetUIPartyMenuSelf());
    else if (target.IsPlayer())
        ShowAtPointer(*g_pUIHandler->GetUIPartyMenuTarget());
    else if (target.IsNpc() && target.m_iNPCType == NpcType::Gate)
    {
        if (target.m_iCamp != me.m_iCamp)
        {
            g_pLifeEntityMgr->SelectTarget(kNoSid);
            return false;
        }
        // Out of reach or dying, the player gets no question, but the gate stays selected and the
        // click is used up.
        if (MayUseGate(target))
            AskAboutGate(target);
    }
    return true;
}

void MainInput::FirstClick(CLifeEntity& target)
{
    CMyPlayer& me = *g_pMyPlayer;
    // What waits while the player fights on is for the new target.
    if (!me.IsMotionLocked() || !me.m_attack.repeats)
        me.SetClickCommand(ClickCommand::None);
    g_pLifeEntityMgr->SelectTarget(target.GetSID());
    DropInteraction();

    // Having a camp is enough here; whether the target is hostile is not asked.
    if (target.IsNpc() && target.HasCamp() && !me.m_bCombatStance)
        TakeCombatStance();
    AddressOrEndTyping(&target);
}

void MainInput::SecondClick(CLifeEntity& target)
{
    CMyPlayer& me = *g_pMyPlayer;
    const int sid = target.GetSID();
    if (target.GetKind() == EntityKind::Player)
    {
        AddressOrEndTyping(&target);
        // Visiting a shop ends the click. A leaping player, or a target that isn't selling, goes
        // on to the choices below.
        if (!me.IsLeaping() && g_pLifeEntityMgr->GetShopStateOf(sid) == ShopState::Selling)
            return g_pUIHandler->GetUIPersonShop()->VisitPlayer(sid);
    }

    const bool talks = !target.HasCamp() || (GetRelationTo(target) == Relation::Friendly &&
                                             static_cast<int>(target.m_iNPCType) == kTalkingSoldierType);
    // Houses and companions are tested before talking, because one without a camp would otherwise
    // be approached as an NPC.
    if (target.IsHouse())
        WalkUpTo(InteractKind::House, sid, target.GetPosition());
    else if (IsCompanionSid(sid))
        WalkUpTo(InteractKind::Companion, sid, target.GetPosition());
    else if (talks)
        WalkUpTo(InteractKind::Npc, sid, target.GetPosition());
    else
        AttackOrTakeStance();
}

void MainInput::AttackOrTakeStance()
{
    CMyPlayer& me = *g_pMyPlayer;
    // With a last attack at 10 seconds, a click at 11.5 continues the combination and one at 12.5
    // does not set it.
    if (GetElapsedTime() - me.m_attack.lastTime <= kCombinationSeconds)
        me.m_attack.continuesCombo = true;

    if (me.IsMotionLocked())
    {
        // A blow can't be interrupted, so the attack is queued; one that repeats needs no
        // queueing.
        if (!me.m_attack.repeats)
            me.SetClickCommand(ClickCommand::Attack);
        return;
    }

    DropInteraction();
    if (!me.m_bCombatStance)
    {
        // Whoever was just putting the weapon away goes on to strike.
        if (me.GetMotion() == Motion::SheatheWeapon)
            me.SetClickCommand(ClickCommand::Attack);
        TakeCombatStance();
    }
    else if (me.IsReadyForCommand() && !me.m_attack.repeats && !me.AwaitsAnswer())
    {
        // The target may have vanished since it was selected, so the mark is optional; the attack
        // is called either way.
        if (CLifeEntity* target = FindEntity(g_pLifeEntityMgr->GetTargetSID()))
            target->SetSelectMark(true, MarkMode::EnemyAgain);
        me.AttackTarget();
    }
    else if (!me.m_attack.repeats && !me.m_casting.running && (!me.IsBusy() || me.AwaitsAnswer()))
        me.SetClickCommand(ClickCommand::Attack);  // it still reels from a hit, say, or waits for an answer
}
