/*
 * Emits particles in bursts from a place that moves freely or along an animated shape, and draws
 * them as quads. The particles live in one fixed array, and two lists of pointers into it, free
 * and live, share them out: Emit moves them from free to live, and UpdateParticles sends the dead
 * ones back. A tick moves the emitter, emits, then updates, so that new particles have a position
 * and a colour before Render builds their quads. Reset must follow whenever the array is resized,
 * as it rebuilds both lists.
 */
#include "engine/fx/J8FXParticlePart.h"

#include "base/Clock.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Mng.h"
#include "engine/fx/FXChance.h"
#include "engine/fx/J8FXBundle.h"

#include <algorithm>

namespace
{
// More could never be drawn in one frame.
constexpr int32_t kMaxParticles = CJ8AlphaPrimitiveMgr::kCapacity;
// Effects were made for frames no shorter than this, each with one burst at most.
constexpr float kShortestFrame = 1.0f / 60;

// Within a cone around +z, in whole degrees.
Vector3 RandomConeDirection(float spread)
{
    // A spread of 30 draws a whole number below 30 and takes off 15, so the tilt runs from -15 to
    // just under 15 degrees. A spread of 1 or less gives a straight beam.
    const float degrees =
        std::abs(spread) > 1 ? static_cast<float>(Random::Below(ToInt(std::abs(spread)))) - spread / 2 : 0;
    const float tilt = ToRadians(degrees);
    const float turn = ToRadians(static_cast<float>(Random::Below(360)));
    return {std::sin(tilt) * std::cos(turn), std::sin(tilt) * std::sin(turn), std::cos(tilt)};
}

// Turns a direction as +z is turned into the axis by the shortest way. A zero axis counts as -z.
Vector3 TurnToAxis(const Vector3& direction, const Vector3& axis)
{
    const Vector3 unit = axis.Normalized();
    const Vector3 hinge = Vector3{0, 0, 1}.Cross(unit);
    // When the axis lies along z the cross product is zero and there is no hinge to turn about.
    // The direction is then kept or reversed.
    if (hinge == Vector3{})
        return unit.z > 0 ? direction : -direction;
    // Rounding can push the z of a unit vector slightly past 1, where acos would give NaN; the
    // clamp prevents that.
    return direction * Matrix44::RotationAxis(hinge, std::acos(std::clamp(unit.z, -1.0f, 1.0f)));
}
}  // namespace

CJ8FXParticlePart::CJ8FXParticlePart() : CJ8FXPart(FXPartKind::Particle, FXEmitterRecord::kNewestVersion) {}

bool CJ8FXParticlePart::Load(LoadContext& file)
{
    if (!CJ8FXPart::Load(file))
        return false;
    m_record.Read(file, GetKindVersion());
    if (file.Failed())
        return false;

    m_pathTemplate = CJ8Mng<CJ8FXShape>::Of(GetResourceSet()).GetOrLoad(m_record.pathFile, file.Option());
    // Both steps have to come before Reset, which puts the particles on the free list and reads
    // the centre of the path.
    CreateParticles();
    CreatePath();
    Reset();
    return true;
}

bool CJ8FXParticlePart::Save(ByteWriter& file)
{
    if (!CJ8FXPart::Save(file))
        return false;
    m_record.Write(file);
    return true;
}

void CJ8FXParticlePart::CopyFrom(const CJ8FXPart& source)
{
    CJ8FXPart::CopyFrom(source);
    const auto& emitter = static_cast<const CJ8FXParticlePart&>(source);
    m_record = emitter.m_record;
    m_pathTemplate = emitter.m_pathTemplate;
    CreateParticles();
    CreatePath();
    Reset();
}

void CJ8FXParticlePart::CreateParticles()
{
    m_particles.resize(static_cast<size_t>(std::clamp(m_record.particleCount, 0, kMaxParticles)));
    // A particle is in one list at a time, so neither list outgrows this and no memory is needed
    // during play.
    m_live.reserve(m_particles.size());
    m_free.reserve(m_particles.size());
}

void CJ8FXParticlePart::CreatePath()
{
    m_path = m_pathTemplate ? std::make_unique<CJ8FXShape>() : nullptr;
    if (m_path)
        m_path->CopyFrom(*m_pathTemplate);
}

void CJ8FXParticlePart::Reset()
{
    CJ8FXPart::Reset();
    m_pathOffset = m_common.position;
    // This replaces the position that the base has just set.
    if (m_path)
        m_position = m_pathOffset + m_path->GetCentre();
    m_boxScale = PathScale();
    // A full frame is credited and the interval counts as over, so the first tick after a reset is
    // due for a burst without a wait.
    m_unspentTime = kShortestFrame;
    m_sinceLastBurst = m_record.interval;
    m_owesBurst = false;

    m_live.clear();
    m_free.clear();
    for (CJ8FXParticle& particle : m_particles)
    {
        particle.spinAngle = 0;
        RecycleParticle(particle);
    }
}

// The spin angle is left alone, so that the arms of a whirl do not all start at one place.
void CJ8FXParticlePart::RecycleParticle(CJ8FXParticle& particle)
{
    particle.age = particle.fallSpeed = particle.fallDistance = 0;
    // Life and size are drawn when a particle is freed, not when it is emitted. The fresh size
    // also undoes the owner's scale, which Emit multiplies in.
    particle.life = RandomBetween(m_record.shortestLife, m_record.longestLife);
    particle.size = RandomBetween(m_record.smallestSize, m_record.largestSize);
    m_free.push_back(&particle);
}

void CJ8FXParticlePart::Play()
{
    // A part that starts is owed one burst, even if it is made to end before its first tick.
    // Calling Play again during play adds no debt.
    m_owesBurst |= m_state != FXPartState::Playing;
    CJ8FXPart::Play();
}

bool CJ8FXParticlePart::Tick()
{
    if (!CJ8FXPart::Tick())
        return false;

    if (m_path)
        MoveAlongPath();
    else
        Move();

    EmitWhenDue();
    UpdateParticles();
    return true;
}

void CJ8FXParticlePart::MoveAlongPath()
{
    const float length = m_path->GetFrameCount();
    const double frame = m_record.pathFrameRate * m_age;
    // Unlike fmod, taking off the floor also works backwards: with a length of 100, frame 250
    // becomes 50 and frame -5 becomes 95.
    m_path->SetFrameTime(length > 0 ? static_cast<float>(frame - length * std::floor(frame / length)) : 0);

    m_velocity += m_common.acceleration * g_fFrameTime;
    m_pathOffset += m_velocity * g_fFrameTime;

    const float scale = std::max(OwnerScale(), 0.0f);
    Matrix44 placement = Matrix44::Scaling({scale, scale, scale}) * SpinRotation();
    placement.SetPos(GetOwner() ? m_pathOffset * OwnerRotation() * GetOwner()->GetAttachment()
                                : m_pathOffset);
    m_path->SetPlacement(placement);
    m_path->Tick();
    // The centre is read after the shape has ticked with its new frame and placement, since the
    // emitter is to be where the path is now.
    m_position = m_path->GetCentre();
}

void CJ8FXParticlePart::EmitWhenDue()
{
    // Frames that are shorter add up to one, or the emitter would be denser.
    m_unspentTime += g_fFrameTime;
    // At 120 frames a second, once the credit from Reset is used up, every second frame gets past
    // this.
    if (m_unspentTime < kShortestFrame)
        return;

    // A longer frame counts in full but still gives one burst at most, so a slow machine gets
    // fewer particles.
    const float frame = std::max(g_fFrameTime, kShortestFrame);
    m_unspentTime -= frame;
    m_sinceLastBurst += frame;
    if (m_sinceLastBurst < m_record.interval || (m_state != FXPartState::Playing && !m_owesBurst))
        return;

    // What exceeds the interval is dropped. At 60 frames a second an interval of 0.04 is reached
    // after three frames, so bursts are 0.05 apart.
    m_sinceLastBurst = 0;
    m_owesBurst = false;
    Emit();
}

void CJ8FXParticlePart::Emit()
{
    if (m_record.type != FXEmitterType::Cone && m_record.type != FXEmitterType::ToTarget)
        return;
    if (GetOwner() && GetOwner()->IsScaled())
        m_boxScale = PathScale() * OwnerScale();

    // If a burst of 20 finds 12 free particles, 12 are emitted and the other 8 are not made up for
    // later.
    const auto count = std::clamp<ptrdiff_t>(m_record.burstSize, 0, std::ssize(m_free));
    for (CJ8FXParticle* particle : std::span(m_free).first(static_cast<size_t>(count)))
    {
        // The axis has to be set first, because EmitCone aims by it.
        particle->axis = m_record.axis * GeometryRotation();
        particle->size *= OwnerScale();
        if (m_record.type == FXEmitterType::Cone)
            EmitCone(*particle);
        else
            EmitToTarget(*particle);
        m_live.push_back(particle);
    }
    // They are removed after the loop, which still walks over them. Taking from the front while
    // freed ones join at the back brings up the particle that has been idle longest.
    m_free.erase(m_free.begin(), m_free.begin() + count);
}

void CJ8FXParticlePart::EmitCone(CJ8FXParticle& particle) const
{
    const Vector3 direction = TurnToAxis(RandomConeDirection(m_record.spread), particle.axis);
    particle.Launch(direction, m_record.speed, m_record.acceleration, OwnerScale());
    particle.start = EmitterPosition();
    particle.offset = RandomOffset();
}

void CJ8FXParticlePart::EmitToTarget(CJ8FXParticle& particle) const
{
    // Here the emitter's own position is not turned with the owner. Effect files allow for that.
    particle.start = m_position + m_worldPosition;
    particle.offset = RandomOffset();
    // The offset must be known by now, as the aim is from the particle's own place. With an
    // unturned owner, a target of 0, 0, 4 and an offset of 3, 0, 0 give the direction -0.6, 0,
    // 0.8.
    const Vector3 direction = (m_record.target * GeometryRotation() - particle.offset).Normalized();
    particle.Launch(direction, m_record.speed, m_record.acceleration, OwnerScale());
}

Vector3 CJ8FXParticlePart::RandomOffset() const
{
    // Scaling comes before the turn, so it acts along the box's own axes.
    return RandomPointIn(m_record.box).Modulate(m_boxScale) * GeometryRotation();
}

void CJ8FXParticlePart::UpdateParticles()
{
    const Vector3 emitter = EmitterPosition();
    const Vector3 axis = m_record.axis * OwnerRotation();

    // Survivors are moved forward within the same list and keep their order. The write index
    // cannot overtake the loop, so nothing unread is overwritten.
    size_t kept = 0;
    for (CJ8FXParticle* particle : m_live)
    {
        if (IsDead(*particle))
        {
            RecycleParticle(*particle);
            continue;
        }
        if (m_record.particlesFollow)
        {
            // The offset is left as it is, so the particle keeps its own motion while the place it
            // counts from moves with the emitter.
            particle->start = emitter;
            particle->axis = axis;
        }
        // What is shown is noted before the advance, so a new particle first appears at age 0 in
        // its starting place.
        particle->shownPosition = particle->Position();
        particle->shownColor = ColorOf(*particle);
        particle->Advance(g_fFrameTime, m_record.spinSpeed, m_record.gravity);
        m_live[kept++] = particle;
    }
    m_live.resize(kept);
}

bool CJ8FXParticlePart::IsDead(const CJ8FXParticle& particle) const
{
    // The fades come on top of the life. A life of 2 with fades of 0.5 and 1 lasts 3.5 seconds,
    // but just 2 with a colour table, which covers the life alone.
    const float fades = m_record.colors.IsEnabled() ? 0 : m_common.fadeIn + m_common.fadeOut;
    return particle.age >= particle.life + fades;
}

Color CJ8FXParticlePart::ColorOf(const CJ8FXParticle& particle) const
{
    if (m_record.colors.IsEnabled())
        return m_record.colors.At(particle.age, particle.life);
    if (particle.age <= m_common.fadeIn)
        return WithAlpha(kWhite, FadeAlpha(particle.age, m_common.fadeIn));

    const float timeLeft = particle.life + m_common.fadeIn + m_common.fadeOut - particle.age;
    // In that example 0.5 seconds are left at age 3, for half alpha. While more than the fade-out
    // is left, the value is held at 255.
    return WithAlpha(kWhite, FadeAlpha(timeLeft, m_common.fadeOut));
}

void CJ8FXParticlePart::BuildQuad(CJ8FXParticle& particle) const
{
    const Vector3& position = particle.shownPosition;
    Vector3 right{particle.size, 0, 0};
    if (m_record.alignsWithTravel)
    {
        // The texture's right edge leads. A particle that has not moved on the screen points up.
        const Vector3 seen = (position - particle.start).TransformNormal(g_CameraState.view);
        const Vector3 heading = Vector3{seen.x, seen.y, 0}.Normalized();
        right = (heading == Vector3{} ? Vector3{0, 1, 0} : heading) * particle.size;
    }
    // This is the right vector after a quarter turn: 2, 0 gives 0, 2. The quad therefore stays
    // square however it is aligned.
    const Vector3 up{-right.y, right.x, 0};
    particle.quad = MakeFXQuad(position, right.TransformNormal(g_CameraState.billboard),
                               up.TransformNormal(g_CameraState.billboard), particle.shownColor);
}

void CJ8FXParticlePart::Render()
{
    const bool textured = !m_common.textureBaseName.empty();
    // A part that names a texture but has no frames draws nothing, while one without a name is
    // drawn in plain colour.
    if (textured && GetTextureCount() == 0)
        return;

    // Particles that do not fit the queue are not missed, so they are left out without a word.
    const size_t room = CJ8AlphaPrimitiveMgr::kCapacity - CJ8AlphaPrimitiveMgr::GetCount();
    // The limit applies to blended particles, as opaque ones are drawn at once and take no room in
    // the queue.
    const size_t count = m_common.render.blending ? std::min(m_live.size(), room) : m_live.size();
    for (CJ8FXParticle* particle : std::span(m_live).first(count))
    {
        // The quad is kept in the particle because Submit may queue its vertices, which have to
        // outlast this loop.
        BuildQuad(*particle);
        const gfx::Texture* texture = textured ? GetTexture(TextureFrameAt(particle->age, true)) : nullptr;
        Submit(gfx::Primitive::TriangleFan, particle->quad, {}, texture, GetQuadDepthKey(particle->quad));
    }
}
