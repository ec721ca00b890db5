#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIButton;
class CJ8UIString;
class J8UIProgress;
struct GameServer;
struct ServerGroup;

// Shows g_ServerGroups: a button for each of the keys 0 to 3, and the first ten servers of one group.
class CUIServerSelect : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

    // Shows the window with the account's last choice selected.
    void FillServerWindow();
    // Hands the selected server, if there is one, to the procedure. A full or closed one too: the answer says
    // why.
    void RequestSelectedServer() const;
    void SaveSelection() const;

private:
    static constexpr int kGroupCount = 4;
    static constexpr int kRowCount = 10;
    static constexpr int kNone = -1;

    struct Row
    {
        CJ8UIBase* area = nullptr;
        CJ8UIString* name = nullptr;
        J8UIProgress* highLoad = nullptr;
        J8UIProgress* middleLoad = nullptr;
        J8UIProgress* lowLoad = nullptr;
        CJ8UIString* state = nullptr;
        CJ8UIImage* full = nullptr;
        CJ8UIImage* playerKilling = nullptr;
    };

    void BindRows();
    void BindBackground();

    void RestoreSelection();
    void SelectFirstGroup();
    void SelectGroup(int key);
    void SelectRow(int row);
    void ShowGroupServers();
    void ClearServerRows();
    static void SetServerGauge(const Row& row, int capacity, int users);
    // Hides it for kNone.
    void PlaceSelectionMarker(int row);

    void MouseProcRows(MouseFlags flags, Point point);
    // Null when that group or row has none.
    static const ServerGroup* GroupOfButton(int key);
    const GameServer* ServerInRow(int row) const;

    std::array<CJ8UIButton*, kGroupCount> m_groupButtons{};
    std::array<Row, kRowCount> m_rows;
    CJ8UIImage* m_marker = nullptr;

    int m_group = kNone;
    int m_row = kNone;
    int m_previousRow = kNone;
};
