#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPostSub : public CUIUnbuiltWindow
{
public:
    void OpenWrite() { UNBUILT(); }
    void SetRecipient(const std::string&) { UNBUILT(); }
    void UpdatePos() { UNBUILT(); }
    void AttachFromInventory(int /*attachSlot*/, int32_t /*itemId*/, int /*bagSlot*/) { UNBUILT(); }
    void UpdateTexts() { UNBUILT(); }
    void UpdateFee() { UNBUILT(); }

    std::string GetTitle() const
    {
        UNBUILT();
        return {};
    }
    std::string GetText() const
    {
        UNBUILT();
        return {};
    }
    std::string GetRecipient() const
    {
        UNBUILT();
        return {};
    }

    struct Attachment
    {
        int32_t key = 0;
        int32_t itemId = 0;
    };
    std::vector<Attachment> attachments;  // of the mail being read
    std::array<uint32_t, 2> changedValues{};
    // The item that is being attached or taken off.
    uint16_t stagedSlot = 0;
    int32_t stagedItemId = 0;
    int64_t money = 0;  // that goes with the mail
};
