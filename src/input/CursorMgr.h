#pragma once

#include <functional>

enum class CursorKind
{
    Normal,
    Attack,
    Talk,
    PickUp,
};

// Gives the mouse pointer the shape that fits what it points at.
class CCursorMgr
{
public:
    CCursorMgr();
    ~CCursorMgr();
    CCursorMgr(const CCursorMgr&) = delete;
    CCursorMgr& operator=(const CCursorMgr&) = delete;

    // The game tells what lies under the pointer. Without a chooser the pointer stays normal.
    void SetChooser(std::function<CursorKind()> chooser);
    void Tick();
    CursorKind Kind() const { return m_kind; }

    void HideCursor(bool hide);

    // Set while the player sells to an NPC: item tooltips then show what an item fetches.
    bool ShowsSellValue() const { return m_showsSellValue; }
    void SetShowsSellValue(bool shows) { m_showsSellValue = shows; }

private:
    void Show(CursorKind kind);

    std::function<CursorKind()> m_chooser;
    CursorKind m_kind = CursorKind::Normal;
    bool m_showsSellValue = false;
};

inline CCursorMgr* g_pCursorMgr = nullptr;
