/*
 * Follows the local player's promotion on each tick, wrapping new text over a fixed set of lines
 * and giving the fade picture its opacity.
 */
#include "windows/character/UIClassChangeCover.h"

#include "base/Changed.h"
#include "base/Log.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIString.h"
#include "ui/TextWrap.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int kNarrowestLine = 15;
}

bool CUIClassChangeCover::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIClassChangeCover");
    m_lines = bind.Texts<kLineCount>("Text_String_%d");
    m_fade = bind.Control("Image_Back").Hide();
    return true;
}

void CUIClassChangeCover::Tick()
{
    const CClassChange& promotion = g_pMyPlayer->m_classChange;
    // When the text goes away, the last lines stay on display.
    if (Changed(m_shownText, promotion.coverText) && m_shownText)
        ShowText(*m_shownText);
    m_fade->SetVisible(promotion.coverFade.has_value());
    m_fade->SetAlpha(ToInt<uint8_t>(promotion.coverFade.value_or(0)));
    CJ8UIBase::Tick();
}

void CUIClassChangeCover::ShowText(std::string_view text)
{
    // Its font and width are used to wrap the text for all the lines.
    const CJ8UIString& first = *m_lines.front();
    if (Size size; !first.GetFont().GetTextExtent(text, text.size(), size))
        return WriteLog("no device context");

    std::vector<std::string> lines = WrapText(first.GetFont(), text, first.GetWidth(), "|");
    std::erase(lines, "");
    if (lines.empty() && !text.empty() && first.GetWidth() <= kNarrowestLine)
        WriteLog("너무 좁아서 한글자도 찍을 수가 없다.");

    // Fills up with empty strings, which clear unused lines, and drops what goes beyond the fifth.
    lines.resize(kLineCount);
    for (size_t i = 0; i < kLineCount; ++i)
        m_lines[i]->SetString(lines[i]);
}
