/*
 * Looks up how items appear on a class and tunes the effects on a model. The lookups go through
 * the game tables by item, class or upgrade level and fall back to null or a plain texture when a
 * row is absent. The effect functions change the bundles of the model or list they are given and
 * keep no state of their own.
 */
#include "world/characters/Looks.h"

#include "base/CodeSet.h"
#include "data/ClassCode.h"
#include "data/TableMgr.h"
#include "engine/character/J8CPart.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8FXPlugList.h"
#include "engine/fx/J8FXBundle.h"
#include "world/characters/Player.h"
#include "world/characters/PlayerBody.h"
#include "world/items/ItemKinds.h"

#include <algorithm>

namespace
{
constexpr std::string_view kPlainShine = "character\\Txtr\\specular.dxt";

// The unpromoted classes, in the order of the appearance table's columns.
constexpr std::array kAppearanceClasses{53, 54, 56, 57, 59, 52, 50, 51};

// A form has one class in each of three series; these are the classes of the first form.
constexpr std::array kFormSeries{100, 110, 120};

constexpr CodeSet kSubKindsWithOwnTopLevels{0, 4};
constexpr int kFirstTopLevel = 13;
constexpr int kLastTopLevel = 15;
constexpr int kFirstTopTexture = 31;

// The effects of a weapon with many sockets start the sooner, the more of them are filled.
constexpr int kFullSockets = 30;
constexpr float kDelayPerEmptySocket = 0.1f;

// Level is the number of filled sockets: 30 starts the parts at 0 seconds, 10 at 2 seconds. With
// none filled the bundle is reset instead of delayed. A null holder, or one without effects, is
// passed over, so callers need not check.
void PaceEffects(const FXPlugHolder* holder, int level)
{
    const CJ8FXPlugList* effects = holder ? holder->FindFXPlugList() : nullptr;
    if (!effects)
        return;

    for (const auto& effect : effects->Plugs())
    {
        CJ8FXBundle* bundle = effect->GetBundle();
        if (bundle && level == 0)
            bundle->Reset();
        else if (bundle)
            bundle->SetPartsStartTime(static_cast<float>(kFullSockets - level) * kDelayPerEmptySocket);
    }
}
}  // namespace

// A promoted class uses the column of its unpromoted one: 56 and its promotions read index 2. The
// order of kAppearanceClasses must therefore match the table.
const ModelPair* FindAppearance(int itemId, int classCode)
{
    const ItemAppearanceRow* row = TableLookup<&GameTables::itemAppearances>::Find(itemId);
    const auto column = std::ranges::find(kAppearanceClasses, GetUnpromotedClass(classCode));
    if (!row || column == kAppearanceClasses.end())
        return nullptr;
    return &row->models[static_cast<size_t>(column - kAppearanceClasses.begin())];
}

// An item without a row is not hidden.
bool IsHiddenForTier2(const CPlayer& player, const ItemTableRow* row)
{
    return row && row->tier2Excluded == 1 && GetClassTier(player.m_iClass) == 2;
}

// Form 2, for example, covers classes 101, 111 and 121. Numbers outside 1 to kFormCount match
// nothing.
bool IsClassOfForm(int classCode, int form)
{
    return form >= 1 && form <= kFormCount &&
           std::ranges::any_of(kFormSeries, [&](int first) { return classCode == first + form - 1; });
}

std::string_view GetUpgradeTexture(int level)
{
    // Level 0 skips the lookup and gets the plain shine directly.
    const UpgradeTextureRow* row =
        level != 0 ? TableLookup<&GameTables::upgradeTextures>::Find(level) : nullptr;
    return row ? std::string_view(row->file) : kPlainShine;
}

// For the sub-kinds in the set, levels 13, 14 and 15 become 31, 32 and 33; other levels and items
// keep their number.
int GetShownUpgradeLevel(const ItemTableRow& row, int level)
{
    const bool isTopLevel = level >= kFirstTopLevel && level <= kLastTopLevel;
    if (isTopLevel && kSubKindsWithOwnTopLevels.Holds(row.subKind))
        return level - kFirstTopLevel + kFirstTopTexture;
    return level;
}

void SetFxPlugScale(CJ8FXPlugList& effects, float scale)
{
    for (const auto& plug : effects.Plugs())
    {
        if (CJ8FXBundle* bundle = plug->GetBundle())
        {
            // The scale is switched on together with its value; plugs that hold no bundle are
            // skipped.
            bundle->SetScaled(true);
            bundle->SetScale(scale);
        }
    }
}

// Only this one sub-kind is paced. Its effects can hang on the overlay plug and on both hand
// parts, so all three get the same timing.
void PaceWeaponEffects(const CJ8Chr& model, const ItemTableRow& weapon, int level)
{
    if (weapon.subKind != item_sub_kind::kThirtySockets)
        return;

    PaceEffects(model.GetPlug(body_plug::kWeaponOverlay), level);
    PaceEffects(model.GetPart(body_part::kHands), level);
    PaceEffects(model.GetPart(body_part::kHandsOverlay), level);
}
