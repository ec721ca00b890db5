#pragma once

#include "engine/core/ResourceRef.h"
#include "ui/J8UIBase.h"
#include "ui/UIDraw.h"

class J8Texture;

// A picture, a stretchable frame or a plain fill, which may be clickable or animated.
class CJ8UIImage : public CJ8UIBase
{
public:
    CJ8UIImage() : CJ8UIBase(UIType::Image) {}

    void Release() override;
    bool Load(LoadContext& file) override;
    void CopyTo(CJ8UIBase& target) const override;
    void SetAlpha(uint8_t alpha) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;

    // Replaces the layout's artwork, with its tint and border. Without a texture nothing is drawn.
    void SetTexture(std::string_view fileName);
    void SetTexture(ResourceRef<J8Texture> texture);
    const ResourceRef<J8Texture>& GetTexture() const { return m_look.texture; }
    const UVRect& GetUVRect() const { return m_look.uv; }
    void SetUVRect(const UVRect& uv) { m_look.uv = uv; }
    void SetUVRect(float left, float top, float right, float bottom)
    {
        SetUVRect({left, top, right, bottom});
    }
    Color GetColor() const { return m_look.colors[0]; }
    void SetColor(Color color) { m_look.colors.fill(color); }
    void SetCornerColors(const CornerColors& colors) { m_look.colors = colors; }
    // A clickable image reports left and right presses.
    void SetClickable(bool clickable) { m_clickable = clickable; }

    // The animation stops on its last frame; on the next tick it reports that and shows frame 0 again.
    int GetFrameCount() const { return static_cast<int>(m_animation.frames.size()); }
    float GetFrame() const { return m_animation.frame; }
    void SetFrame(float frame);
    // 1 plays forwards, -1 backwards, 0 stands still.
    void SetAnimationSpeed(float speed);

private:
    struct Look
    {
        ResourceRef<J8Texture> texture;
        UVRect uv;
        Rect border;
        Color tint = kWhite;
        CornerColors colors{kWhite, kWhite, kWhite, kWhite};
        bool plainFill = false;
    };

    struct Animation
    {
        std::vector<UVRect> frames;
        float framesPerSecond = 10;
        float frame = 0;
        float speed = 0;
        bool ended = false;
    };

    void Animate();
    void Draw() const;

    Look m_look;
    Animation m_animation;
    bool m_clickable = false;
};
