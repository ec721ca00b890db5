#pragma once

#include "ui/J8UIBase.h"

class CJ8UIString;

// The board over an NPC or a stall. A click selects its owner, and a second one talks to the NPC or
// browses the stall.
class CUISignBoard : public CJ8UIBase
{
public:
    static constexpr int kLayer = 8;

    // Hidden, on the boards' layer.
    static UIPtr<CUISignBoard> Create(int ownerSid, std::string_view layoutFile = "UI\\SignBoard.uif");

    bool Load(LoadContext& file) override;
    void CopyTo(CJ8UIBase& target) const override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Render() override;

    // Makes room for a long one.
    void SetTitle(std::string_view title);
    // Puts the middle of its lower edge on the point.
    void PlaceAt(Point foot) { SetPos(foot.x - GetWidth() / 2, foot.y - GetHeight()); }

private:
    void BindTitle();

    int m_ownerSid = -1;
    CJ8UIString* m_title = nullptr;
};
