/*
 * Fills a page of hints from the string table once, on loading, and lets its button hide it.
 */
#include "windows/shell/UIHelpTip.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"

namespace
{
// The order is that of the String_%d controls, not of the numbers: 354 stands at index 27, between
// 235 and 236.
constexpr std::array<int32_t, 32> kHintTexts = {205, 206, 207, 208, 209, 210, 211, 212, 213, 214, 215,
                                                216, 217, 218, 219, 220, 221, 226, 227, 228, 229, 230,
                                                231, 232, 233, 234, 235, 354, 236, 237, 238, 378};
}

bool CUIHelpTip::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIHelpTip");
    bind.Button("Button_Close").OnClick([this] { SetVisible(false); });
    const auto hints = bind.Texts<kHintTexts.size()>("String_%d");
    for (size_t i = 0; i < hints.size(); ++i)
        hints[i]->SetString(GetUIString(kHintTexts[i]));
    return true;
}
