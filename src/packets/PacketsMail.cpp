// Letters, and what events send.

#include "data/MsgMgr.h"
#include "net/commands/MailCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "windows/community/Letters.h"
#include "windows/community/UIPost.h"
#include "windows/community/UIPostSub.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"

#include <fmt/format.h>

namespace
{
// Opens a mail packet and is followed by a 16-bit result for every kind, even Arrived, where the
// result isn't looked at.
enum class MailReply : uint8_t
{
    List = 1,
    Letter = 2,
    Sent = 3,
    Deleted = 4,
    ItemsTaken = 5,
    Attached = 6,
    Detached = 7,
    Arrived = 8,
    MoneyTaken = 9,
    Returned = 16,
    Closed = 17,
};

// Event mail carries no result. All brings a count and that many records, Arrived one record
// without a count, Gone just an id.
enum class EventMailReply : uint8_t
{
    All = 1,
    Arrived = 2,
    Gone = 3,
};

constexpr uint16_t kRecipientIsAway = 1006;  // it goes out all the same
constexpr uint16_t kResultBagFull = 9014;
constexpr int32_t kMessageNoRoomForAll = 53231;

std::string ReadText(ByteReader& in)
{
    return in.Text(in.U16());
}

CUIPost& Box()
{
    return *g_pUIHandler->GetUIPost();
}

CUIPostSub& LetterWindow()
{
    return *g_pUIHandler->GetUIPostSub();
}

// Both windows must hear of it, as the letter may be listed in one and open in the other. Deleting
// and returning both end here.
void RemoveLetter(int32_t id)
{
    Box().RemoveLetter(id);
    LetterWindow().OnRemoved(id);
}

void ReadList(ByteReader& in)
{
    // 15 is the smallest possible record: two empty texts with 2-byte lengths, two 4-byte numbers
    // and three single bytes, 4 + 8 + 3.
    std::vector<MailEntry> letters(in.CheckCount(in.I16(), 15));
    for (MailEntry& letter : letters)
    {
        letter.title = ReadText(in);
        letter.sender = ReadText(in);
        letter.id = in.I32();
        letter.hasAttachments = in.Bool8();
        letter.minutes = in.I32();
        letter.opened = in.Bool8();
        // The mark goes into the title itself; the entry keeps no separate flag for it.
        if (in.U8() == 1)
            letter.title = MarkReturned(letter.title);
    }
    if (!in.Failed())
        Box().ShowLetters(std::move(letters));
}

Letter::Item ReadAttachment(ByteReader& in)
{
    ItemInstance item;
    item.state = in.Read<ItemState>();
    item.itemId = in.I32();
    in.Skip(8);
    item.count = in.U16();
    item.grade = in.U8();
    item.options = in.Read<decltype(item.options)>();
    item.appearanceId = in.I32();
    // The attachment's id is last in the record but first in the result, so it is read here, once
    // all the item's fields have been taken.
    return {in.I32(), item};
}

void ReadLetter(ByteReader& in)
{
    Letter letter;
    letter.title = ReadText(in);
    letter.text = ReadText(in);
    letter.money = in.I64();
    letter.returned = in.Bool8();
    letter.sender = ReadText(in);
    // Stops at the first failed read, so a count larger than the packet can't keep adding empty
    // items. A zero or negative count gives none.
    for (int left = in.I16(); left > 0 && !in.Failed(); --left)
        letter.items.push_back(ReadAttachment(in));
    // A short packet gives the window an empty answer, as a refusal does in RecvMail, so it hears
    // back either way.
    LetterWindow().OnLetter(in.Failed() ? std::nullopt : std::optional(std::move(letter)));
}

// Each letter has a result of its own.
void OnDeleted(ByteReader& in)
{
    // 6 is the record size: a 2-byte result and a 4-byte id.
    std::vector<std::pair<uint16_t, int32_t>> letters(in.CheckCount(in.U8(), 6));
    for (auto& [result, id] : letters)
    {
        result = in.U16();
        id = in.I32();
    }
    if (in.Failed())
        return;

    // Removal starts only after the whole list has been read. If the second of three is refused,
    // the first and third still go.
    for (const auto& [result, id] : letters)
        if (AcceptResult(result))
            RemoveLetter(id);
}

// A full bag has a message of its own here.
bool AcceptTaking(uint16_t result)
{
    if (result != kResultBagFull)
        return AcceptResult(result);
    g_pMsgMgr->ShowWarning(kMessageNoRoomForAll);
    return false;
}

void OnItemsTaken(uint16_t result)
{
    const bool accepted = AcceptTaking(result);
    LetterWindow().OnItemsTaken(accepted);
    if (!accepted)
        g_pUIHandler->HideExisting<CUIPost>();  // the letter's window has closed with the request
}

void OnMoneyTaken(uint16_t result)
{
    LetterWindow().OnMoneyTaken(AcceptTaking(result));
}

void OnReturned(ByteReader& in, uint16_t result)
{
    const int32_t id = in.I32();
    // Comes before both checks, so a refusal or a short packet ends the request as well.
    LetterWindow().EndRequest();
    if (!AcceptResult(result) || in.Failed())
        return;
    RemoveLetter(id);
}

void RecvMail(ByteReader& in)
{
    const auto sub = in.Read<MailReply>();
    const uint16_t result = in.U16();
    if (in.Failed())
        return;

    switch (sub)
    {
    case MailReply::List: return AcceptResult(result) ? ReadList(in) : void();
    case MailReply::Letter: return AcceptResult(result) ? ReadLetter(in) : LetterWindow().OnLetter({});
    // AcceptResult is called first and so also sees kRecipientIsAway; the second test then counts
    // that letter as sent despite it.
    case MailReply::Sent: return LetterWindow().OnSent(AcceptResult(result) || result == kRecipientIsAway);
    case MailReply::Deleted: return AcceptResult(result) ? OnDeleted(in) : void();
    case MailReply::ItemsTaken: return OnItemsTaken(result);
    case MailReply::Attached: return LetterWindow().OnAttached(AcceptResult(result));
    case MailReply::Detached: return LetterWindow().OnDetached(AcceptResult(result));
    // The list is refreshed only while it is on screen, but the button is told every time.
    case MailReply::Arrived:
        if (g_pUIHandler->IsAnyVisible<CUIPost>())
            Box().Refresh();
        return g_pUIHandler->GetUIAlramButton()->OnMailArrived();
    case MailReply::MoneyTaken: return OnMoneyTaken(result);
    case MailReply::Returned: return OnReturned(in, result);
    case MailReply::Closed:
        g_pUIHandler->HideExisting<CUIPost, CUIPostSub>();
        // The windows close whatever the result is, so the answer is dropped and the call is made
        // for its effect alone.
        AcceptResult(result);
        return;
    default: return;
    }
}

EventMail ReadEventMail(ByteReader& in)
{
    EventMail mail;
    mail.id = in.I32();
    mail.itemId = in.I32();
    mail.title = in.Text8();
    const uint16_t year = in.U16();
    const uint16_t month = in.U16();
    const uint16_t day = in.U16();
    const uint16_t hour = in.U16();
    const uint16_t minute = in.U16();
    mail.date = fmt::format("{}/{}/{}", year, month, day);
    // Minutes are padded to two digits, hours are not: 9 and 5 give 9:05. The date above has no
    // padding at all.
    mail.time = fmt::format("{}:{:02}", hour, minute);
    return mail;
}

// One that is told again stays a single one.
void TakeEventMail(EventMail mail)
{
    // A known id is overwritten where it stands, so the order of the list doesn't change; a new
    // one goes to the end.
    const auto known = std::ranges::find(g_Mailbox.events, mail.id, &EventMail::id);
    if (known == g_Mailbox.events.end())
        g_Mailbox.events.push_back(std::move(mail));
    else
        *known = std::move(mail);
}

void RecvMailNotice(ByteReader& in)
{
    const auto sub = in.Read<EventMailReply>();
    std::vector<EventMail> arrived;
    if (sub == EventMailReply::All)
        arrived.resize(in.Count32(19));
    else if (sub == EventMailReply::Arrived)
        arrived.resize(1);
    for (EventMail& mail : arrived)
        mail = ReadEventMail(in);
    const int32_t goneId = sub == EventMailReply::Gone ? in.I32() : 0;
    // The mailbox is first touched below this check, so a short packet leaves it as it was.
    if (in.Failed())
        return;

    // Even All only adds and replaces; events already known but not in the packet stay until a
    // Gone names them.
    for (EventMail& mail : arrived)
        TakeEventMail(std::move(mail));
    if (sub == EventMailReply::Gone)
        std::erase_if(g_Mailbox.events, [goneId](const EventMail& mail) { return mail.id == goneId; });
    Box().ShowPage();
    g_pUIHandler->GetUIAlramButton()->SetAlarm(AlarmKind::MailList, true);
}
}  // namespace

PacketRows MailPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::Mail, RecvMail},
        {Command::MailNotice, RecvMailNotice},
    };
    return kRows;
}
