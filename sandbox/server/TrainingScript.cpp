// What becomes of a character: techniques, initiation, titles and names.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

// The number to type, the try and the most tries, and the seconds for it.
void AskPassword(Visit& visit)
{
    visit.Send(Body(kAutoPassword).U8(1).I32(4711).U8(1).U8(3).I32(60));
}

}  // namespace

Script TrainingScript()
{
    return {.answers = {{kSkillBook, Unscripted},
                        {kTechniques, Unscripted},
                        {kMemorial, Unscripted},
                        {kRename, Unscripted},
                        {kTimedState, Unscripted},
                        {kAutoPassword, Unscripted}},
            .pushes = {{"password", AskPassword}}};
}

}  // namespace stand_in
