#pragma once

#include <cstdint>

class CWebCtrl;
enum class CashShopSub : uint8_t;

// What the cash shop and the web pages that sell for it ask of the server.

void SendCashRequest();
// False, after saying why, when the quick strip of the bag, where goods are delivered, is full.
bool BuyWithCash(CashShopSub sub, int32_t itemId, int count);
// Has the page's reports of charges and purchases go to the server.
void TakePurchases(CWebCtrl& page);
