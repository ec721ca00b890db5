/*
 * Puts the server's name on the plate and explains the server or its experience in the shared
 * tooltip. MouseProc asks for the experience text while the pointer is over its area; ShowTooltip
 * is static, so it also works without a plate.
 */
#include "windows/shell/UIServerInfo.h"

#include "base/ByteReader.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "ui/J8UITooltip.h"
#include "ui/TextWrap.h"
#include "world/ServerList.h"

namespace
{

constexpr int32_t kTextAboutServer = 3068;
constexpr int32_t kTextAboutExperience = 3140;

}  // namespace

bool CUIServerInfo::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIServerInfo");
    bind.Text("server_name").Caption(g_strServerName);
    m_experienceArea = bind.Control("test_exp");
    m_experience = bind.Image("img_exp");
    m_money = bind.Image("img_money");
    return true;
}

MouseResult CUIServerInfo::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (TakesMouse() && m_experienceArea->IsIn(point))
        ShowTooltip(Topic::Experience);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIServerInfo::Render()
{
    if (!IsVisible())
        return;

    // The color is set before every drawing, so a tint given to these signs in between does not
    // last.
    m_money->SetColor(kWhite);
    m_experience->SetColor(kWhite);
    CJ8UIBase::Render();
}

void CUIServerInfo::ShowTooltip(Topic topic)
{
    const std::string& text =
        GetTableString(topic == Topic::Server ? kTextAboutServer : kTextAboutExperience);
    CJ8UITooltip& tooltip = *g_pUITooltip;
    // The tooltip is shared with other windows, so its text style is kept here and put back at the
    // end.
    const uint32_t style = tooltip.GetTextStyle();
    tooltip.Clear();
    tooltip.SetTextStyle(text_style::kLineLeft);

    int line = 0;
    tooltip.SetLine(line++, " ");
    // A text of "a|b" gives five lines: blank, a, blank, b, blank.
    for (const std::string_view piece : SplitText(text, "|"))
    {
        tooltip.SetLine(line++, piece);
        tooltip.SetLine(line++, " ");
    }
    tooltip.SetTextStyle(style);
}
