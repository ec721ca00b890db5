/*
 * Keeps the effects on a character in step with its buffs, visibility and weapon. Changes of buffs
 * come in through SetBuffs, OnBuffAdded and OnBuffRemoved, and kBuffLooks turns a buff's kind into
 * slots of m_pStateFX, each holding one running effect. RefreshStateFX brings the slots back in
 * line with the whole list, and MoveStateFX carries running effects along with the body. A
 * weapon's glow takes two ways: plugs on the weapon's pieces for a player, a state slot for an
 * NPC. The results of a hit are shown once and kept in no slot.
 */
#include "world/characters/HumanEntity.h"

#include "base/CodeSet.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8Joint.h"
#include "engine/character/Slots.h"
#include "engine/fx/J8FXBundle.h"
#include "engine/fx/J8FXManager.h"
#include "world/characters/CharacterHooks.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/PlayerBody.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

#include <algorithm>

namespace
{
constexpr int kNpcGlowEffect = 905;
// In the character's own space. GetNpcGlowDirection turns it with the body.
constexpr Vector3 kNpcGlowDirection{-1.6f, 0, -1};
constexpr int kShrinkEffect = 1159;
constexpr int kFriendMarkerEffect = 40002;
constexpr int kFoeMarkerEffect = 40003;

// The slot in which a kind of buff shows. A combined kind has two rows.
struct BuffLook
{
    BuffKind kind;
    StateSlot slot;
};

// Kinds and slots are many to many: RootedAndSilenced fills two slots, and Rooted can be filled by
// two kinds. Hence a slot may be stopped only after asking IsSlotNeeded, not as soon as one buff
// ends.
constexpr BuffLook kBuffLooks[] = {
    {BuffKind::Shield, StateSlot::Shield},
    {BuffKind::Halo, StateSlot::Halo},
    {BuffKind::Stunned, StateSlot::Stunned},
    {BuffKind::Frozen, StateSlot::Frozen},
    {BuffKind::Rooted, StateSlot::Rooted},
    {BuffKind::RootedAndSilenced, StateSlot::Rooted},
    {BuffKind::Confused, StateSlot::Confused},
    {BuffKind::ConfusedAndBlinded, StateSlot::Confused},
    {BuffKind::Silenced, StateSlot::Silenced},
    {BuffKind::RootedAndSilenced, StateSlot::Silenced},
    {BuffKind::Blinded, StateSlot::Blinded},
    {BuffKind::ConfusedAndBlinded, StateSlot::Blinded},
    // What these do is the server's business; here they are only shown.
    {BuffKind{11}, StateSlot{23}},
    {BuffKind{12}, StateSlot{24}},
    {BuffKind{13}, StateSlot{26}},
    {BuffKind{14}, StateSlot{27}},
    {BuffKind{15}, StateSlot{28}},
    {BuffKind{17}, StateSlot{30}},
    {BuffKind{18}, StateSlot{31}},
    {BuffKind{19}, StateSlot{32}},
    {BuffKind{20}, StateSlot{33}},
    {BuffKind{21}, StateSlot{25}},
};

// Whether any of the buffs but `leaving` shows in the slot.
bool IsSlotNeeded(StateSlot slot, std::span<const BuffEntry> buffs, const BuffEntry* leaving = nullptr)
{
    return std::any_of(buffs.begin(), buffs.end(), [&](const BuffEntry& buff) {
        const auto showsThere = [&](const BuffLook& look) {
            return look.slot == slot && look.kind == KindOf(buff);
        };
        // Buffs are told apart by table row, so every entry with the leaving buff's row is left
        // out of the count.
        return !(leaving && buff.row == leaving->row) &&
               std::any_of(std::begin(kBuffLooks), std::end(kBuffLooks), showsThere);
    });
}

constexpr int kWeaponJoint = 3;

// Their effects follow the body only when they are endless.
constexpr StateSlot kAilmentSlots[] = {StateSlot::Silenced, StateSlot::Rooted, StateSlot::Confused,
                                       StateSlot::Stunned, StateSlot::Frozen};

// The bit of a hit's result, which is also its row of the result-effect table, and the word for it.
struct ResultLook
{
    uint32_t flag;
    int textId;
    // When false, only the word is shown and the result-effect table is not asked.
    bool hasEffect = true;
};

constexpr ResultLook kResultLooks[] = {
    {0x01, 352}, {0x02, 353}, {0x04, 354}, {0x08, 355}, {0x10, 356, false}};
// ShowEffectTexts masks this flag out and ShowEffectText8 shows nothing else, so a caller can show
// it at a moment of its own.
constexpr uint32_t kLateResultFlag = 0x08;
constexpr float kResultSeconds = 1.2f;

// By AttackKind.
constexpr int kWeaponFXCodes[kAttackKindCount] = {-1, 4, 4, 2, 7, 6, 3, 5, 0, 1, 8, 9, 10, -1};
constexpr int kFlightLinkRow = 2;

// Calls `visit(index, ofPlug)` for each plug or part that is the weapon.
template <class Visit>
void ForEachWeaponPiece(AttackKind kind, Visit visit)
{
    // Gauntlets are parts of the body, not plugs, so both layers of the hands stand in for the
    // weapon.
    if (kind == AttackKind::Gauntlet)
    {
        for (const int part : {body_part::kHands, body_part::kHandsOverlay})
            visit(part, false);
        return;
    }
    visit(body_plug::kWeapon, true);
    if (kind == AttackKind::TwinBlades)
        visit(body_plug::kSecondWeapon, true);
}

// The slot's number is the key of its row, so renumbering StateSlot would pick other rows.
const CharacterStatusRow* StatusRowOf(StateSlot slot)
{
    return g_pTableMgr ? g_pTableMgr->characterStatuses.Find(static_cast<int>(slot)) : nullptr;
}
}  // namespace

bool CHumanEntity::CanShowEffects() const
{
    // One return serves two cases: the local player's effects depend on m_bVisible alone, and
    // anyone else who is not visible is refused at once.
    if (IsMyPlayer() || !m_bVisible)
        return m_bVisible;
    // Only the local player is seen in the scene of its promotion.
    const bool inScene = g_pMyPlayer && g_pMyPlayer->m_classChange.presenting;
    return !inScene && m_byGMMode != GMMode::Invisible && !IsHiddenFromMe();
}

CJ8FXBundle* CHumanEntity::StartEffect(int number, const Vector3& position) const
{
    const Vector3 direction = GetDirection();
    return g_pFXManager ? g_pFXManager->TriggerFX(number, position, &direction) : nullptr;
}

// Speeds an effect up along with a fast attacker. Below the normal attack speed the effect keeps
// its own pace.
void CHumanEntity::PaceEffect(CJ8FXBundle* effect) const
{
    if (effect && m_wAttackSpeed >= kNormalAttackSpeed)
        effect->SetPlaySpeed(GetAttackSpeed());
}

// Slots

CJ8FXBundle* CHumanEntity::GetStateFX(StateSlot slot) const
{
    const int index = static_cast<int>(slot);
    return HasIndex(m_pStateFX, index) ? m_pStateFX[index].Get() : nullptr;
}

bool CHumanEntity::MayShowStateFX(StateSlot slot) const
{
    return HasIndex(m_pStateFX, static_cast<int>(slot)) && !IsDyingOrDead() && AreEffectsOn() &&
           CanShowEffects();
}

// A running effect is left alone, which lets RefreshStateFX call this again and again without
// restarting anything. Nothing starts if the slot has no table row or the row names an anchor that
// GetStateAnchor does not know.
void CHumanEntity::StartStateFX(StateSlot slot)
{
    if (!MayShowStateFX(slot) || GetStateFX(slot))
        return;

    const CharacterStatusRow* row = StatusRowOf(slot);
    if (const auto point = row ? GetStateAnchor(StateAnchor{row->effect.anchor}) : std::nullopt)
        StateFX(slot) = StartEffect(ChooseStateEffect(slot, row->effect.number), *point);
}

// A slot that is wanted but may not be shown now, as on a dying character, is stopped and not just
// left as it was.
void CHumanEntity::SetStateFX(StateSlot slot, bool on)
{
    if (on && MayShowStateFX(slot))
        StartStateFX(slot);
    else
        StopStateFX(slot);
}

void CHumanEntity::RefreshStateFX()
{
    // The marker comes before the test below, since ShowSide itself takes the marker away when
    // effects may not show.
    if (m_iNPCType == NpcType::SideMarked)
        ShowSide();
    if (!CanShowEffects())
        return StopAllStateFX();
    // A slot with two rows is set twice, with the same answer both times, because IsSlotNeeded
    // looks at the whole slot. With only Rooted active, the row of RootedAndSilenced also finds
    // the slot needed and does not switch it off.
    for (const BuffLook& look : kBuffLooks)
        SetStateFX(look.slot, IsSlotNeeded(look.slot, m_buffs));
    if (IsNpc() && HasBuff(BuffKind::WeaponGlow))
        StartGlow();
}

void CHumanEntity::ShowSide()
{
    const bool friendly = g_pMyPlayer && GetRelationTo(*this) == Relation::Friendly;
    const int effect = !CanShowEffects() ? 0 : friendly ? kFriendMarkerEffect : kFoeMarkerEffect;
    // m_sideEffect remembers the last choice, with 0 for no marker, so the marker starts anew only
    // when the choice changes.
    if (std::exchange(m_sideEffect, effect) == effect)
        return;
    m_pSideFX.Stop();
    if (effect != 0)
        m_pSideFX = StartEffect(effect, GetPosition());
}

void CHumanEntity::StopStateFX(StateSlot slot)
{
    if (slot == StateSlot::All)
    {
        // Each slot goes through this same method, so the farewell effect of SizeThird is played
        // here too.
        for (int each = 0; each < kStateSlotCount; ++each)
            StopStateFX(static_cast<StateSlot>(each));
    }
    else if (GetStateFX(slot))
    {
        if (slot == StateSlot::SizeThird && CanShowEffects())
            StartEffect(kShrinkEffect, GetPosition());
        StateFX(slot).Stop();
    }
}

std::optional<Vector3> CHumanEntity::GetStateAnchor(StateAnchor anchor) const
{
    const auto belowWeapon = [this](float drop) -> std::optional<Vector3> {
        const Matrix44* joint = m_chr.GetJointMatrix(kWeaponJoint);
        // Without the weapon's joint the first joint is used. A model with neither gives no point,
        // and the effect is then not started or moved.
        if (!joint && !(joint = m_chr.GetJointMatrix(0)))
            return std::nullopt;
        // The joint's place is within the model, and the character's matrix takes it into the
        // world. The drop is taken off afterwards, so it goes straight down however the body is
        // turned.
        return joint->GetPos() * m_chr.GetMatrix() - Vector3{0, drop, 0};
    };
    switch (anchor)
    {
    case StateAnchor::Top: return GetTopPos();
    case StateAnchor::Middle: return GetMidPos();
    case StateAnchor::Feet: return GetPosition();
    case StateAnchor::AboveTop: return GetTopPos() + Vector3{0, 0.8f, 0};
    case StateAnchor::FarBelowJoint: return belowWeapon(2.3f);
    case StateAnchor::BelowJoint: return belowWeapon(0.3f);
    default: return std::nullopt;
    }
}

// Lets go of ailment effects that end by themselves, so that MoveStateFX leaves them where they
// began. The emptied slot also allows StartStateFX to begin the effect again.
void CHumanEntity::ForgetPassingStateFX()
{
    for (const StateSlot slot : kAilmentSlots)
    {
        if (const CJ8FXBundle* effect = GetStateFX(slot); effect && !effect->IsEndless())
            StateFX(slot) = {};
    }
}

void CHumanEntity::MoveStateFX()
{
    for (const StateSlot slot : kAilmentSlots)
    {
        // This relies on the order of StateSlot: ailments from Stunned on are held at the middle
        // of the body, those before it at the top.
        if (CJ8FXBundle* effect = GetStateFX(slot))
            effect->SetPosition(slot >= StateSlot::Stunned ? GetMidPos() : GetTopPos());
    }

    if (CJ8FXBundle* glow = GetStateFX(StateSlot::NpcWeaponGlow))
    {
        glow->SetPosition(GetPosition());
        // The direction is worked out anew each time, because the NPC may have turned since the
        // glow began.
        glow->SetRotation(Matrix44::RotationFromDirection(GetNpcGlowDirection()));
    }

    for (int index = static_cast<int>(StateSlot::FirstBuff); index < kStateSlotCount; ++index)
    {
        CJ8FXBundle* effect = m_pStateFX[index].Get();
        const CharacterStatusRow* row = effect ? StatusRowOf(static_cast<StateSlot>(index)) : nullptr;
        if (!row)
            continue;

        // What starts at the feet is then carried a little higher.
        const StateAnchor anchor{row->effect.anchor};
        if (const auto point = anchor == StateAnchor::Feet ? GetQuarterPos() : GetStateAnchor(anchor))
            effect->SetPosition(*point);
    }

    if (CJ8FXBundle* marker = m_pSideFX.Get())
        marker->SetPosition(GetPosition());
}

// Buffs

void CHumanEntity::SetBuffs(std::span<const BuffEntry> buffs)
{
    // ShowStealth leaves the local player alone, so its opacity is put back here.
    if (IsMyPlayer())
        SetAlpha(1);
    CLifeEntity::SetBuffs(buffs);

    // RefreshStateFX starts a glow but does not end one merely because its buff is gone, so that
    // is done here.
    if (!HasBuff(BuffKind::WeaponGlow))
        StopGlow();
    ShowStealth();
    RefreshStateFX();
}

void CHumanEntity::OnBuffAdded(const BuffEntry& buff)
{
    const BuffKind kind = KindOf(buff);
    if (kind == BuffKind::Stealth)
    {
        ShowStealth();
        RefreshStateFX();
    }
    if (kind == BuffKind::WeaponGlow)
        StartGlow();
    // The loop does not stop at the first match, because a combined kind has a second slot to
    // start.
    for (const BuffLook& look : kBuffLooks)
    {
        if (look.kind == kind)
            StartStateFX(look.slot);
    }
}

// The result is the same whether or not m_buffs still holds the leaving buff, as entries with its
// row are not counted. If RootedAndSilenced ends while a plain Silenced lasts, the Rooted slot
// stops and the Silenced slot goes on.
void CHumanEntity::OnBuffRemoved(const BuffEntry& buff)
{
    if (!buff.row)
        return;

    const auto glowsOn = [&buff](const BuffEntry& other) {
        return KindOf(other) == BuffKind::WeaponGlow && other.row != buff.row;
    };
    if (KindOf(buff) == BuffKind::WeaponGlow && std::ranges::none_of(m_buffs, glowsOn))
        StopGlow();
    for (const BuffLook& look : kBuffLooks)
    {
        if (look.kind == KindOf(buff) && !IsSlotNeeded(look.slot, m_buffs, &buff))
            StopStateFX(look.slot);
    }
}

// Goes by the first control flag in the buff's table row, not by its kind. Every entry must have a
// row.
bool CHumanEntity::HasBuffFlag() const
{
    return std::any_of(m_buffs.begin(), m_buffs.end(),
                       [](const BuffEntry& buff) { return buff.row->controlFlags[0] == 1; });
}

void CHumanEntity::ShowStealth()
{
    if (IsMyPlayer())
        return;

    // Three outcomes follow. A stealthy character that the local player can detect becomes a shade
    // at kStealthAlpha, one that it cannot detect is hidden, and one without stealth is solid
    // unless it is still fading. Being invisible by GM mode hides it in any case and cannot be
    // seen through.
    const bool stealthy = HasBuff(BuffKind::Stealth);
    const bool seenThrough =
        g_pMyPlayer && CanDetectHidden() && !IsOneOf(m_byGMMode, GMMode::Invisible, GMMode::Untargetable);
    const bool hidden = m_byGMMode == GMMode::Invisible || (stealthy && !seenThrough);
    SetHidden(hidden);
    // Whoever is on its way in or out goes on fading.
    if (stealthy || GetFadeState() == FadeState::Shown)
        SetAlpha(stealthy && !hidden ? kStealthAlpha : 1);
    // A shade stays one: to go on fading in would make it solid.
    if (stealthy && !IsFadingOut())
        SetFadeState(FadeState::Shown);
    if (!g_pLifeEntityMgr)
        return;

    // It sat down unseen.
    const CPlayer* player = AsPlayer();
    // A character that has just vanished must not stay the selected target.
    if (hidden && g_pLifeEntityMgr->GetTargetSID() == m_iSID)
        g_pLifeEntityMgr->SelectTarget(kNoSid);
    else if (!hidden && player && player->m_bMeditating && m_action.type != ActionType::StartMeditation)
        g_pLifeEntityMgr->SetActionOf(m_iSID, {.type = ActionType::StartMeditation});
}

// The weapon

void CHumanEntity::StartGlow()
{
    if (IsPlayer())
        return StartWeaponFX(WeaponFXSlot::Glow);
    // An NPC's running glow is kept, whereas StartWeaponFX below replaces a player's.
    if (!IsNpc() || !g_pFXManager || GetStateFX(StateSlot::NpcWeaponGlow))
        return;
    const Vector3 direction = GetNpcGlowDirection();
    StateFX(StateSlot::NpcWeaponGlow) = g_pFXManager->TriggerFX(kNpcGlowEffect, GetPosition(), &direction);
}

Vector3 CHumanEntity::GetNpcGlowDirection() const
{
    return kNpcGlowDirection.TransformNormal(Matrix44::Rotation(m_chr.GetRot()));
}

void CHumanEntity::StopGlow()
{
    if (IsPlayer())
        StopWeaponFX(WeaponFXSlot::Glow);
    else
        StopStateFX(StateSlot::NpcWeaponGlow);
}

// Gives -1 for a kind without weapon effects and for a value outside the table. Both starting and
// stopping end there, so the code is safe to use as an index afterwards.
int CHumanEntity::GetWeaponFXCode() const
{
    const int kind = static_cast<int>(m_attackKind);
    return kind >= 0 && kind < kAttackKindCount ? kWeaponFXCodes[kind] : -1;
}

void CHumanEntity::StartWeaponFX(WeaponFXSlot slot)
{
    const int code = GetWeaponFXCode();
    if (code < 0 || !g_pTableMgr || !g_pFXManager)
        return;
    // The row is chosen by slot and the entry within it by weapon: a flight effect reads row 2,
    // any other row 0.
    const FxLinkRow* link = g_pTableMgr->fxLinks.Find(slot == WeaponFXSlot::Flight ? kFlightLinkRow : 0);
    const FXTableRow* effect = link ? g_pFXManager->FindRow(link->effects[code]) : nullptr;
    if (!effect)
        return;

    // The old plugs go first, so that starting twice does not leave two sets on the weapon.
    StopWeaponFX(slot);
    ForEachWeaponPiece(m_attackKind, [&](int index, bool ofPlug) {
        m_chr.AddFXPlugsByName({index, {&effect->file, 1}, ofPlug, static_cast<int>(slot)});
    });
}

// The pieces are found from the present m_attackKind. An effect must therefore be stopped before
// the kind changes, or the search goes to the new weapon's pieces and the old ones keep their
// plugs.
void CHumanEntity::StopWeaponFX(WeaponFXSlot slot)
{
    if (GetWeaponFXCode() < 0)
        return;
    ForEachWeaponPiece(m_attackKind, [&](int index, bool ofPlug) {
        m_chr.RemovePartFXPlug(index, ofPlug, static_cast<int>(slot));
    });
}

// The results of a hit

void CHumanEntity::ShowEffectTexts(uint32_t flags)
{
    // Flags 0x0B show the results 0x01 and 0x02 here, and leave 0x08 to ShowEffectText8.
    ShowResultOf(flags & ~kLateResultFlag);
}

void CHumanEntity::ShowEffectText8(uint32_t flags)
{
    ShowResultOf(flags & kLateResultFlag);
}

void CHumanEntity::ShowResultOf(uint32_t flags)
{
    if (!g_pMyPlayer || m_byGMMode == GMMode::Invisible)
        return;

    for (const ResultLook& look : kResultLooks)
    {
        if ((flags & look.flag) == 0)
            continue;
        if (look.hasEffect)
        {
            // Flag 0x04, for example, reads row 4 and is followed by text 354.
            const ResultEffectRow* row = g_pTableMgr->resultEffects.Find(static_cast<int32_t>(look.flag));
            if (!row)
                return;
            StartEffect(row->effect.number, GetBodyPos(static_cast<BodyPoint>(row->effect.anchor)));
        }
        m_resultLabel.Show(GetUIString(look.textId), kResultSeconds);
    }
}
