#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIImage;
class CJ8UIString;

// The score of a war about ore. A click exchanges its two pictures, of which the first has a look for each
// state of the war.
class CUIMineralScore : public CJ8UIBase
{
public:
    void Update(int frame, int32_t score);

    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    static constexpr int kFrameCount = 3;

    std::array<CJ8UIImage*, 2> m_images{};
    CJ8UIString* m_score = nullptr;
    float m_frameHeight = 0;  // of its texture's
};
