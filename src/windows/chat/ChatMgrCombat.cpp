// The combat log: a line for each blow that the local player deals or takes.
#include "windows/chat/ChatMgr.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int kNoAction = 0;
constexpr int kPlainAttack = -1;
constexpr int kHarmOverTime = -2;

constexpr int32_t kUIStringPlain = 23;
constexpr int32_t kUIStringAttack = 210;
constexpr int32_t kUIStringHarmOverTime = 1001;

// Texts of the string table, of which the sentences are put together.
constexpr int32_t kWordTitle = 3044;
constexpr int32_t kWordAfterSubject = 3045;
constexpr int32_t kWordAfterName = 3046;
constexpr int32_t kWordAfterVictim = 6;
constexpr int32_t kWordCritical = 355;

// The words and colours that differ between a blow taken and one dealt.
struct Side
{
    int32_t afterNameWithoutDamage;
    int32_t withoutDamage;
    int32_t beforeNameInKill;
    int32_t afterNameInKill;
    int32_t kill;
    int32_t damage;
    Color withoutDamageColour;
    Color damageColour;
    Color criticalColour;
};

// The values go by position, so their order must match the fields of Side. Texts and colours are
// chosen together by picking one of the two.
constexpr Side kTaken{kWordAfterSubject, 3047,       3049,      kWordAfterName, 3051, 3053,
                      0xFFFF99CC,        0xFFFF66CC, 0xFFFF33CC};
constexpr Side kDealt{kWordAfterName, 3048,       3050,       kWordAfterVictim, 3052,
                      3054,           0xFFFF9966, 0xFFFF9933, 0xFFFF6600};

std::string ActionName(int action)
{
    if (action == kPlainAttack)
        return GetUIString(kUIStringPlain);
    if (action == kHarmOverTime)
        return GetUIString(kUIStringHarmOverTime);

    // An id of 0 or one without a row gives an empty name, and the sentence is then built without
    // it.
    const SkillTableRow* skill = action > 0 ? SkillTable::Find(action) : nullptr;
    return skill ? skill->name : "";
}
}  // namespace

void CChatMgr::AddCombatLine(int targetSid, int attackerSid, int amount, bool critical, bool killed,
                             int action)
{
    // Without an action, only the killing of one character by another is worth a line. An amount
    // of 0 passes, as it has a sentence of its own.
    if (amount < 0 || (action == kNoAction && (!killed || targetSid == attackerSid)))
        return;

    const CLifeEntity* target = FindCombatant(targetSid);
    const CLifeEntity* attacker = FindCombatant(attackerSid);
    // A blow that the player deals to himself counts as taken. Blows between two others are
    // dropped below, as are those where either side cannot be found.
    const bool taken = targetSid == g_pMyPlayer->GetSID();
    if (!target || !attacker || (!taken && attackerSid != g_pMyPlayer->GetSID()))
        return;

    const Side& side = taken ? kTaken : kDealt;
    // The other side of the blow: the attacker if it was taken, the target if it was dealt. Harm
    // over time names nobody.
    const std::string other = action == kHarmOverTime ? "" : (taken ? attacker : target)->GetName();
    // Without a name, the words around it would stand alone.
    const auto named = [&other](int32_t wordAfter) {
        return other.empty() ? "" : other + GetTableString(wordAfter) + " ";
    };
    const auto write = [this](const std::string& sentence, Color colour) {
        AddChatLine(ChatLineKind::Combat, "[" + GetTableString(kWordTitle) + "] " + sentence, colour);
    };

    std::string deed = ActionName(action);
    // Comes before the kill and the critical hit, so neither is mentioned when the amount is 0.
    if (amount == 0)
        return write(named(side.afterNameWithoutDamage) + deed + " " + GetTableString(side.withoutDamage),
                     side.withoutDamageColour);

    // Added only now, so the sentence without damage has just the first word for a plain attack.
    if (action == kPlainAttack)
        deed += GetUIString(kUIStringAttack);
    deed += " ";
    const std::string damage = std::to_string(amount) + GetTableString(kWordAfterSubject) + " ";
    if (killed)
    {
        if (!other.empty())
            deed += GetTableString(side.beforeNameInKill) + " " + named(side.afterNameInKill);
        // A kill puts the damage first. For 120 dealt, the order is 120 with its word, the deed,
        // text 3050, the name with its word, and text 3052. The colour is the same for both sides,
        // and a critical hit is not mentioned.
        return write(damage + deed + GetTableString(side.kill), chat_colour::kLightRed);
    }

    if (critical)
        deed += "(" + GetTableString(kWordCritical) + ") ";
    // Here the name comes first, then the deed, the mark of a critical hit if there was one, and
    // the damage.
    write(named(kWordAfterName) + deed + damage + GetTableString(side.damage),
          critical ? side.criticalColour : side.damageColour);
}
