// Letters.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

void Ring(Visit& visit)
{
    constexpr uint8_t kNewLetter = 8;
    if (!visit.character.letters.empty())
        visit.Send(Body(kMail).U8(kNewLetter).U16(kDone));
}

}  // namespace

Script MailScript()
{
    return {.answers = {{kMail, Unscripted}, {kEventMail, Unscripted}}, .arrive = Ring};
}

}  // namespace stand_in
