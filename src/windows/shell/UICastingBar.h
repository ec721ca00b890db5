#pragma once

#include "ui/J8UIBase.h"

class J8UIProgress;

// Shows how far the local player's cast has come, for as long as it lasts.
class CUICastingBar : public CJ8UIBase
{
public:
    ~CUICastingBar() override;

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;

private:
    void ShowProgress();
    void PlaceLight();
    void StopSound();

    J8UIProgress* m_cast = nullptr;
    J8UIProgress* m_appraisal = nullptr;
    CJ8UIBase* m_pLight = nullptr;  // rides along the bar of an appraisal
    int m_hCastSound = -1;
};
