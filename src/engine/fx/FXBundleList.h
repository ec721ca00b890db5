#pragma once

#include "engine/core/J8Object.h"
#include "engine/fx/J8FXBundle.h"

#include <memory>
#include <string_view>
#include <vector>

// Effects that play for as long as their owner names them again before every Tick.
class CFXBundleList : public CJ8Object
{
public:
    void Release() override;

    // Starts the file's effect and returns true, or keeps it going when it is listed.
    bool Add(std::string_view fileName);
    // Without a position the effects play a little in front of the camera.
    void Tick(const Vector3* position = nullptr);
    void Render();

    size_t GetCount() const { return m_entries.size(); }

private:
    struct CFXListBundle
    {
        std::unique_ptr<CJ8FXBundle> bundle;
        bool kept = true;
        bool damaged = false;  // stays listed while it is named, so that it is read and logged only once
    };

    std::vector<CFXListBundle> m_entries;
};
