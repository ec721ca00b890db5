#pragma once

#include "base/Color.h"
#include "base/Math.h"
#include "ui/Blink.h"
#include "ui/J8UIBase.h"
#include "world/quests/QuestMark.h"

#include <optional>

struct MapArrowLook;
struct ZoneTableRow;

struct MapMark
{
    int32_t npcId = -1;
    uint8_t kind = 0;
    std::string name{};
    Vector3 position{};
    CJ8UIBase* icon = nullptr;  // a child of the map
    Color color = 0xFFDADA00;
    bool blinks = false;
};

// World units along a side of the zone's map.
int GetMapSide(const ZoneTableRow& zone);

// The base of the windows with a zone's map: its picture, the marks of NPCs and houses, and the local
// player's arrow. It shows the whole zone; the mini-map moves along with the player.
class ZoneMapWnd : public CJ8UIBase
{
public:
    static constexpr int32_t kNoNpc = -1;

    using CJ8UIBase::CJ8UIBase;

    Vector2 WorldToMap(float x, float z) const;
    // The rectangle's left and right are x, its top and bottom z.
    Rect WorldRectToMap(const Rect& world) const;

    void BuildNpcMarks(int32_t zoneId);
    void SetQuestMark(int32_t npcId, QuestMark state);
    // kNoNpc stops all blinking.
    void BlinkMark(int32_t npcId);
    // Places and shows the icons, and pushes those of NPCs apart.
    void ArrangeMarks();
    const std::vector<MapMark>& GetMarks() const { return m_marks; }

    void Release() override;
    bool MoveOffset(int dx, int dy, bool keepClip = false) override;
    void Tick() override;

protected:
    enum class Orientation
    {
        NoMap,
        Turned,   // +z runs right and +x down
        NorthUp,  // +x runs right and +z up
    };

    // Puts the zone's map into the picture, or else the one for an unknown place, and builds the marks.
    void ShowZone(const ZoneTableRow& zone, std::string_view unknownPicture);
    bool IsInWorld(const Vector3& position) const;
    // The place under a pixel of the picture.
    Point MapToWorld(Point pixel, int side) const;
    virtual void PlaceMarks();
    virtual bool ShowsOwnHouse() const { return true; }
    void PlaceIcon(CJ8UIBase& icon, const Vector3& position) const;
    CJ8UIBase& CreateIcon(std::string_view layoutFile);
    bool IsBlinkedOut(const MapMark& mark) const { return m_blinkedOut && mark.blinks; }
    void DrawArrow(const Vector3& position, float direction, const MapArrowLook& look) const;
    // World units to a pixel.
    Vector2 GetScale() const;

    CJ8UIImage* m_image = nullptr;
    std::vector<MapMark> m_marks;
    std::optional<Vector3> m_house;    // the local player's, if it stands here
    CJ8UIBase* m_houseIcon = nullptr;  // a child; null without a house

    Orientation m_orientation = Orientation::NoMap;
    int32_t m_zoneId = -1;
    Vector2 m_worldSize;
    float m_virtualSize = 512;  // of the whole picture, in pixels
    Point m_origin;             // where its corner lies on the screen

private:
    Vector2 PixelsToMap(float x, float z) const;
    void SpreadMarks();
    void MarkHouse();

    Blink m_blink;  // runs while a mark blinks
    bool m_blinkedOut = false;
};
