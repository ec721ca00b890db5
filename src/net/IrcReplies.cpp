// What the lines of the messenger's server mean. Users write parts of them, so what a line is goes by its
// command; phrases and status words count only in lines that are the server's own.
#include "net/IrcClient.h"

#include "base/CodePage.h"
#include "net/IrcLine.h"

#include <fmt/format.h>

namespace
{
constexpr std::string_view kOpen = "[[";
constexpr std::string_view kClose = "]]";
// What lies between two items of a list; JoinItems counts these to learn how many items there are.
constexpr std::string_view kNextItem = "]],[[";
constexpr std::string_view kNotFound = "NOT_FOUND_RESULT";

// The status words begin with '_', which is where ParseStatus looks for them.
constexpr std::string_view kSuccess = "_COMMAND_SUCCESS_";
constexpr std::string_view kContinue = "_COMMAND_CONTINUE_";
constexpr std::string_view kError = "_COMMAND_ERROR_";

constexpr size_t kMaxContinued = 8191;
constexpr size_t kMaxContinuedFriends = 16383;

bool Contains(std::string_view text, std::string_view part)
{
    return text.find(part) != std::string_view::npos;
}

// Tells ParseServerLine that a line may carry text of users, so that it does not search such a
// line for phrases.
bool HasResult(std::string_view line)
{
    return Contains(line, kSuccess) || Contains(line, kContinue);
}

// Ignores case, unlike Contains. The size is compared first, so a shorter text never matches.
bool BeginsWith(std::string_view text, std::string_view word)
{
    return text.size() >= word.size() && cp949::EqualsNoCase(text.substr(0, word.size()), word);
}

std::string_view SkipBlanks(std::string_view text)
{
    // A text of nothing but blanks becomes empty, as min turns "not found" into its full size.
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    return text;
}

// Empty without the mark.
std::string_view After(std::string_view text, std::string_view mark)
{
    const size_t at = text.find(mark);
    return at == std::string_view::npos ? std::string_view() : text.substr(at + mark.size());
}

// Up to the closing brackets, of which the last two count; empty without them.
std::string_view ValueOf(std::string_view text)
{
    text = SkipBlanks(text);
    size_t end = text.find(kClose);
    if (end == std::string_view::npos)
        return {};
    // Moves on while a further ']' follows, so that a value may itself end in a bracket: "a]]]"
    // gives "a]", and "Bob]]" gives "Bob".
    while (end + kClose.size() < text.size() && text[end + kClose.size()] == ']')
        ++end;
    return text.substr(0, end);
}

// "[[a]],[[b]]" as "a,b".
std::string JoinItems(std::string_view text)
{
    // The items are counted first, one more than there are separators, and then taken one by one.
    // In "]][[a]],[[b]]" there is one separator, so two items: the first turn skips to "a]],[[b]]"
    // and takes "a", the second takes "b".
    std::string joined;
    size_t items = 1;
    for (std::string_view rest = text; Contains(rest, kNextItem); rest = After(rest, kNextItem))
        ++items;
    for (; items > 0; --items)
    {
        text = After(text, kOpen);
        // The comma depends on what has been joined so far, so empty items at the front leave
        // none: "[[]],[[b]]" gives "b".
        joined += joined.empty() ? "" : ",";
        joined += ValueOf(text);
        text = After(text, kClose);
    }
    return joined;
}

// "a]],[[b]]", which follows the result's name, as "[[a]],[[b]]".
std::string ListAll(std::string_view text)
{
    // The mark of this result ends before the character that separates it from the first item, so
    // that one is dropped here: ":a]],[[b]]" becomes "[[a]],[[b]]". The size is checked, as
    // nothing may follow the mark.
    text.remove_prefix(std::min<size_t>(text.size(), 1));
    return std::string(kOpen) + std::string(text);
}

// Decides how DataOf reads what follows the mark, and whether ParseContinue gathers it over
// several lines, which it does for List and Items alone.
enum class Result
{
    Plain,  // tells that it is done
    Value,  // "value]]"
    List,   // the same, and may come in several lines
    Items,  // "]][[a]],[[b]]", in several lines too
    // Handed on with its brackets, so that whoever gets the event can still tell the lists apart.
    AllLists,
};

struct ResultRow
{
    // In kResults it must stand at the beginning of the text; in kEmptyResults and in the words of
    // ParseControlMessage it may stand anywhere.
    std::string_view mark;
    IrcEvent event;
    Result kind = Result::Plain;
};

// The first row that fits is taken. No mark here is the beginning of another, thanks to the ':' or
// "]]" at the end of similar ones, such as GETRECVMEMO and GETRECVMEMOLIST. A new mark must keep
// to that, or the longer one must come first.
constexpr ResultRow kResults[] = {
    {"[[ISADDFRIENDLIST:", IrcEvent::FriendRequest, Result::Value},
    {"[[YESADDFRIENDLIST:", IrcEvent::FriendAccepted},
    {"[[GETLISTALL", IrcEvent::AllLists, Result::AllLists},
    {"[[GETFRIENDLISTBYGNAME:", IrcEvent::FriendsByGroup, Result::List},
    {"[[GETFRIENDLIST:", IrcEvent::Friends, Result::List},
    {"[[GETGROUPLIST:", IrcEvent::Groups, Result::List},
    {"[[GETIGNORELIST:", IrcEvent::IgnoredNames, Result::List},
    {"[[GETBLACKLIST:", IrcEvent::BlockedNames, Result::Value},
    {"[[ADDFRIENDLIST:", IrcEvent::FriendAdded},
    {"[[DELFRIENDLIST]]", IrcEvent::FriendDeleted},
    {"[[ALLDELETEFRIENDLIST]]", IrcEvent::AllFriendsDeleted},
    {"[[ADDGROUPLIST]]", IrcEvent::GroupAdded},
    {"[[DELGROUPLIST]]", IrcEvent::GroupDeleted},
    {"[[ADDBLACKLIST]]", IrcEvent::Blocked},
    {"[[DELBLACKLIST]]", IrcEvent::Unblocked},
    {"[[ADDIGNORELIST]]", IrcEvent::Ignored},
    {"[[DELIGNORELIST]]", IrcEvent::IgnoringStopped},
    {"[[CHGGROUPNAME]]", IrcEvent::GroupRenamed},
    {"[[CHGGROUPIDX]]", IrcEvent::FriendMoved},
    {"[[GETUSERAREA", IrcEvent::Areas, Result::Items},
    {"[[GETUSERDATA", IrcEvent::Data, Result::Items},
    {"[[USERAREA:", IrcEvent::AreaSet},
    {"[[USERDATA:", IrcEvent::DataSet},
    {"[[SAVEMSG]]", IrcEvent::MessageSaved},
    {"[[SENDMEMO:", IrcEvent::MemoSent},
    {"[[GETRECVMEMO:", IrcEvent::ReceivedMemo, Result::Value},
    {"[[GETSENDMEMO:", IrcEvent::SentMemo, Result::Value},
    {"[[DELSENDMEMO:", IrcEvent::SentMemoDeleted, Result::Value},
    {"[[DELRECVMEMO:", IrcEvent::ReceivedMemoDeleted, Result::Value},
    {"[[READRECVMEMO:", IrcEvent::MemoRead},
    {"[[GETRECVMEMOLIST]]", IrcEvent::ReceivedMemos, Result::Items},
    {"[[GETSENDMEMOLIST]]", IrcEvent::SentMemos, Result::Items},
};

// These marks contain kNotFound themselves, so ParseSuccess has to look for them before it takes
// that word for an error.
constexpr ResultRow kEmptyResults[] = {
    {"[[GETFRIENDLIST:NOT_FOUND_RESULT]]", IrcEvent::NoFriends},
    {"[[GETGROUPLIST:NOT_FOUND_RESULT]]", IrcEvent::NoGroups},
    {"[[GETBLACKLIST:NOT_FOUND_RESULT]]", IrcEvent::NoBlockedNames},
    {"[[GETIGNORELIST:NOT_FOUND_RESULT]]", IrcEvent::NoIgnoredNames},
    {"[[DELFRIENDLIST:NOT_FOUND_RESULT]]", IrcEvent::NoIgnoredNames},
};

struct ErrorRow
{
    std::string_view word;
    IrcError error;
    // Rows with an event of their own are told as that event, still with the error in it; the
    // others as a plain Error.
    IrcEvent event = IrcEvent::Error;
};

constexpr ErrorRow kErrors[] = {
    {"QUERY", IrcError::Query},
    {"DELETE_KEY_INCORRECT", IrcError::WrongDeleteKey},
    {"NO_GIVEN_DELETE_KEY", IrcError::NoDeleteKey},
    {"OVERFLOW_FRIENDLIST", IrcError::TooManyFriends},
    {"T_OVERFLOW_FRIENDLIST", IrcError::OtherHasTooManyFriends},
    {"ALREADY_EXIST_FRIEND", IrcError::FriendExists},
    {"NOT_EXIST_FRIEND", IrcError::NoSuchFriend},
    {"ALREADY_EXIST_GROUP", IrcError::GroupExists},
    {"NOT_EXIST_GROUP", IrcError::NoSuchGroup},
    {"ALREADY_EXIST_IGNORE", IrcError::IgnoredExists},
    {"NOT_EXIST_IGNORE", IrcError::NoSuchIgnored},
    {"ALREADY_EXIST_BLACK", IrcError::BlockedExists},
    {"NOT_EXIST_BLACK", IrcError::NoSuchBlocked},
    {"GETUSERINFO:NO_GIVEN_FLAG", IrcError::NoInfoFlag, IrcEvent::NoInfoFlag},
    {"GETUSERAREA:NO_GIVEN_USERNICK", IrcError::NoUserNames, IrcEvent::NoUserNames},
    {"GETUSERDATA:NO_GIVEN_USERNICK", IrcError::NoUserNames, IrcEvent::NoUserNames},
    {"USERAREA:NO_GIVEN_USERNICK", IrcError::NoUserNames, IrcEvent::NoUserNames},
    {"USERDATA:NO_GIVEN_USERNICK", IrcError::NoUserNames, IrcEvent::NoUserNames},
    {"GETUSERINFO:INVALID_FLAG", IrcError::InvalidInfoFlag, IrcEvent::InvalidInfoFlag},
};

const ResultRow* FindResult(std::string_view text)
{
    const auto* row =
        std::ranges::find_if(kResults, [=](const ResultRow& r) { return BeginsWith(text, r.mark); });
    return row == std::end(kResults) ? nullptr : row;
}

// Both ways of asking for the friends fill the same list.
IrcEvent ListOf(const ResultRow& row)
{
    // ParseContinue stores and ParseSuccess fetches under this key, so both must ask for it in the
    // same way.
    return row.event == IrcEvent::FriendsByGroup ? IrcEvent::Friends : row.event;
}

// The text must begin with the row's mark, as it does after FindResult. Plain rows get a value
// too: their event does not carry it, but ParseSuccess needs it to answer friends and memos.
std::string DataOf(const ResultRow& row, std::string_view text)
{
    const std::string_view rest = text.substr(row.mark.size());
    switch (row.kind)
    {
    case Result::Items: return JoinItems(rest);
    case Result::AllLists: return ListAll(rest);
    default: return std::string(ValueOf(rest));
    }
}
}  // namespace

// The parts are views of the text, which must outlive the line. ":Bob!b@host PRIVMSG #inn : hi"
// gives the sender "Bob", the command "PRIVMSG" and the parameters "#inn : hi". Without a ':' in
// front, the sender stays empty and the line counts as the server's own.
IrcLine IrcLine::Read(std::string_view text)
{
    IrcLine line{.whole = text};
    if (text.starts_with(':'))
    {
        // Without a blank, find gives npos and the count stays huge, so everything after the ':'
        // is taken.
        const std::string_view from = text.substr(1, text.find(' ') - 1);
        line.sender = from.substr(0, from.find('!'));
        // The sender is shorter than the whole prefix just when a '!' was found, which marks a
        // user.
        line.isUsers = line.sender.size() < from.size();
        text.remove_prefix(std::min(from.size() + 1, text.size()));
        text = SkipBlanks(text);
    }
    line.command = text.substr(0, text.find(' '));
    line.parameters = SkipBlanks(text.substr(line.command.size()));
    return line;
}

std::string_view IrcLine::Room() const
{
    // "#inn : hi" gives "inn"; without a '#' the room is empty.
    const std::string_view room = After(parameters, "#");
    return room.substr(0, room.find_first_of(" \r\n"));
}

// Commands that users cause are dealt with first, and their text is never searched for the
// server's phrases. What is left goes to ParseServerLine only if no user sent it, so an unknown
// command from a user is dropped. QUIT is told without a room and PART with one, which is how a
// handler can tell them apart.
void CIrcClient::ParseLine(std::string_view text)
{
    const IrcLine line = IrcLine::Read(text);
    const auto is = [&](std::string_view command) { return cp949::EqualsNoCase(line.command, command); };
    if (is("PRIVMSG"))
        ParseMessage(line);
    else if (is("JOIN"))
        OnJoin(line);
    else if (is("QUIT"))
        OnEvent(IrcEvent::Left, {.name = line.sender});
    else if (is("PART"))
        OnEvent(IrcEvent::Left, {.name = line.sender, .room = line.Room()});
    else if (is("INVITE"))
        OnEvent(IrcEvent::Invited, {.name = line.sender, .room = line.Room()});
    else if (!line.isUsers)
        ParseServerLine(line);
}

void CIrcClient::OnJoin(const IrcLine& line)
{
    // Only for this client's own entry, and before the event, so that the MODE line goes ahead of
    // whatever a handler sends.
    if (line.sender == m_ownId)
        SendLine(fmt::format("MODE #{}", line.Room()));
    OnEvent(IrcEvent::Joined, {.name = line.sender, .room = line.Room()});
}

// ---- The server's own lines

void CIrcClient::ParseServerLine(const IrcLine& line)
{
    // A result carries names and memos of users, which may hold any phrase.
    if (!HasResult(line.whole))
    {
        // A line that was a log-in result is finished here; the end of a member list carries
        // nothing to tell.
        if (ParseLogInResult(line.whole) || Contains(line.whole, "End of NAMES list"))
            return;
        // Does not return: the same line is still looked at for a status word and a number.
        if (Contains(line.whole, "NO_SETTING_SERVICE"))
            Raise(IrcError::NoService);
    }
    if (cp949::EqualsNoCase(line.command, "PING"))
        return AnswerPing(line.whole);
    // While m_byId is set, status words are passed over. OnNoSuchUser and the answer of another
    // client that has ended clear it.
    if (!m_byId)
        ParseStatus(line.whole);
    ParseNumeric(line);
}

// Returns true when the line has been dealt with. The two codes count only at the beginning of the
// line, the phrases anywhere in it. After a failed attempt the first test does not apply, and the
// line goes on to the others.
bool CIrcClient::ParseLogInResult(std::string_view text)
{
    if (BeginsWith(text, "_ERROR_ALREADY_CONNECTED_") && !m_attemptFailed)
        RefuseLogIn(IrcError::AlreadyConnected);
    else if (Contains(text, "reject command"))
        Raise(IrcError::CommandRejected);
    else if (Contains(text, "Nick/channel is temporarily unavailable"))
        RefuseLogIn(IrcError::NameUnavailable);
    else if (Contains(text, "Nickname is already in use"))
        RefuseLogIn(IrcError::NameInUse);
    else if (BeginsWith(text, "Welcome_portal_irc_server"))
        OnEvent(m_byId ? IrcEvent::LoggedInById : IrcEvent::LoggedIn, {});
    else
        return false;
    return true;
}

void CIrcClient::RefuseLogIn(IrcError error)
{
    // Closing first makes Receive drop the rest of its bytes, and leaves the client idle for the
    // handler.
    Close();
    // A refusal comes as LoggedIn too, so a handler must look at the error before it takes the
    // log-in as done.
    OnEvent(IrcEvent::LoggedIn, {.error = error});
}

// The server wants its own line back, with the line's end, so that an empty one follows.
void CIrcClient::AnswerPing(std::string_view text)
{
    // The flag stays set from a failed Connect until Quit or EndForOtherClient; until then the
    // answer is a single PONG line.
    if (m_attemptFailed)
        SendLine("PONG " + m_address);
    else if (SendLine(text.substr(0, text.find_first_of("\r\n"))))
        SendLine("");
}

void CIrcClient::ParseStatus(std::string_view text)
{
    // Goes from one '_' to the next, since other words with that sign may stand in front. In "a_b
    // _COMMAND_SUCCESS_ x" the first turn tries "_b ...", fails and moves past its '_'; the second
    // finds the status word and passes on "x". The first status word ends the search, so a later
    // one in a user's text has no effect.
    for (; !text.empty(); text = After(text, "_"))
    {
        const std::string_view word = text.substr(std::min(text.find('_'), text.size()));
        const auto rest = [=](std::string_view status) { return SkipBlanks(word.substr(status.size())); };
        if (BeginsWith(word, kSuccess))
            return ParseSuccess(rest(kSuccess));
        if (BeginsWith(word, kContinue))
            return ParseContinue(rest(kContinue));
        // Blanks are not skipped here, as ParseError expects the brackets right behind the word.
        if (BeginsWith(word, kError))
            return ParseError(word.substr(kError.size()));
    }
}

// Ends a request: empty lists and "not found" come first, then the row's event, with whatever
// ParseContinue has gathered put in front. The answers to a friend go through Request as a Tell,
// so they take the place of the last message in m_undelivered.
void CIrcClient::ParseSuccess(std::string_view text)
{
    for (const ResultRow& row : kEmptyResults)
        if (Contains(text, row.mark))
            return OnEvent(row.event, {});
    if (Contains(text, kNotFound))
        return Raise(IrcError::NotFound);

    const ResultRow* row = FindResult(text);
    // An unknown result is passed over without an error.
    if (!row)
        return;

    // Needed even where the event carries nothing, as it names whom to tell about a friendship.
    // For a memo it is the rest of the PRIVMSG line, and the brackets that ValueOf cuts off are
    // added again there.
    std::string data = DataOf(*row, text);
    if (row->event == IrcEvent::MemoSent && data == "NO_SUCH_SERVICE")
        return;
    if (row->kind == Result::Plain)
        OnEvent(row->event, {});
    else
    {
        // extract takes the gathered part out of the map, so the next list starts afresh. With
        // "a,b" gathered and "c" in this last line, the event gets "a,b,c".
        if (auto begun = m_continued.extract(ListOf(*row)))
            data = std::move(begun.mapped()) + "," + data;
        OnEvent(row->event, {.name = data, .text = data});
    }

    // The other side hears of it from this client.
    if (row->event == IrcEvent::FriendAccepted)
        Request(IrcRequest::Tell, {.target = data, .text = fmt::format("_YESADDFRIENDLIST_[[{}]]", m_ownId)});
    else if (row->event == IrcEvent::FriendAdded)
        Request(IrcRequest::Tell, {.target = data, .text = fmt::format("_ISADDFRIENDLIST_[[{}]]", m_ownId)});
    else if (row->event == IrcEvent::MemoSent)
        SendLine(fmt::format("PRIVMSG {}]]", data));
}

// Gathers one piece of a long list and raises no event; ParseSuccess does that with the last
// piece. Close throws unfinished lists away.
void CIrcClient::ParseContinue(std::string_view text)
{
    if (Contains(text, kNotFound))
        return Raise(IrcError::NotFound);

    const ResultRow* row = FindResult(text);
    // Kinds other than these two are not gathered, so a single value never gets mixed with an
    // older one.
    if (!row || (row->kind != Result::List && row->kind != Result::Items))
        return;

    const std::string data = DataOf(*row, text);
    // The first piece starts the list. If there is one already, try_emplace leaves it as it is,
    // and isNew says that the piece must be appended.
    const auto [list, isNew] = m_continued.try_emplace(ListOf(*row), data);
    const size_t limit = list->first == IrcEvent::Friends ? kMaxContinuedFriends : kMaxContinued;
    // A piece that does not fit is left out whole, never cut. The strict comparison leaves room
    // for the comma: to 8000 bytes a piece of 190 can be added, which makes 8191, but not one of
    // 191.
    if (!isNew && list->second.size() + data.size() < limit)
        list->second += "," + data;
}

void CIrcClient::ParseError(std::string_view text)
{
    // Takes off the two opening brackets without looking at them: "[[QUERY]]" becomes "QUERY]]",
    // which begins with a word of the table. A word that is not in the table raises nothing.
    text.remove_prefix(std::min(text.size(), kOpen.size()));
    for (const ErrorRow& row : kErrors)
        if (BeginsWith(text, row.word))
            return OnEvent(row.event, {.error = row.error});
}

void CIrcClient::ParseNumeric(const IrcLine& line)
{
    // Only lines of the server's own get here, so a user cannot cause these by writing a number.
    // For 353 the names follow " :", as in "me = #inn :Bob Ann", which gives the room "inn" and
    // the text "Bob Ann".
    if (line.command == "401")
        OnNoSuchUser();
    else if (line.command == "403" && Contains(line.whole, "No such channel"))
        Raise(IrcError::NoSuchRoom);
    else if (line.command == "442" && Contains(line.whole, "You're not on that channel"))
        Raise(IrcError::NotInRoom);
    else if (line.command == "443")
        Raise(IrcError::AlreadyInRoom);
    else if (line.command == "353")
        OnEvent(IrcEvent::Members, {.room = line.Room(), .text = After(line.parameters, " :")});
}

void CIrcClient::OnNoSuchUser()
{
    // Taken out before the events, so that a handler may send a new message without losing it, and
    // a second refusal does not return the same text again. The first event says that telling
    // failed, the second gives back the target and the text.
    if (const std::optional<PrivateMessage> message = std::exchange(m_undelivered, {}))
    {
        OnEvent(IrcEvent::TellFailed, {.error = IrcError::NoSuchUser});
        OnEvent(IrcEvent::Undelivered, {.name = message->target, .text = message->text});
    }
    else if (!std::exchange(m_byId, false))
        Raise(IrcError::NoSuchUser);
}

// ---- Messages of users

// Clients also talk to each other in private messages. In a room the same words are just what somebody says.
void CIrcClient::ParseMessage(const IrcLine& line)
{
    // The format of Tell, Reply and Say puts a blank behind the ':'. Just that one is removed;
    // further blanks belong to what the user wrote.
    std::string_view text = After(line.parameters, ":");
    if (text.starts_with(' '))
        text.remove_prefix(1);

    // Parameters that begin with '#' name a room. There no control word is looked for, so saying
    // one aloud does nothing.
    if (line.parameters.starts_with('#'))
        OnEvent(IrcEvent::Said, {.name = line.sender, .room = line.Room(), .text = text});
    else if (!ParseControlMessage(line, text))
        OnEvent(IrcEvent::Told, {.name = line.sender, .text = text});
}

// Returns true when the message was meant for the client and must not be shown as talk, even if it
// was then ignored.
bool CIrcClient::ParseControlMessage(const IrcLine& line, std::string_view text)
{
    // The answer to a request to end, as EndForOtherClient of the other side writes it: first the
    // name of the one who asked, then the sender's own. Both must fit, so an answer meant for
    // another pair is not taken.
    if (Contains(text, fmt::format("({}:{})Userkill_End", m_ownId, line.sender)))
    {
        m_byId = false;
        OnEvent(IrcEvent::OtherClientEnded, {.name = line.sender});
        return true;
    }
    // An empty token would be found in every message, so it is ruled out first.
    if (!m_settings.endToken.empty() && Contains(text, m_settings.endToken))
    {
        EndForOtherClient(line.sender);
        return true;
    }

    constexpr ResultRow kWords[] = {
        {"_FRIENDLOGINCHECK_ON_", IrcEvent::FriendOnline, Result::Value},
        {"_FRIENDLOGINCHECK_OFF_", IrcEvent::FriendOffline, Result::Value},
        {"_ISADDFRIENDLIST_", IrcEvent::FriendRequest, Result::Value},
        {"_YESADDFRIENDLIST_", IrcEvent::FriendAccepted},
        {"_RECVMEMO_", IrcEvent::MemoArrived, Result::Value},
    };
    // A word may stand anywhere in the text here, and the first row that fits is taken.
    const auto* row =
        std::ranges::find_if(kWords, [=](const ResultRow& word) { return Contains(text, word.mark); });
    if (row == std::end(kWords))
        return false;
    // "_ISADDFRIENDLIST_[[Bob]]" gives "Bob". For the row without a value, the event carries an
    // empty name.
    const std::string_view value =
        row->kind == Result::Value ? ValueOf(After(text, kOpen)) : std::string_view();
    // Whoever asks for friendship asks in its own name.
    const bool isForged = row->event == IrcEvent::FriendRequest && line.isUsers && value != line.sender;
    // A request from Bob that names Ann raises no event, and neither does a memo that was not
    // found. Both still count as handled, so they do not appear as talk.
    if (!isForged && !(row->event == IrcEvent::MemoArrived && value == kNotFound))
        OnEvent(row->event, {.name = value, .text = value});
    return true;
}

// Another client has logged in under this one's ID.
void CIrcClient::EndForOtherClient(std::string_view sender)
{
    // Must go out before QUIT and Close, as the other client waits for exactly this text in
    // ParseControlMessage.
    SendLine(fmt::format("PRIVMSG {0} : ({0}:{1})Userkill_End", sender, m_ownId));
    SendLine("QUIT");
    Close();
    m_attemptFailed = false;
    // Comes last, so that a handler finds the client idle and a connection it starts is not closed
    // again here.
    OnEvent(IrcEvent::EndedByOtherClient, {});
}
