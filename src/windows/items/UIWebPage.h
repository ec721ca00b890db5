#pragma once

#include "ui/Blink.h"
#include "ui/J8UIBase.h"
#include "windows/shell/WebCtrl.h"

class CJ8UIString;

// A page of the game's portal, shown over the window's area.
class CUIWebPage : public CJ8UIBase
{
public:
    CUIWebPage();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;

    void OpenEventPage(int kind);
    void OpenBlogPage(std::string_view event);
    // After the game's window has been behind others.
    void ShowBrowserAgain();
    void Reposition();

private:
    void Begin();
    void CloseWithGuild();
    bool Open(const std::string& address);
    bool OpenPortal(std::string_view pageKey, std::optional<std::string_view> event = {});

    CWebCtrl m_page;
    CJ8UIString* m_text = nullptr;
    CJ8UIBase* m_loading = nullptr;
    CJ8UIBase* m_area = nullptr;
    Rect m_pagePlace;
    Blink m_loadingBlink;
};
