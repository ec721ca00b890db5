#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

// A settings file of the installation. Sections and keys are matched in any letter case.
//
// The file is read when it is named and written, if anything changed, when the object ends. Keep
// one for a batch of reads and writes only, so that no two hold different copies of a file. Without a name it
// is never written.
class CIniFile
{
public:
    CIniFile();
    explicit CIniFile(std::string_view path);
    ~CIniFile();

    // False when the file is missing or unreadable; it then counts as empty.
    bool SetFile(std::string_view path);

    // Writes the changes now. False, with a log line, when they could not be written.
    bool Flush();

    // Look-ups that leave the file alone. A value that is not a number counts as missing.
    std::optional<std::string> FindString(std::string_view section, std::string_view key) const;
    std::optional<int64_t> FindInt(std::string_view section, std::string_view key) const;

    // A missing key is written back with its default, so that the file shows what can be set.
    int GetInt(std::string_view section, std::string_view key, int defaultValue);
    float GetFloat(std::string_view section, std::string_view key, float defaultValue);
    std::string GetString(std::string_view section, std::string_view key, std::string_view defaultValue);

    void SetInt(std::string_view section, std::string_view key, int value);
    void SetFloat(std::string_view section, std::string_view key, float value);
    void SetString(std::string_view section, std::string_view key, std::string_view value);
    // Sets what is another value in `now` than it was in `before`.
    void TakeChanges(const CIniFile& before, const CIniFile& now);

private:
    struct Contents;

    std::string m_path;
    std::unique_ptr<Contents> m_contents;
    bool m_changed = false;
    bool m_unreadable = false;
};
