#pragma once

#include "base/Color.h"
#include "base/Math.h"
#include "engine/core/ResourceRef.h"
#include "ui/Blink.h"
#include "ui/J8UIBase.h"

#include <array>

class CJ8UIString;
class J8Texture;
struct ZoneTableRow;

// What an NPC's mark says of its quests.
enum class QuestMark : uint8_t
{
    None = 0,
    UnderWay = 1,
    Ready = 3,
    ToDo = 4,
};

struct MapMark
{
    int32_t npcId = -1;
    uint8_t kind = 0;
    std::string name{};
    Vector3 position{};
    CJ8UIBase* icon = nullptr;  // a child of the map
    Color color = 0xFFDADA00;
    bool blinks = false;
    QuestMark questState = QuestMark::None;
};

struct HouseMark
{
    Vector3 position{};
    std::string name{};
    CJ8UIBase* icon = nullptr;
};

// The mini-map: the zone's picture through a round mask, centred on the local player. It is also the base
// of the larger maps.
class CUIMap : public CJ8UIBase
{
public:
    static constexpr int32_t kNoNpc = -1;

    CUIMap();
    ~CUIMap() override;

    void CreateDeviceObjects();
    // When a zone has been loaded. The first call shows the window.
    bool SetWorldSize(float width, float depth);
    void SetZone(const ZoneTableRow* zone);
    void SetMyPos(const Vector3& position, float direction);
    void Zoom(bool in);

    // Without a row, the own zone's says whether the channel is secret.
    void SetChannelText(const std::string& text, const ZoneTableRow* zone = nullptr);
    // Channels count from 0; a negative one is left out.
    void SetZoneNameWithChannel(int channel);
    const std::string& GetZoneNameText() const;
    void SetZoneNameTooltip(std::string_view text);

    Point GetMapImagePos() const;
    // What the clock hangs under; null when the layout has none.
    const CJ8UIBase* GetClockFrame() const;

    // Unscaled coordinates are map pixels already.
    virtual Vector2 WorldToMap(float x, float z, bool scaled = true) const;
    // The rectangle's left and right are x, its top and bottom z.
    virtual Rect WorldRectToMap(const Rect& world, bool scaled = true) const;

    // ---- Marks (UIMapMarks.cpp)

    void BuildNpcMarks(int32_t zoneId);
    void SetQuestMark(int32_t npcId, QuestMark state);
    // kNoNpc stops all blinking.
    void BlinkMark(int32_t npcId);
    // A house of that name is moved instead.
    void AddHouseMark(float x, float z, const std::string& name);
    virtual void ArrangeMarks();
    const std::vector<MapMark>& GetMarks() const { return m_marks; }

    void Release() override;
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool MoveOffset(int dx, int dy, bool keepClip = false) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;
    void OnDeviceLost() override;
    void OnDeviceReset() override;

protected:
    enum class Orientation
    {
        NoMap,
        Turned,   // +z runs right and +x down
        NorthUp,  // +x runs right and +z up
    };

    static constexpr size_t kPartyMarkCount = 6;

    virtual void DrawArrow(bool draw) const;
    // Places, shows and spreads the icons after a change of their own.
    virtual void RefreshMarks() { ArrangeMarks(); }
    void PlaceIcon(CJ8UIBase& icon, const Vector3& position) const;
    bool IsBlinkedOut(const MapMark& mark) const { return m_blinkedOut && mark.blinks; }
    void SpreadMarks();
    // World units to a pixel.
    Vector2 GetScale() const;

    CJ8UIImage* m_image = nullptr;
    std::array<CJ8UIBase*, kPartyMarkCount> m_partyMarks{};
    std::vector<MapMark> m_marks;
    std::vector<HouseMark> m_houses;

    Orientation m_orientation = Orientation::NoMap;
    int32_t m_zoneId = -1;
    uint8_t m_mapKind = 0;
    Vector2 m_worldSize;
    float m_virtualSize = 512;  // of the whole picture, in pixels
    Point m_origin;             // where its corner lies on the screen
    Vector3 m_myPos;
    float m_myDirection = 0;

private:
    void CreatePartyMarks();
    CJ8UIBase& CreateIcon(std::string_view layoutFile);
    void CentreOn();
    void CentreAt(Point pixel);
    void ScrollUV();
    bool IsInsideWorld() const;
    bool IsArrowInside() const;
    void UpdateHoverTooltip(Point point);
    void UpdateMarkPositions();
    void TickBlink();
    void DrawMaskedMap() const;

    CJ8UIString* m_zoneName = nullptr;
    CJ8UIString* m_myPosText = nullptr;
    CJ8UIString* m_channel = nullptr;
    CJ8UIBase* m_posFrame = nullptr;
    ResourceRef<J8Texture> m_mask;

    int m_zoomLevel = 0;
    bool m_shownOnce = false;
    Blink m_blink;  // runs while a mark blinks
    bool m_blinkedOut = false;
};
