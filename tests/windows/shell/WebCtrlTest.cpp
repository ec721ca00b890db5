/*
 * Checks how web addresses are taken apart, filtered and opened, and how signals are read out of
 * them. An address needs a '?' or '*' to count as a request: the part before it is opened, and the
 * part after it is form data that stays out of the opened address. Purchases reported by a page
 * become server requests, which the test world collects.
 */
#include "windows/shell/WebCtrl.h"

#include "platform/Desktop.h"
#include "settings/IniFile.h"
#include "settings/Scramble.h"
#include "tests/support/Messages.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestWorld.h"
#include "windows/items/CashPurchase.h"
#include "windows/shell/WebAddress.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace
{

TEST(WebCtrl, OpensWebPagesOnlyAndKeepsTheirFormDataOffAnyCommandLine)
{
    std::vector<std::string> opened;
    platform::SetWebAddressHook([&](std::string_view address) { opened.emplace_back(address); });
    int loaded = 0;
    CWebCtrl page;
    page.onLoaded = [&] { ++loaded; };

    for (const char* address : {"", "*", "/ingame/if_ltxt.html?key=1", "file:///etc/passwd?x",
                                "http://a.example", "http://a.example/a b?x", "--help*"})
        EXPECT_FALSE(page.Navigate(address)) << address;
    EXPECT_TRUE(page.Navigate("http://a.example/board?key=1"));
    EXPECT_TRUE(page.Navigate("https://a.example/shop*userid=mira?"));
    // The hook refers to the local vector, so it has to be removed before the test returns.
    platform::SetWebAddressHook({});

    EXPECT_THAT(opened, ElementsAre("http://a.example/board", "https://a.example/shop"));
    EXPECT_EQ(loaded, 2);
}

TEST(WebCtrl, PassesOnOnlyPurchasesThatCanBe)
{
    TestWorld world;
    CWebCtrl page;
    TakePurchases(page);
    world.TakeRequests();
    // 65536 is one more than 16 bits can hold.
    const std::pair<int, int> senseless[] = {{3001, -1}, {3001, 0}, {3001, 65536}, {-7, 1}};
    for (const auto& [item, count] : senseless)
        page.onItemBought(item, count);
    EXPECT_THAT(world.TakeRequests(), testing::IsEmpty());
    page.onItemBought(3001, 2);
    EXPECT_THAT(world.TakeRequests(), testing::SizeIs(1));
}

TEST(WebAddress, WithoutABrowserThePlayerReadsIt)
{
    TestWorld world;
    Messages messages;
    OpenInBrowser("https://a.example/board");
    EXPECT_THAT(messages.Take(), ElementsAre("That page cannot be opened.", "https://a.example/board"));
}

TEST(WebAddress, PartsThePageFromWhatIsPostedToIt)
{
    const auto split = [](std::string_view address) {
        const std::optional<WebRequest> request = SplitWebRequest(address);
        // A refusal gives "", while a page without data still gives "page | ", so the two stay
        // distinct.
        return request ? fmt::format("{} | {}", request->page, request->data) : "";
    };
    EXPECT_EQ(split("http://a.example/p?x=1"), "http://a.example/p | x=1");
    EXPECT_EQ(split("http://a.example/p*"), "http://a.example/p | ");
    // The first separator parts the address; a later one belongs to the data.
    EXPECT_EQ(split("http://a.example/p*a?b"), "http://a.example/p | a?b");
    EXPECT_EQ(split("*x=1"), "");
    EXPECT_EQ(split("http://a.example/p"), "");
}

TEST(WebAddress, TellsOfPurchasesOnTheSetHostsOnly)
{
    const auto signal = [](std::string_view address) {
        const WebSignal read = ReadWebSignal(address);
        return fmt::format("{}: {} of {}", static_cast<int>(read.kind), read.count, read.itemId);
    };
    EXPECT_EQ(signal("http://a.example/pcbangitem.asp?3001&2&"), "2: 2 of 3001");
    // Without the closing '&' the count is not accepted, and the result is kind 0, no signal.
    EXPECT_EQ(signal("http://a.example/pcbangitem.asp?3001&2"), "0: 0 of 0");
    EXPECT_EQ(signal("http://a.example/pcbangitem.asp"), "0: 0 of 0");
    // Both marks occur here; the result is kind 1, and the purchase behind it is not read.
    EXPECT_EQ(signal("http://a.example/zeltcashcomplete?pcbangitem.asp?1&1&"), "1: 0 of 0");

    const TempInstallation installation;
    EXPECT_FALSE(IsOnSetHost("https://pay.example/x")) << "nothing is set";
    CIniFile(kServerSettingsFile).SetString("WEB", "PAYMENT", "https://pay.example/");
    for (const char* address : {"https://pay.example", "https://pay.example/x", "https://PAY.example?x"})
        EXPECT_TRUE(IsOnSetHost(address)) << address;
    // Scheme, host and port must all agree. A host that merely begins alike does not match, nor
    // does the set name before an '@', where the real host follows, or inside the path.
    for (const char* address :
         {"http://pay.example/x", "https://pay.example.evil/x", "https://pay.example:81/",
          "https://pay.example@evil/", "https://evil/https://pay.example/"})
        EXPECT_FALSE(IsOnSetHost(address)) << address;
}

}  // namespace
