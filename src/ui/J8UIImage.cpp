/*
 * Draws a picture, a stretched frame or a plain fill, and animates it by swapping the texture
 * rectangle. Load fills the look and the frames; Tick moves the animation on through SetFrame,
 * which writes the rectangle that Render then draws beneath the children. Running off either end
 * takes two ticks: the first stops on the end frame, the second rewinds and notifies.
 */
#include "ui/J8UIImage.h"

#include "base/Clock.h"
#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"

namespace
{
constexpr uint32_t kPlainFillFlag = 0x1;
constexpr uint32_t kClickableFlag = 0x2;
constexpr int kWidestBorder = 1024;

// A width outside 0 to 1024 fails the whole reader, which Load notices at its own check.
Rect ReadBorder(ByteReader& in)
{
    const Rect border = in.Read<Rect>();
    for (const int width : {border.left, border.top, border.right, border.bottom})
        if (width < 0 || width > kWidestBorder)
            in.Fail();
    return in.Failed() ? Rect{} : border;
}

Color Tinted(Color color, Color tint)
{
    // White leaves the other colour as it is, so a bitwise AND is enough. Otherwise the channels
    // multiply: 128 and 128 give 128 * 128 / 255 = 64.
    if (tint == kWhite || color == kWhite)
        return color & tint;
    return Argb(AlphaOf(color) * AlphaOf(tint) / 255, RedOf(color) * RedOf(tint) / 255,
                GreenOf(color) * GreenOf(tint) / 255, BlueOf(color) * BlueOf(tint) / 255);
}
}  // namespace

void CJ8UIImage::Release()
{
    CJ8UIBase::Release();
    m_look = {};
    m_animation = {};
}

bool CJ8UIImage::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const std::string textureName = file.Text32();
    m_look.uv = file.Finite<UVRect>();
    m_look.tint = file.U32();
    const uint32_t flags = file.U32();
    m_look.plainFill = (flags & kPlainFillFlag) != 0;
    m_clickable = (flags & kClickableFlag) != 0;
    m_look.border = ReadBorder(file);
    m_animation.framesPerSecond = file.FiniteF32();
    m_animation.speed = file.FiniteF32();
    m_animation.frames.resize(file.Count32(sizeof(UVRect)));
    for (UVRect& frame : m_animation.frames)
        frame = file.Finite<UVRect>();
    if (file.Failed())
        return false;

    m_look.texture = CJ8Mng<J8Texture>::Of(GetResourceSet()).GetOrLoad(textureName);
    // With frames, the first one's rectangle replaces the one read above; without frames that one
    // stays.
    SetFrame(0);
    return true;
}

void CJ8UIImage::CopyTo(CJ8UIBase& target) const
{
    CJ8UIBase::CopyTo(target);
    if (auto* image = dynamic_cast<CJ8UIImage*>(&target))
    {
        image->m_look = m_look;
        image->m_animation = m_animation;
        image->m_clickable = m_clickable;
    }
}

void CJ8UIImage::SetTexture(std::string_view fileName)
{
    SetTexture(CJ8Mng<J8Texture>::Of(GetResourceSet()).GetOrLoad(fileName));
}

void CJ8UIImage::SetTexture(ResourceRef<J8Texture> texture)
{
    // Tint and plain fill are not named here and so fall back to white and off. A null texture
    // therefore draws nothing, even where the layout asked for a fill.
    m_look = {.texture = std::move(texture), .uv = m_look.uv, .border = {}, .colors = m_look.colors};
}

void CJ8UIImage::SetAlpha(uint8_t alpha)
{
    for (Color& color : m_look.colors)
        color = WithAlpha(color, alpha);
    CJ8UIBase::SetAlpha(alpha);
}

void CJ8UIImage::SetFrame(float frame)
{
    m_animation.ended = false;
    if (m_animation.frames.empty())
        return;

    const int shown = std::clamp(ToInt(frame), 0, GetFrameCount() - 1);
    // A frame in range keeps its fraction, so that steps shorter than one frame add up. Out of
    // range the end frame is stored: with 4 frames, 4.2 becomes 3.
    const bool inRange = frame >= 0 && frame < static_cast<float>(GetFrameCount());
    m_animation.frame = inRange ? frame : static_cast<float>(shown);
    m_look.uv = m_animation.frames[shown];
}

void CJ8UIImage::SetAnimationSpeed(float speed)
{
    m_animation.speed = speed;
    m_animation.ended = false;
}

MouseResult CJ8UIImage::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (m_clickable && (flags & (mouse::kLeftPress | mouse::kRightPress)) && TakesMouse() && IsHit(point))
    {
        Notify(flags & mouse::kLeftPress ? UIMessage::ImageLeftPress : UIMessage::ImageRightPress);
        return kMouseTaken;
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CJ8UIImage::Tick()
{
    if (m_animation.ended)
    {
        // Rewinding comes before the notification, so a listener can pick another frame or start
        // the animation again, and nothing of the image is touched afterwards.
        SetFrame(0);
        Notify(UIMessage::AnimationEnded);
        return;
    }
    if (m_animation.speed != 0 && !m_animation.frames.empty())
        Animate();
    CJ8UIBase::Tick();
}

void CJ8UIImage::Animate()
{
    const float frame = m_animation.frame + m_animation.framesPerSecond * g_fFrameTime * m_animation.speed;
    // At 10 frames per second and speed 1, a tick of 0.05 seconds adds 0.5. SetFrame clears
    // `ended`, so the flag is set only after it, judged by the unclamped number.
    SetFrame(frame);
    if (frame < 0 || frame >= static_cast<float>(GetFrameCount()))
    {
        m_animation.speed = 0;
        m_animation.ended = true;
    }
}

void CJ8UIImage::Render()
{
    if (!IsVisible())
        return;

    Draw();
    CJ8UIBase::Render();
}

void CJ8UIImage::Draw() const
{
    const gfx::Texture* texture = DeviceTextureOf(m_look.texture);
    if (!texture && !m_look.plainFill)
        return;

    CornerColors colors = m_look.colors;
    for (Color& color : colors)
        color = Tinted(color, m_look.tint);

    if (texture && m_look.border != Rect{})
        DrawUIFrame(*texture, GetRegion(), m_look.uv, m_look.border, colors);
    else
        DrawUIQuad(texture, GetRegion(), m_look.uv, colors);
}
