#pragma once

#include "data/Columns.h"

// The bonuses of an item, or their sum over an item and what is set into it. The server applies
// them and the client only shows them, so each is named after the string-table text (optUi: the UI
// string) that labels it.
struct ItemStatBlock
{
    COLUMN_GROUP();
    COLUMN(uint16_t, optHidden1);
    COLUMN(float, opt55);
    COLUMN(uint16_t, opt29);
    COLUMN(uint16_t, opt30);
    COLUMN(uint16_t, opt31);
    COLUMN(uint16_t, opt379);
    COLUMN(uint16_t, opt380);
    COLUMN(uint16_t, opt381);
    COLUMN(uint16_t, opt36);
    COLUMN(uint16_t, opt37);
    COLUMN(uint8_t, opt38);
    COLUMN(uint32_t, opt39);  // milliseconds
    COLUMN(uint16_t, opt40);
    COLUMN(uint16_t, opt41);
    COLUMN(uint8_t, opt42);
    COLUMN(uint32_t, opt43);  // milliseconds
    COLUMN(uint16_t, opt44);
    COLUMN(uint16_t, opt45);
    COLUMN(uint8_t, opt46);
    COLUMN(uint32_t, opt47);  // milliseconds
    COLUMN(uint8_t, opt49);
    COLUMN(uint8_t, opt50);
    COLUMN(uint16_t, opt51);
    COLUMN(uint16_t, opt52);
    COLUMN(uint16_t, opt53);
    COLUMN(uint16_t, opt54);
    COLUMN(float, opt92);
    COLUMN(uint8_t, optHidden2);
    COLUMN(float, optHidden3);
    COLUMN(uint16_t, opt56);
    COLUMN(uint16_t, opt57);
    COLUMN(uint8_t, opt58);
    COLUMN(uint16_t, opt59);
    COLUMN(uint16_t, opt60);
    COLUMN(uint8_t, opt61);
    COLUMN(uint32_t, opt62);
    COLUMN(uint8_t, opt62Pct);
    COLUMN(uint8_t, optHidden4);
    COLUMN(uint32_t, opt63);
    COLUMN(uint8_t, opt63Pct);
    COLUMN(uint8_t, optHidden5);
    COLUMN(uint16_t, opt525);
    COLUMN(uint16_t, opt64);
    COLUMN(uint16_t, opt65);
    COLUMN(int16_t, opt66);
    COLUMN(int16_t, opt67);
    COLUMN(uint8_t, optFlags);
    COLUMN(uint8_t, optHidden6);
    COLUMN(uint32_t, optUi734);
    COLUMN(uint32_t, optUi736);
    COLUMN(uint32_t, optUi735);  // tenths of a per cent
    COLUMN(uint32_t, optUi737);  // tenths of a per cent
};
