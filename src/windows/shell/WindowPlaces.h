#pragma once

#include "settings/Options.h"
#include "ui/UIScreen.h"
#include "windows/shell/UIHandler.h"

// What a window's first place is worked out from. Asking about another window makes that window.
struct Room
{
    CUIHandler& ui;
    Size size;  // of the window being placed
    Size screen = g_UIScreen.size;

    template <class Window>
    const Rect& RegionOf() const
    {
        return ui.Get<Window>()->GetRegion();
    }

    bool IsSmall() const { return screen.width == Options::kSmallWidth; }
    int ScaledX(int x) const { return static_cast<int>(x * g_UIScreen.ScaleX()); }
    int ScaledY(int y) const { return static_cast<int>(y * g_UIScreen.ScaleY()); }

    int Right() const { return screen.width - size.width; }
    int Bottom() const { return screen.height - size.height; }
    int CentreX() const { return Right() / 2; }
    int CentreY() const { return Bottom() / 2; }
    // Centred too, but rounded the other way for an odd size.
    int HalvedX() const { return screen.width / 2 - size.width / 2; }
    int HalvedY() const { return screen.height / 2 - size.height / 2; }

    int MapHeight() const;
    int BagWidth() const;
    int PanelWidth() const;
    int PanelEdge() const;
    int BelowOwnState() const;
    // The places are meant for the reference screen. On a lower one a window that fits above the bottom row
    // leaves that free.
    int AboveBottomRow(int y) const;
};

// Where a window first appears, named after the window unless several share the place.
namespace window_place
{
template <int X, int Y>
Point At(const Room&)
{
    return {X, Y};
}

Point Centred(const Room& r);
Point AboveCentre(const Room& r);
Point TopRight(const Room& r);
Point KeypadPlace(const Room& r);
Point UnderMap(const Room& r);
Point BesideBag(const Room& r);
Point LikeItemMaking(const Room& r);
Point BesideOccupation(const Room& r);
Point AbovePremiumState(const Room& r);
Point MessengerPlace(const Room& r);
Point SafeZonePlace(const Room& r);
Point ClockPlace(const Room& r);
Point GameInfoPlace(const Room& r);
Point QuestNoticePlace(const Room& r);
Point ItemSearchPlace(const Room& r);
Point TopCentre(const Room& r);
Point DungeonPlace(const Room& r);
Point DungeonMissionPlace(const Room& r);
Point DungeonTimePlace(const Room& r);
Point PostPlace(const Room& r);
Point AlarmNoticePlace(const Room& r);
Point OccupationPlace(const Room& r);
Point BottomLeft(const Room& r);
Point FriendListPlace(const Room& r);
Point CharacterInfoPlace(const Room& r);
Point BesideMasterInfo(const Room& r);
Point KillerSearchPlace(const Room& r);
Point QuestHelperPlace(const Room& r);
Point PartyPlace(const Room& r);
Point UnderOwnState(const Room& r);
Point UnderPetState(const Room& r);
Point FileListPlace(const Room& r);
Point FromCentre(const Room& r);
Point AlarmButtonPlace(const Room& r);
Point MessengerLogPlace(const Room& r);
Point QuestionPlace(const Room& r);
Point WarHomePlace(const Room& r);
Point QuestInfoPlace(const Room& r);
Point ShopListPlace(const Room& r);
Point GuildStoragePlace(const Room& r);
Point TargetBarPlace(const Room& r);
Point BossBarPlace(const Room& r);
Point LeftOfMap(const Room& r);
Point NpcSpeechPlace(const Room& r);
Point DonationPlace(const Room& r);
}  // namespace window_place
