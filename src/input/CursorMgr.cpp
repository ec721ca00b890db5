/*
 * Each Tick asks the chooser what kind of pointer fits, and passes a shape to the platform only
 * when that kind differs from the one last shown.
 */
#include "input/CursorMgr.h"

#include "platform/Cursor.h"

#include <utility>

using platform::CursorShape;

namespace
{

CursorShape ShapeOf(CursorKind kind)
{
    switch (kind)
    {
    case CursorKind::Attack: return CursorShape::Crosshair;
    case CursorKind::Talk:
    case CursorKind::PickUp: return CursorShape::Hand;
    default: return CursorShape::Arrow;
    }
}

}  // namespace

CCursorMgr::CCursorMgr()
{
    g_pCursorMgr = this;
    // Tick would skip this, since m_kind already starts as Normal.
    Show(CursorKind::Normal);
}

CCursorMgr::~CCursorMgr()
{
    g_pCursorMgr = nullptr;
    Show(CursorKind::Normal);
    HideCursor(false);
}

void CCursorMgr::SetChooser(std::function<CursorKind()> chooser)
{
    m_chooser = std::move(chooser);
    // Without a chooser the pointer returns to normal at once; a new chooser is first asked at the
    // next Tick.
    if (!m_chooser)
        Tick();
}

void CCursorMgr::Tick()
{
    const CursorKind kind = m_chooser ? m_chooser() : CursorKind::Normal;
    if (kind != m_kind)
        Show(kind);
}

void CCursorMgr::HideCursor(bool hide)
{
    platform::SetCursorVisible(!hide);
}

void CCursorMgr::Show(CursorKind kind)
{
    m_kind = kind;
    platform::SetCursorShape(ShapeOf(kind));
}
