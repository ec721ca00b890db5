#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace platform
{

// Turns game paths (see Files.h) into paths on disk.
class PathResolver
{
public:
    // The one that the file functions use.
    static PathResolver& Instance();

    void SetRoot(const std::filesystem::path& root);
    const std::filesystem::path& Root() const { return m_root; }
    const std::string& Prefix() const { return m_prefix; }

    // Where the file is, or where it would be made. Nothing, and a log line, when that is outside the root.
    std::optional<std::filesystem::path> Locate(std::string_view path);
    // The same, having made the folders above it.
    std::optional<std::filesystem::path> LocateForWriting(std::string_view path);

private:
    struct Listing
    {
        std::unordered_map<std::string, std::string> names;  // case-folded name -> name on disk
        std::optional<std::filesystem::file_time_type> validFor;
    };

    std::optional<std::vector<std::string>> Split(std::string_view path) const;
    std::optional<std::filesystem::path> Walk(const std::vector<std::string>& names);
    std::filesystem::path Step(const std::filesystem::path& folder, const std::string& name);
    bool LeadsInside(const std::filesystem::path& link) const;
    static void Refresh(Listing& listing, const std::filesystem::path& folder);

    std::filesystem::path m_root;
    std::string m_prefix;
    std::unordered_map<std::string, Listing> m_listings;
};

}  // namespace platform
