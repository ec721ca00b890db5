// Effect bundles and their meshes. The first byte chooses the format; whatever loads is played.

#include "base/ByteWriter.h"
#include "base/Clock.h"
#include "engine/core/Device.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "engine/core/J8Camera.h"
#include "engine/fx/J8FXBundle.h"
#include "engine/fx/J8FXMesh.h"
#include "engine/fx/J8FXShape.h"
#include "platform/Files.h"
#include "tests/engine/fx/PartRecords.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestEngine.h"

#include <cstdlib>

namespace
{
// The files that the seeds name, and a camera that sees the origin.
struct Stage
{
    Stage()
    {
        platform::SaveFile("m", Hex(records::kEffectMesh));
        platform::SaveFile("p", Hex(records::kProgressiveMesh));
        platform::SaveFile("k", Hex(records::kKeySet));
        platform::SaveFile("s", Hex(records::Shape{.keys = "k"}.Text()));
        platform::SaveFile("t0000.dxt", Hex(records::kTexture));
        CJ8Camera().Apply();
    }

    TempInstallation installation{TempInstallation::Contents::Sample};
    TestEngine engine;
};

// The steps cover no time at all, a short frame, and jumps of 0.5 and 3 s.
void Play(CJ8FXBundle& bundle)
{
    for (const float seconds : {0.0f, 0.02f, 0.5f, 3.0f})
    {
        g_fFrameTime = seconds;
        bundle.Tick();
        bundle.Render();
        CJ8AlphaPrimitiveMgr::Render();
    }
}

// Plays a copy, stops it and plays on, so that the stopped state is run too.
void Use(CJ8FXBundle& prototype)
{
    CJ8FXBundle bundle;
    bundle.CopyFrom(prototype);
    bundle.Restart();
    Play(bundle);
    bundle.Stop(false);
    Play(bundle);

    // What is saved must load again.
    ByteWriter saved;
    if (!prototype.Save(saved))
        return;
    // Loads over the bundle that was just played. The saved bytes must load and be used up
    // exactly; a rest means that Save and Load disagree.
    LoadContext file(saved.Data());
    if (!bundle.Load(file) || !file.AtEnd())
        std::abort();
}

void Use(CJ8FXMesh& mesh)
{
    CJ8FXMesh instance = mesh.CreateInstance();
    // The first frame, the last one and the one past the end. With no frames these are 0, -1 and
    // 0.
    for (const int frame : {0, mesh.GetFrameCount() - 1, mesh.GetFrameCount()})
    {
        mesh.SetFrame(frame);
        mesh.SetFrameRGB(frame, kBlack);
        mesh.ApplyFrameColour(frame);
        mesh.UpdateInstance(Matrix44::Identity(), instance);
        instance.Render();
        CJ8AlphaPrimitiveMgr::Render();
    }
}

void Use(CJ8FXShape& source)
{
    CJ8FXShape shape;
    shape.CopyFrom(source);
    for (const float frame : {0.0f, kAdvanceFrame, 1.5f})
    {
        shape.SetFrameTime(frame);
        shape.Tick();
        shape.GetCentre();
        shape.Render();
        CJ8AlphaPrimitiveMgr::Render();
    }
    // Only the saving itself is exercised; the bytes are dropped.
    ByteWriter saved;
    source.Save(saved);
}

void Use(FXPMesh& mesh)
{
    g_pD3DDevice->DrawIndexed(gfx::Primitive::TriangleList, mesh.Vertices(), mesh.Indices());
}

// Reads one object from the bytes and uses it only if it loaded. Use is chosen by type, so an
// overload must be declared above this template.
template <class T>
void LoadAndUse(ByteSpan bytes)
{
    T object;
    LoadContext file(bytes);
    if (object.Load(file))
        Use(object);
}

constexpr void (*kFormats[])(ByteSpan) = {
    LoadAndUse<CJ8FXBundle>,
    LoadAndUse<CJ8FXMesh>,
    LoadAndUse<CJ8FXShape>,
    LoadAndUse<FXPMesh>,
};
}  // namespace

// Hands the bytes after the first to the loader that the first one picks: 6 % 4 = 2 is CJ8FXShape.
// The stage is made once and kept for later inputs. A draw that the device refused ends the
// process.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    static Stage stage;
    if (size > 0)
        kFormats[data[0] % std::size(kFormats)]({data + 1, size - 1});

    if (stage.engine.Device().Stats().refusedDraws > 0)
        std::abort();
    return 0;
}
