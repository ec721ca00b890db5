#pragma once

#include "settings/Options.h"

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

class CIniFile;

inline constexpr std::string_view kSharedSettingsFile = "RED_Izidoriv.ini";

// Where a chat window stands and what it shows. The size is counted from the window's base size.
struct ChatWindowSetting
{
    int x = 0;
    int y = 0;
    int widthOffset = 0;
    int heightOffset = 0;
    int filter = 0;

    bool operator==(const ChatWindowSetting&) const = default;
};

// The settings that all players of an installation share, and those of the logged-in account.
class COptionMgr : public Options
{
public:
    static constexpr int kMaxChatWindows = 4;
    static constexpr int kMaxAddSlot = 3;

    // How the settings reach the sound manager and the device. Any of them may be left empty.
    struct Hooks
    {
        std::function<void(float)> setSfxVolume;
        std::function<void(float)> setBgmVolume;
        std::function<void()> applyColor;
    };

    // Sets g_pOptionMgr. The values are the defaults until Reload.
    COptionMgr();
    ~COptionMgr();
    COptionMgr(const COptionMgr&) = delete;
    COptionMgr& operator=(const COptionMgr&) = delete;

    Hooks hooks;

    // Reads the shared file, and applies volumes and colours.
    void Reload();
    // Goes back to what was last read or saved here: the file may hold another client's screen size by now,
    // and lacks what could not be written to it.
    void DropChanges();
    // Writes only what has changed since it was last written, as another client may have changed the rest.
    bool Save();
    // Takes the screen size (0 keeps a side as it is) and writes it with the window mode.
    bool SaveScreen(int width, int height);

    void LoadUserOption();
    bool SaveUserOption() const;

    void UpdateUIScale();

    int SightDistance() const;
    int CharacterSightDistance() const;
    int ShapeDistance() const;
    int GrassDistance() const;

    // The account that the log-in window remembers.
    std::string GetID() const { return m_rememberedId; }
    void SetID(std::string_view account) { m_rememberedId = account; }

    // The number of extra quick-slot rows. Setting it writes it to the file at once.
    int GetAddSlot() const { return m_addSlot; }
    void SetAddSlot(int rows);

    std::vector<ChatWindowSetting> GetChatWindows() const { return m_chatWindows; }
    void SetChatWindows(std::vector<ChatWindowSetting> windows);

    // Volumes are brought into 0 to 1.
    void SetSfxVolume(float volume);
    void SetBgmVolume(float volume);
    float GetSfxVolume() const { return m_sfxVolume; }
    float GetBgmVolume() const { return m_bgmVolume; }

    // A brightness outside -1 to 1 and a contrast outside 0.5 to 2 are ignored.
    void SetBrightness(float brightness);
    void SetContrast(float contrast);
    float GetBrightness() const;
    float GetContrast() const;

    void SetBloom(int value) { bloom = value; }
    int GetBloom() const { return bloom; }
    void SetTexture(int level) { fineTextures = level >= 1; }

private:
    static constexpr float kDefaultVolume = 0.8f;

    void ApplyColor() const;
    void ReadFrom(CIniFile& file);
    void WriteTo(CIniFile& file) const;
    // What Save writes later if it cannot be written now.
    bool WriteNow(const std::function<void(CIniFile&)>& write);

    // The shared values as they were last read or saved, and as the file has them from here.
    std::unique_ptr<CIniFile> m_stored;
    std::unique_ptr<CIniFile> m_written;
    std::string m_rememberedId;
    int m_addSlot = 0;
    float m_sfxVolume = kDefaultVolume;
    float m_bgmVolume = kDefaultVolume;
    std::vector<ChatWindowSetting> m_chatWindows;
};

inline COptionMgr* g_pOptionMgr = nullptr;
