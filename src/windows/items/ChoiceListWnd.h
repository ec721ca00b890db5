#pragma once

#include "ui/RowList.h"

#include <array>

class ChildBinder;
class CJ8UIString;

// A list of places of which the player chooses one by a press, and is taken there by the first button.
// Scrolling drops the choice.
class ChoiceListWnd : public CJ8UIBase
{
public:
    ChoiceListWnd() : CJ8UIBase(Escape::Closes) {}

    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

protected:
    static constexpr int kRowCount = 9;

    void Bind(const ChildBinder& bind, int32_t titleTableText);
    virtual void FillRow(CJ8UIString& text, std::optional<int> item) = 0;
    virtual void GoTo(int item) = 0;
    virtual void OnChosen() {}

    std::optional<int> RowAt(Point point) const;

    RowList m_list;

private:
    std::array<CJ8UIString*, kRowCount> m_rows{};
};
