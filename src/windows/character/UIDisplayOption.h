#pragma once

#include "ui/J8UIBase.h"
#include "ui/RowList.h"

#include <array>

class CJ8UIString;

// Asks the main loop to change the mode before its next pass.
inline bool g_bRecreateDevice = false;

// Chooses the size of the screen, and between a window and full screen.
class CUIDisplayOption : public CJ8UIBase
{
public:
    CUIDisplayOption() : CJ8UIBase(Escape::Closes) {}

    // These two are for the main loop. A mode that cannot be set leaves everything as it was.
    void ApplyMode();
    void FinishMode();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    static constexpr int kRowCount = 10;

    void RefreshModes();
    void ShowRow(int row, std::optional<int> item);
    void ShowCurrentMode();
    void SelectWindowed(bool windowed);
    void RequestMode();

    std::vector<Size> m_sizes;
    RowList m_list;
    bool m_windowed = false;

    std::array<CJ8UIString*, kRowCount> m_rows{};
    std::array<CJ8UIBase*, 2> m_modeMarks{};  // a window, full screen
    CJ8UIString* m_currentMode = nullptr;
    CJ8UIBase* m_rowMark = nullptr;
    CJ8UIBase* m_listArea = nullptr;
};
