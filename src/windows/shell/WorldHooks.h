#pragma once

// What the windows do when a character, or a label over its head, needs them.
class WorldHooks
{
public:
    WorldHooks();
    WorldHooks(const WorldHooks&) = delete;
    WorldHooks& operator=(const WorldHooks&) = delete;
    ~WorldHooks();
};
