#pragma once

#include "base/Math.h"

#include <optional>

// Something that flies at characters, a frame time with each update.
class CMissile
{
public:
    explicit CMissile(int sourceSid) : m_sourceSid(sourceSid) {}
    CMissile(const CMissile&) = delete;
    CMissile& operator=(const CMissile&) = delete;
    virtual ~CMissile() = default;

    virtual void Update() = 0;
    virtual void Render() {}
    virtual bool IsFinished() const = 0;

    // Only a chain has one: where its next target stands.
    virtual std::optional<Vector3> GetChainAim() const { return std::nullopt; }

    int GetSourceSid() const { return m_sourceSid; }
    const Vector3& GetPosition() const { return m_position; }

protected:
    int m_sourceSid;
    Vector3 m_position;
};
