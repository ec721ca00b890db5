// Textures, meshes, skins, key sets and lights. The first byte chooses the format; whatever loads is used.

#include "engine/core/J8AnimKeySet.h"
#include "engine/core/J8IMesh.h"
#include "engine/core/J8Light.h"
#include "engine/core/J8PMesh.h"
#include "engine/core/J8Skin.h"
#include "engine/core/J8Texture.h"
#include "engine/core/J8VMesh.h"
#include "tests/support/TestEngine.h"

#include <cstdlib>

namespace
{
void Use(J8Texture& texture)
{
    texture.Get()->Decode(texture.Get()->LevelCount() - 1);
}

// Shoots a ray along z through x = y = 0.5, starting at z = -1.
void Use(J8VMesh& mesh)
{
    Vector3 hit, normal;
    mesh.Pick(Matrix44::Identity(), {0.5f, 0.5f, -1}, {0, 0, 1}, &hit, &normal);
}

// Draws at the levels for a near, a middle and a far distance.
void Use(CJ8PMesh& mesh)
{
    for (const float distance : {0.0f, 3.0f, 1000.0f})
        mesh.Draw(mesh.LevelForDistance(distance));
}

void Use(CJ8IMesh& mesh)
{
    mesh.SetColor(0);
    mesh.Draw();
}

void Use(CJ8Skin& skin)
{
    skin.Deform(std::array<Matrix44, 4>{});
    skin.Draw();
}

// The keys are copied, since the transform shares ownership of its set. The last of the times is
// the frame count itself, the end of the track.
void Use(CJ8AnimKeySet& keys)
{
    CJ8Transform transform;
    transform.SetKeySet(std::make_shared<CJ8AnimKeySet>(keys));
    for (const float frame : {0.0f, 0.5f, kAdvanceFrame, keys.GetFrameCount()})
        transform.Tick(frame);
}

void Use(CJ8Light& light)
{
    light.Tick();
}

// A file that fails to load is dropped without being used.
template <class T>
void LoadAndUse(ByteSpan bytes)
{
    T object;
    LoadContext file(bytes);
    if (object.Load(file))
        Use(object);
}

constexpr void (*kFormats[])(ByteSpan) = {
    LoadAndUse<J8Texture>, LoadAndUse<J8VMesh>,       LoadAndUse<CJ8PMesh>, LoadAndUse<CJ8IMesh>,
    LoadAndUse<CJ8Skin>,   LoadAndUse<CJ8AnimKeySet>, LoadAndUse<CJ8Light>,
};
}  // namespace

// The first byte picks the loader, so 9 % 7 = 2 is CJ8PMesh; the rest is the file. The device
// lives on through later inputs.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    static TestEngine engine;
    if (size > 0)
        kFormats[data[0] % std::size(kFormats)]({data + 1, size - 1});

    // A mesh that loaded never names a vertex that it lacks.
    if (engine.Device().Stats().refusedDraws > 0)
        std::abort();
    return 0;
}
