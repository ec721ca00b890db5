#pragma once

#include "data/rows/ItemRows.h"
#include "windows/items/tooltip/TooltipTexts.h"
#include "windows/items/tooltip/TooltipWriter.h"
#include "windows/shell/WindowTable.h"
#include "world/ViewedCharacter.h"
#include "world/items/ItemRules.h"

#include <optional>

class CUIItemIcon;
struct PetTableRow;

// Writes the tooltip of an icon's item, section by section. It lives for one fill.
class ItemTooltip
{
public:
    struct Setting
    {
        bool isComparison = false;   // the item is the worn one, beside the one under the pointer
        bool previewHidden = false;  // the tooltip is pinned, but the item cannot be tried on
    };

    ItemTooltip(TooltipWriter& out, const CUIItemIcon& icon, const ItemTableRow& row, Setting setting);

    void BuildItemTooltip();
    // Of an item that teaches a technique or an inner art.
    void BuildUkungItemTooltip();

private:
    // What the items that are set into this one add to its name.
    struct OptionWords
    {
        int count = 0;
        std::string first;
        std::optional<std::string> second;
    };

    struct WornPieces
    {
        int count = 0;
        int jewelLevel = 0;  // the lowest among the jewels of any set
    };

    ItemPlace FindPlace() const;
    void AddOrdinarySections();

    // ItemTooltipTitle.cpp. Those that give false or nothing have met an unknown item, which ends the
    // section.
    void AddTitleLines();
    void AddStateNote(int32_t textId, Color colour);
    void AddNameLines(const OptionWords& words);
    std::optional<OptionWords> CollectOptionWords() const;
    Color NameColour() const;
    void AddValueLine();
    void AddCounterLine();
    bool AddShopPrice(std::string_view label);
    bool AddBarterPrice(std::string_view label);

    // ItemTooltipRequirements.cpp
    void AddRequirementLines();
    void AddRankLine();
    void AddLevelLines();

    // ItemTooltipStats.cpp
    void AddBaseStatLines();
    void AddStatLinesA();
    void AddStatLinesB();
    void AddRowStatLines(const ItemTableRow& row, Color colour);
    void AddAppraisalLines();
    void AddInverseRateLine();

    // ItemTooltipNotes.cpp
    void AddRateAndTimeLines();
    void AddPeriodLine();
    void AddMinutesLine(int64_t minutes, Color colour);
    void AddChanceLines();
    void AddItemLevelLine();
    void AddAppearanceHintLine();
    void AddExtraOptionLines();
    void AddDescriptionLines();
    void AddPreviewHintLine();

    // ItemTooltipSet.cpp
    void AddSetItemLines();
    const ItemInstance* SetPieceIn(int slot) const;
    WornPieces CountWornPieces() const;
    int SlotOfItem() const;
    bool IsStageLit(int stage, int stageCount, int worn) const;
    bool IsFullSetLit(int stageCount, WornPieces worn) const;

    // ItemTooltipPet.cpp
    void BuildPetItemTooltip();
    void AddPetTitle(const PetTableRow& pet);
    void AddPetGauges();
    void AddPetValues(const PetTableRow& pet, int level);
    void AddPetConditions(const PetTableRow& pet);

    bool IsInShop() const { return m_place == ItemPlace::ShopGoods || m_place == ItemPlace::ShopBuyBack; }
    // What the character for whom the item is judged has in the slot; null when it is empty.
    const ItemInstance* WearersItemIn(int slot) const;
    // False where the option bytes hold something else than items set into it.
    bool HasOptions() const;
    std::span<const uint8_t> ExtraOptions() const;

    TooltipWriter& m_out;
    const CUIItemIcon& m_icon;
    const ItemInstance& m_item;
    const ItemTableRow& m_row;
    const Setting m_setting;
    const ItemPlace m_place;
    const CharacterSheet m_character;
    JudgeState m_judgeState = JudgeState::NotAppraisable;
    const ItemJudgementRow* m_appraisal = nullptr;
    Color m_suffixColour = kWhite;  // of the name, and of what the appraisal adds
};

// One line for each attribute that is asked for; red where `character` falls short, if there is one.
void AddAttributeRequirements(TooltipWriter& out, const std::array<uint16_t, 6>& required,
                              const CharacterSheet* character);
