// What becomes of a character: techniques, initiation, titles and names.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

// ---- Is somebody there?

constexpr int32_t kPassword = 4711;

// The number to type, the try and the most tries, and the seconds for it.
void AskPassword(Visit& visit)
{
    visit.Send(Body(kAutoPassword).U8(1).I32(kPassword).U8(1).U8(3).I32(60));
}

// The answer, or a report of somebody whom a program seems to play.
void OnPassword(Visit& visit, Fields& in)
{
    constexpr uint8_t kReport = 1;
    if (in.U8() == kReport)
        in.U16();  // whom
    else if (in.I32() == kPassword)
        visit.Send(Body(kAutoPassword).U8(2));
    else
        AskPassword(visit);
}

// ---- Techniques. Skills go up to level 2 and back.

void OnSkillBook(Visit& visit, Fields& in)
{
    enum Sub : uint8_t
    {
        kRaise = 2,
        kLower = 3,
    };
    constexpr int32_t kFirstSkill = 7101;

    const uint8_t sub = in.U8();
    if (sub != kRaise && sub != kLower)
        return Unscripted(visit, in);

    const uint8_t row = in.U8();
    const uint8_t cell = in.U8();
    Body reply = Body(kSkillBook).U8(sub).U16(kDone).U8(row).U8(cell).I32(kFirstSkill + cell);
    visit.Send(sub == kRaise ? reply.U8(2) : reply.U8(1).Zeros(3));
}

// ---- The calendar, with two days that are always there. Any other is taken, and not kept.

void OnCalendar(Visit& visit, Fields& in)
{
    enum Sub : uint8_t
    {
        kList = 1,
        kSave = 2,
        kCount = 4,
    };
    constexpr uint8_t kBirthday = 1;
    constexpr uint8_t kCake = 1;  // beside the character's name

    const uint8_t sub = in.U8();
    const uint8_t row = sub == kList ? uint8_t{0} : in.U8();
    in.TakeRest();
    Body reply = Body(kMemorial).U8(sub);
    if (sub == kList)
        reply.U8(2).U8(1).U8(3).U8(14).U8(2).U8(12).U8(24).Text("Sora's birthday");
    else
        reply.U8(1);
    if (sub == kSave && row == kBirthday)
        reply.U8(kCake);
    visit.Send(sub == kCount ? reply.U16(100) : reply);
}

}  // namespace

Script TrainingScript()
{
    return {.answers = {{kSkillBook, OnSkillBook},
                        {kTechniques, Unscripted},
                        {kMemorial, OnCalendar},
                        {kTimedState, Unscripted},
                        {kAutoPassword, OnPassword}},
            .pushes = {{"password", AskPassword}}};
}

}  // namespace stand_in
