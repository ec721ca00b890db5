/*
 * Loads an object from a named file and saves it again. Both load methods go through RunLoader,
 * which normalizes the name, reads the whole file and runs the chosen loader on its bytes. A
 * loader may load further files; the FileInProgress objects on the stack link these into a chain,
 * so that a file that leads back to itself is refused instead of recursing without end.
 */
#include "engine/core/J8FileObject.h"

#include "base/ByteWriter.h"
#include "base/CodePage.h"
#include "base/Log.h"
#include "platform/Desktop.h"
#include "platform/Files.h"

#include <algorithm>

namespace
{
// One of the files that are being loaded, each from within the one before.
class FileInProgress
{
public:
    explicit FileInProgress(std::string name) : m_name(std::move(name)), m_outer(s_innermost)
    {
        // The destructor puts the outer file back, so these objects must go in the reverse order
        // of their making, as locals do.
        s_innermost = this;
        size_t depth = 0;
        for (FileInProgress* outer = m_outer; outer; outer = outer->m_outer)
        {
            // The second test strikes when 16 files are already open around this one.
            if (outer->m_name == m_name || ++depth >= kMaxDepth)
                MarkCircularUpTo(*outer);
        }
    }

    FileInProgress(const FileInProgress&) = delete;
    FileInProgress& operator=(const FileInProgress&) = delete;
    ~FileInProgress() { s_innermost = m_outer; }

    bool IsCircular() const { return m_circular; }
    // Of the file that has asked for this one; empty for none.
    std::string_view OuterName() const { return m_outer ? m_outer->m_name : std::string_view(); }

private:
    // Catches a circle whose names are spelled differently each time round.
    static constexpr size_t kMaxDepth = 16;

    void MarkCircularUpTo(const FileInProgress& last)
    {
        // Marks the whole circle and nothing outside it. If A loads B, B loads C and C loads B
        // again, both Bs and C are marked, but A is not.
        for (FileInProgress* file = this; file != last.m_outer; file = file->m_outer)
            file->m_circular = true;
    }

    static inline FileInProgress* s_innermost = nullptr;

    std::string m_name;
    FileInProgress* m_outer;
    bool m_circular = false;
};

std::string LowerCaseWithBackslashes(std::string_view path)
{
    std::string result = cp949::ToLower(path);
    std::replace(result.begin(), result.end(), '/', '\\');
    return result;
}
}  // namespace

std::string NormalizeFileName(std::string_view fileName)
{
    std::string name = LowerCaseWithBackslashes(fileName);
    // With the base path c:\game\, the name C:/Game/Data/X.dat becomes data\x.dat, so different
    // spellings of one file compare equal.
    if (cp949::EqualsNoCase(std::string_view(name).substr(0, g_strBasePath.size()), g_strBasePath))
        name.erase(0, g_strBasePath.size());
    return name;
}

void CJ8FileObject::Release()
{
    m_fileName.clear();
    CJ8Object::Release();
}

bool CJ8FileObject::LoadFromFile(std::string_view fileName, uint32_t option)
{
    return RunLoader(&CJ8FileObject::Load, fileName, option);
}

bool CJ8FileObject::Load2FromFile(std::string_view fileName, uint32_t option)
{
    return RunLoader(&CJ8FileObject::Load2, fileName, option);
}

bool CJ8FileObject::RunLoader(Loader loader, std::string_view fileName, uint32_t option)
{
    // A loader may begin or end with Release, which forgets the member.
    const std::string name = NormalizeFileName(fileName);
    // Set before loading, so that the loader can already see it.
    m_fileName = name;

    // Has to live until the loader returns, or nested loads would not find this file in the chain.
    const FileInProgress progress(name);
    if (progress.IsCircular())
    {
        WriteLog("{} - File names itself", name);
        return false;
    }

    const std::optional<Bytes> bytes = platform::ReadFile(name);
    if (!bytes)
    {
        WriteLog("{} - Can't open file (read)", name);
        std::string text = "This file is missing or cannot be read:\n" + name;
        if (!progress.OuterName().empty())
            text.append("\nIt is needed by this one, which may be damaged:\n").append(progress.OuterName());
        platform::ReportFatalError("File load failed", text);
        return false;
    }

    LoadContext file(*bytes, option);
    // A loader's true is not enough: the reader may have failed unnoticed, or a nested load may
    // have marked this file as part of a circle.
    if (!(this->*loader)(file) || file.Failed() || progress.IsCircular())
    {
        WriteLog("{} - Damaged file", name);
        return false;
    }
    m_fileName = name;
    return true;
}

bool CJ8FileObject::Load(LoadContext& file)
{
    // Reads the name record alone; a derived Load calls this first and continues from there.
    SetName(file.ReadName(kMaxNameLength));
    return !file.Failed();
}

bool CJ8FileObject::SaveToFile(std::string_view fileName)
{
    SetFileName(fileName);
    return SaveToFile();
}

bool CJ8FileObject::SaveToFile()
{
    ByteWriter file;
    // Everything is gathered in memory first, so a failing Save leaves the file on disk untouched.
    if (!m_fileName.empty() && Save(file) && !file.Failed())
        return platform::SaveFile(m_fileName, file.Data());

    WriteLog("{} - Can't save file", m_fileName);
    return false;
}

bool CJ8FileObject::Save(ByteWriter&)
{
    // The default refuses, which makes SaveToFile log a failure for a type without a Save of its
    // own.
    return false;
}

void CJ8FileObject::SaveName(ByteWriter& file) const
{
    // Cut to the limit that Load passes when reading, so that a saved name can be read back.
    file.Text32(cp949::Cut(GetName(), kMaxNameLength));
}
