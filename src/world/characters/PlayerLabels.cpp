/*
 * Places or hides what floats above a character. PlaceLabels projects a point above the head or
 * stall to the screen, then passes it to PlaceShopTitle while the shop is selling and to
 * PlacePlate otherwise. Both stack upwards, so y shrinks from one label to the next.
 */
#include "world/CurrentZone.h"
#include "world/VisitedStall.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/overhead/UISelectEntity.h"
#include "world/overhead/UISignBoard.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr float kAboveHead = 0.2f;
constexpr float kAboveRider = 1;

constexpr float kTitleDistance = 20;
constexpr int kSmallTitleLift = 70;  // pixels
constexpr int kLargeTitleLift = 80;
constexpr int kBrowsedTitleLayer = 7;
}  // namespace

void CPlayer::PlaceLabels()
{
    // The local player skips this test and keeps its labels even when its model is culled.
    if (!IsMyPlayer() && !IsInView(m_pStallChr ? *m_pStallChr : m_chr))
    {
        HideLabels();
        if (IsTargetOutOfSight())
            g_pLifeEntityMgr->SelectTarget(kNoSid);
        return;
    }

    Vector3 anchor = m_pStallChr ? m_pStallChr->GetPos() : GetTopPos();
    // A rider's labels start 1.2 above the top point, those of a walker 0.2.
    anchor.y += kAboveHead + (IsRiding() ? kAboveRider : 0);

    const std::optional<ScreenSpot> spot = ProjectToScreen(anchor);
    if (!spot)
        HideLabels();
    else if (m_iShopState == ShopState::Selling)
        PlaceShopTitle(spot->point);
    else
        PlacePlate(*spot);
}

void CPlayer::PlaceShopTitle(Point foot)
{
    Hide(m_pSelectEntity.get());

    CUISignBoard& title = GetShopTitle();
    const int layer = m_iSID == g_VisitedStall.keeperSid ? kBrowsedTitleLayer : CUISignBoard::kLayer;
    if (title.GetLayer() != layer)
        title.SetLayer(layer);

    foot.y -= m_bFineShop ? kLargeTitleLift : kSmallTitleLift;
    title.PlaceAt(foot);
    // Without a local player there is no distance to measure, and the title stays hidden.
    title.SetVisible(g_pMyPlayer && GetPosition().Distance(g_pMyPlayer->GetPosition()) <= kTitleDistance);
    // The balloon sits on the title: with a foot at 300, a small lift and a title 30 high, it goes
    // to 200.
    PlaceBalloon({foot.x, foot.y - title.GetHeight()});
}

void CPlayer::PlacePlate(ScreenSpot spot)
{
    HideShopTitles();
    if (HasRunningLabel() || IsBalloonUp())
        m_bSelectMark = true;

    PlaceFightLabels(spot);
    if (m_bSelectMark && m_pSelectEntity)
    {
        // The sides may change in the middle of a fight.
        if (IsCurrentZoneOfType(ZoneType::Arena))
            UpdateNameColor();
        m_pSelectEntity->ShowBars(m_iBarMode);
        m_pSelectEntity->SetMarks(m_byPlateMark);
        m_pSelectEntity->ShowNameAt(spot.point);
        // Moves the point past the name, so the note and the balloon don't cover it.
        spot.point.y -= m_pSelectEntity->GetNameBottom();
    }
    else
        Hide(m_pSelectEntity.get());

    m_noteLabel.Place(spot);
    PlaceBalloon(spot.point);
}

void CPlayer::HideLabels()
{
    HideOverheads();
    Hide(m_pShopTitleDouble.get());
}
