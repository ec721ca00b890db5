#pragma once

#include "engine/character/Surface.h"
#include "engine/core/J8PMeshInstance.h"

// A rigid mesh that a character carries on one of its mounts.
class CJ8CPlugBase : public CJ8FileObject
{
public:
    static constexpr int kWeaponType = 0;  // the only type that draws a trail

    CJ8CPlugBase() { AddType(ObjectType::CharacterPlug); }

    void Release() override;
    bool Load(LoadContext& file) override;
    void CopyTo(CJ8CPlugBase& target) const;

    int GetType() const { return m_type; }
    bool IsVisible() const { return m_visible; }
    void SetVisible(bool visible) { m_visible = visible; }

    // Both are indices into the character's throw weapons: where the plug belongs, and where it is now.
    int GetJointIndex() const { return m_jointIndex; }
    int GetMountIndex() const { return m_mountIndex; }
    void SetJointIndex(int index) { m_jointIndex = index; }
    void SetMountIndex(int index) { m_mountIndex = index; }

    // All zero leaves the mesh as it is.
    void SetScale(const Vector3& scale) { m_scale = scale; }

    // Sets the second texture: the shine or the overlay.
    J8Texture* SetTexture(std::string_view fileName);
    CJ8PMeshInstance& Mesh() { return m_mesh; }
    const CJ8PMeshInstance& Mesh() const { return m_mesh; }

    // What the mesh is drawn with on a mount that has this matrix.
    Matrix44 GetWorldMatrix(const Matrix44& mount) const;
    void RenderMesh(const Matrix44& mount, float opacity);

protected:
    // Each version of the file has what those before it have.
    enum class Version
    {
        First = 0,
        SecondTexture = 1,
        JointIndex = 2,
        TrailTexture = 3,
    };

    Version m_version = Version::First;

private:
    Vector3 m_scale;
    Surface m_surface;

    // These come last and together: they are all that a frame reads of an empty plug.
    CJ8PMeshInstance m_mesh;
    int m_type = kWeaponType;
    int m_jointIndex = -1;
    int m_mountIndex = -1;
    bool m_visible = true;
};
