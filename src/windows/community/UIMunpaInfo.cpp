/*
 * Shows the name and the emblem of the player's guild. The name is read from g_OwnGuild whenever
 * visibility is set and on each visible tick, while the emblem is handed in through SetGuildEmblem
 * and drawn by Render once m_hasEmblem is set.
 */
#include "windows/community/UIMunpaInfo.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "ui/UIMsgBox.h"
#include "windows/shell/CommonTexts.h"
#include "world/MunpaDataMgr.h"
#include "world/OwnGuild.h"
#include "world/characters/Appearance.h"

CUIMunpaInfo::CUIMunpaInfo() : CJ8UIBase(Escape::Closes) {}

bool CUIMunpaInfo::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMunpaInfo");
    m_texts = bind.Texts<3>("String_%d");
    m_emblemArea = bind.Control("Area_Mark");
    bind.Button("Button_OK").Caption(GetUIString(kTextOk)).OnClick([this] { SetVisible(false); });
    return true;
}

void CUIMunpaInfo::SetVisible(bool visible)
{
    ShowName();
    CJ8UIBase::SetVisible(visible);
}

void CUIMunpaInfo::Tick()
{
    if (IsVisible())
        ShowName();
    CJ8UIBase::Tick();
}

void CUIMunpaInfo::ShowName()
{
    if (m_texts[1]->GetString() != g_OwnGuild.name)
        m_texts[1]->SetString(g_OwnGuild.name);
}

void CUIMunpaInfo::SetGuildEmblem(int guildId, bool force)
{
    // kNoGuild only clears the flag. A guild whose mark isn't found, or a missing manager, changes
    // nothing, and a Set that returns false leaves m_hasEmblem as it was.
    if (guildId == kNoGuild)
        m_hasEmblem = false;
    else if (const MunpaMark* mark = g_pMunpaDataMgr ? g_pMunpaDataMgr->FindMunpaMark(guildId) : nullptr;
             mark && (force || !m_hasEmblem))
        m_hasEmblem |= m_emblem.Set(mark->byMark);
}

void CUIMunpaInfo::Render()
{
    constexpr Size kShownSize{32, 32};
    CJ8UIBase::Render();
    if (IsVisible() && m_hasEmblem)
        m_emblem.Draw(Rect::At(m_emblemArea->GetPos(), kShownSize));
}

MouseResult CUIMunpaInfo::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // While a message is in the way, the mouse over this window is taken here, so the base class
    // doesn't act on it.
    if (TakesMouse() && IsIn(point) && IsMessageInTheWay())
        return kMouseTaken;
    return CJ8UIBase::MouseProc(flags, point, previous);
}
