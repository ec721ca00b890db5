#pragma once

#include "ui/J8UIBase.h"

class CJ8UIImage;
class CJ8UIString;
struct MsInfo;
struct QuestRequest;

// The rows of what a quest asks for, with how much of it is done. It is part of another window, which places
// it and refreshes it when the quest has changed. The items it looks for itself.
class CUIRequest : public CJ8UIBase
{
public:
    static constexpr std::string_view kLayoutFile = "ui\\ui_request.uif";

    // As long as its rows, and empty for a quest that is not loaded.
    void Refresh();
    int32_t questId = 0;

    bool Load(LoadContext& file) override;
    void Tick() override;

private:
    std::vector<int> CountItems() const;
    void Clear();
    int AddRow(const MsInfo& quest, const QuestRequest& request, int y);
    CJ8UIString& AddText(const CJ8UIString& pattern, const std::string& text, int y);
    CJ8UIString& AddValue(const std::string& text, int y);
    CJ8UIString& AddProgress(int64_t done, int32_t wanted, int y);

    CJ8UIString* m_namePattern = nullptr;
    CJ8UIString* m_valuePattern = nullptr;
    CJ8UIImage* m_linePattern = nullptr;
    std::vector<CJ8UIBase*> m_rows;
    std::vector<int> m_itemsShown;  // how many the player had of each that is asked for
};

// "1 day 1 hour 01:01", after a blank; without the parts that are 0.
std::string FormatRemainingTime(int32_t seconds);
