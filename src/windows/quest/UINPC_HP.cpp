/*
 * Fills and lays out the plate of the selected target: name, level, health, harmony images, share
 * bars and a strip of status effects. For a new target SetTargetKind comes before the setters,
 * since it resets the level image, the health text and the strip and decides which parts this kind
 * has. Tick then reads health and effects from the targeted entity itself, so their changes need
 * no call. The height depends on which parts are visible, and RelayoutAll works it out from the
 * top down, so it has to run after a part is shown or hidden.
 */
#include "windows/quest/UINPC_HP.h"

#include "base/Changed.h"
#include "base/Clock.h"
#include "data/Texts.h"
#include "settings/OptionMgr.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIManager.h"
#include "windows/character/UICharacterStatus2.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int kCaptionWidth = 43;  // left of the share bar and of the status effects
constexpr int kLineHeight = 17;
constexpr int kShareLineHeight = 19;
constexpr int kShareTop = 5;
constexpr int kShareBottom = 15;
constexpr int kShareWidth = 170;

constexpr int kStatesPerRow = 11;
constexpr int kStateRowHeight = 15;
constexpr int kMaxStateRows = 6;

constexpr int kNearLevels = 10;
constexpr int kLevelsPerTier = 100;
// Indexed by level / 100, so three colours cover levels 0 to 299. Raising kUnknownLevel above 300
// needs another colour here.
constexpr Color kTierColours[] = {0xFFFFFF00, 0xFFFF00FF, 0xFF32FF00};

constexpr float kPulseSpeed = 300;
constexpr int kPulseLength = 71;
constexpr Color kPulseColour = 0xFFFF0000;

constexpr int32_t kTextPKExperience = 32;
constexpr int32_t kTextStates = 33;
constexpr int32_t kTextShares = 606;
constexpr int32_t kTableTextFirstRelativeLevel = 708;

// Rows of background behind the effects. Compact gives one row, or two from 12 effects on.
// Otherwise it rounds up, so 11 effects take 1 row, 12 take 2 and 23 take 3; beyond 66 it returns
// 0 and the background has no height.
int StripRows(int count, bool compact)
{
    if (compact)
        return count > kStatesPerRow ? 2 : 1;
    const int rows = (count + kStatesPerRow - 1) / kStatesPerRow;
    return rows <= kMaxStateRows ? rows : 0;
}
}  // namespace

bool CUINPC_HP::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUINPC_HP");
    m_levelImages = bind.Images<kLevelColours.size()>("Image_Level_%d").Hide();
    m_harmony = bind.Images<7>("Image_Harmony_%d").Hide();
    m_hpBar = bind.Progress("Progress_HP");
    m_name = bind.Text("Text_Name");
    m_level = bind.Text("Text_Level");
    m_hpText = bind.Text("Text_HP");
    m_showsValues = g_pOptionMgr->uiValueView;

    m_relativeLevels = bind.Images<3>("Image_honor_%d").Hide();
    // The three tooltips have consecutive ids, in the order of the images: 708, 709, 710.
    int32_t tooltip = kTableTextFirstRelativeLevel;
    for (CJ8UIImage* image : m_relativeLevels)
        image->SetTooltipText(GetTableString(tooltip++));

    m_pkLine = bind.Image("Image_PKExp").Hide();
    bind.Text("Text_PKExp").Hide();
    bind.Text("uitext_0").Caption(GetUIString(kTextPKExperience))->SetParent(m_pkLine);

    m_shares = bind.Images<3>("Image_wwf_%d").Hide();
    m_shareFrame = bind.Image("Image_wwf_bg").Hide();
    bind.Text("Text_wwf_title").Caption(GetUIString(kTextShares))->SetParent(m_shareFrame);

    m_stripTop = bind.Image("Image_Static_0").Hide();
    m_stripMiddle = bind.Image("Image_Static_1").Hide();
    m_stripBottom = bind.Image("Image_Static_2").Hide();
    m_stripCaption = bind.Text("uitext_1").Caption(GetUIString(kTextStates));
    m_stripCaption->SetParent(m_stripTop);
    CreateStrip();
    return true;
}

void CUINPC_HP::CreateStrip()
{
    m_strip = &CreateChild<CUICharacterStatus2>();
    m_strip->InitWithMode(this, CUICharacterStatus2::Mode::Target);
    m_strip->LoadFromFile(CUICharacterStatus2::kLayoutFile);
    m_strip->SetVisible(false);
}

// Hiding also clears what belongs to this target, or its share bars would still be there for the
// next one. It needs Load to have run, which creates m_strip.
void CUINPC_HP::SetVisible(bool visible)
{
    if (!visible)
    {
        m_strip->Show({});
        g_pUIHandler->HideExisting<CUIPartyMenuTarget>();
        HideShareBars();
    }
    CJ8UIBase::SetVisible(visible);
}

void CUINPC_HP::SetTargetKind(EntityKind kind, NpcType type)
{
    // Has to be set before IsPlayerTarget is asked below.
    m_kind = kind;
    m_type = type;
    m_hpText->SetVisible(false);
    m_strip->Show({});
    ShowStrip(false);
    SetLevelImage(0);
    g_pUIHandler->HideExisting<CUIPartyMenuTarget>();  // it was opened for another

    // A player's plate has neither bar nor health text, and a kind that is not a player, an NPC or
    // a pet closes the plate.
    if (IsPlayerTarget())
        m_hpBar->SetVisible(false);
    else if (kind == EntityKind::Npc || kind == EntityKind::Pet)
    {
        m_hpBar->SetVisible(true);
        m_hpText->SetVisible(g_pOptionMgr->uiValueView &&
                             (type != NpcType::SecretHealth || g_pMyPlayer->m_bGM));
    }
    else
        return SetVisible(false);
    RefreshStatusStrip();
}

void CUINPC_HP::SetName(const std::string& name)
{
    m_name->SetString(name);
}

void CUINPC_HP::RenameShown(const std::string& oldName, const std::string& newName)
{
    if (m_name->GetString() == oldName)
        SetName(newName);
}

void CUINPC_HP::SetLevel(int level, bool isPlayer)
{
    for (CJ8UIImage* image : m_relativeLevels)
        image->SetVisible(false);

    if (isPlayer)
    {
        // Counted from the own level, so a positive lead means a weaker player. At level 50, a
        // player of 39 gets image 2, those of 40 to 60 image 1, and one of 61 image 0.
        const int64_t lead = int64_t{g_pMyPlayer->GetLevel()} - level;
        m_relativeLevels[lead > kNearLevels ? 2 : lead >= -kNearLevels ? 1 : 0]->SetVisible(true);
        m_level->SetString("");
    }
    else if (level < 0 || level >= kUnknownLevel)
        m_level->SetString("?");
    else
    {
        // Shows only the last two digits and leaves the hundreds to the colour: level 137 is 37 in
        // the second colour.
        m_level->SetNumber(level % kLevelsPerTier);
        m_level->SetColor(kTierColours[level / kLevelsPerTier]);
    }
}

void CUINPC_HP::SetLevelImage(Color colour)
{
    for (size_t i = 0; i < m_levelImages.size(); ++i)
        m_levelImages[i]->SetVisible(kLevelColours[i] == colour);
}

void CUINPC_HP::SetHP(int current, int maximum)
{
    // A maximum of 0 would leave the bar an empty range, so it gets 0 to 1 with the value 0. The
    // text still shows the numbers as given.
    m_hpBar->SetRange(0, std::max(maximum, 1));
    m_hpBar->SetValues(maximum > 0 ? current : 0, 0, 0, 0);
    m_hpBar->UpdateBar();
    m_hpText->SetString(fmt::format("{} / {}", current, maximum));
}

void CUINPC_HP::ShowHPText(bool show)
{
    if (!IsPlayerTarget())
        m_hpText->SetVisible(show && m_type != NpcType::SecretHealth);
}

void CUINPC_HP::SetHonor(int count)
{
    // Fills from the first image on: 3 shows images 0 to 2, 0 or less shows none, and more than 7
    // shows all seven.
    for (CJ8UIImage* image : m_harmony)
        image->SetVisible(count-- > 0);
}

void CUINPC_HP::SetShareBars(uint16_t first, uint16_t second, uint16_t third)
{
    const int values[] = {first, second, third};
    const int sum = first + second + third;
    // Nothing to divide by; bars already shown stay as they are.
    if (sum == 0)
        return;

    m_shareFrame->SetVisible(true);
    // The frame counts in the layout only once it is visible, and its position read below is right
    // only after this.
    RelayoutAll();
    Point corner = m_shareFrame->GetPos() + Point{kCaptionWidth, kShareTop};
    for (size_t i = 0; i < m_shares.size(); ++i)
    {
        // Rounds down twice, so the bars can end short of the full width: shares of 1, 1 and 2 are
        // 25, 25 and 50 percent, or 42, 42 and 85 of the 170 pixels.
        const int percent = values[i] * 100 / sum;
        const int width = percent * kShareWidth / 100;
        m_shares[i]->SetRegion(Rect::At(corner, {width, kShareBottom - kShareTop}));
        m_shares[i]->SetVisible(values[i] > 0);
        corner.x += width;
    }
}

// Does not lay out again; the plate shrinks at the next RelayoutAll, which Tick reaches through
// RefreshStatusStrip.
void CUINPC_HP::HideShareBars()
{
    for (CJ8UIImage* share : m_shares)
        share->SetVisible(false);
    m_shareFrame->SetVisible(false);
}

// The strip keeps its own compact state for the effects, while m_compact sizes the background, so
// both must be switched together.
void CUINPC_HP::ToggleLayout()
{
    m_compact = !m_compact;
    m_strip->ToggleCompact();
    RelayoutAll();
}

void CUINPC_HP::ShowStrip(bool show)
{
    m_strip->SetVisible(show);
    m_stripTop->SetVisible(show);
}

void CUINPC_HP::RefreshStatusStrip()
{
    // Without a manager or a target the strip gets an empty list and disappears.
    const CLifeEntity* target = g_pLifeEntityMgr ? FindEntity(g_pLifeEntityMgr->GetTargetSID()) : nullptr;
    m_stateCount =
        m_strip->Show(target ? std::span<const BuffEntry>(target->m_buffs) : std::span<const BuffEntry>());
    ShowStrip(m_stateCount > 0);
    RelayoutAll();
}

// Stretches the middle image behind the rows and puts the bottom one under it, both measured from
// the top image, which must already be in place.
void CUINPC_HP::SetStripRows(int count, bool show)
{
    const int height = kStateRowHeight * StripRows(count, m_compact);
    const Point corner = m_stripTop->GetPos();
    m_stripMiddle->SetRegion(Rect::At(corner, {m_stripTop->GetWidth(), height}));
    m_stripMiddle->SetVisible(show);
    m_stripBottom->SetPos(corner.x, corner.y + height);
    m_stripBottom->SetVisible(show);
    m_stripCaption->SetSize(m_stripCaption->GetWidth(), height);
}

// The PK line's position anchors the stack even while that line is hidden. corner is where the
// next part goes and bottom where the plate ends, and they advance separately: with share bars, 12
// effects and no PK line, the strip starts 19 below the anchor and the plate ends 17 + 2 * 17 = 51
// below it.
void CUINPC_HP::RelayoutAll()
{
    Point corner = m_pkLine->GetPos();
    if (m_pkLine->IsVisible())
        corner.y += kLineHeight;
    int bottom = corner.y;
    m_shareFrame->SetPos(corner);
    if (m_shareFrame->IsVisible())
    {
        corner.y += kShareLineHeight;
        bottom += kLineHeight;
    }
    m_stripTop->SetPos(corner);
    if (m_stripTop->IsVisible())
        bottom += kLineHeight * (m_stateCount / kStatesPerRow + 1);

    SetSize(GetWidth(), bottom - GetPos().y);
    SetStripRows(m_stateCount, m_stripTop->IsVisible());
    m_strip->SetPos(corner + Point{kCaptionWidth, 1});
}

void CUINPC_HP::OpenPartyMenu() const
{
    CUIPartyMenuTarget& menu = *g_pUIHandler->GetUIPartyMenuTarget();
    menu.SetPos(GetRegion().right, GetRegion().Center().y);
    menu.SetVisible(true);
}

MouseResult CUINPC_HP::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    if ((flags & mouse::kRightRelease) && IsPlayerTarget() && IsIn(point))
        OpenPartyMenu();
    return CJ8UIBase::MouseProc(flags, point, previous);
}

// The left and right edges of each harmony image brighten in turn.
void CUINPC_HP::Pulse()
{
    // One sweep takes 71 / 300, about a quarter of a second, in which the left alpha falls from
    // 255 to 185 and the right one rises from 185 to 255. The phase then swaps the sides, so the
    // next sweep begins with the values where the last ended and nothing jumps.
    m_pulse += g_fFrameTime * kPulseSpeed;
    if (m_pulse >= kPulseLength)
    {
        m_pulse = 0;
        m_pulsePhase = !m_pulsePhase;
    }

    const auto step = static_cast<uint32_t>(m_pulse);
    Color left = WithAlpha(kPulseColour, 255 - step);
    Color right = WithAlpha(kPulseColour, 256 - kPulseLength + step);
    if (m_pulsePhase)
        std::swap(left, right);
    for (CJ8UIImage* image : m_harmony)
        image->SetCornerColors({left, right, right, left});
}

void CUINPC_HP::Tick()
{
    if (!IsVisible())
        return;

    // With the setting on, the text is touched only when the setting changes. With it off, this
    // runs at each tick, to show the text just while the pointer is over the bar.
    if (Changed(m_showsValues, g_pOptionMgr->uiValueView) || !m_showsValues)
        ShowHPText(m_showsValues || m_hpBar->IsIn(g_pJ8UIManager->GetPointer()));
    FollowPet();
    if (const CLifeEntity* target = FindEntity(g_pLifeEntityMgr->GetTargetSID());
        target && (m_hpBar->GetValue() != target->GetHP() || m_hpBar->GetMaximum() != target->GetMaxHP()))
        SetHP(target->GetHP(), target->GetMaxHP());
    RefreshStatusStrip();
    // The harmony images fill from index 0, so the first one tells whether any is shown.
    if (m_harmony[0]->IsVisible())
        Pulse();
    CJ8UIBase::Tick();
}
