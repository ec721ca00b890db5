#pragma once

#include "engine/core/J8Camera.h"
#include "engine/core/J8Light.h"
#include "engine/core/J8Texture.h"
#include "engine/fx/FXBundleList.h"

// What stands behind the log-in window and the server list: a picture, with two effects before it.
class MenuScene
{
public:
    struct Setting
    {
        Vector3 eye;
        Vector3 lookAt;
        std::string_view picture;
        float pictureBottom = 1;  // how much of the texture's height is shown
        std::string_view effect;
        Vector3 effectPosition;
        float effectRoll = 0;
        std::string_view weather;  // the effect that plays in front of the camera
    };

    explicit MenuScene(const Setting& setting);

    void TickCamera();
    void TickEffects();
    void Render();

private:
    Setting m_setting;
    CJ8Camera m_camera;
    CJ8Light m_light;
    J8Texture m_picture;
    std::unique_ptr<CJ8FXBundle> m_effect = std::make_unique<CJ8FXBundle>();
    CFXBundleList m_weather;
};
