/*
 * Does the characters' work of each frame. Tick serves one waiting record, follows the local
 * player's options and side, then walks the map by SID: it starts fades at the edge of sight,
 * ticks the characters and deletes the dead. UpdateFades moves those fades on and deletes leavers
 * once they have faded, and Render hands out the shadows before drawing. The two queues belong to
 * the file and not to a manager; without a local player Tick leaves them waiting.
 */
#include "base/Changed.h"
#include "base/Clock.h"
#include "base/Log.h"
#include "base/Prefetch.h"
#include "engine/character/CharacterCaches.h"
#include "engine/world/J8Terrain.h"
#include "net/PacketFields.h"
#include "settings/OptionMgr.h"
#include "world/GameBoards.h"
#include "world/GameEng.h"
#include "world/Occupation.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/PlayerBody.h"
#include "world/items/ItemInstance.h"
#include "world/player/MyPlayer.h"
#include "world/player/RegionWindow.h"

#include <algorithm>

namespace
{
constexpr float kNameDistance = 20;
constexpr float kOccupationDistance = 20;
constexpr float kShadowDistance = 15;
constexpr int kMaxShadows = 4;

struct DeferredItem
{
    int sid;
    uint8_t level;
    ItemInstance item;
};

// One QueueRaw call makes one record, so a player may have several waiting, and they are served in
// the order in which they came.
struct RawRecord
{
    int sid;
    std::vector<CLifeEntityMgr::RawPacket> packets;  // the record itself, and the news since
    size_t bytes = 0;                                // of all of them
};

// Beyond these a queue is served at once, or a server that sends more than one a frame would fill the memory.
constexpr size_t kMostRawRecords = 2048;
constexpr size_t kMostRawBytes = 4 << 20;
constexpr size_t kMostDeferredItems = 16384;

std::deque<RawRecord> g_rawQueue;
// The sum of the waiting records' bytes: Keep adds to it, ServeRawRecord subtracts, and
// ClearRawQueue sets it to zero.
size_t g_rawBytes = 0;
std::deque<DeferredItem> g_deferredQueue;

template <class Record>
Record TakeFront(std::deque<Record>& queue)
{
    Record record = std::move(queue.front());
    queue.pop_front();
    return record;
}

void ServeRawRecord()
{
    // The record leaves the queue before its packets run, so a handler that asks IsQueued or calls
    // QueueNews no longer finds it.
    const RawRecord record = TakeFront(g_rawQueue);
    g_rawBytes -= record.bytes;
    for (const CLifeEntityMgr::RawPacket& packet : record.packets)
    {
        ByteReader in(packet.body);
        in.Skip(sizeof(Command));
        packet.receive(in);
        if (in.Failed())
            LogFailedBody(packet.body, in);
    }
}

void Keep(CLifeEntityMgr::RawPacket packet, RawRecord& record)
{
    // The struct counts as well, so that packets with tiny bodies fill the budget too. The size
    // must be taken before the move below empties the body.
    const size_t bytes = sizeof(packet) + packet.body.size();
    record.bytes += bytes;
    g_rawBytes += bytes;
    record.packets.push_back(std::move(packet));
    // This may serve the very record that was just added to, for instance one that is over 4 MiB
    // by itself, so the reference must not be used from here on.
    while (g_rawQueue.size() > kMostRawRecords || g_rawBytes > kMostRawBytes)
        ServeRawRecord();
}

// The latest one, so that the player's packets keep their order.
RawRecord* FindRawRecord(int sid)
{
    const auto found = std::ranges::find(g_rawQueue.rbegin(), g_rawQueue.rend(), sid, &RawRecord::sid);
    return found == g_rawQueue.rend() ? nullptr : &*found;
}

void ServeDeferredItem(CLifeEntityMgr& characters)
{
    const DeferredItem record = TakeFront(g_deferredQueue);
    // ApplyEquipment looks the SID up again, so an item whose player has left meanwhile is
    // dropped.
    characters.ApplyEquipment(record.sid, record.item, record.item.slot, record.level, false);
}

// Fetches the next character's body, the lists that tell where the second next one's is, and the third
// itself.
void PrefetchAfter(CLifeEntityMgr::Characters::const_iterator entry, const CLifeEntityMgr::Characters& all)
{
    // The iterator is a copy, so the caller's stays where it is. Each further step tests for the
    // end first, as an iterator may not go beyond it.
    if (++entry != all.end())
        entry->second->Model().Prefetch();
    if (entry != all.end() && ++entry != all.end())
        entry->second->Model().PrefetchLists();
    if (entry != all.end() && ++entry != all.end())
        PrefetchBytes(entry->second, sizeof(CPlayer));
}

void UpdateSight(CLifeEntity& character, bool inSight)
{
    if (character.IsLeaving())
        return;
    // UpdateFades clears m_bVisible once the character has faded, so one that comes back halfway
    // through first fades out fully.
    if (inSight && !character.m_bVisible && character.IsFadingOut())
    {
        character.m_bVisible = true;
        character.SetFadeState(FadeState::StartFadeIn);
        if (CHumanEntity* human = character.AsHuman())
        {
            if (human->HasBuff(BuffKind::Stealth))
                human->ShowStealth();
            human->RefreshStateFX();
        }
    }
    else if (!inSight && character.m_bVisible && !character.IsFadingOut())
        character.SetFadeState(FadeState::StartFadeOut);
}

void FadeMount(CPlayer& rider)
{
    CHumanEntity* mount = rider.GetMount();
    if (!mount)
        return;

    // A mount that has faded out is taken from its rider. Otherwise StepFade has to stand first in
    // the test, since it is what moves the fade on.
    if (mount->GetFadeState() == FadeState::Faded)
        rider.Dismount(false);
    // Once it has come, it is as clear as its rider.
    else if (!mount->StepFade() && mount->GetFadeState() == FadeState::Shown)
        mount->SetAlpha(rider.GetAlpha());
}

bool IsLeaping(const CLifeEntity& character)
{
    return character.GetClip() >= leap_clip::kStart && character.GetClip() <= leap_clip::kBack;
}

bool DeservesShadow(const CLifeEntity& character)
{
    return g_pOptionMgr->characterShadows && character.IsLifeNormal() && !IsLeaping(character) &&
           character.m_iNPCType != NpcType::Gate &&
           character.GetPosition().Distance(g_pMyPlayer->GetPosition()) <= kShadowDistance;
}
}  // namespace

void CLifeEntityMgr::QueueRaw(int sid, RawPacket packet)
{
    // A new record even when the player already has one waiting, which keeps its coming and going
    // in order. Keep may serve older records before this returns.
    g_rawQueue.push_back({.sid = sid});
    Keep(std::move(packet), g_rawQueue.back());
}

bool CLifeEntityMgr::IsQueued(int sid)
{
    return FindRawRecord(sid) != nullptr;
}

void CLifeEntityMgr::QueueNews(int sid, RawPacket news)
{
    // Without a waiting record the news is dropped, so a caller that gets false from IsQueued has
    // to handle it at once.
    if (RawRecord* record = FindRawRecord(sid))
        Keep(std::move(news), *record);
}

void CLifeEntityMgr::QueueDeferred(int sid, uint8_t level, const ItemInstance& item)
{
    g_deferredQueue.push_back({sid, level, item});
    // Serving one is enough, since each call adds one: the 16385th item pushes out the oldest.
    if (g_deferredQueue.size() > kMostDeferredItems)
        ServeDeferredItem(*g_pLifeEntityMgr);
}

bool CLifeEntityMgr::RemoveDeferred(int sid)
{
    return std::erase_if(g_deferredQueue, [sid](const DeferredItem& record) { return record.sid == sid; }) >
           0;
}

void CLifeEntityMgr::ClearRawQueue()
{
    g_rawQueue.clear();
    // A stale sum would make Keep serve new records too early.
    g_rawBytes = 0;
}

void CLifeEntityMgr::ClearDeferredQueue()
{
    g_deferredQueue.clear();
}

void CLifeEntityMgr::ServeQueues()
{
    const TimePoint now = GetElapsedTime();
    // An unset m_lastServed compares as earlier than any time, so the first call goes through. A
    // second call at the same time serves nothing.
    if (now <= m_lastServed)
        return;

    m_lastServed = now;
    // Packets go first, so that players come into view before items are put on them. With three
    // records and two items waiting, the first item's turn comes in the fourth frame.
    if (!g_rawQueue.empty())
        ServeRawRecord();
    else if (!g_deferredQueue.empty())
        ServeDeferredItem(*this);
}

// The others' effects may be switched off, and some of them show whose side one is on.
void CLifeEntityMgr::FollowMyOptionsAndSide()
{
    // Both changes are taken before the test, because Changed also stores the new value: joined in
    // one condition, the second could be skipped and stay stale.
    const bool areSwitched =
        Changed(m_shownEffects, g_pOptionMgr->effects && !g_pMyPlayer->m_classChange.presenting);
    const bool isOtherSide = Changed(m_myCamp, g_pMyPlayer->m_iCamp);
    if (!areSwitched && !isOtherSide)
        return;

    for (const auto& [sid, character] : m_characters)
    {
        if (character->IsMyPlayer())
            continue;
        // What their clips have started would stand still in the air from now on.
        if (areSwitched)
            character->Model().NewActionFXPlugList();
        if (CHumanEntity* human = character->AsHuman())
            human->RefreshStateFX();
    }
}

void CLifeEntityMgr::Tick()
{
    if (!g_pMyPlayer)
        return;

    const Vector3 centre = g_pMyPlayer->GetPosition();
    const auto sight = static_cast<float>(g_pOptionMgr->CharacterSightDistance());
    float occupationDistance = kOccupationDistance;
    // Found anew in each frame: the nearest such NPC under 20 units wins. Of three met at 12, 9
    // and 15, the second stays.
    g_occupationSid = kNoSid;
    ServeQueues();
    LoadNextQueuedFile();
    FollowMyOptionsAndSide();

    // A tick may add and delete others, so the walk goes on by SID.
    for (auto entry = m_characters.begin(); entry != m_characters.end();)
    {
        PrefetchAfter(entry, m_characters);
        const int sid = entry->first;
        CLifeEntity& character = *entry->second;
        const float distance = character.IsMyPlayer() ? 0 : character.GetPosition().Distance(centre);

        UpdateSight(character, distance <= sight || character.Model().GetOptions().cullAtFarDistance);
        // UpdateMissedMark follows the same rule, and so leaves the marks that are set here alone.
        if (m_bShowNames && !character.IsHouse() && (character.IsPlayer() || !character.HasCamp()))
            character.m_bSelectMark = distance < kNameDistance;
        if (character.m_iNPCType == NpcType::Occupation && distance < occupationDistance)
        {
            occupationDistance = distance;
            g_occupationSid = sid;
        }

        // A character must not delete itself in its own tick, as it is used again right after.
        character.Tick();
        if (character.IsDead())
            Delete(sid);
        entry = m_characters.upper_bound(sid);
    }
}

void CLifeEntityMgr::UpdateFades()
{
    for (auto entry = m_characters.begin(); entry != m_characters.end();)
    {
        // The entry is copied and the iterator moved on first, because Delete below erases this
        // very entry.
        const auto [sid, character] = *entry++;
        CPlayer* player = character->AsPlayer();
        if (player)
            FadeMount(*player);
        if (!character->IsPlayerNpcOrHouse())
            continue;

        // Three cases: not yet faded, faded and leaving, and faded out of sight. In the last,
        // m_bVisible is cleared as it is read, so the effects are refreshed only in the first such
        // frame.
        if (character->GetFadeState() != FadeState::Faded)
        {
            const bool quick = character->m_bBlink && !character->HasBuff(BuffKind::Stealth);
            if (character->StepFade(quick) && player)
                player->CopyAlphaToStall();
        }
        else if (character->IsLeaving())
        {
            Delete(sid);
        }
        else if (std::exchange(character->m_bVisible, false) && character->AsHuman())
        {
            // Its effects must not hang in the air.
            character->AsHuman()->RefreshStateFX();
        }
    }
}

void CLifeEntityMgr::Render()
{
    if (!g_pMyPlayer)
        return;

    // The shadows go to the others by rising SID and not by nearness. The local player's own is
    // not counted.
    int shadowsLeft = kMaxShadows;
    for (auto entry = m_characters.begin(); entry != m_characters.end(); ++entry)
    {
        PrefetchAfter(entry, m_characters);
        CLifeEntity* character = entry->second;
        bool& shadow = character->Model().GetOptions().castShadow;
        if (character->IsMyPlayer())
        {
            shadow = !IsLeaping(*character);
        }
        else
        {
            shadow = shadowsLeft > 0 && DeservesShadow(*character);
            shadowsLeft -= shadow;
        }

        // While a class change is presented, the local player is drawn alone.
        if (character->IsMyPlayer() || !g_pMyPlayer->m_classChange.presenting)
            character->Render();
    }
}

bool CLifeEntityMgr::SetVisibleCells(int cellX, int cellZ)
{
    const std::optional<RegionWindow> window = RegionWindow::Around(cellX, cellZ);
    if (!window)
        return false;

    // Only the boards go. The characters stay in the map, which must not change during this walk.
    for (const auto& [sid, character] : m_characters)
        if (character->IsPlayer() && !window->Contains(character->GetPosition()))
            RemoveGameBoardOf(sid);
    return true;
}
