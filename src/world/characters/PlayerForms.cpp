/*
 * Changes the model a character is drawn with: a form of its class, an NPC's shape or a look being
 * chosen. Picking the class row and building the body are separate steps, so a new form can wait
 * until a blow has landed. m_modelClass tells which class the present body was built for, and a
 * difference from the chosen row means that a rebuild is due. TakeBody and TransformToNpc both end
 * in GoOnInNewBody, which gets the new model moving.
 */
#include "base/CodeSet.h"
#include "data/ClassCode.h"
#include "data/CustomizeMgr.h"
#include "data/TableMgr.h"
#include "world/characters/Player.h"
#include "world/characters/PlayerBody.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

// ---- The forms of the shape-shifting classes

void CPlayer::SetFormClass(int formClass, int newClass)
{
    const int classCode = newClass != 0 ? newClass : m_iClass;
    if (!IsClassLine4(classCode))
        return;

    m_byForm = static_cast<uint8_t>(formClass);
    ChooseClassRow(classCode);
}

void CPlayer::RefreshForm()
{
    if (!IsClassLine4(m_iClass) || IsTransformed() || GetBuffForm() == m_byForm)
        return;

    // This brings m_byForm in line with the buff, so the next call returns early. If a blow holds
    // up the body, ProcessMotion rebuilds it once it sees that row and model differ.
    SetFormClass(GetBuffForm());
    m_outfit.ShowEquipment();
    // A blow is struck first.
    if (IsCommitted())
        QueueMotion(GetRestingMotion());
    else
        ChangeBody();
}

// Rebuilds even if the class is unchanged, unlike ChangeBody.
void CPlayer::TakeBody()
{
    if (!m_pClassRow || IsTransformed())
        return;
    RebuildBody();
    GoOnInNewBody();
}

void CPlayer::ChangeBody()
{
    if (m_pClassRow && m_pClassRow->id != m_modelClass)
        TakeBody();
}

// ---- The shape of an NPC

void CPlayer::TransformToNpc(int npcId)
{
    // Id 0 and an unknown id both end the shape, but they clear just the flags. Getting the old
    // body back is the work of ReloadModel.
    const NpcTableRow* npc = npcId != 0 ? NpcTable::Find(npcId) : nullptr;
    m_iTransformNpcId = npc ? npcId : 0;
    m_bNpcLook = npc != nullptr;
    if (!npc)
        return;

    // Forgetting the class makes ChangeBody see a difference later and rebuild the player's own
    // body.
    m_modelClass = kNoClass;
    // Without a body nobody could do anything any more.
    if (!SwapModel(npc->modelFile))
        return ReloadModel();
    m_chr.PartAlloc(1);
    m_chr.PartSet(0, npc->parts[0]);
    // They are only for show: the player goes on fighting as its own weapon says.
    HoldWeaponsOf(*npc);
    ApplyNpcScale();
    GoOnInNewBody();
}

void CPlayer::ReloadModel()
{
    // The shape has to be dropped first, because TakeBody refuses to work during a transformation.
    // With id 0 the call returns early, so the two functions don't call each other endlessly.
    TransformToNpc(0);
    if (!m_pClassRow)
        return;

    // A form may have begun or ended in the meantime.
    SetFormClass(GetBuffForm());
    ChangeBody();
}

bool CPlayer::SwapModel(const std::string& fileName)
{
    // Place, rotation and alpha are read before loading and put back even when it fails.
    const Vector3 position = GetPosition();
    const Quaternion rotation = m_chr.GetRot();
    const float alpha = GetAlpha();

    m_chr.SetResourceSet(ResourceSet::Kept);
    const bool loaded = LoadModel(fileName);
    m_chr.PosSet(position);
    m_chr.RotSet(rotation);
    m_chr.ReCalcMatrix();
    SetAlpha(alpha);

    // Neither what was playing nor what was waited for belongs to the new model.
    m_clip = {};
    m_outfit.ForgetPendingParts();
    return loaded;
}

void CPlayer::RebuildBody()
{
    LoadClassModel();
    for (int index = 0; const std::string& file : m_pClassRow->parts)
        m_chr.PartSet(index++, file);

    // Follows the loop above, so that the class's own parts don't cover what is worn.
    m_outfit.Refresh();
    RefreshWeaponPose();
    StopRankEffects();
    SetPKState(m_iPKState, m_byTitleClass);
}

void CPlayer::GoOnInNewBody()
{
    m_chr.SetAnimation(GetStandClip());
    ClearClipQueue();
    // Death and lasting motions are processed again to queue their clips for the new model.
    if (IsDyingOrDead() || IsLasting(GetMotion()))
    {
        ProcessMotion();
        return TakeNextClip(true);
    }

    // A blow or a gesture was the old one's.
    m_bAdvanceNow = true;
}

// ---- Choosing a look

std::string CPlayer::ChangeClass(int step)
{
    CCustomizeMgr::Choice choice = g_pCustomizeMgr->ChangeClass(m_iClass, step);
    m_iClass = choice.value;
    m_byForm = 0;
    if (ChooseClassRow(m_iClass))
    {
        // The records belong to the old class and would otherwise be shown on the new body.
        m_outfit.ForgetRecords();
        TakeBody();
    }
    // A member of a local is not moved implicitly on return, hence the explicit move.
    return std::move(choice.text);
}

std::string CPlayer::ChangeHead(int step)
{
    CCustomizeMgr::Choice choice = g_pCustomizeMgr->ChangeHead(m_iHeadId, step);
    m_iHeadId = choice.value;
    m_outfit.LoadEquipPart(item_slot::kHead);
    return std::move(choice.text);
}

std::string CPlayer::ChangeFace(int step)
{
    CCustomizeMgr::Choice choice = g_pCustomizeMgr->ChangeFace(m_iFaceId, step);
    m_iFaceId = choice.value;
    m_outfit.LoadEquipPart(item_slot::kFace);
    return std::move(choice.text);
}

std::string CPlayer::ChangeScale(int step)
{
    CCustomizeMgr::Choice choice = CCustomizeMgr::ChangeScale(m_byNaturalScaleStep, step);
    SetNaturalScaleStep(choice.value);
    return std::move(choice.text);
}

void CPlayer::SetLook(int scaleStep, int32_t headId, int32_t faceId)
{
    SetNaturalScaleStep(scaleStep);
    m_iHeadId = headId;
    m_iFaceId = faceId;
    m_outfit.LoadEquipPart(item_slot::kHead);
    m_outfit.LoadEquipPart(item_slot::kFace);
}
