/*
 * Catches what the game would tell the player, by making itself the sink of g_pMsgMgr, which must
 * exist for as long as this object does. Boxes, chat lines and notices land in one list in the
 * order in which they come, while traces and sounds are dropped.
 */
#pragma once

#include "data/MessageSink.h"
#include "data/MsgMgr.h"
#include "tests/support/TestWorld.h"

// Collects the messages while it lives.
class Messages : public MessageSink
{
public:
    Messages() { g_pMsgMgr->SetSink(this); }
    // Leaves no sink behind instead of restoring an earlier one, so two of these should not live
    // at the same time.
    ~Messages() override { g_pMsgMgr->SetSink(nullptr); }

    // Empties the list as well, so the next call gives just what has come since.
    std::vector<std::string> Take() { return std::exchange(m_lines, {}); }
    // What hears the answer to the last question; empty without one.
    AnswerCallback TakeAnswer() { return std::exchange(m_onAnswer, {}); }

private:
    void ShowBox(const std::string& text, BoxStyle, AnswerCallback onAnswer) override
    {
        // A later box replaces the callback of an earlier one, even if it brings none itself,
        // while the texts of both stay in the list.
        m_lines.push_back(text);
        m_onAnswer = std::move(onAnswer);
    }
    void EndWaitingBox() override {}
    void AddChatLine(const std::string& text, Color) override { m_lines.push_back(text); }
    void ShowNotice(DisplayKind, const std::string& text, Color) override { m_lines.push_back(text); }
    void Trace(const std::string&) override {}
    void PlaySound(int32_t, const Vector3*) override {}
    bool VoicesOn() const override { return false; }
    int PlayerClassCode() const override { return TestWorld::kClass; }

    std::vector<std::string> m_lines;
    AnswerCallback m_onAnswer;
};
