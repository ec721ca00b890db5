/*
 * Browses folders for bitmaps that pass as guild emblems, previews them and hands on the chosen
 * one. Showing the window picks a start folder, and ListFolder fills m_entries, which m_rows pages
 * through by way of FillRow. A left release on a row opens a folder or selects a file, and Choose
 * acts on that selection. Items are indexes into m_entries, so the entries and the row list have
 * to change together.
 */
#include "windows/community/UIFileList.h"

#include "base/CodePage.h"
#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/GuildCommands.h"
#include "platform/Browse.h"
#include "ui/ChildBinder.h"
#include "windows/community/EmblemFile.h"
#include "windows/community/GuildMembers.h"
#include "windows/community/UIMunpa_Create.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextTitle = 204;

constexpr std::string_view kEmblemFolder = "Emblem";
constexpr std::string_view kFolderAbove = "..";

constexpr Color kFolderColour = 0xFF80DAFF;
constexpr Color kFileColour = 0xFFD8D8D8;
constexpr Color kPointedColour = 0xFF4AFF41;
}  // namespace

CUIFileList::CUIFileList() : CJ8UIBase(Escape::Closes) {}

bool CUIFileList::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIFileList");
    bind.Text("String_0")->SetString(GetUIString(kTextTitle));
    bind.Button("Button_0").Caption(GetUIString(kTextOk)).OnClick([this] { Choose(); });
    bind.Button("Button_1").Caption(GetUIString(kTextCancel)).OnClick([this] { SetVisible(false); });
    const auto names = bind.Texts<kRowCount>("Text_%d");
    const auto marks = bind.Controls<kRowCount>("mark_%d").Hide();
    for (size_t i = 0; i < kRowCount; ++i)
    {
        m_rowParts[i].name = names[i];
        m_rowParts[i].mark = marks[i];
    }
    m_path = bind.Text("Text_Path");
    m_mask = bind.Control("Mask").Hide();
    const auto scrollBar = bind.ScrollBar("ScrollBar");
    m_scrollBar = scrollBar;
    // The item is an index into m_entries. It is empty for a row past the end of the list, which
    // FillRow then blanks.
    m_rows.Attach(*this, *scrollBar, kRowCount,
                  [this](int row, std::optional<int> item) { FillRow(row, item); });
    return true;
}

void CUIFileList::SetVisible(bool visible)
{
    if (visible)
    {
        // Folder and name are joined without a separator, so the start has to end in a backslash.
        // The emblem folder is entered only if it is really there.
        const std::string& start = platform::InstallationPrefix();
        const auto entries = platform::BrowseFolder(start);
        const bool hasEmblems = std::ranges::any_of(
            entries, [](const auto& entry) { return entry.isFolder && entry.name == kEmblemFolder; });
        ListFolder(hasEmblems ? start + std::string(kEmblemFolder) + '\\' : start);
    }
    CJ8UIBase::SetVisible(visible);
}

void CUIFileList::ListFolder(std::string folder)
{
    m_folder = std::move(folder);
    std::string shown = m_folder;
    std::ranges::replace(shown, '\\', '/');  // Korean fonts draw the other slash as a currency sign
    m_path->SetString(shown);

    m_entries.clear();
    // The way up comes first in the list. A path of one character or none has nothing above it,
    // and leaving the entry out there also keeps the size() - 2 in OpenFolder from wrapping below
    // zero.
    if (m_folder.size() > 1)
        m_entries.push_back({std::string(kFolderAbove), true});
    std::vector<platform::FolderEntry> found = platform::BrowseFolder(m_folder);
    // Two passes put the folders before the files. A file has to end in .bmp, in capitals or not,
    // before IsEmblemFile is asked about it.
    std::ranges::copy_if(found, std::back_inserter(m_entries), &platform::FolderEntry::isFolder);
    std::ranges::copy_if(found, std::back_inserter(m_entries), [this](const platform::FolderEntry& entry) {
        return !entry.isFolder && cp949::ToLower(entry.name).ends_with(".bmp") &&
               IsEmblemFile(m_folder + entry.name);
    });
    m_scrollBar->SetVisible(m_entries.size() > kRowCount);
    // Comes after m_entries is complete, because FillRow looks the items up there.
    m_rows.Reset(static_cast<int>(m_entries.size()));
}

void CUIFileList::FillRow(int row, std::optional<int> item)
{
    // Row 0 hides the mask and the selected row shows it again further down. This counts on row 0
    // being filled before the others; with the selection scrolled out of sight, the mask stays
    // hidden.
    if (row == 0)
        m_mask->SetVisible(false);

    Row& parts = m_rowParts[static_cast<size_t>(row)];
    const platform::FolderEntry* entry = item ? &m_entries[static_cast<size_t>(*item)] : nullptr;
    // The file is read again whenever its row is filled. If that fails, the name still shows but
    // without a mark or picture.
    const auto emblem = entry && !entry->isFolder ? ReadEmblemFile(m_folder + entry->name) : std::nullopt;
    parts.name->SetString(entry ? entry->name : "");
    parts.isFolder = entry && entry->isFolder;
    parts.name->SetColor(parts.isFolder ? kFolderColour : kFileColour);
    parts.mark->SetVisible(emblem.has_value());
    if (emblem)
        parts.emblem.Set(*emblem);
    if (item && item == m_rows.GetSelection())
    {
        m_mask->SetPos(parts.name->GetPos() - Point{1, 1});
        m_mask->SetVisible(true);
    }
}

void CUIFileList::Render()
{
    CJ8UIBase::Render();
    if (!IsVisible())
        return;
    // Drawn after the base class, so that the pictures lie over the controls. The mark decides,
    // since a row keeps its old emblem when it is refilled with a folder or with nothing.
    for (const Row& row : m_rowParts)
    {
        if (row.mark->IsVisible())
            row.emblem.Draw(row.mark->GetRegion());
    }
}

MouseResult CUIFileList::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse() || GetState() == UIState::Dragged)
        return CJ8UIBase::MouseProc(flags, point, previous);

    for (int row = 0; row < static_cast<int>(kRowCount); ++row)
    {
        const CJ8UIString& name = *m_rowParts[static_cast<size_t>(row)].name;
        // A row without an item has an empty name. Skipping it matters, because OnRow takes the
        // item without asking whether there is one.
        if ((flags & mouse::kLeftRelease) && !name.GetString().empty() && name.IsIn(point))
        {
            OnRow(row);
            // OnRow may have listed another folder by now, so the remaining rows must not be
            // tested against the same click.
            break;
        }
    }
    // Follows the click, as refilled rows have gone back to their plain colours.
    Colour(point);
    if (m_scrollBar->IsVisible())
        m_rows.TakeWheel(*this, point);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIFileList::Colour(Point pointer)
{
    for (const Row& row : m_rowParts)
    {
        const bool isPointed = !row.name->GetString().empty() && row.name->IsIn(pointer);
        row.name->SetColor(isPointed ? kPointedColour : row.isFolder ? kFolderColour : kFileColour);
    }
}

void CUIFileList::OnRow(int row)
{
    const std::optional<int> item = m_rows.ItemInRow(row);
    // A copy, because opening the folder clears m_entries.
    const platform::FolderEntry entry = m_entries[static_cast<size_t>(*item)];
    if (entry.isFolder)
        OpenFolder(entry.name);
    else
        m_rows.Select(item);
}

void CUIFileList::OpenFolder(const std::string& name)
{
    if (name != kFolderAbove)
        return ListFolder(m_folder + name + '\\');
    const size_t end = m_folder.rfind('\\', m_folder.size() - 2);
    ListFolder(m_folder.substr(0, end + 1));
}

// For the guild that is being founded, or else for the player's own.
void CUIFileList::Choose()
{
    if (const std::optional<int> item = m_rows.GetSelection())
    {
        // Read once more, since the file may have changed after it was listed. An emblem that
        // cannot be read is neither set nor sent.
        const auto emblem = ReadEmblemFile(m_folder + m_entries[static_cast<size_t>(*item)].name);
        // A visible founding window gets the emblem first, with no question of rank. Otherwise the
        // player has to be an official of the guild.
        if (CUIMunpa_Create* founding = g_pUIHandler->IfVisible<CUIMunpa_Create>(); founding && emblem)
            founding->SetEmblem(*emblem);
        else if (emblem && !IsGuildOfficial())
            Refuse(kMessageOfficialsOnly);
        else if (emblem)
            Send(Request(Command::Guild, GuildSub::ChangeEmblem)
                     .I32(g_pMyPlayer->m_iMunpaId)
                     .U8(0)
                     .Array(*emblem));
    }
    // Closes in every case, also after a refusal or with nothing selected.
    SetVisible(false);
}
