#pragma once

#include <string>
#include <string_view>
#include <vector>

// The item links in the line that the player types. The line shows each as its bracketed name; their tags are
// kept here for sending. What is sent is always what the player sees, so links that have been edited are
// given up, and remain as plain text.
class ChatLinks
{
public:
    // Of the line, in bytes. What is sent is no longer, or it would be cut, perhaps inside a tag.
    static constexpr size_t kMaxLength = 400;

    void Clear();
    // Puts a link at the end of the line. False when there is no room, or it is none.
    bool Append(std::string& line, std::string_view link);
    // To be told of each change of the line.
    void Follow(std::string_view line);
    // The same for what the player does at its end. Deleting the last character of a link deletes all of it:
    // gives the line as it is then.
    std::string FollowTyping(std::string_view line);

    // The whole line with its links as tags.
    std::string WithTags(std::string_view line);
    // How much longer that is than the line.
    size_t AddedLength() const;

private:
    // Gives the line up to there.
    std::string RemoveLast();

    std::string m_tagged;        // the line up to the end of its last link, with the links as tags
    std::vector<size_t> m_ends;  // of the links, in the line as it is shown
    std::string m_seen;          // the line as it was last told
};
