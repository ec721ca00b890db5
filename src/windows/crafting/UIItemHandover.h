/*
 * Keeps the state of one handover between two cells, the giving and the receiving costume. m_stage
 * decides what is allowed: while it is not Idle, IsBusy holds and a pressed icon is not placed.
 * m_startedAt and m_agreed have a meaning only after the player has agreed.
 */
#pragma once

#include "base/TimePoint.h"
#include "ui/Pending.h"
#include "windows/items/ItemPlacingWnd.h"

class CJ8UIButton;
class CJ8UIImage;
class CJ8UIString;
class J8UIProgress;

// Hands the stones and options of one costume over to another.
class CUIItemHandover : public ItemPlacingWnd
{
public:
    CUIItemHandover();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    void Tick() override;
    void ForgetRequest() override;

    // The reply has come.
    void EndWork();

protected:
    int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) override;
    bool Put(const CUIItemIcon& icon, int cell) override;
    bool IsBusy() const override { return m_stage != Stage::Idle; }

private:
    static constexpr int kBefore = 0;
    static constexpr int kAfter = 1;
    // Also serves as a frame number that matches no image and so hides them all.
    static constexpr size_t kFrameCount = 5;

    enum class Stage
    {
        Idle,
        Progress,  // the player can still stop it
        AwaitingReply,
    };

    int64_t GetCost() const;
    void OnStart();
    void Ask();
    std::string Describe(int cell) const;
    void StopProgress();
    void TickProgress();
    void ShowFrame(size_t frame);

    std::array<CJ8UIBase*, 2> m_areas{};
    std::array<CJ8UIImage*, kFrameCount> m_frames{};
    CJ8UIButton* m_start = nullptr;
    CJ8UIString* m_cost = nullptr;
    J8UIProgress* m_progress = nullptr;

    // Below any real cost, so that the first comparison finds a change.
    int64_t m_costShown = -1;
    Stage m_stage = Stage::Idle;
    Pending m_reply;
    TimePoint m_startedAt;
    AgreedItems m_agreed;
};
