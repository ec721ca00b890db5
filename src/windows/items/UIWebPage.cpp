/*
 * Shows web pages in a browser that lies over the window's area. OpenEventPage and OpenBlogPage
 * choose an address, and Open shows the window, starts the blinking text and navigates; the page's
 * onLoaded stops the blinking. Tick keeps the browser in place through m_pagePlace, the region
 * where it was last put.
 */
#include "windows/items/UIWebPage.h"

#include "base/Changed.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/chat/ChatMgr.h"
#include "windows/items/CashPurchase.h"
#include "windows/items/PortalForm.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WebAddress.h"

namespace
{
// Kinds of OpenEventPage. The four event letters follow on the first.
constexpr int kGuildClosed = 4;
constexpr int kFirstLetter = 6;
constexpr int kGuildBoard = 12;

constexpr std::string_view kPortalPath = "/ingame/if_ltxt.html?";
constexpr std::string_view kBlogKey = "PBLOG_ZAZA";

constexpr int32_t kUITextLoading = 178;
constexpr int32_t kTextGuildClosed = 463;
constexpr float kBlinkSeconds = 0.5f;
}  // namespace

CUIWebPage::CUIWebPage() : CJ8UIBase(Escape::Closes)
{
    // The callback may hold this, because m_page is a member and goes with the window.
    m_page.onLoaded = [this] { m_loadingBlink.Stop(); };
    TakePurchases(m_page);
}

bool CUIWebPage::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIWebPage");
    m_text = bind.Text("Text");
    m_loading = bind.Text("Loading").Caption(GetUIString(kUITextLoading)).Hide();
    bind.Button("Button_Close").OnClick([this] { SetVisible(false); });
    m_area = bind.Control("Area_Base");
    return true;
}

void CUIWebPage::SetVisible(bool visible)
{
    if (visible)
    {
        if (g_pUIHandler->IsChatInputActive())
            g_pUIHandler->GetChatMgr()->SetInputActive(false);
        m_pagePlace = m_area->GetRegion();
        m_page.Create(m_pagePlace);
    }
    else
    {
        m_page.Show(false);
        m_loadingBlink.Stop();
    }
    CJ8UIBase::SetVisible(visible);
}

void CUIWebPage::Tick()
{
    m_page.Tick();
    if (IsVisible())
    {
        if (m_loadingBlink.IsRunning())
            m_loading->SetVisible(m_loadingBlink.IsLit(kBlinkSeconds, 2 * kBlinkSeconds));
        Reposition();
        ShowBrowserAgain();
    }
    CJ8UIBase::Tick();
}

void CUIWebPage::ShowBrowserAgain()
{
    m_page.ShowIn(*this);
}

void CUIWebPage::Reposition()
{
    // Changed also stores the new region in m_pagePlace, which MoveTo then uses.
    if (Changed(m_pagePlace, m_area->GetRegion()))
        m_page.MoveTo(m_pagePlace);
}

// ---- Opening

void CUIWebPage::Begin()
{
    if (!IsVisible())
        SetVisible(true);
    if (!m_loadingBlink.IsRunning())
        m_loadingBlink.Start();
}

bool CUIWebPage::Open(const std::string& address)
{
    // Begin must come before Navigate, because showing the window creates the browser.
    if (SplitWebRequest(address))
        Begin();
    else
        TellNoPage();
    return m_page.Navigate(address);
}

bool CUIWebPage::OpenPortal(std::string_view pageKey, std::optional<std::string_view> event)
{
    const std::string page = MakeWebAddress(web_setting::kPortal, kPortalPath);
    // An empty base address stays empty; otherwise the form's text alone would pass for an
    // address.
    return Open(page.empty() ? page : page + MakePortalForm(PortalVisitor::Current(), pageKey, event));
}

void CUIWebPage::OpenEventPage(int kind)
{
    // Kinds 6 to 9 give the indices 0 to 3 into kEventPages. A kind that no branch knows opens the
    // window without navigating.
    const int letter = kind - kFirstLetter;
    if (letter >= 0 && letter < std::ssize(web_setting::kEventPages))
        Open(GetWebSetting(web_setting::kEventPages[letter]));
    else if (kind == kGuildBoard)
        OpenPortal("");
    else if (kind == kGuildClosed)
        CloseWithGuild();
    else
        Begin();
}

// What others do to the guild must not end the player's typing, as an opening page does.
void CUIWebPage::CloseWithGuild()
{
    // Without a text in the table, the window keeps the one it has. The text is set even while the
    // window is hidden.
    if (const std::string& text = GetTableString(kTextGuildClosed); !text.empty())
        m_text->SetString(text);
    if (IsVisible())
        SetVisible(false);
}

void CUIWebPage::OpenBlogPage(std::string_view event)
{
    // The text is cleared only if the navigation was accepted.
    if (OpenPortal(kBlogKey, event))
        m_text->SetString("");
}
