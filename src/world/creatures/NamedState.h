#pragma once

#include <functional>
#include <string_view>

// One state of a creature's behaviour. The creature owns it; a step that is left empty does nothing.
struct CNamedState
{
    using Step = std::function<void()>;

    std::string_view name;  // a literal
    Step enter = {};
    Step update = {};
    Step leave = {};
};
