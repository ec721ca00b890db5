#pragma once

#include "engine/core/J8Transform.h"
#include "engine/core/ObjectPool.h"

#include <memory>

class CJ8Chr;
class CJ8FXBundle;
class CJ8Shape;

// An effect that is fastened to a character's joint, a shape or a matrix. The plug's position and
// rotation are relative to that. A plug without an effect does nothing.
class CJ8FXPlug : public CJ8Transform, public Pooled<CJ8FXPlug, 50>
{
public:
    static constexpr int kNone = -1;

    struct Options
    {
        int jointIndex = kNone;  // of a character's joint or a shape's part
        int id = kNone;          // by which the owner starts and stops it
        bool followJointRotation = false;
        bool keepFollowing = false;  // else the position is taken once after each start
        bool useOwnerRotation = false;
    };

    CJ8FXPlug();
    ~CJ8FXPlug() override;

    void Release() override;
    bool Load(LoadContext& file) override;
    // The copy has the source's serial and an effect of its own.
    void CopyFrom(const CJ8FXPlug& source, bool includeEndless);

    Options& GetOptions() { return m_options; }
    const Options& GetOptions() const { return m_options; }
    int GetSerial() const { return m_serial; }

    CJ8FXBundle* GetBundle() const { return m_bundle.get(); }
    // Loads the effect and starts it.
    void SetBundle(std::string_view fileName);

    void Start();
    void Stop(bool immediately);
    // Without waiting for their start times.
    void PlayAllParts();
    // Sends the parts that have no lifetime on to their end.
    void ResumeEndlessParts();

    // Each places the effect and ticks it, unless it is out of view. The owner's matrices must be current.
    void UpdateByCharacter(const CJ8Chr& owner);
    void UpdateByMatrix(const Matrix44& owner);
    void UpdateByShape(const CJ8Shape& owner);
    void Render();

private:
    void LoadBundle(std::string_view fileName, uint32_t option);
    bool IsRunning() const;
    void Place(const Matrix44& owner);
    bool UpdateVisibility();
    void TurnAndTick(const Matrix44& owner);

    std::unique_ptr<CJ8FXBundle> m_bundle;
    Options m_options;
    int m_serial;
    bool m_placed = false;
    bool m_visible = true;
};
