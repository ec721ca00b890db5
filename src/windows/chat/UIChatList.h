#pragma once

#include "ui/J8UIBase.h"
#include "world/overhead/ChatTypes.h"

#include <array>
#include <bitset>

class CJ8UIButton;
class CUIChatListWnd;

// The filter of a chat window: a switch for each kind of line, and a last one that locks the others.
class CUIChatList : public CJ8UIBase
{
public:
    static constexpr size_t kFilterCount = 10;

    explicit CUIChatList(CUIChatListWnd& owner) : CJ8UIBase(Escape::Closes), m_list(owner) {}

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

    bool Shows(ChatLineKind kind) const;
    // Bit n is switch n. Setting does not rebuild the chat window.
    int GetFilterMask() const { return static_cast<int>(m_filters.to_ulong()); }
    void SetFilterMask(int mask);

private:
    void SetFilter(size_t index, bool on);

    CUIChatListWnd& m_list;
    std::array<CJ8UIButton*, kFilterCount> m_buttons{};
    std::bitset<kFilterCount> m_filters;
};
