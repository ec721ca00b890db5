#pragma once

#include "windows/items/UIItemIcon.h"
#include "world/player/SkillBook.h"

// How an icon shows it.
CDelayTimer::State OverlayOf(const CoolDown& coolDown);

// The icon of a technique, a skill or an inner art, with what the character has learned of it.
class CUISkillItem : public CUIItemIcon
{
public:
    // Loads the layout that the kind's table names, which leaves the icon hidden and a child of the UI
    // manager. False when there is nothing to show; the record and the kind may then have been stored.
    bool SetSkill(const ItemInstance& record, int level, IconKind kind);
    // Swaps the picture; the icon keeps its parent, place and visibility.
    bool ShowLayout(const std::string& fileName);

    int GetLevel() const { return learned.level; }
    void SetImageColor(Color color);
    // Acknowledges a change.
    void Flash();

    bool Load(LoadContext& file) override;
    // The overlay runs on while the icon is hidden.
    void Tick() override;

    // A copy of the skill book's entry, which the icon's window keeps up to date.
    LearnedSkill learned;

protected:
    void BuildOwnTooltip(TooltipWriter& out) const override;

private:
    bool LoadPicture(const std::string& fileName, CJ8UIBase* parent);

    UIRef<CJ8UIImage> m_pSkillImageRef;
};
