#pragma once

#include "ui/Asker.h"
#include "world/items/ItemInstance.h"

class CJ8UIBase;
class CUIItemIcon;
struct ItemTableRow;

// What every window that handles the local player's items needs.

// Null for an empty slot, and while there is no player.
CUIItemIcon* OwnIconAt(int slot);
// Whether the icon is the player's own rather than a copy in some window.
bool IsOwnIcon(const CUIItemIcon& icon);
// The same of the guild storage.
CUIItemIcon* StorageIconAt(int slot);
// Whether the picked-up item may be dropped into the player's or the guild storage's slot.
bool CanPutItem(int slot);
bool CanDropToStorage(int slot);

// Says in red why something cannot be done. Always false, for the caller to return.
bool Refuse(int32_t messageId);
// The same, and the picked-up item goes back.
bool RefuseDrop(int32_t messageId);
// In a box: the item cannot be started twice.
bool RefuseStartedItem();
// False, after saying so, for an item that the player has locked: it must not leave the bag or be changed.
bool RequireUnlocked(const ItemInstance& item);
// The same while a window holds it, or a part of it.
bool RequireFree(const ItemInstance& item);
// What must be neither, as the whole stack goes.
bool RequireRemovable(const ItemInstance& item);
// These refuse when the answer is no.
bool RequireItemWindowsClosed();
// No other window than `window` is open that has a claim on right presses in the bag, which go to one only.
bool RequireFreeRightPress(const CJ8UIBase* window = nullptr);
// No number is being typed, which would seem to be for what is clicked now.
bool RequireNoNumberAsked();
// No window is open that holds on to items where they are.
bool RequireMovesUnblocked();
bool CheckLevelRange(const ItemTableRow& row);
// Some items are for the player's own shape only, and some for another.
bool RequireFittingForm(const ItemTableRow& row);
// Whether the pet can wear this gear. If it is a pet: whether it can wear what the present one does, which
// nobody may be riding. Anything else is all right.
bool RequireFittingPet(const ItemInstance& item, const ItemTableRow& row);

// Messages that several item windows show.
namespace item_message
{
inline constexpr int32_t kNotTradable = 1024;
inline constexpr int32_t kNotDiscardable = 1025;
inline constexpr int32_t kNotStorable = 8047;
inline constexpr int32_t kNoTravelHere = 10054;
inline constexpr int32_t kTakeOffFirst = 10056;
inline constexpr int32_t kOtherWindowOpen = 15000;
inline constexpr int32_t kExpired = 30022;
inline constexpr int32_t kAskStartPeriod = 30023;
inline constexpr int32_t kItemInUse = 30024;
inline constexpr int32_t kAlreadyRunning = 30028;
inline constexpr int32_t kExtensionClosed = 30029;
inline constexpr int32_t kQuickLocked = 30094;
inline constexpr int32_t kMovedToBag = 30097;
inline constexpr int32_t kInWindow = 50030;
inline constexpr int32_t kHandFull = 52003;
inline constexpr int32_t kCloseItemWindows = 53169;
inline constexpr int32_t kSecondTabClosed = 53171;
inline constexpr int32_t kCannotWear = 53172;
}  // namespace item_message

// The sound of the item's kind, at the player's position.
void PlayOwnItemSound(int32_t itemId);

// Who asks about an item that the player wants to use: the bag while it is open, as it mostly is.
Asker ItemAsker();
// Opens the character window, if it is closed, on the page with that equipment position.
void RevealEquipPos(int position);
