/*
 * Shows a player's shop and the object it carries: title boards, the stall and extra models placed
 * beside the body. SetShopState is the entry for shops; it filters the title, drops the old boards
 * and has the stall shown or removed, while GetShopTitle builds a board when one is asked for.
 * Stall and carried object are separate models that do not follow the body by themselves, so
 * PlaceStall and ShowCarriedObject copy its position and rotation to them.
 */
#include "base/CodePage.h"
#include "base/CodeSet.h"
#include "engine/character/CharacterCaches.h"
#include "world/Premium.h"
#include "world/VisitedStall.h"
#include "world/WordFilter.h"
#include "world/characters/Player.h"
#include "world/items/ItemKinds.h"
#include "world/overhead/UISignBoard.h"
#include "world/player/Bag.h"

namespace
{
struct PropFiles
{
    std::string_view model;
    std::string_view part;
};

constexpr PropFiles kFineStall{"Character\\Chr\\market1.j8chr", "Character\\Chr\\market1.j8cpart"};
constexpr PropFiles kPlainStall{"Character\\Chr\\market2.j8chr", "Character\\Chr\\market2.j8cpart"};
constexpr PropFiles kCarriedObject{"Character\\Chr\\bf05_obj_06.j8chr",
                                   "Character\\Chr\\bf05_obj_06.j8cpart"};

constexpr std::string_view kSmallTitleLayout = "UI\\PShopTitle.uif";
constexpr std::string_view kLargeTitleLayout = "UI\\PShopTitle_Double.uif";

constexpr int kPropClip = 1;
constexpr int kShopkeeperClip = 245;

constexpr float kCarriedScale = 0.3f;
constexpr float kCarriedBehind = 0.15f;

// Never returns null: if the model cannot be had, the prop merely lacks its copy. Each prop is an
// object of its own, so scaling or fading one leaves the cached model alone.
std::unique_ptr<CJ8Chr> LoadProp(const PropFiles& files)
{
    auto prop = std::make_unique<CJ8Chr>();
    prop->SetResourceSet(ResourceSet::Kept);
    if (const ResourceRef<CJ8Chr> cached = g_ChrResManager.GetOrLoad(files.model, ResourceSet::Kept))
        cached->CopyTo(*prop);
    prop->PartAlloc(1);
    prop->PartSet(0, files.part);
    prop->SetAnimation(kPropClip);
    return prop;
}

void PlaceProp(CJ8Chr& prop, const Vector3& position, const Quaternion& rotation)
{
    prop.PosSet(position);
    prop.RotSet(rotation);
    // Position and rotation are both set before the matrix is worked out from them.
    prop.ReCalcMatrix();
}

// The root, which carries nothing, for the other classes.
int GetCarryingJoint(int classCode)
{
    if (IsOneOf(classCode, 52, 53, 54, 57, 59, 62, 64, 66, 67, 69))
        return 2;
    if (classCode == 56)
        return 3;
    return classCode == 63 ? 1 : 0;
}
}  // namespace

void CPlayer::SetShopState(ShopState state, const std::string& title)
{
    // Read before the state changes, so that the end of this method can tell whether the player
    // has just opened or closed its shop.
    const bool keptShop = IsKeepingShop();
    m_iShopState = state;

    const bool banned = g_pWordFilter && g_pWordFilter->Check(title);
    m_strShopTitle = cp949::Cut(banned ? std::string(title.size(), '?') : title, kLongestStallTitle);

    // A board only grows with its title.
    m_pSignBoard.reset();
    m_pShopTitleDouble.reset();
    ShowMarketStall(state == ShopState::Selling);

    // Going from one shop state to another, or only changing the title, needs neither new state
    // effects nor the equipment.
    if (keptShop == IsKeepingShop())
        return;
    RefreshStateFX();
    // What it put on meanwhile has only been recorded.
    if (keptShop)
        m_outfit.ShowEquipment();
}

// The title is written only when a board is created, which is why SetShopState discards both
// boards. The reference therefore holds only until the next SetShopState.
CUISignBoard& CPlayer::GetShopTitle()
{
    UIPtr<CUISignBoard>& title = m_bFineShop ? m_pShopTitleDouble : m_pSignBoard;
    if (!title)
    {
        title = CUISignBoard::Create(m_iSID, m_bFineShop ? kLargeTitleLayout : kSmallTitleLayout);
        title->SetTitle(m_strShopTitle);
    }
    return *title;
}

// Both are hidden because a board of the other size can remain after m_bFineShop has changed.
void CPlayer::HideShopTitles()
{
    Hide(m_pSignBoard.get());
    Hide(m_pShopTitleDouble.get());
}

void CPlayer::ShowMarketStall(bool on)
{
    if (!on)
    {
        // The pose behind the counter was never played.
        if (std::exchange(m_pStallChr, nullptr))
        {
            ClearClipQueue();
            // Or-ed in, so that an advance already asked for is not lost.
            m_bAdvanceNow |= GivesWayTo(ActionType::Stand);
        }
        return;
    }

    // The local player's stall follows its own running item, that of others the flag m_bFineShop.
    // m_bFineStall remembers which model is loaded, so an unchanged stall is not loaded again.
    const bool fine = IsMyPlayer() ? IsItemKindRunning(item_kind::kPremiumCharm) : m_bFineShop;
    if (!m_pStallChr || fine != m_bFineStall)
    {
        m_bFineStall = fine;
        m_pStallChr = LoadProp(fine ? kFineStall : kPlainStall);
        if (!IsMyPlayer())
            m_pStallChr->SetOpacity(GetAlpha());
    }

    // The body is not ticked behind its counter, so these would never end.
    StopStateFX(StateSlot::MoveTrail);
    m_stanceEffect.Stop();
    PlaceStall();
    m_pStallChr->SetAnimation(kPropClip);
    QueueClip({OwnOrNpcClip(kShopkeeperClip, npc_clip::kStand)});
    if (m_bMeditating)
        EndMeditation();
}

void CPlayer::PlaceStall()
{
    if (m_pStallChr)
        PlaceProp(*m_pStallChr, GetPosition(), m_chr.GetRot());
}

void CPlayer::CopyAlphaToStall()
{
    if (m_pStallChr && IsKeepingShop())
        m_pStallChr->SetOpacity(GetAlpha());
}

void CPlayer::ShowCarriedObject(bool on)
{
    m_bCarryShown = on;
    // Hiding only clears the flag; the loaded object stays for the next time.
    if (!on)
        return;

    if (!m_pCarryChr)
    {
        m_pCarryChr = LoadProp(kCarriedObject);
        m_pCarryChr->ScaleSet(kCarriedScale, kCarriedScale, kCarriedScale);
        m_pCarryChr->GetOptions().castShadow = false;
    }

    const CJ8Chr::JointInfo back = m_chr.GetJointInfo(m_chr.GetMatrix(), GetCarryingJoint(m_iClass));
    // If the joint is not valid the object stays where it was last placed. Otherwise it sits 0.15
    // units behind the joint, against the direction the player faces.
    if (back.valid)
        PlaceProp(*m_pCarryChr, back.position - GetDirection() * kCarriedBehind, m_chr.GetRot());
}

void CPlayer::TickCarriedObject()
{
    // Called each time to load the object if need be, so the pointer below is not null, and to
    // move it along with the body.
    ShowCarriedObject(true);
    TickProp(*m_pCarryChr);
    // Starts the clip again once it has ended, which keeps the object moving.
    if (m_pCarryChr->Primary().endCount > 0)
        m_pCarryChr->SetAnimation(kPropClip);
}

void CPlayer::TickProp(CJ8Chr& prop)
{
    prop.Tick();
    prop.PlayMotionSounds();
    prop.ApplyPassedClipEvent();
}
