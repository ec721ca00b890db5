#pragma once

#include "base/Bytes.h"
#include "base/Color.h"
#include "base/Geometry.h"
#include "ui/J8UIButton.h"

#include <string>
#include <vector>

// A layout record put together in code, for tests that need no file.
struct TestLayout
{
    UIType type = UIType::Base;
    std::string id{};
    Rect region{};
    Rect dragRect{};
    uint32_t style = 0;
    int subRole = 0;
    std::string tooltip{};
    std::string showSound{};
    std::vector<TestLayout> children{};
    Bytes ownFields{};

    static TestLayout Window(Rect region, std::vector<TestLayout> children = {});
    static TestLayout Fill(std::string id, Rect region, Color color, int subRole = 0);
    static TestLayout Picture(std::string id, Rect region, std::string_view texture, Rect border = {});
    static TestLayout Text(std::string id, Rect region, std::string_view text);
    static TestLayout Button(std::string id, Rect region, CJ8UIButton::Kind kind = CJ8UIButton::Kind::Push);
    // Vertical, with square buttons and a square thumb.
    static TestLayout ScrollBar(std::string id, Rect region);

    Bytes ToBytes() const;
    bool LoadInto(CJ8UIBase& control) const;
};
