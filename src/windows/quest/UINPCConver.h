#pragma once

#include "engine/character/AnimState.h"
#include "ui/Blink.h"
#include "ui/J8UIBase.h"

#include <array>

class CJ8UIButton;
class CJ8UIString;

// A conversation that fills the screen: five lines of text with buttons to turn them, five answers, and the
// local player's character seen from close by. No reply fills it yet.
class CUINPCConver : public CJ8UIBase
{
public:
    CUINPCConver();

    // These two need no window. The first gives the player the usual view and the area's music back.
    static void LeaveCloseUp();
    // Also closes the windows that the conversation has opened, and lets the NPC go.
    static void EndConversation();

    // The buttons stay as far from the screen's corner as the layout has them.
    void AdjustToScreen();
    void ScrollTo(int first);
    // Showing the window empties it.
    std::vector<std::string> lines;

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Close() override { EndConversation(); }
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;

private:
    static constexpr int kLineCount = 5;

    // Shows a turning button while there is more in its direction.
    struct Turn
    {
        CJ8UIButton* button = nullptr;
        Blink blink;

        void SetPossible(bool possible);
        void Show() const;
    };

    // Ends the conversation in place of a click while something is being traded or made.
    bool IsRefused();
    void TurnUp();
    void TurnDown();
    void Choose(int answer);

    std::array<CJ8UIString*, kLineCount> m_rows{};
    std::array<CJ8UIString*, kLineCount> m_answers{};
    std::array<CJ8UIButton*, 3> m_buttons{};
    std::array<Point, 3> m_designed{};  // where the layout has the buttons
    Turn m_up;
    Turn m_down;
    int m_first = 0;
    AnimState m_closeUp;
};
