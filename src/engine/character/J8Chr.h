#pragma once

#include "base/Color.h"
#include "engine/character/AnimState.h"
#include "engine/character/J8TransformCollision.h"
#include "engine/character/PreviewRequest.h"
#include "engine/core/ObjectPool.h"

#include <array>
#include <memory>
#include <span>
#include <vector>

namespace gfx
{
class Device;
class Texture;
}  // namespace gfx

class CJ8AnimList;
class CJ8CPart;
class CJ8CPlug;
class CJ8FXPlugList;
class CJ8Joint;
class CJ8SkinDecal;
class CJ8ThrowWeapon;
class FXPlugHolder;

// As the blend time of SetAnimation: the clip's own.
constexpr float kClipBlendTime = FLT_MIN;

// A skinned, animated character (".j8chr"): a joint tree, the parts that it deforms and the plugs that
// it carries. Whatever takes an index gives null, or does nothing, for one that is out of range.
class CJ8Chr : public CJ8TransformCollision, public Pooled<CJ8Chr, 100>
{
public:
    // Levels of detail.
    static constexpr int kCulled = -1;
    static constexpr int kNearLevel = 0;
    static constexpr int kFarLevel = 1;
    static constexpr int kMaxLevel = 4;

    // How the owner wants the character treated; these three kinds mean something here.
    static constexpr std::array<int, 2> kKindsSeenFromAfar{3, 4};
    static constexpr int kKindHiddenWhenCulled = 5;

    struct Options
    {
        int ownerKind = 0;
        bool cullAtFarDistance = false;  // instead of at the characters' sight
        bool noDistanceCull = false;
        bool levelByDistance = true;
        bool fullLevels = false;  // parts are drawn at levels beyond the far one too
        bool lighting = true;
        bool castShadow = true;
        Color shadowColor = kBlack;
        bool showDecal = false;
        bool afterimageInPlace = false;
    };

    // Sizes in the world, as of the last UpdateJoints.
    struct Extents
    {
        float height = 0;
        float radius = 0;
        float horizontalRadius = 0;
    };

    struct JointInfo
    {
        Matrix44 matrix;
        Vector3 position;
        Quaternion rotation;
        bool valid = false;
    };

    // Effects to add to a part or a plug, which has two slots for them.
    struct FXPlugRequest
    {
        int index = 0;
        std::span<const std::string> fileNames{};
        bool ofPlug = false;
        int slot = 0;
    };

    CJ8Chr();
    CJ8Chr(const CJ8Chr&) = delete;
    CJ8Chr& operator=(const CJ8Chr&) = delete;
    ~CJ8Chr() override;

    // Loading (J8ChrFile.cpp)

    void Release() override;
    bool Load(LoadContext& file) override;
    // Takes parts and plugs from their caches; one that cannot be loaded leaves a null slot.
    bool Load2(LoadContext& file) override;
    bool CopyTo(CJ8Transform& target) const override;

    const Vector3& GetFileScale() const { return m_fileScale; }
    const std::array<int32_t, 4>& GetOwnerValues() const { return m_ownerValues; }

    // Ticking and posing (J8Chr.cpp)

    Options& GetOptions() { return m_options; }
    const Options& GetOptions() const { return m_options; }
    // The transform that carries this character and outlives it, or null.
    void SetParent(const CJ8Transform* parent) { m_parent = parent; }

    // Culls, animates and poses. The owner keeps the world matrix current with ReCalcMatrix.
    void Tick(float frame = kAdvanceFrame) override;
    void TickAttached(float frame = kAdvanceFrame);
    void ReCalcMatrix() override;
    // Asks memory for what Tick and Render will read. In a crowd, call it one character ahead, and for the
    // lists that it walks two ahead.
    void Prefetch() const;
    void PrefetchLists() const;
    int GetLevel() const { return m_level; }
    void SetLevel(int level) { m_level = level; }

    void JointSet(std::string_view fileName);
    void RebuildJointArrays();
    CJ8Joint* GetRootJoint() const { return m_rootJoint.get(); }
    // The pose, in the character's own space.
    std::span<const Matrix44> GetJointMatrices() const { return m_jointMatrices; }
    const Matrix44* GetJointMatrix(int index) const;
    // Not valid for the root.
    JointInfo GetJointInfo(const Matrix44& world, int index) const;
    void ComputePose();
    void CopyPoseTo(CJ8Chr& target) const;

    // Measures box, radius and extents at the current frame.
    void UpdateJoints();
    void CalcBoundingBox() override { UpdateJoints(); }
    void UpdateHeight();
    // At the current frame, without taking it as the extent.
    float MeasureHeight() { return MeasureJoints().max.y * m_scale.y; }
    // Measures afresh, and makes the box the collision mesh.
    void RebuildCollisionBox();
    const Extents& GetExtents() const { return m_extents; }

    // Parts and plugs (J8ChrEquipment.cpp)

    void PartAlloc(int count);
    // "null" empties the slot and gives null; an empty name gives the emptied part.
    CJ8CPart* PartSet(int slot, std::string_view fileName);
    // Never reads a file: what is not cached is asked for, and the fallback is shown meanwhile.
    CJ8CPart* PartSetDeferred(int slot, std::string_view fileName, bool& loaded, std::string_view fallback);
    CJ8CPart* GetPart(int slot) const;
    int GetPartCount() const { return static_cast<int>(m_parts.size()); }
    void SetDiffuse(const ColorF& color);
    void RestoreMaterials();

    void PlugAlloc(int count);
    CJ8CPlug* PlugSet(int slot, std::string_view fileName);
    CJ8CPlug* PlugSetDeferred(int slot, std::string_view fileName, bool& loaded);
    CJ8CPlug* GetPlug(int slot) const;
    int GetPlugCount() const { return static_cast<int>(m_plugs.size()); }
    void AllocTrailBuffers();
    void UpdateTrails(float detailDistance = 0);

    // Throw weapons are the mounts on which plugs hang. One at rest is put in place when it is asked for, so
    // ask again in each frame.
    CJ8ThrowWeapon& AddThrowWeapon();
    CJ8ThrowWeapon* GetThrowWeapon(int index) const;
    CJ8ThrowWeapon* FindThrowWeapon(std::string_view name) const;
    int GetThrowWeaponCount() const { return static_cast<int>(m_throwWeapons.size()); }

    // Each of five stances has two sets of mounts, such as the hand and the back.
    void SetStance(int stance) { m_stance = stance; }
    void SwitchPlugMounts(bool first);
    int GetHeldMountFirst() const;
    int GetHeldMountSecond() const;
    // Makes the plug one of the two that have mounts of their own. A plug from elsewhere is copied.
    bool SetHeldPlug(int slot, const CJ8CPlug* plug, bool second);

    // Animation (J8ChrAnimation.cpp)

    const CJ8AnimList* AnimListSet(std::string_view fileName);
    const J8AnimClip* GetAnimClip(int index) const;
    // Gives the clip that played before, or -1, changing nothing, for a clip that does not exist.
    // A hold time of 0 is the clip's own.
    int SetAnimation(int index, bool keepPrimary = false, bool once = false, float blendTime = kClipBlendTime,
                     float holdTime = 0, bool resetSecondary = true);
    void AdvanceAnimation();
    AnimState& Primary() { return m_layers[0].state; }
    const AnimState& Primary() const { return m_layers[0].state; }
    AnimState& Secondary() { return m_layers[1].state; }
    const AnimState& Secondary() const { return m_layers[1].state; }
    float GetSpeed() const { return m_speed; }
    void SetSpeed(float speed) { m_speed = speed; }

    // 1 or 2 for the motion event that the last step met, else 0.
    int GetMotionEvent();
    // The lowest bit of one hexadecimal digit for each of the clip's sounds.
    uint16_t GetSoundEventFlags() const;
    void PlayMotionSounds() const;
    bool IsClipEventPassed(int index) const;
    void ApplyPassedClipEvent();
    void ApplyLastClipEvent();
    void ApplyMountEvent(ClipEvent::Kind kind);

    // Effects (J8ChrEffects.cpp)

    // The character's own effects; null when it has none.
    CJ8FXPlugList* GetFXPlugList() const { return m_fxPlugs.get(); }
    void LoadFXPlugList(std::string_view fileName);
    void TriggerFXPlug(int id);
    void StopFXPlug(int id, bool immediately = false);
    void RefreshFXPlugLists();
    // At once, and not at their own times.
    void PlayPartEffects();
    void AddFXPlugsByName(const FXPlugRequest& request);
    void RemovePartFXPlug(int index, bool ofPlug, int slot);

    // Action effects are started by the clips, as copies from a shared list.
    void SetFXPlugListByName(std::string_view fileName);
    void NewActionFXPlugList();
    CJ8FXPlugList* GetActionFXPlugList() const { return m_actionEffects.get(); }
    void TickFXEvents();
    void TriggerFXPlugByIndex(int index);
    void ResetFXPlugs();

    // Drawing (J8ChrRender.cpp, J8ChrPreview.cpp)

    float GetOpacity() const { return m_opacity; }
    void SetOpacity(float opacity) { m_opacity = opacity; }

    void Render();
    // Skins are shared: they keep this character's pose only until another is deformed.
    void DeformSkins(int level);
    void DeformSkinsClamped();

    CJ8SkinDecal& AddSkinDecal();
    CJ8SkinDecal* GetSkinDecal(int index) const;
    // These two number the decals from 1. Building a decal also selects it.
    void BuildSkinDecal(const CJ8CPart& part, int number);
    void SetSkinDecalImage(int number, const gfx::Texture* image, bool visible);
    void DeformSkinDecal(int index);

    // The owner marks a character that it wants drawn with an afterimage.
    void SetMark() { m_marked = true; }
    void ClearMark() { m_marked = false; }
    bool IsMarked() const { return m_marked; }
    void StartAfterimage();
    void RenderAfterimage();
    void ClearAfterimage() { m_ghosts.clear(); }

    // For a character that only RenderInRectFacing shows. Plays the clip again whenever it has ended.
    void TickPreview(int clipIndex);
    // Both leave the device's states as they were.
    void RenderInRect(const PreviewRequest& request);
    void RenderInRectFacing(const FacingPreviewRequest& request);

private:
    enum class Source
    {
        Files,
        Caches,
    };

    // While a secondary clip plays, each layer drives its own range of joints.
    struct Layer
    {
        AnimState state;
        int firstJoint = -1;
        int lastJoint = -1;
    };

    // Indices into the throw weapons, as a file stores them.
    struct StanceMounts
    {
        int32_t first = -1;
        int32_t second = -1;
        int32_t unused = -1;
        int32_t heldFirst = -1;
        int32_t heldSecond = -1;
    };

    struct Ghost
    {
        float frame;
        Vector3 position;
    };

    bool LoadOrRelease(LoadContext& file, Source source);
    bool LoadRecord(LoadContext& file, Source source);
    void LoadEquipment(LoadContext& file, Source source);
    void LoadLayers(LoadContext& file);
    void LoadThrowWeapons(LoadContext& file);
    bool AreJointIndicesSound() const;
    void CopyEquipmentTo(CJ8Chr& target) const;
    void CopyEffectsTo(CJ8Chr& target) const;
    void CopySkeletonTo(CJ8Chr& target) const;
    void FinishSkeleton();

    bool IsOutOfSight() const;
    bool IsOutOfView(const Vector3& feet, const Vector3& headBase) const;
    void StepFrames(float frame);
    void PoseAt(float frame);
    void PoseJoints(const AnimState& state, int first, int last);
    void TickPose(float frame);
    void TickThrowWeapons(float frame);
    void TickThrowWeapon(CJ8ThrowWeapon& weapon) const;
    CJ8ThrowWeapon* PutInPlace(CJ8ThrowWeapon* weapon) const;
    void TickTrailsAndEffects();
    BoundingBox MeasureJoints();
    void MakeCollisionBox();

    bool FitsSkeleton(const CJ8CPart& part) const;
    StanceMounts GetStanceMounts() const;
    void SampleTrail(CJ8CPlug& plug, const J8AnimClip& clip);
    void ApplyClipEvent(const ClipEvent* event);
    FXPlugHolder* FindFXPlugHolder(int index, bool ofPlug) const;

    Matrix44 GetSkinMatrix(int joint) const;
    std::span<const Matrix44> ComputeSkinMatrices() const;
    void RenderSkinDecal(gfx::Device& device);
    bool CastShadow();
    void RenderParts(float opacity, bool skipEffects = false);
    void RenderPlugs(float opacity, bool skipEffects = false);
    void QueueTrails(bool fog);
    void RenderEffects();
    void RenderGhost(gfx::Device& device, int number);

    const CJ8Transform* m_parent = nullptr;
    Options m_options;
    int m_level = kNearLevel;
    float m_opacity = 1;

    int32_t m_fileVersion = 0;
    Vector3 m_fileScale{1, 1, 1};
    std::array<int32_t, 4> m_ownerValues{};
    bool m_namesOnly = false;  // the file's parts and plugs are left for the owner to set

    ResourceRef<CJ8Joint> m_rootJoint;
    std::vector<CJ8Joint*> m_joints;
    std::vector<Matrix44> m_jointMatrices;
    std::shared_ptr<const Matrix44[]> m_inverseBindMatrices;  // one for each joint, shared with the copies
    Extents m_extents;

    ResourceRef<CJ8AnimList> m_animList;
    std::array<Layer, 2> m_layers;
    float m_speed = 1;

    std::vector<std::unique_ptr<CJ8CPart>> m_parts;
    std::vector<std::unique_ptr<CJ8CPlug>> m_plugs;
    std::vector<std::unique_ptr<CJ8ThrowWeapon>> m_throwWeapons;
    std::array<StanceMounts, 5> m_mounts;
    std::array<int, 2> m_heldSlots{-1, -1};
    int m_stance = -1;

    std::unique_ptr<CJ8FXPlugList> m_fxPlugs;
    ResourceRef<CJ8FXPlugList> m_actionEffectSource;
    std::unique_ptr<CJ8FXPlugList> m_actionEffects;
    std::vector<int> m_startedEffects;  // by the running clip; its next round leaves out their endless parts

    std::vector<std::unique_ptr<CJ8SkinDecal>> m_decals;
    int m_selectedDecal = -1;
    std::vector<Ghost> m_ghosts;
    bool m_marked = false;
};
