#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"

class CJ8UIButton;
class CJ8UIEdit;
class CJ8UIString;
class ChildBinder;
class CPlayer;

// The window in which a new character gets its name, class, looks and faction.
class CUICharacterDetail : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

    const std::string& GetName() const;
    // By how much the turn buttons turn the character in this frame, in radians.
    float GetTurnAmount() const { return m_fTurnAmount; }

    // Steps the character's class, and shows that and the looks that come with it.
    void ChangeClass(CPlayer& character, int step);
    void SetFactionMark(uint8_t kind);

private:
    void BindChoices(const ChildBinder& bind);
    void BindCommands(const ChildBinder& bind);

    CJ8UIButton* m_pFactionPrev = nullptr;
    CJ8UIButton* m_pFactionNext = nullptr;
    CJ8UIBase* m_pFactionMark = nullptr;
    CJ8UIString* m_pClassShow = nullptr;
    CJ8UIString* m_pHeadShow = nullptr;
    CJ8UIString* m_pFaceShow = nullptr;
    CJ8UIString* m_pScaleShow = nullptr;
    CJ8UIEdit* m_pEditName = nullptr;
    CJ8UIButton* m_pTurnLeft = nullptr;
    CJ8UIButton* m_pTurnRight = nullptr;

    std::optional<TimePoint> m_fTurnLastTime;
    float m_fTurnAmount = 0;
};
