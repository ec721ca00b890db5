#pragma once

#include "base/Color.h"
#include "data/rows/ItemStatBlock.h"
#include "engine/core/DelayTimer.h"
#include "ui/J8UIIcon.h"
#include "world/items/ItemInstance.h"

class CJ8UIString;
class CJ8UITooltip;
class TooltipWriter;
struct ItemTableRow;

// What an icon holds, and with that which tooltip it shows.
enum class IconKind
{
    Item = 0,
    UkungItem = 1,
    SkillEntry = 2,  // a skill icon with a tooltip of its own
    Skill = 3,       // item.itemId is a skill's id
    NoTooltip = 4,
    Shinkung = 5,
};

IconKind IconKindOf(const ItemTableRow& row);

// Shows one item or skill: its picture, count, lock mark and cool-down, and whether it can be used.
class CUIItemIcon : public CJ8UIIcon
{
public:
    // A hidden icon of the item, as a child of `parent`. The caller owns, places and shows it.
    static UIPtr<CUIItemIcon> Create(const ItemInstance& record, CJ8UIBase* parent);

    CUIItemIcon();
    ~CUIItemIcon() override;

    // ---- What it holds

    // Loads the row's layout, which leaves the icon hidden and a child of the UI manager.
    void SetItem(const ItemInstance& record, IconKind kind = IconKind::Item);
    // Keeps the layout.
    void SetItemInstance(const ItemInstance& record);
    void SetCount(int count, bool hideText = false);
    void SetRemainTime(int32_t time);
    void SetItemState(ItemState state);

    IconKind GetIconKind() const { return m_iconKind; }
    // Null for an empty icon, a skill or an unknown id.
    const ItemTableRow* GetRow() const { return m_pItemRow; }
    // The row's values plus those of the items set into it.
    const ItemStatBlock& GetStatBlock() const { return m_statBlock; }
    // equip_pos::kNone and item_kind::kNone without a row.
    int GetEquipPos() const;
    uint8_t GetItemKind() const;
    uint8_t GetItemSubKind() const;

    // ---- Its look

    // A disabled icon is dimmed: its item is picked up, or lies in another window.
    bool IsDisabled() const { return m_disabled; }
    void SetDisabled(bool disabled);
    // Undims it and lets it take the mouse again.
    void MakeAvailable();
    // Switches between the small picture and the large one of an item that is carried around.
    void SetSelected(bool selected, bool show = true);
    void SetLockMark(bool firstLook);
    void DeleteLockMark();
    // Of "Image", "BG", "Image_Icon" or "BG_Icon"; of the first that exists for any other index.
    Size GetImageSize(int index = -1) const;
    void PlayUseEffect();

    // ---- Rules and values (UIItemIconRules.cpp)

    // True when the item's state forbids picking it up or using it; the player has then been told.
    bool CheckSpecialUse() const;
    bool SameOptions(const ItemInstance& other) const { return item.options == other.options; }
    // Whether items of its row stack.
    bool IsSpecialEquipPos() const;
    // Puts a link to the item into the chat's input line; false without a row.
    bool WriteChatLink() const;
    std::string GetChatLink() const;

    // ---- Tooltips (UIItemIconTooltips.cpp shows them; the folder tooltip has their texts)

    // Fills m_pTooltip, which the caller has cleared.
    void BuildTooltip();
    // Shows its tooltip in the shared one.
    void ShowTooltip();
    // Of a worn item, beside the shared tooltip.
    void ShowCompareTooltip();
    // False for an item that cannot be shown on a character.
    bool PinTooltip();

    // ---- The control

    bool Load(LoadContext& file) override;
    void SetRegion(const Rect& region) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;

    // Its places and price may be written freely; what is shown goes through the setters above.
    ItemInstance item;
    CDelayTimer delay;
    bool otherCharacter = false;  // of the character whom the information hub shows

protected:
    // The tooltip of IconKind::SkillEntry, which only a skill icon has.
    virtual void BuildOwnTooltip(TooltipWriter&) const {}

    IconKind m_iconKind = IconKind::Item;
    const ItemTableRow* m_pItemRow = nullptr;
    ItemStatBlock m_statBlock{};
    UIRef<CJ8UITooltip> m_pTooltip;
    UIRef<> m_pPreview;           // the character view beside a pinned tooltip
    bool m_isComparison = false;  // while ShowCompareTooltip builds
    bool m_layoutLoaded = false;

    // Null where the layout has none.
    UIRef<> m_pImage;
    UIRef<> m_pBG;
    UIRef<> m_pImageIcon;
    UIRef<> m_pBGIcon;
    UIRef<CJ8UIString> m_pCountString;

private:
    bool LoadIconLayout(const std::string& fileName);
    void WriteCount();
    void CreateLockMark();
    void UpdateLockMark();
    void DeleteEndedAnimations();
    void RenderDelay();
    void ComputeStatBlock();
    bool IsUsable() const;
    Color GetFrameColor() const;

    bool IsShownIn(const CJ8UITooltip* tooltip) const;
    // Clears the shared tooltip when it shows a value that changes, or hides it when that runs out.
    bool TooltipNeedsRefresh(bool changed, bool runsOut);
    void CloseTooltips(bool evenPinned);
    void UpdateComparison();
    void ShowPinnedTooltip();
    void ShowTryOn();
    void OnShiftPress();

    UIRef<> m_pLockMarkA;
    UIRef<> m_pLockMarkB;
    bool m_lockLook = true;
    bool m_disabled = false;
    bool m_countHidden = false;
    Size m_iconSize{};
    Size m_selectedSize{};
    std::vector<UIRef<>> m_pendingDelete;
};
