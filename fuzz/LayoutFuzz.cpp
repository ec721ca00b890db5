/*
 * Loads the input as a window layout; if that works, presses and drags on its controls, then
 * copies, rescales, resizes, ticks and renders it.
 */
#include "engine/core/Device.h"
#include "platform/gfx/Device.h"
#include "tests/support/TempInstallation.h"
#include "ui/J8UIManager.h"

namespace
{
// Presses and drags on every control.
void Exercise(CJ8UIManager& manager, const CJ8UIBase& control)
{
    const Point from = control.GetRegion().Center();
    const Point to = from + Point{7, 40};
    manager.MouseProc(mouse::kLeftPress, from, from);
    manager.MouseProc(mouse::kLeftHeld, to, from);
    manager.MouseProc(mouse::kLeftRelease, from, to);
    // Depth first, a control before its children.
    for (const CJ8UIBase* child : control.GetChildren())
        Exercise(manager, *child);
}
}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    static const TempInstallation installation;
    const std::unique_ptr<gfx::Device> device = gfx::Device::CreateCounting();
    g_pD3DDevice = device.get();
    {
        // The inner block ends the manager before the global device pointer is cleared and the
        // device goes.
        CJ8UIManager manager;
        auto& window = manager.CreateChild<CJ8UIBase>();
        LoadContext file({data, size});
        if (window.Load(file))
        {
            Exercise(manager, window);
            CJ8UIBase& copy = manager.CreateCopy(window);
            // Uneven factors, so that width and height scale differently.
            copy.Rescale(0.8f, 1.25f);
            for (CJ8UIBase* child : copy.GetChildren())
                child->SetSize(40, 90);
            manager.Tick();
            manager.Render();
        }
    }
    g_pD3DDevice = nullptr;
    return 0;
}
