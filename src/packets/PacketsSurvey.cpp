// Surveys and their texts.

#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "net/commands/SurveyCommands.h"
#include "packets/PacketFamilies.h"
#include "windows/quest/UISurvey.h"
#include "windows/shell/UIHandler.h"

namespace
{
// Turns survey packets into calls on the survey window. A text packet adds a record to it, while a
// state packet names a survey and puts its question, ends it or shows its votes. The handlers read
// the fields they need before they act, and drop the packet if the reader has failed.
constexpr int32_t kMessageEnded = 0;
constexpr int32_t kMessageNoResults = 53032;
constexpr uint32_t kHighestSurvey = 1000;

void RecvOpen(ByteReader& in, CUISurvey& window, uint32_t surveyId)
{
    const bool open = in.U32() != 0;
    if (in.Failed())
        return;
    if (open)
        return window.ShowQuestion(surveyId);

    window.End(surveyId);
    // Most installations have no text for it.
    if (MessageTable::Find(kMessageEnded))
        g_pMsgMgr->ShowMessage(kMessageEnded);
}

void RecvResults(ByteReader& in, CUISurvey& window, uint32_t surveyId)
{
    // An id of 1000 still has its votes read; 1001 brings the message and ends the survey with the
    // rest of the packet unread.
    if (surveyId > kHighestSurvey)
    {
        g_pMsgMgr->ShowMessage(kMessageNoResults);
        return window.End(surveyId);
    }

    CUISurvey::Results results{.surveyId = surveyId};
    // The size of the votes field decides how many counts are read, so changing it would also move
    // the place where the total is read.
    for (uint32_t& votes : results.votes)
        votes = in.U32();
    results.total = in.U32();
    if (!in.Failed())
        window.ShowResults(results);
}

void RecvSurveyState(ByteReader& in)
{
    const auto sub = in.Read<SurveySub>();
    const uint32_t surveyId = in.U32();
    if (in.Failed())
        return;

    CUISurvey& window = *g_pUIHandler->GetUISurvey();
    if (sub == SurveySub::Open)
        RecvOpen(in, window, surveyId);
    else if (sub == SurveySub::Results)
        RecvResults(in, window, surveyId);
}

void RecvSurveyText(ByteReader& in)
{
    constexpr uint8_t kAdd = 1;
    constexpr uint8_t kForResults = 1;
    if (in.U8() != kAdd)
        return;

    SurveyRecord record;
    record.id = in.U32();
    record.text = in.Text8();
    record.rewardItemId = in.I32();
    record.forResults = in.U8() == kForResults;
    if (!in.Failed())
        g_pUIHandler->GetUISurvey()->AddRecord(record);
}
}  // namespace

PacketRows SurveyPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::SurveyState, RecvSurveyState},
        {Command::SurveyItem, RecvSurveyText},
    };
    return kRows;
}
