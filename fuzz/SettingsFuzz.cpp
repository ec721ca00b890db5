// Reads the input as each of the settings files and as a camera path, and writes back what was read.

#include "input/HotkeyMgr.h"
#include "platform/Files.h"
#include "procedures/CameraPath.h"
#include "settings/Account.h"
#include "settings/OptionMgr.h"
#include "settings/Scramble.h"
#include "tests/support/TempInstallation.h"
#include "world/DamageTuning.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    static const TempInstallation installation(TempInstallation::Contents::Sample);
    static const std::string defaultHotkeys = *platform::ReadTextFile(kDefaultHotkeyFile);
    const std::string text(data, data + size);

    g_strAccount = "fuzz";
    platform::SaveFile(kSharedSettingsFile, text);
    platform::SaveFile(kServerSettingsFile, text);
    platform::SaveFile(UserFilePath("UserOption.ini"), text);

    COptionMgr options;
    options.Reload();
    options.LoadUserOption();
    options.Save();
    options.SaveUserOption();
    ScrambleString("password");

    // Later lines replace earlier ones, so a short input reaches the parser of a whole file.
    platform::SaveFile(kUserHotkeyFile, defaultHotkeys + text);
    if (g_HotkeyMgr.LoadFile(kUserHotkeyFile))
        g_HotkeyMgr.SaveFile(kUserHotkeyFile);

    DamageTuning::Parse({data, size});

    CameraPath path;
    if (path.Load(kServerSettingsFile))
        path.At(1.0f);
    return 0;
}
