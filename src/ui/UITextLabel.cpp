/*
 * Keeps a foot point, a depth and an in-view flag that Render draws from later, so a point in the
 * world must be placed anew whenever the camera moves.
 */
#include "ui/UITextLabel.h"

#include "engine/core/Device.h"
#include "engine/core/ScreenDraw.h"
#include "platform/gfx/Device.h"

CUITextLabel::CUITextLabel()
{
    CJ8UIString::SetVisible(false);
}

void CUITextLabel::PlaceOnScreen(Point point, float depth)
{
    m_foot = point;
    m_depth = depth;
    m_inView = depth >= 0 && depth <= 1;
}

void CUITextLabel::PlaceInWorld(const Vector3& position)
{
    // Far enough past the screen's edge for the longest label to have left it.
    constexpr float kReach = 2;

    // An early return below then leaves the label undrawn instead of at its former place.
    m_inView = false;
    if (!g_pD3DDevice)
        return;

    const gfx::RenderState& state = g_pD3DDevice->State();
    const Vector4 clip = Vector4{position.x, position.y, position.z, 1} * state.view * state.projection;
    // With w at zero or less the point is not in front of the eye. On a screen 800 wide, x may run
    // from -400 to 1200.
    if (!(clip.w > 0 && std::abs(clip.x) <= kReach * clip.w && std::abs(clip.y) <= kReach * clip.w))
        return;

    const Size screen = g_pD3DDevice->BackBufferSize();
    PlaceOnScreen({ToInt(screen.width * (clip.x / clip.w + 1.0) / 2),
                   ToInt(screen.height * (1.0 - clip.y / clip.w) / 2)},
                  clip.z / clip.w);
}

void CUITextLabel::Render()
{
    if (!m_inView || !g_pD3DDevice)
        return;

    gfx::Device& device = *g_pD3DDevice;
    const gfx::StateScope scope(device);
    SetScreenStates(device);
    device.SetDepthTest(true);
    device.SetDepthWrite(false);
    const Size size = GetTextSize();
    // A text of 100 by 20 with its foot at (400, 300) starts at (350, 280).
    Layout().Draw(device, m_foot - Point{size.width / 2, size.height}, GetColor(), m_depth);
}
