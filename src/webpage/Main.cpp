// Shows a web page inside the game's window, so that the client needs no browser engine of its own and
// outlives a page that crashes. The client starts this program for a page and writes to its input:
//
//     ID                 the game's window, in the first line
//     area X Y W H       the place of the page in it
//     open ADDRESS       loads a page; "form HTML" loads one that submits itself to the wanted page
//     show, hide
//     leave              gives the keyboard back to the game
//
// The program writes "visit AROUND FROM ADDRESS" before a page opens anything anew, where FROM is that page
// and AROUND the one that has the window, in which FROM may be a frame. It writes "loaded" once after each
// "open" or "form", and ends with its input.

#include <gdk/gdkx.h>
#include <webkit2/webkit2.h>

#include <cstdlib>
#include <iostream>
#include <string>
#include <string_view>
#include <thread>
#include <unistd.h>

namespace
{

// The client looks for its signals in the first 65 characters of an address only.
constexpr size_t kReportedLength = 65;

void Report(std::string_view line)
{
    std::cout << line << std::endl;
}

// The page, perhaps in a frame of another, that leads there; of one on another host only the host. Empty when
// it is no page that does, or one that won't tell.
std::string_view PageBehind(WebKitURIRequest* request)
{
    SoupMessageHeaders* headers = webkit_uri_request_get_http_headers(request);
    const char* page = headers ? soup_message_headers_get_one(headers, "Referer") : nullptr;
    return page ? page : "";
}

bool HasHeader(WebKitURIRequest* request, const char* name)
{
    SoupMessageHeaders* headers = webkit_uri_request_get_http_headers(request);
    return headers && soup_message_headers_get_one(headers, name);
}

// Whether the history brings a page that is to be fetched once more. One that the engine has kept comes with
// all the headers that it was fetched with.
bool IsFetchedAgain(WebKitNavigationType type, WebKitURIRequest* request)
{
    return type == WEBKIT_NAVIGATION_TYPE_FORM_RESUBMITTED ||
           (type == WEBKIT_NAVIGATION_TYPE_BACK_FORWARD && !HasHeader(request, "Upgrade-Insecure-Requests"));
}

// A page that buys something as it loads would buy it again. Only the player is kept from that: pages load
// anew by themselves to see whether the money has come.
void RemoveReload(WebKitContextMenu* menu)
{
    for (GList* entry = webkit_context_menu_get_items(menu); entry; entry = entry->next)
    {
        auto* item = static_cast<WebKitContextMenuItem*>(entry->data);
        if (webkit_context_menu_item_get_stock_action(item) == WEBKIT_CONTEXT_MENU_ACTION_RELOAD)
            return webkit_context_menu_remove(menu, item);
    }
}

bool IsWebAddress(std::string_view address)
{
    return address.starts_with("http://") || address.starts_with("https://");
}

class Page
{
public:
    explicit Page(XID game);

    void Obey(const std::string& line);

private:
    void MoveTo(const char* area);
    void Load(const char* address, const char* form);
    void TakeKeyboard(bool take);
    void HearOwnKeys();
    bool MayVisit(WebKitNavigationPolicyDecision* decision, bool inNewWindow);
    void OnLoadChanged(WebKitLoadEvent event);

    XID m_game;
    GtkWidget* m_window;
    WebKitWebView* m_view;
    bool m_awaited = false;      // the wanted page has not been reported yet
    std::string m_around;        // the page that has arrived in the window
    bool m_isRepeating = false;  // what happens has happened before, until the player does something
};

Page::Page(XID game) : m_game(game), m_window(gtk_window_new(GTK_WINDOW_POPUP))
{
    // Nothing of a visit stays on the disk.
    WebKitWebContext* context = webkit_web_context_new_ephemeral();
    g_signal_connect(context, "download-started",
                     G_CALLBACK(+[](WebKitWebContext*, WebKitDownload* download, gpointer) {
                         webkit_download_cancel(download);
                     }),
                     nullptr);

    m_view = WEBKIT_WEB_VIEW(webkit_web_view_new_with_context(context));
    // Some drivers leave accelerated pages blank, and these are plain ones.
    WebKitSettings* settings = webkit_web_view_get_settings(m_view);
    webkit_settings_set_hardware_acceleration_policy(settings, WEBKIT_HARDWARE_ACCELERATION_POLICY_NEVER);
    webkit_settings_set_enable_fullscreen(settings, FALSE);

    g_signal_connect(m_view, "decide-policy",
                     G_CALLBACK(+[](WebKitWebView*, WebKitPolicyDecision* decision,
                                    WebKitPolicyDecisionType type, gpointer page) -> gboolean {
                         if (type == WEBKIT_POLICY_DECISION_TYPE_RESPONSE)
                             return FALSE;
                         const bool may = static_cast<Page*>(page)->MayVisit(
                             WEBKIT_NAVIGATION_POLICY_DECISION(decision),
                             type == WEBKIT_POLICY_DECISION_TYPE_NEW_WINDOW_ACTION);
                         may ? webkit_policy_decision_use(decision) : webkit_policy_decision_ignore(decision);
                         return TRUE;
                     }),
                     this);
    g_signal_connect(m_view, "load-changed",
                     G_CALLBACK(+[](WebKitWebView*, WebKitLoadEvent event, gpointer page) {
                         static_cast<Page*>(page)->OnLoadChanged(event);
                     }),
                     this);
    g_signal_connect(m_view, "web-process-terminated", G_CALLBACK(+[] { _exit(EXIT_FAILURE); }), nullptr);

    // A page that locked the pointer, or a dialog over the game, would leave the player stuck.
    g_signal_connect(m_view, "permission-request",
                     G_CALLBACK(+[](WebKitWebView*, WebKitPermissionRequest* request) -> gboolean {
                         webkit_permission_request_deny(request);
                         return TRUE;
                     }),
                     nullptr);
    for (const char* dialog : {"print", "run-file-chooser", "run-color-chooser"})
        g_signal_connect(m_view, dialog, G_CALLBACK(+[]() -> gboolean { return TRUE; }), nullptr);
    g_signal_connect(m_view, "context-menu",
                     G_CALLBACK(+[](WebKitWebView*, WebKitContextMenu* menu) -> gboolean {
                         RemoveReload(menu);
                         return FALSE;
                     }),
                     nullptr);

    for (const char* input : {"button-press-event", "key-press-event"})
    {
        g_signal_connect(m_view, input, G_CALLBACK(+[](GtkWidget*, GdkEvent*, gpointer page) -> gboolean {
                             static_cast<Page*>(page)->m_isRepeating = false;
                             static_cast<Page*>(page)->TakeKeyboard(true);
                             return FALSE;
                         }),
                         this);
    }

    for (const char* change : {"map-event", "focus-in-event", "focus-out-event"})
    {
        g_signal_connect(m_window, change, G_CALLBACK(+[](GtkWidget*, GdkEvent*, gpointer page) -> gboolean {
                             static_cast<Page*>(page)->HearOwnKeys();
                             return FALSE;
                         }),
                         this);
    }

    gtk_container_add(GTK_CONTAINER(m_window), GTK_WIDGET(m_view));
    gtk_widget_show(GTK_WIDGET(m_view));

    // As a part of the game's window, the page moves, hides and goes with it, in full screen too.
    gtk_widget_realize(m_window);
    GdkDisplay* display = gtk_widget_get_display(m_window);
    gdk_x11_window_set_frame_sync_enabled(gtk_widget_get_window(m_window), FALSE);
    gdk_x11_display_error_trap_push(display);
    XReparentWindow(GDK_DISPLAY_XDISPLAY(display), GDK_WINDOW_XID(gtk_widget_get_window(m_window)), m_game, 0,
                    0);
    if (gdk_x11_display_error_trap_pop(display) != 0)
        _exit(EXIT_FAILURE);
}

void Page::Obey(const std::string& line)
{
    const std::string command = line.substr(0, line.find(' '));
    const char* argument = line.c_str() + std::min(command.size() + 1, line.size());
    if (command == "area")
        MoveTo(argument);
    else if (command == "open")
        Load(argument, nullptr);
    else if (command == "form")
        Load(nullptr, argument);
    else if (command == "show")
        gtk_widget_show(m_window);
    else if (command == "hide")
        gtk_widget_hide(m_window);
    else if (command == "leave")
        TakeKeyboard(false);
}

void Page::MoveTo(const char* area)
{
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
    if (std::sscanf(area, "%d %d %d %d", &x, &y, &width, &height) != 4 || width < 1 || height < 1)
        return;
    gtk_window_move(GTK_WINDOW(m_window), x, y);
    gtk_window_resize(GTK_WINDOW(m_window), width, height);
}

void Page::Load(const char* address, const char* form)
{
    m_awaited = true;
    m_isRepeating = false;
    m_around.clear();
    if (form)
        webkit_web_view_load_html(m_view, form, nullptr);
    else
        webkit_web_view_load_uri(m_view, address);
}

void Page::TakeKeyboard(bool take)
{
    GdkDisplay* display = gtk_widget_get_display(m_window);
    gdk_x11_display_error_trap_push(display);
    XSetInputFocus(GDK_DISPLAY_XDISPLAY(display),
                   take ? GDK_WINDOW_XID(gtk_widget_get_window(m_window)) : m_game, RevertToParent,
                   CurrentTime);
    gdk_x11_display_error_trap_pop_ignored(display);
}

// Without this the page would take the game's keys whenever the pointer is over it.
void Page::HearOwnKeys()
{
    GdkWindow* window = gtk_widget_get_window(m_window);
    XID focused = 0;
    int unused = 0;
    XGetInputFocus(GDK_WINDOW_XDISPLAY(window), &focused, &unused);

    const int keys = GDK_KEY_PRESS_MASK | GDK_KEY_RELEASE_MASK;
    const int others = gdk_window_get_events(window) & ~keys;
    gdk_window_set_events(
        window, static_cast<GdkEventMask>(focused == GDK_WINDOW_XID(window) ? others | keys : others));
}

bool Page::MayVisit(WebKitNavigationPolicyDecision* decision, bool inNewWindow)
{
    WebKitNavigationAction* action = webkit_navigation_policy_decision_get_navigation_action(decision);
    WebKitURIRequest* request = webkit_navigation_action_get_request(action);
    const std::string_view address = webkit_uri_request_get_uri(request);
    if (!IsWebAddress(address))
        return address.starts_with("about:");

    // There is only this one window.
    if (inNewWindow)
    {
        webkit_web_view_load_request(m_view, request);
        return false;
    }

    const WebKitNavigationType type = webkit_navigation_action_get_navigation_type(action);
    if (IsFetchedAgain(type, request))
    {
        // A payment must not be made twice.
        m_isRepeating = true;
        return std::string_view(webkit_uri_request_get_http_method(request)) == "GET";
    }

    // Wherever a server sends us on to, the player has asked only once.
    const std::string_view from = PageBehind(request);
    if (from.empty() || m_isRepeating || webkit_navigation_action_is_redirect(action) ||
        type == WEBKIT_NAVIGATION_TYPE_BACK_FORWARD || type == WEBKIT_NAVIGATION_TYPE_RELOAD)
        return true;
    std::string visit = "visit";
    for (const std::string_view page : {std::string_view(m_around), from, address})
        visit.append(" ").append(page.substr(0, kReportedLength));
    Report(visit);
    return true;
}

void Page::OnLoadChanged(WebKitLoadEvent event)
{
    const char* address = webkit_web_view_get_uri(m_view);
    if (event == WEBKIT_LOAD_COMMITTED)
        m_around = address ? address : "";
    if (event != WEBKIT_LOAD_FINISHED || !IsWebAddress(m_around) || !m_awaited)
        return;
    m_awaited = false;
    Report("loaded");
}

// Runs beside the page, so that the program ends with the game even when the page hangs.
void ReadCommands(Page* page)
{
    struct Command
    {
        Page* page;
        std::string line;
    };
    for (std::string line; std::getline(std::cin, line);)
    {
        // Waits for the main loop even before that runs, as the engine bears no other thread.
        g_idle_add_full(
            G_PRIORITY_DEFAULT,
            [](gpointer data) -> gboolean {
                const std::unique_ptr<Command> command(static_cast<Command*>(data));
                command->page->Obey(command->line);
                return G_SOURCE_REMOVE;
            },
            new Command{page, line}, nullptr);
    }
    _exit(EXIT_SUCCESS);
}

}  // namespace

int main()
{
    std::string game;
    std::getline(std::cin, game);

    gdk_disable_multidevice();
    gdk_set_allowed_backends("x11");
    if (!gtk_init_check(nullptr, nullptr))
        return EXIT_FAILURE;
    gdk_x11_display_set_window_scale(gdk_display_get_default(), 1);

    Page page(std::strtoul(game.c_str(), nullptr, 10));
    std::thread(ReadCommands, &page).detach();
    gtk_main();
}
