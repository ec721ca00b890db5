/*
 * Holds the friend list as a map of named groups plus one nameless group for friends without any.
 * Groups must be added before their friends, since a friend refers to his group by index and is
 * dropped if it is unknown. Clear sets the old groups aside so that AddGroup can restore which
 * were open when the server's lists come again. The rows handed out point into these maps and are
 * void after Clear.
 */
#include "windows/messenger/FriendGroups.h"

#include <fmt/format.h>

int MessengerGroup::OnlineCount() const
{
    return static_cast<int>(
        std::ranges::count_if(members, [](const auto& entry) { return entry.second.online; }));
}

std::string MessengerGroup::CountText(std::string_view emptyText) const
{
    return members.empty() ? fmt::format("({})", emptyText)
                           : fmt::format("({}/{})", OnlineCount(), members.size());
}

void FriendGroups::Clear()
{
    // The server's lists are often cleared twice before new groups come, once on a failure and
    // again on arrival. The second time there are no groups, and m_before must keep what the first
    // has saved.
    if (!groups.empty())
        m_before = std::exchange(groups, {});
    ungrouped.members.clear();
    m_count = 0;
}

void FriendGroups::AddGroup(std::string_view name, int index)
{
    // Groups and friends count towards the same limit. The count rises only if the name was new,
    // so a repeated group changes nothing.
    if (m_count < kMaxEntries && groups.size() < kMaxGroups &&
        groups
            .try_emplace(std::string(name), MessengerGroup{.name = std::string(name),
                                                           .index = index,
                                                           .expanded = WasExpanded(name, index)})
            .second)
        ++m_count;
}

// A renamed group still has its index.
bool FriendGroups::WasExpanded(std::string_view name, int index) const
{
    // The name decides first, and the index only if no old group had that name: an open group 3
    // renamed from A to B is found by its 3 and stays open.
    auto old = m_before.find(name);
    if (old == m_before.end())
        old = std::ranges::find(m_before, index, [](const auto& entry) { return entry.second.index; });
    return old != m_before.end() && old->second.expanded;
}

void FriendGroups::AddFriend(std::string_view name, int group)
{
    if (m_count >= kMaxEntries)
        return;
    // The map is sorted by name, so an index needs a search through it. For an index of 0 or less
    // the result is not used, and it may be the end.
    const auto found = std::ranges::find(groups, group, [](const auto& entry) { return entry.second.index; });
    if (group > 0 && found == groups.end())
        return;
    auto& members = group > 0 ? found->second.members : ungrouped.members;
    if (members.try_emplace(std::string(name), MessengerFriend{std::string(name)}).second)
        ++m_count;
}

MessengerRow FriendGroups::Find(std::string_view name)
{
    const auto in = [&](MessengerGroup& group) {
        const auto member = group.members.find(name);
        return member == group.members.end() ? MessengerRow{} : MessengerRow{&group, &member->second};
    };
    // Friends without a group are looked through first, then the groups by name, so the first
    // match wins if a name stands in two of them.
    MessengerRow found = in(ungrouped);
    for (auto group = groups.begin(); !found.member && group != groups.end(); ++group)
        found = in(group->second);
    return found;
}

std::vector<MessengerRow> FriendGroups::ListRows()
{
    std::vector<MessengerRow> rows;
    const auto add = [&](MessengerGroup& group) {
        rows.push_back({&group});
        if (group.expanded)
            for (auto& [name, member] : group.members)
                rows.push_back({&group, &member});
    };
    // The nameless group is left out when it is empty, unless there are no groups at all; the list
    // thus has at least one row.
    if (!ungrouped.members.empty() || groups.empty())
        add(ungrouped);
    for (auto& [name, group] : groups)
        add(group);
    return rows;
}

template <class Condition>
std::vector<std::string> FriendGroups::NamesOf(Condition condition) const
{
    std::vector<std::string> names;
    const auto add = [&](const MessengerGroup& group) {
        for (const auto& [name, member] : group.members)
            if (condition(member))
                names.push_back(name);
    };
    add(ungrouped);
    for (const auto& [name, group] : groups)
        add(group);
    return names;
}

std::vector<std::string> FriendGroups::Names() const
{
    return NamesOf([](const MessengerFriend&) { return true; });
}

std::vector<std::string> FriendGroups::OnlineNames() const
{
    return NamesOf([](const MessengerFriend& member) { return member.online; });
}
