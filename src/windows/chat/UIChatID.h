#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIButton;

// The names last whispered to. A click puts one into the chat's input line.
class CUIChatID : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;

    // Also selects it. A new name pushes the oldest out.
    void AddID(std::string_view name);
    // False for a name that is not remembered.
    bool SelectID(std::string_view name);
    // Empty when there is none.
    const std::string& GetSelectedID() const { return m_selected; }

private:
    static constexpr size_t kMaxNames = 5;

    std::array<CJ8UIButton*, kMaxNames> m_buttons{};
    std::vector<std::string> m_names;  // the oldest first
    std::string m_selected;
};
