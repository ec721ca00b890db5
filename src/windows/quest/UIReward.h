#pragma once

#include "ui/J8UIBase.h"

class CJ8UIImage;
class CJ8UIString;
struct QuestReward;

// What a quest pays: those rewards of which the player gets one in a frame, and below them the others. It is
// part of the quest book.
class CUIReward : public CJ8UIBase
{
public:
    static constexpr std::string_view kLayoutFile = "ui\\ui_reward.uif";

    // The two headings look like this text.
    void CreateHeadings(const CJ8UIString& pattern);
    // As long as its rows, and empty for a quest that is not loaded.
    void Refresh();
    int32_t questId = 0;

    bool Load(LoadContext& file) override;

private:
    struct Row
    {
        CJ8UIBase* icon = nullptr;
        CJ8UIString* text = nullptr;
    };

    void Clear();
    void AddRow(const QuestReward& reward);
    int PlaceHeading(CJ8UIString& heading, int y);
    int PlaceRow(const Row& row, int y);

    CJ8UIBase* m_frameTop = nullptr;
    CJ8UIBase* m_frameMiddle = nullptr;
    CJ8UIBase* m_frameBottom = nullptr;
    CJ8UIImage* m_moneyPattern = nullptr;
    CJ8UIImage* m_experiencePattern = nullptr;
    CJ8UIString* m_textPattern = nullptr;
    CJ8UIString* m_heading = nullptr;
    CJ8UIString* m_choiceHeading = nullptr;
    std::vector<Row> m_rows;
};
