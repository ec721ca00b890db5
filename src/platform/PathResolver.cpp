/*
 * Maps game paths, written with either slash and in any case, to real places below one root
 * folder. Split cuts a path into UTF-8 names and resolves dots by text alone, Walk goes down from
 * the root name by name, and Step finds the spelling on disk through cached folder listings. A
 * path that climbs above the root, or meets a link that leads out of it, gives nothing. SetRoot
 * comes before any look-up, since it sets the root and prefix that the other methods compare with.
 */
#include "platform/PathResolver.h"

#include "base/CodePage.h"
#include "base/Log.h"
#include "platform/Files.h"

#include <algorithm>

namespace fs = std::filesystem;

namespace platform
{
namespace
{

// File times are coarse: a folder changed this recently may change again without a new time.
constexpr std::chrono::milliseconds kSettlingTime{50};

// Neither slash can be the second byte of a two-byte character, so paths are cut byte by byte.
std::string WithBackslashes(std::string path)
{
    std::replace(path.begin(), path.end(), '/', '\\');
    return path;
}

// For UTF-8, in which bytes below 0x80 always stand for themselves.
std::string Folded(std::string name)
{
    for (char& c : name)
    {
        if (c >= 'A' && c <= 'Z')
            c = static_cast<char>(c - 'A' + 'a');
    }
    return name;
}

}  // namespace

PathResolver& PathResolver::Instance()
{
    static PathResolver instance = [] {
        PathResolver resolver;
        resolver.SetRoot(ProgramFolder());
        return resolver;
    }();
    return instance;
}

void PathResolver::SetRoot(const fs::path& root)
{
    std::error_code error;
    // Links in the root are resolved because LeadsInside compares it with targets that are
    // resolved too. A root that cannot be resolved, such as a missing one, is only made absolute.
    m_root = fs::canonical(root, error);
    if (error)
        m_root = fs::absolute(root, error);
    // The empty last part adds a closing slash: the root /opt/game gives the prefix \opt\game\,
    // which /opt/game2/x does not match.
    m_prefix = WithBackslashes(cp949::FromUtf8((m_root / "").string()));
    m_listings.clear();
}

std::optional<fs::path> PathResolver::Locate(std::string_view path)
{
    std::optional<fs::path> place;
    if (const auto names = Split(path))
        place = Walk(*names);
    if (!place)
        WriteLog("Path is outside the installation ({})", path);
    return place;
}

std::optional<fs::path> PathResolver::LocateForWriting(std::string_view path)
{
    std::optional<fs::path> place = Locate(path);
    // The root itself is a folder, so it is no place for a file.
    if (!place || *place == m_root)
        return std::nullopt;

    std::error_code error;  // shows when the caller opens the file
    fs::create_directories(place->parent_path(), error);
    return place;
}

std::optional<std::vector<std::string>> PathResolver::Split(std::string_view path) const
{
    const std::string whole = WithBackslashes(std::string(path));
    std::string_view rest = whole;
    if (cp949::EqualsNoCase(rest.substr(0, m_prefix.size()), m_prefix))
        rest.remove_prefix(m_prefix.size());
    else if (rest.starts_with('\\'))
        return std::nullopt;
    // Without this a drive such as C: would pass, as it does not start with a slash, and a zero
    // byte would cut the path short in system calls.
    if (rest.find('\0') != rest.npos || rest.find(':') != rest.npos)
        return std::nullopt;

    std::vector<std::string> names;
    while (!rest.empty())
    {
        const std::string_view name = rest.substr(0, rest.find('\\'));
        rest.remove_prefix(std::min(rest.size(), name.size() + 1));
        // Taken by text, before links are looked at: a\..\b is b even when a is a link. One step
        // too many would leave the root.
        if (name == "..")
        {
            if (names.empty())
                return std::nullopt;
            names.pop_back();
        }
        else if (!name.empty() && name != ".")
            names.push_back(cp949::ToUtf8(name));
    }
    return names;
}

std::optional<fs::path> PathResolver::Walk(const std::vector<std::string>& names)
{
    fs::path place = m_root;
    for (const std::string& name : names)
    {
        place = Step(place, name);
        std::error_code error;
        // Checked at each step, before anything below the link is looked up. A broken link is
        // refused as well, since its target cannot be resolved.
        if (fs::is_symlink(place, error) && !LeadsInside(place))
            return std::nullopt;
    }
    return place;
}

// The listing is only a hint, checked against the disk, so other programs may change the folder freely.
fs::path PathResolver::Step(const fs::path& folder, const std::string& name)
{
    std::error_code error;
    const auto cached = m_listings.find(folder.native());
    if (cached == m_listings.end() && !fs::is_directory(folder, error))
        return folder / name;

    Listing& listing = cached != m_listings.end() ? cached->second : m_listings[folder.native()];
    const std::string key = Folded(name);
    auto entry = listing.names.find(key);
    if (entry == listing.names.end() || !fs::exists(folder / entry->second, error))
    {
        Refresh(listing, folder);
        entry = listing.names.find(key);
    }
    // A name that is not on disk keeps the caller's spelling, and a new file is made under it.
    return folder / (entry != listing.names.end() ? entry->second : name);
}

bool PathResolver::LeadsInside(const fs::path& link) const
{
    std::error_code error;
    const fs::path target = fs::canonical(link, error);
    // Compared part by part and not as text, so /opt/game2 does not count as inside /opt/game.
    return !error &&
           std::mismatch(m_root.begin(), m_root.end(), target.begin(), target.end()).first == m_root.end();
}

void PathResolver::Refresh(Listing& listing, const fs::path& folder)
{
    std::error_code error;
    const fs::file_time_type changed = fs::last_write_time(folder, error);
    // An empty validFor equals no time, so an unsettled listing is read again on each call.
    if (listing.validFor == changed)
        return;

    // The time was taken before the names are read, so a change during the reading shows later as
    // a different time. A folder changed 20 ms ago is not settled, and its time is not kept.
    const bool settled = !error && changed + kSettlingTime < fs::file_time_type::clock::now();
    listing.validFor = settled ? std::optional(changed) : std::nullopt;
    listing.names.clear();
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
    {
        // Of names that differ only in case, always the same one wins.
        const std::string name = entry->path().filename().string();
        std::string& kept = listing.names[Folded(name)];
        // An empty string means that the key is new. Of "Data" and "data" the first is kept,
        // because capitals sort before small letters, whatever order the system lists them in.
        if (kept.empty() || name < kept)
            kept = name;
    }
}

}  // namespace platform
