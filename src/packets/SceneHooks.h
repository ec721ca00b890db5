#pragma once

#include <functional>
#include <string>

// What the server may bring about and only the scenes can do. Without a main game nothing happens.
struct SceneHooks
{
    std::function<void(int zone)> changeZone = [](int) {};
    std::function<void(const std::string& host, uint16_t port)> reconnect = [](const auto&, uint16_t) {};
    std::function<void()> backToLogin = [] {};
    std::function<void()> backToCharacterSelect = [] {};
    std::function<void(int hour, int minute, int second)> setSkyClock = [](int, int, int) {};
};
inline SceneHooks g_SceneHooks;
