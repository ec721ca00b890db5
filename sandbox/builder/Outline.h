#pragma once

#include "base/Color.h"
#include "base/Math.h"
#include "sandbox/builder/Build.h"

#include <map>
#include <set>
#include <vector>

// The text form of the sample's sources; docs/sandbox.md describes it. One line is one node:
//
//     keyword argument "another argument" option=value +flag
//         an indented line is a child
//
// `include`, `set`, `for` and `define` are expanded while reading, so a step never sees them.
// Every getter throws a BuildError that names the file and line.
class Node
{
public:
    std::string keyword;
    std::vector<std::string> arguments;
    std::map<std::string, std::string, std::less<>> options;
    std::vector<Node> children;
    std::string place;  // "file:line"

    [[noreturn]] void Fail(std::string_view problem) const;

    const std::string& Argument(size_t index) const;
    std::string Argument(size_t index, std::string_view fallback) const;
    float Number(size_t index) const;
    int Int(size_t index) const;
    Vector3 Vector(size_t firstIndex) const;

    bool Has(std::string_view option) const;
    std::string Text(std::string_view option, std::string_view fallback = {}) const;
    float Number(std::string_view option, float fallback) const;
    int Int(std::string_view option, int fallback) const;
    // A size or a step, which nothing can be divided into when it is 0.
    float Above0(std::string_view option, float fallback) const;
    // Comma-separated. With a `count`, there must be that many, or one that stands for all.
    std::vector<float> Numbers(std::string_view option, size_t count = 0) const;
    Vector3 Vector(std::string_view option, Vector3 fallback) const;
    // #rrggbb or #aarrggbb.
    Color GetColor(std::string_view option, Color fallback) const;
    std::vector<Color> Colors(std::string_view option) const;
    // The position of the option's value among `names`; 0 when the option is absent.
    int Choice(std::string_view option, std::initializer_list<std::string_view> names) const;

    float ParseNumber(std::string_view text) const;
    Color ParseColor(std::string_view text) const;

    // Call when the node has been built: an option that nobody asked for, here or below, is a misspelling.
    void RejectUnusedOptions() const;

private:
    const std::string* Find(std::string_view option) const;

    mutable std::set<std::string, std::less<>> m_asked;
};

std::vector<Node> ReadOutline(const std::filesystem::path& file);
// The top-level nodes of all the step's files with this extension.
std::vector<Node> ReadOutlines(const Build& build, std::string_view extension);

std::vector<std::string> Split(std::string_view text, char separator);
