/*
 * Plays both ends of a running game: one group of methods acts as the server, the other as the
 * person at mouse and keyboard. The server group takes a fresh Visit, changes the scene it refers
 * to and then sends the packet about it, so that server and client agree on who is there. The
 * other group works by real clicks and key presses, and looks at the game's own globals to see
 * what came of them. Time passes only while the client runs, so methods let some frames or seconds
 * go by before they rely on an effect.
 */
#include "tests/journeys/stuck/Player.h"

#include "base/Changed.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "engine/core/J8Eng.h"
#include "net/EntryWait.h"
#include "net/GameSocket.h"
#include "procedures/GameProcCharacterSelect.h"
#include "procedures/GameProcMain.h"
#include "procedures/ProcedureSwitch.h"
#include "sandbox/server/Handlers.h"
#include "sandbox/server/Records.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIManager.h"
#include "ui/UIMsgBox.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WindowTable.h"
#include "world/CurrentZone.h"
#include "world/GameEng.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/movement/GridCell.h"
#include "world/movement/WorldHeight.h"
#include "world/overhead/OverheadLabel.h"
#include "world/player/MyPlayer.h"

namespace never_stuck
{
namespace
{
constexpr stand_in::Place kMeadow{238, 278};  // where nobody is safe
constexpr stand_in::Place kOutOfTheWay{190, 330};

// The first quick slots hold a potion, a cut, a skill for oneself and one that is aimed at the ground.
std::array<uint8_t, 280> QuickSlots()
{
    constexpr uint8_t kItem = 0;
    constexpr uint8_t kSkill = 3;
    // An entry is a byte for the kind, a U16 and an I32, 7 bytes in all. The four entries fill 28
    // of the 280 bytes and the zeros behind them stay.
    stand_in::Body body;
    body.U8(kItem).U16(stand_in::Character::kFirstBagSlot).I32(stand_in::sample_item::kPotion);
    // For skills the U16 is just a running number: 7101 gets 1, 7104 gets 2 and 7105 gets 3.
    for (uint16_t slot = 1; const int32_t skill : {7101, 7104, 7105})
        body.U8(kSkill).U16(slot++).I32(skill);

    std::array<uint8_t, 280> slots{};
    std::ranges::copy(stand_in::ByteSpan(body), slots.begin());
    return slots;
}

// Whoever stood there would be clicked in the newcomer's place.
bool IsTaken(const Vector3& point)
{
    std::set<int> sids;
    g_pLifeEntityMgr->CollectInRange(point, 1, sids);
    return !sids.empty();
}

// Open ground in some direction, that far away.
stand_in::Place PlaceNear(float distance)
{
    const Vector3 me = g_pMyPlayer->GetPosition();
    // Tries 21 directions, at 0, 0.3 and so on up to 6.0, beginning along +z, where the sine is 0
    // and the cosine 1.
    for (float angle = 0; angle < kTwoPi; angle += 0.3f)
    {
        const Vector3 point = me + Vector3{std::sin(angle), 0, std::cos(angle)} * distance;
        // The point half-way has to be walkable too, or the place might lie behind a wall. At a
        // distance of 2.5 that is the cell 1.25 away.
        if (!IsTaken(point) && HasTileFlags(GridCell::Of(point), tile_flag::kWalkable) &&
            HasTileFlags(GridCell::Of((me + point) * 0.5f), tile_flag::kWalkable))
            return {point.x, point.z};
    }
    // With no open ground around, the player's own spot has to do; the caller gets no sign of it.
    return {me.x, me.z};
}
}  // namespace

float Dice::Between(float low, float high)
{
    // Moves in thousandths of the range and never reaches the upper end: from 0 to 10 the results
    // are 0, 0.01 and so on up to 9.99.
    constexpr int kSteps = 1000;
    return low + (high - low) * static_cast<float>(Below(kSteps)) / kSteps;
}

// ---- Messages

void Messages::ShowBox(const std::string& text, BoxStyle style, AnswerCallback onAnswer)
{
    // The text is only noted here; showing it and keeping the callback stay with the base class.
    Add(text);
    GameMessageSink::ShowBox(text, style, std::move(onAnswer));
}

void Messages::AddChatLine(const std::string& text, uint32_t colour)
{
    Add(text);
    GameMessageSink::AddChatLine(text, colour);
}

void Messages::ShowNotice(DisplayKind kind, const std::string& text, uint32_t colour)
{
    Add(text);
    GameMessageSink::ShowNotice(kind, text, colour);
}

void Messages::Add(const std::string& text)
{
    constexpr size_t kKept = 5;
    // A text that repeats the one just before is kept once: A, A, B leaves A, B, while A, B, A
    // leaves all three.
    if (!last.empty() && last.back() == text)
        return;
    last.push_back(text);
    if (last.size() > kKept)
        last.pop_front();
}

stand_in::Character Player::Wanderer()
{
    stand_in::Character character = stand_in::Account::Sample().characters.begin()->second;
    character.place = kMeadow;
    character.money = 100'000;
    character.quickSlots = QuickSlots();
    const stand_in::Character veteran = stand_in::Veteran();
    character.house = veteran.house;
    // Has to follow the copy above, as it changes the place in this character's own house. The
    // veteran must have one, for the optional is not checked.
    character.house->place = kOutOfTheWay;
    character.guild = veteran.guild;
    // Puts the character into the guild's list under the name it plays by.
    character.guild->members.front().name = character.name;
    return character;
}

Player::Player() : client(TestClient::Screen::Counting, {}, Wanderer())
{
    // The sink is a member declared before the client, so it is there when the client starts and
    // still there when the client is taken down.
    g_pMsgMgr->SetSink(&messages);
    // Names are kept and not pointers, so a window that is made anew still counts as usual.
    for (const CJ8UIBase* window : OpenWindows())
        m_usual.insert(NameOfWindow(*window));
}

// ---- The server

uint16_t Player::Bring(stand_in::Figure figure, std::optional<uint16_t> known, float distance)
{
    const uint16_t sid = known ? *known : m_nextGuest++;
    // Whoever has the id must be gone from the client before it is given to somebody else.
    // SendAway lets half a second pass for that.
    SendAway(sid);
    // Nobody appears to a player who is between two zones.
    if (!client.RunUntil([this] { return IsInWorld() && Visit().scene.shown; }, 3))
        return sid;
    // Chosen only after the waiting above, since the player may have moved or changed zones by
    // then.
    figure.home = PlaceNear(distance);
    figure.walk = stand_in::Walk::StandingAt(figure.home);
    const stand_in::Visit visit = Visit();
    // The server's scene gets the figure before the client hears of it, so a request about it
    // finds it there.
    visit.scene.figures[sid] = figure;
    visit.Send(stand_in::Appearance(sid, figure, visit.character.zone));
    client.RunFor(1);
    return sid;
}

void Player::BringSora()
{
    // Her id is fixed, so a second call moves her close to the player again and makes no second
    // Sora.
    Bring({stand_in::Figure::Kind::Player, 54, {}, 12, "Sora"}, stand_in::Scene::kSora);
}

void Player::SendAway(uint16_t sid)
{
    const stand_in::Visit visit = Visit();
    // Only an id that was in the scene is worth a packet, but the half second passes either way.
    if (visit.scene.figures.erase(sid) > 0)
        visit.Send(stand_in::Disappearance(sid));
    client.RunFor(0.5);
}

void Player::AskServer(const stand_in::Body& request)
{
    stand_in::Fields in(request);
    stand_in::Session& session = client.server.Current();
    // Reading the first byte picks the handler, which then reads on from the second. Nothing
    // passes through the client, so it only sees the replies.
    FindHandler(session.GetRole(), in.U8())(client.server, session, in);
    client.Frames(3);
}

void Player::BeServed(int32_t answer)
{
    constexpr uint8_t kAnswer = 2;
    AskServer(stand_in::Body(stand_in::kNpc).U8(kAnswer).I32(answer));
}

bool Player::ComeBack()
{
    constexpr uint8_t kToCharacters = 9;
    const auto isAtList = [] { return CGameProc::s_pProcActive == CGameProc::s_pProcCharacterSelect; };
    const auto isBack = [this] { return IsInWorld() && Visit().scene.shown; };
    (void)client.RunUntil(isBack);  // from another zone
    // The server is asked directly, without the menu, and so it must have the player in a world
    // first.
    AskServer(stand_in::Body(stand_in::kLeave).U8(kToCharacters));
    // The steps run in order and stop at the first that fails, so after a false the player may
    // still stand at the list.
    return client.RunUntil(isAtList, 15) && client.EnterWorld() && client.RunUntil(isBack, 20);
}

bool Player::HasAsked(std::initializer_list<uint8_t> start)
{
    return std::ranges::any_of(client.server.TakeRequests(), [&](const stand_in::Request& request) {
        // The size is compared first, because std::equal would read past the end of a shorter
        // body. Taking the requests empties the log, also of those that don't match.
        return request.body.size() >= start.size() &&
               std::equal(start.begin(), start.end(), request.body.begin());
    });
}

void Player::SendGuestsAway()
{
    for (uint16_t sid = kFirstGuest; sid < m_nextGuest; ++sid)
        if (Visit().scene.figures.contains(sid))
            SendAway(sid);
}

// ---- Eyes

bool Player::IsInWorld() const
{
    return client.IsRunning() && g_bInMainGame && g_EntryWait.IsWorldShown() && !g_bDisconnected &&
           GetSwitchState() == SwitchState::Idle;
}

std::string Player::QuestionThatOutlived()
{
    const Asker* asker = g_pMsgBox->WhoAsks();
    // What others ask counts as no question here, for it may rightly outlast a change of zone.
    const std::string question = asker && !asker->Is(Asker::Others) ? g_pMsgBox->GetText() : "";
    // Both memories are renewed before the return, so the next call compares with this one. A
    // question first seen in the new zone is not old and is not reported for the change; one seen
    // before it is.
    const bool isOld = std::exchange(m_question, question) == question;
    const bool hasLeft = Changed(m_zone, g_pMyPlayer->GetZoneId());
    return asker && (asker->IsHidden() || (hasLeft && isOld)) ? question : "";
}

std::vector<CJ8UIBase*> Player::OpenWindows()
{
    std::vector<CJ8UIBase*> windows;
    for (const WindowRow& row : WindowTable())
    {
        CJ8UIBase* window = row.existing(*g_pUIHandler);
        // A row may have no window yet, and is then passed over.
        if (window && window->IsVisible())
            windows.push_back(window);
    }
    if (CJ8UIBase* bag = g_pUIHandler->GetInventory(); bag->IsVisible())
        windows.push_back(bag);
    if (g_pMsgBox->IsVisible())
        windows.push_back(g_pMsgBox);
    return windows;
}

std::string Player::NameOfWindow(const CJ8UIBase& window)
{
    // Three characters go from the front of the layout's name and four from its end: of twelve,
    // the fourth to the eighth remain. A name needs at least seven.
    for (const WindowRow& row : WindowTable())
        if (row.existing(*g_pUIHandler) == &window)
            return std::string(row.layout.substr(3, row.layout.size() - 7));
    if (&window == g_pMsgBox)
        return "the message box";
    return &window == g_pUIHandler->GetInventory() ? "the bag" : window.GetID();
}

// ---- Hands

bool Player::ClickPoint(const Vector3& point, TestClient::MouseButton button)
{
    CGameEng& engine = *CGameProc::s_pEng;
    const auto headingOf = [](const Vector3& way) { return std::atan2(way.x, way.z); };
    const Vector3 view = engine.GetCamera().GetDirection();
    // Turn takes a difference of angles. With the camera along +z, heading 0, and the point along
    // +x, heading a quarter turn, the camera turns by that quarter.
    engine.Turn(headingOf(point - g_pMyPlayer->GetPosition()) - headingOf(view));
    // The point is projected only after the camera has followed, or the click would go where the
    // point was before.
    client.Frames(2);

    const std::optional<ScreenSpot> spot = ProjectToScreen(point);
    // The camera stays turned even when the point can't be clicked. True only says that a click
    // was made, not what it hit.
    if (!spot || !Rect::At({}, CJ8Eng::GetScreenSize()).Contains(spot->point))
        return false;
    client.Click(spot->point, button);
    return true;
}

bool Player::ClickOn(int sid, TestClient::MouseButton button)
{
    for (const float height : {1.0f, 0.6f, 1.5f})
    {
        // Looked up again for each height, since frames pass during a click and the entity may be
        // gone.
        const CLifeEntity* entity = FindEntity(sid);
        if (entity && ClickPoint(entity->GetPosition() + Vector3{0, height, 0}, button) &&
            g_pLifeEntityMgr->GetTargetSID() == sid)
            return true;
    }
    return false;
}

bool Player::ClickButton(std::string_view id, const CJ8UIBase* within)
{
    const CJ8UIBase* control = TestClient::Find(id, within);
    if (control)
        client.Click(*control);
    return control != nullptr;
}

bool Player::AskSora(int32_t textId)
{
    BringSora();
    const auto isOpen = [] { return g_pUIHandler->IsAnyVisible<CUIPartyMenuTarget>(); };
    // An open menu is the goal, so the result of the click is ignored and up to six are made.
    for (int click = 0; click < 6 && !isOpen(); ++click)
    {
        ClickOn(stand_in::Scene::kSora, TestClient::MouseButton::Right);
        client.RunFor(0.7);
    }
    const CJ8UIBase* menu = g_pUIHandler->IfVisible<CUIPartyMenuTarget>();
    if (!menu)
        return false;
    for (const CJ8UIBase* entry : menu->GetChildren())
        if (const auto* button = dynamic_cast<const CJ8UIButton*>(entry);
            button && button->IsVisible() && button->GetText() == GetUIString(textId))
        {
            client.Click(*button);
            return true;
        }
    // False means that no menu opened, which can happen in play. An open menu without the text is
    // a mistake in the journey itself.
    throw std::logic_error("the menu lacks an entry");
}

void Player::WalkIntoPortal()
{
    stand_in::Visit visit = Visit();
    if (visit.IsDead())
        return;
    const bool inValley = visit.character.zone == stand_in::Scene::kValley;
    // The player is set down ten units before the portal, at 331 for 341 or at 111 for 101, and
    // walks the rest after the click.
    SendTo(visit, inValley ? stand_in::Place{331, 230} : stand_in::Place{111, 128});
    client.RunFor(0.5);
    ClickPoint(OnGround(inValley ? Vector3{341, 0, 230} : Vector3{101, 0, 128}));
    client.RunFor(2);
}

void Player::BringToFront(const CJ8UIBase& window)
{
    constexpr int kStep = 8;
    const Rect region = window.GetRegion();
    const std::vector<CJ8UIBase*> open = OpenWindows();
    const auto isFree = [&](Point point) {
        return std::ranges::none_of(
            open, [&](const CJ8UIBase* other) { return other != &window && other->IsIn(point); });
    };
    // Goes over the window in steps of 8 pixels and clicks the first point that no other open
    // window covers, be it above or below this one. Without such a point nothing is clicked.
    for (int y = region.top + kStep; y < region.bottom; y += kStep)
        for (int x = region.left + kStep; x < region.right; x += kStep)
            if (isFree({x, y}))
                return client.Click({x, y});
}

bool Player::Until(double seconds, const std::function<bool()>& done, const std::function<void()>& act)
{
    constexpr double kPause = 0.7;
    // Acts first and looks afterwards, so act runs once even if all is done already, and has to
    // check for that itself. Six seconds give nine tries of 0.7; the time that act takes is not
    // counted.
    for (double left = seconds; left > 0; left -= kPause)
    {
        act();
        if (client.RunUntil(done, kPause))
            return true;
    }
    return false;
}

void Player::Hold(platform::Key key)
{
    client.KeyDown(key);
    m_held.push_back(key);
}

void Player::LetGo()
{
    // The list is emptied as it is read, so a second call releases nothing twice.
    for (const platform::Key key : std::exchange(m_held, {}))
        client.KeyUp(key);
}

}  // namespace never_stuck
