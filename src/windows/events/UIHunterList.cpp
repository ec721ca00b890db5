/*
 * Lists the hunters of the own house with a portrait and a text for each, and opens the status
 * window for the one that is pressed. The entries are read from g_OwnHouse, and nothing is sent
 * from here. The two windows call each other: this one passes entries on and closes the other with
 * itself, and the other asks it to hide a portrait. Numbers start at 1 and array indexes at 0.
 */
#include "windows/events/UIHunterList.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/events/UIHunterStatus.h"
#include "windows/shell/UIHandler.h"

#include <algorithm>

namespace
{
constexpr int32_t kTextTitle = 1053;
constexpr int32_t kTextBack = 1054;
constexpr int32_t kTextAway = 1064;
}  // namespace

CUIHunterList::CUIHunterList() : CJ8UIBase(Escape::Closes) {}

bool CUIHunterList::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIHunterList");
    bind.Text("STR_TITLE").Caption(GetUIString(kTextTitle));
    bind.Button("Btn_Close").OnClick([this] { SetVisible(false); });
    bind.Areas<kHunterCount>("area_%d").On(UIMessage::IconLeftPress,
                                           [this](int index) { SelectHunter(static_cast<size_t>(index)); });
    m_portraits = bind.Controls<kHunterCount>("portrait_%d").Hide();
    m_textBacks = bind.Controls<kHunterCount>("stringBG_%d").Hide();
    for (size_t i = 0; i < kHunterCount; ++i)
        m_texts[i] =
            bind.Within(*m_textBacks[i]).Text(ChildBinder::NumberedID("str_%d", static_cast<int>(i)));
    return true;
}

void CUIHunterList::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    if (!visible)
        g_pUIHandler->HideVisible<CUIHunterStatus>();
}

void CUIHunterList::ShowHunter(uint32_t number)
{
    // Number 0 would wrap to a huge index, which at() rejects by throwing.
    const size_t index = number - 1;
    const HunterEntry& entry = g_OwnHouse.hunters.at(index);
    // In any other state the portrait and text stay as they are.
    if (entry.IsBusy() || entry.state == HunterEntry::State::Idle)
    {
        m_portraits[index]->SetVisible(entry.IsBusy());
        m_textBacks[index]->SetVisible(entry.IsBusy());
        m_texts[index]->SetString(
            GetUIString(entry.state == HunterEntry::State::Away ? kTextAway : kTextBack));
    }
    if (CUIHunterStatus* status = g_pUIHandler->IfVisible<CUIHunterStatus>();
        status && status->GetNumber() == number)
        status->ShowHunter(number, entry);
}

void CUIHunterList::HidePortrait(uint32_t number)
{
    // Numbers outside 1 to kHunterCount are ignored, and a busy hunter keeps his portrait.
    if (number >= 1 && number <= kHunterCount && !g_OwnHouse.hunters[number - 1].IsBusy())
        m_portraits[number - 1]->SetVisible(false);
}

void CUIHunterList::SelectHunter(size_t index)
{
    CUIHunterStatus& status = *g_pUIHandler->GetUIHunterStatus();
    // Must happen before ShowHunter below gives the status window its new number, or the former
    // hunter's portrait would stay.
    HidePortrait(status.GetNumber());
    m_portraits.at(index)->SetVisible(true);
    status.ShowHunter(static_cast<uint32_t>(index + 1), g_OwnHouse.hunters.at(index));
    status.SetVisible(true);
}
