#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIEdit;
class CJ8UIImage;
class CJ8UIString;
class CUIItemLock;

// What the password is typed for.
enum class ItemLockTask
{
    Choose,  // a first password, which locks the listed items
    Apply,   // locks and releases items with the password that there is
    Change,
    Clear,
};

// Asks for the password of the item lock, and sends it. It stands in front of the lock window, which does
// nothing meanwhile. No password outlasts its hiding.
class CUIItemPopup : public CJ8UIBase
{
public:
    explicit CUIItemPopup(const CUIItemLock& lock);

    void Open(ItemLockTask task);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;

private:
    static constexpr size_t kFieldCount = 3;

    const std::string& Typed(size_t field) const;
    void HideRows();
    // Both are heights on the screen; without them the row stays where the layout has it.
    void ShowRow(size_t row, std::optional<int> labelTop = {}, std::optional<int> fieldTop = {});
    void FrameRows(int top, int bottom);
    void Arrange();
    void FocusAfter(int field);
    void Confirm();
    // False when nothing may be sent; the player has been told why.
    bool SendFor(ItemLockTask task) const;
    void SendItems(bool isNewPassword, const std::string& password) const;

    const CUIItemLock& m_lock;
    ItemLockTask m_task = ItemLockTask::Choose;
    std::array<CJ8UIEdit*, kFieldCount> m_fields{};
    std::array<CJ8UIImage*, kFieldCount> m_frames{};
    std::array<CJ8UIString*, 5> m_labels{};
    std::array<CJ8UIImage*, 3> m_background{};  // top, middle and bottom
    CJ8UIBase* m_ok = nullptr;
    CJ8UIBase* m_cancel = nullptr;
};
