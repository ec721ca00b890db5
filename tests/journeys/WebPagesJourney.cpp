/*
 * Runs the web page control with a real engine on a spare display, and checks which purchases and
 * charges of a page reach the game. Visit ties the parts together: each frame of the client also
 * polls the PageServer and ticks the page, so waiting has to go through Await, which runs frames.
 * The page's callbacks add to a list of news in the order of events, and TakeNews hands it over
 * and empties it for the next step. Whether a page can be seen is judged by its colour in a
 * picture of the display, and clicks and keys come from xdotool.
 */
#include "platform/Desktop.h"
#include "platform/Files.h"
#include "platform/TcpSocket.h"
#include "platform/Window.h"
#include "settings/IniFile.h"
#include "settings/Scramble.h"
#include "tests/support/JourneyRecord.h"
#include "tests/support/PlayingClient.h"
#include "tests/support/SpareDisplay.h"
#include "ui/UIMsgBox.h"
#include "windows/items/UIWebPage.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WebCtrl.h"

#include <gmock/gmock.h>

#include <unistd.h>

using namespace std::chrono_literals;
using testing::ElementsAre;

namespace
{

// The pages get the lower 24 bits as their background, #2244aa, and FindPage looks for the whole
// value, with its full alpha, in the picture of the display.
constexpr uint32_t kPageColour = 0xFF2244AA;
// Left, top, right and bottom, so the page is 450 wide and 400 high.
constexpr Rect kArea{290, 160, 740, 560};

// Of real time, which the page runs on. Only a broken test ever waits this long.
constexpr auto kPatience = 120s;

// Serves one page, whatever follows its name, and nothing but emptiness at other addresses.
class PageServer
{
public:
    PageServer() { m_listener.Listen(); }

    // The port is the listener's own, so two servers differ in their addresses although both are
    // on this machine.
    std::string Address(std::string_view path) const
    {
        return fmt::format("http://127.0.0.1:{}{}", m_listener.Port(), path);
    }

    // Takes in at most one new visitor and waits no more than a millisecond for him, as this runs
    // within each frame. Closed connections are removed only after the loop over the visitors.
    void Poll()
    {
        if (platform::TcpSocket visitor = m_listener.Accept(1ms); visitor.IsConnected())
            m_visitors.push_back({std::move(visitor), {}});
        for (Visitor& visitor : m_visitors)
            Serve(visitor);
        std::erase_if(m_visitors, [](const Visitor& visitor) { return !visitor.socket.IsConnected(); });
    }

    // Served for any path that begins with "/page", and read anew for each request, so a test can
    // change it between two addresses.
    std::string content;
    std::vector<std::string> posted;
    bool isDone = false;  // a page has asked for "/done"

private:
    struct Visitor
    {
        platform::TcpSocket socket;
        // What has arrived so far, since a request may come in pieces over several polls.
        std::string request;
    };

    // Adds what has arrived to the visitor's request and returns early until header and body are
    // complete. Then it answers and clears the request, which leaves the connection ready for
    // another one.
    void Serve(Visitor& visitor)
    {
        uint8_t buffer[4096];
        const size_t count = visitor.socket.Read(buffer);
        visitor.request.append(reinterpret_cast<const char*>(buffer), count);

        constexpr std::string_view kLength = "\r\nContent-Length: ";
        const size_t end = visitor.request.find("\r\n\r\n");
        if (end == std::string::npos)
            return;
        const size_t length = visitor.request.find(kLength);
        const std::string body = visitor.request.substr(end + 4);
        // Without a Content-Length the search gives npos, which is not below end, so the request
        // counts as complete. With a length of 25 and 10 bytes here, it waits for the next poll.
        if (length < end && body.size() < std::stoul(visitor.request.substr(length + kLength.size())))
            return;

        if (visitor.request.starts_with("POST "))
            posted.push_back(body);
        const std::string_view path = std::string_view(visitor.request).substr(visitor.request.find(' ') + 1);
        // The path is cut after the method's space and still has the rest of the line behind it,
        // so the space after "/done" makes sure that it ends there.
        isDone |= path.starts_with("/done ");
        const std::string_view answer = path.starts_with("/page") ? std::string_view(content) : "";
        visitor.socket.Write(
            AsBytes(fmt::format("HTTP/1.1 200 OK\r\nContent-Type: text/html\r\nContent-Length: {}\r\n\r\n{}",
                                answer.size(), answer)));
        visitor.request.clear();
    }

    platform::TcpListener m_listener;
    std::vector<Visitor> m_visitors;
};

// For a page whose only frame has bought something. After a click it fails to open dialogs, to lock the
// pointer and to be printed, and goes back. After another one it buys something else.
constexpr std::string_view kGreedyScript = R"(<input hidden type=file><input hidden type=color><script>
    const onNextClick = act => document.onclick = () => { document.onclick = null; act(); };
    onNextClick(() => {
        document.querySelectorAll('input').forEach(input => input.click());
        document.body.requestPointerLock();
    });
    document.onpointerlockerror = () => {
        print();
        const frame = document.querySelector('iframe');
        const buy = () => frame.src = '/pcbangitem.asp?3002&1&';
        const steps = [() => history.back(), () => onNextClick(buy)];
        frame.onload = () => setTimeout(steps.shift());
        frame.src = '/';
    };
</script>)";

// Buys something each time that it has loaded, and leads to a stranger's page, which goes on and then back.
constexpr std::string_view kShopScript = R"(<body><script>
    const visit = sessionStorage.visit = 1 + +(sessionStorage.visit || 0);
    const frame = document.createElement('iframe');
    frame.src = '/pcbangitem.asp?3001&2&';
    frame.onload = () => setTimeout(() => visit % 2 ? location = '{}' : fetch('/done'));
    onload = () => setTimeout(() => document.body.append(frame));
</script>)";
// The number after the question mark is the step: from /page?1 it goes on to /page?5, and from
// there five entries back, to the page before /page?1. If it is still there a second later, it
// asks its own server for /done.
constexpr std::string_view kStrangersScript = R"(<script>
    const step = +location.search.slice(1);
    onload = () => setTimeout(() => {
        if (step < 5)
            return location = '/page?' + (step + 1);
        history.go(-5);
        setTimeout(() => fetch('/done'), 1000);
    });
</script>)";

// Where the page shows on the display.
Rect FindPage(const platform::Image& display)
{
    // Starts inside out, so that a display without the colour gives an empty rectangle. Right and
    // bottom lie one past the last pixel: a single one at (3, 4) gives 3, 4, 4, 5.
    Rect found{display.width, display.height, 0, 0};
    for (int y = 0; y < display.height; ++y)
    {
        for (int x = 0; x < display.width; ++x)
        {
            if (display.At(x, y) == kPageColour)
                found = {std::min(found.left, x), std::min(found.top, y), std::max(found.right, x + 1),
                         std::max(found.bottom, y + 1)};
        }
    }
    return found;
}

// A player in the world, with a page over the middle of the screen.
struct Visit
{
    Visit()
    {
        // The client's own hook is kept and runs first; replacing it outright would drop what it
        // does. The lambda holds this, so a Visit must stay where it was made.
        client.beforeFrame = [this, exchange = client.beforeFrame] {
            exchange();
            server.Poll();
            page.Tick();
        };
        page.onLoaded = [this] { news.emplace_back("loaded"); };
        page.onCashComplete = [this] { news.emplace_back("charged"); };
        page.onItemBought = [this](int item, int count) {
            news.push_back(fmt::format("{} of {}", count, item));
        };
        page.Create(kArea);
        // Enters this server as the one for payments. The stranger's server in WebPages is not
        // entered there.
        CIniFile(kServerSettingsFile).SetString("WEB", "PAYMENT", server.Address(""));
    }

    // The frames run in the loop are what moves server and page along. The condition is asked once
    // more at the end, so one that came true in the last frame still counts.
    bool Await(const std::function<bool()>& done)
    {
        const auto deadline = std::chrono::steady_clock::now() + kPatience;
        while (!done() && std::chrono::steady_clock::now() < deadline)
            client.Frames();
        return done();
    }

    // A "loaded" left from before would end the wait at once, so the news has to be taken before
    // the next address.
    bool AwaitNews()
    {
        return Await([this] { return !news.empty() && news.back() == "loaded"; });
    }
    std::vector<std::string> TakeNews() { return std::exchange(news, {}); }

    // Moves the game's window and waits until the page has followed: with the corner at (120, 70)
    // it has to cover 410 to 860 across and 230 to 630 down.
    bool ShowsAt(Point corner)
    {
        const std::string move = fmt::format("xdotool windowmove {} {} {}",
                                             platform::Window::Current()->SystemId(), corner.x, corner.y);
        return std::system(move.c_str()) == 0 &&
               Await([&] { return FindPage(display.Shot("web-page")) == kArea.Moved(corner); });
    }

    // The point is one of the display, not of the game's window.
    void Click(Point point)
    {
        const std::string click = fmt::format("xdotool mousemove {} {} click 1", point.x, point.y);
        EXPECT_EQ(std::system(click.c_str()), 0);
    }

    // Members are made in this order, so the display is there before the client opens its window
    // on it, and it goes last.
    SpareDisplay display;
    PageServer server;
    PlayingClient client{TestClient::Screen::Desktop};
    CWebCtrl page;
    std::vector<std::string> news;
};

TEST(Journey, WebPages)
{
    journey_record::LeaveOut();
    Visit visit;
    visit.server.content = fmt::format(
        "<body style='background:#{:06x};color:white;font:24px sans-serif'><h1>Guild board</h1>"
        "<p>A page of the portal, in the game.<iframe hidden src='/pcbangitem.asp?3001&2&'></iframe>{}",
        kPageColour & 0xFFFFFF, kGreedyScript);
    ASSERT_TRUE(visit.page.Navigate(visit.server.Address("/page?pomac=\vmira\v\xB0\xA1\v&poevent=%41+b")));
    ASSERT_TRUE(visit.AwaitNews());
    // What follows the question mark is sent as the body of a POST. The control characters and the
    // two high bytes are escaped, while %41 becomes a plain A and the plus stays.
    EXPECT_THAT(visit.server.posted, ElementsAre("pomac=%0Bmira%0B%B0%A1%0B&poevent=A+b"));
    EXPECT_THAT(visit.TakeNews(), ElementsAre("2 of 3001", "loaded"));

    visit.page.Show(true);
    EXPECT_TRUE(visit.ShowsAt({0, 0}));
    EXPECT_TRUE(visit.ShowsAt({120, 70}));

    // What a page asks for is refused, and going back buys nothing again.
    EXPECT_TRUE(visit.Await([&] {
        // The point lies inside the page after the move above. Clicks are repeated with the
        // frames, because the first one sets off the refused requests and the way back, and a
        // later one buys.
        visit.Click({600, 500});
        return !visit.news.empty();
    }));
    // Another "2 of 3001" in this list would mean that going back had bought again.
    EXPECT_THAT(visit.TakeNews(), ElementsAre("1 of 3002"));

    // The engine dies, and the game goes on.
    const std::string kill =
        fmt::format("kill -KILL $(pgrep -P $(pgrep -P {} web_page) WebKitWeb)", getpid());
    // The signal goes to the engine, a child of web_page, and not to web_page itself.
    ASSERT_EQ(std::system(kill.c_str()), 0);
    EXPECT_TRUE(visit.Await([&] { return visit.client.Log().Contains("web page has ended"); }));
    EXPECT_TRUE(visit.Await([&] { return FindPage(visit.display.Shot("web-page-ended")).IsEmpty(); }));
    visit.client.RunFor(1);
    EXPECT_TRUE(visit.client.IsRunning());

    // The next address brings a new one, and another when that dies at once. Only one address here tells of a
    // charge, and none of an item.
    visit.server.content = "<iframe src='/zeltcashcomplete?pcbangitem.asp?1&1&'></iframe>"
                           "<iframe src='/pcbangitem.asp?3001&2'></iframe>"
                           "<iframe src='/too-far-from-the-start-of-the-address/zeltcashcomplete'></iframe>";
    ASSERT_TRUE(visit.page.Navigate(visit.server.Address("/page*")));
    ASSERT_EQ(std::system(fmt::format("pkill -KILL -P {} web_page", getpid()).c_str()), 0);
    ASSERT_TRUE(visit.AwaitNews());
    // The second frame's address lacks the closing ampersand and the third has the name too late,
    // so neither makes news.
    EXPECT_THAT(visit.TakeNews(), ElementsAre("charged", "loaded"));
    // Still the one from the first address: with an asterisk in place of the question mark,
    // nothing is posted.
    EXPECT_EQ(visit.server.posted.size(), 1u);

    // Nobody else's page is believed, wherever it leads and whatever it has in its frames.
    PageServer stranger;
    visit.server.content = "<iframe src='/pcbangitem.asp?3001&2&'></iframe>";
    for (const char* path : {"/pcbangitem.asp?3001&2&", "/page", "/page"})
        stranger.content += fmt::format("<iframe src='{}'></iframe>", visit.server.Address(path));
    // From here on the frames poll the stranger's server too, without which his pages would get no
    // answer.
    visit.client.beforeFrame = [&stranger, before = visit.client.beforeFrame] {
        before();
        stranger.Poll();
    };
    ASSERT_TRUE(visit.page.Navigate(stranger.Address("/page*")));
    ASSERT_TRUE(visit.AwaitNews());
    // He frames a purchase directly and also the true page, which has a purchase in a frame of its
    // own, and neither is reported.
    EXPECT_THAT(visit.TakeNews(), ElementsAre("loaded"));

    // Nor does a stranger's way back buy anything again, or post what has been posted.
    std::string shop(kShopScript);
    // The placeholder is replaced by hand, since fmt::format would take the script's other braces
    // for fields.
    visit.server.content = shop.replace(shop.find("{}"), 2, stranger.Address("/page?1"));
    stranger.content = kStrangersScript;
    visit.server.posted.clear();
    // Each address comes with the server whose /done ends the wait. After /page* the way back
    // loads the shop again, and its second visit asks the shop's server. The posted page is not
    // loaded again, so there the request comes from the stranger.
    for (const auto& [address, last] : {std::pair{"/page*", &visit.server}, {"/page?pay=5", &stranger}})
    {
        const PageServer* server = last;
        ASSERT_TRUE(visit.page.Navigate(visit.server.Address(address)));
        EXPECT_TRUE(visit.Await([&] { return server->isDone; })) << address;
        // The script adds its frame only after loading, so the purchase comes second here. It
        // tries to buy at every load, yet one purchase is reported.
        EXPECT_THAT(visit.TakeNews(), ElementsAre("loaded", "2 of 3001")) << address;
    }
    EXPECT_THAT(visit.server.posted, ElementsAre("pay=5"));

    // A program that ends at once could not start.
    std::vector<std::string> opened;
    platform::SetWebAddressHook([&](std::string_view address) { opened.emplace_back(address); });
    visit.page.Create(kArea);
    platform::RemoveFile("web_page");
    // This program exits at once without doing anything, so web_page can be started but shows no
    // page.
    std::filesystem::copy_file("/bin/true", visit.client.Folder() / "web_page");
    EXPECT_TRUE(visit.page.Navigate(visit.server.Address("/page*userid=mira")));
    EXPECT_TRUE(visit.AwaitNews());
    // The address goes to the hook without the asterisk and what follows it, so the user's name is
    // not passed on.
    EXPECT_THAT(opened, ElementsAre(visit.server.Address("/page")));
    // The hook holds a reference to opened, so it is taken away before that list goes.
    platform::SetWebAddressHook({});

    EXPECT_FALSE(visit.client.Log().Contains(visit.server.Address(""))) << "an address in the log";
}

TEST(Journey, WebPagesMakeWay)
{
    journey_record::LeaveOut();
    Visit visit;
    visit.server.content = fmt::format("<body style='background:#{:06x}'>", kPageColour & 0xFFFFFF);
    CIniFile(kServerSettingsFile).SetString("WEB", "EVENT_1", visit.server.Address("/page*"));
    constexpr int kFirstLetter = 6;
    // The letter 6 leads to the setting EVENT_1, which therefore has to be written before this
    // call.
    g_pUIHandler->GetUIWebPage()->OpenEventPage(kFirstLetter);
    // Takes a new picture of the display at each call, so Await sees the changes.
    const auto isShown = [&] { return !FindPage(visit.display.Shot("web-page-window")).IsEmpty(); };
    const auto isHidden = [&] { return !isShown(); };
    ASSERT_TRUE(visit.Await(isShown));

    // The page has the keyboard, and the question takes it.
    visit.Click(g_pUIHandler->GetUIWebPage()->GetRegion().Center());
    bool agreed = false;
    g_pMsgBox->Show("Trade with Bera?", BoxStyle::OkCancel,
                    [&](BoxAnswer answer) { agreed = answer == BoxAnswer::Ok; });
    EXPECT_TRUE(visit.Await(isHidden));
    visit.client.RunFor(1);
    // The key goes to whatever has the keyboard on the display, so agreed turns true only if the
    // game has taken it from the page.
    EXPECT_EQ(std::system("xdotool key Return"), 0);
    EXPECT_TRUE(visit.Await([&] { return agreed; }));
    EXPECT_TRUE(visit.Await(isShown));

    visit.client.server.Current().HangUp();
    EXPECT_TRUE(visit.Await(isHidden));
    visit.client.RunFor(1);
    g_pUIHandler->RestoreWebViews();
    visit.client.RunFor(1);
    // The message after the lost connection is still up, so even RestoreWebViews must not bring
    // the page back over it.
    EXPECT_TRUE(isHidden());
    EXPECT_TRUE(IsMessageShown());
}

}  // namespace
