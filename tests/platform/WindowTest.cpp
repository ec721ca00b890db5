/*
 * Opens windows without a visible desktop and checks their OpenGL state, their modes and the
 * events they pass on. Input takes the full path: a made-up SDL event enters SDL's queue,
 * PumpEvents translates it, and a subscriber collects the result. Offscreen windows bring an
 * OpenGL context, which the drawing test uses directly; headless ones serve where only sizes
 * matter.
 */
#include "platform/Window.h"

#include "platform/Events.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <gmock/gmock.h>

#include <cstring>

using namespace platform;

namespace
{

std::unique_ptr<Window> Open(WindowKind kind, Size size, bool fullScreen = false)
{
    return Window::Create({.title = "Test", .size = size, .fullScreen = fullScreen, .kind = kind});
}

// What the game hears of one event from the window system.
template <class Kind>
std::vector<Kind> Translate(SDL_Event event)
{
    std::vector<Kind> heard;
    // Subscribed before the push and released on return, so each call hears its own event only if
    // the queue was empty before.
    const Subscription listener =
        Subscribe<Kind>([&](const Kind& translated) { heard.push_back(translated); });
    SDL_PushEvent(&event);
    PumpEvents();
    return heard;
}

TEST(Window, KeepsItsOpenGlObjectsWhenItGrows)
{
    const auto window = Open(WindowKind::Offscreen, {64, 64});
    ASSERT_TRUE(window);
    EXPECT_GE(epoxy_gl_version(), 33);
    GLint stencilBits = 0;
    // GL_STENCIL names the stencil buffer of the default framebuffer, so no framebuffer object may
    // be bound here.
    glGetFramebufferAttachmentParameteriv(GL_FRAMEBUFFER, GL_STENCIL, GL_FRAMEBUFFER_ATTACHMENT_STENCIL_SIZE,
                                          &stencilBits);
    EXPECT_EQ(stencilBits, 8);

    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    ASSERT_TRUE(window->SetMode({800, 600}, true));
    // A new context would have lost the texture, so the mode changed within the old one.
    EXPECT_TRUE(glIsTexture(texture));

    glClearColor(1, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    uint32_t farCorner = 0;
    // The last pixel of 800 by 600 lies outside the former 64 by 64, which proves that the drawing
    // surface grew too.
    glReadPixels(799, 599, 1, 1, GL_BGRA, GL_UNSIGNED_BYTE, &farCorner);
    EXPECT_EQ(farCorner, 0xFFFF0000);
}

TEST(Window, AModeThatTheDisplayLacksChangesNothing)
{
    EXPECT_FALSE(Open(WindowKind::Headless, {0, 600}));

    const auto window = Open(WindowKind::Headless, {801, 600}, true);
    // A full-screen size the display lacks still gives a window, but not a full-screen one; later,
    // SetMode refuses such a size and keeps the old one.
    ASSERT_TRUE(window);
    EXPECT_FALSE(window->IsFullScreen());
    EXPECT_FALSE(window->SetMode({1000, 700}, true));
    EXPECT_FALSE(window->SetMode({-1, 700}, false));
    EXPECT_EQ(window->ClientSize(), (Size{801, 600}));
}

TEST(Window, SpeaksToTheGameInItsOwnNumbersAndCodePage)
{
    const auto window = Open(WindowKind::Offscreen, {64, 64});
    ASSERT_TRUE(window);
    // Clears away the events of the window's creation, which Translate might otherwise pick up.
    PumpEvents();

    // The two Enter keys must stay apart: the keypad's number is 28 + 128 = 156.
    const std::pair<SDL_Scancode, int> keys[] = {{SDL_SCANCODE_ESCAPE, 1},     {SDL_SCANCODE_RETURN, 28},
                                                 {SDL_SCANCODE_KP_ENTER, 156}, {SDL_SCANCODE_RSHIFT, 54},
                                                 {SDL_SCANCODE_RCTRL, 157},    {SDL_SCANCODE_LGUI, 219}};
    for (const auto& [scancode, number] : keys)
    {
        SDL_Event key{};
        key.type = SDL_KEYDOWN;
        key.key.keysym.scancode = scancode;
        EXPECT_EQ(static_cast<int>(Translate<KeyEvent>(key).at(0).key), number);
    }

    for (const Uint8 clicks : {1, 2, 3})
    {
        SDL_Event release{};
        release.type = SDL_MOUSEBUTTONUP;
        release.button.button = SDL_BUTTON_RIGHT;
        release.button.clicks = clicks;
        const MouseButtonEvent heard = Translate<MouseButtonEvent>(release).at(0);
        EXPECT_EQ(heard.button, MouseButton::Right);
        // Only the second click of a series counts as double, not the third.
        EXPECT_EQ(heard.doubleClick, clicks == 2);
    }

    SDL_Event wheel{};
    wheel.type = SDL_MOUSEWHEEL;
    wheel.wheel.y = -2;
    // One wheel step is 120, and the sign is kept.
    EXPECT_EQ(Translate<WheelEvent>(wheel).at(0).delta, -240);

    SDL_Event typed{};
    typed.type = SDL_TEXTINPUT;
    std::strcpy(typed.text.text, "a가😀");
    // The syllable becomes two bytes of code page 949; the emoji has no place there and is left
    // out.
    EXPECT_EQ(Translate<TextEvent>(typed).at(0).text, "a\xB0\xA1");
}

}  // namespace
