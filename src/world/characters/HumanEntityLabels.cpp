/*
 * Stacks the windows and labels over a character's head. PlaceLabels projects one point above the
 * head to the screen and hands that spot on by reference; a plate or sign board drawn there takes
 * its height off y, so what follows lands above it and the call order is the stacking order. The
 * chat balloon comes last and runs on its own time: ShowChatBoard fills it and sets the seconds,
 * PlaceBalloon shows it, and TickBalloon hides it when they run out.
 */
#include "world/characters/HumanEntity.h"

#include "base/Clock.h"
#include "settings/OptionMgr.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/overhead/UIChatBoard.h"
#include "world/overhead/UISelectEntity.h"
#include "world/overhead/UISignBoard.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr float kAboveHead = 0.4f;
constexpr float kAboveRider = 1;

constexpr float kBalloonSeconds = 7;
constexpr Color kFighterBalloonColour = Argb(255, 241, 69, 69);
constexpr Color kVillagerBalloonColour = Argb(255, 34, 145, 153);

bool ShowsBoard(uint8_t signMode)
{
    return signMode != 1 && signMode != 3;
}
}  // namespace

void CHumanEntity::PlaceLabels()
{
    const bool culled = g_pMyPlayer && IsNpc() && m_chr.GetLevel() == CJ8Chr::kCulled;
    const Vector3 head = GetTopPos() + Vector3{0, kAboveHead + (IsRiding() ? kAboveRider : 0), 0};
    // A culled NPC is treated like a head that has no place on the screen: the three windows are
    // hidden and nothing is placed.
    std::optional<ScreenSpot> spot = culled ? std::nullopt : ProjectToScreen(head);
    if (!spot)
        return HideOverheads();

    // A running label brings up the plate or board even if the character was not marked, and
    // nothing in this method takes the mark away again.
    m_bSelectMark = m_bSelectMark || HasRunningLabel();
    if (m_bSelectMark)
    {
        PlaceFightLabels(*spot);
        if (HasCamp())
            PlaceFighterPlate(*spot);
        else
            PlaceSignBoard(*spot);
        m_noteLabel.Place(*spot);
    }
    else
    {
        Hide(m_pSelectEntity.get());
        Hide(m_pSignBoard.get());
    }
    PlaceBalloon(spot->point);
}

void CHumanEntity::HideOverheads()
{
    Hide(m_pChatBoard.get());
    Hide(m_pSignBoard.get());
    Hide(m_pSelectEntity.get());
}

void CHumanEntity::Hide(CJ8UIBase* window)
{
    if (window && window->IsVisible())
        window->SetVisible(false);
}

bool CHumanEntity::IsTargetOutOfSight() const
{
    return g_pLifeEntityMgr && g_pLifeEntityMgr->GetTargetSID() == m_iSID && g_pMyPlayer && g_pOptionMgr &&
           GetPosition().Distance(g_pMyPlayer->GetPosition()) >
               static_cast<float>(g_pOptionMgr->CharacterSightDistance());
}

bool CHumanEntity::HasRunningLabel() const
{
    return m_noteLabel.IsRunning() || m_skillLabel.IsRunning() || m_resultLabel.IsRunning();
}

void CHumanEntity::PlaceFightLabels(ScreenSpot& spot)
{
    m_skillLabel.Place(spot);
    m_resultLabel.Place(spot);
}

void CHumanEntity::PlaceFighterPlate(ScreenSpot& spot)
{
    Hide(m_pSignBoard.get());
    if (!m_pSelectEntity)
        return;

    if (m_bInParty || m_bInMasterGroup)
        SetNameColour(kOwnSideNameColour);
    else if (IsCreature())
        SetNameColour(kCreatureNameColour);
    CUISelectEntity& plate = *m_pSelectEntity;
    plate.ShowBars(m_iBarMode);
    // The spot then climbs past the bars: with a bottom of 40 and an unused guild line of 12 it
    // rises by 28, with a guild line by the full 40.
    plate.ShowBarsAt(spot.point);
    // The plate's top is that of its guild line, which may be empty.
    spot.point.y -= plate.GetBarsBottom() - (plate.HasGuildLine() ? 0 : plate.GetGuildLineHeight());
}

void CHumanEntity::PlaceSignBoard(ScreenSpot& spot)
{
    // The name shown to a game master does not move the spot, so the board below is still placed
    // from the same point.
    if (m_pSelectEntity && g_pMyPlayer && g_pMyPlayer->IsGameMaster())
        m_pSelectEntity->ShowNameAt(spot.point + Point{0, m_pSelectEntity->GetNameBottom()});
    else
        Hide(m_pSelectEntity.get());

    if (!m_pSignBoard || !ShowsBoard(m_bySignMode))
        return Hide(m_pSignBoard.get());
    m_pSignBoard->PlaceAt(spot.point);
    if (!m_pSignBoard->IsVisible())
        m_pSignBoard->SetVisible(true);
    spot.point.y -= m_pSignBoard->GetHeight();
}

// The balloon

void CHumanEntity::ShowChatBoard(const std::string& text, int chatKind)
{
    if (!m_pChatBoard)
        m_pChatBoard = CUIChatBoard::Create();

    m_pChatBoard->SetImageColor(!IsNpc()    ? kWhite
                                : HasCamp() ? kFighterBalloonColour
                                            : kVillagerBalloonColour);
    m_pChatBoard->SetKind(chatKind);
    m_pChatBoard->SetText(text);
    // It shows once it has been put over the head.
    m_fChatBoardTime = kBalloonSeconds;
}

void CHumanEntity::TickBalloon()
{
    // Tested before and after the subtraction, so the window is hidden once, in the frame that
    // uses up the time.
    if (!IsBalloonUp())
        return;
    m_fChatBoardTime -= g_fFrameTime;
    if (!IsBalloonUp())
        Hide(m_pChatBoard.get());
}

void CHumanEntity::PlaceBalloon(Point foot)
{
    if (IsBalloonUp())
        m_pChatBoard->ShowAt(foot);
}
