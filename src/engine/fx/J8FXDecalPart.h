/*
 * Declares a ground quad whose record holds the settings from the file, while the members after it
 * hold the state that play derives from them.
 */
#pragma once

#include "engine/fx/FXColorTable.h"
#include "engine/fx/FXQuad.h"
#include "engine/fx/J8FXPart.h"

// A textured quad that lies level under its bundle, turning and growing.
class CJ8FXDecalPart final : public CJ8FXPart
{
public:
    CJ8FXDecalPart();

    bool Load(LoadContext& file) override;
    bool Save(ByteWriter& file) override;
    void CopyFrom(const CJ8FXPart& source) override;

    void Reset() override;
    bool Tick() override;
    void Render() override;

    std::optional<Vector3> GetPosition() override { return m_worldPosition + m_center; }

private:
    // Each pair is along x and along z.
    struct Record
    {
        Vector2 size{1, 1};
        Vector2 growth;
        Vector2 growthAcceleration;
        bool loopsTextures = false;
        float heightOffset = 0;
        FXColorTable colors;
    };

    // Brings back the size but not the growth speed, which carries over from the loop before.
    void OnLoop() override { m_size = m_record.size; }

    float Height() const { return GetGroundHeight() + m_record.heightOffset + m_worldPosition.y; }
    void BuildQuad();
    void Grow();
    void PlaceQuad();

    Record m_record;
    Vector2 m_size{1, 1};
    Vector2 m_growth;
    int m_textureFrame = 0;
    // Offset from m_worldPosition, already turned by the owner's heading. PlaceQuad sets it, so
    // GetPosition answers for the last Tick.
    Vector3 m_center;
    FXQuad m_quad;
};
