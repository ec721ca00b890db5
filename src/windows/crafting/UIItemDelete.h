#pragma once

#include "windows/crafting/ItemListWnd.h"

// Has items destroyed that cannot be thrown away.
class CUIItemDelete : public ItemListWnd
{
public:
    CUIItemDelete();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;

protected:
    bool MayList(uint8_t kind) const override;
    void OnOK() override;

private:
    void SendList();
};
