#pragma once

#include "engine/core/J8Object.h"
#include "engine/core/LoadContext.h"

#include <string>
#include <string_view>

class ByteWriter;

// The installation folder with a closing backslash; set when the engine object is made.
inline std::string g_strBasePath;

// The name under which a file is shared: lower case, with backslashes, without the base path.
std::string NormalizeFileName(std::string_view fileName);

// An engine object that is read from a file.
class CJ8FileObject : public CJ8Object
{
public:
    static constexpr size_t kMaxNameLength = 200;

    CJ8FileObject() { AddType(ObjectType::File); }

    void Release() override;

    const std::string& GetFileName() const { return m_fileName; }
    void SetFileName(std::string_view fileName) { m_fileName = NormalizeFileName(fileName); }

    // Takes the file name and runs Load over the file. A damaged file, or one that names itself, is
    // logged. One that cannot be opened is also reported to the player and ends the program after this
    // frame, so the caller must survive the false.
    virtual bool LoadFromFile(std::string_view fileName, uint32_t option = 0);
    // The same with Load2.
    bool Load2FromFile(std::string_view fileName, uint32_t option = 0);

    // Reads the name record with which every engine file begins.
    virtual bool Load(LoadContext& file);
    // A second way to read the same file; Load unless a class has one.
    virtual bool Load2(LoadContext& file) { return Load(file); }

    // The file is replaced only when Save succeeds.
    bool SaveToFile(std::string_view fileName);
    bool SaveToFile();
    // Refuses, so that a class without a writer cannot overwrite its file with half a record.
    virtual bool Save(ByteWriter& file);

protected:
    void SaveName(ByteWriter& file) const;

private:
    using Loader = bool (CJ8FileObject::*)(LoadContext&);

    bool RunLoader(Loader loader, std::string_view fileName, uint32_t option);

    std::string m_fileName;
};
