#pragma once

#include "ui/J8UIBase.h"

class CJ8UIScrollBar;
class CJ8UIString;

// Tries heads, faces and sizes on the local player. Closing always undoes that: the server's answer brings
// the look that was chosen.
class CUICustomize : public CJ8UIBase
{
public:
    CUICustomize() : CJ8UIBase(Escape::Closes) {}

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;

private:
    struct Look
    {
        int scaleStep = 0;
        int32_t headId = 0;
        int32_t faceId = 0;
    };

    static Look CurrentLook();
    void StepHead(int step);
    void StepFace(int step);
    void StepScale(int step);
    void Submit();

    CJ8UIString* m_head = nullptr;
    CJ8UIString* m_face = nullptr;
    CJ8UIString* m_scale = nullptr;
    CJ8UIScrollBar* m_scaleBar = nullptr;
    std::optional<Look> m_saved;
};
