#pragma once

struct ItemInstance;

// The bag's cool-down items of one sub-kind share their cool-down.

enum class GroupCooldown
{
    Start = 0,
    Join = 1,
    Reset = 2,
};

// False for an item without a group, and when there is no running cool-down to join.
bool ApplyGroupCooldown(const ItemInstance& item, GroupCooldown step);
void SyncGroupCooldowns();
