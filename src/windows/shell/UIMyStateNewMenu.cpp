/*
 * Runs the menu below the player's bars: main buttons that depend on who leads the dungeon room, a
 * second list of levels or rules, and a field for the name of a player to invite. OpenMenu notes
 * the room it was built for, and CloseOutdatedMenu, called from Tick and MouseProc, rebuilds or
 * closes the menu once the room differs. OnMenuPress leads a press on to OnMainButton, OnChoice or
 * Invite, which send requests and leave g_Dungeon.room as it is. Whatever shows buttons also moves
 * the window's bottom, since MouseProc offers the menu only presses inside the region.
 */
#include "windows/shell/UIMyStateNew.h"

#include "data/Texts.h"
#include "input/LocalInput.h"
#include "net/EntryWait.h"
#include "net/PacketFields.h"
#include "net/commands/DungeonCommands.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIManager.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WindowTable.h"
#include "world/Dungeon.h"

namespace
{
constexpr int32_t kTextInvite = 447;
constexpr int32_t kTextChooseLevel = 449;
constexpr int32_t kTextChooseRule = 450;
constexpr int32_t kTextLeave = 452;
// Level 4 has text 453, and level 0 has 457.
constexpr int32_t kTextHighestLevel = 453;  // the lower ones follow
constexpr int32_t kTextFirstRuleChoice = 458;
constexpr int32_t kTextLastRule = 462;
constexpr int32_t kTextRule = 463;
// Rules 0 and 1 are 464 and 465. The next number is the caption of the level, so rule 2 takes
// kTextLastRule instead.
constexpr int32_t kTextFirstRule = 464;
constexpr int32_t kTextLevel = 466;

constexpr int kHighestLevel = 4;
constexpr int kLastRule = 2;
constexpr int kFullRoom = 19;
constexpr size_t kLongestName = 20;

// The leader's buttons. Another member has only three, of which the last leaves.
enum LeaderButton : size_t
{
    kInvite,
    kChooseLevel,
    kChooseRule,
    kLeave,
};
constexpr size_t kMemberLeave = 2;

void RequestLeave()
{
    SendCommand(Request(Command::Dungeon, DungeonSub::Leave));
}
}  // namespace

void CUIMyStateNew::BindMenu(const ChildBinder& bind)
{
    m_pBtnMain = bind.Buttons<4>("Btn_Main_%d");
    m_pBtnSub = bind.Buttons<5>("Btn_Sub_%d");
    m_pImageParty = bind.Control("Image_Party");
    m_cancelButton = bind.Button("Btn_Cancel").Caption(GetUIString(kTextCancel));
    m_okButton = bind.Button("Btn_Ok").Caption(GetUIString(kTextOk));
    m_pEditName = bind.Edit("Edit_Name")
                      .On(UIMessage::EditEnter, [this] { Invite(); })
                      .On(UIMessage::EditEscape, [this] { Clear(); });
    m_pEditName->TakeName();
}

// OpenMenu and OpenNameEntry start with this, so what they set or show must come after it.
void CUIMyStateNew::Clear()
{
    m_bMenuOpen = false;
    m_pEditName->SetString("");
    ShowNameEntry(false);
    for (CJ8UIButton* button : m_pBtnMain)
        button->SetVisible(false);
    ShowChoices(0, 0, 0);
    // Back to the height without a menu, which in SetBottom also picks the back layer.
    SetBottom(m_pImageParty->GetRegion().top);
}

void CUIMyStateNew::SetBottom(int bottom)
{
    Rect region = GetRegion();
    region.bottom = bottom;
    SetRegion(region);
    // Open, it lies over the party, which begins where the menu does.
    SetLayer(bottom > m_pImageParty->GetRegion().top ? kWindowLayer : kHudBackLayer);
}

void CUIMyStateNew::OpenMenu()
{
    Clear();
    m_bMenuOpen = true;
    g_pLocalInput->ClearKey(platform::Key::Escape);

    const DungeonRoom& room = g_Dungeon.room;
    // The captions below are made from this state, and CloseOutdatedMenu compares the room with
    // this copy.
    m_menuFor = room;
    if (room.leader == DungeonRoom::Leader::Me)
        ShowMainButtons({GetUIString(kTextInvite), GetUIString(kTextChooseLevel),
                         GetUIString(kTextChooseRule), GetUIString(kTextLeave)});
    else if (room.leader == DungeonRoom::Leader::Other)
        ShowMainButtons(
            {GetUIString(kTextLevel) + ":" + GetUIString(kTextHighestLevel + kHighestLevel - room.level),
             GetUIString(kTextRule) + ":" +
                 GetUIString(room.rule == kLastRule ? kTextLastRule : kTextFirstRule + room.rule),
             GetUIString(kTextLeave)});
    else
        ShowMainButtons({GetUIString(kTextInvite)});
}

// Where the leader chooses the rule, another member leaves.
void CUIMyStateNew::CloseOutdatedMenu()
{
    // During the entry of a name m_bMenuOpen is false, so a change of the room leaves the field
    // open.
    if (!m_bMenuOpen || m_menuFor == g_Dungeon.room)
        return;
    // Under the same kind of leader the buttons keep their meaning and only need new captions.
    // Reopening also closes a list of choices.
    m_menuFor.leader == g_Dungeon.room.leader ? OpenMenu() : Clear();
}

// Takes at most four captions, as many as m_pBtnMain has buttons. The last one shown decides the
// bottom.
void CUIMyStateNew::ShowMainButtons(const std::vector<std::string>& captions)
{
    for (size_t i = 0; i < captions.size(); ++i)
    {
        m_pBtnMain[i]->SetText(captions[i]);
        m_pBtnMain[i]->SetVisible(true);
        SetBottom(m_pBtnMain[i]->GetRegion().bottom);
    }
}

// True means that the press is used up, even if nothing follows: Ok with a name of more than 20
// bytes leaves the field open.
bool CUIMyStateNew::OnMenuPress(Point point)
{
    const auto isHit = [point](const CJ8UIBase* button) {
        return button->IsVisible() && button->IsIn(point);
    };
    if (const auto main = std::ranges::find_if(m_pBtnMain, isHit); main != m_pBtnMain.end())
        OnMainButton(static_cast<size_t>(main - m_pBtnMain.begin()));
    else if (const auto choice = std::ranges::find_if(m_pBtnSub, isHit); choice != m_pBtnSub.end())
        OnChoice(static_cast<int>(choice - m_pBtnSub.begin()));
    else if (isHit(m_cancelButton))
        Clear();
    else if (!isHit(m_okButton))
        return false;
    else if (m_pEditName->GetString().size() <= kLongestName)
        Invite();
    return true;
}

void CUIMyStateNew::OnMainButton(size_t index)
{
    if (g_Dungeon.room.leader == DungeonRoom::Leader::Other)
    {
        // The first two buttons only tell this member the level and the rule.
        if (index == kMemberLeave)
            RequestLeave();
        return;
    }
    // With no leader the menu has a single button, the one that invites.
    if (g_Dungeon.room.leader != DungeonRoom::Leader::Me)
        return OpenNameEntry();

    switch (index)
    {
    case kInvite:
        if (std::ssize(g_Dungeon.members) < kFullRoom)
            OpenNameEntry();
        break;
    case kChooseLevel:
        // The list runs from the highest level down, so at level 3 choice 1 is the one held down.
        ShowChoices(kTextHighestLevel, kHighestLevel + 1, kHighestLevel - g_Dungeon.room.level);
        break;
    case kChooseRule: ShowChoices(kTextFirstRuleChoice, kLastRule + 1, g_Dungeon.room.rule); break;
    case kLeave:
        RequestLeave();
        Clear();
        break;
    }
}

void CUIMyStateNew::ShowChoices(int32_t firstCaption, int count, int current)
{
    for (int i = 0; i < std::ssize(m_pBtnSub); ++i)
    {
        CJ8UIButton& button = *m_pBtnSub[i];
        button.SetVisible(i < count);
        // Both lists share these buttons, so a Down left by the other list has to be taken back.
        button.SetState(i < count && i == current ? UIState::Down : UIState::Normal);
        if (i >= count)
            continue;
        button.SetText(GetUIString(firstCaption + i));
        // Only ever lower, as a short list must not cut off main buttons that reach further down.
        SetBottom(std::max(GetRegion().bottom, button.GetRegion().bottom));
    }
}

void CUIMyStateNew::OnChoice(int index)
{
    DungeonRoom wanted = g_Dungeon.room;
    // Five levels fill all the choice buttons and three rules do not, so the last button tells
    // which list is open. Another number of levels, rules or buttons would break this.
    const bool ofLevels = m_pBtnSub.back()->IsVisible();
    // Choice 1 is level 3 in the one list and rule 1 in the other.
    const auto choice = static_cast<uint8_t>(ofLevels ? kHighestLevel - index : index);
    // The copy carries the other setting along unchanged, as the request holds both. Choosing the
    // present value sends nothing and leaves the list open.
    if (std::exchange(ofLevels ? wanted.level : wanted.rule, choice) == choice)
        return;

    Send(
        Request(Command::Dungeon, DungeonSub::ChangeRoom).I32(wanted.value).U8(wanted.level).U8(wanted.rule));
    Clear();
}

void CUIMyStateNew::OpenNameEntry()
{
    Clear();
    ShowNameEntry(true);
    m_pEditName->SetFocus();
    SetBottom(m_okButton->GetRegion().bottom);
}

void CUIMyStateNew::ShowNameEntry(bool show)
{
    // IsMenuOpen takes this picture as the sign that the field for a name is open.
    m_pImageParty->SetVisible(show);
    m_pEditName->SetVisible(show);
    m_okButton->SetVisible(show);
    m_cancelButton->SetVisible(show);
}

void CUIMyStateNew::Invite()
{
    // 255 is the most that a length of one byte can tell. The name must be sent before Clear
    // empties the field.
    if (const std::string& name = m_pEditName->GetString();
        name.size() <= std::numeric_limits<uint8_t>::max())
        Send(Request(Command::Dungeon, DungeonSub::Invite).Text8(name));
    Clear();
}
