/*
 * Moves the four top corners of a tuft around their rest places while its foot stays fixed. Build
 * needs the position and size from Read, and it sets the rest places that Sway and WriteVertices
 * work from. In Sway each top heads for a random target near its rest place and gets another once
 * it arrives.
 */
#include "engine/world/GrassTuft.h"

#include "base/ByteReader.h"
#include "base/Random.h"
#include "engine/core/CameraState.h"

namespace
{
// The quads cross at right angles, so a larger turn would only repeat the same outlines.
constexpr int kMaxTurnDegrees = 90;
constexpr float kCloseEnough = 0.001f;
// Keeps the texture's bottom and right edges from wrapping into its top and left.
constexpr float kTextureInset = 0.03f;

// -0.0099 to 0.0099.
float RandomShare()
{
    const int number = Random::Next();
    // The last two digits give the size and an odd number turns negative: 1234 gives 0.0034 and
    // 1235 gives -0.0035.
    return static_cast<float>((number % 2 != 0 ? -number : number) % 100) / 10000;
}

bool HasReached(float current, float target, float velocity)
{
    // A velocity of 0 counts as rising, so a top that rests on its target has reached it. That is
    // how a newly built tuft gets its first targets.
    return velocity >= 0 ? current >= target : current < target;
}

void SnapWhenClose(float& current, float target)
{
    if (std::abs(target - current) < kCloseEnough)
        current = target;
}
}  // namespace

void GrassTuft::Read(ByteReader& in, bool withSway)
{
    m_position = in.Finite<Vector3>();
    m_width = in.FiniteF32();
    m_height = in.FiniteF32();
    m_kindId = in.I32();
    // Without these two values a new tuft keeps its zeros, and Sway leaves it still.
    if (withSway)
    {
        m_swayStrength = in.FiniteF32();
        m_swayTime = in.FiniteF32();
    }
}

void GrassTuft::Build()
{
    Matrix44 world = Matrix44::RotationY(ToRadians(static_cast<float>(Random::Below(kMaxTurnDegrees))));
    world.SetPos(m_position);

    const float half = m_width / 2;
    // A left and a right corner for each quad, in the order in which WriteVertices takes them.
    const Vector3 corners[] = {
        {-half, m_height, 0}, {half, m_height, 0}, {0, m_height, -half}, {0, m_height, half}};
    for (size_t i = 0; i < m_tops.size(); ++i)
    {
        const Vector3 rest = corners[i] * world;
        m_tops[i] = {rest, rest, rest, {}};
    }
}

bool GrassTuft::IsInView(const CameraState& camera) const
{
    return !camera.IsOutOfView(m_position, std::max(m_height, m_width / 2));
}

void GrassTuft::Sway(float seconds)
{
    // Beyond this check m_swayTime is above 0, as SetTopVelocity needs when it divides by it.
    if (m_swayStrength <= 0 || m_swayTime <= 0)
        return;

    // A frame longer than a whole swing would throw the tops further out each time.
    seconds = std::min(seconds, m_swayTime);
    for (Top& top : m_tops)
    {
        top.current += top.velocity * seconds;
        // One axis at its target is enough to send the top on, even if the others are still under
        // way.
        if (HasReached(top.current.x, top.target.x, top.velocity.x) ||
            HasReached(top.current.y, top.target.y, top.velocity.y) ||
            HasReached(top.current.z, top.target.z, top.velocity.z))
        {
            top.target = top.rest + RandomOffset();
            SetTopVelocity(top);
        }
    }
}

Vector3 GrassTuft::RandomOffset() const
{
    return Vector3{RandomShare() * m_width, RandomShare() * m_height, RandomShare() * m_width} *
           m_swayStrength;
}

void GrassTuft::SetTopVelocity(Top& top) const
{
    SnapWhenClose(top.current.x, top.target.x);
    // A new target at nearly the same x makes the top pause. Its zero velocity then counts as
    // arrival in HasReached, so the next Sway picks another target.
    if (top.current.x == top.target.x)
    {
        top.velocity = {};
        return;
    }
    SnapWhenClose(top.current.y, top.target.y);
    SnapWhenClose(top.current.z, top.target.z);
    top.velocity = (top.target - top.current) / m_swayTime;
}

void GrassTuft::WriteVertices(std::span<Vertex, kVertexCount> vertices) const
{
    constexpr Vector3 kUp{0, 1, 0};

    for (size_t quad = 0; quad < 2; ++quad)
    {
        const Top& left = m_tops[quad * 2];
        const Top& right = m_tops[quad * 2 + 1];
        vertices[quad * 4] = {left.current, kUp, {kTextureInset, kTextureInset}};
        vertices[quad * 4 + 1] = {right.current, kUp, {1, kTextureInset}};
        // The foot is measured from the rest place, not from the current one, so it does not slide
        // with the top.
        vertices[quad * 4 + 2] = {right.rest - kUp * m_height, kUp, {1, 1}};
        vertices[quad * 4 + 3] = {left.rest - kUp * m_height, kUp, {kTextureInset, 1}};
    }
}
