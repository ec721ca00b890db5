#pragma once

#include "ui/J8UIBase.h"

// A bar that uncovers its picture as the value grows.
class J8UIProgress : public CJ8UIBase
{
public:
    enum class Direction : int32_t
    {
        Rightwards,
        Leftwards,
        Upwards,
        Downwards,
    };

    // The sub-roles of its images.
    static constexpr int kBackground = 0;
    static constexpr int kBar = 1;
    static constexpr int kSecondBar = 2;

    static constexpr int64_t kSecondAtMaximum = -1;

    J8UIProgress() : CJ8UIBase(UIType::Progress) {}

    bool Load(LoadContext& file) override;
    void CopyTo(CJ8UIBase& target) const override;
    void SetRegion(const Rect& region) override { SetRegionWithChildren(region); }
    void Tick() override;
    void Render() override;

    void SetRange(int64_t minimum, int64_t maximum);
    // The bar follows after `delay` seconds at `speed` units a second; at speed 0 it jumps.
    void SetValues(int64_t value, float delay = 0, float speed = 0, int64_t second = kSecondAtMaximum);
    void UpdateBar();
    void UpdateBar(int64_t maximum) { SetRange(0, maximum); }

    int64_t GetMaximum() const { return m_maximum; }
    int64_t GetValue() const { return m_value; }
    // The part of the bar that is drawn, 0 to 1.
    float GetFill() const { return m_fill; }

private:
    float FillOf(double value) const;
    Rect FilledPart(const Rect& bar, float fill) const;

    Direction m_direction = Direction::Rightwards;
    int64_t m_minimum = 0;
    int64_t m_maximum = 100;
    int64_t m_value = 0;
    int64_t m_second = kSecondAtMaximum;
    double m_shownValue = 0;
    float m_delay = 0;
    float m_speed = 0;
    float m_fill = 0;
    float m_secondFill = 1;
};
