#include "world/overhead/OverheadLabel.h"

#include "base/Clock.h"
#include "engine/core/CameraState.h"
#include "ui/TextStyle.h"
#include "ui/UITextLabel.h"

namespace
{
struct Look
{
    int fontHeight;
    bool bold;
    Color colour;
};

// By OverheadLabel::Style.
constexpr Look kLooks[] = {{9, false, kWhite}, {10, true, 0xFF01FF04}, {10, true, 0xFFA0F0B4}};

// In half screens from the middle. Close to the eye a point can lie any number of pixels aside.
constexpr float kFarthestAside = 8;
}  // namespace

std::optional<ScreenSpot> ProjectToScreen(const Vector3& position)
{
    const CameraState& camera = g_CameraState;
    const Vector4 clip = Vector4{position.x, position.y, position.z, 1} * camera.view * camera.projection;
    if (!(clip.w > 0 && clip.z >= 0 && clip.z <= clip.w))
        return std::nullopt;

    const float x = std::clamp(clip.x / clip.w, -kFarthestAside, kFarthestAside);
    const float y = std::clamp(clip.y / clip.w, -kFarthestAside, kFarthestAside);
    // Rounded: who stands still in the picture lies on a pixel's edge, and would tremble about it.
    const Point point{ToInt(std::round(camera.viewport.width * (x + 1.0) / 2)),
                      ToInt(std::round(camera.viewport.height * (1.0 - y) / 2))};
    return ScreenSpot{point, clip.z / clip.w};
}

OverheadLabel::OverheadLabel(Style style) : m_style(style) {}

OverheadLabel::~OverheadLabel() = default;

void OverheadLabel::Show(std::string_view text, float seconds)
{
    if (!m_label)
    {
        const Look& look = kLooks[static_cast<size_t>(m_style)];
        m_label = MakeUI<CUITextLabel>();
        m_label->SetFont(g_strUIFontFace, look.fontHeight, look.bold);
        m_label->SetColor(look.colour);
        m_label->AddStyle(text_style::kOutline);
    }
    m_label->SetString(text);
    m_secondsLeft = seconds;
}

void OverheadLabel::Tick()
{
    if (IsRunning())
        m_secondsLeft -= g_fFrameTime;
}

void OverheadLabel::Place(ScreenSpot& spot)
{
    if (!IsRunning())
        return;
    m_label->PlaceOnScreen(spot.point, spot.depth);
    m_label->Render();
    spot.point.y -= m_label->GetLineHeight();
}
