/*
 * Works out where windows stand on the screen. Each function of window_place takes a Room, which
 * knows the screen, the size of the window to be placed and the other windows, and returns a
 * point. Many places are measured from other windows, such as the map, the bag or the panel, so a
 * result holds only until one of those or the screen changes. Shared places build on each other:
 * BesideBag starts from UnderMap, and AboveCentre from Centred.
 */
#include "windows/shell/WindowPlaces.h"

#include "windows/character/UIInfoMainRight.h"
#include "windows/community/UIMasterInfo.h"
#include "windows/crafting/UIItemMaking.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIPremiumItemState.h"
#include "windows/maps/UIDunGeonTime.h"
#include "windows/maps/UIMap.h"
#include "windows/maps/UIOccupation.h"
#include "windows/quest/UIPetStateNew.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIMyStateButton.h"
#include "windows/shell/UIMyStateNew.h"
#include "windows/shell/UIQuickSlot.h"
#include "windows/shell/UISafeZone.h"
#include "windows/shell/UIWarpMenu.h"

int Room::MapHeight() const
{
    return RegionOf<CUIMap>().Height();
}

int Room::BagWidth() const
{
    return ui.GetInventory()->GetWidth();
}

int Room::PanelWidth() const
{
    return RegionOf<CUIInfoMainRight>().Width();
}

int Room::PanelEdge() const
{
    return screen.width - PanelWidth();
}

int Room::BelowOwnState() const
{
    // Uses the height of the frame, not that of the whole region.
    return RegionOf<CUIMyStateNew>().top + ui.GetUIMyStateNew()->GetFrameHeight();
}

int Room::AboveBottomRow(int y) const
{
    // Only a screen lower than the reference is so short that the bottom row limits a window.
    if (screen.height >= UIScreen::kReference.height)
        return y;
    ui.GetUIQuickSlot();  // places the row
    // With the row at 500 and a window 300 high, a y of 250 becomes 200. A window of 600 can't fit
    // above the row, so it keeps its y.
    const int highest = RegionOf<CUIMyStateButton>().top - size.height;
    return highest < 0 ? y : std::min(y, highest);
}

namespace window_place
{
// ---- Places that several windows share

Point Centred(const Room& r)
{
    return {r.CentreX(), r.AboveBottomRow(r.CentreY())};
}

Point AboveCentre(const Room& r)
{
    // The 10 comes off after the limit of the bottom row, so the window stays above that row.
    return Centred(r) - Point{0, 10};
}

Point TopRight(const Room& r)
{
    return {r.Right(), r.ScaledY(1)};
}

Point KeypadPlace(const Room& r)
{
    return {r.ScaledX(600), r.AboveBottomRow(r.ScaledY(400))};
}

Point UnderMap(const Room& r)
{
    // Ends where the panel begins: on a screen 1024 wide, with a panel of 200 and a window of 300,
    // x is 524.
    return {r.PanelEdge() - r.size.width, r.AboveBottomRow(r.MapHeight())};
}

Point BesideBag(const Room& r)
{
    return UnderMap(r) - Point{r.BagWidth(), 0};
}

Point LikeItemMaking(const Room& r)
{
    // The x is reckoned with the width of the item making window, so both share a left edge. The y
    // needs this window's own height to clear the bottom row.
    return {BesideBag({r.ui, r.RegionOf<CUIItemMaking>().GetSize()}).x, BesideBag(r).y};
}

// ---- Places of single windows

Point BesideOccupation(const Room& r)
{
    const Size occupation = r.RegionOf<CUIOccupation>().GetSize();
    // Ends where OccupationPlace begins: with a map height of 400, an occupation window of 100 and
    // this one of 50, the tops are at 300 and 250.
    return {r.Right() - occupation.width, r.MapHeight() - r.size.height - occupation.height};
}

Point AbovePremiumState(const Room& r)
{
    const int below = r.RegionOf<CUIInfoMainRight>().Height() + r.RegionOf<CUIPremiumItemState>().Height();
    return {r.Right(), r.Bottom() - below + 20};
}

Point MessengerPlace(const Room& r)
{
    // A small screen puts it at the left edge and above the bottom row. Otherwise the place is
    // fixed in a window and scaled on a full screen.
    if (r.IsSmall())
        return {0, r.AboveBottomRow(r.ScaledY(80))};
    return g_UIScreen.windowed ? Point{0, 170} : Point{r.ScaledX(100), r.ScaledY(80)};
}

Point SafeZonePlace(const Room& r)
{
    const CUISafeZone* label = r.ui.GetUISafeZone();
    return {r.screen.width - label->GetWidth(), r.screen.height - label->GetHeight()};
}

Point ClockPlace(const Room& r)
{
    // Centred under the clock's frame if the map has one: a centre of 500 and a width of 60 give
    // 470. Without a frame it ends at the map's right edge.
    if (const CJ8UIBase* frame = r.ui.GetUIMap()->GetClockFrame())
        return {frame->GetRegion().Center().x - r.size.width / 2, frame->GetRegion().bottom};
    return {r.RegionOf<CUIMap>().right - r.size.width, r.RegionOf<CUIMap>().bottom};
}

Point GameInfoPlace(const Room& r)
{
    const Point button = r.ui.GetUIInfoMainRight()->GetButtonPos(InfoButton::GameInfo);
    // A coordinate of 0 counts as no button. Each axis then falls back by itself, to the screen's
    // width or half its height.
    return {button.x != 0 ? button.x - r.size.width : r.screen.width,
            button.y != 0 ? button.y - r.size.height : r.screen.height / 2};
}

Point QuestNoticePlace(const Room& r)
{
    // Multiplied first, since 3 / 10 in whole numbers would be 0; a height of 768 gives 230.
    return {r.CentreX(), r.screen.height * 3 / 10};
}

Point ItemSearchPlace(const Room& r)
{
    return {r.screen.width / 2, r.HalvedY()};
}

Point TopCentre(const Room& r)
{
    return {r.CentreX(), 0};
}

Point DungeonPlace(const Room& r)
{
    return {0, r.MapHeight()};
}

// Above what the corner says of the zone: the room below the map is for the quests that the player follows.
Point DungeonMissionPlace(const Room& r)
{
    constexpr int kTextsOfZone = 105;
    return {r.Right(), r.Bottom() - kTextsOfZone};
}

Point DungeonTimePlace(const Room& r)
{
    // Centres the text and not the window's own size: a text of 200 on a screen of 1024 starts at
    // 412.
    return {r.screen.width / 2 - r.ui.GetUIDunGeonTime()->GetTextWidth() / 2, 5};
}

Point PostPlace(const Room& r)
{
    return {100, r.AboveBottomRow(r.MapHeight())};
}

Point AlarmNoticePlace(const Room& r)
{
    return {r.HalvedX(), 10};
}

// Below the map of the war. What lies below the other map are the quests that the player follows.
Point OccupationPlace(const Room& r)
{
    return {r.Right() - r.size.width, r.MapHeight() - r.size.height};
}

Point BottomLeft(const Room& r)
{
    return {0, r.Bottom()};
}

Point FriendListPlace(const Room& r)
{
    return {r.PanelEdge() - r.BagWidth(), r.AboveBottomRow(r.MapHeight())};
}

Point CharacterInfoPlace(const Room& r)
{
    return UnderMap(r) - Point{0, 20};
}

Point BesideMasterInfo(const Room& r)
{
    return {r.RegionOf<CUIMasterInfo>().left - r.size.width - r.PanelWidth(), r.MapHeight()};
}

// It comes with a death, and leaves the ways back in sight.
Point KillerSearchPlace(const Room& r)
{
    // Ends at the top of the warp menu. If that lies at 200 and this window is 260 high, it starts
    // at 0 rather than above the screen.
    return {r.CentreX(), std::max(0, r.RegionOf<CUIWarpMenu>().top - r.size.height)};
}

Point QuestHelperPlace(const Room& r)
{
    return {r.Right(), r.MapHeight()};
}

Point PartyPlace(const Room& r)
{
    // Only a small screen scales the map's height; elsewhere a gap of 5 is left below the map.
    return {0, r.IsSmall() ? r.ScaledY(r.MapHeight()) : r.MapHeight() + 5};
}

Point UnderOwnState(const Room& r)
{
    return {r.RegionOf<CUIMyStateNew>().left, r.BelowOwnState()};
}

Point UnderPetState(const Room& r)
{
    // Leaves room for the pet's window between this one and the player's own state.
    return {0, r.BelowOwnState() + r.RegionOf<CUIPetStateNew>().Height() + 5};
}

Point FileListPlace(const Room& r)
{
    return {r.screen.width / 2, r.AboveBottomRow(r.CentreY())};
}

Point FromCentre(const Room& r)
{
    return {r.screen.width / 2, r.AboveBottomRow(r.screen.height / 2)};
}

Point AlarmButtonPlace(const Room& r)
{
    // The button brings its own offset from the map's picture, so the size in the Room plays no
    // part.
    return r.ui.GetUIMap()->GetMapImagePos() + r.ui.GetUIAlramButton()->GetOffset();
}

Point MessengerLogPlace(const Room& r)
{
    return {r.CentreX(), r.ScaledY(42)};
}

Point QuestionPlace(const Room& r)
{
    return {r.Right(), r.Bottom() - (g_UIScreen.windowed ? 64 : r.ScaledY(64))};
}

Point WarHomePlace(const Room& r)
{
    return {r.CentreX(), r.ScaledY(2)};
}

Point QuestInfoPlace(const Room& r)
{
    return {r.ScaledX(54), r.ScaledY(36)};
}

Point ShopListPlace(const Room& r)
{
    return {r.Right() - 2 * r.BagWidth(), r.CentreY()};
}

Point GuildStoragePlace(const Room& r)
{
    // UnderMap has already taken off the width once, so a space as wide as this window stays free
    // beside the panel. With a width of 300, an x of 524 becomes 224.
    return UnderMap(r) - Point{r.size.width, 0};
}

Point TargetBarPlace(const Room& r)
{
    return {r.HalvedX(), r.ScaledY(50)};
}

Point BossBarPlace(const Room& r)
{
    return {r.HalvedX(), r.ScaledY(10)};
}

Point LeftOfMap(const Room& r)
{
    // Overlaps the map by 10: with the map's left edge at 800 and a width of 60, it reaches from
    // 750 to 810.
    return {r.RegionOf<CUIMap>().left - r.size.width + 10, 0};
}

Point NpcSpeechPlace(const Room& r)
{
    return {r.HalvedX(), r.Bottom() - 20};
}

Point DonationPlace(const Room& r)
{
    // Centred in the upper half of the screen: a height of 768 and a window of 184 give 100. A
    // window higher than half the screen gets a negative y.
    return {r.HalvedX(), (r.screen.height / 2 - r.size.height) / 2};
}
}  // namespace window_place
