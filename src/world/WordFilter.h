#pragma once

#include <cstdint>
#include <map>
#include <string_view>

// One character of a banned word, and those that can follow it.
struct CWordFilterNode
{
    bool m_bEnd = false;
    std::map<uint16_t, CWordFilterNode> m_arChildren;
};

// Says in its place that a text holds a banned word.
inline constexpr int32_t kTextBannedWord = 231;

class CWordFilter;
inline CWordFilter* g_pWordFilter = nullptr;

// Tells whether a text that others would see holds a banned word, in any letter case.
class CWordFilter
{
public:
    CWordFilter() { g_pWordFilter = this; }
    ~CWordFilter() { g_pWordFilter = nullptr; }
    CWordFilter(const CWordFilter&) = delete;
    CWordFilter& operator=(const CWordFilter&) = delete;

    void Clear() { m_root = {}; }
    // Adds the words of the installation's list; a missing file is an empty list.
    void LoadFromResource();
    void Insert(std::string_view word);

    // True when the text holds a listed word anywhere.
    bool Check(std::string_view text) const;

private:
    bool Match(std::string_view text) const;

    CWordFilterNode m_root;
};
