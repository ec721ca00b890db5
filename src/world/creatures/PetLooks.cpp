/*
 * Changes how a pet looks: a costume on its own body, an NPC's model, or a player's body with
 * clothes and a weapon, each with its size. A change of model goes through SwapModel, which
 * carries over place, facing, options and alpha, after which the parts are set again and a clip is
 * started. The form in m_byForm is only read here, so callers must keep it in step with the model.
 * The rows kept for the human and NPC shapes tell SetScaleStep which model to measure from.
 */
#include "base/Clock.h"
#include "data/ClassCode.h"
#include "data/TableMgr.h"
#include "engine/character/CharacterCaches.h"
#include "engine/character/J8CPart.h"
#include "engine/character/J8CPlug.h"
#include "world/characters/BodyScale.h"
#include "world/characters/Looks.h"
#include "world/characters/ModelFiles.h"
#include "world/characters/PlayerBody.h"
#include "world/creatures/Pet.h"
#include "world/creatures/PetBody.h"
#include "world/items/ItemInstance.h"
#include "world/items/ItemSlots.h"
#include "world/movement/MoveController.h"

namespace
{
constexpr int kNpcPartCount = 6;
constexpr int kHumanFirstClip = 50;
constexpr int kHumanEffectCount = 3;
// The one class whose clothes show on a pet.
constexpr int kDressedClass = 52;

// Both weapon slots lead to the hands, but only the one in use counts. The other gives nothing, so
// an item put there does not replace the weapon on show.
std::optional<int> PartOfSlot(int slot, int weaponSlot)
{
    switch (slot)
    {
    case item_slot::kHead: return body_part::kHead;
    case item_slot::kFace: return body_part::kFace;
    case item_slot::kClothes: return body_part::kClothes;
    case item_slot::kBoots: return body_part::kBoots;
    case item_slot::kWeapon:
    case item_slot::kSecondWeapon:
        return slot == weaponSlot ? std::optional(body_part::kHands) : std::nullopt;
    default: return std::nullopt;
    }
}

LifeState LifeStateOf(LifeCode code, LifeState otherwise)
{
    switch (code)
    {
    case LifeCode::Dead:
    case LifeCode::Killed: return LifeState::Dead;
    case LifeCode::Alive: return LifeState::Normal;
    case LifeCode::Weakened: return LifeState::Weakened;
    default: return otherwise;
    }
}
}  // namespace

void CPet::SetCostumePart(const ItemInstance& item, int slot, int level)
{
    // Unlike a mount, it keeps what it wears when the costume is for another kind of pet, and shows the
    // upgrade even of a costume that has no model for it.
    const ItemTableRow* row = FindCostumeRow(item);
    // A known item whose appearance row is missing still passes, and the slot then shows the pet's
    // own pair.
    if (!ItemTable::Find(item.itemId) || !item_slot::kPetEquipment.Holds(slot) ||
        (row && row->petKind != m_pPetRow->kind))
        return;

    PutOnPetCostume(m_chr, *m_pPetRow, item, slot, level);
    if (CJ8CPart* overlay = m_chr.GetPart(GetCostumeOverlayPart(slot)); overlay && level != 0)
        overlay->SetTexture(GetUpgradeTexture(level));
}

void CPet::ResetCostumeParts()
{
    TakeOffPetCostume(m_chr, *m_pPetRow);
}

// An NPC's shape

void CPet::TransformToNpc(int npcId)
{
    // The id is recorded even when the table has no such NPC; the model then stays as it was.
    m_iTransformNpcId = npcId;
    const NpcTableRow* row = NpcTable::Find(npcId);
    if (!row)
        return;

    m_pNpcRow = row;
    m_bNpcLook = true;
    // If the NPC's file fails to load, the pet's own model takes its place, so the steps below
    // still have one to work on.
    if (!SwapModel(row->modelFile))
        SwapModel(m_pPetRow->modelFile);
    m_chr.PartAlloc(kNpcPartCount);
    m_chr.PartSet(0, row->parts[0]);
    RestartStanding();
}

void CPet::ReloadModel()
{
    m_iTransformNpcId = 0;
    m_pNpcRow = nullptr;
    m_bNpcLook = false;
    SwapModel(m_pPetRow->modelFile);
    PutOnPetParts(m_chr, *m_pPetRow);
    RestartStanding();
}

// The pet keeps its place, its facing and how far it has faded.
bool CPet::SwapModel(const std::string& fileName)
{
    // Read before the load and written back whether or not it succeeds, so a failed load does not
    // move the pet or change its fade.
    const Vector3 position = GetPosition();
    const CJ8Chr::Options options = m_chr.GetOptions();
    const float alpha = GetAlpha();

    const bool loaded = LoadModel(fileName);
    m_chr.GetOptions() = options;
    SetAlpha(alpha);
    SetYaw(GetYaw(), true);
    SetPosition(position);
    return loaded;
}

// Until what its record has just told it to do.
void CPet::RestartStanding()
{
    ClearClipQueue();
    m_actionState = ActionState::Standing;
    // The clip depends on m_byForm, so the form must already match the new model, or a number from
    // the wrong set is played.
    StartClip(GetStandClip());
}

// A player's shape

void CPet::SetHumanForm(const PlayerAppearInfo& info)
{
    m_pHumanRow = g_pTableMgr->players.Find(info.classCode);
    if (!m_pHumanRow)
        return;

    // Chosen before the model is loaded. SetScaleStep later looks the model up in the set that
    // m_chr names.
    m_chr.SetResourceSet(ResourceSet::Kept);
    SwapModel(m_pHumanRow->modelFile);
    TakeZoneLight();
    m_chr.PartAlloc(body_part::kCount);
    m_chr.PlugAlloc(body_plug::kCount);
    StartClip(kHumanFirstClip);
    m_actionState = ActionState::Standing;

    // SetHumanPart and its helpers go by this slot and the class below, so equipment can be put on
    // only after they are stored.
    m_weaponSlot = info.weaponSlot;
    m_iLevel = info.level;
    m_iCamp = info.camp;
    m_iClass = info.classCode;
    m_strName = info.name;
    m_lifeState = LifeStateOf(info.lifeCode, m_lifeState);
    m_bCombatStance = info.combatStance;

    // Kept apart from the current step, because GrowBy adds its bonus to this one.
    m_zoneScaleStep = ScaleStepInZone(info.scaleStep);
    SetScaleStep(m_zoneScaleStep);
    PlaceHumanForm(info);
    SetBuffs(info.buffs);
    m_HitResults.clear();
    for (int id = 0; id < kHumanEffectCount; ++id)
        m_chr.TriggerFXPlug(id);
}

void CPet::PlaceHumanForm(const PlayerAppearInfo& info)
{
    const TimePoint now = GetElapsedTime();
    m_moveMode = info.moveMode == MoveMode::FastRun ? MoveMode::Run : info.moveMode;
    m_fMoveStart = now;
    // Without a mover, or when it refuses the path, the pet is put straight at its destination.
    const bool underWay =
        m_pMover &&
        m_pMover->MoveTo({MoveKindOf(m_moveMode), info.position, info.destination, info.speed}, now);
    SetPosition(underWay ? m_pMover->GetPos(now) : info.destination);
}

void CPet::SetHumanPart(const ItemInstance* item, int slot, int level)
{
    const std::optional<int> part = PartOfSlot(slot, m_weaponSlot);
    if (!IsHuman() || !m_pHumanRow || !part)
        return;

    const ItemTableRow* row = item ? ItemTable::Find(item->itemId) : nullptr;
    const int shownLevel = row ? GetShownUpgradeLevel(*row, level) : level;
    const ModelPair* pair = row ? ChooseHumanPair(*row, *part) : nullptr;
    const auto index = static_cast<size_t>(*part);
    // The body and its overlay are neighbours both in the model and in the class's row, hence the
    // index plus one. Both are set even without an item, which is how the class's own parts come
    // back.
    m_chr.PartSet(*part, pair ? pair->body : m_pHumanRow->parts[index]);
    CJ8CPart* overlay = m_chr.PartSet(*part + 1, pair ? pair->overlay : m_pHumanRow->parts[index + 1]);

    const bool isWeapon = row && *part == body_part::kHands;
    // A weapon that is a plug file gets its upgrade texture on the overlay plug in
    // ShowHumanWeapon, so the hands' overlay is left alone.
    if (overlay && !(isWeapon && IsPlugFile(row->model.body)))
        overlay->SetTexture(GetUpgradeTexture(shownLevel));
    if (isWeapon)
        ShowHumanWeapon(*row, shownLevel);
}

// Null: the class's own parts.
const ModelPair* CPet::ChooseHumanPair(const ItemTableRow& item, int part) const
{
    const int tier = GetClassTier(m_iClass);
    if (part == body_part::kHands)
    {
        // The tier picks the pair, but the plug test looks at the basic model in either case: a
        // weapon held as a plug leaves the class's own hands showing.
        const ModelPair& pair = tier == 0 ? item.model : item.promotedModel;
        return !IsPlugFile(item.model.body) && IsPartFile(pair.body) ? &pair : nullptr;
    }

    if (GetUnpromotedClass(m_iClass) != kDressedClass || (tier == 2 && item.tier2Excluded == 1))
        return nullptr;
    const ModelPair* listed = FindAppearance(item.id, m_iClass);
    const ModelPair& pair = listed ? *listed : item.appearanceModel;
    // One usable file of the two is enough for clothes, while a weapon above needs its body file.
    // The pointer leads into table data and is not the caller's to free.
    return IsPartFile(pair.body) || IsPartFile(pair.overlay) ? &pair : nullptr;
}

void CPet::ShowHumanWeapon(const ItemTableRow& item, int level)
{
    const auto hold = [this](int index, const std::string& fileName) {
        CJ8CPlug* plug = IsPlugFile(fileName) ? m_chr.PlugSet(index, fileName) : nullptr;
        if (plug && GetUnpromotedClass(m_iClass) == kDressedClass)
        {
            plug->SetScale({1, 1, 1});
            if (plug->FindFXPlugList())
                SetFxPlugScale(plug->GetFXPlugList(), 1);
        }
        return plug;
    };

    SetWeaponKind(item.kind);
    m_chr.PlugAlloc(body_plug::kCount);
    // The overlay plug is tried only once the weapon itself is held.
    if (hold(body_plug::kWeapon, item.model.body))
    {
        if (CJ8CPlug* overlay = hold(body_plug::kWeaponOverlay, item.model.overlay))
            overlay->SetTexture(GetUpgradeTexture(level));
    }
    PaceWeaponEffects(m_chr, item, level);
}

// Size

float CPet::SetScaleStep(int8_t step)
{
    // A human or NPC form whose row has not been found has no file to measure from; the call then
    // gives 0 and leaves the current step as it was.
    const std::string* file = &m_pPetRow->modelFile;
    if (IsHuman())
        file = m_pHumanRow ? &m_pHumanRow->modelFile : nullptr;
    else if (m_byForm == PetForm::Npc)
        file = m_pNpcRow ? &m_pNpcRow->modelFile : nullptr;
    if (!file)
        return 0;

    const ResourceRef<CJ8Chr> model = g_ChrResManager.GetOrLoad(*file, m_chr.GetResourceSet());
    if (!model)
        return 0;

    m_byScaleStep = step;
    // The base scale comes from the cached model, not from m_chr, so repeated calls do not
    // multiply up.
    Resize(m_chr, model->GetScale() * GetScaleFactor(step));
    return GetScaleFactor(step);
}

void CPet::GrowBy(int steps)
{
    // The sum starts from the zone's step, not the current one. With a zone step of 2, GrowBy(3)
    // gives 5 however often it is called, and GrowBy(0) goes back to 2.
    if (steps != 0 || m_zoneScaleStep != m_byScaleStep)
        SetScaleStep(static_cast<int8_t>(m_zoneScaleStep + steps));
}
