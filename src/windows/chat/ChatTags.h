#pragma once

#include "base/Color.h"
#include "world/items/ItemInstance.h"

#include <optional>
#include <string>
#include <string_view>

struct ItemTableRow;

// The two tags of a chat text: "<name>sender</name>" at its start, and any number of
// "<item>id,colour,level,30 options,count,[name]</item>". Other players write these, so nothing in them
// is trusted.
namespace chat_tags
{
inline constexpr std::string_view kNameOpen = "<name>";
inline constexpr std::string_view kNameClose = "</name>";
inline constexpr std::string_view kItemOpen = "<item>";
inline constexpr std::string_view kItemClose = "</item>";

std::string WithSender(std::string_view name, std::string_view text);
// Takes the name tag out of the text and gives the name; nothing without a whole tag.
std::optional<std::string> TakeSender(std::string& text);

// From the first "[" to the "]" after it; empty when either is missing.
std::string_view GetBracketText(std::string_view text);
// The bracketed name in an item link, which may have brackets itself; empty without one.
std::string_view GetLinkName(std::string_view link);
// The text with each item link as its bracketed name. An unclosed link leaves nothing at all.
std::string StripItemTags(std::string_view text);
// The same, and without the sender.
std::string StripTags(std::string_view text);

struct TextAndLink
{
    std::string_view text;
    ItemInstance item{};  // its id is 0 when no link follows
};

// Takes the text up to the end of its first link off the front. An unclosed link takes the rest with it.
TextAndLink SplitItemLink(std::string_view& rest);

// "[appraisal name]".
std::string GetLinkText(const ItemInstance& item, const ItemTableRow& row);
// `gradeColour` holds unless the item is rare or has to do with appraisal.
Color GetLinkColor(const ItemInstance& item, const ItemTableRow& row, Color gradeColour);
}  // namespace chat_tags
