#pragma once

#include "ui/J8UIBase.h"
#include "ui/Pending.h"
#include "world/House.h"

class CJ8UIButton;
class CJ8UIImage;
enum class HunterSub : uint8_t;

// One treasure hunter, who can be sent out, called back, or relieved of what he has found.
class CUIHunterStatus : public CJ8UIBase
{
public:
    CUIHunterStatus();

    // 0 for none.
    uint32_t GetNumber() const { return m_number; }
    void ShowHunter(uint32_t number, const HunterEntry& entry);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;

private:
    void AskSend();
    std::function<void()> SendOut(uint16_t permitSlot);
    void Ask(int32_t messageId, HunterSub sub);

    std::array<CJ8UIBase*, OwnHouse::kHunterCount> m_pictures{};
    CJ8UIImage* m_picture = nullptr;
    CJ8UIString* m_name = nullptr;
    CJ8UIString* m_adventures = nullptr;
    CJ8UIString* m_level = nullptr;
    CJ8UIString* m_time = nullptr;
    std::array<CJ8UIButton*, 3> m_buttons{};  // one for each state

    uint32_t m_number = 0;
    HunterEntry::State m_state{};
    Pending m_request;
};
