/*
 * Shows a text in a plain window and blocks until the user answers. ShowMessageWindow cuts the
 * text into lines, measures them to size the window, paints them glyph by glyph into the window's
 * surface, then takes events until one of them ends the wait. The same font and lines serve for
 * measuring, the first drawing and later repaints.
 */
#include "platform/MessageWindow.h"

#include "base/CodePage.h"
#include "platform/FontFace.h"

#include <SDL.h>

namespace platform
{
namespace
{

constexpr int kMargin = 28;
constexpr int kTextHeight = 15;
constexpr int kPaper = 240;
constexpr int kInk = 24;

// The views point into the text and own nothing. An empty text gives one empty line, and a text
// that ends in a line break gives an empty last line, so the result is never empty.
std::vector<std::string_view> LinesOf(std::string_view text)
{
    std::vector<std::string_view> lines;
    for (size_t end = text.find('\n'); end != text.npos; end = text.find('\n'))
    {
        lines.push_back(text.substr(0, end));
        text.remove_prefix(end + 1);
    }
    lines.push_back(text);
    return lines;
}

int WidthOf(const FontFace& font, std::string_view line)
{
    int width = 0;
    for (const std::string_view character : cp949::Characters(line))
        width += font.Advance(cp949::CodePoint(character));
    return width;
}

void DrawGlyph(SDL_Surface& picture, const Glyph& glyph, int left, int top)
{
    for (int y = 0; y < glyph.height; ++y)
    {
        for (int x = 0; x < glyph.width; ++x)
        {
            const int coverage = glyph.coverage[static_cast<size_t>(y * glyph.width + x)];
            // Blends from paper to ink: coverage 0 gives 240, 255 gives 24, and 128 gives 240 -
            // 216 * 128 / 255 = 132. Multiplying first keeps the integer division from turning
            // partial coverage into 0.
            const auto grey = static_cast<Uint8>(kPaper - (kPaper - kInk) * coverage / 255);
            const SDL_Rect pixel{left + glyph.left + x, top + glyph.top + y, 1, 1};
            // Pixels without ink are left alone, so a glyph's box cannot wipe out a neighbour that
            // it overlaps.
            if (coverage != 0)
                SDL_FillRect(&picture, &pixel, SDL_MapRGB(picture.format, grey, grey, grey));
        }
    }
}

bool Draw(SDL_Window* window, const FontFace& font, const std::vector<std::string_view>& lines)
{
    SDL_Surface* picture = SDL_GetWindowSurface(window);
    if (!picture)
        return false;

    SDL_FillRect(picture, nullptr, SDL_MapRGB(picture->format, kPaper, kPaper, kPaper));
    for (int top = kMargin; const std::string_view line : lines)
    {
        for (int pen = kMargin; const std::string_view character : cp949::Characters(line))
        {
            const Glyph glyph = font.Rasterize(cp949::CodePoint(character));
            DrawGlyph(*picture, glyph, pen, top);
            pen += glyph.advance;
        }
        top += font.LineHeight();
    }
    return SDL_UpdateWindowSurface(window) == 0;
}

// Key presses count whichever window they went to, clicks only in the given one.
bool EndsTheWait(const SDL_Event& event, Uint32 window)
{
    switch (event.type)
    {
    case SDL_KEYDOWN:
        return event.key.keysym.sym == SDLK_RETURN || event.key.keysym.sym == SDLK_KP_ENTER ||
               event.key.keysym.sym == SDLK_ESCAPE;
    case SDL_MOUSEBUTTONDOWN: return event.button.windowID == window;
    case SDL_WINDOWEVENT: return event.window.event == SDL_WINDOWEVENT_CLOSE;
    default: return event.type == SDL_QUIT;
    }
}

}  // namespace

bool ShowMessageWindow(std::string_view caption, std::string_view text)
{
    const FontFace font({.pixelHeight = kTextHeight});
    const std::vector<std::string_view> lines = LinesOf(text);
    int width = 0;
    for (const std::string_view line : lines)
        width = std::max(width, WidthOf(font, line));
    const int height = font.LineHeight() * static_cast<int>(lines.size());

    if (!font.IsValid() || SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        return false;

    // Drawn by the processor, so that the game's OpenGL context stays the current one.
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    SDL_Window* window =
        SDL_CreateWindow(cp949::ToUtf8(caption).c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                         width + 2 * kMargin, height + 2 * kMargin, SDL_WINDOW_ALWAYS_ON_TOP);
    const bool shown = window && Draw(window, font, lines);

    // What was pressed before is no answer.
    SDL_FlushEvents(SDL_KEYDOWN, SDL_MOUSEWHEEL);
    SDL_Event event;
    // Not entered when the first drawing failed. A failing SDL_WaitEvent ends it too, so an error
    // cannot leave the loop spinning.
    while (shown && SDL_WaitEvent(&event) && !EndsTheWait(event, SDL_GetWindowID(window)))
    {
        if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_EXPOSED)
            Draw(window, font, lines);
    }

    if (window)
        SDL_DestroyWindow(window);
    // SDL counts the starts of a subsystem, so this undoes only the one above and leaves video
    // running if the game had started it.
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return shown;
}

}  // namespace platform
