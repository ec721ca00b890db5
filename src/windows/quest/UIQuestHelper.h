#pragma once

#include "ui/J8UIBase.h"

#include <set>

class CJ8UIString;
class CUIRequest;

// The quests that the player follows, with what is still to be done, below a bar that folds them up. They are
// kept for the account.
class CUIQuestHelper : public CJ8UIBase
{
public:
    bool IsTracked(int32_t questId) const;
    // Leaves out a quest that is finished, only offered, or not loaded.
    void AddQuest(int32_t questId, bool save);
    void RemoveQuest(int32_t questId, bool save);
    // After a change of any quest.
    void RefreshAll();
    // What was followed when the player was here last.
    void LoadFile();

    bool Load(LoadContext& file) override;
    // Only with something to follow.
    void SetVisible(bool visible) override;
    void Tick() override;

private:
    struct Entry
    {
        int32_t questId;
        CJ8UIString* title;
        CUIRequest* requests;
    };

    void CreateEntry(int32_t questId, const std::string& title);
    void Arrange();
    bool IsFolded() const;
    void ShowEntries(bool show);
    void SaveFile() const;

    CJ8UIString* m_titlePattern = nullptr;
    CJ8UIBase* m_bar = nullptr;
    CJ8UIBase* m_ground = nullptr;  // behind what hangs below the bar
    std::vector<Entry> m_entries;
    std::set<int32_t> m_ofOthers;  // in the file, but not for this character to follow now
};
