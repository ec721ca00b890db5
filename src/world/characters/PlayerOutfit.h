#pragma once

#include "engine/core/J8LockedList.h"
#include "world/items/ItemInstance.h"

#include <string>
#include <vector>

class CJ8CPlug;
class CPlayer;
struct ItemTableRow;
struct ModelPair;

// What a player wears, and how its body shows it.
class CPlayerOutfit
{
public:
    explicit CPlayerOutfit(CPlayer& player) : m_player(player) {}

    // ---- The records and what follows from them (PlayerEquipment.cpp)

    // What the class holds in a weapon slot that is empty.
    static ItemInstance BareHands(int classCode, int slot);

    // A record without an item empties the slot. Any other goes to the slot that it names.
    void SetEquipRecord(int slot, const ItemInstance& record);
    void RemoveEquipRecord(int slot);
    const ItemInstance* FindEquipRecord(int slot) const;
    void ForgetRecords() { m_records.clear(); }

    // Both ignore an item that fits neither the slot nor the class. The level chooses a weapon's shine.
    // A deferred item reads no file: it appears once its files have been loaded.
    void SetEquipPart(const ItemInstance& item, int slot, int level, bool deferred);
    void SetEquipPartAny(const ItemInstance& item, int slot, int level);
    void ResetEquipPart(int slot);
    // Puts everything on again.
    void Refresh();
    // Puts on what the local player wears.
    void RefreshMyEquipment();
    // Shows the records.
    void ShowEquipment();

    // ---- The body (PlayerOutfit.cpp)

    // Shows the slot's record again. For a body slot it returns the upgrade count of what it shows.
    int LoadEquipPart(int slot, int level = 0);
    void LoadEquipPartDeferred(int slot, int level);
    // False when there was a guild costume to put the emblem on.
    bool ApplyGuildCostumeEmblem();

    // Shows what has been loaded meanwhile.
    void TickPendingParts();
    void ForgetPendingParts() { m_pendingParts.clear(); }

private:
    enum class Loading
    {
        AtOnce,
        Deferred,
    };

    struct BodySlot;

    struct PendingPart
    {
        LoadRequest::Kind kind = LoadRequest::Kind::Part;
        int index = 0;
        std::string fileName{};
        int level = 0;
    };

    // PlayerEquipment.cpp
    void Equip(const ItemInstance& item, const ItemTableRow& row, int slot, int level, Loading loading);
    bool IsSpareWeaponSlot(int slot) const;

    // PlayerOutfit.cpp
    bool WearsMyItems() const;
    bool CanShowSlot(int slot) const;
    const ItemInstance* FindShownItem(const BodySlot& body) const;
    int32_t GetOwnLook(const BodySlot& body) const;
    const ModelPair* ChooseBodyPair(const ItemTableRow* row, const BodySlot& body) const;
    void ShowBodyPair(const ItemTableRow* row, const BodySlot& body, Loading loading);
    void ShowEmblem(const ItemTableRow& costume);
    const std::string& GetDefaultPart(int index) const;
    void ShowWeapon(int slot, int level, Loading loading);
    void ShowWeaponParts(const ItemTableRow& row, int level, Loading loading);
    void ShowWeaponPlugs(const ItemTableRow& row, int level, Loading loading);
    void FillEmptyHands();
    void RestoreWeaponGlow();
    void PutPart(int index, const std::string& fileName, Loading loading, int level = 0);
    // Null while it waits for its file.
    CJ8CPlug* PutPlug(int index, const std::string& fileName, Loading loading, int level);
    void DropPending(LoadRequest::Kind kind, int index);
    bool TryPending(const PendingPart& pending);

    CPlayer& m_player;
    std::vector<ItemInstance> m_records;  // at most one for a slot
    std::vector<PendingPart> m_pendingParts;
    bool m_dressedAsMyPlayer = false;  // a preview of the local player
};
