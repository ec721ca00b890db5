#pragma once

#include "ui/LastAnswer.h"
#include "ui/Pending.h"
#include "windows/community/Letters.h"
#include "windows/items/ItemPlacingWnd.h"

#include <algorithm>
#include <deque>
#include <optional>

class ChildBinder;
class CJ8UIButton;
class CJ8UIEdit;
class CJ8UIString;
class CUIPostCheck;

// One letter: being read, or being written. The server accepts each item that is to go with it; until the
// letter is sent or given up, the bag holds these back.
class CUIPostSub : public ItemPlacingWnd
{
public:
    CUIPostSub();
    ~CUIPostSub() override;

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

    // A letter that is being written is given up, but for its text.
    void OpenRead(int32_t letterId, bool isFromEvent);
    // Of the one that is open.
    void RequestLetter();
    // To the same recipient, or to nobody in particular, it goes on with what was written last and not sent.
    void OpenWrite(const std::string& recipient = {});

    void SetRecipient(const std::string& name);
    void SetMoney(int64_t amount);
    // Beside the mail box while reading, or else beside the bag.
    void UpdatePos();

    void ShowLetter(Letter letter);

    // ---- What the server says

    // Nothing for one that was refused.
    void OnLetter(std::optional<Letter> letter);
    // Closes that letter. Any other stays open, and so does one that is being written.
    void OnRemoved(int32_t letterId);
    void OnAttached(bool accepted);
    void OnDetached(bool accepted);
    void OnSent(bool accepted);
    void OnItemsTaken(bool accepted) { OnTaken(&Taken::items, accepted); }
    void OnMoneyTaken(bool accepted) { OnTaken(&Taken::money, accepted); }
    void EndRequest() { m_waits.End(); }
    void ForgetRequest() override { m_onTheirWay.clear(); }

private:
    static constexpr size_t kCellCount = 5;
    static constexpr size_t kRecentCount = 5;

    enum class Mode
    {
        None,
        Read,
        Write,
    };

    // The fields, in the order in which the Tab key visits them.
    enum Field
    {
        kRecipient,
        kTitle,
        kText,
        kFieldCount,
    };

    // A letter of which everything has been asked for. The window is closed by then.
    struct Taken
    {
        int32_t letterId = 0;
        bool items = false;
        bool money = false;
        bool emptied = true;  // nothing has been refused
    };

    int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) override;
    bool Put(const CUIItemIcon& icon, int cell) override;
    bool IsBusy() const override { return m_waits.IsOut(); }
    bool HasSmallCellAt(Point point) const override { return AreaAt(point); }
    CJ8UIBase* AreaAt(Point point) const override { return FindAreaAt(m_areas, point); }

    void BindTexts(const ChildBinder& bind);
    void Begin(Mode mode);
    void KeepDraft();
    void ForgetDraft();
    void AttachAgain();
    void UpdateTexts();
    void UpdateFee();
    void ShowRecent(bool show);
    bool ReleaseAt(Point point);
    void Detach(Point point);
    void FocusNextField(int field);
    void OpenMoneyKeypad();

    void Reply();
    void AskReturn();
    void Delete() const;
    void TakeAttachments();
    void Await(const Taken& taken);
    // Each part of a letter is answered by itself, without its id. An emptied one may be deleted.
    void OnTaken(bool Taken::*part, bool accepted);
    void RequestSend();
    void Send();
    bool IsOnItsWay(int letter) const { return std::ranges::count(m_onTheirWay, letter) > 0; }
    void RememberRecipient(const std::string& name);

    Mode m_mode = Mode::None;
    int32_t m_letterId = 0;
    bool m_isFromEvent = false;
    Letter m_letter;  // the one being read; the money also of one being written
    LastAnswer m_awaited;
    std::vector<Taken> m_taken;
    Pending m_taking;
    std::array<std::string, kFieldCount> m_draft;
    int m_draftOf = 0;                  // the letter that it is from
    Pending m_draftSent{30};            // it may yet be refused, and so is not offered
    int m_written = 0;                  // counts the letters; the last is the one that is open
    std::deque<int> m_onTheirWay;       // the first is answered first
    Pending m_waits;                    // for the answer to a request
    std::optional<size_t> m_asked;      // the cell that it is about
    std::vector<std::string> m_recent;  // the newest last

    // What was in the parcel of the draft. It lies in the bag.
    std::array<PlacedItem, kCellCount> m_draftItems;
    int64_t m_draftMoney = 0;

    std::array<CJ8UIBase*, kCellCount> m_areas{};
    std::array<CJ8UIEdit*, kFieldCount> m_fields{};
    std::array<CJ8UIButton*, kRecentCount> m_recentButtons{};
    CJ8UIBase* m_openRecent = nullptr;
    CJ8UIBase* m_closeRecent = nullptr;

    std::array<CJ8UIString*, 3> m_texts{};  // what a letter says, where the fields are
    CJ8UIString* m_caption = nullptr;
    CJ8UIString* m_money = nullptr;
    CJ8UIString* m_postage = nullptr;
    CJ8UIBase* m_toLetters = nullptr;
    CJ8UIBase* m_toEvents = nullptr;
    CJ8UIBase* m_eventsFrame = nullptr;
    CJ8UIBase* m_replyButton = nullptr;
    CJ8UIBase* m_returnButton = nullptr;
    CJ8UIBase* m_takeButton = nullptr;
    CJ8UIButton* m_mainButton = nullptr;   // deletes or sends
    std::vector<CJ8UIBase*> m_readParts;   // shown in that mode only
    std::vector<CJ8UIBase*> m_writeParts;  // likewise

    UIPtr<CUIPostCheck> m_check;
};
