#pragma once

#include "base/Color.h"
#include "ui/J8UIBase.h"
#include "world/GuildEmblem.h"
#include "world/characters/Appearance.h"

class ChildBinder;
class CJ8UIString;
class CLifeEntity;
class CPet;
class J8UIProgress;

// The info plate over a head: title, name, guild, marks and bars. The entity that it is bound to owns it,
// and so outlives it. What owners call every frame measures no text unless it has changed, and touches no
// hidden part: a crowd has hundreds of plates, and most parts are hidden on most of them.
class CUISelectEntity : public CJ8UIBase
{
public:
    // Hidden, on the plates' layer.
    static UIPtr<CUISelectEntity> Create();

    CUISelectEntity();
    ~CUISelectEntity() override;

    bool Load(LoadContext& file) override;
    void CopyTo(CJ8UIBase& target) const override;
    void Tick() override;
    void Render() override;

    // Each binds the owner, and colours the name by what the local player is to it.
    void SetName(const CLifeEntity* character, std::string_view name);
    void SetOwner(const CLifeEntity* pet, std::string_view name);
    void SetCompanionOwner(const CLifeEntity* companion, std::string_view name);
    // Whose pet or companion it is. Call it before the two above, which put the line in its place.
    void SetMasterName(std::string_view name);
    // Does nothing where the old name is not shown.
    void RenameMaster(std::string_view oldName, std::string_view newName);
    void SetNameColour(Color colour);
    void ColourBySide(const CLifeEntity& character);
    void SetTitle(std::string_view title);
    void SetTitleColour(Color colour);

    // These two share a line; the last call wins. The guild's mark is shown once it is known, and again
    // whenever it changes; with `force` also when only the name did.
    void SetFaction(int side);
    void SetMunpa(int guildId, bool force);
    bool HasEmblem() const { return m_bEmblem; }
    // Clear until the guild's mark has arrived. It lasts as long as the plate; null without a device.
    gfx::Texture* GetEmblemTexture();

    // Bit 0 is the cake, bit 1 the haksamo.
    void SetMarks(int markCode);
    void SetPKMark(bool show);
    void ShowAutoHunting(bool show);

    // Any mode but Hover shows the bars that fit the owner.
    void ShowBars(MarkMode mode);
    void SetHP(int maximum);
    void SetHPValue(int value);

    // Centres the plate over the point and shows it: standing on its bars, or on its name line.
    void ShowBarsAt(Point foot) { ShowAt({foot.x, foot.y - m_iBarsBottom}); }
    void ShowNameAt(Point foot) { ShowAt({foot.x, foot.y - m_iNameBottom}); }
    // These two count from the top of the guild line.
    int GetNameBottom() const { return m_iNameBottom; }
    int GetBarsBottom() const { return m_iBarsBottom; }
    int GetGuildLineHeight() const { return m_iGuildLineHeight; }
    bool HasGuildLine() const;

private:
    enum class Bars
    {
        None,
        HP,
        HPAndGauge,
    };

    void BindChildren(const ChildBinder& bind);
    void NameCreature(const CLifeEntity& creature, std::string_view name, bool mine);
    Color ColourByCamp(const CLifeEntity& owner, Relation relation);
    void ShowHPOf(const CLifeEntity& owner);
    void FollowGuild(bool force);
    void ShowGuildLine();
    void HideGuildLine();
    void ApplyMarks();
    void ApplyBars();
    const CLifeEntity* BarOwner() const;

    // UISelectEntityLayout.cpp
    void ShowAt(Point top);
    void ShowPart(CJ8UIBase& part, bool show);
    void ListShownParts();
    void BringHiddenPartsAlong();
    void Relayout();
    void LayOutWithTitle(Point anchor);
    void LayOutNameOnly(Point anchor);
    void LayOutBars();
    void LayOutMarks();
    int CentredLeft(const CJ8UIBase& part) const;

    std::vector<CJ8UIBase*> m_shownParts;  // back to front
    Point m_hiddenLag;                     // how far the plate has gone without its hidden parts
    Bars m_shownBars = Bars::None;
    const CLifeEntity* m_pCharacter = nullptr;
    const CPet* m_pPet = nullptr;

    int m_iRowWidth = 0;
    int m_iNameBottom = 0;
    int m_iGuildLineHeight = 0;
    int m_iBarsBottom = 0;
    int m_markCode = 0;
    bool m_bShowBars = false;
    bool m_bEmblem = false;
    std::string m_strGuild;  // stays when the line is hidden
    int m_guildId = kNoGuild;
    std::optional<uint32_t> m_changesSeen;  // of that guild's mark
    GuildEmblem m_emblem;

    CJ8UIString* m_pTitleText = nullptr;
    CJ8UIString* m_pNameText = nullptr;
    CJ8UIString* m_pGuildText = nullptr;
    CJ8UIString* m_pOwnerText = nullptr;  // made when first needed
    CJ8UIBase* m_pFlagArea = nullptr;
    CJ8UIBase* m_pAutoHunting = nullptr;
    CJ8UIBase* m_pCakeMark = nullptr;
    CJ8UIBase* m_pHaksamoMark = nullptr;
    CJ8UIBase* m_pPKMark = nullptr;
    CJ8UIBase* m_pHPBack = nullptr;
    CJ8UIBase* m_pPetBack = nullptr;
    J8UIProgress* m_pHPBar = nullptr;
    J8UIProgress* m_pMPBar = nullptr;
};
