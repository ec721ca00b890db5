/*
 * Lets the player pick one option in each of two groups and sends the pair as a byte of flags. A
 * click on an area only changes m_choices and moves a mark; nothing is sent before the save button
 * is clicked. The options in force stay in the player's m_byBFOption, which is read here but not
 * written, and opening the window marks them again. A plain party member can look but not save.
 */
#include "windows/maps/UIBFOption.h"

#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/SystemCommands.h"
#include "ui/ChildBinder.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/UIHandler.h"
#include "world/Party.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kMessageOptions = 8068;
constexpr int32_t kTableTextsGroup[] = {2020, 2021};
constexpr int32_t kTableTextSuffix = 2027;

constexpr int32_t kTextsOfWindow[] = {115, 315, 318, 319, 320, 321, 319, 322, 323, 324};
constexpr int32_t kTextSave = 275;
constexpr int32_t kTextCancel = 314;

struct Option
{
    // Also the index into m_choices and m_marks.
    size_t group;
    uint8_t flag;
    int32_t text;  // in the string table
};

// By area.
constexpr Option kOptions[] = {
    {0, 0x20, 2022}, {0, 0x10, 2023}, {1, 0x01, 2022}, {1, 0x08, 2024}, {1, 0x02, 2025}, {1, 0x04, 2026},
};
// Where several bits of a group are set, the last of these counts.
constexpr size_t kByPrecedence[] = {0, 1, 2, 4, 5, 3};
constexpr Point kMarkOffset{4, 4};

bool IsForOthersToChoose()
{
    // Somebody without a party may choose as well.
    return g_pMyPlayer->IsInParty() && g_Party.role == PartyRole::Member;
}

std::string Describe(const std::array<size_t, 2>& choices, uint8_t flags)
{
    const std::string& suffix = GetTableString(kTableTextSuffix);
    std::string text;
    for (size_t group = 0; group < choices.size(); ++group)
    {
        const Option& option = kOptions[choices[group]];
        text += GetTableString(kTableTextsGroup[group]) + " ";
        // A group without a bit in `flags` keeps its earlier choice, so the bit is tested before
        // the choice is named as in force.
        if (flags & option.flag)
            text += GetTableString(option.text);
        text += (group == 0 ? " " : "") + suffix + " ";
    }
    return text;
}
}  // namespace

CUIBFOption::CUIBFOption() : CJ8UIBase(Escape::Closes) {}

bool CUIBFOption::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIBFOption");
    // The number of an area is the index of its option in kOptions. While an item is picked up, a
    // press chooses nothing.
    m_areas = bind.Areas<kOptionCount>("Area_%d").On(UIMessage::IconLeftPress, [this](int option) {
        if (!CUIItemWndBase::IsItemPicked())
            Select(static_cast<size_t>(option));
    });
    m_marks = bind.Controls<2>("Image_%d");
    const auto texts = bind.Texts<std::size(kTextsOfWindow)>("String_%d");
    for (size_t i = 0; i < texts.size(); ++i)
        texts[i]->SetString(GetUIString(kTextsOfWindow[i]));

    // Each of the three buttons closes the window; only button 1 sends the choices first.
    const auto buttons = bind.Buttons<3>("Button_%d").OnClick([this](int button) {
        if (CUIItemWndBase::IsItemPicked())
            return;
        if (button == 1)
            SendOptions();
        SetVisible(false);
    });
    m_save = buttons[1];
    m_save->SetText(GetUIString(kTextSave));
    buttons[2]->SetText(GetUIString(kTextCancel));
    return true;
}

void CUIBFOption::SetVisible(bool visible)
{
    if (visible)
    {
        // The character window has to give way only when the inventory is open too.
        if (g_pUIHandler->GetInventory()->IsVisible() && g_pUIHandler->IsAnyVisible<CUICharacterInfo>())
            g_pUIHandler->HideExisting<CUICharacterInfo>();
        // Replaces choices that were marked but not saved, without a message. A group with no bit
        // set keeps its last mark.
        ApplyOptions(false);
    }
    CJ8UIBase::SetVisible(visible);
}

MouseResult CUIBFOption::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse() || !IsHit(point))
        return CJ8UIBase::MouseProc(flags, point, previous);
    // The mouse stops here while a message is in the way, so the areas and buttons below don't
    // react.
    if (IsMessageInTheWay())
        return kMouseTaken;
    if (CUIItemWndBase::IsItemPicked())
        CUIItemWndBase::DragPickedItem(point, false);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIBFOption::Tick()
{
    // Checked at each tick, as the player's role can change while the window is open.
    m_save->SetUsable(!IsForOthersToChoose());
    CJ8UIBase::Tick();
}

void CUIBFOption::Select(size_t option)
{
    const size_t group = kOptions[option].group;
    m_choices[group] = option;
    m_marks[group]->SetPos(m_areas[option]->GetPos() + kMarkOffset);
}

void CUIBFOption::ApplyOptions(bool isNews)
{
    const uint8_t flags = g_pMyPlayer->m_byBFOption;
    // Each Select overrides the one before in its group: flags 0x09 select option 2 for 0x01 and
    // then option 3 for 0x08, which stays.
    for (const size_t option : kByPrecedence)
        if (flags & kOptions[option].flag)
            Select(option);
    if (isNews)
        g_pMsgMgr->ShowMessageText(kMessageOptions, Describe(m_choices, flags), {}, kMessageRed);
}

void CUIBFOption::SendOptions() const
{
    // One bit from each group: choices 0 and 2 give 0x20 | 0x01 = 0x21.
    const auto flags = static_cast<uint8_t>(kOptions[m_choices[0]].flag | kOptions[m_choices[1]].flag);
    // Choices equal to the options in force cause no request.
    if (!IsForOthersToChoose() && flags != g_pMyPlayer->m_byBFOption)
        Send(Request(Command::System, SystemSub::BattleFieldOptions).U8(flags));
}
