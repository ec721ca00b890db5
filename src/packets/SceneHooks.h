#pragma once

#include <functional>
#include <string>

// What the server may bring about and only the scenes can do. They are there for as long as there is a main
// game.
struct SceneHooks
{
    std::function<void(int zone)> changeZone;
    std::function<void(const std::string& host, uint16_t port)> reconnect;
    std::function<void()> backToLogin;
    std::function<void()> backToCharacterSelect;
    std::function<void(int hour, int minute, int second)> setSkyClock;
};
inline SceneHooks g_SceneHooks;
