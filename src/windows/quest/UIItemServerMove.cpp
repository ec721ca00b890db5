/*
 * Lets the player move to another server by means of an item. AskServers remembers the item and
 * asks for the servers, SetServerList turns the reply into clickable texts, and Choose asks what
 * the chosen server requires. SetRequirements then lists what is not met, and Confirm checks the
 * tick and the requirements before it asks the player and MoveTo sends the request. The choice and
 * the requirements belong together, so a new choice clears the old requirements first.
 */
#include "windows/quest/UIItemServerMove.h"

#include "data/Texts.h"
#include "net/EntryWait.h"
#include "net/commands/NpcServiceCommands.h"
#include "settings/Account.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/CommonTexts.h"
#include "world/ServerList.h"

namespace
{
// The first of four texts in a row: the titles 0 to 3 take 873 to 876.
constexpr int32_t kFirstTitle = 873;
constexpr int32_t kTextAgree = 877;
constexpr int32_t kTableTextNotice = 3096;
constexpr int32_t kMessageAskMove = 53062;
constexpr int32_t kMessageNotMet = 53063;
constexpr int32_t kMessageAgreeFirst = 53107;

constexpr int kWheelStep = 20;

// What a requirement that is not met reads. The fifth names the faction that the other server wants.
constexpr size_t kFactionRequirement = 4;
// Indexed like the requirements, so the order must match. The fifth entry is 0 because its text
// comes from kFactionTexts.
constexpr std::array<int32_t, CUIItemServerMove::kRequirementCount> kRequirementTexts = {
    3089, 3090, 3091, 3092, 0, 3094, 3095, 3098};
// Indexed by the faction that is wanted. Faction 0 has no text, so AddRequirementLine adds nothing
// for it.
constexpr std::array<int32_t, 3> kFactionTexts = {0, 3097, 3093};

// An unknown group or server gives an empty name instead of an entry added to the map.
std::string NameOfServer(uint8_t index)
{
    const auto group = g_ServerGroups.find(g_bySelectedGroup);
    if (group == g_ServerGroups.end())
        return {};
    const auto server = group->second.servers.find(index);
    return server == group->second.servers.end() ? std::string() : server->second.name;
}
}  // namespace

CUIItemServerMove::CUIItemServerMove() : CJ8UIBase(Escape::Closes) {}

bool CUIItemServerMove::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind = ChildBinder(*this, "CUIItemServerMove").Optional();
    const auto hide = [this] { SetVisible(false); };
    for (int i = 0; i < 4; ++i)
        bind.Text(ChildBinder::NumberedID("String_title_%d", i)).Caption(GetUIString(kFirstTitle + i));
    bind.Text("String_option_0").Caption(GetUIString(kTextAgree));
    bind.Text("Str_Notice").Caption(GetTableString(kTableTextNotice));
    bind.Button("Close").OnClick(hide);
    bind.Button("Cancel").Caption(GetUIString(kTextCancel)).OnClick(hide);
    bind.Button("OK").Caption(GetUIString(kTextOk)).OnClick([this] { Confirm(); });
    bind.Button("Btn_SelectServer").OnClick([this] { ToggleServerList(); });

    // Serves twice: it shows the chosen server, and SetServerList copies it for each entry. It
    // stays hidden until a server is chosen.
    m_chosenName = bind.Text("Str_SelectServer").Hide();
    m_linePattern = bind.Text("Str_Require").Hide();
    m_lines.Attach(*this, *bind.Control("Area_Require"), *bind.ScrollBar("Scroll"), kWheelStep);
    // A press on the tick hides it and a press on the box beneath shows it, so the tick's
    // visibility is itself the state of the agreement. Both handlers read m_tick only when
    // pressed, by which time it has been set below.
    const auto tick =
        bind.Image("Image_check").On(UIMessage::ImageLeftPress, [this] { m_tick->SetVisible(false); });
    const auto box =
        bind.Image("Image_check_base").On(UIMessage::ImageLeftPress, [this] { m_tick->SetVisible(true); });
    tick->SetClickable(true);
    box->SetClickable(true);
    m_tick = tick;
    return true;
}

void CUIItemServerMove::SetVisible(bool visible)
{
    // Only a change from hidden to visible starts afresh; showing a window that is already open
    // keeps the choice and the tick.
    if (visible && !IsVisible())
    {
        Reset();
        ClearRequirements();
    }
    CJ8UIBase::SetVisible(visible);
}

MouseResult CUIItemServerMove::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (TakesMouse())
        m_lines.TakeWheel(point);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

// ---- The servers

void CUIItemServerMove::AskServers(const ItemInstance& item)
{
    // The item is followed rather than copied, because MoveTo needs its slot much later and must
    // notice when it is gone.
    m_item.Follow(*this, item);
    SendCommand(Request(Command::ServerMove, ServerMoveSub::Open));
}

void CUIItemServerMove::Reset()
{
    m_chosen.reset();
    m_chosenName->SetString("");
    // The list is emptied before the texts are deleted, so m_servers never holds a pointer to a
    // deleted text.
    for (const Server& server : std::exchange(m_servers, {}))
        DeleteChild(server.text);
}

void CUIItemServerMove::SetServerList(std::span<const uint8_t> servers)
{
    for (const uint8_t index : servers)
    {
        if (std::ranges::count(m_servers, index, &Server::index) > 0)
            return;

        CJ8UIString& text = CreateCopyAs<CJ8UIString>(*m_chosenName);
        // Row 0 is the place of the chosen name, so the entries start one row below it. With two
        // servers listed and a height of 16, the third gets row 3 and stands 48 lower.
        const int row = static_cast<int>(m_servers.size()) + 1;
        text.SetPos(m_chosenName->GetPos() + Point{0, row * m_chosenName->GetHeight()});
        text.SetVisible(false);
        text.SetClickable(true);
        text.SetString(NameOfServer(index));
        // The index is captured by value, since the loop variable is gone when the text is
        // pressed.
        Listen(text, UIMessage::TextLeftPress, [this, index] { Choose(index); });
        m_servers.push_back({index, &text});
    }
}

void CUIItemServerMove::ToggleServerList()
{
    // Flips each text. Choose uses this to close the list, which is open at that moment because
    // one of its texts was pressed.
    for (const Server& server : m_servers)
        server.text->SetVisible(!server.text->IsVisible());
}

void CUIItemServerMove::Choose(uint8_t server)
{
    // A question still open would confirm the server chosen before, so it ends first.
    EndQuestions();
    m_chosen = server;
    m_chosenName->SetString(NameOfServer(server));
    m_chosenName->SetVisible(true);
    ToggleServerList();
    // Until the reply comes, all requirements are zero and thus unmet, which makes Confirm refuse
    // in the meantime.
    ClearRequirements();
    SendCommand(Request(Command::ServerMove, ServerMoveSub::Choose).U8(server));
}

// ---- What it requires

void CUIItemServerMove::ClearLines()
{
    m_lines.Clear();
    m_lineCount = 0;
}

void CUIItemServerMove::ClearRequirements()
{
    ClearLines();
    m_requirements = {};
    m_tick->SetVisible(false);
}

// The answer for a server that was chosen just before may still come, and then that for the last one.
void CUIItemServerMove::SetRequirements(const Requirements& requirements)
{
    // Replies replace the lines instead of adding to them, so a second reply leaves no lines of
    // the first.
    ClearLines();
    m_requirements = requirements;
    // Zero means not met. The faction entry is skipped because it holds a faction's number, not a
    // yes or no.
    for (size_t i = 0; i < kRequirementCount; ++i)
        if (i != kFactionRequirement && requirements.at(i) == 0)
            AddRequirementLine(kRequirementTexts.at(i));

    const uint8_t wanted = requirements[kFactionRequirement];
    // The range check has to come before at(), which would throw for a faction without an entry.
    if (wanted != g_byAccountFaction && wanted < kFactionTexts.size())
        AddRequirementLine(kFactionTexts.at(wanted));
}

void CUIItemServerMove::AddRequirementLine(int32_t textId)
{
    const std::string& words = GetTableString(textId);
    // A requirement without words takes no line, so no gap appears in the list.
    if (textId == 0 || words.empty())
        return;

    const int height = m_linePattern->GetHeight();
    auto& line = m_lines.Content().CreateCopyAs<CJ8UIString>(*m_linePattern);
    // The count is raised after its use here. With a height of 18, the third line is placed at 2 *
    // 18 = 36, and the content height below becomes 3 * 18 = 54.
    line.SetPos(m_linePattern->GetPos().x, m_lines.Content().GetPos().y + m_lineCount++ * height);
    line.SetString(words);
    m_lines.SetContentHeight(m_lineCount * height);
}

bool CUIItemServerMove::AllRequirementsMet() const
{
    for (size_t i = 0; i < kRequirementCount; ++i)
        if (i != kFactionRequirement && m_requirements.at(i) == 0)
            return false;
    return true;
}

void CUIItemServerMove::Confirm()
{
    // The agreement is checked first, so a player who lacks both reads about the tick before the
    // requirements.
    if (!m_tick->IsVisible())
        Refuse(kMessageAgreeFirst);
    else if (!m_chosen || !AllRequirementsMet())
        Refuse(kMessageNotMet);
    else
        AskYesNo(*this, kMessageAskMove, {}, [this, server = *m_chosen] { MoveTo(server); });
}

// Nothing else would close the window, and it would still be there on the new server.
void CUIItemServerMove::MoveTo(uint8_t server)
{
    // Looked up only now, because the item may have moved or gone while the question was open.
    // Without it the window closes and nothing is sent; if sending fails, the window stays open.
    const ItemInstance* item = m_item.Item();
    if (!item || SendCommand(Request(Command::ServerMove, ServerMoveSub::Confirm).U8(server).U16(item->slot)))
        SetVisible(false);
}
