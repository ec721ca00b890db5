/*
 * Lets the player name a new guild, choose its emblem and send the request to create it. The
 * emblem comes in through SetEmblem, which keeps the raw pixels for the request and a drawable
 * copy for Render. The OK button and Enter in the name field both lead to Create, which sends only
 * after CheckName has accepted the name. Showing or hiding the window ends the request still held
 * in m_request.
 */
#include "windows/community/UIMunpa_Create.h"

#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/GuildCommands.h"
#include "settings/Account.h"
#include "ui/ChildBinder.h"
#include "windows/community/UIFileList.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/UIHandler.h"
#include "world/OwnGuild.h"
#include "world/WordFilter.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextTitle = 222;
constexpr int32_t kTextNameOfGuild = 223;
constexpr int32_t kTextName = 247;
constexpr int32_t kTextChoose = 252;
constexpr std::pair<std::string_view, int32_t> kLabels[] = {
    {"String_0", kTextName}, {"String_1", 248}, {"String_4", 249}, {"String_5", 250}};
// These labels get their texts but stay hidden.
constexpr std::pair<std::string_view, int32_t> kHiddenLabels[] = {
    {"String_2", 251}, {"String_3", 351}, {"Alim0", 603}, {"Alim1", 603}};

constexpr int32_t kMessageEnter = 1021;
constexpr int32_t kMessageTooLong = 1022;

constexpr size_t kNameSize = 20;
}  // namespace

CUIMunpa_Create::CUIMunpa_Create() : CJ8UIBase(Escape::Closes) {}

bool CUIMunpa_Create::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMunpa_Create");
    m_chooseButton = bind.Button("Button_0").Caption(GetUIString(kTextChoose)).OnClick([] {
        g_pUIHandler->GetUIFileList()->SetVisible(true);
    });
    bind.Button("Button_1").Caption(GetUIString(kTextOk)).OnClick([this] { Create(); });
    bind.Button("Button_2").Caption(GetUIString(kTextCancel)).OnClick([this] { SetVisible(false); });
    m_name = bind.Edit("Edit_0").On(UIMessage::EditEnter, [this] { Create(); });
    m_emblemArea = bind.Control("Area_Flag");
    bind.Text("Text_Title")->SetString(GetUIString(kTextTitle));
    m_factions = {bind.Control("Image_ClanOfficial"), bind.Control("Image_ClanIndependent").Hide()};
    for (const auto& [id, text] : kLabels)
        bind.Text(id)->SetString(GetUIString(text));
    for (const auto& [id, text] : kHiddenLabels)
        bind.Text(id).Caption(GetUIString(text)).Hide();
    LayOut(bind);
    return true;
}

// The layout's areas are stacked anew, and the lower buttons stand under the picture of the faction.
void CUIMunpa_Create::LayOut(const ChildBinder& bind) const
{
    CJ8UIBase* const create = bind.Button("Button_1");
    // The buttons' top is the picture area's top plus one button height: with the area at y 200
    // and a button 24 high, both stand at 224. Only y changes.
    const int buttonsY = bind.Control("Area_ClanOfficial")->GetPos().y + create->GetHeight();
    for (CJ8UIBase* button : {create, static_cast<CJ8UIBase*>(bind.Button("Button_2"))})
        button->SetPos(button->GetPos().x, buttonsY);

    // All six are hidden first and only 2 to 5 are shown again below, so 0 and 1 stay out of
    // sight.
    const auto areas = bind.Optional().Controls<6>("Area_%d").Hide();
    areas[2]->SetSize(areas[2]->GetWidth(), areas[2]->GetHeight() / 3);
    // Read after area 2 has shrunk to a third, so area 3 joins its new lower edge. From y 40 and a
    // height of 90, area 2 becomes 30 high and area 3 starts at 70.
    const int below = areas[2]->GetRegion().bottom;
    areas[3]->SetPos(areas[3]->GetPos().x, below);
    for (const size_t i : {4, 5})
        areas[i]->SetSize(areas[i]->GetWidth(), below);
    for (const size_t i : {2, 3, 4, 5})
        areas[i]->SetVisible(true);
}

void CUIMunpa_Create::SetVisible(bool visible)
{
    // Ended on opening as well as on closing, so that no request carries over from one showing to
    // the next.
    m_request.End();
    if (visible)
    {
        // Showing the window needs a player, while hiding it works without one, as the faction
        // check below allows for null.
        const MunpaMember* me = g_OwnGuild.FindMember(g_pMyPlayer->GetTID());
        // Choosing an emblem is open to someone not in the member list, to a member of position 0
        // and to the leader; other positions can't use the button.
        m_chooseButton->SetUsable(!me || me->position == 0 || me->position == guild_position::kLeader);
    }
    else
    {
        m_name->KillFocus();
        // The emblem chooser opened from this window goes away with it.
        g_pUIHandler->HideVisible<CUIFileList>();
    }
    // Without a player or a faction, both pictures stay as they were.
    if (const uint8_t side = g_pMyPlayer ? g_pMyPlayer->m_byFaction : faction::kNone; side != faction::kNone)
    {
        m_factions[0]->SetVisible(side == faction::kJustice);
        m_factions[1]->SetVisible(side == faction::kEvil);
    }
    CJ8UIBase::SetVisible(visible);
}

void CUIMunpa_Create::Render()
{
    CJ8UIBase::Render();
    // Pixels still at their initial value mean that no emblem has been set, and nothing is drawn.
    // The base class has drawn first, so the emblem lies on top.
    if (IsVisible() && m_pixels != GuildEmblem::Pixels{})
        m_emblem.Draw(Rect::At(m_emblemArea->GetPos(), {GuildEmblem::kSize, GuildEmblem::kSize}));
}

void CUIMunpa_Create::SetEmblem(const GuildEmblem::Pixels& emblem)
{
    m_pixels = emblem;
    m_emblem.Set(emblem);
}

bool CUIMunpa_Create::CheckName(const std::string& name)
{
    // The checks stop at the first failure, which shows its own message, so the word filter only
    // sees a name that is neither empty nor too long.
    if (name.empty())
        g_pMsgMgr->ShowMessage(kMessageEnter, GetUIString(kTextNameOfGuild));
    else if (name.size() > kNameSize)
        g_pMsgMgr->ShowMessage(kMessageTooLong, kNameSize - 1);
    else if (g_pWordFilter->Check(name))
        g_pMsgMgr->ShowString(DisplayKind::Box, fmt::format("{} : {}", GetUIString(kTextName),
                                                            GetTableString(kTextBannedWord)));
    else
        return true;
    return false;
}

void CUIMunpa_Create::Create()
{
    const std::string& name = m_name->GetString();
    // A refused name sends nothing and leaves the window open for another try. The emblem isn't
    // checked: if none was set, the pixels go out at their initial value.
    if (CheckName(name))
        m_request.Send(Request(Command::Guild, GuildSub::Create)
                           .U8(0)
                           .U8(g_pMyPlayer->m_byFaction)
                           .Text8(name)
                           .Array(m_pixels));
}
