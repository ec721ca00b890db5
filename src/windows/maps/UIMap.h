#pragma once

#include "engine/core/ResourceRef.h"
#include "windows/maps/ZoneMapWnd.h"

class CJ8UIString;
class J8Texture;

// The mini-map: the zone's picture through a round mask, centred on the local player.
class CUIMap : public ZoneMapWnd
{
public:
    CUIMap();
    ~CUIMap() override;

    void CreateDeviceObjects();
    // When a zone has been loaded. The first call shows the window.
    void SetWorldSize(float width, float depth);
    void SetZone(const ZoneTableRow* zone);
    void SetMyPos(const Vector3& position, float direction);
    void Zoom(bool in);

    // Without a row, the own zone's says whether the channel is secret.
    void SetChannelText(const std::string& text, const ZoneTableRow* zone = nullptr);
    void ShowZoneTitle();
    void SetZoneNameTooltip(std::string_view text);

    Point GetMapImagePos() const;
    // What the clock hangs under; null when the layout has none.
    const CJ8UIBase* GetClockFrame() const;

    void Release() override;
    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;
    void OnDeviceLost() override;
    void OnDeviceReset() override;

private:
    void CentreOn();
    void CentreAt(Point pixel);
    void ScrollUV();
    void PlaceMarks() override;
    bool IsArrowInside() const;
    void UpdateHoverTooltip(Point point);
    bool IsOnPart(Point point) const;
    void DrawMaskedMap() const;

    Vector3 m_myPos;
    float m_myDirection = 0;

    CJ8UIString* m_zoneName = nullptr;
    CJ8UIString* m_myPosText = nullptr;
    CJ8UIString* m_channel = nullptr;
    CJ8UIBase* m_posFrame = nullptr;
    ResourceRef<J8Texture> m_mask;

    int m_zoomLevel = 0;
    bool m_shownOnce = false;
};
