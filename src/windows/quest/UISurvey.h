#pragma once

#include "ui/J8UIBase.h"
#include "ui/Pending.h"

#include <array>

class CJ8UIButton;
class CJ8UIEdit;
class CJ8UIString;
class CUIItemIcon;
class J8UIProgress;

// One line of a survey. The id of its question is a multiple of 10, and its choices have the ids after that.
struct SurveyRecord
{
    bool IsQuestion() const { return id % 10 == 0; }

    uint32_t id = 0;
    std::string text;
    int32_t rewardItemId = 0;  // of a question
    bool forResults = false;
};

// A question with up to five choices, an opinion to type and a reward; after the vote, what all have chosen.
class CUISurvey : public CJ8UIBase
{
public:
    static constexpr size_t kChoiceCount = 5;

    enum class Mode
    {
        Question,
        Results,
    };

    struct Results
    {
        uint32_t surveyId = 0;
        std::array<uint32_t, kChoiceCount> votes{};
        uint32_t total = 0;
    };

    CUISurvey();
    ~CUISurvey() override;

    // Texts of the server, which replace those of the table.
    void AddRecord(const SurveyRecord& record);
    // The player is told of the survey, and opens it by the alarm.
    void ShowQuestion(uint32_t surveyId);
    void ShowResults(const Results& results);
    void End(uint32_t surveyId);
    void SetMode(Mode mode);

    void Release() override;
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;

private:
    struct Choice
    {
        CJ8UIButton* button = nullptr;
        CJ8UIString* text = nullptr;
        CJ8UIString* resultText = nullptr;
        CJ8UIString* percent = nullptr;
        J8UIProgress* bar = nullptr;
    };

    const SurveyRecord* FindRecord(uint32_t id, Mode mode) const;
    void FillTexts(uint32_t surveyId, Mode mode);
    void AddChoice(const std::string& text, Mode mode);
    void SetQuestion(const std::string& text, int32_t rewardItemId);
    void Select(int choice);
    void ShowShares();
    void Vote();
    void EndVote();
    static void SetAlarm(bool on);

    std::vector<CJ8UIBase*> m_questionParts;
    std::vector<CJ8UIBase*> m_resultParts;
    CJ8UIString* m_title = nullptr;
    CJ8UIString* m_question = nullptr;
    CJ8UIString* m_resultTitle = nullptr;
    CJ8UIEdit* m_opinion = nullptr;
    CJ8UIBase* m_rewardCell = nullptr;
    UIPtr<CUIItemIcon> m_reward;
    std::array<Choice, kChoiceCount> m_choices{};

    std::vector<SurveyRecord> m_records;
    uint32_t m_surveyId = 0;
    size_t m_choiceCount = 0;
    int m_selected = 0;  // from 1; 0 for none
    bool m_awaitsVote = false;
    Results m_results;
    Pending m_vote;
};
