#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

struct MessengerFriend
{
    std::string name;
    bool online = false;
    std::string area{};  // "(WORLD@ZONE)", "()" or nothing
};

struct MessengerGroup
{
    int OnlineCount() const;
    // How many of its members are online, or `emptyText` for a group without members.
    std::string CountText(std::string_view emptyText) const;

    std::string name;
    int index = 0;
    bool expanded = false;
    std::map<std::string, MessengerFriend, std::less<>> members{};
};

// A line of the friend list: a group, or one of its members.
struct MessengerRow
{
    bool IsGroup() const { return !member; }

    MessengerGroup* group = nullptr;
    MessengerFriend* member = nullptr;
};

// The player's friends, as the messenger's server has told them. A name that is there already keeps its first
// entry, and beyond kMaxEntries nothing is added.
class FriendGroups
{
public:
    static constexpr size_t kMaxEntries = 4000;
    static constexpr size_t kMaxGroups = 255;

    // The groups that come next are open if they were open before.
    void Clear();
    void AddGroup(std::string_view name, int index);
    // An index of 0 or less means no group. A friend of an unknown group is dropped.
    void AddFriend(std::string_view name, int group);
    // The row of a friend; empty when there is none of that name.
    MessengerRow Find(std::string_view name);

    // What the list shows, from the top.
    std::vector<MessengerRow> ListRows();
    // Of all friends, in collapsed groups too.
    std::vector<std::string> Names() const;
    std::vector<std::string> OnlineNames() const;

    std::map<std::string, MessengerGroup, std::less<>> groups;
    MessengerGroup ungrouped{.expanded = true};  // has a row too, and no name

private:
    template <class Condition>
    std::vector<std::string> NamesOf(Condition condition) const;
    bool WasExpanded(std::string_view name, int index) const;

    std::map<std::string, MessengerGroup, std::less<>> m_before;
    size_t m_count = 0;
};
