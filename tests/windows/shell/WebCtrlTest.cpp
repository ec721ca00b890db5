#include "windows/shell/WebCtrl.h"

#include "platform/Desktop.h"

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
    platform::SetWebAddressHook({});

    EXPECT_THAT(opened, ElementsAre("http://a.example/board", "https://a.example/shop"));
    EXPECT_EQ(loaded, 2);
}

}  // namespace
