/*
 * Draws two drifting cloud layers and cross-fades the types they show. A change always plays on
 * the second layer: the old type fades out under a cover alpha while the new one fades in. When
 * both types have to go, the first change ends by swapping the layers, and a second change then
 * replaces the other old type. Tick moves offsets, colours and the running change, and Render only
 * reads them, apart from loading textures on first use.
 */
#include "engine/world/J8SkyCloud.h"

#include "base/Log.h"
#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "platform/gfx/Device.h"

namespace
{
constexpr float kRimHalfWidth = 48;
constexpr float kRimHeight = 1;
constexpr float kTopHalfWidth = 8;
constexpr float kTopHeight = 5.6188021f;
constexpr float kTextureWidth = 24;

// The corners of the rim are 0 to 3, those of the top 4 to 7.
constexpr Vector2 kCorners[] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
// Four triangles stand on the rim, four hang from the top edges between them, and the last two
// close the top.
constexpr uint16_t kTriangles[] = {0, 1, 4, 1, 2, 5, 2, 3, 6, 3, 0, 7, 5, 4, 1,
                                   6, 5, 2, 7, 6, 3, 4, 7, 0, 4, 5, 7, 5, 6, 7};

// Textures a second.
constexpr Vector2 kFirstDrift{0.005f, 0.015f};
constexpr Vector2 kSecondDrift{0.015f, 0.025f};
constexpr float kDriftStepSeconds = 0.05f;

// Whole textures are taken off, which does not show and keeps the coordinates precise.
Vector2 Wrapped(Vector2 offset)
{
    constexpr float kLimit = 10;
    return {std::fmod(offset.x, kLimit), std::fmod(offset.y, kLimit)};
}

bool IsType(int type)
{
    return type >= 0 && type < CJ8SkyCloud::kTypeCount;
}
}  // namespace

void CJ8SkyCloud::Init(const std::array<std::string, kTypeCount>& textureNames, ResourceSet set)
{
    *this = {};
    m_textureNames = textureNames;
    m_resourceSet = set;
}

void CJ8SkyCloud::ChangeTypes(int a, int b, float seconds)
{
    if (!IsType(a) || !IsType(b))
    {
        WriteLog("no cloud texture type");
        return;
    }

    // A running change is dropped where it stands, so the types compared below are those the
    // layers held before it finished.
    m_change.reset();
    const auto isShown = [this](int type) { return type == m_first.type || type == m_second.type; };
    if (isShown(a) != isShown(b))
    {
        // The type that stays must be on the first layer, since only the second one changes. With
        // 0 and 1 shown and 1 and 4 wanted, the swap gives 1 and 0, and then 0 fades to 4.
        if (m_first.type != a && m_first.type != b)
            std::swap(m_first.type, m_second.type);
        // With one type kept, the single change gets the whole time. With none kept, two changes
        // share it: 10 seconds become 5 and 5.
        StartChange(isShown(a) ? b : a, {}, seconds);
    }
    else if (!isShown(a))
        StartChange(a, b, seconds / 2);
}

void CJ8SkyCloud::StartChange(int type, std::optional<int> nextType, float seconds)
{
    if (seconds > 0)
    {
        m_change = Change{.type = type, .nextType = nextType, .length = seconds, .remaining = seconds};
        m_change->oldCover.SetTarget(WithAlpha(kWhite, 0), seconds);
        return;
    }

    // Without time to fade, both types are set at once, the result that two finished changes would
    // give.
    if (nextType)
        m_first.type = type;
    m_second.type = nextType.value_or(type);
}

const gfx::Texture* CJ8SkyCloud::GetTexture(int type)
{
    if (!IsType(type))
        return nullptr;

    const auto index = static_cast<size_t>(type);
    // The outcome is kept even if loading failed, so a missing texture is not tried again in every
    // frame.
    if (!m_textures[index])
        m_textures[index] = CJ8Mng<J8Texture>::Of(m_resourceSet).GetOrLoad(m_textureNames[index]);
    return DeviceTextureOf(*m_textures[index]);
}

void CJ8SkyCloud::Tick()
{
    Drift();
    m_first.color.Tick();
    m_second.color.Tick();
    if (m_change)
        TickChange();
}

void CJ8SkyCloud::Drift()
{
    m_gathered += g_fFrameTime;
    if (m_gathered < kDriftStepSeconds)
        return;

    m_first.offset = Wrapped(m_first.offset + kFirstDrift * m_gathered);
    m_second.offset = Wrapped(m_second.offset + kSecondDrift * m_gathered);
    m_gathered = 0;
}

void CJ8SkyCloud::TickChange()
{
    m_change->oldCover.Tick();
    m_change->remaining -= g_fFrameTime;
    if (m_change->remaining >= 0)
        return;

    // Copied because the reset destroys the change, and StartChange may put a new one in its
    // place.
    const Change done = *m_change;
    m_change.reset();
    m_second.type = done.type;
    if (done.nextType)
    {
        // The new type moves to the first layer without a jump, and the other old one is next to go.
        std::swap(m_first.type, m_second.type);
        std::swap(m_first.offset, m_second.offset);
        StartChange(*done.nextType, {}, done.length);
    }
}

void CJ8SkyCloud::Render(gfx::Device& device)
{
    DrawLayer(device, m_first.type, m_first.color.Get(), m_first.offset);

    Color color = m_second.color.Get();
    // Alpha is the highest byte and the cover is white, so this picks the smaller of the two
    // alphas. With a layer at 200 and the cover at 100, the old type is drawn at 100 and the new
    // one at 155.
    if (m_change && m_change->oldCover.Get() < color)
        color = WithAlpha(color, AlphaOf(m_change->oldCover.Get()));
    DrawLayer(device, m_second.type, color, m_second.offset);
    if (m_change)
        DrawLayer(device, m_change->type, WithAlpha(color, AlphaOf(kWhite) - AlphaOf(color)),
                  m_second.offset);
}

void CJ8SkyCloud::DrawLayer(gfx::Device& device, int type, Color color, Vector2 offset)
{
    // Leaving here also spares loading the texture of a layer that cannot be seen.
    if (AlphaOf(color) == 0)
        return;

    const auto vertex = [&](Vector2 place, float height, Color tint) {
        // The rim spans 0 to 4 textures, as 96 / 24 is 4.
        const Vector2 uv = (place + Vector2{kRimHalfWidth, kRimHalfWidth}) * (1 / kTextureWidth);
        return gfx::ColorUvVertex{{place.x, height, place.y}, tint, uv + offset};
    };
    std::array<gfx::ColorUvVertex, 2 * std::size(kCorners)> vertices;
    for (size_t i = 0; i < std::size(kCorners); ++i)
    {
        // The rim is fully transparent, so the clouds thin out towards the horizon.
        vertices[i] = vertex(kCorners[i] * kRimHalfWidth, kRimHeight, WithAlpha(color, 0));
        vertices[i + std::size(kCorners)] = vertex(kCorners[i] * kTopHalfWidth, kTopHeight, color);
    }
    device.SetModulatedTexture(GetTexture(type));
    device.DrawIndexed(gfx::Primitive::TriangleList, vertices, kTriangles);
}
