/*
 * Lists the names in the party and the bonuses of its harmony, and announces a new harmony with a
 * blinking tip and a sound. Tick drives both: the tip follows g_Party.harmony.value even while the
 * window is hidden, whereas Refresh redraws names and bonuses when the window opens or the party's
 * revision changes in view. A harmony of 0 counts as none, which removes the tip and leaves names
 * and lines blank.
 */
#include "windows/community/UIPartyInfo.h"

#include "base/Changed.h"
#include "data/Texts.h"
#include "engine/sound/J8SoundMgr.h"
#include "ui/ChildBinder.h"
#include "ui/SubWindow.h"
#include "windows/shell/CommonTexts.h"
#include "world/Party.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextBonuses = 358;
constexpr int32_t kTextMembers = 359;
constexpr int32_t kTableTextUnit = 496;
constexpr int32_t kSoundHarmony = 103;

constexpr Color kLeader = 0xFF00FF00;

constexpr float kTipSeconds = 10;
constexpr float kTipLitSeconds = 0.5f;
constexpr float kTipPeriod = 1;

struct Grade
{
    int lowest;
    int32_t textId;
    Color color;
};
// Highest first, since ShowGrade takes the first entry that the value reaches: 75 misses 100,
// meets 71 and gets text 512. The 0 at the end catches the rest, so the value must not be
// negative.
constexpr Grade kGrades[] = {
    {100, 494, 0xFF0000FF}, {71, 512, 0xFF0000FF}, {51, 511, 0xFF00FF00}, {0, 510, 0xFFFF0000}};

void ShowGrade(CJ8UIString& text, int harmony)
{
    const auto grade =
        std::ranges::find_if(kGrades, [harmony](const Grade& entry) { return harmony >= entry.lowest; });
    text.SetString(GetTableString(grade->textId));
    text.SetColor(grade->color);
}

// In the order of the lines.
std::array<std::pair<int32_t, int>, 8> BonusesOf(const PartyHarmony& harmony)
{
    const auto& bonuses = harmony.bonuses;
    // bonuses[0] comes last, after harmony.bonus. These eight and the grade fill the nine lines
    // exactly, so another pair needs a larger kLineCount.
    return {{{29, bonuses[1]},
             {30, bonuses[2]},
             {31, bonuses[3]},
             {379, bonuses[4]},
             {380, bonuses[5]},
             {381, bonuses[6]},
             {103, harmony.bonus},
             {497, bonuses[0]}}};
}
}  // namespace

CUIPartyInfo::CUIPartyInfo() : CJ8UIBase(Escape::Closes) {}

bool CUIPartyInfo::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIPartyInfo");
    bind.Button("BTN_Close").Caption(GetUIString(kTextClose));
    bind.Text("uitext_0").Caption(GetUIString(kTextMembers));
    bind.Text("uitext_1").Caption(GetUIString(kTextBonuses));
    m_names = bind.Texts<kNameCount>("String_Name_%d");
    m_names[0]->SetColor(kLeader);
    m_lines = bind.Texts<kLineCount>("String_Add_%d");
    m_memberImages = bind.Controls<4>("Image_Member_%d");
    return true;
}

void CUIPartyInfo::SetVisible(bool visible)
{
    if (visible)
        Refresh();
    CJ8UIBase::SetVisible(visible);
}

bool CUIPartyInfo::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    // A click message from any sender closes the window, so Load gives the close button no
    // handler.
    if (message != UIMessage::Click)
        return CJ8UIBase::ReceiveMessage(sender, message);
    SetVisible(false);
    return true;
}

void CUIPartyInfo::Tick()
{
    const int harmony = g_Party.harmony.value;
    // The comparison comes first so that a 0 is recorded as well. Going from 80 to 0 and back to
    // 80 thus opens the tip again.
    if (Changed(m_shownHarmony, harmony) && harmony != 0)
        OpenTip();
    if (harmony == 0 || m_tipBlink.Seconds() > kTipSeconds)
        m_tip.reset();
    if (m_tip)
        m_tip->SetVisible(m_tipBlink.IsLit(kTipLitSeconds, kTipPeriod));

    if (!IsVisible())
        return;
    if (Changed(m_shownRevision, g_Party.revision))
        Refresh();
    CJ8UIBase::Tick();
}

// ---- The tip

void CUIPartyInfo::OpenTip()
{
    if (!m_tip)
        m_tip = OpenSubWindow("UI\\ui_harmony.uif", UIAnchor::CentreX);
    // Centring supplies x, and then y is replaced by the tip's own height: a tip 40 high is put at
    // y 40.
    CentreOnScreen(*m_tip);
    m_tip->SetPos(m_tip->GetPos().x, m_tip->GetHeight());
    ShowGrade(*ChildBinder(*m_tip, "CUIHarmonyTip").Text("String_Data"), m_shownHarmony);
    m_tipBlink.Start();
    // Comes before m_sound is overwritten, as the earlier sound could not be stopped through it
    // afterwards.
    StopHarmonySound();
    m_sound = g_pSoundMgr->PlaySoundByID(kSoundHarmony);
}

void CUIPartyInfo::StopHarmonySound()
{
    g_pSoundMgr->StopSound(m_sound);
}

// ---- The window

void CUIPartyInfo::Refresh()
{
    ShowNames();
    ShowBonuses();
}

void CUIPartyInfo::ShowNames()
{
    // The leader is the first. There may be more names than rows.
    std::vector<std::string> names;
    // With a harmony of 0 the list stays empty, and the loop below then skips all members.
    if (g_Party.harmony.value != 0)
        names.push_back(g_pMyPlayer->GetName());
    bool leaderFound = false;
    for (const PartyMember& member : g_Party.members)
    {
        if (names.empty() || !IsSomebodyElse(member))
            continue;
        const bool isLeader = member.role == 0 && !leaderFound;
        leaderFound |= isLeader;
        // For player A with members B and C, of whom C leads, the list grows from A to A, B and
        // then to C, A, B. If nobody else has role 0, the player stays first.
        names.insert(isLeader ? names.begin() : names.end(), member.name);
    }

    for (size_t i = 0; i < kNameCount; ++i)
    {
        m_names[i]->SetString(i < names.size() ? names[i] : "");
        // The first two rows have no image here, so row 2 uses image 0 and row 5 uses image 3.
        if (i >= 2)
            m_memberImages[i - 2]->SetVisible(i < names.size());
    }
}

void CUIPartyInfo::ShowBonuses()
{
    for (CJ8UIString* line : m_lines)
        line->SetString("");
    const PartyHarmony& harmony = g_Party.harmony;
    if (harmony.value == 0)
        return;

    ShowGrade(*m_lines[0], harmony.value);
    size_t line = 1;
    for (const auto& [label, value] : BonusesOf(harmony))
        m_lines[line++]->SetString(
            fmt::format("{} {} {}", GetTableString(label), value, GetTableString(kTableTextUnit)));
}
