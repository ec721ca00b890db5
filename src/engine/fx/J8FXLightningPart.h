#pragma once

#include "engine/core/BoundingBox.h"
#include "engine/fx/FXColorTable.h"
#include "engine/fx/J8FXPart.h"

#include <vector>

// A jagged ribbon that grows from a random point of one box to a random point of another, and flickers.
// Its age starts to count when it has arrived.
class CJ8FXLightningPart final : public CJ8FXPart
{
public:
    static constexpr int32_t kMaxBends = 98;

    CJ8FXLightningPart();

    bool Load(LoadContext& file) override;
    bool Save(ByteWriter& file) override;
    void CopyFrom(const CJ8FXPart& source) override;

    void Reset() override;
    bool Tick() override;
    void Render() override;

    std::optional<Vector3> GetPosition() override { return m_end; }

    // The boxes are in the owner's space unless the name says otherwise. With `reset` the bolt grows anew.
    void SetStartBox(const BoundingBox& box, bool reset) { SetBox(m_record.startBox, box, reset); }
    void SetEndBox(const BoundingBox& box, bool reset) { SetBox(m_record.endBox, box, reset); }
    void SetStartBoxWorld(const BoundingBox& box, bool reset) { SetStartBox(ToOwnerSpace(box), reset); }
    void SetEndBoxWorld(const BoundingBox& box, bool reset) { SetEndBox(ToOwnerSpace(box), reset); }
    static BoundingBox BoxAround(const Vector3& center, float halfSize);

private:
    struct Record
    {
        BoundingBox startBox;
        BoundingBox endBox;
        int32_t minBends = 0;
        int32_t maxBends = 0;
        float growthDuration = 0;
        bool loopsTextures = false;
        bool flat = false;  // the ribbon's width has no vertical part
        float jitter = 0;
        float minHalfWidth = 0;
        float maxHalfWidth = 0;
        float longestFlicker = 0;  // seconds for which one path may stay
        FXColorTable colors;
    };

    bool IsFinished() const override { return true; }

    void SetBox(BoundingBox& target, const BoundingBox& box, bool reset);
    BoundingBox ToOwnerSpace(const BoundingBox& box) const;
    void GrowTowards(const Vector3& target);
    void Flicker();
    void BuildPath();
    void BuildStrip(std::span<const Vector3> path);
    Vector3 SideOffset(const Vector3& point, const Vector3& direction, int widthSteps) const;

    Record m_record;
    Vector3 m_start;
    Vector3 m_end;
    float m_growthTime = 0;
    bool m_arrived = false;
    float m_timeToNextPath = 0;
    int m_textureFrame = 0;
    std::vector<gfx::ColorUvVertex> m_vertices;  // four for each segment
};
