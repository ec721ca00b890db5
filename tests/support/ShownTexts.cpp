/*
 * Collects the texts on the screen by walking the tree of controls down from the UI manager. Each
 * window becomes one line, and a window without readable text gets none. TextOf looks up a single
 * text instead and gives its string as stored, without the conversion to UTF-8.
 */
#include "tests/support/ShownTexts.h"

#include "base/CodePage.h"
#include "base/Text.h"
#include "tests/support/TestClient.h"
#include "ui/J8UIManager.h"
#include "ui/J8UIString.h"

#include <fmt/format.h>

namespace
{
// A lone sign may blink, such as the colon of a clock.
bool HasWords(std::string_view text)
{
    // Korean letters in code page 949 start with a byte from 0x80 up, so they count as words: ":"
    // has none, "12:30" has.
    return std::ranges::any_of(text, [](unsigned char byte) { return byte >= 0x80 || std::isalnum(byte); });
}

bool IsReadable(const CJ8UIString& text, const Rect& area)
{
    // A text is drawn from its corner on even if its region is empty.
    const Size size{std::max(text.GetWidth(), 1), std::max(text.GetHeight(), 1)};
    return HasWords(text.GetString()) && (text.GetStyle() & text_style::kPassword) == 0 &&
           AlphaOf(text.GetColor()) != 0 && !area.Intersection(Rect::At(text.GetPos(), size)).IsEmpty();
}

// The area is passed by value, so a clip rectangle narrows it for this control and its children
// but not for its siblings.
void AddTexts(const CJ8UIBase& control, Rect area, std::vector<std::string>& texts)
{
    // A hidden control hides its children too.
    if (!control.IsVisible())
        return;
    if (control.GetClipRect())
        area = area.Intersection(*control.GetClipRect());
    if (const auto* text = dynamic_cast<const CJ8UIString*>(&control); text && IsReadable(*text, area))
    {
        texts.push_back(cp949::ToUtf8(Trim(text->GetString())));
        // Keeps a window's texts on one line.
        std::ranges::replace(texts.back(), '\n', ' ');
    }
    for (const CJ8UIBase* child : control.GetChildren())
        AddTexts(*child, area, texts);
}
}  // namespace

std::vector<std::string> ShownTexts(const Rect& area)
{
    std::vector<std::string> windows;
    if (!g_pJ8UIManager)
        return windows;

    for (const CJ8UIBase* window : g_pJ8UIManager->GetChildren())
    {
        std::vector<std::string> texts;
        AddTexts(*window, area, texts);
        if (!texts.empty())
            windows.push_back(fmt::format("{}", fmt::join(texts, " | ")));
    }
    return windows;
}

std::string TextOf(std::string_view id)
{
    // The cast gives null both when nothing is found and when the control is no text.
    const auto* text = dynamic_cast<const CJ8UIString*>(TestClient::Find(id));
    return text ? text->GetString() : "";
}

std::string TextOf(const CJ8UIBase& window, std::string_view id)
{
    return window.GetChildByID<CJ8UIString>(id)->GetString();
}
