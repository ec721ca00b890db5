/*
 * Keeps the ten switches that decide which kinds of chat line a window shows. A press on a switch
 * turns it over and has the chat manager rebuild the owning window, which asks Shows for each line
 * it is to add. SetFilter changes bit and button together, so the two agree.
 */
#include "windows/chat/UIChatList.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/chat/ChatMgr.h"

namespace
{
constexpr size_t kLock = 9;
// The UI strings of the switches after the channels: system, combat and the lock.
constexpr int32_t kFurtherNames[] = {26, 85, 521};
}  // namespace

bool CUIChatList::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIChatList");
    m_buttons = bind.Buttons<kFilterCount>("Button_%d");
    const auto captions = bind.Texts<kFilterCount>("string_%d");
    for (size_t i = 0; i < kFilterCount; ++i)
    {
        captions[i]->SetString(
            GetUIString(i < kChatChannelCount ? kChatChannelNames[i] : kFurtherNames[i - kChatChannelCount]));
        // Kinds below Combat start switched on; Combat and what follows it, the lock included,
        // start off.
        SetFilter(i, i < static_cast<size_t>(ChatLineKind::Combat));
    }
    return true;
}

void CUIChatList::SetVisible(bool visible)
{
    // HideSettings runs again and again during a drag or resize; the base hears only of real
    // changes.
    if (visible != IsVisible())
        CJ8UIBase::SetVisible(visible);
}

MouseResult CUIChatList::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const auto pressed =
        std::ranges::find_if(m_buttons, [point](const auto* button) { return button->IsIn(point); });
    if (!IsVisible() || !(flags & mouse::kLeftPress) || pressed == m_buttons.end())
        return CJ8UIBase::MouseProc(flags, point, previous);

    const auto index = static_cast<size_t>(pressed - m_buttons.begin());
    // While the lock is on, only the lock itself can be turned; a press on another switch is
    // swallowed without effect.
    if (index == kLock || !m_filters[kLock])
    {
        SetFilter(index, !m_filters[index]);
        g_pChatMgr->RebuildChatList(m_list);
    }
    return kMouseTaken;
}

bool CUIChatList::Shows(ChatLineKind kind) const
{
    const auto index = static_cast<size_t>(kind);
    return index < kFilterCount && m_filters[index];
}

void CUIChatList::SetFilterMask(int mask)
{
    // Mask 5 turns on switches 0 and 2 and turns the rest off. A mask of -1 would turn on all ten,
    // which is why SetLayout holds kKeepFilter back.
    for (size_t i = 0; i < kFilterCount; ++i)
        SetFilter(i, (mask >> i & 1) != 0);
}

void CUIChatList::SetFilter(size_t index, bool on)
{
    m_filters[index] = on;
    m_buttons[index]->SetState(on ? UIState::Normal : UIState::Down);
}
