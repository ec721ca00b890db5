#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"
#include "windows/shell/WebCtrl.h"

#include <array>
#include <optional>

// The entry to the guild's pages on the web.
class CUIMunpaBoard : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;

    void ShowPages(bool show);

private:
    static constexpr size_t kPageCount = 2;
    static constexpr size_t kFrameCount = 6;

    void OpenPage(int kind);
    void PlacePages();
    void ShowLoading(float seconds);

    std::array<CWebCtrl, kPageCount> m_pages;
    std::array<CJ8UIBase*, kPageCount> m_areas{};
    Point m_placedFor;
    bool m_hasOpenedPage = false;

    // One of each pair lies over each page.
    std::array<std::array<CJ8UIBase*, kFrameCount>, kPageCount> m_loading{};
    std::optional<TimePoint> m_openedAt;  // while the pages are loading
};
