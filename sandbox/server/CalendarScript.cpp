// The days that a character keeps in mind.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

// Lists, saves, deletes and looks up the numbered days of a character, all through OnCalendar. A
// request for the list is answered before a number is read; the other three share one reply, begun
// with the sub-command and kYes, to which a branch may add its own tail.
enum Sub : uint8_t
{
    kList = 1,
    kSave = 2,
    kDelete = 3,
    kChoose = 4,
};

constexpr uint8_t kBirthday = 1;  // has no name
constexpr uint8_t kCake = 1;      // beside the character's name

void List(Visit& visit)
{
    const std::map<uint8_t, Day>& days = visit.character.days;
    Body body = Body(kMemorial).U8(kList).U8(static_cast<uint8_t>(days.size()));
    for (const auto& [number, day] : days)
    {
        body.U8(number).U8(day.month).U8(day.day);
        if (number != kBirthday)
            body.Text(day.name);
    }
    visit.Send(body);
}

// As if today were the first of the year.
uint16_t DaysUntil(const Day& day)
{
    // Each month counts as 30 days, so day 5 of month 3 gives 2 * 30 + 5 - 1 = 64.
    constexpr int kMonth = 30;
    return static_cast<uint16_t>((day.month - 1) * kMonth + day.day - 1);
}

void OnCalendar(Visit& visit, Fields& in)
{
    constexpr uint8_t kYes = 1;

    const uint8_t sub = in.U8();
    if (sub == kList)
        return List(visit);

    std::map<uint8_t, Day>& days = visit.character.days;
    const uint8_t number = in.U8();
    Body reply = Body(kMemorial).U8(sub).U8(kYes);
    if (sub == kSave)
    {
        // Braces are evaluated from left to right, so the month is read before the day.
        Day day{.month = in.U8(), .day = in.U8()};
        if (number != kBirthday)
            day.name = in.Text();
        days[number] = day;
        if (number == kBirthday)
            reply.U8(kCake);
    }
    else if (sub == kDelete)
        days.erase(number);
    else if (sub == kChoose)
        reply.U16(DaysUntil(days[number]));
    else
        return Unscripted(visit, in);
    visit.Send(reply);
}

}  // namespace

Script CalendarScript()
{
    return {.answers = {{kMemorial, OnCalendar}}};
}

}  // namespace stand_in
