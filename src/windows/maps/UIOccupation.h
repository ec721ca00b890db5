#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CLifeEntity;

// How far the character nearby leans to either faction. The window comes and goes with the character.
class CUIOccupation : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags, Point, Point) override { return kMouseIgnored; }
    void Tick() override;

private:
    void MoveMarker(const CLifeEntity& character);

    std::array<CJ8UIBase*, 2> m_winMarks{};
    CJ8UIBase* m_marker = nullptr;
    CJ8UIBase* m_bar = nullptr;
    int m_offset = 0;  // of the marker; 0 until it has moved
};
