/*
 * Finds banned words by walking a tree that has one level per character. LoadFromResource splits
 * the list and hands each entry to Insert, which folds it to lower case and marks its last node.
 * Check folds the text likewise and lets Match walk the tree from each character in turn.
 */
#include "world/WordFilter.h"

#include "base/CodePage.h"
#include "platform/Files.h"
#include "ui/TextWrap.h"

namespace
{
constexpr std::string_view kListFile = "Data\\BannedWords.qfw";
constexpr std::string_view kLineBreak = "\r\n";
constexpr size_t kMaxWordBytes = 255;

// Takes the first character off the text.
uint16_t TakeChar(std::string_view& text)
{
    uint16_t character = static_cast<uint8_t>(text[0]);
    // The bytes 0xB0 0xA1 become the single key 0xB0A1.
    if (cp949::CharSize(text) == 2)
        character = static_cast<uint16_t>(character << 8 | static_cast<uint8_t>(text[1]));
    text.remove_prefix(cp949::CharSize(text));
    return character;
}
}  // namespace

void CWordFilter::LoadFromResource()
{
    const std::string list = platform::ReadTextFile(kListFile).value_or("");
    for (const std::string_view entry : SplitText(list, ";"))
    {
        std::string word(entry);
        // An entry that starts on a new line carries the break in front, so "\r\nabc" is listed as
        // "abc".
        if (const size_t lineBreak = word.find(kLineBreak); lineBreak != word.npos)
            word.erase(lineBreak, kLineBreak.size());
        Insert(word);
    }
}

void CWordFilter::Insert(std::string_view word)
{
    const std::string folded = cp949::ToLower(word.substr(0, kMaxWordBytes));
    CWordFilterNode* node = &m_root;
    for (std::string_view rest = folded; !rest.empty();)
        node = &node->m_arChildren[TakeChar(rest)];
    // An empty entry marks the root, whose mark Match never reads.
    node->m_bEnd = true;
}

bool CWordFilter::Match(std::string_view text) const
{
    for (const CWordFilterNode* node = &m_root; !text.empty();)
    {
        const auto child = node->m_arChildren.find(TakeChar(text));
        if (child == node->m_arChildren.end())
            return false;
        node = &child->second;
        // The shortest listed word decides: with "ab" listed, "abx" matches at its second
        // character.
        if (node->m_bEnd)
            return true;
    }
    return false;
}

bool CWordFilter::Check(std::string_view text) const
{
    const std::string folded = cp949::ToLower(text);
    for (std::string_view rest = folded; !rest.empty(); TakeChar(rest))
    {
        if (Match(rest))
            return true;
    }
    return false;
}
