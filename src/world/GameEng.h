#pragma once

#include "base/Clock.h"
#include "engine/core/J8Camera.h"
#include "engine/core/J8Eng.h"
#include "engine/core/J8Light.h"
#include "engine/world/SkyLighting.h"
#include "world/CameraPath.h"

#include <array>
#include <functional>

// While set, the camera leaves the sound listener where it is.
inline bool g_bHoldListener = false;

// What the camera looks at. The main game tests the bits of these numbers to choose its fades.
enum class CameraMode : uint16_t
{
    Follow = 0,
    Dialogue = 1,   // the focus, from in front of it
    Returning = 2,  // follows again; lasts one whole frame
    CloseUp = 3,    // the focus, from further away
    Held = 4,       // stays where it is
};

enum class ViewMode
{
    Player = 1,
    Free = -1,
};

// How the camera keeps out of the zone. The zone's owner sets these, and empties them when it goes.
struct CameraObstacles
{
    std::function<void(Vector3& eye, float clearance)> keepAboveGround;
    std::function<void(Vector3& eye, const Vector3& target)> keepBeforeWalls;
    // What cannot be seen from below. It may stand over the player's head.
    std::function<float(const Vector3& eye)> waterHeight;
};

class CGameEng;
inline CGameEng* g_pGameEng = nullptr;

// The engine as the game uses it: the device, with the camera and the lights of the world.
class CGameEng : public CJ8Eng
{
public:
    CGameEng() { g_pGameEng = this; }
    ~CGameEng() override { g_pGameEng = nullptr; }

    static constexpr std::string_view kPathFile = "Record\\RecordList.dat";

    void SetDefaultRenderStates();

    // ---- Lights: the sun, a fill light along the view, and a lamp that goes with the player

    void CreateDefaultLights();
    void DeleteLights() { m_lights.clear(); }
    // Null when there is no such light.
    CJ8Light* GetLight(size_t index) const;
    void EnableFirstLight();
    void SetThirdLightOn();

    // ---- The camera

    CJ8Camera& GetCamera() { return m_camera; }
    void SetObstacles(CameraObstacles obstacles) { m_obstacles = std::move(obstacles); }
    // Ends whatever movement is under way: a shake, a smooth zoom, the close-up's circling.
    void ResetCameras();
    void DisableFog() { m_camera.EnableFog(false); }

    // Places and applies the camera, the lights and the listener for this frame. The player faces -z,
    // turned by `rotation`. Without a sky the lights keep their colours.
    void UpdateCamera(const SkyLighting* sky, const Vector3& position, const Quaternion& rotation,
                      float height);

    CameraMode GetCameraMode() const { return m_cameraMode; }
    void SetCameraMode(CameraMode mode);
    bool IsFollowing() const;
    // A camera that flies a path does not obey the player.
    bool IsCameraLocked() const { return m_playback.has_value(); }

    // The larger the screen, the further away the eye may go. What reaches this far from it on a small one
    // must reach as much further.
    static float ReachFromEye(float onSmallScreen);
    void ZoomBy(float distance);
    void TiltBy(float radians);
    // Rates and deltas are per second, as of a held key.
    void Zoom(float delta) { ZoomBy(delta * g_fFrameTime); }
    // Zooms at this rate, which then runs out. Call it in every frame, with 0 to let it go on.
    void SmoothZoom(float rate);
    void Tilt(float rate) { TiltBy(rate * g_fFrameTime); }
    // The yaw is the direction from the player to the eye.
    float GetYaw() const { return m_yaw; }
    void SetYaw(float radians) { m_yaw = WrapAngle(radians); }
    void Turn(float radians) { SetYaw(m_yaw + radians); }
    // One frame's turn towards the player's back.
    void FollowPlayer();
    void StartShake();

    // What the dialogue and close-up modes look at, and the way that it faces.
    void SetFocus(const Vector3& point, const Vector3& facing);
    // One frame of the camera's circle around a character that is being transformed.
    void StepTransformation();

    // ---- The free camera, which is moved through GetCamera, and its paths

    void SetViewMode(ViewMode mode) { m_viewMode = mode; }
    bool IsFreeCamera() const { return m_viewMode == ViewMode::Free; }
    const Vector3& GetFreeCameraPosition() const { return m_camera.GetEye(); }

    bool IsRecordingPath() const { return m_recording; }
    void SetPathRecording(bool recording) { m_recording = recording; }
    void RecordPathFrame(const Vector3& position, const Vector3& direction, TimePoint time);
    void ClearPath() { m_path.Clear(); }
    bool SavePath() const { return m_path.Save(kPathFile); }
    bool LoadPath(std::string_view fileName = kPathFile) { return m_path.Load(fileName); }

    // Playback stops by itself at the path's end.
    bool IsPlayingPath() const { return m_playback.has_value(); }
    void SetPathPlayback(bool playing);
    // Flies the zone's own path between two of its moments; to its end unless `to` is the later one.
    void StartZonePath(int zone, float from, float to);

    // ---- Values that the game keeps here

    // Whether the windows can be seen. The player may have hidden them, and a flight of the camera does, but
    // not from somebody who must be told that the connection was lost.
    bool IsInterfaceShown() const;
    void SetInterfaceOff(bool off) { m_interfaceOff = off; }

private:
    struct Playback
    {
        TimePoint start;  // of the path's time 0
        float end = 0;    // in the path's time
    };

    void UpdateLights(const SkyLighting* sky, const Vector3& playerHead);
    void PlaceCamera(const Vector3& playerHead);
    bool PlaceOnPath();
    void PlaceAround(const Vector3& target, float yaw, float pitch, float distance);
    void KeepBeforeWalls(Vector3& eye, const Vector3& target);
    float FindClearPitch(const Vector3& target, float yaw, float pitch, float distance) const;
    bool SeesPlayer(const Vector3& eye, const Vector3& head) const;
    Vector3 ShakeOffset();

    CJ8Camera m_camera;
    CameraObstacles m_obstacles;
    std::vector<std::unique_ptr<CJ8Light>> m_lights;

    CameraMode m_cameraMode = CameraMode::Follow;
    bool m_returnShown = false;
    ViewMode m_viewMode = ViewMode::Player;

    float m_yaw = kPi;
    float m_pitch = ToRadians(22);
    float m_distance = 9;
    float m_heldUp = 0;    // how much steeper than m_pitch the view is, over the ground
    float m_heldBack = 0;  // how much nearer than m_distance the eye is, for a wall
    float m_zoomRate = 0;
    std::optional<float> m_playerYaw;
    std::optional<float> m_headHeight;
    std::optional<int64_t> m_shakeStart;

    Vector3 m_focus;
    float m_focusYaw = 0;
    float m_circleAngle = 0;

    CameraPath m_path;
    bool m_recording = false;
    std::optional<Playback> m_playback;

    bool m_interfaceOff = false;
};
