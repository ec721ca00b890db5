#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"

class CJ8UIString;

// A small text box that hides itself three seconds after it was last shown.
class CMiniTooltip : public CJ8UIBase
{
public:
    void SetText(std::string_view text);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;
    void Render() override;

private:
    CJ8UIString* m_pTextDesc = nullptr;
    TimePoint m_fShownTime;
};
