/*
 * Pictures the basic parts of the user interface: message boxes, a tooltip, the loading dialog and
 * a window with the common controls. The controls are set partly by code and partly by real clicks
 * and typing, so input is tested too. Source text is UTF-8, and it is converted wherever a control
 * takes code page 949 directly.
 */
#include "base/CodePage.h"
#include "data/rows/TextRows.h"
#include "data/rows/ZoneRows.h"
#include "tests/journeys/gallery/Gallery.h"
#include "ui/ChildBinder.h"
#include "ui/J8UITooltip.h"
#include "ui/J8UITrackBar.h"
#include "ui/J8UITree.h"
#include "ui/UILoadingDlg.h"
#include "ui/UIMsgBox.h"

namespace
{

// Uses the one shared message box three times. Show of the gallery hides it after each picture,
// and the next Show of the box opens it again with a new text and style.
void ShowMessageBoxes(Gallery& gallery)
{
    g_pMsgBox->Show("Your bag is full.");
    gallery.Show("message_box", *g_pMsgBox);

    g_pMsgBox->Show("Connecting to the server...", BoxStyle::Waiting);
    gallery.Show("message_box_waiting", *g_pMsgBox);

    g_pMsgBox->Show("If you leave the guild, you give up your rank and your share of its storehouse, and no "
                    "other guild will take you in for three days.\n\nDo you want to leave?",
                    BoxStyle::OkCancel);
    gallery.Show("message_box_question", *g_pMsgBox);
}

void ShowPinnedTooltip(Gallery& gallery)
{
    auto& tooltip = gallery.Open<CJ8UITooltip>("UI\\tooltip.uif");
    tooltip.SetPinned(true);
    tooltip.SetLine(0, "icon\\sample_sword.uif", kWhite, true);
    tooltip.GetLine(1)->SetFontHeight(13);
    tooltip.SetLine(1, cp949::FromUtf8("Moonlit Sword 月光劍"), 0xFFF0D696);
    tooltip.SetLine(2, "Attack 24 - 31");
    tooltip.SetLine(3, "Needs level 12", 0xFFFF6050);
    // A single space serves as a blank line between the requirement and the description.
    tooltip.SetLine(4, " ");
    tooltip.SetLine(5, cp949::FromUtf8("달빛 아래에서 벼린 검."), 0xFF8FD98A);
    gallery.Show("tooltip", tooltip);
}

void ShowLoadingDialog(Gallery& gallery)
{
    ZoneTableRow zone;
    zone.name = "Willow Valley";
    TipMessageRow tip;
    tip.text = "Drag a potion onto the quick slots to drink it with one key.";
    CUILoadingDlg& dialog = CUILoadingDlg::Shared();
    dialog.SetContent(1, 0, &zone, nullptr, &tip);
    ShowLoadingProgress(62);
    gallery.Photograph("loading", dialog.GetRegion());
    // The dialog is shared and outlives this function, while the rows it was given by pointer do
    // not, so it is hidden before they go.
    dialog.SetVisible(false);
}

void FillControls(CJ8UIBase& window)
{
    const ChildBinder bind(window, "Controls");
    bind.Progress("Progress_Life")->SetValues(70, 0, 0, 85);
    bind.Button("Button_Down")->SetState(UIState::Down);
    bind.Button("Button_Disabled")->SetState(UIState::Disabled);

    CJ8UITrackBar* volume = bind.Get<CJ8UITrackBar>("Track_Volume");
    volume->SetRange(0, 10);
    volume->SetCurrentPos(7);

    CJ8UITree* tree = bind.Get<CJ8UITree>("Tree_Places");
    // Set before the nodes are added, because it applies to new ones only.
    tree->SetNewNodesExpanded(true);
    int id = 0;
    for (const char* region : {"Willow Valley", "Red Cliffs", "Salt Coast"})
    {
        UITreeNode& node = tree->AddNode(nullptr, region, ++id, 0xFFF0D696);
        for (const char* place : {"Market", "Shrine"})
            tree->AddNode(&node, place, ++id);
    }
    // Numbers are given in order of adding: the first region is 1, its Market 2 and its Shrine 3,
    // the next region 4. So 2 selects the Market of Willow Valley.
    tree->SelectRowEvent(*tree->FindItem(2));

    CJ8UIBase* clip = bind.Control("Clip_Story");
    // The control is clipped to its own area, so the text that runs on below it must be cut off.
    clip->SetClipRect(clip->GetRegion());
    bind.Within(*clip)
        .Text("Text_Story")
        ->SetString("A clip rectangle shows only what lies within it. This text wraps at the edge and goes "
                    "on below the "
                    "bottom, where its last lines are cut off and cannot be read.");
}

// The order of the clicks matters, since typed text goes to the edit clicked last. Edit_Name comes
// at the end and so also receives the composition.
void ShowEveryControl(Gallery& gallery)
{
    CJ8UIBase& window = gallery.Open("UI\\Controls.uif");
    FillControls(window);
    gallery.Click("Check_Music");
    gallery.Click("Radio_Night");
    gallery.Click("Edit_Password");
    gallery.Type("secret");
    gallery.Click("Edit_Letter");
    gallery.Type("Meet me at the shrine at dusk. 해 질 무렵에 사당에서 만나요.");
    gallery.Click("Edit_Name");
    gallery.Type("바람의 검");
    // A syllable still being composed may be drawn in the edit, but must not count as part of its
    // text, as the next check shows.
    gallery.Post(platform::CompositionEvent{cp949::FromUtf8("객")});
    EXPECT_EQ(cp949::ToUtf8(window.GetChildByID<CJ8UIEdit>("Edit_Name")->GetString()), "바람의 검");

    // The tooltip must appear from the mouse resting on the icon alone, without a click.
    gallery.MoveMouse(window.GetChildByID("Icon_0")->GetRegion().Center());
    EXPECT_TRUE(g_pUITooltip->IsVisible());
    gallery.Show("controls", window);
}

}  // namespace

TEST(Journey, GalleryOfTheFramework)
{
    Gallery gallery;
    ShowMessageBoxes(gallery);
    ShowPinnedTooltip(gallery);
    ShowLoadingDialog(gallery);
    ShowEveryControl(gallery);
}
