/*
 * Plays an NPC's speech page by page: the words are written out over time, then come either an
 * arrow to the next page or the answer buttons. SetDialogue starts a speech and clears the old
 * answers, so SetButton must follow it, and SetVisible opens the window on the first page of
 * answers. Tick drives the writing and closes the window when the NPC is gone or too far away.
 * Clicks, Enter and Tick all end a page through FinishText, which settles what is shown next.
 */
#include "windows/quest/UIQuestIllustration.h"

#include "base/CodePage.h"
#include "input/LocalInput.h"
#include "ui/Attention.h"
#include "ui/ChildBinder.h"
#include "ui/UIScreen.h"
#include "windows/items/UIItemIcon.h"
#include "windows/quest/NpcTalk.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr std::string_view kTypingSound = "Snd\\NPC_Talk_Typing.wav";
constexpr std::string_view kOpenSound = "Snd\\NpcTalkOpen.wav";
constexpr std::string_view kCloseSound = "Snd\\NpcTalkClose.wav";

constexpr int kPortraitLeft = 10;
constexpr int kButtonsRight = 30;
constexpr int kButtonsFromBottom = 3;  // in heights of a button
constexpr int kTextGap = 60;           // right of the portrait
constexpr int kTextToButtons = 20;

constexpr int kLargeScreen = 1281;
struct Fonts
{
    int name;
    int words;
};
constexpr Fonts kFonts{15, 13};
constexpr Fonts kLargeFonts{19, 17};

constexpr float kCharactersPerSecond = 60;
constexpr float kArrowFrameSeconds = 0.2f;
constexpr float kArrowPeriod = 1.1f;

int PlayAtPlayer(std::string_view fileName)
{
    return g_pSoundMgr->PlaySound(fileName, &g_pMyPlayer->GetPosition());
}
}  // namespace

CUIQuestIllustration::CUIQuestIllustration() : CJ8UIBase(Escape::Closes) {}

CUIQuestIllustration::~CUIQuestIllustration()
{
    // The sound manager may be gone before this window. The farewell is not stopped here.
    if (!g_pSoundMgr)
        return;
    g_pSoundMgr->StopSound(m_typingSound);
    g_pSoundMgr->StopSound(m_openSound);
}

bool CUIQuestIllustration::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIQuestIllustration");
    m_body = bind.Control("image_body");
    m_portrait = bind.Image("image_npc").Hide();
    m_name = bind.Text("string_name");
    m_words = bind.Text("string_cont");
    m_buttons = bind.Buttons<kAnswerCount>("button_%d").Hide().OnClick([this](int answer) {
        npc_talk::SendAnswer(m_values[answer]);
    });
    m_nextButton = bind.Button("button_next").Caption("").Hide().OnEachClick([this] { TurnPage(); });
    m_arrowFrames =
        bind.Images<3>("NextImg_%d").Hide().On(UIMessage::ImageLeftPress, [this](int) { GoOn(); });
    for (CJ8UIImage* frame : m_arrowFrames)
        frame->SetClickable(true);
    BindRewards(bind);
    Arrange();
    return true;
}

// The buttons of a page stand one upon the other, the first at the bottom.
void CUIQuestIllustration::Arrange()
{
    const auto [width, height] = g_UIScreen.size;
    const int top = height - m_body->GetHeight();
    SetRegion({0, top, width, height});
    m_body->SetRegion(GetRegion());
    m_portrait->SetPos(kPortraitLeft, height - m_portrait->GetHeight());

    const int buttonHeight = m_buttons[0]->GetHeight();
    const int buttonsLeft = width - kButtonsRight - m_buttons[0]->GetWidth();
    for (size_t i = 0; i < m_buttons.size(); ++i)
    {
        // Rows are counted from the bottom and begin again on each page. On a screen 768 high with
        // buttons of 20, the first has its top at 768 - 20 - 3 * 20 = 688 and the second at 668.
        const int row = static_cast<int>(i) % kAnswersPerPage + kButtonsFromBottom;
        m_buttons[i]->SetPos(buttonsLeft, height - m_buttons[i]->GetHeight() - row * buttonHeight);
    }
    m_nextButton->SetPos(width - 2 * m_nextButton->GetWidth(), height - 2 * m_nextButton->GetHeight() + 5);
    for (CJ8UIImage* frame : m_arrowFrames)
        frame->SetPos(width - 2 * frame->GetWidth(), height - 2 * frame->GetHeight());

    // A width of 1280 still gets the small fonts, 1281 the large ones.
    const Fonts& fonts = width < kLargeScreen ? kFonts : kLargeFonts;
    m_name->SetFontHeight(fonts.name);
    m_name->SetPos((width - m_name->GetWidth()) / 2, top + m_name->GetHeight() / 2);
    m_words->SetFontHeight(fonts.words);
    // The words hang below the name, so the name must have its place first. They run from the
    // portrait to the buttons, whose left edge was worked out above.
    const int textTop = m_name->GetPos().y + 2 * m_name->GetHeight();
    m_words->SetRegion({m_portrait->GetWidth() + kTextGap, textTop, buttonsLeft - kTextToButtons,
                        textTop + m_words->GetHeight()});
}

void CUIQuestIllustration::OnScreenResized()
{
    Arrange();
    ArrangeRewards();
    CJ8UIBase::OnScreenResized();
}

// ---- A page

void CUIQuestIllustration::SetDialogue(int32_t npcId, int32_t scriptId)
{
    // If no speech is found, the old page and its answers stay as they are.
    if (!ShowPage(npcId, scriptId))
        return;
    // This is done here and not in ShowPage, because GoOn uses ShowPage to reach the next page of
    // the same speech, and the answers must last until its end.
    m_values.fill(0);
    m_pages.SetCount(0);
    ClearRewards();
}

bool CUIQuestIllustration::ShowPage(int32_t npcId, int32_t scriptId)
{
    const std::optional<npc_talk::Speech> speech = npc_talk::FindSpeech(npcId, scriptId);
    if (!speech)
        return false;

    m_npcId = npcId;
    m_nextScriptId = speech->nextScriptId;
    m_portrait->SetTexture(speech->portrait);
    m_portrait->SetUVRect(0, 0, 1, 1);
    m_portrait->SetVisible(true);
    m_name->SetString(speech->speaker);

    // The sound loops, and its handle is overwritten on the next line. It has to be stopped first,
    // as nothing could stop it afterwards.
    g_pSoundMgr->StopSound(m_typingSound);
    m_typingSound = PlayAtPlayer(kTypingSound);
    g_pSoundMgr->SetSoundLoopCount(m_typingSound, true);

    // The villagers' words are written for both windows.
    m_text = speech->text;
    std::ranges::replace(m_text, '|', '\n');
    m_written = 0;
    m_charactersDue = 0;
    m_isWritten = false;
    m_words->SetString("");
    m_arrow.Stop();
    ShowArrow();

    // Answers stay hidden until the last page is written. FinishText brings them back.
    for (CJ8UIButton* button : m_buttons)
        button->SetVisible(false);
    m_nextButton->SetVisible(false);
    return true;
}

bool CUIQuestIllustration::SetButton(int32_t menuId, int32_t value, int index)
{
    const std::string* answer = npc_talk::FindAnswer(menuId);
    if (!answer || index >= static_cast<int>(kAnswerCount))
        return false;
    m_buttons[index]->SetText(*answer);
    m_buttons[index]->SetUsable(true);
    m_values[index] = value;
    // The last call decides the count, so answers are to be set in rising order: index 4 makes it
    // 5, and a later call with index 1 would cut it to 2.
    m_pages.SetCount(index + 1);
    return true;
}

bool CUIQuestIllustration::GoesOn() const
{
    return !m_isWritten || m_nextScriptId != 0 || m_pages.count > 0;
}

void CUIQuestIllustration::WriteOn()
{
    // An empty text is finished at the first tick.
    if (m_written == m_text.size())
        return FinishText();
    // A frame of 0.05 seconds makes 60 * 0.05 = 3 characters due. Fractions stay in
    // m_charactersDue for the next frame, so the speed does not hang on the frame rate.
    m_charactersDue += kCharactersPerSecond * g_fFrameTime;
    for (; m_charactersDue >= 1 && m_written < m_text.size(); --m_charactersDue)
        m_written += cp949::CharSize(m_text, m_written);
    m_words->SetString(std::string_view(m_text).substr(0, m_written));
}

void CUIQuestIllustration::FinishText()
{
    m_isWritten = true;
    m_words->SetString(m_text);
    g_pSoundMgr->StopSound(m_typingSound);
    // A page with another after it gets the arrow. Buttons are for the last page only.
    if (m_nextScriptId != 0)
        return m_arrow.Start();
    ShowButtons();
    g_Attention.Renew(*this, true, true);
}

void CUIQuestIllustration::GoOn()
{
    // The first call completes a page that is still being written, the next one turns to the
    // following page. On a last page that is written out nothing happens, and the player has to
    // choose an answer.
    if (!m_isWritten)
        FinishText();
    else if (m_nextScriptId != 0)
        ShowPage(m_npcId, m_nextScriptId);
}

// ---- Answers

// One without a value ends the page's, unless it is the first.
void CUIQuestIllustration::ShowButtons()
{
    for (CJ8UIButton* button : m_buttons)
        button->SetVisible(false);
    const int first = m_pages.First();
    // Values 7, 0, 9 show the first button only, as the loop ends at the 0. Values 0, 5 hide the
    // first and show the second.
    for (int i = first; i < first + m_pages.Shown() && (m_values[i] != 0 || i == first); ++i)
        m_buttons[i]->SetVisible(m_values[i] != 0);
    m_nextButton->SetVisible(m_pages.PageCount() > 1);
}

// The first page follows the last.
void CUIQuestIllustration::TurnPage()
{
    if (!m_pages.Turn(1))
        m_pages.ShowPage(0);
    ShowButtons();
}

void CUIQuestIllustration::ShowArrow()
{
    // The first two frames last 0.2 seconds each, and the third stays for the rest of the 1.1: at
    // 1.0 seconds, 1.0 / 0.2 gives 5, which is cut to 2.
    const int frame =
        std::min(2, static_cast<int>(std::fmod(m_arrow.Seconds(), kArrowPeriod) / kArrowFrameSeconds));
    for (int i = 0; CJ8UIImage * image : m_arrowFrames)
        image->SetVisible(m_arrow.IsRunning() && i++ == frame);
}

// ---- The window

void CUIQuestIllustration::SetVisible(bool visible)
{
    // This happens on hiding too, so a second SetVisible(false) would cut off the farewell that
    // the first one began.
    g_pSoundMgr->StopSound(farewell);
    if (visible)
    {
        Arrange();
        m_pages.ShowPage(0);
        // IsVisible still tells the old state, because the base class is called last. A window
        // that is already open does not play the sound again.
        if (!IsVisible())
            m_openSound = PlayAtPlayer(kOpenSound);
    }
    else
    {
        g_pSoundMgr->StopSound(m_typingSound);
        g_pSoundMgr->StopSound(voice);
        // The id is set to 0 as it is taken, so one farewell is played once.
        if (farewellId != 0)
            farewell = g_pSoundMgr->PlaySoundByID(std::exchange(farewellId, 0), &g_pMyPlayer->GetPosition());
        m_values.fill(0);
        m_arrow.Stop();
        ShowArrow();
        m_nextButton->SetVisible(false);
        m_words->SetString("");
        m_written = 0;
        m_isWritten = false;
    }
    CJ8UIBase::SetVisible(visible);
}

void CUIQuestIllustration::Close()
{
    PlayAtPlayer(kCloseSound);
    SetVisible(false);
}

MouseResult CUIQuestIllustration::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const bool isOnIt = TakesMouse() && IsIn(point);
    if (isOnIt && (flags & mouse::kRightPress))
        Close();
    else if (isOnIt && (flags & mouse::kLeftPress) && !m_isWritten)
        FinishText();
    else
        return CJ8UIBase::MouseProc(flags, point, previous);
    return kMouseTaken;
}

void CUIQuestIllustration::Tick()
{
    if (!IsVisible())
        return;

    // With no distance to measure the window goes without a sound, while walking out of reach
    // closes it with the closing sound.
    const std::optional<float> distance = npc_talk::Distance();
    if (!distance)
        return SetVisible(false);
    if (distance > npc_talk::kReach)
        return Close();

    if (!m_isWritten)
        WriteOn();
    // Enter is looked at after the writing, so if WriteOn has just finished the page, the same
    // tick can already turn it.
    if (g_pLocalInput->TakeNewEnter())
        GoOn();
    ShowArrow();
    CJ8UIBase::Tick();
}
