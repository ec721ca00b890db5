#pragma once

#include "ui/J8UIBase.h"
#include "ui/Pending.h"

class CJ8UIEdit;

// Has the player type the name of a character before it is deleted.
class CUICharDelete : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    void Close() override;
    void Tick() override;

    void Open(uint8_t slot, std::string_view name);
    // It is kept after the request, and empty after a change of mind.
    const std::string& GetCharacterName() const { return m_strName; }

    // Nobody enters the game meanwhile.
    bool IsAwaitingAnswer() const { return m_request.IsOut(); }
    void OnAnswer() { m_request.End(); }

private:
    void Confirm();
    void Cancel();

    Pending m_request;
    uint8_t m_iSlot = 0;
    std::string m_strName;
    CJ8UIEdit* m_pEditName = nullptr;
};
