// The files of a character and a shape. The first byte chooses which one the rest replaces; both are then
// used.

#include "engine/character/J8Shape.h"
#include "engine/character/J8ShapePart.h"
#include "engine/core/J8AlphaPrimitiveMgr.h"
#include "tests/engine/character/ShapeFiles.h"

namespace
{
// A file name and the valid content that is put back after each input.
struct Format
{
    const char* fileName;
    std::string sound;
};

const Format kFormats[] = {
    {"hero.j8chr", character_files::Character()}, {"two.j8joint", character_files::Joints()},
    {"two.j8anim", character_files::Clips()},     {"body.j8cpart", character_files::Part()},
    {"body.skins", character_files::Skins()},     {"sword.j8cplug", character_files::Plug()},
    {"wall.part", shape_files::ShapePart()},      {"hut.j8shape", shape_files::Shape()},
};

// Plays a clip for six steps of 0.3 s, asking for its events in each step, then draws the
// afterimage and whatever was queued for alpha drawing.
void Play(CJ8Chr& character, int clip)
{
    character.SetAnimation(clip);
    for (int step = 0; step < 6; ++step)
    {
        character.Tick();
        character.GetMotionEvent();
        character.ApplyPassedClipEvent();
        character.TickFXEvents();
        character.Render();
    }
    character.StartAfterimage();
    character.RenderAfterimage();
    CJ8AlphaPrimitiveMgr::Render();
}

void Use(const CJ8Chr& model)
{
    CJ8Chr character;
    model.CopyTo(character);
    character.SetStance(0);
    character.GetOptions().showDecal = true;
    // GetPart may give null, in which case no decal is built.
    if (const CJ8CPart* part = character.GetPart(0))
        character.BuildSkinDecal(*part, 1);
    character.SetSkinDecalImage(1, nullptr, true);

    Play(character, 0);
    Play(character, 1);
    character.RebuildCollisionBox();
    character.Pick(false, 512, 384);
    character.RenderInRect({.area = {0, 0, 64, 64}, .targetJoint = 1, .distance = 4, .fovDivisor = 4});
}

void Use(CJ8Shape& shape)
{
    for (int step = 0; step < 3; ++step)
    {
        shape.Tick();
        shape.RenderAlpha();
    }
    CJ8AlphaPrimitiveMgr::Render();
    if (CJ8ShapePart* part = shape.GetPart(0))
    {
        part->BuildCollisionBoxes();
        part->Pick(false, 512, 384);
    }
}

struct Stage
{
    // Runs after the members are made, so the files go into the temporary installation.
    Stage()
    {
        shape_files::SaveShapeFiles();
        CJ8Camera().Apply();
        g_fFrameTime = 0.3f;
    }

    TempInstallation installation;
    TestEngine engine;
};
}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    static Stage stage;
    if (size == 0)
        return 0;

    // A first byte of 10 gives 10 % 8 = 2, the clips.
    const Format& format = kFormats[data[0] % std::size(kFormats)];
    // Only this file differs from the valid set; an input of one byte leaves it empty.
    platform::SaveFile(format.fileName, ByteSpan(data + 1, size - 1));
    if (const ResourceRef<CJ8Chr> model = g_ChrResManager.GetOrLoad("hero.j8chr"))
        Use(*model);
    if (CJ8Shape shape; shape.LoadFromFile("hut.j8shape"))
        Use(shape);
    // By now the model's reference is gone. The caches are emptied and the valid file is put back,
    // so that the next input starts from the same state.
    ReleaseCharacterCaches();
    character_files::Save(format.fileName, format.sound);
    return 0;
}
