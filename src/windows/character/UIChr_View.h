#pragma once

#include "base/Color.h"
#include "ui/J8UIBase.h"
#include "windows/character/CharacterPage.h"

#include <array>
#include <memory>
#include <string>

class CHumanEntity;
class CJ8UIButton;
class CPlayer;
struct CharacterInfo;
struct ItemInstance;

// A model that the player can turn, move and zoom in a rectangle of a window: a character in what it wears,
// or the local player's pet. The model is the view's own and never stands in the world.
//
//     m_view = &CUIChr_View::CreateIn(*bind.Image("Image_0"), area.GetRegion(), "CUIExample()");
//     m_view->SetPage(CharacterPage::Character);  // hiding it has set it to Transient
//     m_view->ShowMyCharacter();
//     m_view->SetVisible(true);
class CUIChr_View : public CJ8UIBase
{
public:
    // The one beside a pinned tooltip. No other may be a window of its own.
    static constexpr std::string_view kOfTooltip = "CJ8UITooltip()";

    explicit CUIChr_View(std::string_view owner = kOfTooltip);
    ~CUIChr_View() override;

    // A hidden view in front of what `parent` shows, which owns it.
    static CUIChr_View& CreateIn(CJ8UIBase& parent, const Rect& area, std::string_view owner);

    void SetArea(const Rect& area);
    // Fills and outlines the rectangle behind the model.
    void SetBackgroundFill(bool fill, Color color = kShade);
    // What is drawn. Nothing is on the transient page, which is where hiding the view leads.
    void SetPage(CharacterPage page) { m_page = page; }
    CharacterPage GetPage() const { return m_page; }
    void ResetCamera();

    // ---- The local player

    // Builds the model unless there is one, and dresses it.
    void ShowMyCharacter();
    // These two do nothing without a model.
    void ApplyLook();
    // Only the clothes, in place of whatever has been tried on.
    void RefreshEquipment();
    // The pose for fighting, or the one at rest.
    void SetRestPose(bool combatStance);
    void DeleteCharacter();
    // Costumes count as what they cover.
    void TryOnItem(int32_t itemId, int upgrades, int32_t appearanceId);

    // ---- Somebody else

    // Of the class, with the own hair and face of these item ids. It wears only what PreviewEquip gives it.
    void ShowCharacter(uint8_t classCode, uint8_t job, const std::array<int32_t, 2>& lookItems);
    void PreviewEquip(const ItemInstance& item);

    // ---- The pet

    // What the local player has summoned or could summon, in its equipment.
    void UpdatePet();
    // Any pet, without equipment.
    void SetPet(int32_t petItemId);
    void TryOnPetItem(int32_t itemId, int variant, int32_t appearanceId);

    // The character and the pet.
    void RefreshMyLook();

    const CPlayer* GetCharacter() const { return m_character.get(); }
    const CHumanEntity* GetPet() const { return m_pet.get(); }

    bool Load(LoadContext& file) override;
    void SetParent(CJ8UIBase* parent) override;
    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;
    void Render() override;

private:
    static constexpr Color kShade = 0x96000000;
    static constexpr int32_t kNoPet = -1;

    struct Framing
    {
        float scale;  // the larger, the smaller the model
        float height;
    };

    // The class whose shape the local player has taken.
    void ShowForm(uint8_t formClass);
    bool BuildCharacter(CharacterInfo info, uint8_t formClass);
    void PutOn(const ItemInstance& item, int slot, int level);
    int GetIdleClip() const;
    void StartIdleClip();

    void BuildPet(int32_t petItemId);
    void DressPet();
    Framing GetPetFraming() const;

    void DragModel(Point moved);
    void RenderModel(CHumanEntity& model, const Framing& framing) const;

    std::string m_owner;
    CharacterPage m_page = CharacterPage::Transient;
    bool m_fillsBackground = false;
    Color m_background = kShade;

    std::unique_ptr<CPlayer> m_character;
    bool m_isMyCharacter = false;
    uint8_t m_shownForm = 0;
    bool m_atPeace = false;
    std::unique_ptr<CHumanEntity> m_pet;
    int32_t m_petItemId = kNoPet;

    CJ8UIBase* m_area = nullptr;
    CJ8UIButton* m_turnLeft = nullptr;
    CJ8UIButton* m_turnRight = nullptr;
    CJ8UIButton* m_panButton = nullptr;
    bool m_pans = false;  // the mouse moves the model instead of turning it
    float m_yaw = 0;
    float m_panX = 0;
    float m_panY = 0;
    float m_zoom = 0;
};

// The local player has changed, and so do all its figures.
void RebuildPreviews();
