// What the plate shows. Where it shows it is in UISelectEntityLayout.cpp.
#include "world/overhead/UISelectEntity.h"

#include "base/CodePage.h"
#include "base/Log.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "engine/core/Device.h"
#include "platform/gfx/Device.h"
#include "ui/ChildBinder.h"
#include "world/Conversation.h"
#include "world/CurrentZone.h"
#include "world/MunpaDataMgr.h"
#include "world/OwnPet.h"
#include "world/creatures/CompanionMgr.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetMgr.h"
#include "world/overhead/OverheadTemplates.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

#include <algorithm>

namespace
{
constexpr std::string_view kClassName = "CUISelectEntity";
constexpr int kPlateLayer = 9;
constexpr int kTitledPlateLayer = 8;

constexpr Color kFirstColour = 0xFFA0F4E8;
constexpr Color kHostileColour = 0xFFFF0000;
constexpr Color kFriendlyColour = 0xFF00FF00;
constexpr Color kObjectColour = 0xFFFFFF00;
constexpr Color kFirstSideColour = 0xFF68B4F8;
constexpr Color kSecondSideColour = 0xFFF7941D;

constexpr int kNoSide = 0;
constexpr int kFirstSide = 1;
constexpr int kSecondSide = 2;
constexpr int kFirstSideText = 338;
constexpr int kSecondSideText = 339;

constexpr int kNotMine = -1;
constexpr int kMainPetSlot = 1;
constexpr int kSecondPetSlot = 2;
constexpr int kSecondPetSuffix = 525;

constexpr int kCakeBit = 1;
constexpr int kHaksamoBit = 2;
constexpr size_t kLongestMasterName = 61;

std::string Bracketed(std::string_view text)
{
    return fmt::format("[{}]", text);
}

// Nothing for whoever is shown in plain white.
std::optional<Relation> RelationTo(const CLifeEntity& owner)
{
    // The safe zone is judged by where the local player stands, not by where the owner does.
    if (!g_pMyPlayer || owner.GetLevel() == 0 || IsInSafeZone(g_pMyPlayer->GetPosition()))
        return {};
    return GetRelationTo(owner);
}

int PetSlotOf(const CLifeEntity& pet)
{
    return g_pPetMgr ? g_pPetMgr->SlotOf(pet.GetSID()) : kNotMine;
}

// Called each frame, so it touches the bar only where a number differs. The range goes first, so
// that the value is set against the new maximum.
void Follow(J8UIProgress& bar, int value, int maximum)
{
    if (bar.GetMaximum() != maximum)
        bar.SetRange(0, maximum);
    if (bar.GetValue() != value)
        bar.SetValues(value);
}

bool ArePlatesSuppressed()
{
    return g_bFullScreenTalk || (g_pMyPlayer && g_pMyPlayer->m_classChange.presenting);
}
}  // namespace

UIPtr<CUISelectEntity> CUISelectEntity::Create()
{
    return CreateOverhead<CUISelectEntity>(g_UISEntityResManager, "UI\\SelectEntity.uif", kPlateLayer);
}

CUISelectEntity::CUISelectEntity()
{
    // A click on a name is meant for the world behind it.
    SetEnabled(false);
}

CUISelectEntity::~CUISelectEntity() = default;

bool CUISelectEntity::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    BindChildren(ChildBinder(*this, kClassName));
    return true;
}

void CUISelectEntity::CopyTo(CJ8UIBase& target) const
{
    CJ8UIBase::CopyTo(target);
    // The copy needs pointers to its own children. Binding them also resets its record of shown
    // bars and its list of shown parts.
    if (auto* plate = dynamic_cast<CUISelectEntity*>(&target))
        plate->BindChildren(ChildBinder(*plate, kClassName).Optional());
}

void CUISelectEntity::BindChildren(const ChildBinder& bind)
{
    m_pTitleText = bind.Text("Text_0").Caption("").Hide();
    m_pNameText = bind.Text("Text_1").Caption("");
    m_pGuildText = bind.Text("Text_2").Caption("").Hide();
    m_pTitleText->SetColor(kFirstColour);
    m_pNameText->SetColor(kFirstColour);
    m_pGuildText->SetColor(kFirstSideColour);

    m_pFlagArea = bind.Control("Area_Flag").Hide();
    m_pHPBack = bind.Control("Image_HP_BG").Hide();
    m_pCakeMark = bind.Control("Image_Cake").Hide();
    m_pHaksamoMark = bind.Control("Image_Haksamo").Hide();
    m_pHPBar = bind.Progress("ProgressBar_HP").Hide();
    m_pPetBack = bind.Control("Image_Pet_BG").Hide();
    m_pMPBar = bind.Progress("ProgressBar_MP").Hide();
    m_pPKMark = bind.Optional().Control("Image_PK").Hide();
    m_pAutoHunting = bind.Optional().Control("AutoHunting").Hide();

    // The bars have just been hidden, and ApplyBars acts only on a change; a record that still
    // named them would keep them from being shown again.
    m_shownBars = Bars::None;
    m_hiddenLag = {};
    // Comes last, because the list has to match the visibility that the Hide calls above have
    // left.
    ListShownParts();
}

// Names

void CUISelectEntity::SetName(const CLifeEntity* character, std::string_view name)
{
    // A repeated name costs nothing, but it also skips the colour: where only the relation has
    // changed, ColourBySide must be called.
    if (!character || name == m_pNameText->GetString())
        return;

    m_pCharacter = character;
    m_pNameText->SetString(name);
    Relayout();
    ColourBySide(*character);

    if (character->HasCamp())
        ShowHPOf(*character);
    // Binding the character can change BarOwner's answer, so the bars are settled again.
    ApplyBars();
}

void CUISelectEntity::ColourBySide(const CLifeEntity& character)
{
    const bool isMe = g_pMyPlayer && character.GetSID() == g_pMyPlayer->GetSID();
    std::optional<Relation> relation = isMe || character.IsNpc() ? std::nullopt : RelationTo(character);
    // In an ordinary zone a friend is not shown in green: as Neutral the name comes out white, or
    // red if the owner is in a PK camp.
    if (relation == Relation::Friendly && IsCurrentZoneOfType(ZoneType::Ordinary))
        relation = Relation::Neutral;
    SetNameColour(relation ? ColourByCamp(character, *relation) : kWhite);
}

void CUISelectEntity::SetOwner(const CLifeEntity* pet, std::string_view name)
{
    // Null, or an entity that is no CPet, unbinds the former pet and leaves the name as it was.
    m_pPet = dynamic_cast<const CPet*>(pet);
    if (!m_pPet)
        return;

    const int slot = PetSlotOf(*pet);
    if (slot == kMainPetSlot)
        m_pMPBar->SetRange(0, OwnPet::kFullCare);
    // Any slot but kNotMine makes the pet the player's own, whose name stays white. Only the
    // second slot adds the suffix, which tells the two apart.
    if (slot == kSecondPetSlot)
        NameCreature(*pet, std::string(name) + GetUIString(kSecondPetSuffix), true);
    else
        NameCreature(*pet, name, slot != kNotMine);
}

void CUISelectEntity::SetCompanionOwner(const CLifeEntity* companion, std::string_view name)
{
    if (companion)
        NameCreature(*companion, name, g_pCompanionMgr && g_pCompanionMgr->IsMine(companion->GetSID()));
}

void CUISelectEntity::NameCreature(const CLifeEntity& creature, std::string_view name, bool mine)
{
    // There is no early return for an unchanged name as in SetName, because SetMasterName leaves
    // the layout of its line to this call.
    m_pNameText->SetString(name);
    Relayout();

    std::optional<Relation> relation = mine ? std::nullopt : RelationTo(creature);
    // Keeps kObjectColour off pets and companions: a neutral one is white.
    if (relation == Relation::NeutralObject)
        relation = Relation::Neutral;
    const Color colour = relation ? ColourByCamp(creature, *relation) : kWhite;
    SetNameColour(colour);
    if (m_pOwnerText)
        m_pOwnerText->SetColor(colour);

    ShowHPOf(creature);
    ApplyBars();
}

// Also shows or hides the PK mark.
Color CUISelectEntity::ColourByCamp(const CLifeEntity& owner, Relation relation)
{
    // A PK camp outweighs the relation, so even a friendly killer is red. The mark is set either
    // way, so that it also goes when the owner leaves that camp.
    const bool killer = IsPKCamp(owner.m_iCamp);
    SetPKMark(killer);
    switch (killer ? Relation::Hostile : relation)
    {
    case Relation::Hostile: return kHostileColour;
    case Relation::Friendly: return kFriendlyColour;
    case Relation::NeutralObject: return kObjectColour;
    default: return kWhite;
    }
}

void CUISelectEntity::SetMasterName(std::string_view name)
{
    // A plate without an owner line is not given one just to hold nothing; a line that exists is
    // emptied and kept.
    if (!m_pOwnerText && name.empty())
        return;

    if (!m_pOwnerText)
    {
        m_pOwnerText = &CreateCopyAs<CJ8UIString>(*m_pNameText);
        // Render and Tick go by the list of shown parts, so the new line would not be drawn
        // without this.
        ListShownParts();
    }
    // Cut before the brackets are added, so that a long name cannot cost the closing one.
    m_pOwnerText->SetString(name.empty() ? "" : Bracketed(cp949::Cut(name, kLongestMasterName)));
}

void CUISelectEntity::RenameMaster(std::string_view oldName, std::string_view newName)
{
    std::string text = m_pOwnerText ? m_pOwnerText->GetString() : "";
    const size_t at = text.find(oldName);
    // The name is searched for within the line because brackets surround it: "[Fox]" becomes
    // "[Wolf]". An empty old name would be found at position 0 and put the new one before the
    // bracket, so it is refused.
    if (text.empty() || oldName.empty() || at == std::string::npos)
        return;
    m_pOwnerText->SetString(text.replace(at, oldName.size(), newName));
    Relayout();
}

void CUISelectEntity::SetNameColour(Color colour)
{
    m_pNameText->SetColor(colour);
}

void CUISelectEntity::SetTitle(std::string_view title)
{
    // Comes before the comparison, so that even an empty or unchanged title puts the plate on this
    // layer.
    SetLayer(kTitledPlateLayer);
    if (title == m_pTitleText->GetString())
        return;

    m_pTitleText->SetString(title);
    ShowPart(*m_pTitleText, !title.empty());
    Relayout();
}

void CUISelectEntity::SetTitleColour(Color colour)
{
    m_pTitleText->SetColor(colour);
}

// The guild line

bool CUISelectEntity::HasGuildLine() const
{
    return m_pGuildText->IsVisible();
}

void CUISelectEntity::SetFaction(int side)
{
    // Forgetting the guild hides the line, which is all that kNoSide needs. It also keeps
    // FollowGuild, called from Tick, from writing a guild's name over the faction's.
    SetMunpa(kNoGuild, false);
    if (side == kNoSide)
        return;

    m_pGuildText->SetColor(side == kFirstSide ? kFirstSideColour : kSecondSideColour);
    if (const std::string& name = GetTableString(side == kFirstSide ? kFirstSideText : kSecondSideText);
        !name.empty())
        m_strGuild = Bracketed(name);
    ShowGuildLine();
}

void CUISelectEntity::SetMunpa(int guildId, bool force)
{
    // Setting the same guild again keeps its emblem and text. kNoGuild is reset even when
    // repeated, since SetFaction may have filled the line while no guild was set.
    if (std::exchange(m_guildId, guildId) != guildId || guildId == kNoGuild)
    {
        m_bEmblem = false;
        m_changesSeen.reset();
        HideGuildLine();
    }
    FollowGuild(force);
}

void CUISelectEntity::FollowGuild(bool force)
{
    if (m_guildId == kNoGuild)
        return;

    ShowPart(*m_pGuildText, true);
    const MunpaMark* mark = g_pMunpaDataMgr ? g_pMunpaDataMgr->FindMunpaMark(m_guildId) : nullptr;
    // After a reset m_changesSeen is empty and equals no count, so a new guild's mark is taken up
    // even if its count is 0. From then on, the frames in which nothing changed end here.
    if (!mark || (!force && m_changesSeen == mark->changes))
        return;

    m_changesSeen = mark->changes;
    m_bEmblem = m_emblem.Set(mark->byMark);
    // A mark of neither side gets the first side's colour, whereas SetFaction gives the second
    // side's to whatever is not the first.
    m_pGuildText->SetColor(mark->byFaction == kSecondSide ? kSecondSideColour : kFirstSideColour);
    m_strGuild = Bracketed(mark->strName);
    ShowGuildLine();
}

void CUISelectEntity::ShowGuildLine()
{
    m_pGuildText->SetString(m_strGuild);
    ShowPart(*m_pGuildText, true);
    Relayout();
}

void CUISelectEntity::HideGuildLine()
{
    m_pGuildText->SetString("");
    ShowPart(*m_pGuildText, false);
}

gfx::Texture* CUISelectEntity::GetEmblemTexture()
{
    gfx::Texture* texture = m_emblem.Texture();
    // Without a device a null texture is expected, so it is logged only when there is one.
    if (!texture && g_pD3DDevice)
        WriteLog("CUISelectEntity 초기화 실패.");
    return texture;
}

// Marks

void CUISelectEntity::SetMarks(int markCode)
{
    // A code with an unknown bit is dropped whole: 3 asks for both marks, while 4 or 5 changes
    // nothing.
    if (markCode == m_markCode || (markCode & ~(kCakeBit | kHaksamoBit)))
        return;

    m_markCode = markCode;
    ApplyMarks();
}

void CUISelectEntity::SetPKMark(bool show)
{
    // A layout without this mark has only a stand-in, which must not crowd the other marks out.
    ShowPart(*m_pPKMark, show && m_pPKMark->GetParent());
    ApplyMarks();
}

void CUISelectEntity::ApplyMarks()
{
    // The PK mark displaces the other two. Their code is kept, so they return when it goes.
    const int shown = m_pPKMark->IsVisible() ? 0 : m_markCode;
    ShowPart(*m_pCakeMark, shown & kCakeBit);
    ShowPart(*m_pHaksamoMark, shown & kHaksamoBit);
    LayOutMarks();
}

void CUISelectEntity::ShowAutoHunting(bool show)
{
    ShowPart(*m_pAutoHunting, show);
}

// Bars

void CUISelectEntity::ShowBars(MarkMode mode)
{
    m_bShowBars = mode != MarkMode::Hover;
    ApplyBars();
}

// Null means no bars. A character counts only as an NPC with a camp, so a player's has none;
// otherwise a pet counts while it has its own form.
const CLifeEntity* CUISelectEntity::BarOwner() const
{
    if (!m_bShowBars)
        return nullptr;
    if (m_pCharacter && m_pCharacter->IsNpc() && m_pCharacter->HasCamp())
        return m_pCharacter;
    return m_pPet && m_pPet->HasOwnForm() ? m_pPet : nullptr;
}

void CUISelectEntity::ApplyBars()
{
    const CLifeEntity* owner = BarOwner();
    // The gauge belongs to the player's own main pet alone. It brings a background for both bars,
    // which is why the plain HP one is shown only without it.
    const bool withGauge = owner && owner == m_pPet && PetSlotOf(*owner) == kMainPetSlot;
    const Bars bars = withGauge ? Bars::HPAndGauge : owner ? Bars::HP : Bars::None;
    if (std::exchange(m_shownBars, bars) == bars)
        return;

    ShowPart(*m_pHPBar, bars != Bars::None);
    ShowPart(*m_pHPBack, bars == Bars::HP);
    ShowPart(*m_pMPBar, withGauge);
    ShowPart(*m_pPetBack, withGauge);
}

void CUISelectEntity::ShowHPOf(const CLifeEntity& owner)
{
    if (owner.IsNpc() || owner.IsCreature())
    {
        // Without a table row the bar keeps both its range and its value. For owners that are
        // neither NPC nor creature only the value is set here, and the range is left to SetHP.
        if (owner.IsNpc() ? !owner.GetNpcRow() : !PetTable::Find(owner.GetTID()))
            return;
        m_pHPBar->SetRange(0, owner.GetMaxHP());
    }
    SetHPValue(owner.GetHP());
}

// Sets the upper end of the bar only; the current value goes through SetHPValue.
void CUISelectEntity::SetHP(int maximum)
{
    m_pHPBar->SetRange(0, static_cast<uint32_t>(maximum));
}

void CUISelectEntity::SetHPValue(int value)
{
    m_pHPBar->SetValues(value);
}

// Each frame

void CUISelectEntity::Tick()
{
    // A hidden plate does no work. A guild mark that changes meanwhile is noticed at the first
    // tick after the plate is shown, as the count seen is still the old one.
    if (!IsVisible())
        return;

    FollowGuild(false);
    if (const CLifeEntity* owner = BarOwner())
        Follow(*m_pHPBar, owner->GetHP(), owner->GetMaxHP());
    // The value comes from the player's pet item and not from m_pPet; the two belong together
    // because this state is reached only for the pet in the main slot.
    if (m_shownBars == Bars::HPAndGauge && g_pMyPlayer)
        Follow(*m_pMPBar, OwnPet::LoyaltyOf(g_pMyPlayer->GetPetItem()), OwnPet::kFullCare);

    for (CJ8UIBase* part : m_shownParts)
        part->Tick();
}

void CUISelectEntity::Render()
{
    // Suppression stops the drawing only. Tick goes on, so bars and guild line are current when
    // the plates return.
    if (!IsVisible() || ArePlatesSuppressed())
        return;

    const UIDrawState state;
    // The emblem is no child, so it is drawn by hand, beneath the parts. The flag area is hidden
    // and does not move with the plate; the lag makes up for that: left at (100, 50) while the
    // plate went 5 to the right, it gives (105, 50).
    if (m_bEmblem)
        m_emblem.Draw(
            Rect::At(m_pFlagArea->GetPos() + m_hiddenLag, {GuildEmblem::kSize, GuildEmblem::kSize}));
    for (CJ8UIBase* part : m_shownParts)
        RenderChild(*part);
}
