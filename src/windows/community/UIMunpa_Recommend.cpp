/*
 * Asks the player whether to join a recommended guild and sends the answer back. Show fills in the
 * texts and keeps the id and kind, which Answer returns together with the choice. Both buttons and
 * Close end in Answer, so closing the window counts as a refusal.
 */
#include "windows/community/UIMunpa_Recommend.h"

#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/GuildCommands.h"
#include "ui/ChildBinder.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextAccept = 109;
constexpr int32_t kTextRefuse = 266;
constexpr int32_t kTextLabels[] = {263, 264, 247, 258, 265, 251};
constexpr int32_t kTableTextLevel = 166;
}  // namespace

bool CUIMunpa_Recommend::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIMunpa_Recommend");
    m_texts = bind.Texts<5>("Text_%d");
    const auto labels = bind.Texts<std::size(kTextLabels)>("String_%d");
    for (size_t i = 0; i < labels.size(); ++i)
        labels[i]->SetString(GetUIString(kTextLabels[i]));
    m_yes = bind.Button("Button_0").Caption(GetUIString(kTextAccept)).OnClick([this] { Answer(true); });
    bind.Button("Button_1").Caption(GetUIString(kTextRefuse)).OnClick([this] { Answer(false); });
    return true;
}

void CUIMunpa_Recommend::Show(const Recommendation& recommendation)
{
    // Has to come before m_id and m_kind are overwritten, because the refusal must carry those of
    // the old recommendation. The same id shown again sends nothing.
    if (IsVisible() && recommendation.id != m_id)
        Answer(false);

    const std::string level = fmt::format("{} {}", recommendation.level, GetTableString(kTableTextLevel));
    // The fifth text has no content here and is blanked.
    const std::array<std::string_view, 5> texts{recommendation.guild, recommendation.leader,
                                                recommendation.faction, level, ""};
    for (size_t i = 0; i < texts.size(); ++i)
        m_texts[i]->SetString(texts[i]);
    m_id = recommendation.id;
    m_kind = recommendation.kind;
    SetVisible(true);
}

void CUIMunpa_Recommend::Answer(bool accept)
{
    Send(Request(Command::Guild, GuildSub::AnswerRecommendation).U8(accept).I32(m_id).U8(m_kind));
    SetVisible(false);
}
