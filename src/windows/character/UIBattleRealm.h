#pragma once

#include "ui/J8UIBase.h"
#include "ui/Pending.h"

#include <array>
#include <span>

class CJ8UIString;

// The map of the battle realms: which guild holds each of them, and when its lord returns. A click asks the
// server to bring the player there.
class CUIBattleRealm : public CJ8UIBase
{
public:
    struct Owner
    {
        int areaId;
        std::string guild;
    };

    struct Time
    {
        uint32_t year;
        uint32_t month;
        uint32_t day;
        uint32_t hour;
        uint32_t minute;

        bool operator==(const Time&) const = default;
    };

    CUIBattleRealm() : CJ8UIBase(Escape::Closes) {}

    // The window opens with the answer.
    void RequestInfo();
    void ShowOwners(std::span<const Owner> owners);
    // Of a realm, from 1. A time of zeros is none.
    void SetRegenTime(int realm, const Time& time);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Render() override;

private:
    static constexpr int kRealmCount = 5;

    bool AskTravel(Point point) const;

    std::array<CJ8UIString*, kRealmCount> m_owners{};
    std::array<CJ8UIString*, kRealmCount> m_returnTimes{};
    CJ8UIBase* m_camp = nullptr;
    CJ8UIBase* m_map = nullptr;
    Pending m_request;
};
