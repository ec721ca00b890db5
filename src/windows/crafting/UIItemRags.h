#pragma once

#include "windows/crafting/ItemListWnd.h"

// Turns items into rags.
class CUIItemRags : public ItemListWnd
{
public:
    CUIItemRags();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;

    bool okEnabled = true;  // no request waits for its reply

protected:
    bool MayList(uint8_t kind) const override;
    void OnOK() override;
};
