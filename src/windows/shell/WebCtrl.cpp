#include "windows/shell/WebCtrl.h"

#include "base/Changed.h"
#include "base/CodePage.h"
#include "base/Log.h"
#include "net/GameSocket.h"
#include "platform/Desktop.h"
#include "platform/HelperProgram.h"
#include "platform/Window.h"
#include "ui/J8UIManager.h"
#include "windows/shell/WebAddress.h"
#include "world/GameEng.h"

#include <charconv>

// The lines that go to and fro are described in webpage/Main.cpp. Addresses and form data can carry an
// account or a session key, so they stay out of the log.
namespace
{

constexpr std::string_view kProgram = "web_page";
constexpr std::string_view kVisit = "visit ";

// Takes the text up to the separator, or all of it, off the front of `rest`.
std::string_view TakePart(std::string_view& rest, char separator)
{
    const std::string_view part = rest.substr(0, rest.find(separator));
    rest.remove_prefix(std::min(part.size() + 1, rest.size()));
    return part;
}

// Undoes the encoding of form data.
std::string DecodeFormText(std::string_view text)
{
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i)
    {
        uint8_t byte = 0;
        const std::string_view digits = text.substr(i + 1, 2);
        if (text[i] == '%' && std::from_chars(digits.data(), digits.data() + digits.size(), byte, 16).ptr ==
                                  text.data() + i + 3)
        {
            decoded += static_cast<char>(byte);
            i += 2;
        }
        else
            decoded += text[i] == '+' ? ' ' : text[i];
    }
    return decoded;
}

// For an attribute of a page: every character by its number, so that none can end the attribute or the line.
std::string Quote(std::string_view text)
{
    std::string quoted = "\"";
    for (const std::string_view character : cp949::Characters(text))
        quoted += fmt::format("&#{};", static_cast<uint32_t>(cp949::CodePoint(character)));
    return quoted + '"';
}

// The engine can load an address but not post to it, so a page with a form does that. The form encodes its
// values, in our code page, and a value named "submit" must not hide the call.
std::string MakeForm(std::string_view page, std::string_view data)
{
    std::string form = fmt::format("<form method=post accept-charset=euc-kr action={}>", Quote(page));
    while (!data.empty())
    {
        std::string_view value = TakePart(data, '&');
        const std::string_view name = TakePart(value, '=');
        form += fmt::format("<input type=hidden name={} value={}>", Quote(DecodeFormText(name)),
                            Quote(DecodeFormText(value)));
    }
    return form + "</form><script>HTMLFormElement.prototype.submit.call(document.forms[0])</script>";
}

}  // namespace

CWebCtrl::CWebCtrl() = default;
CWebCtrl::~CWebCtrl() = default;

void CWebCtrl::Create(const Rect& area)
{
    Destroy();
    m_area = area;
}

void CWebCtrl::Destroy()
{
    m_program.reset();
    m_clicks = {};
    m_awaited.clear();
}

void CWebCtrl::Show(bool show)
{
    if (m_program && Changed(m_isShown, show))
        m_program->Send(show ? "show" : "hide");
}

void CWebCtrl::ShowIn(const CJ8UIBase& window)
{
    Show(m_awaited.empty() && window.IsShown() && !g_bDisconnected && g_pGameEng->IsInterfaceShown() &&
         !g_pJ8UIManager->IsCovered(window, m_area));
}

void CWebCtrl::MoveTo(const Rect& area)
{
    m_area = area;
    if (m_program)
        m_program->Send(fmt::format("area {} {} {} {}", area.left, area.top, area.Width(), area.Height()));
}

bool CWebCtrl::Navigate(std::string_view address)
{
    const std::optional<WebRequest> request = SplitWebRequest(address);
    if (!request)
    {
        WriteLog("A web page does not open: Server.ini names no address for it, or none of the web");
        return false;
    }
    m_page = request->page;
    m_triedAgain = m_isDistrusted = false;
    Load(request->data.empty() ? "open " + cp949::ToUtf8(request->page)
                               : "form " + MakeForm(request->page, request->data));
    return true;
}

void CWebCtrl::Load(const std::string& command)
{
    if (!m_program && !StartProgram())
        return OpenOutside();

    m_awaited = command;
    Show(false);
    m_program->Send(command);
}

bool CWebCtrl::StartProgram()
{
    const platform::Window* window = platform::Window::Current();
    const uint64_t id = window ? window->SystemId() : 0;
    m_program = id != 0 ? platform::HelperProgram::Start(kProgram) : nullptr;
    if (!m_program)
        return false;

    m_isShown = false;
    m_program->Send(std::to_string(id));
    MoveTo(m_area);
    // The page has the keyboard from a click on it to the next click beside it.
    m_clicks =
        platform::Subscribe<platform::MouseButtonEvent>([this](const platform::MouseButtonEvent& event) {
            if (event.down)
                m_program->Send("leave");
        });
    return true;
}

// Without the form data: another program's command line can be read by everybody on the machine.
void CWebCtrl::OpenOutside()
{
    WriteLog("Web pages can't be shown in the game, so this one opens in the player's browser");
    platform::OpenWebAddress(m_page);
    if (onLoaded)
        onLoaded();
}

void CWebCtrl::Tick()
{
    if (!m_program)
        return;
    for (const std::string& line : m_program->Receive())
        OnNews(line);
    if (m_program && m_program->HasEnded())
        OnEnd();
}

void CWebCtrl::OnNews(std::string_view line)
{
    if (line == "loaded")
    {
        m_awaited.clear();
        if (onLoaded)
            onLoaded();
    }
    else if (line.starts_with(kVisit))
    {
        line.remove_prefix(kVisit.size());
        OnVisit(line);
    }
}

void CWebCtrl::OnVisit(std::string_view visit)
{
    const std::string_view around = TakePart(visit, ' ');
    const std::string_view from = TakePart(visit, ' ');
    const WebSignal signal = ReadWebSignal(visit);
    if (signal.kind == WebSignal::Kind::None)
        return;
    // Any page can lead to any address, also in a frame and as often as it likes.
    if (!IsOnSetHost(around) || !IsOnSetHost(from) || !IsOnSetHost(visit))
    {
        if (!std::exchange(m_isDistrusted, true))
            WriteLog("A page that is not the game's own tells of a charge or a purchase");
        return;
    }
    if (signal.kind == WebSignal::Kind::CashComplete && onCashComplete)
        onCashComplete();
    else if (signal.kind == WebSignal::Kind::ItemBought && onItemBought)
        onItemBought(signal.itemId, signal.count);
}

// Engines fail now and then. One that fails twice can't show the page.
void CWebCtrl::OnEnd()
{
    WriteLog("The program that showed a web page has ended");
    const std::string awaited = m_awaited;
    Destroy();
    if (awaited.empty())
        return;
    if (std::exchange(m_triedAgain, true))
        OpenOutside();
    else
        Load(awaited);
}
