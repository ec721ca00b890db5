#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIString;
class J8UIProgress;
struct PlayerTableRow;
struct TipMessageRow;
struct ZoneTableRow;

// The picture and progress bars that fill the screen while a zone loads. It has no parent.
class CUILoadingDlg : public CJ8UIBase
{
public:
    // g_pLoadingDlg, which is made, hidden, when it is missing.
    static CUILoadingDlg& Shared();

    bool Load(LoadContext& file) override;

    void SetProgressRange(int range);
    void SetProgress(int value);
    // With a zone id, the zone's picture and name and the tip; with 0, the character's picture and name.
    // Any of the rows may be null.
    void SetContent(int zoneId, int classCode, const ZoneTableRow* zone, const PlayerTableRow* player,
                    const TipMessageRow* tip);

    void Render() override;

private:
    void SetPicture(const std::string& fileName);
    void FitToScreen();

    CJ8UIImage* m_picture = nullptr;
    CJ8UIBase* m_panel = nullptr;
    CJ8UIString* m_title = nullptr;
    CJ8UIString* m_tip = nullptr;
    std::array<J8UIProgress*, 2> m_bars{};
};

// Whoever shuts the engine down empties it first.
inline UIPtr<CUILoadingDlg> g_pLoadingDlg;

// Draws and presents one whole frame of the loading dialog.
void ShowLoadingProgress(int percent);
