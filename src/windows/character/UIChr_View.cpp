/*
 * Builds models of its own for a character and a pet and draws one of them inside a rectangle of a
 * window. The page decides which one is ticked and rendered, so both can exist at once. Buttons
 * and mouse change the shared yaw, pan and zoom, which RenderModel hands to the model on the next
 * draw. ShowMyCharacter and ShowCharacter keep a model that is already there, so DeleteCharacter
 * has to come before a change of class or of person. Load must have bound the area control before
 * anything is rendered.
 */
#include "windows/character/UIChr_View.h"

#include "base/Changed.h"
#include "base/Clock.h"
#include "base/Log.h"
#include "data/TableMgr.h"
#include "engine/core/ScreenDraw.h"
#include "input/LocalInput.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIManager.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/items/UIZazaCashNew.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

using namespace item_slot;

namespace
{
constexpr std::string_view kLayout = "ui\\ui_char_view.uif";
constexpr Color kOutline = 0xFF808080;
constexpr int kButtonMargin = 10;

constexpr float kTurnPerClick = 0.1f;
// In radians: holding a button for a second makes nearly one full turn, which is about 6.28.
constexpr float kTurnPerSecond = 6;
// A drag of 100 pixels turns the model by 1 radian, about 57 degrees, or moves it by 1 metre.
constexpr float kPerPixel = 0.01f;  // both radians and metres
constexpr float kMostZoom = 38;
constexpr float kEndlessHold = 1000;

constexpr int kFirstClass = 50;
constexpr int kLastClass = 79;
constexpr int kPeaceClip = 21;
constexpr int kSwordClip = 33;
constexpr int kFightClip = 51;
constexpr int kBasicPetClip = 2;
constexpr int kPetClip = 26;

constexpr uint16_t kPetModelSid = 2500;
// Three of the large pets are drawn smaller or larger than their kind.
constexpr std::array kTallPets{15710201, 15710265};
// A range of item ids, not of slots: GetPetFraming tests m_petItemId against it.
constexpr SlotRange kSmallPets{40144, 40147};

void StartClip(CHumanEntity& model, int clip)
{
    model.Model().SetAnimation(clip, true, true, 0, kEndlessHold);
}

// Takes a model that has just been built out of the world.
void PutInFrontOfCamera(CHumanEntity& model)
{
    model.SetSelectMark(false, MarkMode::Hover);
    model.ClearMotionQueue();
    model.ClearClipQueue();
    // At the origin without a turn, so that the yaw and offset given by RenderModel start from the
    // same pose for each model.
    model.SetPosition({});
    model.SetYaw(0, true);
    model.Model().GetOptions().castShadow = false;
}
}  // namespace

CUIChr_View::CUIChr_View(std::string_view owner) : m_owner(owner) {}

CUIChr_View::~CUIChr_View() = default;

CUIChr_View& CUIChr_View::CreateIn(CJ8UIBase& parent, const Rect& area, std::string_view owner)
{
    CUIChr_View& view = parent.CreateChild<CUIChr_View>(owner);
    // Has to come before SetArea, which moves the controls that Load binds. The other way round,
    // only the view's own region would be set.
    view.LoadFromFile(kLayout);
    view.SetVisible(false);
    view.SetArea(area);
    return view;
}

bool CUIChr_View::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIChr_View");
    m_area = bind.Control("Area_ChrView");
    m_turnLeft = bind.Optional().Button("Button_0");
    m_turnRight = bind.Optional().Button("Button_1");
    m_panButton = bind.Optional().Button("Button_Pos");
    return true;
}

void CUIChr_View::SetParent(CJ8UIBase* parent)
{
    // A view of any other owner is refused: it keeps the parent it had, and the log names the
    // owner. A null parent passes.
    if (parent && parent == g_pJ8UIManager && m_owner != kOfTooltip)
        return WriteLog("[쓰이는곳:{}], 툴팁이 아닌데 Parent가 g_pJ8UIManager로 들어왔다.", m_owner);
    CJ8UIBase::SetParent(parent);
}

void CUIChr_View::SetArea(const Rect& area)
{
    SetRegion(area);
    // Before Load there are no controls to move, so only the region is set.
    if (!m_area)
        return;

    m_area->SetRegion(area);
    // For an area from x 100 to 300 with its bottom at 350, and buttons of 20 by 20, bottom is
    // 340. The turn buttons go to (110, 320) and (270, 320), the pan button to (200, 310).
    const int bottom = area.bottom - kButtonMargin;
    m_turnLeft->SetPos(area.left + kButtonMargin, bottom - m_turnLeft->GetHeight());
    m_turnRight->SetPos(area.right - m_turnRight->GetWidth() - kButtonMargin,
                        bottom - m_turnRight->GetHeight());
    m_panButton->SetPos(area.left + area.Width() / 2, bottom - kButtonMargin - m_panButton->GetHeight());
}

void CUIChr_View::SetBackgroundFill(bool fill, Color color)
{
    m_fillsBackground = fill;
    m_background = color;
}

void CUIChr_View::ResetCamera()
{
    m_yaw = 0;
    m_zoom = 0;
}

// ---- The character

bool CUIChr_View::BuildCharacter(CharacterInfo info, uint8_t formClass)
{
    info.name = "CharInfo";
    m_character = std::make_unique<CPlayer>();
    m_character->SetFormClass(formClass, info.classCode);
    if (!m_character->ApplyCharacterInfo(info, false))
    {
        // Without a model the other methods do nothing, and the next call to ShowMyCharacter tries
        // to build again.
        m_character.reset();
        return false;
    }
    PutInFrontOfCamera(*m_character);
    StartIdleClip();
    return true;
}

void CUIChr_View::ShowMyCharacter()
{
    // A model made by ShowCharacter also counts as present. It then stays, and ApplyLook leaves it
    // alone because m_isMyCharacter is false.
    if (!m_character && g_pMyPlayer)
    {
        const CMyPlayer& me = *g_pMyPlayer;
        CharacterInfo info;
        info.classCode = static_cast<uint8_t>(me.m_iClass);
        info.job = static_cast<uint8_t>(me.m_iJob);
        info.weaponSlot = static_cast<uint8_t>(me.m_iActiveWeaponSlot);
        m_isMyCharacter = BuildCharacter(info, me.m_byForm);
    }
    ApplyLook();
}

void CUIChr_View::ApplyLook()
{
    if (!m_character || !m_isMyCharacter || !g_pMyPlayer)
        return;

    const CMyPlayer& me = *g_pMyPlayer;
    // These also undo what PutOn has forced on the model to make a tried-on item visible.
    m_character->m_byCostumeMask = me.m_byCostumeMask;
    m_character->m_bShowsHat = me.m_bShowsHat;
    m_character->m_bShowsMask = me.m_bShowsMask;
    m_character->m_iHeadId = me.m_iHeadId;
    m_character->m_iFaceId = me.m_iFaceId;
    m_character->SetActiveWeaponSlot(me.m_iActiveWeaponSlot);
    SetRestPose(me.m_bCombatStance);
    RefreshEquipment();
}

void CUIChr_View::RefreshEquipment()
{
    if (!m_character)
        return;

    // Every slot is emptied first, or a tried-on piece would stay where the player wears nothing.
    // For somebody else's figure nothing is put back afterwards, so PreviewEquip has to be called
    // again.
    for (const SlotRange& slots : {kEquipment, kCostume})
        for (const int slot : slots)
            m_character->m_outfit.ResetEquipPart(slot);
    if (m_isMyCharacter)
        m_character->m_outfit.RefreshMyEquipment();
    m_character->Model().PlayPartEffects();
}

void CUIChr_View::SetRestPose(bool combatStance)
{
    if (!m_character)
        return;
    // Set before StartIdleClip, which picks its clip by it.
    m_atPeace = !combatStance;
    StartIdleClip();
    m_character->SetCombatStance(combatStance, true);
    m_character->RefreshWeaponPose();
}

void CUIChr_View::ShowForm(uint8_t formClass)
{
    // Kept even if there is no model to change, so that Tick compares with the form last asked
    // for.
    m_shownForm = formClass;
    // Somebody else's figure does not follow the local player's form.
    if (!m_character || !m_isMyCharacter)
        return;
    m_character->SetFormClass(formClass);
    m_character->ChangeBody();
    m_character->ClearMotionQueue();
    m_character->ClearClipQueue();
    StartIdleClip();
}

void CUIChr_View::DeleteCharacter()
{
    m_character.reset();
}

void CUIChr_View::ShowCharacter(uint8_t classCode, uint8_t job, const std::array<int32_t, 2>& lookItems)
{
    if (m_character)
        return;

    CharacterInfo info;
    info.classCode = classCode;
    info.job = job;
    info.weaponSlot = kWeapon;
    info.lookItems = lookItems;
    // RefreshEquipment reads this below. If it were true, the figure would be dressed in the local
    // player's equipment.
    m_isMyCharacter = false;
    if (!BuildCharacter(info, 0))
        return;
    SetRestPose(g_pMyPlayer && g_pMyPlayer->m_bCombatStance);
    RefreshEquipment();
}

void CUIChr_View::PreviewEquip(const ItemInstance& item)
{
    if (!m_character || !kEquipment.Holds(item.slot))
        return;
    // A weapon brings its own slot into use, while other pieces leave the active slot as it is.
    if (kWeapons.Holds(item.slot))
        m_character->SetActiveWeaponSlot(item.slot);
    PutOn({.itemId = item.itemId, .grade = item.grade, .slot = item.slot, .appearanceId = item.appearanceId},
          item.slot, item.grade);
}

void CUIChr_View::TryOnItem(int32_t itemId, int upgrades, int32_t appearanceId)
{
    const ItemTableRow* row = ItemTable::Find(itemId);
    // An id that is not in the table gives kNone, which the range test below turns away.
    const int slot = row ? GetCoveredSlot(row->equipPos) : kNone;
    if (!m_character || !kEquipment.Holds(slot))
        return;

    // Done for armour too, so the active slot no longer depends on which one the player is using.
    m_character->SetActiveWeaponSlot(kWeapon);
    PutOn({.itemId = itemId,
           .grade = static_cast<uint8_t>(upgrades),
           .slot = static_cast<uint16_t>(slot),
           .appearanceId = appearanceId},
          slot, upgrades);
}

// It is seen whatever the player else hides or covers.
void CUIChr_View::PutOn(const ItemInstance& item, int slot, int level)
{
    m_character->m_byCostumeMask = 0;
    m_character->m_bShowsHat = m_character->m_bShowsMask = true;
    m_character->m_outfit.ResetEquipPart(slot);
    // This changes the model alone. m_atPeace stays, so GetIdleClip goes on answering by the last
    // SetRestPose.
    m_character->SetCombatStance(true, true);
    m_character->m_outfit.SetEquipPart(item, slot, level, false);
    m_character->Model().PlayPartEffects();
}

// Away from peace, class 64 has the last digit 4 and gets clip 33, class 75 has 5 and gets 21, and
// class 71 has 1 and gets 51. Class 12 lies outside 50 to 79 and gets 21 in either stance, as does
// a view without a character, whose class counts as 0.
int CUIChr_View::GetIdleClip() const
{
    const int classCode = m_character ? m_character->m_iClass : 0;
    if (m_atPeace || classCode < kFirstClass || classCode > kLastClass)
        return kPeaceClip;
    switch (classCode % 10)
    {
    case 3:
    case 4: return kSwordClip;
    case 5:
    case 8: return kPeaceClip;
    default: return kFightClip;
    }
}

// Callers must have made sure that there is a character.
void CUIChr_View::StartIdleClip()
{
    StartClip(*m_character, GetIdleClip());
}

// ---- The pet

void CUIChr_View::UpdatePet()
{
    if (!g_pMyPlayer)
        return;
    const int32_t petItemId = g_pMyPlayer->GetPetItem().itemId;
    // The same pet is only dressed again. After a failed build m_pet is null, so each later call
    // tries once more.
    if (!m_pet || petItemId != m_petItemId)
        BuildPet(petItemId);
    DressPet();
}

void CUIChr_View::SetPet(int32_t petItemId)
{
    // Builds anew even for the id already shown, which also takes off any equipment.
    BuildPet(petItemId);
    if (m_pet)
        m_pet->Model().PlayPartEffects();
}

void CUIChr_View::BuildPet(int32_t petItemId)
{
    m_petItemId = petItemId;
    m_pet = std::make_unique<CHumanEntity>(EntityKind::Pet);
    if (!m_pet->CreatePetModel({.sid = kPetModelSid, .tid = petItemId}, false))
    {
        // The previous pet was destroyed by the assignment above, so after a failure none is left
        // to draw.
        m_pet.reset();
        m_petItemId = kNoPet;
        return;
    }
    PutInFrontOfCamera(*m_pet);
}

// Needs the local player, which UpdatePet has checked before calling.
void CUIChr_View::DressPet()
{
    if (!m_pet)
        return;
    // An empty slot sets nothing in the loop, so without this a piece that was taken off would
    // remain.
    m_pet->ResetCostumeParts();
    for (const int slot : kPetEquipment)
        if (const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot))
            m_pet->SetCostumePart(*item, slot, 0);
    m_pet->Model().PlayPartEffects();
}

void CUIChr_View::TryOnPetItem(int32_t itemId, int variant, int32_t appearanceId)
{
    const ItemTableRow* row = ItemTable::Find(itemId);
    if (!m_pet || !row)
        return;
    const ItemInstance item{.itemId = itemId,
                            .grade = static_cast<uint8_t>(variant),
                            .slot = static_cast<uint16_t>(row->equipPos),
                            .appearanceId = appearanceId};
    // Nothing is reset first, so pieces in other slots stay on. The reset in DressPet takes this
    // one off again.
    m_pet->SetCostumePart(item, row->equipPos, variant);
}

void CUIChr_View::RefreshMyLook()
{
    // This does not build a missing character, whereas UpdatePet builds a missing pet.
    ApplyLook();
    UpdatePet();
}

CUIChr_View::Framing CUIChr_View::GetPetFraming() const
{
    constexpr float kHeight = 1.7f;
    const PetTableRow* row = PetTable::Find(m_petItemId);
    if (!row || row->petType != PetType::Fighter)
        return {1.3f, kHeight};

    switch (row->kind)
    {
    case 8: return {0.8f, 5};
    case 9: return {1.5f, 1.5f};
    // Ids in kSmallPets get scale 0.8 and look smaller than the rest of this kind at 0.4. Those in
    // kTallPets keep 0.4 but have their height raised from 1.7 to 3.
    case 13:
        if (std::ranges::count(kTallPets, m_petItemId) > 0)
            return {0.4f, 3};
        return {kSmallPets.Holds(m_petItemId) ? 0.8f : 0.4f, kHeight};
    case 14: return {1, kHeight};
    case 16: return {1.5f, 4.5f};
    default: return {0.8f, kHeight};
    }
}

// ---- The control

void CUIChr_View::SetVisible(bool visible)
{
    // Tick does nothing while the view is hidden, so a form taken in the meantime is caught up
    // with here.
    if (!visible)
        m_page = CharacterPage::Transient;
    else if (g_pMyPlayer)
        ShowForm(g_pMyPlayer->m_byForm);
    CJ8UIBase::SetVisible(visible);
}

bool CUIChr_View::ReceiveMessage(CJ8UIBase* sender, UIMessage)
{
    if (sender == m_panButton)
    {
        // The button is a switch: it stays down for as long as dragging moves the model.
        m_pans = !m_pans;
        m_panButton->SetState(m_pans ? UIState::Down : UIState::Normal);
    }
    else if (sender == m_turnLeft)
        m_yaw -= kTurnPerClick;
    else if (sender == m_turnRight)
        m_yaw += kTurnPerClick;
    return true;
}

MouseResult CUIChr_View::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    const bool held = (flags & mouse::kLeftHeld) != 0;
    const auto isHeld = [&](const CJ8UIButton* button) { return held && button && button->IsIn(point); };
    // The difference of the two tests is 1, -1 or 0, and a missing button counts as not held. With
    // a frame time of 0.02 seconds the right button adds 0.12 radians. The scaling counts on one
    // call per frame.
    m_yaw += static_cast<float>(isHeld(m_turnRight) - isHeld(m_turnLeft)) * kTurnPerSecond * g_fFrameTime;

    if (m_area && m_area->IsIn(point))
    {
        // While an item is being carried, the held button belongs to that item and must not move
        // the model.
        if (held && !CUIItemWndBase::IsItemPicked())
            DragModel(point - previous);
        // One notch goes all the way.
        m_zoom = std::clamp(m_zoom + g_pLocalInput->TakeWheel(), 0.0f, kMostZoom);
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

// The closer the model, the farther it may be moved.
void CUIChr_View::DragModel(Point moved)
{
    const float dx = static_cast<float>(moved.x) * kPerPixel;
    const float dy = static_cast<float>(moved.y) * kPerPixel;
    if (!m_pans)
    {
        m_yaw += dx;
        return;
    }
    // At zoom 0 the limits are 1 and 1.2, at the full zoom of 38 they are 1.038 and 1.58.
    const float mostX = m_zoom / 1000 + 1;
    const float mostY = m_zoom / 100 + 1.2f;
    // Only an axis that moves is clamped. After zooming out, an offset beyond the new limit
    // therefore stays until it is next dragged along that axis.
    if (dx != 0)
        m_panX = std::clamp(m_panX - dx, -mostX, mostX);
    if (dy != 0)
        m_panY = std::clamp(m_panY + dy, -mostY, mostY);
}

void CUIChr_View::Tick()
{
    if (!IsVisible())
        return;
    // Changed also stores the new form in m_shownForm, which is why that is what gets passed on.
    if (g_pMyPlayer && Changed(m_shownForm, g_pMyPlayer->m_byForm))
        ShowForm(m_shownForm);
    if (m_page == CharacterPage::Character && m_character)
        m_character->Model().TickPreview(GetIdleClip());
    else if (m_page == CharacterPage::Pet && m_pet)
    {
        // A pet without a row in the table is animated like a basic one.
        const PetTableRow* row = PetTable::Find(m_petItemId);
        m_pet->Model().TickPreview(row && row->petType != PetType::Basic ? kPetClip : kBasicPetClip);
    }
    CJ8UIBase::Tick();
}

void CUIChr_View::Render()
{
    if (!IsVisible())
        return;
    if (m_fillsBackground)
    {
        DrawFilledRect(GetRegion(), m_background);
        DrawRectOutline(GetRegion(), kOutline);
    }
    if (m_page == CharacterPage::Character && m_character)
        RenderModel(*m_character, {1, 1.7f});
    else if (m_page == CharacterPage::Pet && m_pet)
        RenderModel(*m_pet, GetPetFraming());
    // Comes last so that the buttons lie over the model.
    CJ8UIBase::Render();
}

void CUIChr_View::RenderModel(CHumanEntity& model, const Framing& framing) const
{
    const Rect& area = m_area->GetRegion();
    // Also keeps a width of zero out of the division below.
    if (area.IsEmpty())
        return;
    // Divides whole numbers, so the fraction is dropped: 200 by 300 gives 1, and 200 by 500 gives
    // 2.
    const int wholeFactor = area.Height() / area.Width();
    model.Model().RenderInRectFacing({.area = area,
                                      .yaw = m_yaw,
                                      .scale = framing.scale,
                                      .widthFactor = static_cast<float>(wholeFactor),
                                      .offset = {m_panX, m_panY + framing.height, m_zoom}});
}

void RebuildPreviews()
{
    CUIHandler& ui = *g_pUIHandler;
    CUIZazaCashNew* shop = ui.GetUIZazaCashNew();
    for (CUIChr_View* view :
         {ui.GetUICharacterInfo()->GetChrView(), ui.GetUIChr_View(), shop ? shop->GetChrView() : nullptr})
    {
        if (!view)
            continue;
        // Otherwise ShowMyCharacter would keep the old body and only dress it again. Page, camera
        // and visibility are not touched, so a hidden view gets its new model unseen.
        view->DeleteCharacter();
        view->ShowMyCharacter();
    }
}
