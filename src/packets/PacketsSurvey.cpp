// Surveys and their rewards.

#include "base/Unbuilt.h"
#include "packets/PacketFamilies.h"

namespace
{
void RecvSurveyState(ByteReader&)
{
    UNBUILT();
}

void RecvSurveyItem(ByteReader&)
{
    UNBUILT();
}
}  // namespace

PacketRows SurveyPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::SurveyState, RecvSurveyState},
        {Command::SurveyItem, RecvSurveyItem},
    };
    return kRows;
}
