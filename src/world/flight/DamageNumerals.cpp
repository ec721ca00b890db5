/*
 * Keeps the numerals that float over one owner. Show adds one for the hit points lost or for the
 * damage word, Tick ages them and drops those that are done, and Draw stacks them over the owner's
 * present x and z. Pets differ in limit, base height and time of removal.
 */
#include "world/flight/DamageNumerals.h"

#include "world/characters/LifeEntity.h"

namespace
{
constexpr float kLineHeight = 0.75f;

// Pets do not follow the tuning file in these.
constexpr size_t kMaxPerPet = 5;
constexpr float kPetBaseHeight = 0.43f;

DamageFont FontOf(const CLifeEntity& owner)
{
    if (owner.IsCreature() || IsCreatureSid(owner.GetSID()))
        return DamageFont::Pet;
    return IsNpcSid(owner.GetSID()) ? DamageFont::Npc : DamageFont::Player;
}
}  // namespace

void DamageNumerals::Show(const CLifeEntity& owner, int style)
{
    const int lost = ToInt(static_cast<double>(owner.m_iShownHP) - owner.GetHP());
    if (lost < 1 && owner.m_iDamageWord == CLifeEntity::kNoDamageWord)
        return;

    const size_t limit =
        owner.IsCreature() ? kMaxPerPet : ToInt<uint32_t>(DamageFonts::Shared().Tuning().maxPerCharacter);
    // Makes room before the new one is added, so the count is within the limit after Show; a limit
    // of 0 drops nothing.
    while (limit > 0 && m_numerals.size() >= limit)
        m_numerals.erase(m_numerals.begin());

    m_numerals.emplace_back(CDamageNumeral::Content{.value = lost,
                                                    .text = owner.m_iDamageWord,
                                                    .style = style,
                                                    .critical = owner.GetHitStyle(),
                                                    .font = FontOf(owner),
                                                    .height = owner.GetTopPos().y});
}

void DamageNumerals::Tick(const CLifeEntity& owner)
{
    for (CDamageNumeral& numeral : m_numerals)
    {
        // A pet's numerals take the present hit style at each tick; for others it stays as it was
        // at Show.
        if (owner.IsCreature())
            numeral.SetCritical(owner.GetHitStyle());
        numeral.Tick();
    }
    std::erase_if(m_numerals, [&](const CDamageNumeral& numeral) {
        return owner.IsCreature() ? numeral.IsGone() : numeral.IsFinished();
    });
}

void DamageNumerals::Draw(const CLifeEntity& owner) const
{
    if (m_numerals.empty())
        return;

    const Vector3 top = owner.GetTopPos();
    // Counted down to the newest, so three numerals stand 2.25, 1.5 and 0.75 above the base, and
    // the loss of the oldest moves none of the others.
    auto line = static_cast<float>(m_numerals.size());
    for (const CDamageNumeral& numeral : m_numerals)
    {
        const float base = owner.IsCreature() ? kPetBaseHeight : numeral.GetBaseHeight();
        numeral.Draw(top.x, base + line-- * kLineHeight, top.z);
    }
}
