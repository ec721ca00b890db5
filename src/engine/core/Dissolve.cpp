/*
 * Fades the screen with a rectangle over all of it, whose opacity follows the elapsed time. Tick
 * advances the time and Render both draws and notices the end, so a fade that is not rendered
 * never finishes by itself.
 */
#include "engine/core/Dissolve.h"

#include "engine/core/J8Eng.h"
#include "engine/core/ScreenDraw.h"

CDissolve::CDissolve(std::string_view textureFile, float duration) : m_duration(duration)
{
    m_texture.LoadFromFile(textureFile);
}

void CDissolve::Tick(float seconds)
{
    if (!m_finished)
        m_elapsed += seconds;
}

void CDissolve::Render()
{
    if (m_elapsed == 0)
        return;
    // There is no return here, so the frame that finds the fade over is still drawn. After it,
    // Tick adds no more time.
    if (m_elapsed > m_duration)
        m_finished = true;

    const float progress = m_duration > 0 ? m_elapsed / m_duration : 1.0f;
    const float opacity = m_direction == Direction::ToOpaque ? progress : 1 - progress;
    // A null texture gives the black fade as well.
    const gfx::Texture* texture = m_mode == Mode::Texture ? m_texture.Get() : nullptr;
    const Color color = texture ? kWhite : kBlack;
    DrawTexturedRect(Rect::At({}, CJ8Eng::GetScreenSize()), texture, WithAlpha(color, ToChannel(opacity)));
}
