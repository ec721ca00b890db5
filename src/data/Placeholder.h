#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

// Puts the value in place of the text's first "[ ]", or else its first "[]". False, and no change, without
// one.
bool FillPlaceholder(std::string& text, std::string_view value);

// Fills the "[ ]" marks from left to right, and then the "[]" marks. A mark within a value stays as it is,
// and so do marks for which there is no value.
std::string FillPlaceholders(std::string text, std::initializer_list<std::string_view> values);

// Puts each value after a "[" of the text, from left to right. A bracket within a value does not count.
// Without enough brackets the other values are left out.
std::string FillAfterBrackets(std::string text, std::initializer_list<std::string_view> values);
