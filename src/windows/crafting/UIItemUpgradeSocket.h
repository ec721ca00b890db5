#pragma once

#include "base/TimePoint.h"
#include "windows/crafting/CraftingWnd.h"

// Opens the sockets of gear, or changes the options that it has. Some of those can be chosen to stay, and
// with another stone the player decides afterwards whether to keep the new ones.
class CUIItemUpgradeSocket : public CraftingWnd
{
public:
    enum class Mode
    {
        OpenSocket = 0,
        ChangeOptions = 1,
    };

    CUIItemUpgradeSocket();

    // Before the window is shown.
    void SetMode(int mode);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void ForgetRequest() override;

    // The replies: the gear has changed in the bag and the other items are used up, or all stays as it is.
    void OnResult();
    void ShowItems();

protected:
    void OnOK() override;
    void OnCancel() override;
    void OnClose() override;
    void SendRequest() override;
    int64_t GetCost() const override;
    void UpdateCost() override;
    int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) override;
    bool Put(const CUIItemIcon& icon, int cell) override;

private:
    static constexpr int kMain = 0;
    static constexpr int kOptionStone = 3;
    static constexpr size_t kCellCount = 4;
    static constexpr size_t kOptionCount = 5;
    static constexpr size_t kSocketFrames = 10;

    void ArrangeLayout();
    void ShowMode();
    void UpdateButtons();
    void ShowSockets();
    void ShowOptions();
    void ShowChoice(size_t option);
    void ToggleOption(int option);
    void ResetOptions();
    bool IsFitting(const CUIItemIcon& icon, int cell) const;
    // How many options the player may choose; 0 where there is no choice.
    int CountChoices() const;
    int CountOptions() const;

    Mode m_mode = Mode::OpenSocket;
    bool m_awaitsDecision = false;  // whether to keep the new options
    bool m_willAsk = false;         // the request that is out leads to that
    bool m_isReminded = false;      // of that decision
    TimePoint m_askedAt;            // when it went out
    std::array<bool, kOptionCount> m_chosen{};
    std::array<int32_t, 2> m_choiceFor{};  // the gear and the stone
    float m_discountShown = 0;

    CJ8UIString* m_title = nullptr;
    CJ8UIButton* m_ok = nullptr;
    CJ8UIButton* m_cancel = nullptr;
    CJ8UIBase* m_origin = nullptr;
    std::array<CJ8UIString*, kCellCount> m_descriptions{};
    std::array<CJ8UIString*, kCellCount - 1> m_captions{};
    std::array<CJ8UIBase*, kCellCount> m_frames{};
    std::array<CJ8UIString*, kOptionCount> m_optionTexts{};
    std::array<CJ8UIButton*, kOptionCount> m_optionButtons{};
    std::array<CJ8UIImage*, kOptionCount> m_boxes{};
    std::array<std::array<CJ8UIImage*, kSocketFrames>, kOptionCount> m_sockets{};
    std::vector<CJ8UIImage*> m_workFrames;
    std::array<CJ8UIImage*, 2> m_backgrounds{};
};
