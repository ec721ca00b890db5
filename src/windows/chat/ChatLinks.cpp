/*
 * Keeps two forms of the typed line in step: the one shown, with bracketed names, and the one
 * sent, with tags. The tagged form reaches only to the end of the last link; WithTags adds
 * whatever was typed behind it. Every change has to pass through Follow or FollowTyping, which
 * move the links along or drop them.
 */
#include "windows/chat/ChatLinks.h"

#include "windows/chat/ChatTags.h"

#include <algorithm>

namespace
{
constexpr size_t kMaxLinks = 3;
}

void ChatLinks::Clear()
{
    m_tagged.clear();
    m_ends.clear();
}

bool ChatLinks::Append(std::string& line, std::string_view link)
{
    const std::string tagged = WithTags(line);
    if (m_ends.size() == kMaxLinks || tagged.size() + link.size() > kMaxLength ||
        link.find(chat_tags::kItemOpen) == link.npos || link.find(chat_tags::kItemClose) == link.npos)
        return false;

    m_tagged = tagged + std::string(link);
    line += chat_tags::GetLinkName(link);
    m_ends.push_back(line.size());
    m_seen = line;
    return true;
}

// What is put before the first link moves them all. Once they have been edited, or what lies between them,
// they are given up.
void ChatLinks::Follow(std::string_view line)
{
    m_seen = line;
    const auto fits = [&] { return line.starts_with(chat_tags::StripItemTags(m_tagged)); };
    if (fits())
        return;
    const size_t before = m_tagged.find(chat_tags::kItemOpen);
    const size_t now = line.find(chat_tags::StripItemTags(m_tagged.substr(before)));
    if (now != line.npos)
    {
        // With a link at the very start that ends at 7, typing three bytes before it makes before
        // 0 and now 3, so the end moves to 10.
        m_tagged.replace(0, before, line, 0, now);
        for (size_t& end : m_ends)
            end = end - before + now;
    }
    if (!fits())
        Clear();
}

std::string ChatLinks::FollowTyping(std::string_view line)
{
    constexpr size_t kLongestCharacter = 2;
    // A character takes up to two bytes, so a line shorter by one or two counts as one deletion.
    // It takes the link along only if the link ended exactly where the line did.
    const bool cutsLink = !line.empty() && line.size() < m_seen.size() && m_seen.starts_with(line) &&
                          line.size() + kLongestCharacter >= m_seen.size() && !m_ends.empty() &&
                          m_ends.back() == m_seen.size();
    std::string now = cutsLink ? RemoveLast() : std::string(line);
    if (now != m_seen)
        Follow(now);
    return now;
}

std::string ChatLinks::RemoveLast()
{
    // Needs at least one link. Text between the last two links stays in the returned line, but
    // leaves m_tagged.
    m_tagged.erase(m_tagged.rfind(chat_tags::kItemOpen));
    std::string line = chat_tags::StripItemTags(m_tagged);
    m_ends.pop_back();
    if (m_ends.empty())
        Clear();
    else
        // What has been typed behind the link before it belongs to none.
        m_tagged.erase(m_tagged.rfind(chat_tags::kItemClose) + chat_tags::kItemClose.size());
    return line;
}

std::string ChatLinks::WithTags(std::string_view line)
{
    Follow(line);
    return m_tagged + std::string(line.substr(m_ends.empty() ? 0 : std::min(m_ends.back(), line.size())));
}

size_t ChatLinks::AddedLength() const
{
    return m_tagged.size() - chat_tags::StripItemTags(m_tagged).size();
}
