/*
 * Declares the list from which a talk window's player picks a friend to invite. It keeps a
 * reference to that talk window, which must therefore outlive it.
 */
#pragma once

#include "ui/J8UIBase.h"
#include "ui/RowList.h"

#include <string>
#include <vector>

class CJ8UIImage;
class CJ8UIScrollBar;
class CJ8UIString;
class CUIMSNTalk;

// The friends whom a talk window can still invite.
class CUIMSNInviteFriend : public CJ8UIBase
{
public:
    explicit CUIMSNInviteFriend(CUIMSNTalk& talk) : m_talk(talk) {}

    void ShowList(std::vector<std::string> names);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;

private:
    void PlaceSelection();
    void InviteSelected();

    CUIMSNTalk& m_talk;
    // Items of m_list are positions in here, so replacing the names calls for a reset of the list.
    std::vector<std::string> m_names;
    RowList m_list;
    // Counted by place on screen: scrolled down by two, row 0 shows item 2.
    std::vector<CJ8UIString*> m_rows;

    CJ8UIString* m_area = nullptr;
    CJ8UIImage* m_selection = nullptr;
    CJ8UIScrollBar* m_scrollBar = nullptr;
};
