/*
 * Shows a character in a rectangle of the screen, seen by a camera that has nothing to do with the
 * world's. TickPreview moves the animation, the pose and the effects on; RenderInRect and
 * RenderInRectFacing draw the figure and share BeginPreview for the device's state. Both drawing
 * methods borrow three things: the device's state, which a StateScope covers, the global camera,
 * which EffectCamera gives back, and members such as m_level, which they write back by hand. A
 * return added between the exchange and the write-back would leave the character at the preview's
 * level.
 */
#include "base/Log.h"
#include "engine/character/J8CPart.h"
#include "engine/character/J8Chr.h"
#include "engine/character/J8FXPlugList.h"
#include "engine/character/Slots.h"
#include "engine/core/CameraState.h"
#include "engine/core/Device.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Light.h"
#include "platform/gfx/Device.h"

#include <limits>
#include <utility>

namespace
{
constexpr Vector3 kUp{0, 1, 0};
constexpr float kNearPlane = 1;
constexpr float kFarPlane = 100;
constexpr float kFacingDistance = 50;
constexpr float kFacingFieldOfView = ToRadians(6);

Rect ScreenArea()
{
    const gfx::Viewport& viewport = g_CameraState.viewport;
    return Rect::At({viewport.x, viewport.y}, {viewport.width, viewport.height});
}

// While it lives, effects turn to the preview's camera, and none is out of view. Shining metal, which reads
// the inverse view, keeps to the world's.
class EffectCamera
{
public:
    explicit EffectCamera(const Matrix44& view) : m_world(g_CameraState)
    {
        const Matrix44 inverse = view.Inverse();
        g_CameraState.view = view;
        // The rows of the inverse are the camera's axes in world space. They are normalised
        // because a preview's view also contains the inverse of a scaled model, so they need not
        // have length 1.
        for (int axis = 0; axis < 3; ++axis)
            g_CameraState.billboard.SetRow(axis, inverse.Row(axis).Normalized());
        g_CameraState.eye = inverse.GetPos();
        g_CameraState.lookAt = g_CameraState.eye + g_CameraState.billboard.Row(2);
        g_CameraState.farDistance = std::numeric_limits<float>::max();
        g_CameraState.planes = {};
    }
    // A copy would write the saved camera back a second time, at the end of its own life.
    EffectCamera(const EffectCamera&) = delete;
    EffectCamera& operator=(const EffectCamera&) = delete;
    ~EffectCamera() { g_CameraState = m_world; }

private:
    CameraState m_world;
};

// The caller holds a state scope.
void BeginPreview(gfx::Device& device, const Rect& area, const Matrix44& view, float fieldOfView)
{
    // Divides by the height, so both callers turn an empty area away first.
    const float aspect = static_cast<float>(area.Width()) / static_cast<float>(area.Height());
    device.SetViewport({area.left, area.top, area.Width(), area.Height()});
    device.SetView(view);
    device.SetProjection(Matrix44::Perspective(fieldOfView, aspect, kNearPlane, kFarPlane));

    device.SetBlending(false);
    device.SetDepthTest(true);
    device.SetFog(true);
    device.SetColorOp(0, gfx::StageOp::SelectArg1, gfx::StageArg::Diffuse);
    device.SetFilter(0, gfx::Filter::Linear);
    device.SetMipFilter(0, gfx::Filter::Linear);
    // The depth test is on, so depth left in the rectangle by what was drawn there before could
    // hide the figure.
    device.Clear({.depth = 1.0f}, area);
}

void UseOneWhiteLight(gfx::Device& device, const Vector3& direction)
{
    LightInfo light;
    light.SetDirectional(0, direction, {1, 1, 1, 1});
    device.DisableLights();
    device.SetLight(0, light);
    device.EnableLight(0, true);
}

Matrix44 OrbitView(const PreviewRequest& request, const Vector3& target)
{
    const Vector3 at = target + request.offset;
    // With pitch and yaw 0 and a distance of 5 the eye stands at (0, 0, -5) from the point and
    // looks along +z; the angles swing it round that point.
    const Vector3 back =
        Vector3{0, 0, -request.distance} * Matrix44::RotationXYZ({request.pitch, request.yaw, 0});
    return Matrix44::LookAt(at + back, at, kUp);
}

// Keeps the character where it would be in the whole area when only a part of that is on screen.
float SideShift(const FacingPreviewRequest& request, const Rect& shown)
{
    const float cutOff = static_cast<float>(request.area.Width() - shown.Width());
    // For an area 400 wide and 200 high of which 300 are shown, with a widthFactor of 1, the shift
    // is 0.5 * 100 / 200 = 0.25. An area that is wholly on screen gives 0.
    const float shift = 0.5f * request.widthFactor * cutOff / static_cast<float>(request.area.Height());
    return shown.left > request.area.left ? -shift : shift;
}
}  // namespace

// Because SetAnimation is called just when the frame has stopped moving, a clip that has come to
// rest starts again, and a new clipIndex passed in the middle of a clip waits until then.
void CJ8Chr::TickPreview(int clipIndex)
{
    constexpr float kEndlessHold = 1000;

    // A preview leaves the previous frame where SetAnimation put it: at the clip's end.
    if (Primary().previousFrame == Primary().frame)
        SetAnimation(clipIndex, true, true, 0, kEndlessHold);
    // The order matters: the pose is computed from the new frame, and the effects further down are
    // placed by the joint matrices of that pose.
    AdvanceAnimation();
    ComputePose();
    TickThrowWeapons(kAdvanceFrame);

    // From the front: how the figure will be turned is known only when it is drawn.
    const EffectCamera camera(Matrix44::LookAt(m_position - Vector3{0, 0, kFacingDistance}, m_position, kUp));
    // A plug that is out of view is not ticked. Under the world's camera the effects of a
    // previewed character could therefore stand still.
    TickTrailsAndEffects();
}

void CJ8Chr::RenderInRect(const PreviewRequest& request)
{
    // The divisor splits a half turn: 4 gives a field of view of 45 degrees, and 0 has no meaning.
    if (request.fovDivisor == 0 || !g_pD3DDevice)
        return;
    // Must precede GetJointMatrix below, so that the camera aims at the joint as it is in the
    // requested frame. The pose changes even if the area is then rejected.
    PoseAt(request.frame);

    const Rect& area = request.area;
    const Rect screen = ScreenArea();
    if (area.left > screen.right || area.right < screen.left || area.top > screen.bottom ||
        area.bottom < screen.top)
        return WriteLog("out of bounds (Render-Rect)");
    if (area.IsEmpty() || area.Width() > screen.Width() || area.Height() > screen.Height())
        return;

    // The view undoes this matrix again, so that the effects, which are drawn in world space, stay on the
    // figure.
    const Matrix44 model = Matrix44::Scaling(request.scale) * m_matrix;
    // The view starts by undoing the model matrix, so the joint's position and request.target are
    // both taken in the figure's own space, not in the world's.
    const Matrix44* joint = GetJointMatrix(request.targetJoint);
    const Matrix44 view = model.Inverse() * OrbitView(request, joint ? joint->GetPos() : request.target);

    gfx::Device& device = *g_pD3DDevice;
    gfx::StateScope scope(device);
    BeginPreview(device, area, view, kPi / request.fovDivisor);
    device.SetWorld(model);
    // The light shines along the figure's own z axis and so turns with it. Normalising takes out
    // the scale.
    if (request.light)
        UseOneWhiteLight(device, model.Row(2).Normalized());

    // DeformSkinsClamped picks the skins by m_level while the parts below are drawn at kNearLevel,
    // so the two have to agree.
    const int level = std::exchange(m_level, kNearLevel);
    DeformSkinsClamped();
    const float opacity = request.keepOpacity ? m_opacity : 1;
    const EffectCamera camera(view);
    // The parts are drawn directly and not through Render(), which would add the shadow, the decal
    // and the plugs.
    ForEachFilled(m_parts, [opacity](CJ8CPart& part) { part.Render(kNearLevel, opacity, true); });
    if (m_fxPlugs)
        m_fxPlugs->Render();
    // What is translucent must be drawn while the preview's camera is still set.
    CJ8AlphaPrimitiveMgr::Render();
    m_level = level;
}

void CJ8Chr::RenderInRectFacing(const FacingPreviewRequest& request)
{
    if (m_joints.empty())
        return WriteLog("out of bounds (joint index)");
    // Unlike RenderInRect, this draws into the visible part of an area that crosses the screen's
    // edge.
    const Rect area = request.area.Intersection(ScreenArea());
    if (area.IsEmpty() || !g_pD3DDevice)
        return;

    const Vector3 at = m_position + Vector3{SideShift(request, area) + request.offset.x, request.offset.y, 0};
    // The x and y offsets move the eye and its target together, but z moves the eye alone: an
    // offset.z of 10 leaves it 40 from the target instead of 50.
    const Vector3 eye = at + Vector3{0, 0, request.offset.z - kFacingDistance};
    const Matrix44 model = Matrix44::Scaling({request.scale, request.scale, request.scale}) *
                           Matrix44::RotationYawPitchRoll(request.yaw, request.pitch, request.roll) *
                           m_matrix;

    const Matrix44 view = model.Inverse() * Matrix44::LookAt(eye, at, kUp);

    gfx::Device& device = *g_pD3DDevice;
    gfx::StateScope scope(device);
    BeginPreview(device, area, view, kFacingFieldOfView);
    device.SetLighting(false);

    const int level = std::exchange(m_level, kNearLevel);
    // Render() sets the device's lighting from this option before it draws the parts, so switching
    // off the device alone would not last. The device's own switch matters for the decal, which is
    // drawn earlier.
    const bool lighting = std::exchange(m_options.lighting, false);
    const EffectCamera camera(view);
    Render();
    CJ8AlphaPrimitiveMgr::Render();
    m_options.lighting = lighting;
    m_level = level;
}
