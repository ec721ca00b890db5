#pragma once

#include <string_view>

// Tables name a part or a plug in the same column, or put "null" there.

constexpr bool IsPartFile(std::string_view name)
{
    return name.find(".j8cpart") != std::string_view::npos;
}

constexpr bool IsPlugFile(std::string_view name)
{
    return name.find(".j8cplug") != std::string_view::npos;
}
