#include "procedures/GameMessageSink.h"

#include "base/Unbuilt.h"
#include "engine/sound/J8SoundMgr.h"
#include "procedures/GameProc.h"
#include "settings/OptionMgr.h"
#include "ui/UIMsgBox.h"
#include "world/MyPlayer.h"

void GameMessageSink::ShowBox(const std::string& text, BoxStyle style, AnswerCallback onAnswer)
{
    CGameProc::ShowMessageBox(text, style, std::move(onAnswer));
}

void GameMessageSink::HideBox()
{
    if (CGameProc::s_pMsgBox)
        CGameProc::s_pMsgBox->SetVisible(false);
}

void GameMessageSink::AddChatLine(const std::string&, uint32_t)
{
    UNBUILT();
}

void GameMessageSink::ShowNotice(DisplayKind, const std::string&, uint32_t)
{
    UNBUILT();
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
    return g_pMyPlayer ? g_pMyPlayer->m_iClass : 0;
}
