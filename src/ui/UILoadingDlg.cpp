/*
 * Runs the loading screen, a single dialog that Shared builds on first use. ShowLoadingProgress
 * sets the bars and then draws and presents a frame by itself, without waiting for any other
 * drawing. Each Render first fits the layout to the current screen, so a change of size is picked
 * up with the next frame. The setters use controls that Load binds, so the layout has to be loaded
 * before them.
 */
#include "ui/UILoadingDlg.h"

#include "data/MsgMgr.h"
#include "data/rows/PlayerRows.h"
#include "data/rows/ZoneRows.h"
#include "engine/core/Device.h"
#include "platform/gfx/Device.h"
#include "ui/ChildBinder.h"
#include "ui/UIScreen.h"

namespace
{

constexpr int kPercentRange = 100;

}  // namespace

CUILoadingDlg& CUILoadingDlg::Shared()
{
    if (!g_pLoadingDlg)
    {
        g_pLoadingDlg = MakeUI<CUILoadingDlg>();
        g_pLoadingDlg->Init(nullptr);
        g_pLoadingDlg->LoadFromFile("UI\\LoadingDlg.uif");
        // Has to follow the loading of the file, which is what binds the bars.
        g_pLoadingDlg->SetProgressRange(kPercentRange);
        g_pLoadingDlg->SetVisible(false);
    }
    return *g_pLoadingDlg;
}

bool CUILoadingDlg::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    ChildBinder bind(*this, "CUILoadingDlg");
    m_picture = bind.Image("Image_Picture").Hide();
    m_panel = bind.Control("Panel");
    // The title, tip and bars are looked up inside the panel, so the panel is bound first.
    const ChildBinder inPanel = bind.Within(*m_panel);
    m_title = inPanel.Text("Text_Title");
    m_tip = inPanel.Text("Text_Tip");
    m_bars = inPanel.GetAll<J8UIProgress, 2>("Progress_%d");
    return true;
}

void CUILoadingDlg::SetProgressRange(int range)
{
    for (J8UIProgress* bar : m_bars)
        bar->SetRange(0, range);
}

void CUILoadingDlg::SetProgress(int value)
{
    for (J8UIProgress* bar : m_bars)
        bar->SetValues(value);
}

// The zone id alone decides which half is used: a zone id without a row gives an empty title and
// no picture, not the character's. The class code matters only when the id is 0 and the player row
// is null.
void CUILoadingDlg::SetContent(int zoneId, int classCode, const ZoneTableRow* zone,
                               const PlayerTableRow* player, const TipMessageRow* tip)
{
    if (zoneId != 0)
    {
        SetPicture(zone ? zone->loadingImage : "");
        m_title->SetString(zone ? zone->name : "");
        m_tip->SetString(tip ? tip->text : "");
        return;
    }
    SetPicture(player ? player->loadingImage : "");
    m_title->SetString(player ? player->name : CMsgMgr::GetClassName(classCode));
    m_tip->SetString({});
}

void CUILoadingDlg::SetPicture(const std::string& fileName)
{
    m_picture->SetTexture(fileName);
    // Without a file name the picture is hidden.
    m_picture->SetVisible(!fileName.empty());
}

void CUILoadingDlg::Render()
{
    FitToScreen();
    CJ8UIBase::Render();
}

// The pictures cover the screen; the panel keeps its size and its distance from the bottom.
void CUILoadingDlg::FitToScreen()
{
    const Rect screen = Rect::At({}, g_UIScreen.size);
    if (GetRegion() == screen)
        return;

    // Needs the old region, so the dialog's own region is set last. A panel at 600 in a dialog
    // that ends at 768 moves to 600 + 1080 - 768 = 912 on a screen 1080 high.
    m_panel->SetPos((screen.right - m_panel->GetWidth()) / 2,
                    m_panel->GetPos().y + screen.bottom - GetRegion().bottom);
    for (CJ8UIBase* child : GetChildren())
    {
        if (child != m_panel)
            child->SetRegion(screen);
    }
    SetRegion(screen);
}

void ShowLoadingProgress(int percent)
{
    CUILoadingDlg& dialog = CUILoadingDlg::Shared();
    dialog.SetVisible(true);
    dialog.SetProgress(percent);
    dialog.Tick();
    // Without a device the dialog still takes the new value, but nothing is drawn.
    if (!g_pD3DDevice)
        return;

    g_pD3DDevice->Clear(kBlack);
    dialog.Render();
    g_pD3DDevice->Present();
}
