/*
 * Sends the player's yes or no with the id of the question.
 */
#include "world/Summons.h"

#include "net/PacketFields.h"
#include "net/commands/SystemCommands.h"

void Summons::Answer(bool accepted) const
{
    Send(Request(Command::YesNo, YesNoSub::Answer).U8(accepted).U16(questionId));
}
