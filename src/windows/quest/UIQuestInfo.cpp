/*
 * Fills a titled picture from the table of quest images, by the id last set. The row is looked up
 * again at each showing.
 */
#include "windows/quest/UIQuestInfo.h"

#include "data/TableMgr.h"
#include "ui/ChildBinder.h"
#include "world/ConversationMusic.h"

bool CUIQuestInfo::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIQuestInfo");
    m_title = bind.Text("String_Title");
    m_picture = bind.Image("Quest_Info");
    bind.Button("Button_Close").OnClick([this] { Close(); });
    return true;
}

void CUIQuestInfo::SetImage(int32_t imageId)
{
    m_imageId = imageId;
    const QuestImageRow* row = g_pTableMgr->questImages.Find(imageId);
    if (row)
        m_title->SetString(row->title);
    // An id without a row gets the plain background picture.
    m_picture->SetTexture(row ? row->file : "UI\\DXT\\quest_bgImg.dxt");
    // The rectangle is in fractions of the texture, so 0 to 1 shows the whole picture whatever its
    // size.
    m_picture->SetUVRect(0, 0, 1, 1);
}

void CUIQuestInfo::SetVisible(bool visible)
{
    if (visible)
        SetImage(m_imageId);
    CJ8UIBase::SetVisible(visible);
}

void CUIQuestInfo::Close()
{
    g_ConversationMusic.Stop();
    SetVisible(false);
}
