#pragma once

#include "base/Math.h"
#include "engine/core/J8Transform.h"

#include <array>
#include <memory>

class CJ8FXBundle;
class J8Texture;

// The two markers on the ground: the ring under the selected target, and the area of a skill being aimed.
class CJ8PickDecal : public CJ8Transform
{
public:
    // The ring's colour.
    enum class Kind : uint8_t
    {
        Red,
        Green,
        White,
        Blue,
        Grey,
    };

    CJ8PickDecal();
    CJ8PickDecal(const CJ8PickDecal&) = delete;
    CJ8PickDecal& operator=(const CJ8PickDecal&) = delete;
    ~CJ8PickDecal() override;

    // Forgets the ring's effect and loads the textures that are still missing.
    void Init();
    void Release() override;

    // A failure is shown to the player and leaves an empty effect.
    void LoadCursor(std::string_view fileName);
    void LoadSkillDecal(std::string_view fileName);

    // Only kept for the callers.
    void SetPosition(const Vector3& position) { m_pickPosition = position; }
    const Vector3& GetPosition() const { return m_pickPosition; }

    void SetKind(Kind kind);
    Kind GetKind() const { return m_kind; }
    void SetTargetPosition(const Vector3& position) { m_targetPosition = position; }
    void SetTargetScale(float scale) { m_targetScale = scale; }
    float GetTargetScale() const { return m_targetScale; }
    // An inactive ring is not shown. A running one turns inactive by itself within ten seconds.
    void SetTargetInactive(bool inactive) { m_targetInactive = inactive; }
    bool IsTargetInactive() const { return m_targetInactive; }

    void SetSkillPosition(const Vector3& position) { m_skillPosition = position; }
    const Vector3& GetSkillPosition() const { return m_skillPosition; }
    void SetSkillScale(float scale);
    void ShowSkillDecal(bool shown) { m_skillShown = shown; }
    bool IsSkillDecalShown() const { return m_skillShown; }

    void Tick(float frame = kAdvanceFrame) override;
    void Render();

private:
    static constexpr size_t kKindCount = 5;
    static constexpr size_t kTexturedParts = 2;

    std::array<std::array<std::shared_ptr<J8Texture>, kTexturedParts>, kKindCount> m_textures;
    std::unique_ptr<CJ8FXBundle> m_cursor;
    std::unique_ptr<CJ8FXBundle> m_skillDecal;
    Vector3 m_pickPosition{};
    Vector3 m_targetPosition{};
    float m_targetScale = 1;
    Vector3 m_skillPosition{};
    Kind m_kind = Kind::Red;
    bool m_targetInactive = false;
    bool m_skillShown = false;
};

inline CJ8PickDecal* g_pPickDecal = nullptr;
