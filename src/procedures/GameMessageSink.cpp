/*
 * Passes messages on to the shared message box, the chat windows and the sound manager. Chat lines
 * and notices go to the log while there is no g_pUIHandler, so that their text is still recorded
 * somewhere; a trace is dropped then.
 */
#include "procedures/GameMessageSink.h"

#include "base/Log.h"
#include "data/Texts.h"
#include "engine/sound/J8SoundMgr.h"
#include "procedures/GameProc.h"
#include "settings/OptionMgr.h"
#include "ui/UIMsgBox.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/UIChatNotice.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextSystem = 230;

// There is a chat only in the main game.
void LogUnseen(const std::string& text)
{
    WriteLog("Message outside the game: {}", text);
}
}  // namespace

void GameMessageSink::ShowBox(const std::string& text, BoxStyle style, AnswerCallback onAnswer)
{
    CGameProc::ShowMessageBox(text, style, std::move(onAnswer));
}

void GameMessageSink::EndWaitingBox()
{
    // The box is made when the first message is shown, so there may be none yet.
    if (CGameProc::s_pMsgBox)
        CGameProc::s_pMsgBox->EndWaiting();
}

void GameMessageSink::AddChatLine(const std::string& text, uint32_t colour)
{
    if (g_pUIHandler)
        g_pUIHandler->AddChatMessage(ChatLineKind::System, GetTableString(kTextSystem), text, colour);
    else
        LogUnseen(text);
}

// The colour goes unused: the kind alone decides between a red notice and an ordinary notice line.
void GameMessageSink::ShowNotice(DisplayKind kind, const std::string& text, uint32_t)
{
    if (!g_pUIHandler)
        LogUnseen(text);
    else if (kind == DisplayKind::Notice)
        g_pUIHandler->GetChatMgr()->GetChatNotice()->AddRedNotice(text);
    else
        g_pUIHandler->GetChatMgr()->AddNoticeLine(text);
}

void GameMessageSink::Trace(const std::string& text)
{
    if (g_pUIHandler)
        g_pUIHandler->GetChatMgr()->TraceSent(text);
}

void GameMessageSink::PlaySound(int32_t soundId, const Vector3* position)
{
    g_pSoundMgr->PlaySoundByID(soundId, position);
}

bool GameMessageSink::VoicesOn() const
{
    return g_pOptionMgr->voiceOn;
}

int GameMessageSink::PlayerClassCode() const
{
    // 0 means that there is no player yet.
    return g_pMyPlayer ? g_pMyPlayer->m_iClass : 0;
}
