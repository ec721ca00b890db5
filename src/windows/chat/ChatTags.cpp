/*
 * Reads and writes the sender and item tags inside a chat text. One search splits a text into what
 * stands before, in and after a tag, and the stripping, splitting and parsing functions are built
 * on its result. Most of them work with views into the caller's text, so that text must outlive
 * what they return. Names and colours for a link come from the parsed item together with its table
 * row and its appraisal.
 */
#include "windows/chat/ChatTags.h"

#include "base/Text.h"
#include "data/TableMgr.h"
#include "ui/TextWrap.h"
#include "world/items/ItemRules.h"

#include <fmt/format.h>

namespace chat_tags
{
namespace
{
constexpr size_t kNone = std::string_view::npos;

// The views point into the searched text. Opened without closed marks a tag whose end is missing;
// then body and after are empty.
struct Tag
{
    std::string_view before;
    std::string_view body{};
    std::string_view after{};
    bool opened = false;
    bool closed = false;
};

Tag FindTag(std::string_view text, std::string_view open, std::string_view close)
{
    const size_t start = text.find(open);
    if (start == kNone)
        return {.before = text};

    // The closing tag is looked for behind the opening one, so a stray one earlier does not count.
    // "a<item>b</item>c" gives before "a", body "b" and after "c".
    const std::string_view rest = text.substr(start + open.size());
    const size_t end = rest.find(close);
    if (end == kNone)
        return {.before = text.substr(0, start), .opened = true};
    return {text.substr(0, start), rest.substr(0, end), rest.substr(end + close.size()), true, true};
}

// Anywhere but at the start it is somebody's text, and not who speaks.
Tag FindSender(std::string_view text)
{
    return text.starts_with(kNameOpen) ? FindTag(text, kNameOpen, kNameClose) : Tag{.before = text};
}

ItemInstance ParseLinkBody(std::string_view body)
{
    // Each call takes the next field off the front, so the calls below must keep the order of the
    // fields. A field that is missing or no number counts as 0.
    const auto next = [&body] { return ParseNumber<int32_t>(TakeField(body, ',')).value_or(0); };

    ItemInstance item;
    item.itemId = next();
    next();  // the sender's idea of the colour
    item.grade = static_cast<uint8_t>(next());
    // The casts keep the low bits of a value that is too large: 300 becomes 44 in a byte.
    for (uint8_t& option : item.options)
        option = static_cast<uint8_t>(next());
    item.count = static_cast<uint16_t>(next());
    return item;
}

const ItemJudgementRow* FindAppraisal(const ItemInstance& item)
{
    // Null means either that the item is not appraised or that its key has no row, so callers must
    // test for it.
    int32_t key = 0;
    const bool appraised = GetItemJudgeState(item, &key) == JudgeState::Appraised;
    return appraised ? g_pTableMgr->itemJudgements.Find(key) : nullptr;
}
}  // namespace

// After a line break, a text could pass for somebody else's line.
std::string WithSender(std::string_view name, std::string_view text)
{
    return fmt::format("{}{}{}{}", kNameOpen, name, kNameClose, OnOneLine(std::string(text)));
}

std::optional<std::string> TakeSender(std::string& text)
{
    const Tag sender = FindSender(text);
    if (!sender.closed)
        return std::nullopt;

    // The name is copied before the text is replaced, because the sender's views point into that
    // text.
    std::string name(sender.body);
    text = std::string(sender.after);
    return name;
}

std::string_view GetBracketText(std::string_view text)
{
    const Tag tag = FindTag(text, "[", "]");
    // The length of what stands before is also the position of "[", and 2 adds the brackets: in
    // "ab[cd]e" this takes 4 bytes from 2, "[cd]".
    return tag.closed ? text.substr(tag.before.size(), tag.body.size() + 2) : std::string_view();
}

std::string_view GetLinkName(std::string_view link)
{
    // Without "[" the name starts at the end and is empty. Without "]" rfind gives npos, and
    // adding 1 wraps to 0, which is empty too.
    const size_t start = std::min(link.find('['), link.size());
    const std::string_view name = link.substr(start);
    return name.substr(0, name.rfind(']') + 1);
}

std::string StripItemTags(std::string_view text)
{
    std::string shown;
    while (!text.empty())
    {
        const Tag link = FindTag(text, kItemOpen, kItemClose);
        // What earlier passes have collected is dropped as well.
        if (link.opened && !link.closed)
            return {};
        shown.append(link.before).append(GetLinkName(link.body));
        // With no link left, before was the whole text and after is empty, which ends the loop.
        text = link.after;
    }
    return shown;
}

std::string StripTags(std::string_view text)
{
    const Tag sender = FindSender(text);
    // A name tag that is opened but not closed has an empty after, so nothing of the text is
    // shown.
    return StripItemTags(sender.opened ? sender.after : text);
}

TextAndLink SplitItemLink(std::string_view& rest)
{
    const Tag link = FindTag(rest, kItemOpen, kItemClose);
    rest = link.after;
    return {link.before, link.closed ? ParseLinkBody(link.body) : ItemInstance{}};
}

std::string GetLinkText(const ItemInstance& item, const ItemTableRow& row)
{
    const ItemJudgementRow* appraisal = FindAppraisal(item);
    return "[" + (appraisal ? appraisal->judgePrefix + " " : "") + row.name + "]";
}

Color GetLinkColor(const ItemInstance& item, const ItemTableRow& row, Color gradeColour)
{
    // The order decides: a rare item keeps this colour whatever its appraisal state.
    if (row.nameGrade == item_grade::kRare)
        return 0xFFFD7FBE;
    if (GetItemJudgeState(item) == JudgeState::Unappraised)
        return 0xFFFE6464;

    const ItemJudgementRow* appraisal = FindAppraisal(item);
    if (!appraisal)
        return gradeColour;
    if (appraisal->judgeColour == item_grade::kFine)
        return 0xFF00FF00;
    return appraisal->judgeColour == item_grade::kSuperior ? 0xFFFFFF00 : 0xFFFF90BE;
}

}  // namespace chat_tags
