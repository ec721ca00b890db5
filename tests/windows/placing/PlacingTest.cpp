/*
 * Drives the registered windows against a pretend server and checks that the client's bag agrees
 * with the server's. In the random test, Step acts as the player, Hear hands each request to the
 * case that claims it, and that case changes the server's bag and queues messages, which Deliver
 * feeds to the client one at a time. The two bags may differ in between, so Compare is called only
 * after Settle has drained the queue. The second test uses Work to fill one window and press OK,
 * then alters an item before the request leaves. The PlacingServer methods that the cases rely on
 * are here too.
 */
#include "tests/windows/placing/PlacingCase.h"

#include "data/TableMgr.h"
#include "input/LocalInput.h"
#include "net/Command.h"
#include "packets/PacketHandler.h"
#include "tests/support/Hex.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIButton.h"
#include "ui/UIEventScope.h"
#include "ui/UIMsgBox.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

#include <gtest/gtest.h>

#include <random>

namespace
{
// The list is made on first use, because cases are added by static initialisers in other source
// files, whose order is not fixed. Sequence keeps pointers to its elements, so nothing may be
// added once a test runs.
std::vector<PlacingCase>& Cases()
{
    static std::vector<PlacingCase> cases;
    return cases;
}

// Goes down the tree depth first and appends, so one list can collect from several windows. A
// hidden child hides its whole subtree, and the parent itself is not considered.
template <class Control>
void FindShown(const CJ8UIBase& parent, std::vector<Control*>& found)
{
    for (CJ8UIBase* child : parent.GetChildren())
    {
        if (!child->IsVisible())
            continue;
        if (auto* control = dynamic_cast<Control*>(child))
            found.push_back(control);
        FindShown(*child, found);
    }
}

// The first id that the window has wins, so the order of the list matters. Work needs a button
// from it, so the window of a new case must have one of these ids.
CJ8UIBase* FindOK(const CJ8UIBase& window)
{
    for (const char* id : {"Button_OK", "Button_Start", "button_accept", "BUT_OK", "Btn_0", "Button_1"})
        if (CJ8UIBase* button = window.GetChildByID(id))
            return button;
    return nullptr;
}

// Where one area holds many cells, the window looks for the pointer.
void PointAt(Point point)
{
    g_pLocalInput->SetMousePos(point.x, point.y);
}

// A player who does anything at any time, and a server that answers late.
class Sequence
{
    // The fixed seed repeats the same draws on every run, so a failing round can be met again. One
    // more draw anywhere shifts all that follow.
    std::minstd_rand m_random{11};

    // Gives 0 to count - 1. The count must not be zero, so Any needs a range that is not empty.
    int OneOf(size_t count) { return static_cast<int>(m_random() % count); }
    template <class Range>
    auto& Any(Range& range)
    {
        return range[static_cast<size_t>(OneOf(range.size()))];
    }

public:
    Sequence()
    {
        g_pMyPlayer->m_llMoney = 1'000'000'000'000;
        g_pMyPlayer->m_iLevel = 100;
    }

    // One event of the player or the network. The bounds are running totals in percent: below 3
    // opens a window, 3 to 39 presses in the bag, 40 to 54 drops an item, and so on up to 97 to
    // 99, which closes something. Restock must have run before, as it sets the favourite.
    void Step()
    {
        const int event = OneOf(100);
        // With no window shown the other events would have little to act on, so one is opened
        // whatever was drawn. Three times out of four it is the favourite.
        if (event < 3 || ShownWindows().empty())
            (OneOf(4) == 0 ? Any(Cases()) : *m_favourite).open();
        else if (event < 40)
            PressInBag();
        else if (event < 55)
            DropInWindow();
        else if (event < 58)
            PressIcon(OneOf(2) == 0 ? mouse::kLeftPress : mouse::kRightPress);
        else if (event < 75)
        {
            // The wait of 0 to 49 frames lets some effects run out and leaves others to be
            // disturbed by the next events.
            PressButton();
            if (OneOf(3) != 0)
                AnswerQuestion();
            Wait(OneOf(50));
        }
        else if (event < 85)
            Wait(5);
        else if (event < 92)
            Deliver();
        else if (event < 97)
            AnswerQuestion();
        else
            CloseSomehow();
    }

    // Lets everything come to its end with the windows closed, and gives the bag what has been used up.
    void Settle()
    {
        // An item still on the pointer would otherwise be carried into the next round.
        CUIItemWndBase::CancelPickedItem();
        for (int tries = 0; tries < 5; ++tries)
        {
            // Forty frames of 0.13 move the clock by 5.2 seconds, so that work under way can send
            // its request before the windows are hidden.
            Wait(40);
            Hear();
            while (!m_server.onTheWay.empty())
                Deliver();
            for (const PlacingCase& placing : Cases())
                if (CJ8UIBase* window = placing.window())
                    window->SetVisible(false);
            if (ShownWindows().empty())
                break;
            // One of them insists on a decision.
            Press(ShownWindows().front()->GetChildByID("Button_OK"));
        }
        EXPECT_TRUE(ShownWindows().empty());
        m_world.Frames();
    }

    // Chooses the favourite for the next round and fills the bag with what it and one other case
    // need. The client has heard of everything before the first event.
    void Restock()
    {
        // They take turns, but every other round goes to one that has hardly worked yet.
        std::vector<const PlacingCase*> idle;
        for (const PlacingCase& placing : Cases())
            if (IsIdle(placing))
                idle.push_back(&placing);
        // The first call has m_round at 0, takes a turn and leaves it at 1, so 1 / 2 picks case 0.
        // The third call leaves it at 3 and picks case 1. The calls between them pick among the
        // idle cases, as long as there are any.
        const bool isTurn = m_round++ % 2 == 0 || idle.empty();
        m_favourite = isTurn ? &Cases()[m_round / 2 % Cases().size()] : Any(idle);
        // A full bag would stop most of the work, so only one more window finds what it wants.
        const PlacingCase* const served[] = {m_favourite, &Cases()[m_round % Cases().size()]};
        // The lowest slots go first, as the map is sorted by slot.
        while (m_server.bag.size() > 30)
            Lose(m_server.bag.begin()->first);
        // An item is given only when no stack matches it in kind, options and appearance with at
        // least the wanted count. One stack may serve several wishes: three pelts also satisfy a
        // wish for one or two.
        for (const PlacingCase* placing : served)
            for (const ItemInstance& wanted : placing->items)
                if (std::ranges::none_of(m_server.bag, [&](const auto& entry) {
                        return entry.second.itemId == wanted.itemId && entry.second.count >= wanted.count &&
                               entry.second.options == wanted.options &&
                               entry.second.appearanceId == wanted.appearanceId;
                    }))
                {
                    // Give finds the slot but knows only id and count. The full copy then replaces
                    // its item, or options and appearance would be lost.
                    const int slot = m_server.Give(wanted.itemId, wanted.count);
                    ItemInstance item = wanted;
                    item.slot = static_cast<uint16_t>(slot);
                    m_server.bag[slot] = item;
                    m_server.ShowSlot(slot);
                }
        // Each delivery may bring out a request, whose answer joins the queue, so this runs until
        // nothing is left.
        while (!m_server.onTheWay.empty())
            Deliver();
    }

    // What the player sees is what the server has.
    void Compare()
    {
        for (const int slot : item_slot::kFirstTab)
        {
            const auto entry = m_server.bag.find(slot);
            const ItemInstance* own = g_pMyPlayer->GetInvenItem(slot);
            const CUIItemIcon* icon = OwnIconAt(slot);
            // Both directions are checked: an item the client lost and one it should no longer
            // have.
            ASSERT_EQ(own != nullptr, entry != m_server.bag.end()) << "slot " << slot;
            if (!own)
                continue;
            ASSERT_EQ(own->itemId, entry->second.itemId) << "slot " << slot;
            ASSERT_EQ(own->count, entry->second.count) << "slot " << slot << ", item " << own->itemId;
            ASSERT_EQ(own->options, entry->second.options) << "slot " << slot << ", item " << own->itemId;
            // The icon keeps its own copy of the item, which can lag behind the player's data.
            ASSERT_EQ(icon->item.count, own->count) << "slot " << slot << ", item " << own->itemId;
            // With all windows closed no item may still be held, so a disabled icon means that a
            // window did not let go.
            ASSERT_FALSE(icon->IsDisabled()) << "slot " << slot << ", item " << own->itemId;
        }
    }

    // Passes the client's requests to whom they concern.
    void Hear()
    {
        // The cases are asked in the order they were added, and the first to claim the request
        // ends the search.
        for (const std::string& hex : m_world.TakeRequests())
            for (const PlacingCase& placing : Cases())
            {
                // A case that declines has already read part of the request, so the next one gets
                // a fresh reader.
                const Bytes body = Hex(hex);
                ByteReader request(body);
                // The 4 is the number of Outcome's values and has to grow with them. An outcome is
                // drawn for every case asked, even for one that declines.
                if (placing.answer(m_server, request, static_cast<Outcome>(OneOf(4))))
                {
                    // The case must read exactly what the client sent, neither more nor less. This
                    // catches a changed request layout.
                    EXPECT_FALSE(request.Failed()) << hex;
                    EXPECT_EQ(request.Remaining(), 0u) << hex;
                    ++answered[&placing];
                    break;
                }
            }
    }

    // The same limit as at the end of the test, which wants more than one answer from each case.
    // Asking creates the entry with zero.
    bool IsIdle(const PlacingCase& placing) { return answered[&placing] < 2; }
    bool IsAnyIdle()
    {
        return std::ranges::any_of(Cases(), [this](const PlacingCase& placing) { return IsIdle(placing); });
    }

    // Keyed by the address of the case in Cases().
    std::map<const PlacingCase*, int> answered;

private:
    // Two cases can share one window, as the two kinds of making do. It is listed once, or Wait
    // would tick it twice in a frame.
    static std::vector<CJ8UIBase*> ShownWindows()
    {
        std::vector<CJ8UIBase*> shown;
        for (const PlacingCase& placing : Cases())
            if (CJ8UIBase* window = placing.window();
                window && window->IsVisible() && std::ranges::count(shown, window) == 0)
                shown.push_back(window);
        return shown;
    }

    // Mostly one that fits the favourite, which gets what it wants in turn.
    CUIItemIcon* AnyOwnIcon()
    {
        // One time in six any item will do, so that windows are also offered what they do not
        // take.
        const bool mayBeAny = OneOf(6) == 0;
        const int32_t wanted = m_favourite->items[m_turn++ % m_favourite->items.size()].itemId;
        std::vector<CUIItemIcon*> icons;
        for (const int slot : item_slot::kFirstTab)
            if (CUIItemIcon* icon = OwnIconAt(slot); icon && (mayBeAny || icon->item.itemId == wanted))
                icons.push_back(icon);
        return icons.empty() ? nullptr : Any(icons);
    }

    // Only the windows need the time. An effect shows one picture a frame at most, so the frames may be long.
    void Wait(int frames)
    {
        for (int i = 0; i < frames; ++i)
        {
            // The shown windows are looked up again in each frame, as a tick may close one of
            // them.
            m_world.GetClock().Advance(0.13);
            for (CJ8UIBase* window : ShownWindows())
                window->Tick();
        }
        m_world.Frames();
    }

    void PressInBag()
    {
        // With no window open that takes items, a right press would mean something else, so an
        // item is dropped instead.
        if (!FindOpen(while_open::kTakesItems))
            DropInWindow();
        else if (CUIItemIcon* icon = AnyOwnIcon())
            g_pUIHandler->GetInventory()->OnRightPress(*icon);
    }

    void DropInWindow()
    {
        std::vector<CJ8UIBase*> windows = ShownWindows();
        if (windows.empty())
            return;
        CJ8UIBase& window = *Any(windows);
        std::vector<CJ8UIIcon*> areas;
        FindShown(window, areas);
        // An item left on the pointer by an earlier step is used up first, and no other is picked
        // up.
        if (CUIItemIcon* icon = AnyOwnIcon(); icon && !CUIItemWndBase::IsItemPicked())
            g_pUIHandler->PickUpItem(icon);
        // Up to three random areas are tried, until one of them takes the item off the pointer.
        for (int tries = 0; tries < 3 && CUIItemWndBase::IsItemPicked() && !areas.empty(); ++tries)
        {
            CJ8UIIcon* area = Any(areas);
            // The offset runs from 0 to width - 1 and 0 to height - 1, so the point stays inside
            // the area.
            PointAt(area->GetPos() + Point{OneOf(static_cast<size_t>(area->GetWidth())),
                                           OneOf(static_cast<size_t>(area->GetHeight()))});
            const UIEventScope event(*area);
            window.ReceiveMessage(area, UIMessage::IconLeftPress);
        }
        // Sometimes it stays on the pointer.
        if (OneOf(4) != 0)
            CUIItemWndBase::CancelPickedItem();
    }

    void PressIcon(MouseFlags press)
    {
        std::vector<CJ8UIBase*> windows = ShownWindows();
        std::vector<CUIItemIcon*> icons;
        for (const CJ8UIBase* window : windows)
            FindShown(*window, icons);
        if (icons.empty())
            return;
        const CUIItemIcon* icon = Any(icons);
        const Point point = icon->GetRegion().Center();
        PointAt(point);
        // Every shown window under the point gets the press, not just the topmost.
        for (CJ8UIBase* window : windows)
            if (window->IsIn(point))
                window->MouseProc(press, point, point);
    }

    // Null does nothing, so the result of a search by id can be passed on unchecked. The click
    // goes only to shown windows that contain the button.
    void Press(CJ8UIBase* button)
    {
        if (!button)
            return;
        const UIEventScope event(*button);
        for (CJ8UIBase* window : ShownWindows())
            if (button->IsWithin(*window))
                window->ReceiveMessage(button, UIMessage::Click);
    }

    void PressButton()
    {
        std::vector<CJ8UIButton*> buttons;
        for (const CJ8UIBase* window : ShownWindows())
            FindShown(*window, buttons);
        // Three times out of four it is the OK button next to the first button found, since random
        // presses alone would seldom finish the work.
        if (!buttons.empty())
            Press(OneOf(4) == 0 ? Any(buttons) : FindOK(*buttons.front()->GetParent()));
    }

    void AnswerQuestion()
    {
        if (g_pMsgBox->IsVisible())
            g_pMsgBox->Close(OneOf(3) == 0 ? BoxAnswer::Cancel : BoxAnswer::Ok);
    }

    void CloseSomehow()
    {
        switch (OneOf(4))
        {
        case 0: return g_pUIHandler->CloseOpenWindows();
        case 1: return g_pUIHandler->SetInfo(InfoButton::Inventory, false);
        case 2: return g_pUIHandler->CloseAll();
        // The player dies while windows may be open and requests under way. The message is
        // received only once the death has begun.
        default:
            g_pMyPlayer->ForcedStop();
            EXPECT_TRUE(m_world.RunUntil([] { return g_pMyPlayer->IsDyingOrDead(); }));
            m_world.Receive("1A 0A00");
        }
    }

    void Deliver()
    {
        if (m_server.onTheWay.empty())
            return;
        // The message is taken off the queue before it is processed, as Hear appends answers to
        // the same queue.
        const Bytes body = std::move(m_server.onTheWay.front());
        m_server.onTheWay.pop_front();
        ByteReader in(body);
        g_pPacketHandler->ProcessPacket(in);
        EXPECT_FALSE(in.Failed()) << ToHex(body);
        Hear();
    }

    void Lose(int slot)
    {
        m_server.Take(slot, m_server.At(slot).count);
        m_server.ShowSlot(slot);
    }

    // Declared first, so the world is there before the constructor touches the player, and it goes
    // last.
    TestWorld m_world;
    PlacingServer m_server;
    const PlacingCase* m_favourite = nullptr;  // which is opened most often
    size_t m_round = 0;
    size_t m_turn = 0;
};

TEST(PlacingWindows, InAnyOrderOfEventsTheBagShowsWhatTheServerHas)
{
    Sequence sequence;
    // Long enough for every window to do its work now and then.
    for (int round = 0; (round < 100 || (round < 400 && sequence.IsAnyIdle())) && !HasFailure(); ++round)
    {
        SCOPED_TRACE(testing::Message() << "round " << round);
        sequence.Restock();
        for (int step = 0; step < 40; ++step)
        {
            sequence.Step();
            // The server hears of a request at once, and only its answers are late.
            sequence.Hear();
        }
        sequence.Settle();
        sequence.Compare();
    }
    for (const PlacingCase& placing : Cases())
        EXPECT_GT(sequence.answered[&placing], 1) << placing.name;
}

// Puts what a window takes into it, and presses its OK.
class Work
{
public:
    // There is no server here: the items go straight into the player's bag, in consecutive slots
    // from the first. The constructor ends with the click on OK, and what follows is up to the
    // caller.
    explicit Work(const PlacingCase& placing)
    {
        g_pMyPlayer->m_llMoney = 1'000'000'000;
        g_pMyPlayer->m_iLevel = 100;
        int slot = item_slot::kFirstTab.first;
        for (ItemInstance item : placing.items)
        {
            item.slot = static_cast<uint16_t>(slot++);
            g_pMyPlayer->AddInvenItem(item);
        }
        placing.open();
        m_window = placing.window();
        for (int from = item_slot::kFirstTab.first; from < slot; ++from)
            if (Put(from))
                placed.push_back(from);
        // Requests sent by opening and placing are thrown away, so that IsSentWithin sees only
        // what OK has caused.
        m_world.Frames();
        m_world.TakeRequests();
        CJ8UIBase* ok = FindOK(*m_window);
        const UIEventScope event(*ok);
        ok->GetParent()->ReceiveMessage(ok, UIMessage::Click);
    }

    bool IsAsked() const { return g_pMsgBox->IsVisible(); }
    void Agree() { g_pMsgBox->Close(BoxAnswer::Ok); }
    // Whether it has asked the server by then.
    bool IsSentWithin(int frames)
    {
        for (int i = 0; i < frames; ++i)
        {
            m_world.GetClock().Advance(0.13);
            m_window->Tick();
        }
        // This takes the requests out, so a later call counts only new ones.
        return !m_world.TakeRequests().empty();
    }

    std::vector<int> placed;  // the bag's slots

private:
    // Offers the item to one area after another until the window shows a sign of having accepted
    // it.
    bool Put(int slot)
    {
        constexpr int kOneCell = 60;  // a wider area holds many
        std::vector<CJ8UIIcon*> areas;
        FindShown(*m_window, areas);
        std::vector<CUIItemIcon*> filled;
        FindShown(*m_window, filled);
        for (CJ8UIIcon* area : areas)
        {
            // A narrow area that already shows an item is passed over, so that items placed
            // earlier stay where they are.
            if (area->GetWidth() < kOneCell && std::ranges::any_of(filled, [area](const auto* icon) {
                    return area->IsIn(icon->GetRegion().Center());
                }))
                continue;
            CUIItemWndBase::CancelPickedItem();
            const int count = OwnIconAt(slot)->item.count;
            g_pUIHandler->PickUpItem(OwnIconAt(slot));
            PointAt(area->GetPos() + Point{1, 1});
            const UIEventScope event(*area);
            m_window->ReceiveMessage(area, UIMessage::IconLeftPress);
            CUIItemWndBase::CancelPickedItem();
            // What is only listed stays free in the bag.
            std::vector<CUIItemIcon*> icons;
            FindShown(*m_window, icons);
            // Any of three signs will do: the bag's icon is disabled, its count has changed, or
            // the window shows an icon for this slot.
            if (OwnIconAt(slot)->IsDisabled() || OwnIconAt(slot)->item.count != count ||
                std::ranges::any_of(icons, [slot](const auto* icon) { return icon->item.slot == slot; }))
                return true;
        }
        return false;
    }

    TestWorld m_world;
    CJ8UIBase* m_window = nullptr;
};

// Lost and Exchanged must stop the request, while Grown and ToldAnew must not.
enum class Change
{
    Lost,
    Exchanged,
    Grown,  // by loot
    ToldAnew,
};

// While a question is up, or during the effect. Nothing where there is neither.
std::optional<bool> AsksAfter(Change change, const PlacingCase& placing, size_t item, bool duringQuestion)
{
    // Sixty frames of 0.13 are 7.8 seconds on the clock.
    constexpr int kWholeEffect = 60;
    Work work(placing);
    // The change is to fall into the effect, so a question is agreed to first. During a question
    // the agreement comes only after the change.
    if (!duringQuestion)
    {
        if (work.IsAsked())
            work.Agree();
        // What goes out at once needs no guard.
        if (work.IsSentWithin(2))
            return {};
    }
    else if (!work.IsAsked())
        return {};
    const int slot = work.placed[item];
    ItemInstance now = *g_pMyPlayer->GetInvenItem(slot);
    // Slot, id and count stay the same, and one flipped bit in the options makes it another item.
    if (change == Change::Exchanged)
        now.options[27] ^= 1;
    // An item not counted in pieces cannot grow, and the change is then the same as ToldAnew.
    if (change == Change::Grown && IsCountedInPieces(*ItemTable::Find(now.itemId)))
        ++now.count;
    if (change == Change::Lost)
        g_pMyPlayer->DeleteInvenItem(slot);
    else
        g_pMyPlayer->UpdateInvenItem(now);
    if (duringQuestion)
        work.Agree();
    return work.IsSentWithin(kWholeEffect);
}

TEST(PlacingWindows, AskForWhatThePlayerAgreedToWhileItIsStillThat)
{
    for (const PlacingCase& placing : Cases())
    {
        // This Work is gone at the end of the statement, before AsksAfter builds one with a world
        // of its own.
        const size_t count = Work(placing).placed.size();
        EXPECT_GT(count, 0u) << placing.name;
        for (size_t item = 0; item < count; ++item)
            for (const Change change : {Change::Lost, Change::Exchanged, Change::Grown, Change::ToldAnew})
                for (const bool duringQuestion : {true, false})
                {
                    const bool isStillThat = change == Change::Grown || change == Change::ToldAnew;
                    // An empty result means that there was no such moment to disturb, and it
                    // passes as what was expected.
                    EXPECT_EQ(AsksAfter(change, placing, item, duringQuestion).value_or(isStillThat),
                              isStillThat)
                        << placing.name << ", item " << item << ", change " << static_cast<int>(change)
                        << (duringQuestion ? " during the question" : " at work");
                }
    }
}
}  // namespace

// The result is there for the initialiser of kAdded and lets several calls be joined with &&.
bool AddPlacingCase(PlacingCase placing)
{
    Cases().push_back(std::move(placing));
    return true;
}

// The order and widths of the fields are the message format. The body is returned so that calls
// can be nested or continued.
ByteWriter& PutRecord(ByteWriter& body, const ItemInstance& item)
{
    body.I32(item.itemId).U8(item.state).U8(item.grade).U16(item.count).U16(item.slot);
    return body.Array(item.options).I32(item.appearanceId);
}

// For an empty slot the failure is noted and a blank item is put there, so that the caller gets a
// valid reference and the test can go on.
ItemInstance& PlacingServer::At(int slot)
{
    if (!bag.contains(slot))
        ADD_FAILURE() << "the client names slot " << slot << ", which is empty";
    return bag[slot];
}

void PlacingServer::Take(int slot, int count)
{
    ItemInstance& item = At(slot);
    EXPECT_GE(item.count, count) << "the client names more than there is in slot " << slot;
    // Never goes below zero: taking 5 from 3 fails the test and leaves 0.
    item.count = static_cast<uint16_t>(item.count - std::min<int>(item.count, count));
    // An empty stack leaves the bag, and references to it are invalid from then on.
    if (item.count == 0)
        bag.erase(slot);
}

// Takes the lowest free slot and does not tell the client. There is no upper bound, and it is
// Restock that keeps the bag small.
int PlacingServer::Give(int32_t itemId, int count)
{
    int slot = item_slot::kFirstTab.first;
    while (bag.contains(slot))
        ++slot;
    bag[slot] = {
        .itemId = itemId, .count = static_cast<uint16_t>(count), .slot = static_cast<uint16_t>(slot)};
    return slot;
}

// The message holds the slot as it is now, not as it will be on delivery. An empty slot is sent as
// a record with item id 1.
void PlacingServer::ShowSlot(int slot)
{
    constexpr uint8_t kItemChanged = 10;
    ByteWriter body = ByteWriter().U8(Command::NpcService).U8(kItemChanged);
    const auto entry = bag.find(slot);
    Reply(PutRecord(body, entry == bag.end() ? ItemInstance{.itemId = 1, .slot = static_cast<uint16_t>(slot)}
                                             : entry->second));
}
