/*
 * Draws the other party members from g_Party in six slots, where slot i stands for
 * g_Party.members[i]. Tick compares the party's revision with the one last shown, redraws the
 * slots when it differs, and then adjusts the texts that depend on the pointer. In the other
 * direction, a release on a frame targets the member, and the remove button leads to a question
 * and then to a request. Load must have filled the slots before they are used, since they hold
 * plain pointers to the controls.
 */
#include "windows/community/UIParty.h"

#include "base/Changed.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/PartyCommands.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIManager.h"
#include "ui/Question.h"
#include "windows/character/UICharacterStatus2.h"
#include "windows/shell/UIHandler.h"
#include "world/Party.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kMessageOnlyTheLeader = 821;
constexpr int32_t kMessageAskRemoval = 869;

constexpr int32_t kTableTextUnits = 266;
constexpr int32_t kTableTextTens = 267;
constexpr int32_t kTableTextChannel = 310;
constexpr int32_t kTableTextsTier[] = {384, 677};  // above level 100 and above 200

constexpr Color kLeader = 0xFF00FF00;

// What an update has brought leaves out a tens part of 0.
std::string FormatLevel(const PartyMember& member)
{
    // Subtracting 1 keeps round hundreds in the lower tier, and level 0 is caught beforehand.
    // Level 100 has tier 0 and stays 100, 101 has tier 1 and becomes 1, 250 has tier 2 and becomes
    // 50. The tier stops at 2, so 301 becomes 101.
    const uint32_t tier = std::min<uint32_t>(member.level > 0 ? (member.level - 1) / 100 : 0, 2);
    const uint32_t level = member.level - 100 * tier;
    std::string text;
    if (tier > 0)
        text = GetTableString(kTableTextsTier[tier - 1]) + " ";
    // Level 7 gets a tens part of 0 only until the member is updated. Level 100 gives 10 tens and
    // 0 units.
    if (level >= 10 || !member.updated)
        text += fmt::format("{}{} ", level / 10, GetTableString(kTableTextTens));
    // The channel is kept from 0 but shown from 1.
    return text + fmt::format("{}{} ({}{})", level % 10, GetTableString(kTableTextUnits), member.channel + 1,
                              GetTableString(kTableTextChannel));
}
}  // namespace

bool CUIParty::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIParty");
    const auto frames = bind.Images<kSlotCount>("Image_BG_%d");
    const auto portraits = bind.Images<kSlotCount>("Image_Party_%d");
    const auto hp = bind.GetAll<J8UIProgress, kSlotCount>("Progress_HP_%d");
    const auto ki = bind.GetAll<J8UIProgress, kSlotCount>("Progress_KI_%d");
    const auto names = bind.Texts<kSlotCount>("Text_Name_%d");
    const auto hpTexts = bind.Texts<kSlotCount>("Text_HP_%d");
    const auto kiTexts = bind.Texts<kSlotCount>("Text_KI_%d");
    const auto buttons = bind.Buttons<kSlotCount>("Button_%d").OnClick([this](int slot) {
        AskRemoval(g_Party.members.at(static_cast<size_t>(slot)));
    });
    for (size_t i = 0; i < kSlotCount; ++i)
    {
        auto& strip = CreateChild<CUICharacterStatus2>();
        strip.InitWithMode(this, CUICharacterStatus2::Mode::Party);
        strip.LoadFromFile(CUICharacterStatus2::kLayoutFile);
        m_slots[i] = {frames[i],  portraits[i], hp[i],      ki[i], names[i],
                      hpTexts[i], kiTexts[i],   buttons[i], &strip};
        // Hide goes through all the pointers of the slot, so it has to follow the assignment.
        m_slots[i].Hide();
    }
    m_shownRevision = -1;
    return true;
}

void CUIParty::SetVisible(bool visible)
{
    if (visible)
        ShowMembers();
    CJ8UIBase::SetVisible(visible);
}

void CUIParty::Tick()
{
    if (IsVisible() && Changed(m_shownRevision, g_Party.revision))
    {
        ShowMembers();
        // An empty first name counts as having no party. The block runs only while the window is
        // visible, so it can close the window but not bring it back.
        SetVisible(!g_Party.members[0].name.empty());
    }
    // Asked again, because the block above may just have hidden the window.
    if (IsVisible())
        ShowHoverTexts(g_pJ8UIManager->GetPointer());
    CJ8UIBase::Tick();
}

// ---- The members

void CUIParty::ShowMembers()
{
    // Starts as the first frame, even if that slot is hidden, and is stretched to the right and
    // bottom of the last slot shown.
    Rect region = m_slots[0].frame->GetRegion();
    for (size_t i = 0; i < kSlotCount; ++i)
    {
        const PartyMember& member = g_Party.members[i];
        if (!IsSomebodyElse(member))
        {
            m_slots[i].Hide();
            continue;
        }
        m_slots[i].Show(member);
        region.right = m_slots[i].frame->GetRegion().right;
        region.bottom = m_slots[i].frame->GetRegion().bottom;
    }
    SetRegion(region);
}

void CUIParty::Slot::Show(const PartyMember& member) const
{
    name->SetString(member.name);
    name->SetColor(member.role == 0 ? kLeader : kWhite);
    hp->SetRange(0, member.maxHp);
    hp->SetValues(member.hp);
    ki->SetRange(0, member.maxKi);
    ki->SetValues(member.ki);
    hpText->SetString(fmt::format("{} / {}", member.hp, member.maxHp));
    kiText->SetString(fmt::format("{} / {}", member.ki, member.maxKi));
    // hpText and kiText are left out because ShowHoverTexts decides about them. The casts give the
    // list a single element type, without which the loop would not compile.
    for (CJ8UIBase* part : {frame, portrait, static_cast<CJ8UIBase*>(hp), static_cast<CJ8UIBase*>(ki),
                            static_cast<CJ8UIBase*>(name), static_cast<CJ8UIBase*>(strip)})
        part->SetVisible(true);
    remove->SetVisible(member.removable);

    strip->Show(member.buffs);
    const Rect& beside = name->GetRegion();
    strip->SetPos(beside.right, beside.bottom);
}

void CUIParty::Slot::Hide() const
{
    // Emptied as well as hidden, so that the effects of a former member do not stay in the strip.
    strip->Show({});
    for (CJ8UIBase* part :
         {frame, portrait, static_cast<CJ8UIBase*>(hp), static_cast<CJ8UIBase*>(ki),
          static_cast<CJ8UIBase*>(name), static_cast<CJ8UIBase*>(hpText), static_cast<CJ8UIBase*>(kiText),
          static_cast<CJ8UIBase*>(remove), static_cast<CJ8UIBase*>(strip)})
        part->SetVisible(false);
}

// ---- The mouse

MouseResult CUIParty::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    // A release on a visible remove button must not select the member too. The event still goes on
    // to the children afterwards, so the button gets its click.
    if (flags & mouse::kLeftRelease)
        for (size_t i = 0; i < kSlotCount; ++i)
        {
            const Slot& slot = m_slots[i];
            const bool onButton = slot.remove->IsVisible() && slot.remove->IsIn(point);
            if (slot.frame->IsVisible() && slot.frame->IsIn(point) && !onButton)
                Select(g_Party.members[i]);
        }
    // The player's own place shows nothing, and does not stand in the way.
    return MouseProcChildren(flags, point, previous);
}

// The figures of the bar that the pointer is on, and over a portrait the level in place of the name.
void CUIParty::ShowHoverTexts(Point point) const
{
    const auto isHit = [point](const CJ8UIBase* part) { return part->IsVisible() && part->IsIn(point); };
    for (size_t i = 0; i < kSlotCount; ++i)
    {
        const Slot& slot = m_slots[i];
        const PartyMember& member = g_Party.members[i];
        slot.hpText->SetVisible(isHit(slot.hp));
        // Where the two bars overlap, health wins and only its figures are shown.
        slot.kiText->SetVisible(!isHit(slot.hp) && isHit(slot.ki));
        // Written on every call, so the name comes back once the pointer has left the portrait.
        if (slot.name->IsVisible())
            slot.name->SetString(isHit(slot.portrait) ? FormatLevel(member) : member.name);
    }
}

void CUIParty::Select(const PartyMember& member)
{
    // A member whose character the manager does not find cannot be targeted, and the click then
    // changes nothing.
    if (const CPlayer* player = g_pLifeEntityMgr->FindPlayerByTID(member.id))
        g_pLifeEntityMgr->SelectTarget(player->GetSID());
}

void CUIParty::AskRemoval(const PartyMember& member)
{
    if (g_Party.role != PartyRole::Leader)
        return g_pMsgMgr->ShowWarning(kMessageOnlyTheLeader);
    // An empty place asks nothing. The id is copied because the place behind the reference may
    // hold somebody else by the time the answer comes.
    if (member.id != PartyMember::kNobody)
        AskYesNo(*this, kMessageAskRemoval, member.name, [id = member.id] {
            // Checked again at the answer: the leadership or the member may be gone since the
            // question was opened.
            if (g_Party.role == PartyRole::Leader && g_Party.Find(id))
                SendCommand(Request(Command::Party, PartySub::Remove).I32(id));
        });
}
