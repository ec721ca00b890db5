#pragma once

#include "data/rows/Growth.h"

// Values that the client only shows are named after the string-table text that labels them.

// One of the three movements of a skill: its start, its dash and its cast.
struct SkillPhase
{
    COLUMN_GROUP();
    COLUMN(int32_t, clip);  // 0: none
    COLUMN(float, moveSpeed);
};

// The skill at another position of the same technique, which opens at a level of this one.
struct SkillUnlock
{
    COLUMN_GROUP();
    COLUMN(uint8_t, code);  // 1 to 24; 0: none
    COLUMN(uint8_t, level);
};

template <class Base>
struct GrowthRange
{
    COLUMN_GROUP();
    COLUMN(Growth<Base>, min);
    COLUMN(Growth<Base>, max);
};

struct SkillTableRow
{
    TABLE_ROW("tb_SkillTable");
    COLUMN(int32_t, id);
    COLUMN(std::string, name);
    COLUMN(std::string, description);  // "NULL": none
    COLUMN(std::string, iconFile);     // a layout; empty or "null": none
    COLUMN(uint8_t, skillKind);        // 3: a fury skill, kept in a special slot
    COLUMN(uint8_t, statCode);         // what the skill does; 200 to 202 for fury skills
    COLUMN(uint8_t, skillType);        // 0 one target, 1 and 3 cone, 2, 4 and 5 area, 6 and 7 on the ground
    COLUMN(uint8_t, typePrefix);
    COLUMN(uint8_t, furySlot);  // 200 to 202 choose a slot of the fury gauge

    // Learning
    COLUMN(int32_t, ukungId);
    COLUMN(uint8_t, orderInUkung);
    COLUMNS(SkillUnlock, unlocks, 2);
    COLUMN(uint8_t, expColumn);  // of UkungExpRow
    COLUMN(uint8_t, maxLevel);
    COLUMN(uint8_t, minUseLevel);
    COLUMN(uint8_t, weaponReq);  // an item kind, 109 for any, or a class form 1 to 8; 0: none

    // Aiming
    COLUMN(uint8_t, targetType);  // 0 and 4 oneself, 1 an enemy, 2 a friend
    COLUMN(uint8_t, npcTypeRule);
    COLUMN(uint8_t, autoTarget);  // picks the nearest enemy when nothing is selected
    COLUMN(uint8_t, areaKind);    // 1: friends
    COLUMN(uint8_t, areaSize);    // 1 or 2: which warning effect marks the area
    COLUMN(float, areaRadius);
    COLUMN(Growth<float>, range);
    COLUMN(Growth<float>, groundRadius);  // of a skill aimed at the ground

    // Cost and time
    COLUMN(Growth<float>, castTime);     // seconds; text 619
    COLUMN(Growth<uint16_t>, manaCost);  // text 82
    COLUMN(Growth<uint16_t>, v83);
    COLUMN(Growth<uint16_t>, v403);
    COLUMN(uint16_t, reuseBase);  // in tenths of a second
    COLUMN(int16_t, reusePerLevel);
    COLUMN(uint32_t, durationBase);  // in tenths of a second
    COLUMN(uint32_t, durationPerLevel);

    // Presentation
    COLUMNS(SkillPhase, phases, 3);
    COLUMNS(int32_t, castingClips, 2);  // while the casting bar runs
    COLUMN(int32_t, castingEffect);
    COLUMN(uint8_t, castingEffectPoint);  // a BodyPoint
    COLUMN(float, holdValue);             // above 0: a transformed caster dashes with another clip
    COLUMN(uint8_t, projectileKind);      // 1 and 2 fly
    COLUMN(float, flightSpeed);
    COLUMN(uint8_t, reactionFlag);  // 1: the hit shows only when the target reacts to it
    COLUMN(uint8_t, hitAnchor);     // 1 top, 3 low, any other middle
    COLUMN(uint8_t, shakesCamera);
    COLUMN(int32_t, hitEffect);
    COLUMN(int32_t, areaEffect);
    COLUMN(float, strikeSeconds);  // that a held skill's weapon or shot takes to its first target
    COLUMN(int32_t, flightEffect);
    COLUMN(int32_t, endEffect);
    COLUMNS(int32_t, voiceSounds, 2);  // male, female

    // Values
    COLUMN(GrowthRange<uint16_t>, damage);
    COLUMN(int16_t, extraValue);
    COLUMN(uint8_t, statFormat);  // 1 tenths of a per cent, 2 negative
    COLUMN(Growth<uint32_t>, stat);
    COLUMN(uint8_t, rateKind);
    COLUMN(Growth<uint16_t>, rateValueA);
    COLUMN(Growth<uint16_t>, rateValueB);
    COLUMN(Growth<uint8_t>, v84);
    COLUMN(Growth<uint8_t>, v36);
    COLUMN(Growth<uint8_t>, v85);
    COLUMN(Growth<uint8_t>, v40);
    COLUMN(Growth<uint8_t>, v86);
    COLUMN(Growth<uint8_t>, v44);
    COLUMN(Growth<uint8_t>, v87);
    COLUMN(GrowthRange<int16_t>, v90);
    COLUMN(Growth<int16_t>, v404);
    COLUMN(Growth<int16_t>, v405);
    COLUMN(Growth<uint16_t>, v492);
    COLUMN(Growth<int16_t>, v64);
    COLUMN(Growth<int16_t>, v65);
    COLUMN(Growth<int16_t>, v91);
    COLUMN(Growth<float>, v92);
    COLUMN(GrowthRange<uint16_t>, v66);
    COLUMN(GrowthRange<uint16_t>, v94);
    COLUMN(Growth<uint16_t>, v51);
    COLUMN(Growth<uint8_t>, v49);
    COLUMN(Growth<uint8_t>, v50);
};

constexpr size_t kSkillsPerUkung = 24;

// A technique: a book of skills. Its id is that of the item that teaches it.
struct UkungTableRow
{
    TABLE_ROW("tb_UkungTable");
    COLUMN(int32_t, id);
    COLUMN(std::string, name);
    COLUMN(std::string, iconFile);
    COLUMN(uint8_t, kind);  // 162: passive
    COLUMN(uint8_t, ukungCode);
    COLUMN(uint8_t, expColumn);  // of UkungExpRow
    COLUMN(uint8_t, groupReq);
    COLUMN(uint32_t, levelReq);
    COLUMNS(uint8_t, weaponReq, 2);  // item kinds; 0: none
    COLUMNS(uint16_t, statReq, 6);
    COLUMN(uint16_t, attributeReq);  // for using its skills
    COLUMNS(int32_t, skillIds, kSkillsPerUkung);
};

// An inner art. Its id is that of the item that teaches it.
struct ShinkungTableRow
{
    TABLE_ROW("tb_ShinkungTable");
    COLUMN(int32_t, id);
    COLUMN(std::string, name);
    COLUMN(std::string, iconFile);
    COLUMN(uint8_t, shinkungKind);  // 3: stands for the skill of the same id
    COLUMN(uint8_t, expColumn);     // of UkungExpRow
    COLUMN(uint8_t, maxLevel);
    COLUMN(uint16_t, moveDistance);  // the longest move made with it
    COLUMN(float, jumpRange);
    COLUMN(Growth<uint16_t>, manaCost);  // text 82
    COLUMN(Growth<uint16_t>, v83);
    COLUMN(Growth<uint16_t>, v152);
    COLUMN(Growth<uint8_t>, v36);
    COLUMN(Growth<uint8_t>, v37);
    COLUMN(Growth<uint8_t>, v40);
    COLUMN(Growth<uint8_t>, v41);
    COLUMN(Growth<uint8_t>, v44);
    COLUMN(Growth<uint8_t>, v45);
    COLUMN(Growth<uint8_t>, v81);
    COLUMN(Growth<uint16_t>, v51);
    COLUMN(Growth<uint16_t>, v66);
    COLUMN(Growth<uint16_t>, v53);
    COLUMN(Growth<uint16_t>, v67);
    COLUMN(Growth<float>, v92);
    COLUMN(Growth<uint16_t>, v153);
    COLUMN(Growth<uint16_t>, v154);
    COLUMN(Growth<uint16_t>, v155);
    COLUMN(Growth<uint8_t>, v58);
    COLUMN(Growth<uint16_t>, v59);
    COLUMN(Growth<uint16_t>, v60);
    COLUMN(Growth<uint8_t>, v61);
    COLUMN(Growth<uint16_t>, v62);
    COLUMN(Growth<uint8_t>, v62Pct);
    COLUMN(Growth<uint8_t>, v156);
    COLUMN(Growth<uint16_t>, v63);
    COLUMN(Growth<uint8_t>, v63Pct);
    COLUMN(Growth<uint8_t>, v157);
    COLUMN(Growth<uint16_t>, v64);
    COLUMN(Growth<uint16_t>, v65);
    COLUMN(Growth<uint8_t>, v158);
    COLUMN(Growth<uint8_t>, v49);
    COLUMN(Growth<uint8_t>, v50);
};

// The experience at which a level of a technique, skill or inner art ends; by level.
struct UkungExpRow
{
    TABLE_ROW("tb_UkungExpTable");
    COLUMN(int32_t, id);
    COLUMNS(int32_t, experience, 16);

    int32_t Experience(size_t column) const { return column < experience.size() ? experience[column] : 0; }
};

// By the number of inner-art levels gained so far.
struct UkungExpPlusRow
{
    TABLE_ROW("tb_UkungExpPlus");
    COLUMN(int32_t, id);
    COLUMN(uint32_t, pointLevel);
    COLUMN(uint32_t, addedPoints);
};
