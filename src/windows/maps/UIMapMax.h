#pragma once

#include "ui/Pending.h"
#include "ui/RowList.h"
#include "windows/maps/ZoneMapWnd.h"
#include "windows/maps/ZoneMonsters.h"

#include <array>

class CJ8UIButton;
class CJ8UIString;
class CJ8UITree;
class CUIItemIcon;
struct UITreeNode;

// A player of the zone, as game masters see one.
struct MapUser
{
    std::string name{};
    int32_t id = 0;
    uint32_t level = 0;
    uint8_t side = 0;  // 1 or 2
    uint8_t weaponClass = 0;
    uint8_t job = 0;
    uint32_t damage = 0;
    uint32_t skillDamage = 0;
    uint32_t defence = 0;
    uint32_t skillDefence = 0;
    Vector2 place{};  // x and z
};

// The large map of the zone: where everybody is, what monsters live there and what they drop. A click sends
// the player there.
class CUIMapMax : public ZoneMapWnd
{
public:
    CUIMapMax();
    ~CUIMapMax() override;

    // When a zone has been loaded.
    void SetWorldSize(float width, float depth);

    // ---- What a game master has asked for (UIMapMaxStaff.cpp)

    void AddUser(const MapUser& user);
    void AddMonsterSpot(Vector2 place);

    void Release() override;
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;

private:
    // Of the trees of monsters and players.
    static constexpr int32_t kHeaderId = 30000;
    static constexpr Color kNodeColor = 0xFFC8C8C8;

    static constexpr size_t kMemberMarkCount = 20;
    static constexpr size_t kDropRowCount = 5;
    static constexpr size_t kUserTextCount = 11;

    struct DropRow
    {
        CJ8UIBase* frame = nullptr;
        CJ8UIString* name = nullptr;
        UIPtr<CUIItemIcon> icon{};
    };

    void BindMonsters();

    void ShowTexts();
    void ChangeOpacity(int by);
    // On the picture, and on nothing that lies over it.
    bool IsOnMap(Point pixel) const;
    bool WalkTo(Point pixel);
    void PlaceMembers();
    void DrawTarget() const;

    // ---- Monsters and what they drop (UIMapMaxMonsters.cpp)

    void ListZoneMonsters();
    // Without a monster, all of them.
    void SelectMonster(std::optional<size_t> index);
    void ForgetMonster();
    void OnMonsterChosen();
    void FillDropRow(int row, std::optional<int> item);
    void ShowAreas();

    // ---- For game masters (UIMapMaxStaff.cpp)

    void BindStaffTools();
    void ResetStaffTools();
    void ShowUserTree(bool users);
    void AskForUsers();
    void AskForSpots(const MonsterKind& monster);
    void ClearUsers();
    void SortByName();
    void SortByLevel();
    void AddUserNode(size_t index);
    void OnUserChosen();
    void ShowUser(const MapUser& user);
    void WarpToUser() const;
    void DrawStaffDots() const;

    std::array<CJ8UIButton*, 3> m_buttons{};
    std::array<CJ8UIString*, 4> m_texts{};
    std::array<CJ8UIBase*, kMemberMarkCount> m_memberMarks{};
    uint8_t m_opacity = 255;
    std::optional<Point> m_target;  // of the last click, from the picture's corner

    CJ8UITree* m_monsterTree = nullptr;
    std::array<CJ8UIBase*, MonsterKind::kMostAreas> m_areas{};
    std::vector<MonsterKind> m_monsters;
    std::optional<size_t> m_monster;

    CJ8UIBase* m_dropPanel = nullptr;
    CJ8UIString* m_noDrops = nullptr;
    std::array<DropRow, kDropRowCount> m_dropRows;
    std::vector<const ItemTableRow*> m_zoneDrops;
    std::vector<const ItemTableRow*> m_drops;  // those shown
    RowList m_dropList;

    bool m_forStaff = false;
    CJ8UIBase* m_staffPanel = nullptr;
    CJ8UIButton* m_byName = nullptr;
    CJ8UIButton* m_byLevel = nullptr;
    CJ8UITree* m_userTree = nullptr;
    UITreeNode* m_userHeader = nullptr;
    CJ8UIBase* m_userPanel = nullptr;
    std::array<CJ8UIString*, kUserTextCount> m_userTexts{};
    bool m_showsUsers = false;  // as dots, in place of monsters
    std::vector<MapUser> m_users;
    std::optional<size_t> m_user;
    std::vector<Vector2> m_spots;  // of the chosen monster
    Pending m_request{1};
};
