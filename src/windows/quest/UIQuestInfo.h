#pragma once

#include "ui/J8UIBase.h"

class CJ8UIImage;
class CJ8UIString;

// A picture with a title that belongs to a quest. Closing it ends the conversation's music.
class CUIQuestInfo : public CJ8UIBase
{
public:
    // By its id in the table of quest pictures.
    void SetImage(int32_t imageId);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Close() override;

private:
    CJ8UIString* m_title = nullptr;
    CJ8UIImage* m_picture = nullptr;
    int32_t m_imageId = 0;
};
