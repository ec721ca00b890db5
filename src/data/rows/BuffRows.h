#pragma once

#include "data/rows/Growth.h"

template <class T>
using BuffPair = Growth<T, T>;

// The numbers of a status effect. The server applies them; the client knows only their order, in
// which those that are not zero fill the marks of the description.
struct BuffValues
{
    COLUMN_GROUP();
    COLUMNS(BuffPair<int32_t>, firstInts, 4);
    COLUMNS(BuffPair<float>, firstFloats, 3);
    COLUMNS(BuffPair<uint8_t>, bytes, 9);
    COLUMNS(BuffPair<int16_t>, firstShorts, 6);
    COLUMN(BuffPair<float>, secondFloat);
    COLUMNS(BuffPair<int32_t>, secondInts, 5);
    COLUMNS(BuffPair<uint16_t>, unsignedShorts, 2);
    COLUMNS(BuffPair<int16_t>, secondShorts, 6);
    COLUMNS(BuffPair<int32_t>, thirdInts, 4);
    COLUMNS(BuffPair<int16_t>, thirdShorts, 3);
    COLUMNS(BuffPair<int32_t>, fourthInts, 2);
    COLUMNS(int16_t, firstTenths, 12);
    COLUMN(int16_t, singleShort);
    COLUMN(BuffPair<int32_t>, fifthInt);
    COLUMNS(BuffPair<int16_t>, fourthShorts, 2);
    COLUMNS(int16_t, secondTenths, 3);
    COLUMN(uint8_t, singleByte);
};

// A status effect.
struct BuffTableRow
{
    TABLE_ROW("tb_buff_infection");
    COLUMN(int32_t, id);
    COLUMN(std::string, name);  // "NULL" or "null": never shown
    COLUMN(std::string, description);
    COLUMN(std::string, iconFile);
    COLUMN(uint8_t, kind);
    COLUMN(uint8_t, classCode);  // the shape that kind 27 gives; one shape replaces another
    COLUMN(uint8_t, notCancellable);
    COLUMN(uint8_t, cancelRefused);  // 1: the player is told that it cannot be cancelled
    COLUMN(uint8_t, showTenths);
    COLUMN(uint8_t, timeLine);  // 0 and 3 show the remaining time
    COLUMNS(uint8_t, controlFlags, 4);
    COLUMNS(int16_t, bonus, 3);  // thousandths
    COLUMN(Growth<float>, skillRange);
    COLUMN(BuffValues, values);
};
