#pragma once

#include "ui/J8UIBase.h"
#include "ui/Pending.h"

#include <array>
#include <deque>
#include <span>

class CJ8UIEdit;
class CJ8UIString;

// Four days of the year that the server remembers for the character: its birthday, and three with a name. The
// player can have the days until one of those three counted on the character sheet.
class CUIMemorial : public CJ8UIBase
{
public:
    struct Day
    {
        int row = kBirthday;
        int month = 0;
        int day = 0;
        std::string name{};
    };

    // Rows count from 1.
    static constexpr int kBirthday = 1;
    static constexpr int kRowCount = 4;

    CUIMemorial() : CJ8UIBase(Escape::Closes) {}

    // Opens the window.
    void OnList(std::span<const Day> days);
    // Whether the next answer to a save is about the birthday.
    bool IsSavingBirthday() const { return !m_sent.empty() && m_sent.front().row == kBirthday; }
    void OnSaveResult(bool done);
    void OnDeleteResult(bool done);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    // A stored day is shown as texts. Any other can be typed in.
    struct Row
    {
        std::array<CJ8UIString*, 3> texts{};  // name, month and day; the birthday's name is null
        std::array<CJ8UIEdit*, 3> edits{};
        CJ8UIBase* mark = nullptr;
        CJ8UIBase* save = nullptr;

        void ShowAsTexts(bool asTexts) const;
        void Fill(const Day& day) const;
        // To be changed, as it is.
        void Edit() const;
        void ClearEdits() const;
    };

    Row& RowOf(int number) { return m_rows[static_cast<size_t>(number - 1)]; }
    bool Press(Point point);
    void RequestSave(int number);
    void Choose(int number);
    void HideMarks();
    void StopCounting();
    void OnSent(const Day& day);
    // What the next answer to a save or a deletion is about.
    std::optional<Day> TakeAnswered();

    std::array<Row, kRowCount> m_rows;
    std::deque<Day> m_sent;  // to be saved or deleted; the answers come in order
    Pending m_waits;
};
