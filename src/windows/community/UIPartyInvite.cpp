/*
 * Shows an invitation to a party or a master's group, marks how things are shared there and sends
 * the player's answer. Both public methods lead to Show, which fills the window and starts the
 * clock. The buttons, Close and the time limit in Tick all lead to Answer, where m_kind decides
 * which command goes out.
 */
#include "windows/community/UIPartyInvite.h"

#include "base/Clock.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/PartyCommands.h"
#include "ui/ChildBinder.h"
#include "ui/UIMsgBox.h"
#include "world/MasterGroup.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextsAnswer[] = {109, 266};
constexpr int32_t kTextsOffer[] = {318, 319, 320, 321, 319, 324, 322, 323};
constexpr int32_t kTableTextsKind[] = {2028, 2029};
constexpr int32_t kTableTextInvitation = 2030;
constexpr int32_t kTableTextsExplained[] = {2031, 2032};

constexpr float kAnswerSeconds = 20;

// Where a mark goes for a bit of the offer. The first that is set counts.
struct Choice
{
    uint8_t bit;
    size_t place;
};
// The order of the entries sets their priority. An offer of 0x24 puts the first mark on place 0
// for 0x20 and the second on place 3 for 0x04, while 0x30 still gives place 0.
constexpr Choice kExperience[] = {{0x20, 0}, {0x10, 1}};
constexpr Choice kLoot[] = {{0x01, 2}, {0x04, 3}, {0x08, 4}, {0x02, 5}};
}  // namespace

bool CUIPartyInvite::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIPartyInvite");
    const auto buttons = bind.Buttons<2>("Button_%d").OnClick([this](int index) { Answer(index == 0); });
    for (size_t i = 0; i < buttons.size(); ++i)
        buttons[i]->SetText(GetUIString(kTextsAnswer[i]));
    m_yes = buttons[0];
    const auto labels = bind.Texts<std::size(kTextsOffer)>("UIString_%d");
    for (size_t i = 0; i < labels.size(); ++i)
        labels[i]->SetString(GetUIString(kTextsOffer[i]));
    m_marks = bind.Controls<2>("Image_%d");
    m_texts = bind.Texts<3>("String_%d");
    m_places = bind.Controls<6>("Area_%d");
    return true;
}

void CUIPartyInvite::ShowPartyInvite(const std::string& inviter, uint8_t offer)
{
    Show(Kind::Party, inviter, offer);
}

void CUIPartyInvite::ShowMasterInvite(uint8_t offer)
{
    // Without a master the inviter's name is left empty.
    Show(Kind::Group, g_MasterGroup.master ? g_MasterGroup.master->name : "", offer);
}

void CUIPartyInvite::Show(Kind kind, const std::string& inviter, uint8_t offer)
{
    // The refusal must go out before m_kind changes, or it would be sent with the other kind's
    // command. An open invitation of the same kind is replaced without an answer, and its time
    // starts again.
    if (IsVisible() && kind != m_kind)
        Answer(false);

    // Kind serves as the index into both text tables, so their order must match the enumeration.
    const auto index = static_cast<size_t>(kind);
    m_texts[0]->SetString(
        fmt::format("{} {}", GetTableString(kTableTextsKind[index]), GetTableString(kTableTextInvitation)));
    m_texts[1]->SetString(GetTableString(kTableTextsExplained[index]));
    m_texts[2]->SetString(inviter);

    const auto place = [&](CJ8UIBase& mark, std::span<const Choice> choices) {
        const auto choice =
            std::ranges::find_if(choices, [offer](const Choice& entry) { return (offer & entry.bit) != 0; });
        // Without a matching bit the mark keeps its position.
        if (choice != choices.end())
            mark.SetPos(m_places[choice->place]->GetPos());
    };
    place(*m_marks[0], kExperience);
    place(*m_marks[1], kLoot);

    m_kind = kind;
    m_askedAt = GetElapsedTime();
    SetVisible(true);
}

void CUIPartyInvite::Answer(bool accepted)
{
    if (m_kind == Kind::Party)
        Send(Request(Command::Party, PartySub::Answer).U8(accepted));
    else
        Send(Request(Command::MasterGroup, MasterSub::AnswerApplication).U8(accepted));
    m_askedAt.reset();
    SetVisible(false);
}

void CUIPartyInvite::Tick()
{
    if (IsVisible() && m_askedAt && GetElapsedTime() - *m_askedAt > kAnswerSeconds)
        Answer(false);
    CJ8UIBase::Tick();
}

MouseResult CUIPartyInvite::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // While a message is in the way, the window takes the mouse over itself, so its own buttons do
    // not react.
    if (IsVisible() && IsIn(point) && IsMessageInTheWay())
        return kMouseTaken;
    return CJ8UIBase::MouseProc(flags, point, previous);
}
