/*
 * Runs a piece of scenery whose parts, lights, characters and effects share one frame counter and
 * one matrix. Load reads the sections in file order, then picks the first clip and brings the
 * matrices and the world box up to date. On a tick the shape moves its own frame and transform
 * first and hands the frame to what it carries, since parts build their matrices on the shape's.
 * The shape also keeps one alpha, which it gives to its parts just before drawing them.
 */
#include "engine/character/J8Shape.h"

#include "base/Clock.h"
#include "engine/character/J8Chr.h"
#include "engine/character/J8FXPlugList.h"
#include "engine/character/J8ShapePart.h"
#include "engine/character/Slots.h"
#include "engine/core/J8Light.h"

#include <algorithm>
#include <utility>

namespace
{
constexpr size_t kClipRecordSize = 12;
constexpr int32_t kLoopingClip = 1;
constexpr size_t kSmallestLightRecord = 48;

// A count and the names of so many files, each of which becomes a T or, when it fails, a null.
template <class T>
std::vector<std::unique_ptr<T>> LoadNamedFiles(LoadContext& file, ResourceSet set)
{
    // One entry for each name in the file, filled or not, so a part keeps its index even when one
    // before it could not be loaded.
    std::vector<std::unique_ptr<T>> objects(file.ReadCount(sizeof(int32_t)));
    for (std::unique_ptr<T>& entry : objects)
    {
        const std::string name = file.ReadName(kMaxShapeFileName);
        if (name.empty())
            continue;
        auto object = std::make_unique<T>();
        // Set before loading, because a part passes its own set on to its meshes as it reads them.
        object->SetResourceSet(set);
        if (object->LoadFromFile(name, file.Option()))
            entry = std::move(object);
    }
    return objects;
}
}  // namespace

CJ8Shape::CJ8Shape()
{
    AddType(ObjectType::Shape);
}

// Defined here because the header only declares the classes the smart pointers own, and deleting
// them needs the full types.
CJ8Shape::~CJ8Shape() = default;

void CJ8Shape::Release()
{
    m_parts.clear();
    m_clips.clear();
    m_clip.reset();
    m_lights.clear();
    m_fxPlugs.reset();
    m_characters.clear();
    m_partHeight = 0;
    m_alpha = 0;
    m_inView = m_alwaysDrawn = false;
    CJ8Transform::Release();
}

bool CJ8Shape::Load(LoadContext& file)
{
    CJ8Transform::Load(file);
    file.Skip(sizeof(int32_t));
    m_wholeRange.startFrame = file.FiniteF32();
    m_wholeRange.endFrame = file.FiniteF32();
    m_frameRate = file.FiniteF32();
    m_frame = m_wholeRange.startFrame;

    LoadParts(file);
    LoadClips(file);
    LoadLights(file);
    LoadFXPlugs(file);
    LoadCharacters(file);
    // Asked once for all the sections above; a failure empties the shape, so no half-read one is
    // left.
    if (file.Failed())
    {
        Release();
        return false;
    }

    // The order matters: the world box is taken from the parts' matrices, and those take in the
    // shape's matrix only through ReCalcMatrix.
    SetClip(0);
    ReCalcMatrix();
    CalcWorldBox();
    return true;
}

void CJ8Shape::LoadParts(LoadContext& file)
{
    m_parts = LoadNamedFiles<CJ8ShapePart>(file, GetResourceSet());
    m_partHeight = 0;
    ForEachFilled(m_parts, [this](CJ8ShapePart& part) {
        part.SetOwner(this);
        m_partHeight = std::max(m_partHeight, part.GetBox().max.y - part.GetBox().min.y);
    });
}

void CJ8Shape::LoadClips(LoadContext& file)
{
    m_clips.resize(file.ReadCount(kClipRecordSize));
    // Braces evaluate from left to right, so the reads follow the record: the loop flag, the first
    // frame, the last frame, four bytes each.
    for (Clip& clip : m_clips)
        clip = {file.I32() == kLoopingClip, file.FiniteF32(), file.FiniteF32()};
}

void CJ8Shape::LoadLights(LoadContext& file)
{
    m_lights.resize(file.ReadCount(kSmallestLightRecord));
    for (std::unique_ptr<CJ8Light>& light : m_lights)
    {
        light = std::make_unique<CJ8Light>();
        light->SetResourceSet(GetResourceSet());
        light->Load(file);
        light->SetOwner(this);
    }
}

void CJ8Shape::LoadFXPlugs(LoadContext& file)
{
    m_fxPlugs.reset();
    if (!file.Bool8())
        return;
    m_fxPlugs = std::make_unique<CJ8FXPlugList>();
    m_fxPlugs->SetResourceSet(GetResourceSet());
    m_fxPlugs->Load(file);
    m_fxPlugs->StartAll();
}

void CJ8Shape::LoadCharacters(LoadContext& file)
{
    m_characters = LoadNamedFiles<CJ8Chr>(file, GetResourceSet());
    ForEachFilled(m_characters, [this](CJ8Chr& character) { character.SetParent(this); });
}

CJ8ShapePart* CJ8Shape::GetPart(int index) const
{
    return SlotAt(m_parts, index);
}

void CJ8Shape::SetClip(int index)
{
    // With an index out of range the clip stays empty and the frame stays where it is, to run on
    // within the whole range.
    m_clip.reset();
    m_clipFinished = false;
    if (!HasIndex(m_clips, index))
        return;
    m_clip = m_clips[index];
    m_frame = m_clip->startFrame;
}

void CJ8Shape::FinishClip()
{
    m_frame = m_clip.value_or(m_wholeRange).endFrame;
    m_clipFinished = true;
}

void CJ8Shape::AdvanceFrame()
{
    if (m_clipFinished)
        return;
    const Clip& clip = m_clip ? *m_clip : m_wholeRange;
    m_frame += m_frameRate * g_fFrameTime;
    if (m_frame > clip.endFrame)
    {
        // A loop restarts exactly at its first frame and drops the excess: in a clip from 0 to 20,
        // 20.3 becomes 0, not 0.3. A clip that does not loop rests on its last frame until SetClip
        // is called. The whole range keeps its default and loops.
        m_frame = clip.loops ? clip.startFrame : clip.endFrame;
        m_clipFinished = !clip.loops;
    }
}

void CJ8Shape::Tick(float)
{
    m_alpha = std::min(m_alpha + g_fFrameTime, 1.0f);
    AdvanceFrame();
    CJ8Transform::Tick(m_frame);

    ForEachFilled(m_parts, [this](CJ8ShapePart& part) { part.TickInShape(m_frame); });
    ForEachFilled(m_characters, [this](CJ8Chr& character) { character.TickAttached(m_frame); });
    for (const auto& light : m_lights)
        light->SetFrame(m_frame);
    if (m_fxPlugs)
        m_fxPlugs->UpdateByShape(*this);
}

void CJ8Shape::ReCalcMatrix()
{
    // The shape's own matrix comes first, as the parts multiply theirs by it. The world box is not
    // renewed here; that takes a call to CalcWorldBox.
    CJ8Transform::ReCalcMatrix();
    const auto follow = [](CJ8Transform& child) { child.ReCalcMatrix(); };
    ForEachFilled(m_parts, follow);
    ForEachFilled(m_lights, follow);
    ForEachFilled(m_characters, follow);
}

void CJ8Shape::CalcWorldBox()
{
    bool first = true;
    ForEachFilled(m_parts, [&](const CJ8ShapePart& part) {
        if (part.Meshes().empty())
            return;
        const BoundingBox box = part.GetBox().Transformed(part.GetMatrix());
        // The first box replaces the old one, which would otherwise stay included for good. When
        // no part has meshes, the old box remains.
        if (std::exchange(first, false))
            m_worldBox = box;
        m_worldBox.Include(box.min);
        m_worldBox.Include(box.max);
    });
}

void CJ8Shape::RenderAlpha()
{
    ForEachFilled(m_parts, [this](CJ8ShapePart& part) {
        // Overrides the part's own alpha, which TickInShape does not raise, so the parts fade in
        // together with the shape.
        part.SetAlpha(m_alpha);
        if (!part.IsCulled())
            part.RenderAlpha();
    });
    ForEachFilled(m_characters, [](CJ8Chr& character) { character.Render(); });
    if (m_fxPlugs)
        m_fxPlugs->Render();
}
