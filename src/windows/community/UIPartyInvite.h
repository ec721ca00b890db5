#pragma once

#include "base/TimePoint.h"
#include "ui/QuestionWnd.h"

#include <array>
#include <optional>

class CJ8UIString;

// Asks whether the player wants to join a party or a master's group, and shows how things are shared there.
// No answer within a while is a refusal.
class CUIPartyInvite : public QuestionWnd
{
public:
    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Close() override { Answer(false); }
    bool IsAskedByOthers() const override { return true; }

    // `offer` has a bit for each way of sharing. An invitation of the other kind is refused.
    void ShowPartyInvite(const std::string& inviter, uint8_t offer);
    void ShowMasterInvite(uint8_t offer);

private:
    enum class Kind
    {
        Party,
        Group,
    };

    void Show(Kind kind, const std::string& inviter, uint8_t offer);
    void Answer(bool accepted);

    Kind m_kind = Kind::Party;
    std::optional<TimePoint> m_askedAt;
    std::array<CJ8UIString*, 3> m_texts{};
    std::array<CJ8UIBase*, 2> m_marks{};
    std::array<CJ8UIBase*, 6> m_places{};
};
