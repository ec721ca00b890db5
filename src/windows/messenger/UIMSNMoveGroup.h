#pragma once

#include "ui/J8UIBase.h"

#include <string>
#include <vector>

class CJ8UIImage;
class CJ8UIString;
class CUIMessanger;

// Lists the groups to which the selected friend can move.
class CUIMSNMoveGroup : public CJ8UIBase
{
public:
    explicit CUIMSNMoveGroup(CUIMessanger& messenger) : m_messenger(messenger) {}

    // False without a name. The window becomes as high as its rows.
    bool BuildRows(std::vector<std::string> names);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    void Clear();
    void Highlight(size_t row);

    CUIMessanger& m_messenger;
    std::vector<std::string> m_names;
    std::vector<CJ8UIString*> m_rows;
    size_t m_highlighted = 0;

    CJ8UIImage* m_background = nullptr;
    CJ8UIImage* m_selection = nullptr;
    CJ8UIString* m_pattern = nullptr;
};
