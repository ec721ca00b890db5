/*
 * Turns a player's equipment into model files on its body: a body slot becomes a pair of parts,
 * and a weapon becomes either hand parts or plugs. LoadEquipPart and LoadEquipPartDeferred check
 * the slot with CanShowSlot, then go through ShowBodyPair or ShowWeapon, which end in PutPart and
 * PutPlug. A deferred file that is not there yet waits in m_pendingParts until TickPendingParts
 * finds it loaded and finishes the job. Looks come from the player's records, or for the local
 * player partly from the inventory, and fall back to the class's default parts.
 */
#include "data/ClassCode.h"
#include "data/TableMgr.h"
#include "engine/character/CharacterCaches.h"
#include "engine/character/J8CPart.h"
#include "engine/character/J8CPlug.h"
#include "engine/character/J8FXPlugList.h"
#include "engine/fx/J8FXBundle.h"
#include "world/characters/Looks.h"
#include "world/characters/ModelFiles.h"
#include "world/characters/PlayerBody.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

// A slot that is shown on the body, with the costumes that may cover it.
struct CPlayerOutfit::BodySlot
{
    struct Costume
    {
        int slot = item_slot::kNone;
        uint8_t bit = 0;
    };

    // Of an equipment slot or a costume slot; null when that is not shown on the body.
    static const BodySlot* Of(int anySlot);

    int slot;
    // The overlay of the pair sits at the next index, so ShowBodyPair fills firstPart and
    // firstPart + 1.
    int firstPart;
    std::array<Costume, 2> costumes;  // the first one that is there counts
};

namespace
{
// Bits of CPlayer::m_byCostumeMask: which costumes are shown in place of the equipment.
namespace costume_bit
{
constexpr uint8_t kHead = 0x01;
constexpr uint8_t kFace = 0x02;
constexpr uint8_t kClothes = 0x04;
constexpr uint8_t kSecondClothes = 0x08;
constexpr uint8_t kBoots = 0x10;
}  // namespace costume_bit

using Kind = LoadRequest::Kind;

constexpr int kFirstCostume = item_slot::kCostume.first;
constexpr int kSecondClothesCostume = kFirstCostume + 4;

// How large each class carries its weapon, by the way that the weapon was loaded.
struct WeaponScale
{
    int classCode;
    float atOnce;
    float deferred;
    // Used by TryPending, for a plug whose file came only later; for class 54 that is 0.8, while
    // the other two ways give 1.
    float pending;
};

constexpr int kTwinBladeClass = 59;
constexpr WeaponScale kWeaponScales[] = {
    {52, 1, 1, 1},       {53, 1, 1, 1},         {54, 1, 1, 0.8f},
    {56, 1, 1.1f, 1.1f}, {57, 1, 0.95f, 0.95f}, {kTwinBladeClass, 1.1f, 1.1f, 1.1f},
};

// Null for a class that leaves the size to the file.
const WeaponScale* FindWeaponScale(int classCode)
{
    const auto found =
        std::ranges::find(kWeaponScales, GetUnpromotedClass(classCode), &WeaponScale::classCode);
    return found != std::end(kWeaponScales) ? found : nullptr;
}

// Null also for a plug that holds no file.
CJ8CPlug* FindFilledPlug(const CJ8Chr& model, int index)
{
    CJ8CPlug* plug = model.GetPlug(index);
    return plug && !plug->GetFileName().empty() ? plug : nullptr;
}

void ScalePlug(const CJ8Chr& model, int index, float scale)
{
    CJ8CPlug* plug = FindFilledPlug(model, index);
    if (!plug)
        return;

    plug->SetScale({scale, scale, scale});
    const bool isOverlay = index == body_plug::kWeaponOverlay || index == body_plug::kSecondOverlay;
    if (isOverlay && plug->FindFXPlugList())
        SetFxPlugScale(plug->GetFXPlugList(), scale);
}

void HoldInOtherHand(CJ8Chr& model, int index)
{
    model.SetHeldPlug(index, FindFilledPlug(model, index), index == body_plug::kSecondOverlay);
}

// The row of what the record looks like: the costume applied to it, else `own`.
const ItemTableRow* LookOf(const ItemInstance* record, const ItemTableRow* own)
{
    const bool hasCostume = record && record->appearanceId != 0;
    const ItemTableRow* costume = hasCostume ? ItemTable::Find(record->appearanceId) : nullptr;
    return costume ? costume : own;
}

const ItemTableRow* RowOf(const ItemInstance* record)
{
    return record ? ItemTable::Find(record->itemId) : nullptr;
}

const ItemInstance* FindMyItem(int slot)
{
    return g_pMyPlayer ? g_pMyPlayer->GetInvenItem(slot) : nullptr;
}

int CountUpgrades(const ItemInstance* record)
{
    const ItemTableRow* row = RowOf(record);
    if (!row)
        return 0;
    const auto isItem = [](uint8_t id) { return ItemTable::Find(id) != nullptr; };
    return static_cast<int>(std::ranges::count_if(GetSockets(*record, *row), isItem));
}

bool NamesNothing(const ModelPair* pair)
{
    return !pair || (pair->body == pair->overlay && (pair->body.empty() || pair->body == "null"));
}

bool CarriesEmblem(const ItemTableRow* row)
{
    return row && row->kind == item_kind::kGuildCostume && row->decalIndex != 0;
}
}  // namespace

const CPlayerOutfit::BodySlot* CPlayerOutfit::BodySlot::Of(int anySlot)
{
    // Several slots can lead to one row: kFirstCostume + 2 and kFirstCostume + 4 both give the
    // clothes. Within a row the order of the costumes matters, as FindShownItem takes the first
    // that is chosen and worn.
    static constexpr BodySlot kSlots[] = {
        {item_slot::kHead, body_part::kHead, {{{kFirstCostume, costume_bit::kHead}}}},
        {item_slot::kFace, body_part::kFace, {{{kFirstCostume + 1, costume_bit::kFace}}}},
        {item_slot::kClothes,
         body_part::kClothes,
         {{{kFirstCostume + 2, costume_bit::kClothes},
           {kSecondClothesCostume, costume_bit::kSecondClothes}}}},
        {item_slot::kBoots, body_part::kBoots, {{{kFirstCostume + 3, costume_bit::kBoots}}}},
    };

    for (const BodySlot& body : kSlots)
    {
        if (body.slot == anySlot || std::ranges::count(body.costumes, anySlot, &Costume::slot) > 0)
            return &body;
    }
    return nullptr;
}

bool CPlayerOutfit::WearsMyItems() const
{
    return m_player.IsMyPlayer() || m_dressedAsMyPlayer;
}

bool CPlayerOutfit::CanShowSlot(int slot) const
{
    // The class row must be there before anything is shown, because GetDefaultPart reads it
    // without a check. A transformed player, or one that keeps a shop, is left as it is.
    return m_player.m_pClassRow && !m_player.IsTransformed() && !m_player.IsKeepingShop() &&
           (item_slot::kEquipment.Holds(slot) || item_slot::kCostume.Holds(slot));
}

int CPlayerOutfit::LoadEquipPart(int slot, int level)
{
    if (!CanShowSlot(slot))
        return 0;

    int upgrades = 0;
    if (item_slot::kWeapons.Holds(slot))
        ShowWeapon(slot, level, Loading::AtOnce);
    else if (const BodySlot* body = BodySlot::Of(slot))
    {
        const ItemInstance* worn = FindShownItem(*body);
        // With nothing to wear, the player's own head or face is looked up as if it were an item;
        // for clothes and boots that id is 0.
        ShowBodyPair(worn ? RowOf(worn) : ItemTable::Find(GetOwnLook(*body)), *body, Loading::AtOnce);
        // Counted from the item that is shown, so a costume over the armour brings its own
        // upgrades, not those beneath it. A weapon leaves the count at 0.
        upgrades = CountUpgrades(worn);
    }
    else
        return 0;

    FillEmptyHands();
    return upgrades;
}

// Unlike LoadEquipPart, a body slot shows the record of exactly the slot that is given: neither
// the costume mask nor the switches for hat and mask are consulted.
void CPlayerOutfit::LoadEquipPartDeferred(int slot, int level)
{
    if (!CanShowSlot(slot) || slot == kSecondClothesCostume)
        return;

    if (item_slot::kWeapons.Holds(slot))
        ShowWeapon(slot, level, Loading::Deferred);
    else if (const BodySlot* body = BodySlot::Of(slot))
        ShowBodyPair(RowOf(FindEquipRecord(slot)), *body, Loading::Deferred);
}

// ---- The body

const ItemInstance* CPlayerOutfit::FindShownItem(const BodySlot& body) const
{
    for (const BodySlot::Costume& costume : body.costumes)
    {
        const bool chosen = WearsMyItems() && (m_player.m_byCostumeMask & costume.bit) != 0;
        if (const ItemInstance* item = chosen ? FindMyItem(costume.slot) : nullptr)
            return item;
    }

    // Null makes LoadEquipPart fall back to the player's own head or face. The chosen costumes
    // were tried before this, so a hat costume shows even when hats are hidden.
    if ((body.slot == item_slot::kHead && !m_player.m_bShowsHat) ||
        (body.slot == item_slot::kFace && !m_player.m_bShowsMask))
        return nullptr;
    // The local player's costumes are left out at this point: one that the mask does not choose
    // must not show.
    if (m_player.IsMyPlayer())
        return FindMyItem(body.slot);

    // For anyone else the equipment record comes first, and a costume record only fills the gap
    // when there is none.
    const ItemInstance* item = FindEquipRecord(body.slot);
    for (const BodySlot::Costume& costume : body.costumes)
        item = item ? item : FindEquipRecord(costume.slot);
    return item;
}

int32_t CPlayerOutfit::GetOwnLook(const BodySlot& body) const
{
    if (body.slot == item_slot::kHead)
        return m_player.m_iHeadId;
    return body.slot == item_slot::kFace ? m_player.m_iFaceId : 0;
}

// Null: the class's own parts.
const ModelPair* CPlayerOutfit::ChooseBodyPair(const ItemTableRow* row, const BodySlot& body) const
{
    if (!row || IsHiddenForTier2(m_player, row))
        return nullptr;

    // The costume applied to a hidden hat stays hidden with it.
    const ItemInstance* record = FindEquipRecord(row->equipPos);
    const ModelPair* pair =
        FindAppearance(RowOf(record) == row ? LookOf(record, row)->id : row->id, m_player.m_iClass);
    if (!NamesNothing(pair))
        return pair;
    return GetOwnLook(body) != 0 ? FindAppearance(GetOwnLook(body), m_player.m_iClass) : nullptr;
}

void CPlayerOutfit::ShowBodyPair(const ItemTableRow* row, const BodySlot& body, Loading loading)
{
    const ModelPair* pair = ChooseBodyPair(row, body);
    const int overlay = body.firstPart + 1;
    PutPart(body.firstPart, pair ? pair->body : GetDefaultPart(body.firstPart), loading);
    PutPart(overlay, pair ? pair->overlay : GetDefaultPart(overlay), loading);

    if (body.slot != item_slot::kClothes)
        return;
    // Switched off first for any clothes, or the emblem of the previous costume would stay on a
    // plain one. ShowEmblem switches it on again when there is an emblem.
    m_player.Model().GetOptions().showDecal = false;
    if (CarriesEmblem(row) && m_player.m_iMunpaId != kNoGuild)
        ShowEmblem(*row);
}

bool CPlayerOutfit::ApplyGuildCostumeEmblem()
{
    const ItemTableRow* row = RowOf(FindEquipRecord(item_slot::kClothes));
    if (!CarriesEmblem(row) || m_player.IsTransformed())
        return true;

    ShowEmblem(*row);
    return false;
}

void CPlayerOutfit::ShowEmblem(const ItemTableRow& costume)
{
    const CJ8CPart* clothes = m_player.Model().GetPart(body_part::kClothes);
    CUISelectEntity* plate = m_player.GetPlate();
    if (!clothes || !plate)
        return;

    // Without an emblem the decal would be a black square.
    plate->SetMunpa(m_player.m_iMunpaId, false);
    // The plate has to be given the guild before this, since the texture and HasEmblem are read
    // from it. The decal is built from the clothes part that is on the model now, so new clothes
    // need a new one.
    m_player.Model().BuildSkinDecal(*clothes, costume.decalIndex);
    m_player.Model().SetSkinDecalImage(costume.decalIndex, plate->GetEmblemTexture(), plate->HasEmblem());
    m_player.Model().GetOptions().showDecal = plate->HasEmblem();
}

const std::string& CPlayerOutfit::GetDefaultPart(int index) const
{
    return m_player.m_pClassRow->parts[static_cast<size_t>(index)];
}

// ---- The weapon

void CPlayerOutfit::ShowWeapon(int slot, int level, Loading loading)
{
    const ItemInstance* record = FindEquipRecord(slot);
    const ItemTableRow* row = LookOf(record, RowOf(record));

    // Everything in the hands goes first, files still on their way included. Changing from a
    // paired weapon to a single one would otherwise leave the second one in place.
    for (int index = 0; index < body_plug::kCount; ++index)
    {
        DropPending(Kind::Plug, index);
        if (FindFilledPlug(m_player.Model(), index))
            m_player.Model().PlugSet(index, "");
    }

    // A weapon is either worn as hand parts or held as plugs, by the type of its body file. The
    // second way, and no weapon at all, needs the class's own hands back, as an earlier weapon may
    // have replaced them.
    if (row && IsPartFile(row->model.body))
        ShowWeaponParts(*row, level, loading);
    else
    {
        PutPart(body_part::kHands, GetDefaultPart(body_part::kHands), loading);
        PutPart(body_part::kHandsOverlay, GetDefaultPart(body_part::kHandsOverlay), loading);
        if (row && IsPlugFile(row->model.body))
            ShowWeaponPlugs(*row, level, loading);
    }

    if (row)
        PaceWeaponEffects(m_player.Model(), *row, level);
    // Only now is the new weapon in place for the glow to start on. For a plug that is still
    // loading, TryPending does this once more.
    RestoreWeaponGlow();
}

void CPlayerOutfit::ShowWeaponParts(const ItemTableRow& row, int level, Loading loading)
{
    PutPart(body_part::kHands, row.model.body, loading, level);
    if (IsPartFile(row.model.overlay))
        PutPart(body_part::kHandsOverlay, row.model.overlay, loading, level);
    if (CJ8CPart* overlay = m_player.Model().GetPart(body_part::kHandsOverlay))
        overlay->SetTexture(GetUpgradeTexture(level));
}

void CPlayerOutfit::ShowWeaponPlugs(const ItemTableRow& row, int level, Loading loading)
{
    const WeaponScale* scales = FindWeaponScale(m_player.m_iClass);
    // Plugs go in pairs, the weapon at an even index and its overlay at the odd one after it. A
    // weapon that is not paired stops before kSecondWeapon, so the second hand stays empty.
    const int count = row.kind == item_kind::kPairedWeapon ? body_plug::kCount : body_plug::kSecondWeapon;
    for (int index = 0; index < count; ++index)
    {
        const bool isOverlay = index % 2 != 0;
        const bool isSecond = index >= body_plug::kSecondWeapon;
        const std::string& file = isOverlay ? row.model.overlay : row.model.body;
        // Null when there is no such file or it still has to load; in the second case TryPending
        // does the rest.
        CJ8CPlug* plug = IsPlugFile(file) ? PutPlug(index, file, loading, level) : nullptr;
        if (!plug)
            continue;

        if (isOverlay)
            plug->SetTexture(GetUpgradeTexture(level));
        if (isSecond)
            HoldInOtherHand(m_player.Model(), index);
        // Only kTwinBladeClass scales its second weapon here. Class 56 with a deferred paired
        // weapon gets 1.1 on the first, while the second keeps its size.
        if (scales && (!isSecond || scales->classCode == kTwinBladeClass))
            ScalePlug(m_player.Model(), index,
                      loading == Loading::AtOnce ? scales->atOnce : scales->deferred);
    }
}

void CPlayerOutfit::FillEmptyHands()
{
    for (const int index : {body_part::kHands, body_part::kHandsOverlay})
    {
        const CJ8CPart* part = m_player.Model().GetPart(index);
        if (part && !part->GetSkin(CJ8Chr::kNearLevel))
            m_player.Model().PartSet(index, GetDefaultPart(index));
    }
}

void CPlayerOutfit::RestoreWeaponGlow()
{
    if (m_player.HasBuff(BuffKind::WeaponGlow))
        m_player.StartWeaponFX(WeaponFXSlot::Glow);
}

// ---- Files that are not loaded yet

void CPlayerOutfit::PutPart(int index, const std::string& fileName, Loading loading, int level)
{
    DropPending(Kind::Part, index);
    if (loading == Loading::AtOnce)
    {
        m_player.Model().PartSet(index, fileName);
        return;
    }

    bool loaded = false;
    if (m_player.Model().PartSetDeferred(index, fileName, loaded, GetDefaultPart(index)) && !loaded)
        m_pendingParts.push_back({Kind::Part, index, fileName, level});
}

// Unlike PutPart it drops no earlier request, because ShowWeapon has already dropped those of all
// plugs.
CJ8CPlug* CPlayerOutfit::PutPlug(int index, const std::string& fileName, Loading loading, int level)
{
    if (loading == Loading::AtOnce)
        return m_player.Model().PlugSet(index, fileName);

    bool loaded = false;
    CJ8CPlug* plug = m_player.Model().PlugSetDeferred(index, fileName, loaded);
    if (!loaded)
        m_pendingParts.push_back({Kind::Plug, index, fileName, level});
    return plug;
}

// What was asked for earlier must not turn up later, over what has replaced it.
void CPlayerOutfit::DropPending(Kind kind, int index)
{
    std::erase_if(m_pendingParts,
                  [&](const PendingPart& pending) { return pending.kind == kind && pending.index == index; });
}

void CPlayerOutfit::TickPendingParts()
{
    if (m_pendingParts.empty())
        return;

    // With nothing left to load, a file that is still missing will never come.
    std::erase_if(m_pendingParts, [this](const PendingPart& pending) {
        // The order matters: a file that arrived with the last load is shown before its request is
        // dropped. TryPending must not change m_pendingParts, which is being filtered here, so it
        // calls PartSet and PlugSet directly instead of PutPart, whose DropPending would erase
        // from it.
        return TryPending(pending) || g_ThreadBuffer.IsEmpty();
    });
    m_player.RefreshWeaponPose();
}

bool CPlayerOutfit::TryPending(const PendingPart& pending)
{
    const ResourceSet set = m_player.Model().GetResourceSet();
    if (pending.kind == Kind::Part)
    {
        if (!g_PartResManager.Find(pending.fileName, set))
            return false;
        if (CJ8CPart* part = m_player.Model().PartSet(pending.index, pending.fileName))
            part->SetTexture(GetUpgradeTexture(pending.level));
        // The decal belongs to the clothes that were on when it was built, so it has to be built
        // again for the part that has just come.
        if (pending.index == body_part::kClothes && m_player.m_iMunpaId != kNoGuild)
            ApplyGuildCostumeEmblem();
        return true;
    }

    if (!g_PlugsResManager.Find(pending.fileName, set))
        return false;
    // What ShowWeaponPlugs left out while the plug was null is done from here on: the texture, the
    // other hand and the size, now from the pending column.
    if (CJ8CPlug* plug = m_player.Model().PlugSet(pending.index, pending.fileName))
        plug->SetTexture(GetUpgradeTexture(pending.level));
    if (pending.index >= body_plug::kSecondWeapon)
        HoldInOtherHand(m_player.Model(), pending.index);
    if (const WeaponScale* scales = FindWeaponScale(m_player.m_iClass))
        ScalePlug(m_player.Model(), pending.index, scales->pending);
    RestoreWeaponGlow();
    return true;
}
