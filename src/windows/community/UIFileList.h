#pragma once

#include "platform/Files.h"
#include "ui/J8UIBase.h"
#include "ui/RowList.h"
#include "world/GuildEmblem.h"

#include <array>

class CJ8UIString;

// Lets the player choose a guild's emblem among the bitmaps on the computer. It starts in the folder for
// them.
class CUIFileList : public CJ8UIBase
{
public:
    CUIFileList();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Render() override;

private:
    static constexpr size_t kRowCount = 11;

    struct Row
    {
        CJ8UIString* name = nullptr;
        CJ8UIBase* mark = nullptr;
        GuildEmblem emblem;
        bool isFolder = false;
    };

    void ListFolder(std::string folder);
    void FillRow(int row, std::optional<int> item);
    void Colour(Point pointer);
    void OnRow(int row);
    void OpenFolder(const std::string& name);
    void Choose();

    std::array<Row, kRowCount> m_rowParts;
    RowList m_rows;
    std::vector<platform::FolderEntry> m_entries;
    std::string m_folder;  // ends in a backslash

    CJ8UIString* m_path = nullptr;
    CJ8UIBase* m_scrollBar = nullptr;
    CJ8UIBase* m_mask = nullptr;
};
