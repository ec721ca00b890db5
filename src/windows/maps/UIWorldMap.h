#pragma once

#include "ui/Pending.h"
#include "windows/maps/ZoneMapWnd.h"

#include <array>

// The map of the world. A click on a zone shows its map or, where the server has opened the window for a
// journey, asks to be taken there.
class CUIWorldMap : public ZoneMapWnd
{
public:
    // For a journey; otherwise the player only looks around.
    void SetWarpMode(bool on);
    // The server would take the player to the zone. `flag` chooses the question.
    void OnWarpReply(uint8_t zoneId, uint8_t flag);
    void OnWarpRefused() { m_request.End(); }
    // With linked zones, each shows and leads to its counterpart.
    void SetGameMode(bool linkedZones);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;

private:
    // Only the zone where the player is: no other is known to have it.
    bool ShowsOwnHouse() const override;

    struct ZoneImage
    {
        int32_t zoneId;
        CJ8UIBase* lit;
        CJ8UIBase* plain;
    };

    // ---- The world

    void UpdateZoneImage(const ZoneImage& image, Point point) const;
    void ShowZoneTooltip(const ZoneImage& image) const;
    void ShowWarTooltip(Point point) const;
    void Press(Point point);
    void PressSwitch(Point point);
    // Where a journey to the zone of an image leads.
    int32_t DestinationOf(int32_t imageZoneId) const;
    void RequestWarp(int32_t zoneId);

    // ---- One zone

    bool IsZoneShown() const;
    void OpenZone(int32_t zoneId);
    void CloseZone();
    // For a game master: where the pointer is, and a press goes there.
    void PointAt(Point point, bool pressed);

    void TickGameMode();

    std::vector<ZoneImage> m_zones;
    CJ8UIImage* m_world = nullptr;
    std::array<CJ8UIBase*, 2> m_warImages{};
    std::array<CJ8UIImage*, 4> m_modeImages{};
    std::array<CJ8UIBase*, 2> m_modeAreas{};

    bool m_warpMode = false;
    bool m_linkedZones = false;
    Pending m_request{3};
    float m_worldAlpha = 0;
    float m_blinkLevel = 255;
};
