#include "windows/chat/UIChatInput.h"

#include "base/Changed.h"
#include "base/Clock.h"
#include "base/Math.h"
#include "base/Text.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "input/LocalInput.h"
#include "net/EntryWait.h"
#include "net/PacketFields.h"
#include "net/commands/ChatCommands.h"
#include "ui/Attention.h"
#include "ui/ChildBinder.h"
#include "ui/TextWrap.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/ChatTags.h"
#include "windows/chat/UIChatID.h"
#include "windows/chat/UIChatListWnd.h"
#include "windows/chat/UIChatMode.h"
#include "windows/items/UIZazaCashNew.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/GameEng.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr size_t kMaxHistory = 10;
constexpr int kSecondsBetweenShouts = 10;

constexpr int32_t kUIStringChinese = 29;
constexpr int32_t kUIStringLatin = 30;
constexpr int32_t kTextNoticeCommand = 229;
constexpr int32_t kTextPlainEmote = 232;
constexpr int32_t kMessageShoutTooSoon = 10044;

// By ChatMode.
constexpr std::string_view kPrefixes[kChatChannelCount] = {"", "# ", "! ", "@ ", "$ ", "~ ", "` "};
constexpr size_t kPrefixLength = 2;
// What begins so waits until somebody is named.
constexpr std::string_view kToNobody = "!  ";

constexpr std::string_view PrefixOf(ChatMode channel)
{
    return kPrefixes[static_cast<size_t>(channel)];
}

bool Contains(std::string_view text, std::string_view part)
{
    return text.find(part) != text.npos;
}

bool HasPrefix(std::string_view text)
{
    return std::ranges::any_of(
        kPrefixes, [text](std::string_view prefix) { return !prefix.empty() && text.starts_with(prefix); });
}

// Whatever followed without a blank would be taken for a part of the name.
bool EndsInWhispersName(std::string_view line)
{
    return line.starts_with(PrefixOf(ChatMode::Whisper)) && line.find(' ', kPrefixLength) == line.npos;
}

// The line without all that says whom it is for.
std::string_view WordsOf(std::string_view line)
{
    while (HasPrefix(line))
    {
        const size_t end =
            line.starts_with(PrefixOf(ChatMode::Whisper)) ? line.find(' ', kPrefixLength) : kPrefixLength - 1;
        line.remove_prefix(end == line.npos ? line.size() : end + 1);
    }
    return line;
}

bool CanEmote()
{
    const CMyPlayer& me = *g_pMyPlayer;
    return !me.IsTransformed() && me.m_byForm == 0 && !me.IsBusy() &&
           !g_pUIHandler->IsAnyVisible<CUIPersonShop>();
}

void SetRightEdge(CJ8UIBase& control, int x)
{
    Rect region = control.GetRegion();
    region.right = x;
    control.SetRegion(region);
}
}  // namespace

bool CUIChatInput::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIChatInput");
    m_modeImage = bind.Control("img_Chatmode");
    m_language = bind.Text("Text_Lang");
    m_edit = bind.Edit("Edit_ChatInput")
                 .On(UIMessage::EditUp, [this] { HistoryOlder(); })
                 .On(UIMessage::EditDown, [this] { HistoryNewer(); })
                 .On(UIMessage::EditEnter, [this] { Submit(); })
                 .On(UIMessage::EditEscape, [this] { SetActive(false); });
    m_whisperButton = bind.Control("Button_Whisper");
    m_centreImage = bind.Control("img_center");
    m_rightImage = bind.Control("img_right");
    bind.Control("img_bg");

    SetLangIndicator();
    m_edit->SetMaxLength(ChatLinks::kMaxLength);
    CJ8UIEdit::ReleaseAllFocus();
    SetActive(false);
    g_pLocalInput->TakeKeyLatch(Key::Enter);
    g_pLocalInput->TakeKeyLatch(Key::KeypadEnter);
    return true;
}

MouseResult CUIChatInput::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!m_open)
        return kMouseIgnored;
    // A press on the line places the caret. It must not reach the world behind, which would end the typing.
    if (!(flags & mouse::kLeftPress) || !m_whisperButton->IsIn(point))
        return CJ8UIBase::MouseProc(flags, point, previous);

    CUIChatID& names = *g_pChatMgr->GetChatID();
    names.SetVisible(!names.IsVisible());
    g_pChatMgr->GetChatMode()->Fold();
    return kMouseTaken;
}

void CUIChatInput::Tick()
{
    // Another field has taken the keyboard, and may have given it back to the game. What the loading of a
    // zone has interrupted goes on.
    if (m_open && !m_edit->HasFocus())
    {
        m_isInterrupted |= !g_EntryWait.IsWorldShown() && HasWords();
        if (!m_isInterrupted || g_EntryWait.IsWorldShown())
            SetActive(std::exchange(m_isInterrupted, false));
    }
    if (IsChatKeyAllowed())
    {
        if (g_pLocalInput->TakeNewEnter() && !g_pFocusedEdit)
        {
            const PlayerActs key;
            return SetActive(true);
        }
        FollowTyping();
    }
    if (m_open)
    {
        CJ8UIBase::Tick();
        SetLangIndicator();
    }
}

// Not while Enter belongs to another window.
bool CUIChatInput::IsChatKeyAllowed()
{
    const CUIHandler& ui = *g_pUIHandler;
    const auto* cashShop = ui.IfVisible<CUIZazaCashNew>();
    return !IsAnyOpen(while_open::kHoldsEnter) && !(cashShop && cashShop->IsChargePageShown());
}

void CUIChatInput::SetLangIndicator()
{
    const std::string& sign = GetUIString(IsChineseImeActive() ? kUIStringChinese : kUIStringLatin);
    if (sign != m_language->GetString())
        m_language->SetString(sign);
}

void CUIChatInput::SetActive(bool open)
{
    // A hidden line would swallow the keys, also the one that shows the interface again.
    open = open && g_pGameEng->IsInterfaceShown() && !g_pMyPlayer->m_classChange.presenting;
    if (m_open && !open)
        m_left = HasWords() ? m_edit->GetString() : "";
    m_open = open;
    for (CJ8UIBase* part : GetChildren())
        part->SetVisible(open);
    if (CUIChatMode* modes = g_pChatMgr->GetChatMode())
    {
        modes->Fold();
        modes->SetVisible(open);
    }

    if (!open)
    {
        // Its only button goes with the line.
        if (CUIChatID* names = g_pChatMgr->GetChatID())
            names->SetVisible(false);
        return m_edit->KillFocus();
    }
    m_edit->SetFocus();
    PlaceCaret();
}

bool CUIChatInput::HasWords() const
{
    return !WordsOf(m_edit->GetString()).empty();
}

void CUIChatInput::PlaceCaret()
{
    const std::string& line = m_edit->GetString();
    m_edit->SetCaret(line.starts_with(kToNobody) ? kPrefixLength : line.size());
}

void CUIChatInput::AlignRight(int x)
{
    m_rightImage->SetPos(x - m_rightImage->GetWidth(), m_rightImage->GetPos().y);
    SetRightEdge(*m_centreImage, m_rightImage->GetPos().x);
    SetRightEdge(*m_edit, m_rightImage->GetPos().x);
}

// ---- What the line holds

void CUIChatInput::SetLine(std::string_view text)
{
    m_links.Clear();
    KeepRoomForTags();
    m_keptWhisper.clear();
    m_left.clear();
    m_waiting.clear();
    m_edit->SetString(text);
}

void CUIChatInput::OpenWithSlash()
{
    SetActive(true);
    // The next words are for the same person.
    const std::string kept = m_keptWhisper;
    SetLine("/");
    m_keptWhisper = kept;
}

void CUIChatInput::ResetInput()
{
    SetLine("");
    FollowChannel();
}

void CUIChatInput::FollowChannel()
{
    BeginAnewBehindLeft();
    const ChatMode channel = g_pChatMgr->GetChatMode()->GetMode();
    // Whom a whisper names already, the player has chosen.
    if (!m_edit->HasFocus() || (channel == ChatMode::Whisper && NamesSomebody()))
        return;
    Address(PrefixOf(channel));
    if (channel == ChatMode::Whisper)
        SetWhisperPrefix(g_pChatMgr->GetChatID()->GetSelectedID());
}

bool CUIChatInput::NamesSomebody() const
{
    const std::string line = m_edit->GetString().substr(ReplacedLength(m_edit->GetString()));
    return line.size() > kPrefixLength && line.starts_with(PrefixOf(ChatMode::Whisper)) &&
           !line.starts_with(kToNobody);
}

void CUIChatInput::SetWhisperPrefix(std::string_view name)
{
    if (name.empty())
        return;
    BeginAnewBehindLeft();
    const std::string start = std::string(PrefixOf(ChatMode::Whisper)).append(name).append(" ");
    Address(start);
    m_keptWhisper = start;
}

// What has been typed stays, but for what was left in a line that had been closed: it was meant for others.
void CUIChatInput::Address(std::string_view start)
{
    const std::string line = m_edit->GetString();
    std::string_view words = WordsOf(line);
    if (line.substr(0, line.size() - words.size()) == start)
        return;
    if (!m_left.empty())
        words = line.starts_with(m_left) ? std::string_view(line).substr(m_left.size()) : "";
    m_left.clear();
    words.remove_prefix(std::min(words.find_first_not_of(' '), words.size()));
    if (start == PrefixOf(ChatMode::Whisper) && !words.empty())
        start = kToNobody;

    m_keptWhisper.clear();
    m_waiting = start == kToNobody ? " " + std::string(words) : "";
    m_edit->SetString(std::string(start).append(words));
    m_links.Follow(m_edit->GetString());
    KeepRoomForTags();
    PlaceCaret();
    if (!words.empty())
        g_Attention.NoteWriting(*m_edit);
}

// A channel's sign right behind what was left in the closed line is the start of another one. Behind a
// whisper only another name is: private words do not become public by the sign that they begin with.
void CUIChatInput::BeginAnewBehindLeft()
{
    const std::string line = m_edit->GetString();
    if (m_left.empty() || !line.starts_with(m_left))
        return;
    constexpr std::string_view kWhisper = PrefixOf(ChatMode::Whisper);
    const std::string next = line.substr(m_left.size());
    if (!(m_left.starts_with(kWhisper) ? next.starts_with(kWhisper) : HasPrefix(next)))
        return;
    m_edit->SetString(next);
    m_left.clear();
    m_waiting.clear();
}

void CUIChatInput::KeepWhisper(const std::string& start)
{
    SetLine(start);
    m_keptWhisper = start;
}

void CUIChatInput::HistoryOlder()
{
    if (m_historyCursor < m_history.size())
        KeepUnsent();
    // The oldest may just have made room.
    if (m_historyCursor < m_history.size())
        Recall(m_history[m_historyCursor++]);
}

void CUIChatInput::HistoryNewer()
{
    if (m_historyCursor == 0)
        return;
    KeepUnsent();
    // The way back to what has not been sent has no step in vain.
    if (m_holdsUnsent && m_historyCursor > 1 && IsShown(m_history[m_historyCursor - 1]))
        --m_historyCursor;
    Recall(m_history[--m_historyCursor]);
}

// Another line is to take the place of this one, which comes back like those that have been sent.
void CUIChatInput::KeepUnsent()
{
    const std::string& line = m_edit->GetString();
    if (!HasWords() || line == "/" ||
        std::ranges::any_of(m_history, [this](const std::string& sent) { return IsShown(sent); }))
        return;
    AddToHistory(m_links.WithTags(line));
    ++m_historyCursor;
    m_holdsUnsent = true;
}

void CUIChatInput::AddToHistory(std::string text)
{
    if (m_history.size() == kMaxHistory)
        m_history.pop_back();
    m_history.push_front(std::move(text));
}

bool CUIChatInput::IsShown(std::string_view sent) const
{
    return chat_tags::StripItemTags(sent) == m_edit->GetString();
}

void CUIChatInput::Recall(std::string_view line)
{
    const std::string shown = chat_tags::StripItemTags(line);
    SetLine(shown);
    if (shown.starts_with(kToNobody))
        m_waiting = shown.substr(kPrefixLength);
    PlaceCaret();
    g_Attention.NoteWriting(*m_edit);
}

// ---- Sending

// What is typed right behind a channel's prefix counts in its place, and behind the name that the line has
// kept only another name.
size_t CUIChatInput::ReplacedLength(std::string_view line) const
{
    if (const size_t kept = m_keptWhisper.size(); kept > 0 && line.starts_with(m_keptWhisper))
        return line.substr(kept).starts_with(PrefixOf(ChatMode::Whisper)) ? kept : 0;
    size_t length = 0;
    while (HasPrefix(line.substr(length)))
    {
        const std::string_view next = line.substr(length + kPrefixLength);
        if (!HasPrefix(next) && !next.starts_with('/'))
            break;
        length += kPrefixLength;
    }
    return length;
}

// A slip sends nothing. The name that the line has kept stays, or the next words would be for everybody.
bool CUIChatInput::GoBackToKeptWhisper()
{
    if (m_keptWhisper.empty() || !m_edit->GetString().starts_with(m_keptWhisper))
        return false;
    KeepWhisper(std::string(m_keptWhisper));
    return true;
}

// Until somebody is named nothing is sent, and nothing is lost: a sentence that goes on in the place for the
// name joins the words that wait.
bool CUIChatInput::AwaitsName()
{
    constexpr std::string_view kPrefix = PrefixOf(ChatMode::Whisper);
    const std::string line = m_edit->GetString();
    const size_t waiting = line.rfind(m_waiting);
    if (m_waiting.empty() || !line.starts_with(kPrefix) || waiting == line.npos || waiting < kPrefixLength)
        return false;
    const std::string typed(Trim(std::string_view(line).substr(kPrefixLength, waiting - kPrefixLength)));
    const bool isSentence = typed.starts_with('/') || typed.find(' ') != typed.npos;
    if (!typed.empty() && (!isSentence || typed.starts_with(kPrefix)))
        return false;

    m_waiting = line.substr(waiting) + (typed.empty() ? "" : " " + typed);
    m_edit->SetString(std::string(kPrefix) + m_waiting);
    PlaceCaret();
    g_Attention.NoteWriting(*m_edit);
    return true;
}

void CUIChatInput::Submit()
{
    BeginAnewBehindLeft();
    if (AwaitsName())
        return g_pChatMgr->ExplainWhisper();
    const size_t replaced = ReplacedLength(m_edit->GetString());
    const std::string shown = m_edit->GetString().substr(replaced);
    if (std::ranges::find(kPrefixes, shown) != std::end(kPrefixes))
    {
        GoBackToKeptWhisper();
        return SetActive(false);
    }
    // A link that is typed by hand could claim anything.
    if (Contains(shown, chat_tags::kItemOpen) || Contains(shown, chat_tags::kItemClose))
    {
        if (!GoBackToKeptWhisper())
            SetLine("");
        return;
    }
    if (shown.starts_with(PrefixOf(ChatMode::Whisper)) && !AcceptWhisper(shown.substr(kPrefixLength)))
        return;

    std::string text = m_links.WithTags(m_edit->GetString()).substr(replaced);
    if (!HasPrefix(text) && !text.starts_with('/') && !AddSign(text))
        return;
    if (std::exchange(m_holdsUnsent, false))
        std::erase(m_history, text);
    AddToHistory(text);
    m_historyCursor = 0;

    const bool isCommand = text.starts_with('/');
    const ChatMode mode = ParsePrefix(text);
    if (isCommand && !m_keptWhisper.empty())
        KeepWhisper(std::string(m_keptWhisper));
    else
        ResetInput();
    // Whoever has spoken wants to see the answer. Commands are answered by the system.
    const size_t kind = std::min(static_cast<size_t>(mode), static_cast<size_t>(ChatLineKind::System));
    for (const auto& list : g_pChatMgr->GetListWindows())
        list->ShowEnd(static_cast<ChatLineKind>(kind));
    if (mode == ChatMode::Nothing || (mode == ChatMode::Shout && !IsShoutsTurn()))
        return;

    if (g_pChatMgr->SendChat(mode, text) && mode == ChatMode::Shout)
        m_lastShoutTime = GetElapsedTime();
    // The next one goes to the same person, even when this one has been refused or has said nothing.
    if (mode == ChatMode::Whisper)
        SetWhisperPrefix(text.substr(0, text.find(' ')));
}

bool CUIChatInput::AddSign(std::string& text)
{
    const ChatMode channel = g_pChatMgr->GetChatMode()->GetMode();
    const std::string_view sign = PrefixOf(channel);
    if (channel == ChatMode::Whisper)
    {
        // The button does not say to whom.
        m_left.clear();
        FollowChannel();
        if (!NamesSomebody())
            g_pChatMgr->ExplainWhisper();
        return false;
    }
    // Its blank alone may have gone.
    if (!sign.empty() && text.starts_with(sign.front()))
        text.erase(0, 1);
    if (text.empty())
    {
        SetActive(false);
        return false;
    }
    text.insert(0, sign);
    return true;
}

bool CUIChatInput::AcceptWhisper(std::string_view nameAndMessage)
{
    const size_t blank = nameAndMessage.find(' ');
    if (blank == nameAndMessage.npos)
        return true;  // the chat manager explains how to whisper

    if (blank == 0 || (nameAndMessage.starts_with('[') && !nameAndMessage.starts_with("[GM]")))
    {
        if (!GoBackToKeptWhisper())
            ResetInput();
    }
    else if (blank + 1 == nameAndMessage.size())
    {
        KeepWhisper(std::string(PrefixOf(ChatMode::Whisper)).append(nameAndMessage));
        SetActive(false);
    }
    else
        return true;
    return false;
}

ChatMode CUIChatInput::ParsePrefix(std::string& text)
{
    // Only the client itself may ask to be brought home.
    if (text.starts_with("/home"))
        return ChatMode::Nothing;

    for (size_t channel = 1; channel < kChatChannelCount; ++channel)
    {
        if (text.starts_with(kPrefixes[channel]))
        {
            text.erase(0, kPrefixes[channel].size());
            return static_cast<ChatMode>(channel);
        }
    }
    if (!text.starts_with('/'))
        return ChatMode::Normal;

    const std::string_view words = std::string_view(text).substr(1);
    if (const std::string& notice = GetTableString(kTextNoticeCommand);
        !notice.empty() && Contains(words, notice))
        return g_pUIHandler->IsAnyVisible<CUIAuctionHouse>() ? ChatMode::Nothing : ChatMode::PlayerNotice;
    return SendEmotion(words) ? ChatMode::Nothing : ChatMode::Command;
}

bool CUIChatInput::IsShoutsTurn() const
{
    if (!CChatMgr::CanAffordShout())
        return false;

    const int secondsLeft = kSecondsBetweenShouts - std::max(0, ToInt(GetElapsedTime() - m_lastShoutTime));
    if (secondsLeft > 0)
        g_pMsgMgr->ShowMessage(kMessageShoutTooSoon, secondsLeft, chat_colour::kShoutRefused);
    return secondsLeft <= 0;
}

bool CUIChatInput::SendEmotion(std::string_view words)
{
    if (!CanEmote())
        return false;

    // The plain emote has no row, and goes out with the sound and row of the one before it.
    const std::string& plain = GetTableString(kTextPlainEmote);
    const std::optional<uint8_t> motion =
        words == (plain.empty() ? " " : plain) ? uint8_t{0} : FindEmotion(words);
    if (!motion)
        return false;

    // The motion ends on the feet.
    if (g_pMyPlayer->m_bMeditating)
        CUIGameInfo::RequestModeToggle();
    Send(Request(Command::Chat, ChatSub::Emote)
             .U8(*motion)
             .I32(m_lastEmote.soundId)
             .I32(m_lastEmote.rowNumber));
    return true;
}

std::optional<uint8_t> CUIChatInput::FindEmotion(std::string_view words)
{
    for (const std::string_view word : SplitText(words, " \t,.;"))
    {
        for (int index = 0; !word.empty() && index < g_pTableMgr->emotions.Count(); ++index)
        {
            const EmotionRow& row = *g_pTableMgr->emotions.GetRowByIndex(index);
            if (row.disabled || row.keyword != word ||
                (row.classCode != 0 && row.classCode != g_pMyPlayer->m_iClass))
                continue;

            m_lastEmote = {row.soundId, index + 1};
            return row.motion;
        }
    }
    return std::nullopt;
}

// ---- Item links

void CUIChatInput::AddItemLink(std::string_view link)
{
    BeginAnewBehindLeft();
    std::string line = m_edit->GetString();
    if (EndsInWhispersName(line))
        line += ' ';
    const bool hasRoom = m_edit->HasFocus() && m_links.Append(line, link);
    KeepRoomForTags();
    if (!hasRoom)
        return;

    m_edit->SetString(line);
    if (line.starts_with(kToNobody))
        m_waiting = line.substr(kPrefixLength);
    g_Attention.NoteWriting(*m_edit);
}

void CUIChatInput::FollowTyping()
{
    const std::string line = m_links.FollowTyping(m_edit->GetString());
    if (line != m_edit->GetString())
        m_edit->SetString(line);
    KeepRoomForTags();
    // What is written from now on is new.
    if (WordsOf(line).empty())
        m_left.clear();
}

void CUIChatInput::KeepRoomForTags()
{
    if (!Changed(m_roomForTags, m_links.AddedLength()))
        return;
    const size_t caret = m_edit->GetCaret();
    m_edit->SetMaxLength(static_cast<int>(ChatLinks::kMaxLength - m_roomForTags));
    m_edit->SetCaret(caret);
}
