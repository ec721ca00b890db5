#pragma once

#include "engine/character/J8Shape.h"
#include "engine/fx/FXRef.h"
#include "ui/UIPtr.h"
#include "world/characters/ServerId.h"
#include "world/items/ItemInstance.h"

class CUITextLabel;

// An item or a pile of money that lies in the world, with its name floating above it.
class CDropedItem : public CJ8Shape
{
public:
    CDropedItem();
    ~CDropedItem() override;

    // One that is `present` lay there already, and does not fall again. An item that the table lacks gets
    // no model, label, effect or owner.
    void Setup(const ItemInstance& item, bool present, int ownerSid);

    void Tick(float frame = kAdvanceFrame) override;
    void RenderLabel();
    bool HitTest(int x, int y) const;

    const ItemInstance& GetItem() const { return m_item; }
    uint16_t GetGroundId() const { return m_item.dropId; }
    // The only one who may pick it up; negative when anybody may.
    int GetOwner() const { return m_ownerSid; }
    void SetOwner(int sid) { m_ownerSid = sid; }
    bool IsLabelOn() const { return m_labelOn; }
    void SetLabel(bool on) { m_labelOn = on; }
    // Whoever picks up what lies nearest leaves it alone until then, on the monotonic clock in milliseconds.
    int64_t restsUntil = 0;

private:
    void CreateLabel(const std::string& name);

    ItemInstance m_item;
    UIPtr<CUITextLabel> m_label;
    bool m_labelOn = false;
    FXRef m_effect;
    int m_ownerSid = kNoSid;
};
