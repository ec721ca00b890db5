#pragma once

#include "base/Color.h"
#include "ui/J8UIBase.h"

#include <array>

class ChildBinder;
class CJ8UIString;

// The speech balloon over a character: a frame that grows upwards to fit its text.
class CUIChatBoard : public CJ8UIBase
{
public:
    // Hidden, on the balloons' layer.
    static UIPtr<CUIChatBoard> Create();

    CUIChatBoard();

    bool Load(LoadContext& file) override;
    void CopyTo(CJ8UIBase& target) const override;
    void Render() override;

    void SetImageColor(Color colour);
    // Colours the text.
    void SetKind(int chatKind);
    void SetText(std::string_view text);
    // Points the tail at the spot and shows the balloon.
    void ShowAt(Point foot);

private:
    static constexpr size_t kImageCount = 10;

    void BindChildren(const ChildBinder& bind);
    int TailCentre() const;
    void FitText();
    void FrameAround(const Rect& text);

    CJ8UIString* m_text = nullptr;
    std::array<CJ8UIImage*, kImageCount> m_images{};
};
