#pragma once

#include "data/MessageSink.h"

// Takes the message manager's messages to the message box, the chat and the speakers.
class GameMessageSink : public MessageSink
{
public:
    void ShowBox(const std::string& text, BoxStyle style, AnswerCallback onAnswer) override;
    void EndWaitingBox() override;
    void AddChatLine(const std::string& text, uint32_t colour) override;
    void ShowNotice(DisplayKind kind, const std::string& text, uint32_t colour) override;
    void Trace(const std::string& text) override;
    void PlaySound(int32_t soundId, const Vector3* position) override;
    bool VoicesOn() const override;
    int PlayerClassCode() const override;
};
