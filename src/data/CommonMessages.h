/*
 * Gives names to message ids, which callers pass to CMsgMgr::ShowMessage and its siblings. A
 * number is the key of a row in the message table, and that row decides the colour, the voice and
 * the kind of display; nothing here holds the text. An id that the table lacks comes up as a box
 * with "error code : " and the number. The list ascends by number, so a new entry has one place
 * and a duplicate shows up.
 */
#pragma once

#include <cstdint>

// Messages that several parts of the game show, named after their texts.
inline constexpr int32_t kMessageNotInBag = 11;
inline constexpr int32_t kMessageConnectionLost = 13;
inline constexpr int32_t kMessageCloseOtherWindows = 720;
inline constexpr int32_t kMessageDoesNotGoThere = 1019;
inline constexpr int32_t kMessageNoRoom = 2007;
inline constexpr int32_t kMessageNotForAppraised = 4025;
inline constexpr int32_t kMessageNoUseHere = 4026;
inline constexpr int32_t kMessageNoMaterials = 4100;
inline constexpr int32_t kMessageDoNotGoTogether = 4101;
inline constexpr int32_t kMessageRankTooLow = 4102;
inline constexpr int32_t kMessageBrokenOff = 4106;
inline constexpr int32_t kMessageServiceTooExpensive = 4303;
inline constexpr int32_t kMessageNeedsFreePlaces = 4305;
inline constexpr int32_t kMessageOfficialsOnly = 8040;
inline constexpr int32_t kMessageFinishFirst = 10005;
inline constexpr int32_t kMessageNoAmount = 10007;
inline constexpr int32_t kMessageNotEnoughToWorkOn = 10010;
inline constexpr int32_t kMessageBagFull = 10022;
inline constexpr int32_t kMessageSkillLevelTooLow = 10025;
inline constexpr int32_t kMessageMoneyMissing = 10027;
inline constexpr int32_t kMessageNotEnoughMoney = 10030;
inline constexpr int32_t kMessageGotItem = 10035;
inline constexpr int32_t kMessagePersonal = 10048;
inline constexpr int32_t kMessageAskConfirm = 10089;
inline constexpr int32_t kMessageConfirmCost = 10112;
inline constexpr int32_t kMessageNotNow = 16001;
inline constexpr int32_t kMessageRooted = 18003;
inline constexpr int32_t kMessageCannotGoThere = 19005;
inline constexpr int32_t kMessageTooFarToLeap = 19006;
inline constexpr int32_t kMessageStillWaiting = 21000;
inline constexpr int32_t kMessagePurchased = 30002;
inline constexpr int32_t kMessageNoFreePlace = 30003;
inline constexpr int32_t kMessagePasswordsDiffer = 30040;
inline constexpr int32_t kMessageNotLockable = 30051;
inline constexpr int32_t kMessageCannotDispose = 30067;
inline constexpr int32_t kMessageBadName = 30074;
inline constexpr int32_t kMessageBagTooFull = 31003;
inline constexpr int32_t kMessageNoMoney = 50073;
inline constexpr int32_t kMessageLocked = 52000;
inline constexpr int32_t kMessageChooseFirst = 53014;
inline constexpr int32_t kMessageNoTravelHere = 53015;
inline constexpr int32_t kMessageUnusable = 53019;
inline constexpr int32_t kMessageNotWhileAutoHunting = 53033;
inline constexpr int32_t kMessageStunned = 53189;
// Above 65535, so it needs the 32 bits of these constants and could not come as the 16-bit result
// that IsSuccess takes.
inline constexpr int32_t kMessageSecondTabClosed = 110005;
