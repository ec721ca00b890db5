#pragma once

#include "data/Columns.h"

// What the player can answer to an NPC.
struct NpcMenuRow
{
    TABLE_ROW("tb_NPC_Menu");
    COLUMN(int32_t, id);
    COLUMN(std::string, text);
};

// What an NPC says.
struct NpcScriptRow
{
    TABLE_ROW("tb_NPC_Script");
    COLUMN(int32_t, id);
    COLUMN(std::string, text);
    COLUMN(int32_t, nextId);  // the page that follows; 0: none
};

// The texts that quest scripts ask for.
struct QuestStringRow
{
    TABLE_ROW("tb_QuestString");
    COLUMN(int32_t, id);
    COLUMN(std::string, text);
};

// Whom the maps mark for a quest.
struct QuestListRow
{
    TABLE_ROW("tb_QuestList");
    COLUMN(int32_t, id);
    COLUMN(int32_t, offeredNpcId);  // while the quest is offered
    COLUMN(int32_t, runningNpcId);
};

struct QuestImageRow
{
    TABLE_ROW("tb_QuestIMG");
    COLUMN(int32_t, id);
    COLUMN(std::string, title);
    COLUMN(std::string, file);
};

// A survey's question, whose id is a multiple of 10, or one of the up to five choices that follow it.
struct SurveyTextRow
{
    TABLE_ROW("tb_QnA");
    COLUMN(int32_t, id);
    COLUMN(std::string, text);
    COLUMN(int32_t, rewardItemId);
};
