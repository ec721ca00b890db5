#pragma once

#include "procedures/GameProc.h"
#include "procedures/select/CharacterList.h"
#include "ui/Pending.h"

class CJ8UIImage;
class CPlayer;
class CUICharacterDetail;
class CUICharDelete;
class CUICharSelectButtons;
class CUICharSelectName;
class CUICharSelectRotate;
class CUISelectFaction;
class SelectStage;
enum class SelectMode;

// Shows the account's characters, and lets the player choose, make or delete one.
class CGameProcCharacterSelect : public CGameProc
{
public:
    // Null while another procedure runs.
    static CGameProcCharacterSelect* Active();

    CGameProcCharacterSelect();
    ~CGameProcCharacterSelect() override;

    // ---- The scene (GameProcCharacterSelect.cpp)

    void Init() override;
    void Release() override;
    void Tick() override;
    void Render() override;

    SelectStage& Stage() { return *m_stage; }
    // Null while there is nobody to show.
    CPlayer* GetPreview() const { return m_pPreview.get(); }
    // Null when no listed character is selected.
    const CharSelectInfo* GetSelected() const { return Listed(m_bySelected); }

    void EnterWithSelected();
    void AskToDelete();
    void StartCreation();
    void ReturnToList();
    // The choice for a new character, which counts only while the account has no faction.
    void SetFaction(uint8_t kind);
    void RotatePreview(bool right);
    void UpdateButtons(bool enable);

    // ---- The server (GameProcCharacterSelectPackets.cpp)

    bool ProcessPacket(ByteReader& packet) override;
    void SendCreateCharacter();
    static void SendFaction(uint8_t kind);

private:
    static constexpr uint8_t kSlotCount = CharSelectInfo::kSlotCount;
    static constexpr uint8_t kNoSlot = 255;

    enum class EnterState
    {
        Idle,
        Asked,
        Accepted,  // the character takes its leave
        Switching,
    };

    enum class DeleteFailure
    {
        None,
        Shown,
        Acknowledged,
    };

    void CreateWindows();
    void SetMode(SelectMode mode);
    void ShowFactionWindow(bool show);
    void UpdateButtonsForCreate();
    // Also makes the buttons usable again.
    bool CheckNoSelection();
    void TickEntering();
    void ProcessInput();
    void TurnPreview(float radians);
    void OnDeleteConfirm(uint8_t slot);

    const CharSelectInfo* Listed(uint8_t slot) const;
    void SelectSlot(uint8_t slot);
    void MarkSelected(uint8_t slot);
    void NoteLoadingClass() const;
    void HideNamePanels();
    CPlayer& EnsurePreview();
    void BuildPreview();

    static void SendEnterServer();
    void RequestCharacterList();
    void TrySendSelectCharacter();
    void SendSelectCharacter();

    void OnKeyWords(ByteReader& in);
    void ParseCharacterList(ByteReader& in);
    void ApplyList(const CharacterList& list);
    void RestoreSelection();
    void OnCreateResult(uint16_t result);
    void OnSelectResult(uint16_t result);
    void OnDeleteResult(uint16_t result, bool deleted);
    void OnDeleteFailAnswer();
    void OnFactionReply(ByteReader& in);

    void RemoveQuickSlotEntry(bool force);
    static uint8_t LoadCharIndex();
    void SaveCharIndex() const;

    std::unique_ptr<SelectStage> m_stage;
    std::unique_ptr<CPlayer> m_pPreview;

    UIPtr<CUICharSelectButtons> m_pUIButtons;
    UIPtr<CUICharSelectRotate> m_pUIRotate;
    std::array<UIPtr<CUICharSelectName>, kSlotCount> m_pUINames;
    UIPtr<CUICharDelete> m_pUIDelete;
    UIPtr<CJ8UIImage> m_pUIBackground;
    UIPtr<CUICharacterDetail> m_pUICreate;
    UIPtr<CUISelectFaction> m_pUIFaction;

    std::array<std::optional<CharSelectInfo>, kSlotCount> m_Chars;
    uint8_t m_byCount = 0;
    uint8_t m_bySelected = kNoSlot;
    bool m_bListReceived = false;

    SelectMode m_byMode{};
    uint8_t m_byCreateFaction = 0;
    Pending m_creation;
    std::string m_strCreatedName;
    bool m_bSelectCreated = false;  // the next list enters the game with that character

    EnterState m_iEnterState = EnterState::Idle;
    int64_t m_dwEnterStart = 0;
    DeleteFailure m_deleteFailure = DeleteFailure::None;
};
