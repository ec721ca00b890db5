#pragma once

#include "data/Columns.h"

struct StringTableRow
{
    TABLE_ROW("tb_StringTable");
    COLUMN(int32_t, id);
    COLUMN(std::string, text);
};

struct UIStringRow
{
    TABLE_ROW("tb_uiString");
    COLUMN(int32_t, id);
    COLUMN(std::string, text);
};

// Where a message appears.
enum class DisplayKind : uint8_t
{
    ChatLine = 0,
    Box = 1,
    Notice = 2,
    NoticeLine = 3,
};

struct MessageTableRow
{
    TABLE_ROW("tb_Message");
    COLUMN(int32_t, id);
    COLUMN(DisplayKind, kind);
    COLUMN(uint32_t, colour);  // ARGB; 0 is white
    COLUMN(int32_t, voiceSound);
    COLUMN(std::string, text);
};

enum class TipKind : uint8_t
{
    Chat = 0,
    Skipped = 1,
    Loading = 2,
    SpecialZone = 3,  // for the loading screen of a few zones
};

struct TipMessageRow
{
    TABLE_ROW("tb_Tip_Message");
    COLUMN(int32_t, id);
    COLUMN(TipKind, kind);
    COLUMN(uint8_t, highlighted);  // 1: the chat shows it in the tip colour
    COLUMN(std::string, text);
};

struct NoticeRow
{
    TABLE_ROW("tb_Notice");
    COLUMN(int32_t, id);
    COLUMN(std::string, text);
};

struct BottomMenuRow
{
    TABLE_ROW("tb_BottomMenu");
    COLUMN(int32_t, id);
    COLUMN(std::string, text);  // mostly the name of a layout; "null": none
};

struct EventTableRow
{
    TABLE_ROW("tb_EventTable");
    COLUMN(int32_t, id);
    COLUMN(std::string, text);
    COLUMN(uint8_t, shown);
};
