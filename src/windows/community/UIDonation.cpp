/*
 * Runs the window in which a member gives money to the guild. Opening it, or a change in
 * g_OwnGuild, leads to Refresh, which sets the totals and the number of rows; the scrolled list
 * then calls FillRow for what is in view. Donate checks the typed amount and sends it, and
 * m_donation blocks a second request until Tick sees the guild change. The player's own money is
 * followed separately in Tick.
 */
#include "windows/community/UIDonation.h"

#include "base/Changed.h"
#include "base/Text.h"
#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/GuildCommands.h"
#include "ui/ChildBinder.h"
#include "windows/community/UIMunpaSimple_ex.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "world/OwnGuild.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextGuild = 313;
constexpr int32_t kTextLabels[] = {467, 311, 253, 484, 485, 486, 287, 287, 487, 488, 489, 490, 491};
constexpr size_t kHiddenLabel = 9;
}  // namespace

CUIDonation::CUIDonation() : CJ8UIBase(Escape::Closes) {}

bool CUIDonation::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIDonation");
    const auto close = [this] { Close(); };
    bind.Button("Button_0").Hide();
    bind.Button("Button_1").Caption(GetUIString(kTextOk)).OnClick([this] { Donate(); });
    bind.Button("Button_2").Caption(GetUIString(kTextClose)).OnClick(close);
    bind.Button("Button_3").Caption(GetUIString(kTextGuild)).OnClick([this] {
        // Hiding comes first, as it hands this window's position to an existing guild window
        // before that one is shown.
        SetVisible(false);
        g_pUIHandler->GetUIMunpaSimple_ex()->SetVisible(true);
    });
    bind.Button("Button_4").OnClick(close);
    const auto labels = bind.Texts<std::size(kTextLabels)>("String_%d");
    for (size_t i = 0; i < labels.size(); ++i)
        labels[i]->SetString(GetUIString(kTextLabels[i]));
    labels[kHiddenLabel]->SetVisible(false);

    const ChildBinder optional = bind.Optional();
    for (size_t row = 0; row < kRowCount; ++row)
        m_rowTexts[row] = optional.Texts<kColumnCount>(fmt::format("String_{}_%d", row));
    m_totals = optional.Texts<kTotalCount>("String_Ref_%d");
    m_amount =
        optional.Edit("EditMoney").Caption("").On(UIMessage::EditEscape, [this] { m_amount->KillFocus(); });
    optional.Edit("EditRenown").Caption("").Hide();
    bind.Image("Image_Renown").Hide();
    m_listArea = optional.Control("Area_Scroll");
    m_rows.Attach(*this, *bind.ScrollBar("ScrollBar"), kRowCount,
                  [this](int row, std::optional<int> item) { FillRow(row, item); });
    return true;
}

void CUIDonation::SetVisible(bool visible)
{
    // True only when an open window is hidden. Hiding one that is already hidden must not move the
    // guild window to this one's old place.
    const bool closes = std::exchange(m_isOpen, visible) && !visible;
    if (visible)
    {
        m_amount->SetString("");
        Refresh();
    }
    else if (closes)
    {
        if (auto* guild = g_pUIHandler->Existing<CUIMunpaSimple_ex>())
            guild->SetPos(GetPos());
        m_amount->KillFocus();
    }
    CJ8UIBase::SetVisible(visible);
}

void CUIDonation::Tick()
{
    // While the player is dying or dead nothing here is brought up to date, the child controls
    // included.
    if (g_pMyPlayer->IsDyingOrDead())
        return;
    if (IsVisible() && g_OwnGuild.changes != m_changesSeen)
    {
        // Any change of the guild counts as the end of the wait, not only one caused by the
        // donation.
        m_donation.End();
        Refresh();
    }
    // Money can change without a change in the guild, so it has its own check, and Refresh leaves
    // this total out. Changed has stored the new amount by the time it is formatted.
    if (IsVisible() && Changed(m_moneyShown, g_pMyPlayer->m_llMoney))
        m_totals[3]->SetString(FormatMoney(m_moneyShown, MoneyWords::NoCurrency));
    CJ8UIBase::Tick();
}

MouseResult CUIDonation::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (TakesMouse() && !g_pMyPlayer->IsDyingOrDead())
        m_rows.TakeWheel(*m_listArea, point);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIDonation::Refresh()
{
    // Noted here so that Tick does not refresh again until the next change.
    m_changesSeen = g_OwnGuild.changes;
    int64_t renown = 0;
    for (const MunpaMember& member : g_OwnGuild.members)
        renown += member.renown;
    const MunpaMember* me = g_OwnGuild.FindMemberByName(g_pMyPlayer->GetName());

    m_totals[0]->SetNumber(renown);
    m_totals[1]->SetString(FormatMoney(g_OwnGuild.funds, MoneyWords::NoCurrency));
    // The player may not be in the member list, and then has 0 points.
    m_totals[2]->SetNumber(me ? me->points : 0);
    m_totals[4]->SetNumber(g_OwnGuild.power);
    m_rows.SetItemCount(static_cast<int>(g_OwnGuild.members.size()));
}

void CUIDonation::FillRow(int row, std::optional<int> item)
{
    const auto& texts = m_rowTexts[static_cast<size_t>(row)];
    // The list can have shrunk since Refresh last set the item count, so an item may lie past its
    // end; its row is emptied.
    if (!item || *item >= std::ssize(g_OwnGuild.members))
    {
        for (CJ8UIString* text : texts)
            text->SetString("");
        return;
    }
    const MunpaMember& member = g_OwnGuild.members[static_cast<size_t>(*item)];
    texts[0]->SetString(member.name);
    texts[1]->SetNumber(member.renown);
    texts[2]->SetString(FormatMoney(member.donated));
}

void CUIDonation::Donate()
{
    if (m_donation.IsOut())
        return;
    const std::string text = m_amount->GetString();
    // Emptied before the checks, so a refused amount has to be typed again too.
    m_amount->SetString("");
    const int64_t amount = TypedNumber(text);
    // The whole of the player's money may be given: with 500, an amount of 500 goes out and 501 is
    // refused.
    if (text.empty() || amount < 0 || amount > g_pMyPlayer->m_llMoney)
    {
        Refuse(kMessageMoneyMissing);
        Refresh();
        return;
    }
    m_donation.Send(Request(Command::Guild, GuildSub::Donate).I32(g_pMyPlayer->m_iMunpaId).I64(amount));
    m_amount->KillFocus();
}
