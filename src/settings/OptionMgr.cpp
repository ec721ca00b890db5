/*
 * Holds the game's options and moves them between memory, the shared settings file and a file for
 * each account. Tables tie keys to fields, and the same rows drive reading and writing. Two
 * CIniFile objects without a path serve as snapshots: m_stored is what DropChanges returns to, and
 * m_written is what the shared file was last known to hold. Save writes just the differences
 * between them, so that other edits to the file survive. Reload fills both and should come before
 * the rest.
 */
#include "settings/OptionMgr.h"

#include "settings/Account.h"
#include "settings/IniFile.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

namespace
{

constexpr std::string_view kGraphic = "GRAPHIC";
constexpr std::string_view kMouse = "MOUSE";
constexpr std::string_view kChat = "CHAT";
constexpr std::string_view kExtra = "EXTRA";
constexpr std::string_view kItem = "ITEM";
constexpr std::string_view kSound = "SOUND";

constexpr std::string_view kUserOptionFile = "UserOption.ini";
constexpr std::string_view kChatData = "CHATDATA";

// Levels run from 0 to 2, and each has its own distance.
constexpr int kTopLevel = 2;
constexpr int kMaxScreenSide = 16384;
constexpr int kMaxDistance = 2048;

// A row names a key and, by member pointer, the field it belongs to, so a new switch needs one row
// and no code of its own.
struct SwitchKey
{
    std::string_view section;
    std::string_view key;
    bool Options::*field;
};

// The numbers of section GRAPHIC. A value outside its range is brought into it.
struct NumberKey
{
    std::string_view key;
    int Options::*field;
    int min;
    int max;
};

// One row stands for three keys, one for each level; DistanceKey adds the ending.
struct DistanceKeys
{
    std::string_view prefix;
    Options::Distances Options::*field;
};

// The limit holds in both directions, so a value may be negative.
struct ChatWindowKey
{
    std::string_view key;
    int ChatWindowSetting::*field;
    int limit;
};

// These three have names because SaveScreen writes them alone. They also stand in the tables
// below, so that a full read or write includes them.
constexpr SwitchKey kWindowKey = {kGraphic, "WINDOW", &Options::windowed};
constexpr NumberKey kWidthKey = {"SCREEN_WIDTH", &Options::screenWidth, 640, kMaxScreenSide};
constexpr NumberKey kHeightKey = {"SCREEN_HEIGHT", &Options::screenHeight, 480, kMaxScreenSide};

// The grass level is stored under GLASS, while the grass distances below start with GRASS. The
// spelling must stay, or values in existing files would no longer be found.
constexpr NumberKey kNumbers[] = {
    kWidthKey,
    kHeightKey,
    {"SIGHT", &Options::sightLevel, 0, kTopLevel},
    {"SIGHTCHAR", &Options::characterSightLevel, 0, kTopLevel},
    {"SHAPE", &Options::shapeLevel, 0, kTopLevel},
    {"GLASS", &Options::grassLevel, 0, kTopLevel},
    {"MOTIONBLUR", &Options::motionBlurLevel, 0, kTopLevel},
    {"BLOOM", &Options::bloom, 0, 35},
    {"CAMERASPEED", &Options::cameraSpeed, 120, 360},
    {"FREEFONT", &Options::freeFont, 0, 2},
};

constexpr SwitchKey kSwitches[] = {
    kWindowKey,
    {kGraphic, "TEXTURE", &Options::fineTextures},
    {kGraphic, "VOICEON", &Options::voiceOn},
    {kGraphic, "SHOWNAME", &Options::showNames},
    {kGraphic, "CHARSHADOW", &Options::characterShadows},
    {kGraphic, "EFFECT", &Options::effects},
    {kGraphic, "CAMERA", &Options::edgeTurning},
    {kMouse, "MOVE", &Options::mouseMove},
    {kMouse, "AUTOCAM", &Options::autoCamera},
    {kChat, "HELP", &Options::chatHelp},
    {kExtra, "TRADEPERMIT", &Options::tradePermit},
    {kExtra, "PVPPERMIT", &Options::pvpPermit},
    {kExtra, "OMOCKPERMIT", &Options::omockPermit},
    {kExtra, "UIVALUEVIEW", &Options::uiValueView},
    {kItem, "ITEMVIEW", &Options::itemView},
    {kItem, "SUMMONREFUSE", &Options::summonRefuse},
};

// Kept in the account's own file, so they are not part of kSwitches and neither Save nor
// DropChanges touches them.
constexpr SwitchKey kUserSwitches[] = {
    {"QUICKSLOT", "LOCK", &Options::quickSlotLock},
    {"Skill", "Shaking", &Options::skillShaking},
};

constexpr DistanceKeys kDistances[] = {
    {"SIGHT", &Options::sightDistances},
    {"SIGHTCHAR", &Options::characterSightDistances},
    {"SHAPE", &Options::shapeDistances},
    {"GRASS", &Options::grassDistances},
};

// FILTER is limited by the range of int alone; its lower end is -max, as the limit is negated.
constexpr ChatWindowKey kChatWindowKeys[] = {
    {"POSITION_X", &ChatWindowSetting::x, kMaxScreenSide},
    {"POSITION_Y", &ChatWindowSetting::y, kMaxScreenSide},
    {"WIDTH", &ChatWindowSetting::widthOffset, kMaxScreenSide},
    {"HEIGHT", &ChatWindowSetting::heightOffset, kMaxScreenSide},
    {"FILTER", &ChatWindowSetting::filter, std::numeric_limits<int>::max()},
};

// A fresh Options object supplies the value for each key that a file lacks.
const Options kDefaults;

std::string DistanceKey(const DistanceKeys& keys, int level)
{
    constexpr std::string_view kSuffixes[] = {"MIN", "MID", "MAX"};
    // SIGHT at level 1 gives SIGHTMID. The level indexes the array unchecked and must be 0 to 2.
    return fmt::format("{}{}", keys.prefix, kSuffixes[level]);
}

std::string ChatWindowSection(size_t index)
{
    return fmt::format("CHATNUM_{}", index);
}

void Read(CIniFile& file, const SwitchKey& key, Options& options)
{
    // Any number from 1 up means on; 0 and negative numbers mean off.
    options.*key.field = file.GetInt(key.section, key.key, kDefaults.*key.field) >= 1;
}

void Read(CIniFile& file, const NumberKey& key, Options& options)
{
    // SCREEN_WIDTH = 100 is read as 640. The file itself keeps its 100.
    options.*key.field = std::clamp(file.GetInt(kGraphic, key.key, kDefaults.*key.field), key.min, key.max);
}

void Read(CIniFile& file, const DistanceKeys& keys, Options& options)
{
    for (int level = 0; level <= kTopLevel; ++level)
    {
        // At least 1, so that no distance can be zero or negative.
        const int distance = file.GetInt(kGraphic, DistanceKey(keys, level), (kDefaults.*keys.field)[level]);
        (options.*keys.field)[level] = std::clamp(distance, 1, kMaxDistance);
    }
}

void Write(CIniFile& file, const SwitchKey& key, const Options& options)
{
    file.SetInt(key.section, key.key, options.*key.field);
}

void Write(CIniFile& file, const NumberKey& key, const Options& options)
{
    file.SetInt(kGraphic, key.key, options.*key.field);
}

void Write(CIniFile& file, const DistanceKeys& keys, const Options& options)
{
    for (int level = 0; level <= kTopLevel; ++level)
        file.SetInt(kGraphic, DistanceKey(keys, level), (options.*keys.field)[level]);
}

template <class Keys>
void ReadAll(CIniFile& file, const Keys& keys, Options& options)
{
    // The type of the row picks the Read overload, so one loop serves all three kinds of table.
    // WriteAll does the same with Write.
    for (const auto& key : keys)
        Read(file, key, options);
}

template <class Keys>
void WriteAll(CIniFile& file, const Keys& keys, const Options& options)
{
    for (const auto& key : keys)
        Write(file, key, options);
}

int AtLevel(const Options::Distances& distances, int level)
{
    // The level fields can be set directly, without the clamping that Read does, so the index is
    // limited again here.
    return distances[std::clamp(level, 0, kTopLevel)];
}

float ClampVolume(float volume)
{
    // NaN fails the comparison and becomes 0, as negative volumes do; 1.5 becomes 1.
    return volume > 0.0f ? std::min(volume, 1.0f) : 0.0f;
}

}  // namespace

COptionMgr::COptionMgr() : m_stored(std::make_unique<CIniFile>()), m_written(std::make_unique<CIniFile>())
{
    // The global pointer follows the last object constructed, and destroying an object clears it,
    // so there should be one at a time.
    g_pOptionMgr = this;
}

COptionMgr::~COptionMgr()
{
    g_pOptionMgr = nullptr;
}

void COptionMgr::Reload()
{
    CIniFile file(kSharedSettingsFile);
    ReadFrom(file);
    // Both snapshots get the values after clamping. A number that was out of range in the file
    // therefore does not look like a change and is not rewritten by the next Save. Keys that were
    // missing are written with their defaults when file goes out of scope.
    WriteTo(*m_stored);
    WriteTo(*m_written);
}

void COptionMgr::DropChanges()
{
    // Reading goes through the volume setters and ApplyColor, so a change that was being tried out
    // is also undone in what the player hears and sees.
    ReadFrom(*m_stored);
}

void COptionMgr::ReadFrom(CIniFile& file)
{
    ReadAll(file, kNumbers, *this);
    ReadAll(file, kSwitches, *this);
    ReadAll(file, kDistances, *this);
    fontFace = file.GetString(kGraphic, "FONT", kDefaults.fontFace);
    m_rememberedId = file.GetString(kExtra, "ID", "");
    m_addSlot = std::clamp(file.GetInt(kExtra, "ADDSLOT", 0), 0, kMaxAddSlot);
    // Needs the screen size that the number table has just set.
    UpdateUIScale();

    // The setters, not the fields, so that the limits apply and the hooks hear of the new volume.
    SetSfxVolume(file.GetFloat(kSound, "SFXVOLUME", kDefaultVolume));
    SetBgmVolume(file.GetFloat(kSound, "BGMVOLUME", kDefaultVolume));
    color.Load(file);
    ApplyColor();
}

bool COptionMgr::Save()
{
    // The current options become the new state for DropChanges, even if the file cannot be written
    // afterwards.
    WriteTo(*m_stored);
    CIniFile file(kSharedSettingsFile);
    // The file is read afresh and gets only what differs between the snapshots. If SIGHT is 1 in
    // both, a 2 that something else has put in the file stays.
    file.TakeChanges(*m_written, *m_stored);
    if (!file.Flush())
        return false;
    // Updated only after a successful write. After a failure the differences remain, and the next
    // Save tries them again.
    WriteTo(*m_written);
    return true;
}

void COptionMgr::WriteTo(CIniFile& file) const
{
    // Each key that ReadFrom reads has to be written here too. One left out would be missing from
    // m_stored, and DropChanges would set it to its default.
    WriteAll(file, kNumbers, *this);
    WriteAll(file, kSwitches, *this);
    WriteAll(file, kDistances, *this);
    file.SetInt(kGraphic, "THREADLOAD", 0);  // loading never leaves the main thread
    file.SetString(kGraphic, "FONT", fontFace);
    file.SetString(kExtra, "ID", m_rememberedId);
    file.SetInt(kExtra, "ADDSLOT", m_addSlot);
    file.SetFloat(kSound, "SFXVOLUME", m_sfxVolume);
    file.SetFloat(kSound, "BGMVOLUME", m_bgmVolume);
    color.Save(file);
}

bool COptionMgr::SaveScreen(int width, int height)
{
    // Zero or a negative number keeps that side as it was.
    if (width > 0)
        screenWidth = width;
    if (height > 0)
        screenHeight = height;
    UpdateUIScale();

    // Writes the window mode and size and nothing else, so other options the player has changed
    // but not saved stay unsaved.
    return WriteNow([this](CIniFile& file) {
        Write(file, kWindowKey, *this);
        Write(file, kWidthKey, *this);
        Write(file, kHeightKey, *this);
    });
}

bool COptionMgr::WriteNow(const std::function<void(CIniFile&)>& write)
{
    // The callback runs up to three times and must write the same each time. m_stored comes first,
    // so that DropChanges does not undo the setting. m_written follows only when the file has
    // taken it; otherwise the next Save still sees a difference and writes it.
    write(*m_stored);
    CIniFile file(kSharedSettingsFile);
    write(file);
    if (!file.Flush())
        return false;
    write(*m_written);
    return true;
}

void COptionMgr::LoadUserOption()
{
    // The path is made from g_strAccount, so the account must be known before this is called.
    CIniFile file(UserFilePath(kUserOptionFile));
    ReadAll(file, kUserSwitches, *this);

    // The count is limited before the resize, so a bad number in the file cannot ask for a huge or
    // negative size.
    m_chatWindows.resize(std::clamp(file.GetInt(kChatData, "COUNT", 0), 0, kMaxChatWindows));
    for (size_t i = 0; i < m_chatWindows.size(); ++i)
    {
        for (const ChatWindowKey& key : kChatWindowKeys)
        {
            const int value = file.GetInt(ChatWindowSection(i), key.key, 0);
            // POSITION_X = -20000 is read as -16384.
            m_chatWindows[i].*key.field = std::clamp(value, -key.limit, key.limit);
        }
    }
}

bool COptionMgr::SaveUserOption() const
{
    CIniFile file(UserFilePath(kUserOptionFile));
    WriteAll(file, kUserSwitches, *this);

    // Sections of windows that no longer exist stay in the file, but loading stops at COUNT and
    // ignores them.
    file.SetInt(kChatData, "COUNT", static_cast<int>(m_chatWindows.size()));
    for (size_t i = 0; i < m_chatWindows.size(); ++i)
    {
        for (const ChatWindowKey& key : kChatWindowKeys)
            file.SetInt(ChatWindowSection(i), key.key, m_chatWindows[i].*key.field);
    }
    return file.Flush();
}

void COptionMgr::UpdateUIScale()
{
    // Has to run again whenever the screen size changes, as ReadFrom and SaveScreen do.
    uiScaleX = static_cast<float>(screenWidth) / kBaseWidth;
    uiScaleY = static_cast<float>(screenHeight) / kBaseHeight;
}

int COptionMgr::SightDistance() const
{
    // With sightLevel 1 this is the number read from SIGHTMID. The three methods below work the
    // same way with their own pair of fields.
    return AtLevel(sightDistances, sightLevel);
}

int COptionMgr::CharacterSightDistance() const
{
    return AtLevel(characterSightDistances, characterSightLevel);
}

int COptionMgr::ShapeDistance() const
{
    return AtLevel(shapeDistances, shapeLevel);
}

int COptionMgr::GrassDistance() const
{
    return AtLevel(grassDistances, grassLevel);
}

void COptionMgr::SetAddSlot(int rows)
{
    m_addSlot = std::clamp(rows, 0, kMaxAddSlot);
    // Written at once and without waiting for Save. The callback takes the clamped member, not the
    // argument.
    WriteNow([this](CIniFile& file) { file.SetInt(kExtra, "ADDSLOT", m_addSlot); });
}

void COptionMgr::SetChatWindows(std::vector<ChatWindowSetting> windows)
{
    m_chatWindows = std::move(windows);
    // Windows beyond the maximum are cut off at the end. Nothing reaches the file until
    // SaveUserOption.
    m_chatWindows.resize(std::min<size_t>(m_chatWindows.size(), kMaxChatWindows));
}

void COptionMgr::SetSfxVolume(float volume)
{
    // The limited volume is stored first, and the hook gets that value. The hook may be unset, and
    // the volume is then only remembered.
    m_sfxVolume = ClampVolume(volume);
    if (hooks.setSfxVolume)
        hooks.setSfxVolume(m_sfxVolume);
}

void COptionMgr::SetBgmVolume(float volume)
{
    m_bgmVolume = ClampVolume(volume);
    if (hooks.setBgmVolume)
        hooks.setBgmVolume(m_bgmVolume);
}

void COptionMgr::SetBrightness(float brightness)
{
    // Written as a negated range test so that NaN is refused too. A value out of range is ignored,
    // not clamped.
    if (!(brightness >= -1.0f && brightness <= 1.0f))
        return;

    // All three channels get the same value, which replaces any separate settings from the file:
    // 0.5 becomes 64, and the fraction of a step is cut off.
    for (ColorSettings::Channel& channel : color.channels)
        channel.brightness = static_cast<int>(brightness * ColorSettings::kMaxBrightness);
    ApplyColor();
}

void COptionMgr::SetContrast(float contrast)
{
    if (!(contrast >= ColorSettings::kMinContrast && contrast <= ColorSettings::kMaxContrast))
        return;

    for (ColorSettings::Channel& channel : color.channels)
        channel.contrast = contrast;
    ApplyColor();
}

float COptionMgr::GetBrightness() const
{
    // The first channel speaks for all three, which may differ when they come from the file.
    // Because of the cut, 0.3 is stored as 38 and comes back as 0.296875.
    return static_cast<float>(color.channels.front().brightness) / ColorSettings::kMaxBrightness;
}

float COptionMgr::GetContrast() const
{
    return color.channels.front().contrast;
}

void COptionMgr::ApplyColor() const
{
    // The hook gets no values, so color must be complete before this is called.
    if (hooks.applyColor)
        hooks.applyColor();
}
