/*
 * Shows up to three channels that the server has sent, and asks to enter the one the player picks.
 * ReadChannels replaces the list and opens the window, a first press on a row selects it, and a
 * second press or the button sends the request. OnEntered then turns the channel's id into its row
 * in the same list and closes the window.
 */
#include "windows/shell/UIFieldSelect.h"

#include "base/ByteReader.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/NpcServiceCommands.h"
#include "ui/ChildBinder.h"
#include "windows/quest/UIQuestText.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/UIHandler.h"
#include "world/WorldChannel.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextConnect = 16;
constexpr int32_t kTextTitle = 407;
constexpr int32_t kTextChannel = 408;

// Compares in whole numbers, highest step first, so a capacity of 0 needs no division. With a
// capacity of 50, a load of 46 gives 460 > 450 and red, while 45 is not above that step and falls
// to green.
Color ColorOfLoad(int load, int capacity)
{
    constexpr std::pair<int, Color> kColorsAboveTenths[] = {
        {9, 0xFFFF0000}, {6, 0xFF00FF00}, {3, 0xFFFFFF00}};
    for (const auto& [tenths, color] : kColorsAboveTenths)
        if (load * 10 > capacity * tenths)
            return color;
    return kWhite;
}
}  // namespace

bool CUIFieldSelect::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIFieldSelect");
    m_areas = bind.Areas<kRowCount>("AREA_%d").On(UIMessage::IconLeftPress,
                                                  [this](int row) { Select(static_cast<size_t>(row)); });
    m_texts = bind.Texts<kRowCount>("STRING_%d");
    m_mark = bind.Control("IMG_MASK").Hide();
    bind.Button("BTN_CONNECT").Caption(GetUIString(kTextConnect)).OnClick([this] { Connect(); });
    bind.Button("BTN_CANCEL").Caption(GetUIString(kTextCancel)).OnClick([this] { SetVisible(false); });
    bind.Text("STRING_TITLE").Caption(GetUIString(kTextTitle));
    return true;
}

void CUIFieldSelect::ReadChannels(ByteReader& in)
{
    // A count above the number of rows is cut, which keeps the row indexes below within m_texts.
    std::vector<Channel> channels(std::min<size_t>(in.U8(), kRowCount));
    // Braces evaluate from left to right, so the bytes are read as id, load and capacity in that
    // order.
    for (Channel& channel : channels)
        channel = {in.U8(), in.U8(), in.U8()};
    // A message that ends too early leaves the old list, selection and request untouched.
    if (in.Failed())
        return;

    m_request.End();
    m_channels = std::move(channels);
    m_selected.reset();
    m_mark->SetVisible(false);
    for (CJ8UIString* text : m_texts)
        text->SetString("");
    for (size_t row = 0; row < m_channels.size(); ++row)
    {
        m_texts[row]->SetString(fmt::format("{} {}", row + 1, GetUIString(kTextChannel)));
        m_texts[row]->SetColor(ColorOfLoad(m_channels[row].load, m_channels[row].capacity));
    }

    SetVisible(true);
    PlaceNextTo(*g_pUIHandler->GetUIQuestText(), ui_side::kLeft | ui_side::kCentreY);
}

void CUIFieldSelect::OnEntered(int id)
{
    const auto found = std::ranges::find(m_channels, id, &Channel::id);
    // Holds the row counted from 0, not the id, and stays empty for a channel that is not in the
    // list.
    g_ZoneChannel.reset();
    if (found != m_channels.end())
        g_ZoneChannel = static_cast<int>(found - m_channels.begin());
    SetVisible(false);
}

void CUIFieldSelect::Select(size_t row)
{
    // Rows without a channel can be pressed too.
    if (row >= m_channels.size())
        return;

    m_mark->SetPos(m_areas[row]->GetPos());
    m_mark->SetVisible(true);
    // Compared by id; a new list clears the selection, so the first press after it only selects.
    if (m_selected && m_selected->id == m_channels[row].id)
        return Connect();
    m_selected = m_channels[row];
    // The request belonged to the channel selected before, and must not hold up one for the new
    // choice.
    m_request.End();
}

// For a full one too: the server says why it takes nobody.
void CUIFieldSelect::Connect()
{
    if (m_selected)
        m_request.Send(Request(Command::NpcService, NpcServiceSub::Channels).U8(m_selected->id));
}
