// The small files beside the program, which a player may edit. The first byte chooses which one the rest
// replaces; it is read, and written back if the client does so.

#include "app/CommandLine.h"
#include "input/HotkeyMgr.h"
#include "net/PacketCipher.h"
#include "platform/Files.h"
#include "procedures/select/QuickSlotFile.h"
#include "settings/Account.h"
#include "settings/OptionMgr.h"
#include "settings/Scramble.h"
#include "tests/support/TempInstallation.h"
#include "world/CameraPath.h"
#include "world/WordFilter.h"
#include "world/flight/DamageTuning.h"

#include <iterator>
#include <sstream>

namespace
{

void FuzzSharedSettings(const std::string& text)
{
    platform::SaveFile(kSharedSettingsFile, text);
    COptionMgr options;
    options.Reload();
    options.UpdateUIScale();
    options.Save();
}

void FuzzAccountSettings(const std::string& text)
{
    g_strAccount = "fuzz";
    platform::SaveFile(UserFilePath("UserOption.ini"), text);
    COptionMgr options;
    options.LoadUserOption();
    options.SaveUserOption();
}

void FuzzServerSettings(const std::string& text)
{
    platform::SaveFile(kServerSettingsFile, text);
    CipherSettings::Load();
    ScrambleString("password");
    HandOffToken();
    platform::RemoveFile(kServerSettingsFile);
}

// Later lines replace earlier ones, so a short input reaches the parser of a whole file.
void FuzzHotkeys(const std::string& text)
{
    static const std::string defaults = *platform::ReadTextFile(kDefaultHotkeyFile);
    platform::SaveFile(kUserHotkeyFile, defaults + text);
    if (g_HotkeyMgr.LoadFile(kUserHotkeyFile))
        g_HotkeyMgr.SaveFile(kUserHotkeyFile);
}

void FuzzDamageTuning(const std::string& text)
{
    DamageTuning::Parse(AsBytes(text));
}

void FuzzCameraPath(const std::string& text)
{
    platform::SaveFile("path", text);
    if (CameraPath path; path.Load("path"))
        path.At(1.0f);
}

void FuzzQuickSlots(const std::string& text)
{
    platform::SaveFile("data\\QuickSlot.dat", text);
    RemoveQuickSlotRecords("Mira");
}

void FuzzBannedWords(const std::string& text)
{
    platform::SaveFile("Data\\BannedWords.qfw", text);
    CWordFilter filter;
    filter.LoadFromResource();
    filter.Check(text);
}

void FuzzCommandLine(const std::string& text)
{
    std::istringstream line(text);
    const std::vector<std::string> words(std::istream_iterator<std::string>(line), {});
    std::string error;
    CommandLine::Parse(words, "T", error);
}

// The seeds begin with a place in this table, so a new format goes at its end.
constexpr void (*kFormats[])(const std::string&) = {
    FuzzSharedSettings, FuzzAccountSettings, FuzzServerSettings, FuzzHotkeys,     FuzzDamageTuning,
    FuzzCameraPath,     FuzzQuickSlots,      FuzzBannedWords,    FuzzCommandLine,
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    static const TempInstallation installation(TempInstallation::Contents::Sample);
    if (size > 0)
        kFormats[data[0] % std::size(kFormats)]({data + 1, data + size});
    return 0;
}
