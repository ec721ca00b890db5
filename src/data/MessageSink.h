#pragma once

#include "base/Color.h"
#include "data/BoxStyle.h"
#include "data/rows/TextRows.h"

struct Vector3;

// What the message manager needs of the layers above it.
class MessageSink
{
public:
    virtual ~MessageSink() = default;

    virtual void ShowBox(const std::string& text, BoxStyle style, AnswerCallback onAnswer) = 0;
    virtual void EndWaitingBox() = 0;
    virtual void AddChatLine(const std::string& text, Color colour) = 0;

    // `kind` is Notice or NoticeLine.
    virtual void ShowNotice(DisplayKind kind, const std::string& text, Color colour) = 0;

    virtual void Trace(const std::string& text) = 0;

    virtual void PlaySound(int32_t soundId, const Vector3* position) = 0;
    virtual bool VoicesOn() const = 0;

    // 0 while there is no local player.
    virtual int PlayerClassCode() const = 0;
};
