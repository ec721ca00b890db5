#pragma once

#include "ui/J8UIBase.h"

class ChildBinder;

// What the two number pads share: their buttons and keys, and the limit of what can be typed.
class Keypad : public CJ8UIBase
{
public:
    static constexpr int64_t kLimit = 50'000'000'000;

    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

protected:
    // The ending closes the sentence that tells of the limit.
    explicit Keypad(std::string_view limitEnding) : CJ8UIBase(Escape::Closes), m_limitEnding(limitEnding) {}

    void BindButtons(const ChildBinder& bind);
    // False, after a Reset, when the digit would take the number past the limit.
    bool Append(int64_t& number, int digit);

    // The greatest number that can be typed.
    virtual int64_t Limit() const { return kLimit; }
    virtual void Reset() = 0;
    virtual void TypeDigit(int digit) = 0;
    virtual void Backspace() = 0;
    virtual void Confirm() = 0;
    virtual void Cancel() = 0;
    virtual void AfterKeys() {}

private:
    void ReadKeys();
    void OnKey(platform::Key key);
    // What follows belongs to the number that was too great, until the player has read that.
    bool IsPastLimit() const;

    std::string_view m_limitEnding;
    bool m_overLimit = false;
    int m_limitNotice = 0;
};
