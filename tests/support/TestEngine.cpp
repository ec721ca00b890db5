/*
 * Makes the window first and the engine's device on it second, and throws if either fails.
 */
#include "tests/support/TestEngine.h"

#include <stdexcept>

TestEngine::TestEngine(platform::WindowKind kind, Size size)
    : m_window(platform::Window::Create({.title = "Test", .size = size, .kind = kind}))
{
    if (!m_window || !m_engine.CreateDevice(*m_window))
        throw std::runtime_error("no graphics device");
}
