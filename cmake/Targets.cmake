# Sets `result` to every source file under the given folders.
function(find_sources result)
    list(TRANSFORM ARGN APPEND /*.cpp OUTPUT_VARIABLE patterns)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${patterns})
    set(${result} ${sources} PARENT_SCOPE)
endfunction()

set(COMMON_HEADERS
    <algorithm> <array> <cmath> <cstdint> <cstring> <deque> <functional> <list> <map> <memory> <numeric>
    <optional> <set> <span> <string> <string_view> <unordered_map> <unordered_set> <utility> <variant>
    <vector> <fmt/format.h>)

# A target whose only job is to own a precompiled header that others reuse.
function(add_precompiled_header name)
    file(CONFIGURE OUTPUT ${name}.cpp CONTENT "")
    add_library(${name} OBJECT ${CMAKE_CURRENT_BINARY_DIR}/${name}.cpp)
    target_link_libraries(${name} PUBLIC fmt::fmt)
    target_precompile_headers(${name} PRIVATE ${COMMON_HEADERS} ${ARGN})
    # What ccache takes for the precompiled header's contents.
    file(CONFIGURE OUTPUT CMakeFiles/${name}.dir/cmake_pch.hxx.pch.sum CONTENT ${name})
endfunction()

# One row of the architecture. It links only the row below it.
function(add_layer name)
    cmake_parse_arguments(PARSE_ARGV 1 layer "" "ON;HEADERS" "FOLDERS;USES")
    if(NOT layer_HEADERS)
        set(layer_HEADERS common_headers)
    endif()
    find_sources(sources ${layer_FOLDERS})
    list(FILTER sources EXCLUDE REGEX "/app/Main\\.cpp$")
    add_library(${name} STATIC ${sources} ${CMAKE_CURRENT_BINARY_DIR}/common_headers.cpp)
    target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src)
    target_link_libraries(${name} PUBLIC ${layer_ON} PRIVATE ${layer_USES})
    target_precompile_headers(${name} REUSE_FROM ${layer_HEADERS})
endfunction()
