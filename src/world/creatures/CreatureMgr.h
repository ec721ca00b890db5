#pragma once

#include <map>
#include <memory>
#include <string_view>

class CCreature;
class CLifeEntity;
struct AppearInfo;
struct PetTableRow;

// Owns creatures of one kind by server id, from their appear record to the end of their fading.
class CCreatureMgr
{
public:
    CCreatureMgr(const CCreatureMgr&) = delete;
    CCreatureMgr& operator=(const CCreatureMgr&) = delete;
    virtual ~CCreatureMgr();

    // Refreshes the creature of the id, or replaces one of another TID. Either way it fades in anew.
    void Create(const AppearInfo& info);
    void Delete(int sid);
    void Clear();
    // Their plates name the owner.
    void RenameOwner(int ownerSid, std::string_view oldName, std::string_view newName) const;

    void Tick();
    void UpdateFades();
    void Render();
    // The nearest under the point of the screen, which is lit up for this frame.
    CLifeEntity* PickAt(int x, int y) const;

protected:
    CCreatureMgr();

    // Null for an id or a type of row that is not this manager's.
    virtual std::unique_ptr<CCreature> Make(int sid, const PetTableRow& row) const = 0;
    virtual void StepFade(CCreature& creature) const;
    virtual void Draw(CCreature& creature) const;
    // For a creature that the mouse is not on.
    virtual void UpdateMissedMark(CCreature& creature, bool selected) const = 0;

    CCreature* FindCreature(int sid) const;

    std::map<int, std::unique_ptr<CCreature>> m_creatures;
};
