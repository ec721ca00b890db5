/*
 * Keeps an item record, its table row and the pictures of its layout in step and draws them with a
 * frame, a lock mark and a cool-down. SetItem loads the layout, during which Load finds the named
 * children and measures the two looks; it then hands over to SetItemInstance, which stores the
 * record. The setters share one order: TooltipNeedsRefresh is asked before the record changes, and
 * BuildTooltip runs once it has changed. SetRegion, SetVisible and Render carry the marks, the
 * count text and the tooltips along.
 */
#include "windows/items/UIItemIcon.h"

#include "base/Log.h"
#include "data/TableMgr.h"
#include "engine/core/ScreenDraw.h"
#include "platform/Files.h"
#include "ui/J8UIImage.h"
#include "ui/J8UIManager.h"
#include "ui/J8UIString.h"
#include "windows/items/UIItemWndBase.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemSlots.h"

#include <fmt/format.h>

namespace
{
constexpr int kIconLayer = 3;
// Two fifths of the full 255.
constexpr uint8_t kDimmedAlpha = 102;
constexpr const char* kDummyLayout = "icon\\dummyicon.uif";
constexpr const char* kUseEffectLayout = "ui\\ui_iconEffect.uif";
constexpr Point kUseEffectOffset{-2, -2};

constexpr Color kFrameUsable = 0x33FFFFFF;
constexpr Color kFrameUnusable = 0x33FF2200;
constexpr Color kFrameRunning = 0x33881155;
constexpr Color kFrameCharmOn = 0xAAFFF200;
constexpr Color kCountTooLow = 0xFFED1C24;
constexpr Color kCountEnough = 0xFFFFF200;

struct LockMarkLook
{
    UVRect uv;
    Rect place;  // from the icon's corner
    Color color;
};

constexpr const char* kLockMarkTexture = "ui\\DXT\\ui_body_18.tga";
constexpr LockMarkLook kLockMarkA{{0.371f, 0.093f, 0.392f, 0.125f}, {1, 1, 12, 17}, kWhite};
constexpr LockMarkLook kLockMarkB{{0.4f, 0.093f, 0.429f, 0.125f}, {0, 0, 15, 16}, 0xFFFFFF00};

CJ8UIImage& CreateMark(CJ8UIBase& icon, const LockMarkLook& look)
{
    CJ8UIImage& mark = icon.CreateChild<CJ8UIImage>();
    mark.SetTexture(kLockMarkTexture);
    mark.SetUVRect(look.uv);
    mark.SetColor(look.color);
    // The place is an offset, so the icon's position is added: with the icon at (100, 50), mark A
    // starts at (101, 51). CUIItemIcon::SetRegion repeats this when the icon moves.
    mark.SetRegion(look.place.Moved(icon.GetPos()));
    return mark;
}

void ShowIfPresent(CJ8UIBase* control, bool show)
{
    if (control)
        control->SetVisible(show);
}

// An icon's layout lies at the origin, so its far corner is its size.
Size SizeOfLook(const CJ8UIBase* background, const CJ8UIBase& image)
{
    // Holds only before the icon is moved. A look 40 wide would measure 140 once it stood at x =
    // 100, which is why Load takes both sizes and keeps them.
    const Rect& region = (background ? *background : image).GetRegion();
    return {region.right, region.bottom};
}
}  // namespace

IconKind IconKindOf(const ItemTableRow& row)
{
    return KindOf(row.kind).Is(item_trait::kUkungItem) ? IconKind::UkungItem : IconKind::Item;
}

UIPtr<CUIItemIcon> CUIItemIcon::Create(const ItemInstance& record, CJ8UIBase* parent)
{
    const ItemTableRow* row = ItemTable::Find(record.itemId);
    UIPtr<CUIItemIcon> icon = MakeUI<CUIItemIcon>();
    // An unknown id still gives an icon, of kind Item and without a row.
    icon->SetItem(record, row ? IconKindOf(*row) : IconKind::Item);
    // Must follow SetItem, because loading the layout makes the icon a child of the UI manager.
    icon->SetParent(parent);
    icon->SetVisible(false);
    return icon;
}

CUIItemIcon::CUIItemIcon()
{
    item.slot = item_slot::kOfEmptyIcon;
}

CUIItemIcon::~CUIItemIcon()
{
    // Closes pinned tooltips too, whereas hiding the icon leaves those open.
    CloseTooltips(true);
}

// ---- What it holds

void CUIItemIcon::SetItem(const ItemInstance& record, IconKind kind)
{
    // The old marks go before the new layout is loaded; UpdateLockMark, called through
    // SetItemInstance, makes them again for a locked item.
    DeleteLockMark();
    m_iconKind = kind;
    SetLayer(kIconLayer);

    if (kind == IconKind::Skill)
    {
        if (const SkillTableRow* skill = SkillTable::Find(record.itemId); skill && !skill->iconFile.empty())
            LoadIconLayout(skill->iconFile);
    }
    else if (m_pItemRow = ItemTable::Find(record.itemId); m_pItemRow)
        m_layoutLoaded = LoadIconLayout(m_pItemRow->iconFile);
    SetItemInstance(record);
}

bool CUIItemIcon::LoadIconLayout(const std::string& fileName)
{
    // A missing layout would end the program, and a missing icon is not worth that.
    for (const std::string_view file : {std::string_view(fileName), std::string_view(kDummyLayout)})
    {
        Init(g_pJ8UIManager);
        if (platform::FileExists(file) && LoadFromFile(file))
        {
            SetVisible(false);
            return true;
        }
        // A row may name its icon "null" to get the dummy picture without a log entry.
        if (file != "null")
            WriteLog("CUIItemIcon: cannot load the icon {}", file);
    }
    return false;
}

void CUIItemIcon::SetItemInstance(const ItemInstance& record)
{
    // Running out is the step from something to zero; a value that was zero before does not count.
    const bool runsOut =
        (item.count != 0 && record.count == 0) || (item.remainTime != 0 && record.remainTime == 0);
    // Has to come before the assignment, since afterwards the old and the new record would be
    // equal.
    const bool refresh = TooltipNeedsRefresh(record != item, runsOut);
    item = record;
    WriteCount();

    // Other kinds keep the row that SetItem found. Without a row the method ends early, with the
    // record and the count text already updated, because ComputeStatBlock dereferences the row.
    if (m_iconKind == IconKind::Item)
    {
        m_pItemRow = ItemTable::Find(item.itemId);
        if (!m_pItemRow)
            return;
        // For this kind the count feeds the timer. Both values are scaled by 60: a duration of 30
        // and a count of 10 start it with 1800 and 600.
        if (m_pItemRow->kind == item_kind::kCooldown && item.state == ItemState::Running)
            delay.Start(static_cast<float>(m_pItemRow->duration) * 60, static_cast<float>(item.count) * 60,
                        false, CDelayTimer::kDefaultFlashLength);
        ComputeStatBlock();
    }

    UpdateLockMark();
    if (refresh)
        BuildTooltip();
}

void CUIItemIcon::SetCount(int count, bool hideText)
{
    if (!m_layoutLoaded)
        return;

    // Narrowed first, so that the comparison sees what will be stored. A count must fit 16 bits:
    // 65536 would be stored as 0 and treated as run out.
    const auto stored = static_cast<uint16_t>(count);
    const bool refresh = TooltipNeedsRefresh(stored != item.count, stored == 0);
    item.count = stored;
    m_countHidden = hideText;
    WriteCount();
    if (refresh)
        BuildTooltip();
}

// The longer the text, the smaller its font.
void CUIItemIcon::WriteCount()
{
    if (!m_layoutLoaded || !m_pCountString)
        return;

    const int count = item.count;
    std::string text;
    if (item.needCount > 0)
    {
        // The cap of 999 applies to the text alone. A count of 1500 with 20 needed reads 999/20 at
        // height 6, and the colour compares the full 1500.
        text = fmt::format("{}/{}", std::min(count, 999), item.needCount);
        m_pCountString->SetFontHeight(count < 10 ? 10 : count < 100 ? 9 : 6);
        m_pCountString->SetColor(count < item.needCount ? kCountTooLow : kCountEnough);
    }
    else
    {
        text = std::to_string(std::min(count, 9999));
        if (count >= 1000)
            m_pCountString->SetFontHeight(9);
    }
    m_pCountString->SetString(m_countHidden ? "" : text);
}

void CUIItemIcon::SetRemainTime(int32_t time)
{
    const bool refresh = TooltipNeedsRefresh(time != item.remainTime, time == 0);
    item.remainTime = time;
    if (refresh)
        BuildTooltip();
}

void CUIItemIcon::SetItemState(ItemState state)
{
    const bool refresh = TooltipNeedsRefresh(state != item.state, false);
    item.state = state;
    UpdateLockMark();
    if (refresh)
        BuildTooltip();
}

int CUIItemIcon::GetEquipPos() const
{
    return m_pItemRow ? m_pItemRow->equipPos : equip_pos::kNone;
}

uint8_t CUIItemIcon::GetItemKind() const
{
    return m_pItemRow ? m_pItemRow->kind : uint8_t{item_kind::kNone};
}

uint8_t CUIItemIcon::GetItemSubKind() const
{
    return m_pItemRow ? m_pItemRow->subKind : uint8_t{item_kind::kNone};
}

// ---- Its look

void CUIItemIcon::SetDisabled(bool disabled)
{
    m_disabled = disabled;
    SetAlpha(disabled ? kDimmedAlpha : 255);
}

void CUIItemIcon::MakeAvailable()
{
    SetDisabled(false);
    SetEnabled(true);
}

// With `show` false the other look is still hidden, but the chosen one is not switched on. The
// region keeps the position of the chosen look and takes the size measured in Load.
void CUIItemIcon::SetSelected(bool selected, bool show)
{
    if (!m_pImage || !m_pImageIcon || KindOf(GetItemKind()).Is(item_trait::kOneLook))
        return;

    CJ8UIBase* const image = selected ? m_pImage : m_pImageIcon;
    CJ8UIBase* const background = selected ? m_pBG : m_pBGIcon;
    if (show)
    {
        image->SetVisible(true);
        ShowIfPresent(background, true);
    }
    ShowIfPresent(selected ? m_pImageIcon : m_pImage, false);
    ShowIfPresent(selected ? m_pBGIcon : m_pBG, false);
    SetRegion(Rect::At((background ? background : image)->GetPos(), selected ? m_selectedSize : m_iconSize));
}

void CUIItemIcon::UpdateLockMark()
{
    // A locked item returns to the first look on each call, whatever look SetLockMark had set
    // before.
    if (item.IsLocked())
        SetLockMark(true);
    else
        DeleteLockMark();
}

void CUIItemIcon::SetLockMark(bool firstLook)
{
    // The marks are used as a pair, so if either is gone both are made anew; CreateLockMark
    // deletes a remaining one first.
    if (!m_pLockMarkA || !m_pLockMarkB)
        CreateLockMark();
    m_lockLook = firstLook;
    m_pLockMarkA->SetVisible(firstLook);
    m_pLockMarkB->SetVisible(!firstLook);
}

void CUIItemIcon::CreateLockMark()
{
    DeleteLockMark();
    m_pLockMarkA = &CreateMark(*this, kLockMarkA);
    m_pLockMarkB = &CreateMark(*this, kLockMarkB);
}

void CUIItemIcon::DeleteLockMark()
{
    DeleteChild(m_pLockMarkA);
    DeleteChild(m_pLockMarkB);
}

Size CUIItemIcon::GetImageSize(int index) const
{
    const std::array<const CJ8UIBase*, 4> images{m_pImage, m_pBG, m_pImageIcon, m_pBGIcon};
    // An index outside 0 to 3 accepts whichever image comes first. A valid index never falls back:
    // 1 in a layout without "BG" gives an empty size.
    const bool any = index < 0 || index >= std::ssize(images);
    for (int i = 0; i < std::ssize(images); ++i)
        if (const CJ8UIBase* image = images[static_cast<size_t>(i)]; image && (any || i == index))
            return image->GetRegion().GetSize();
    return {};
}

void CUIItemIcon::PlayUseEffect()
{
    // A new overlay is made for each call, so effects can overlap. DeleteEndedAnimations removes
    // an overlay once its last child has gone.
    CJ8UIBase& overlay = CreateChild<CJ8UIBase>();
    overlay.LoadFromFile(kUseEffectLayout);
    overlay.SetPos(GetPos() + kUseEffectOffset);
    if (CJ8UIImage* animation = overlay.GetFirstImage())
        animation->SetAnimationSpeed(1);
}

// ---- The control

bool CUIItemIcon::Load(LoadContext& file)
{
    if (!CJ8UIIcon::Load(file))
        return false;

    for (CJ8UIBase* child : GetChildren())
        if (child->GetType() == UIType::Icon)
            child->SetVisible(false);

    m_pImage = GetChildByID("Image");
    m_pBG = GetChildByID("BG");
    m_pImageIcon = GetChildByID("Image_Icon");
    m_pBGIcon = GetChildByID("BG_Icon");
    m_pCountString = GetChildByID<CJ8UIString>("CountString");
    // A layout without both pictures still counts as loaded. It keeps its own region, and
    // SetSelected leaves it alone.
    if (!m_pImage || !m_pImageIcon)
    {
        SetLayer(kIconLayer);
        return true;
    }

    ShowIfPresent(m_pImage, false);
    ShowIfPresent(m_pBG, false);
    ShowIfPresent(m_pImageIcon, true);
    ShowIfPresent(m_pBGIcon, true);
    m_iconSize = SizeOfLook(m_pBGIcon, *m_pImageIcon);
    m_selectedSize = SizeOfLook(m_pBG, *m_pImage);
    SetRegion((m_pBGIcon ? m_pBGIcon : m_pImageIcon)->GetRegion());
    return true;
}

void CUIItemIcon::SetRegion(const Rect& region)
{
    CJ8UIIcon::SetRegion(region);
    if (m_pLockMarkA && m_pLockMarkB)
    {
        m_pLockMarkA->SetRegion(kLockMarkA.place.Moved(GetPos()));
        m_pLockMarkB->SetRegion(kLockMarkB.place.Moved(GetPos()));
    }
}

void CUIItemIcon::SetVisible(bool visible)
{
    // Showing the icon writes the count text again with the same hidden flag; a loaded layout is
    // needed for that, as SetCount checks.
    if (visible)
        SetCount(item.count, m_countHidden);
    else
        CloseTooltips(false);
    CJ8UIIcon::SetVisible(visible);
}

void CUIItemIcon::Tick()
{
    // Ticked before the visibility check, so a cool-down runs on while the icon is hidden.
    delay.Tick();
    if (!IsVisible())
        return;

    CJ8UIIcon::Tick();
    DeleteEndedAnimations();
}

void CUIItemIcon::DeleteEndedAnimations()
{
    // The list is emptied before the loop, so an entry added during a deletion lands in the new
    // list and cannot disturb this walk.
    for (const UIRef<>& animation : std::exchange(m_pendingDelete, {}))
    {
        CJ8UIBase* const holder = animation ? animation->GetParent() : nullptr;
        if (!holder)
            continue;
        holder->DeleteChild(animation);
        // An emptied overlay goes with its animation, but an animation placed directly in the icon
        // must not make the icon delete itself.
        if (holder != this && holder->GetChildren().empty())
            DeleteChild(holder);
    }
}

void CUIItemIcon::Render()
{
    if (!IsVisible())
        return;

    const bool dragged = this == CUIItemWndBase::s_pPickedIcon.get();
    if (!dragged)
    {
        Rect frame = GetRegion();
        ++frame.bottom;
        DrawFilledRect(frame, GetFrameColor());
    }
    if (item.IsLocked())
    {
        // Set on each drawing, so the mark vanishes while the icon is dragged and comes back by
        // itself afterwards.
        ShowIfPresent(m_pLockMarkA, !dragged && m_lockLook);
        ShowIfPresent(m_pLockMarkB, !dragged && !m_lockLook);
    }
    CJ8UIIcon::Render();
    RenderDelay();
}

void CUIItemIcon::RenderDelay()
{
    if (!delay.IsSweeping() && !delay.IsFlashing())
        return;

    // The sweep is drawn in preference to the flash if both are active.
    delay.BuildFan(GetPos(), GetRegion(),
                   delay.IsSweeping() ? CDelayTimer::Phase::Sweep : CDelayTimer::Phase::Flash);
    delay.Render();
}

Color CUIItemIcon::GetFrameColor() const
{
    const uint8_t kind = GetItemKind();
    // The order matters: a running set charm must be caught before the general test for Running.
    // Pet gear skips the tests of count and usability, while a pet may have a count of 0 but must
    // still be usable.
    if (item.state == ItemState::Running && kind == item_kind::kSetCharm)
        return kFrameCharmOn;
    if (IsOneOf(item.state, ItemState::Sealed, ItemState::Running))
        return kFrameRunning;
    if (KindOf(kind).Is(item_trait::kPetGear))
        return kFrameUsable;
    return (item.count > 0 || kind == item_kind::kPet) && IsUsable() ? kFrameUsable : kFrameUnusable;
}
