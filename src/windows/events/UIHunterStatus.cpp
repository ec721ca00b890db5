/*
 * Shows one treasure hunter and sends the requests to start, cancel or collect his adventure.
 * ShowHunter fills the window from an entry and sets m_number and m_state. Each action button
 * leads to a yes-or-no question, and only its confirmation sends something, through m_request.
 * Showing a hunter again ends the waiting for that request and, if he or his state is different,
 * withdraws the open question.
 */
#include "windows/events/UIHunterStatus.h"

#include "data/CommonMessages.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/HouseCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/chat/ChatMgr.h"
#include "windows/events/UIHunterList.h"
#include "windows/items/AgreedItems.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/RankTexts.h"
#include "world/items/ItemKinds.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int kFreeHunters = 2;
constexpr int kMostHunters = 5;
// Goes in place of a bag slot when no permit is needed.
constexpr uint16_t kNoPermit = 0xFFFF;
constexpr uint32_t kAdventuresToLevel = 100;

constexpr int32_t kTextLevel = 7;
constexpr int32_t kTextsOfButtons[] = {1055, 1057, 1056};
constexpr int32_t kTextAdventures = 1058;
constexpr int32_t kTextTitle = 1059;
constexpr int32_t kTextFirstAbility = 1060;

constexpr int32_t kMessageNoPermit = 53128;
constexpr int32_t kMessageAskSendByPermit = 53129;
constexpr int32_t kMessageTooManyAway = 53130;
constexpr int32_t kMessageAskSend = 53131;
constexpr int32_t kMessageAskCallBack = 53132;
constexpr int32_t kMessageAskCollect = 53133;

void Trace(std::string_view what, uint32_t number)
{
    g_pUIHandler->GetChatMgr()->TraceSent(
        fmt::format("Send : SUB_SUB_HOUSE_HUNTER_{} : dwIndex({})", what, number));
}

}  // namespace

CUIHunterStatus::CUIHunterStatus() : CJ8UIBase(Escape::Closes) {}

bool CUIHunterStatus::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIHunterStatus");
    m_pictures = bind.Controls<OwnHouse::kHunterCount>("img%d").Hide();
    m_picture = bind.Image("img_pic");
    m_name = bind.Text("str_name");
    m_adventures = bind.Text("str_count");
    m_level = bind.Text("str_level");
    m_time = bind.Text("time");
    m_buttons = {bind.Button("Btn_Send").OnClick([this] { AskSend(); }),
                 bind.Button("Btn_Cancel").OnClick([this] { Ask(kMessageAskCallBack, HunterSub::Cancel); }),
                 bind.Button("Btn_Receive").OnClick([this] { Ask(kMessageAskCollect, HunterSub::Result); })};
    for (size_t i = 0; i < m_buttons.size(); ++i)
        m_buttons[i]->SetText(GetUIString(kTextsOfButtons[i]));
    bind.Button("Btn_Close").OnClick([this] { SetVisible(false); });

    bind.Text("STR_TITLE").Caption(GetUIString(kTextTitle));
    bind.Text("str_count_").Caption(GetUIString(kTextAdventures));
    bind.Text("str_level_").Caption(GetUIString(kTextLevel));
    int32_t ability = kTextFirstAbility;
    for (CJ8UIString* label : bind.Texts<4>("str_ability%d"))
        label->SetString(GetUIString(ability++));
    return true;
}

void CUIHunterStatus::SetVisible(bool visible)
{
    // Tells the list first, so that the portrait of a hunter who is not busy disappears with this
    // window.
    if (!visible)
        if (CUIHunterList* list = g_pUIHandler->Existing<CUIHunterList>())
            list->HidePortrait(m_number);
    CJ8UIBase::SetVisible(visible);
}

void CUIHunterStatus::ShowHunter(uint32_t number, const HunterEntry& entry)
{
    const TreasureHunterRow* row = g_pTableMgr->treasureHunters.Find(static_cast<int32_t>(number));
    if (!row)
        return;

    // A fresh entry counts as the end of the last request, so the buttons can send again. A number
    // without a table row returns above and leaves the request as it was.
    m_request.End();
    // What was asked was about him as he was.
    const bool isAnother = std::exchange(m_number, number) != number;
    // The exchange stands first because || skips its right side once the left is true. The other
    // way round, m_state would keep its old value whenever the hunter changes.
    if (std::exchange(m_state, entry.state) != entry.state || isAnother)
        EndQuestions();
    m_name->SetString(row->name);
    for (size_t i = 0; i < m_pictures.size(); ++i)
        m_pictures[i]->SetVisible(i + 1 == number);
    m_picture->SetTexture(row->pictureFile);
    m_time->SetString(entry.IsBusy() ? entry.time : "");
    m_adventures->SetNumber(entry.adventures);
    // The division drops the rest, so 250 adventures give level 2.
    m_level->SetString(FormatLevelText(static_cast<int>(entry.adventures / kAdventuresToLevel)));
    // The state's number picks the one button to show: 0 to send, 1 to call back, 2 to collect. A
    // higher state leaves the buttons unchanged.
    if (const auto state = static_cast<size_t>(entry.state); state < m_buttons.size())
        for (size_t i = 0; i < m_buttons.size(); ++i)
            m_buttons[i]->SetVisible(i == state);
}

// Builds what runs on a yes. The number is copied now, so the request names the hunter who was
// asked about.
std::function<void()> CUIHunterStatus::SendOut(uint16_t permitSlot)
{
    return [this, number = m_number, permitSlot] {
        if (m_request.Send(Request(Command::HouseHunter, HunterSub::Start).U32(number).U16(permitSlot)))
            Trace("START", number);
    };
}

// The third to fifth of them cost a permit besides.
void CUIHunterStatus::AskSend()
{
    const TreasureHunterRow* row = g_pTableMgr->treasureHunters.Find(static_cast<int32_t>(m_number));
    if (!row)
        return;

    const std::string cost = FormatMoney(row->cost, MoneyWords::NoCurrency);
    const auto busy = std::ranges::count_if(g_OwnHouse.hunters, &HunterEntry::IsBusy);
    // Money is checked before the count. With 0 or 1 busy the hunter goes for money alone, with 2
    // to 4 a permit is needed too, and from 5 on he is refused.
    if (g_pMyPlayer->m_llMoney < row->cost)
        Refuse(kMessageCannotPay);
    else if (busy < kFreeHunters)
        AskYesNo(*this, kMessageAskSend, cost, SendOut(kNoPermit));
    else if (busy >= kMostHunters)
        Refuse(kMessageTooManyAway);
    else
    {
        const ItemInstance* permit = FindBagItemByKind(item_kind::kHunterPermit);
        if (!permit)
            Refuse(kMessageNoPermit);
        else
            AskYesNo(*this, kMessageAskSendByPermit, cost,
                     IfStillThere(*permit, [send = SendOut(permit->slot)](const ItemInstance&) { send(); }));
    }
}

void CUIHunterStatus::Ask(int32_t messageId, HunterSub sub)
{
    // Shared by calling back and collecting, which differ only in message and subcommand. The
    // trace is written only if m_request did send.
    AskYesNo(*this, messageId, {}, [this, sub, number = m_number] {
        if (m_request.Send(Request(Command::HouseHunter, sub).U32(number)))
            Trace(sub == HunterSub::Cancel ? "CANCEL" : "RESULT", number);
    });
}
