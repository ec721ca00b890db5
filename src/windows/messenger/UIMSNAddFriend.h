#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"

#include <array>
#include <optional>

class CJ8UIButton;
class CJ8UIEdit;
class CJ8UIImage;
class CJ8UIString;
class CUIMessanger;

// Asks for a character's name. The game's server tells whether there is one, and then the messenger's server
// is asked to make it a friend.
class CUIMSNAddFriend : public CJ8UIBase
{
public:
    explicit CUIMSNAddFriend(CUIMessanger& messenger) : m_messenger(messenger) {}

    // Ignored unless it is awaited.
    void OnCheckResult(bool found);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;

private:
    enum class Step
    {
        Typing,
        Result,
    };

    void SetStep(Step step);
    void Cancel();
    void Confirm();

    CUIMessanger& m_messenger;
    Step m_step = Step::Typing;
    bool m_isOwnName = false;
    std::optional<TimePoint> m_askedAt;

    std::array<CJ8UIButton*, 5> m_buttons{};
    std::array<CJ8UIImage*, 3> m_images{};
    std::array<CJ8UIString*, 2> m_texts{};
    CJ8UIEdit* m_name = nullptr;
};
