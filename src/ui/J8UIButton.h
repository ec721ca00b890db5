#pragma once

#include "base/Color.h"
#include "ui/J8UIBase.h"

#include <array>

class CJ8UIString;

// A button: one image per look, and a caption. Hovering and pressing change its look but not its state.
class CJ8UIButton : public CJ8UIBase
{
public:
    enum class Kind : int32_t
    {
        Push,
        Check,  // a click flips it, and is then reported
        Radio,  // a click checks it and unchecks the other radio buttons of its parent
    };

    // Also the sub-roles of the four images.
    enum class Look
    {
        Normal,
        Down,
        Highlighted,
        Disabled,
    };
    static constexpr size_t kLookCount = 4;

    CJ8UIButton();

    void Release() override;
    bool Load(LoadContext& file) override;
    void CopyTo(CJ8UIBase& target) const override;
    void SetRegion(const Rect& region) override { SetRegionWithChildren(region); }
    void SetAlpha(uint8_t alpha) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Render() override;

    void SetText(std::string_view text);
    const std::string& GetText() const;
    // The caption's colour in one look, or in all.
    void SetTextColor(Color color, std::optional<Look> look = {});
    // The colour of the four images.
    void SetColor(Color color);

    void SetKind(Kind kind) { m_kind = kind; }
    // The two states between which a check button flips.
    void SetCheckStates(UIState unchecked, UIState checked);
    bool IsChecked() const { return GetState() == m_checkedState; }
    void SetChecked(bool checked) { SetState(checked ? m_checkedState : m_uncheckedState); }

    // For a push button: its normal state, or its disabled one.
    void SetUsable(bool usable) { SetState(usable ? UIState::Normal : UIState::Disabled); }

    Look GetLook() const;

private:
    CJ8UIString* Caption() const;
    void ApplyClick();

    Kind m_kind = Kind::Push;
    UIState m_uncheckedState = UIState::Normal;
    UIState m_checkedState = UIState::Down;
    std::array<Color, kLookCount> m_textColors;
};
