/*
 * Shows the score and one of two pictures, which a click exchanges. Load notes the height of one
 * frame, and Update needs it to pick the part of the first picture's texture.
 */
#include "windows/maps/UIMineralScore.h"

#include "ui/ChildBinder.h"

bool CUIMineralScore::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMineralScore");
    m_score = bind.Text("String_0");
    m_images = bind.Images<2>("Image_%d");
    m_images[0]->SetVisible(true);
    m_images[1]->SetVisible(false);
    m_frameHeight = m_images[0]->GetUVRect().bottom;
    return true;
}

void CUIMineralScore::Update(int frame, int32_t score)
{
    m_score->SetNumber(score);
    if (!m_images[0]->IsVisible() || frame >= kFrameCount)
        return;
    // Frames lie one below the other: with a height of 0.25, frame 2 runs from 0.5 to 0.75. While
    // the second picture shows, the frame stays unchanged.
    UVRect part = m_images[0]->GetUVRect();
    part.top = static_cast<float>(frame) * m_frameHeight;
    part.bottom = part.top + m_frameHeight;
    m_images[0]->SetUVRect(part);
}

MouseResult CUIMineralScore::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const CJ8UIImage* shown = m_images[m_images[0]->IsVisible() ? 0 : 1];
    if (TakesMouse() && (flags & mouse::kLeftPress) && shown->IsIn(point))
        for (CJ8UIImage* image : m_images)
            image->SetVisible(image != shown);
    return CJ8UIBase::MouseProc(flags, point, previous);
}
