#pragma once

#include "windows/shell/UIUnbuiltWindow.h"
#include "world/EntityTypes.h"

class CUINPC_HP : public CUIUnbuiltWindow
{
public:
    void RenameMember(int32_t, const std::string& /*oldName*/, const std::string&) { UNBUILT(); }
    void SetTargetKind(EntityKind, NpcType) { UNBUILT(); }
    void SetName(const std::string&) { UNBUILT(); }
    void SetLevel(int /*level*/, bool /*isPlayer*/) { UNBUILT(); }
    void SetLevelImage(uint32_t /*colour*/) { UNBUILT(); }
    void SetHP(int /*current*/, int /*maximum*/) { UNBUILT(); }
    void SetHonor(int /*count*/) { UNBUILT(); }
    void SetShareBars(uint16_t, uint16_t, uint16_t) { UNBUILT(); }
    void HideShareBars() { UNBUILT(); }
    void ToggleLayout() { UNBUILT(); }
};
