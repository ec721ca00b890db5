/*
 * Renames the character or the guild in steps: a typed name is sent to be checked, a free one
 * leads to the question, and confirming it sends the rename itself. Open sets the mode, which
 * picks the texts, the old name, the refusal and the sub-command of each step. Check and rename
 * have the same form, the new name followed by the rename item's id.
 */
#include "windows/crafting/UIItemChangeName.h"

#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/RenameCommands.h"
#include "ui/ChildBinder.h"
#include "world/OwnGuild.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int kLongestName = 20;
constexpr int32_t kTextCharacterTitle = 409;
constexpr int32_t kTextGuildTitle = 410;
constexpr int32_t kMessageBadGuildName = 30076;
}  // namespace

bool CUIItemChangeName::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemChangeName");
    Bind(bind, kLongestName);
    m_title = bind.Optional().Text("STRING_TITLE");
    return true;
}

void CUIItemChangeName::Open(Mode mode, int32_t itemId)
{
    m_mode = mode;
    m_itemId = itemId;
    const bool isGuild = mode == Mode::Guild;
    m_title->SetString(GetUIString(isGuild ? kTextGuildTitle : kTextCharacterTitle));
    SetLabels(isGuild ? std::array{541, 542, 543} : std::array{531, 532, 533});
    SetVisible(true);
}

std::string CUIItemChangeName::GetOldName() const
{
    return m_mode == Mode::Guild ? g_OwnGuild.name : g_pMyPlayer->GetName();
}

RenameWnd::Question CUIItemChangeName::GetQuestion() const
{
    return m_mode == Mode::Guild ? Question{527, 538, 539, 540} : Question{527, 528, 529, 530};
}

int32_t CUIItemChangeName::GetRefusal() const
{
    return m_mode == Mode::Guild ? kMessageBadGuildName : kMessageBadName;
}

void CUIItemChangeName::Ask(RenameSub sub)
{
    m_request.Send(Request(Command::Rename, sub).Text8(GetNewName()).I32(m_itemId));
}

void CUIItemChangeName::OnNameTyped()
{
    // Kept to tell whether the answer still fits the field. If "Wolf" was checked and "Wolf2"
    // stands there when the answer comes, OnNameIsFree treats it as refused.
    m_checkedName = GetNewName();
    Ask(m_mode == Mode::Guild ? RenameSub::CheckGuild : RenameSub::CheckCharacter);
}

// Another one may have been begun meanwhile.
void CUIItemChangeName::OnNameIsFree()
{
    if (GetNewName() == m_checkedName)
        ShowQuestion();
    else
        OnRefused();
}

void CUIItemChangeName::OnConfirmed()
{
    Ask(m_mode == Mode::Guild ? RenameSub::Guild : RenameSub::Character);
}

void CUIItemChangeName::OnCancel()
{
    // Goes back one step: from the question to the fields, and from the fields out of the window.
    if (IsAsking())
        ShowFields();
    else
        SetVisible(false);
}
