// What game masters see: the players of the zone, and where the monsters of a kind stand.
#include "windows/maps/UIMapMax.h"

#include "base/CodePage.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "engine/core/ScreenDraw.h"
#include "ui/ChildBinder.h"
#include "ui/J8UITree.h"
#include "windows/chat/ChatMgr.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemRules.h"

#include <fmt/format.h>

namespace
{
// Indexed by side - 1, so side 1 has text 249 and side 2 has 250.
constexpr int32_t kTextSides[] = {249, 250};

constexpr Color kSpotColor = 0x7D0A0AF0;
constexpr Color kFirstSideColor = 0xFF0A0AF0;
constexpr Color kOtherSideColor = 0xFFF00A0A;
constexpr Color kChosenColor = 0xFF00FF00;
constexpr float kSpotSize = 5;
constexpr float kUserSize = 8;
constexpr float kChosenSize = 10;

// The requests for players and spots and the warp all go out as chat commands.
void SendStaffCommand(const std::string& text)
{
    g_pUIHandler->GetChatMgr()->SendChat(ChatMode::Command, text);
}
}  // namespace

// Needs m_monsterTree, so BindMonsters comes first. In the tree of players a left press shows the
// player's details and a right press warps to the player.
void CUIMapMax::BindStaffTools()
{
    const ChildBinder bind(*this, "CUIMapMax");
    const ChildBinder optional = bind.Optional();
    m_userTree = bind.Get<CJ8UITree>("tree_info_0")
                     .On(UIMessage::TreeLeftPress, [this] { OnUserChosen(); })
                     .On(UIMessage::TreeRightPress, [this] { WarpToUser(); })
                     .Hide();
    m_userTree->SetNewNodesExpanded(true);
    const auto top = optional.Control("image_top").Hide();
    const auto middle = optional.Control("image_middle").Hide();
    const auto bottom = optional.Control("image_bottom").Hide();
    // Both trees build their rows from the same three pictures.
    for (CJ8UITree* tree : {m_monsterTree, m_userTree})
        tree->BuildRows(top, middle, bottom);

    m_staffPanel = optional.Control("GMUI").Hide();
    const auto buttons = optional.Within(*m_staffPanel).Buttons<4>("Button_%d");
    Listen(*buttons[0], UIMessage::Click, [this] {
        m_showsUsers = false;
        ForgetMonster();
        ShowUserTree(false);
    });
    // The old choice is dropped before asking, and the tree is already in view when the players
    // arrive one by one through AddUser.
    Listen(*buttons[1], UIMessage::Click, [this] {
        m_showsUsers = true;
        m_user.reset();
        ShowUserTree(true);
        AskForUsers();
    });
    m_byName = buttons[2];
    m_byLevel = buttons[3];
    Listen(*m_byName, UIMessage::Click, [this] { SortByName(); });
    Listen(*m_byLevel, UIMessage::Click, [this] { SortByLevel(); });

    m_userPanel = optional.Control("user_info").Hide();
    m_userTexts = bind.Within(*m_userPanel).Texts<kUserTextCount>("sz_user_%d");
}

// Returns to the tree of monsters with no players and no spots. m_forStaff must be set by then, as
// it decides whether the panel shows.
void CUIMapMax::ResetStaffTools()
{
    m_staffPanel->SetVisible(m_forStaff);
    m_showsUsers = false;
    m_spots.clear();
    ClearUsers();
    m_userTree->ResetScroll();
    ShowUserTree(false);
}

void CUIMapMax::ShowUserTree(bool users)
{
    m_userTree->SetVisible(users);
    m_monsterTree->SetVisible(!users);
}

// m_user is an index into m_users and m_userHeader points at a node of the tree, so neither may
// outlive what is cleared here. AddUserNode makes a new header when it finds none.
void CUIMapMax::ClearUsers()
{
    m_users.clear();
    m_user.reset();
    m_userPanel->SetVisible(false);
    m_userTree->Clear();
    m_userHeader = nullptr;
}

// ---- Asking the server

void CUIMapMax::AskForUsers()
{
    // If the request can't begin, the list stays as it is, since no answer would come to fill it
    // again.
    if (!m_request.Begin())
        return;
    ClearUsers();
    SendStaffCommand("/distribution 0");
}

// The old spots go only once the request has begun. The new ones come in through AddMonsterSpot.
void CUIMapMax::AskForSpots(const MonsterKind& monster)
{
    if (!m_request.Begin())
        return;
    m_spots.clear();
    SendStaffCommand(fmt::format("/distribution 1 {}", monster.npcId));
}

void CUIMapMax::AddMonsterSpot(Vector2 place)
{
    // A spot doesn't say whose it is. It counts for the chosen monster, and without one it is
    // dropped.
    if (!m_monster)
        return;

    m_spots.push_back(place);
    const MonsterKind& monster = m_monsters[*m_monster];
    // The count takes the place of the level: the third spot of a kind with a total of 8 makes it
    // "Name( 3 / 8 )". The nodes aren't sorted again, so the line stays where it is while the
    // number grows.
    if (UITreeNode* node = m_monsterTree->FindItem(static_cast<int32_t>(*m_monster)))
        node->text = fmt::format("{}( {} / {} )", monster.name, m_spots.size(), monster.total);
    m_monsterTree->RefreshRows();
}

// AddUserNode has to come before the sort, because it makes the header if this is the first
// player. m_users stays in order of arrival, and only the nodes are sorted.
void CUIMapMax::AddUser(const MapUser& user)
{
    m_users.push_back(user);
    AddUserNode(m_users.size() - 1);
    std::ranges::sort(m_userHeader->children, {}, &UITreeNode::text);
    m_userTree->RefreshRows();
}

// ---- The list of players

void CUIMapMax::AddUserNode(size_t index)
{
    if (!m_userHeader)
        m_userHeader = &m_userTree->AddNode(nullptr, "", kHeaderId);
    // The literal is UTF-8 and is turned into code page 949 for the tree. The number is that of
    // all players, whichever one is being added.
    m_userHeader->text = cp949::FromUtf8(fmt::format("접속 : {}명", m_users.size()));
    const MapUser& user = m_users[index];
    // The id is the index into m_users, so a change in the order of m_users calls for new nodes.
    m_userTree->AddNode(m_userHeader, fmt::format("{}(Lv.{})", user.name, user.level),
                        static_cast<int32_t>(index), kNodeColor);
}

// With the button down the names run backwards. With it up the list is asked for anew, and AddUser
// sorts it forwards as it comes in.
void CUIMapMax::SortByName()
{
    m_showsUsers = true;
    m_user.reset();
    if (!m_userHeader)
        return;
    if (m_byName->GetState() != UIState::Down)
        return AskForUsers();

    // Only one of the two orders can hold, so the other button is let go.
    if (m_byLevel->GetState() == UIState::Down)
        m_byLevel->SetState(UIState::Normal);
    // Moves nodes only, so their ids still fit m_users.
    std::ranges::sort(m_userHeader->children, std::greater(), &UITreeNode::text);
    m_userTree->RefreshRows();
}

// Unlike SortByName this reorders m_users itself. The old indices no longer hold, so m_user is
// reset and the tree is built again.
void CUIMapMax::SortByLevel()
{
    m_showsUsers = true;
    m_user.reset();
    if (!m_userHeader)
        return;

    if (m_byLevel->GetState() == UIState::Down)
    {
        if (m_byName->GetState() == UIState::Down)
            m_byName->SetState(UIState::Normal);
        // The highest level comes first, and players of equal level keep their order. Letting the
        // button go turns the list round: 50, 40, 30 becomes 30, 40, 50.
        std::ranges::stable_sort(m_users, std::greater(), &MapUser::level);
    }
    else
        std::ranges::reverse(m_users);

    m_userTree->Clear();
    // The node went with Clear, and AddUserNode would otherwise write to it.
    m_userHeader = nullptr;
    for (size_t i = 0; i < m_users.size(); ++i)
        AddUserNode(i);
    m_userTree->RefreshRows();
}

void CUIMapMax::OnUserChosen()
{
    const UITreeNode* node = m_userTree->GetSelectedNode();
    // Without a node the index is one past the last player, which the check below turns away. The
    // header's 30000 fails it too when there are fewer players than that.
    const size_t index = node ? static_cast<size_t>(node->id) : m_users.size();
    if (!m_forStaff || index >= m_users.size())
        return;
    m_user = index;
    ShowUser(m_users[index]);
}

// Goes by the node selected in the tree, not by m_user. The y of a place is the z of the world,
// and both numbers are sent whole.
void CUIMapMax::WarpToUser() const
{
    const UITreeNode* node = m_userTree->GetSelectedNode();
    const size_t index = node ? static_cast<size_t>(node->id) : m_users.size();
    if (index < m_users.size())
        SendStaffCommand(
            fmt::format("/warp {} {}", ToInt(m_users[index].place.x), ToInt(m_users[index].place.y)));
}

void CUIMapMax::ShowUser(const MapUser& user)
{
    const auto show = [this](size_t line, const std::string& text) { m_userTexts[line]->SetString(text); };
    show(0, fmt::format("DBID : {}", user.id));
    show(1, user.name);
    show(2, fmt::format("Level : {}", user.level));
    show(3, fmt::format("X : {:.1f}\t\tY : {:.1f}", user.place.x, user.place.y));
    // Only these two sides have a text. Others would index outside kTextSides.
    if (user.side == 1 || user.side == 2)
        show(4, GetUIString(kTextSides[user.side - 1]));
    if (const std::string& text = GetTableString(ClassReqToTextId(user.weaponClass)); !text.empty())
        show(5, text);
    show(6, CMsgMgr::GetClassName(user.job));
    show(7, fmt::format("Dmg : {}", user.damage));
    show(8, fmt::format("Def : {}", user.defence));
    show(9, fmt::format("SkillDmg : {}", user.skillDamage));
    show(10, fmt::format("SkillDef : {}", user.skillDefence));
    m_userPanel->SetParent(this);  // in front of the marks
    m_userPanel->SetVisible(true);
}

// ---- Dots

void CUIMapMax::DrawStaffDots() const
{
    const auto dot = [this](Vector2 place, Color color) {
        const Vector2 pixel = WorldToMap(place.x, place.y);
        return gfx::ScreenVertex{.x = pixel.x, .y = pixel.y, .color = color};
    };

    std::vector<gfx::ScreenVertex> dots;
    if (!m_showsUsers)
    {
        for (const Vector2 place : m_spots)
            dots.push_back(dot(place, kSpotColor));
        return DrawScreenPoints(dots, kSpotSize);
    }
    // While no player is chosen, m_user is empty and equals no index, so all of them get a dot
    // here.
    for (size_t i = 0; i < m_users.size(); ++i)
        if (i != m_user)
            dots.push_back(dot(m_users[i].place, m_users[i].side == 1 ? kFirstSideColor : kOtherSideColor));
    // The chosen player comes last and alone, because each call draws points of one size and the
    // bigger dot has to lie on top.
    DrawScreenPoints(dots, kUserSize);
    if (m_user)
        DrawScreenPoints(std::array{dot(m_users[*m_user].place, kChosenColor)}, kChosenSize);
}
