#pragma once

#include "data/Columns.h"

// Players and NPCs have the same block of effect numbers, chosen from by the attacker's attack kind.
constexpr size_t kHitEffectCount = 25;

// By class code.
struct PlayerTableRow
{
    TABLE_ROW("tb_Player_Table");
    COLUMN(int32_t, id);
    COLUMN(std::string, name);
    COLUMN(std::string, modelFile);
    COLUMN(std::string, loadingImage);
    COLUMNS(std::string, parts, 10);  // what each part shows when nothing is worn
    COLUMN(uint8_t, creatable);       // offered when a character is created
    COLUMN(uint8_t, ranged);          // 0: the class cannot use ranged attacks
    COLUMNS(int32_t, hitEffects, kHitEffectCount);
};

// One head that an unpromoted class and its promotions may choose.
struct HeadTableRow
{
    TABLE_ROW("tb_HeadTable");
    COLUMN(int32_t, id);
    COLUMN(uint8_t, classCode);
    COLUMN(int32_t, itemId);
};

// One face that an unpromoted class and its promotions may choose.
struct FaceTableRow
{
    TABLE_ROW("tb_FaceTable");
    COLUMN(int32_t, id);
    COLUMN(uint8_t, classCode);
    COLUMN(int32_t, itemId);
};

// By class code.
struct AbilityTableRow
{
    TABLE_ROW("tb_AbilityTable");
    COLUMN(int32_t, id);
    COLUMN(float, baseSpeed);  // at which the walk and run clips play at their own pace
};

// By level.
struct ExpTableRow
{
    TABLE_ROW("tb_ExpTable");
    COLUMN(int32_t, id);
    COLUMN(int64_t, experience);  // the total needed to pass the level
};

// By the total of the stat that it follows.
struct AgilityDefenceRow
{
    TABLE_ROW("tb_Agil_Def");
    COLUMN(int32_t, id);
    COLUMN(uint32_t, percent);  // in hundredths
};

struct EmotionRow
{
    TABLE_ROW("tb_Emotion");
    COLUMN(int32_t, id);
    COLUMN(uint8_t, disabled);
    COLUMN(std::string, keyword);
    COLUMN(uint8_t, classCode);  // 0: any
    COLUMN(uint8_t, motion);
    COLUMN(int32_t, soundId);
};
