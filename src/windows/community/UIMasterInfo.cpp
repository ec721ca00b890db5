/*
 * Shows the master and disciples of g_MasterGroup and sends the requests that change the group.
 * Refresh packs the disciples into rows, sets the buttons and lays a mask over the rows not yet
 * allowed; it runs at loading, at showing and when the group's revision changes. Each request
 * follows a yes or no question, and the callbacks test their condition again, because the group
 * may change before the answer. Founding, dissolving, expelling and leaving go through m_request,
 * an invitation does not.
 */
#include "windows/community/UIMasterInfo.h"

#include "base/Changed.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/PartyCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/items/OwnItems.h"
#include "world/MasterGroup.h"
#include "world/characters/CharacterRef.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/RankTexts.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextsTitle[] = {217, 326, 327, 34, 7, 262};
constexpr int32_t kTextFound = 330;
constexpr int32_t kTextLeave = 331;
constexpr int32_t kTextDismiss = 332;
constexpr int32_t kTextDissolve = 333;

constexpr int32_t kMessageAskInvite = 8048;
constexpr int32_t kMessageAskLeave = 8052;
constexpr int32_t kMessageAskDismiss = 8053;
constexpr int32_t kMessageAskDissolve = 8054;
constexpr int32_t kMessageAskFound = 8057;
constexpr int32_t kMessageOnlyTheMaster = 8063;
constexpr int32_t kMessageOwnLevelTooLow = 8099;
constexpr int32_t kMessageNoDisciplesLevel = 8100;
constexpr int32_t kMessageNoPlaceLeft = 8113;
constexpr int32_t kMessageOtherSide = 50048;

// Both ends belong to the range: levels 10 and 100 are accepted.
constexpr int kLowestDisciple = 10;
constexpr int kHighestDisciple = 100;

constexpr Color kOffline = 0xFF808080;

Color ColourOf(bool online)
{
    return online ? kWhite : kOffline;
}

bool IsMaster()
{
    return g_MasterGroup.ownPlace == MasterGroup::kMaster;
}

// 0 when the player may be asked.
int32_t WhyNotAsDisciple(const CPlayer& player)
{
    // The first reason that applies is returned, so the order of the tests decides which message
    // the player sees.
    const CMyPlayer& me = *g_pMyPlayer;
    // The master's extra places are added to the ordinary ones. With 3 places, 1 extra and 4
    // disciples, 4 >= 4 and the group is full.
    const int places =
        g_MasterGroup.CountPlaces() + (g_MasterGroup.master ? g_MasterGroup.master->extraPlace : 0);
    if (g_MasterGroup.CountDisciples() >= places)
        return kMessageNoPlaceLeft;
    if (player.m_byFaction != me.m_byFaction)
        return kMessageOtherSide;
    if (player.GetLevel() < kLowestDisciple || player.GetLevel() > kHighestDisciple)
        return kMessageNoDisciplesLevel;
    if (g_MasterGroup.joined && !IsMaster())
        return kMessageOnlyTheMaster;
    // A master in a group needs at least the other player's level; equal is enough. Someone
    // without a group has to be above the highest disciple, so level 100 is refused and 101
    // passes.
    const int leastLevel = g_MasterGroup.joined ? player.GetLevel() : kHighestDisciple + 1;
    return me.GetLevel() < leastLevel ? kMessageOwnLevelTooLow : 0;
}
}  // namespace

CUIMasterInfo::CUIMasterInfo() : CJ8UIBase(Escape::Closes) {}

bool CUIMasterInfo::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMasterInfo");
    const auto titles = bind.Texts<std::size(kTextsTitle)>("String_Title_%d");
    for (size_t i = 0; i < titles.size(); ++i)
        titles[i]->SetString(GetUIString(kTextsTitle[i]));
    m_master = bind.Texts<2>("String_Master_%d");

    const auto names = bind.Texts<kRowCount>("String_Name_%d");
    const auto levels = bind.Texts<kRowCount>("String_Level_%d");
    const auto places = bind.Texts<kRowCount>("String_Place_%d");
    // The row is looked up at the click, so the question concerns whoever stands in it at that
    // moment.
    const auto buttons = bind.Buttons<kRowCount>("Button_%d").OnClick([this](int row) {
        AskDismissal(m_rows[static_cast<size_t>(row)]);
    });
    for (size_t i = 0; i < kRowCount; ++i)
        m_rows[i] = {names[i], levels[i], places[i], buttons[i]};

    bind.Button("Ui_Button_0").OnClick([this] { Close(); });
    m_foundButton = bind.Button("Ui_Button_1").Caption(GetUIString(kTextFound)).OnClick([this] {
        AskYesNo(*this, kMessageAskFound, {}, [this] {
            // Asked again at the answer, as the player may have joined a group while the question
            // was open.
            if (g_MasterGroup.ownPlace == MasterGroup::kNoGroup)
                m_request.SendCommand(Request(Command::MasterGroup, MasterSub::Found));
        });
    });
    m_dissolveButton = bind.Button("Ui_Button_2").Caption(GetUIString(kTextDissolve)).OnClick([this] {
        AskYesNo(*this, kMessageAskDissolve, {}, [this] {
            if (IsMaster())
                m_request.SendCommand(Request(Command::MasterGroup, MasterSub::Dissolve));
        });
    });
    m_mask = bind.Image("Image_Mask");
    // Last, since it writes to the texts, buttons and mask bound above.
    Refresh();
    return true;
}

void CUIMasterInfo::SetVisible(bool visible)
{
    // Brings the window up to date before it appears, without waiting for the next tick.
    if (visible)
        Refresh();
    CJ8UIBase::SetVisible(visible);
}

void CUIMasterInfo::Tick()
{
    // The revision is compared only while the window is visible, so a change during hiding is
    // still noticed afterwards.
    if (IsVisible() && Changed(m_shownRevision, g_MasterGroup.revision))
        Refresh();
    CJ8UIBase::Tick();
}

// ---- The list

void CUIMasterInfo::Refresh()
{
    const std::optional<GroupMaster>& master = g_MasterGroup.master;
    m_master[0]->SetString(master ? master->name : "");
    m_master[1]->SetString(master ? FormatLevelText(static_cast<int>(master->level)) : "");
    for (CJ8UIString* text : m_master)
        text->SetColor(ColourOf(master && master->online));

    // The places have gaps, the rows have none.
    size_t next = 0;
    // Disciples in places 0, 2 and 5 land in rows 0, 1 and 2. The player is recognised by place,
    // not by row. There must not be more disciples than rows, as next is not checked here.
    for (size_t place = 0; place < g_MasterGroup.disciples.size(); ++place)
        if (const std::optional<Disciple>& disciple = g_MasterGroup.disciples[place])
            FillRow(m_rows[next++], &*disciple, place == g_MasterGroup.ownPlace);
    // The remaining rows are emptied, so that no earlier disciple's id or button is left behind.
    while (next < kRowCount)
        FillRow(m_rows[next++], nullptr, false);

    m_foundButton->SetUsable(g_MasterGroup.ownPlace == MasterGroup::kNoGroup);
    m_dissolveButton->SetUsable(IsMaster());
    UpdateMask();
}

void CUIMasterInfo::FillRow(Row& row, const Disciple* disciple, bool isMe)
{
    // A zone that is not in the table leaves the place blank.
    const ZoneTableRow* zone = disciple ? ZoneTable::Find(disciple->zone) : nullptr;
    // An id of 0 marks an empty row, and AskDismissal relies on it.
    row.discipleId = disciple ? disciple->id : 0;
    row.discipleName = disciple ? disciple->name : "";
    row.name->SetString(row.discipleName);
    row.level->SetString(disciple ? FormatLevelText(static_cast<int>(disciple->level)) : "");
    row.place->SetString(zone ? zone->name : "");
    for (CJ8UIString* text : {row.name, row.level, row.place})
        text->SetColor(ColourOf(disciple && disciple->online));
    row.button->SetText(GetUIString(IsMaster() ? kTextDismiss : kTextLeave));
    // The master gets a button to dismiss on each disciple's row. A disciple gets one on its own
    // row, and there it means leaving.
    row.button->SetVisible(disciple && (IsMaster() || isMe));
}

// Covers the rows that the master's level does not allow yet.
void CUIMasterInfo::UpdateMask()
{
    const std::optional<GroupMaster>& master = g_MasterGroup.master;
    const int usable = g_MasterGroup.CountPlaces() + (master && master->extraPlace != 0 ? 1 : 0);
    // With 11 or more usable rows there is nothing to cover. The return below also keeps the index
    // into m_rows within its bounds.
    m_mask->SetVisible(usable < static_cast<int>(kRowCount));
    if (!m_mask->IsVisible())
        return;
    // With 4 usable rows, rows 0 to 3 stay free and the mask runs from the name in row 4 to the
    // button in the last row.
    const Rect& first = m_rows[static_cast<size_t>(usable)].name->GetRegion();
    const Rect& last = m_rows.back().button->GetRegion();
    m_mask->SetRegion({first.left, first.top, last.right, last.bottom});
}

// ---- Requests

void CUIMasterInfo::AskDismissal(const Row& row)
{
    if (row.discipleId == 0)
        return;
    // The id is copied into the callback, because the row may be refilled with someone else before
    // the answer.
    if (IsMaster())
        AskYesNo(*this, kMessageAskDismiss, row.discipleName, [this, id = row.discipleId] {
            // The player has to be the master still, and the disciple still in the group.
            if (IsMaster() && g_MasterGroup.Holds(static_cast<int>(id)))
                m_request.SendCommand(Request(Command::MasterGroup, MasterSub::Expel).U32(id));
        });
    else
        AskYesNo(*this, kMessageAskLeave, {}, [this] {
            if (g_MasterGroup.joined && !IsMaster())
                m_request.SendCommand(Request(Command::MasterGroup, MasterSub::Leave));
        });
}

void CUIMasterInfo::InviteTarget(int sid)
{
    // A player who cannot be found is passed over without a message.
    const CPlayer* player = g_pLifeEntityMgr->FindPlayer(sid);
    if (!player)
        return;
    if (const int32_t refusal = WhyNotAsDisciple(*player); refusal != 0)
    {
        Refuse(refusal);
        return;
    }
    // Keeps a reference to the character and looks it up again at the answer. If it is gone by
    // then, nothing is sent; otherwise the SID is read afresh.
    AskYesNo(Asker::Player, kMessageAskInvite, player->GetName(), [asked = CharacterRef(*player)] {
        if (const CLifeEntity* character = asked.Find())
            SendCommand(Request(Command::MasterGroup, MasterSub::Invite).U16(character->GetSID()));
    });
}
