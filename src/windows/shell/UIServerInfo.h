#pragma once

#include "ui/J8UIBase.h"

// A small plate beside the mini-map with the name of the server, and signs for its experience and money.
class CUIServerInfo : public CJ8UIBase
{
public:
    enum class Topic
    {
        Server,
        Experience,
    };

    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Render() override;

    static void ShowTooltip(Topic topic);

private:
    CJ8UIBase* m_experienceArea = nullptr;
    CJ8UIImage* m_experience = nullptr;
    CJ8UIImage* m_money = nullptr;
};
