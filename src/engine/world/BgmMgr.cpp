/*
 * Reads a zone's areas and defaults, then picks music and effects by the player's position. Update
 * starts or pauses the music and adds the effects that apply; Tick then drops a default music that
 * was left paused and advances the effects. Areas may overlap, and then the music and effects of
 * all that contain the player apply.
 */
#include "engine/world/BgmMgr.h"

#include "engine/world/OptionalFile.h"

namespace
{
// Each version of the file has what those before it have.
constexpr uint16_t kVersionWithEffects = 1;
constexpr uint16_t kVersionWithDefaults = 2;
constexpr uint16_t kVersionWithKeepFlag = 3;

// The first version's area: 12 skipped bytes, two corners of 8, a name of 256 and a handle of 4
// make 288. Later versions only add to that.
constexpr size_t kSmallestAreaSize = 288;
constexpr size_t kAreaNameSize = 256;
constexpr size_t kDefaultNameSize = 255;
constexpr std::string_view kMusicFolder = "Snd\\";
constexpr std::string_view kEffectFolder = "fx\\";

// Empty for an empty field.
std::string ReadPath(ByteReader& in, size_t size, std::string_view folder)
{
    std::string name = in.FixedText(size);
    return name.empty() ? name : name.insert(0, folder);
}

BgmArea ReadArea(ByteReader& in, uint16_t version)
{
    BgmArea area;
    in.Skip(3 * sizeof(int32_t));  // whether it was playing, and two unused words
    area.first = in.Read<Vector2>();
    area.last = in.Read<Vector2>();
    area.music = AreaMusic(ReadPath(in, kAreaNameSize, kMusicFolder));
    in.Skip(sizeof(int32_t));  // the handle that its sound had
    if (version >= kVersionWithEffects)
        area.effectFile = ReadPath(in, kAreaNameSize, kEffectFolder);
    if (version >= kVersionWithKeepFlag)
        area.keep = in.Bool32();
    return area;
}
}  // namespace

CBgmMgr::CBgmMgr()
{
    g_pBgmMgr = this;
}

CBgmMgr::~CBgmMgr()
{
    CBgmMgr::Release();
    // A table made later may have taken over the pointer, which must then stay.
    if (g_pBgmMgr == this)
        g_pBgmMgr = nullptr;
}

void CBgmMgr::Release()
{
    ClearAreas();
    m_effects.Release();
    // Stopped before it is overwritten, for the same reason as the areas' music in ClearAreas.
    m_defaultMusic.Stop();
    m_defaultMusic = {};
    m_defaultEffectFile.clear();
    CJ8FileObject::Release();
}

void CBgmMgr::ClearAreas()
{
    // An AreaMusic does not end its sound when it is destroyed, so clearing alone would leave
    // looping sounds whose handles are lost.
    for (BgmArea& area : m_areas)
        area.music.Stop();
    m_areas.clear();
}

bool CBgmMgr::Load(std::string_view fileName)
{
    // Done before the file is looked for, so that the previous zone's table is gone even if the
    // other Load is not reached.
    Release();
    return LoadOptionalFile(fileName, [this](LoadContext& file) { return Load(file); });
}

bool CBgmMgr::Load(LoadContext& file)
{
    Release();
    const uint16_t count = file.U16();
    const uint16_t version = file.U16();
    m_areas.resize(file.CheckCount(count, kSmallestAreaSize));
    for (BgmArea& area : m_areas)
        area = ReadArea(file, version);

    if (version >= kVersionWithDefaults)
    {
        m_defaultMusic = AreaMusic(ReadPath(file, kDefaultNameSize, kMusicFolder));
        m_defaultEffectFile = ReadPath(file, kDefaultNameSize, kEffectFolder);
    }
    // A failed read can leave areas that are only partly filled, so the whole table is dropped.
    if (file.Failed())
        Release();
    return !file.Failed();
}

void CBgmMgr::Update(const Vector3& position)
{
    UpdateMusic(position);
    UpdateEffects(position);
}

void CBgmMgr::UpdateMusic(const Vector3& position)
{
    bool inAreaWithMusic = false;
    bool defaultKept = false;
    for (BgmArea& area : m_areas)
    {
        if (area.Contains(position.x, position.z) && !area.music.GetFileName().empty())
        {
            area.music.Play();
            inAreaWithMusic = true;
            // One keep is enough: where an area with it overlaps one without it, the default music
            // plays on beside both.
            defaultKept |= area.keep;
        }
        else
            area.music.Pause();
    }

    // Unlike an area's music, the default one always starts from its beginning.
    if (inAreaWithMusic && !defaultKept)
        m_defaultMusic.Pause();
    else if (!m_defaultMusic.IsPlaying())
    {
        // Drops a handle left from a pause, which Play would otherwise resume midway.
        m_defaultMusic.Stop();
        m_defaultMusic.Play();
    }
}

void CBgmMgr::UpdateEffects(const Vector3& position)
{
    bool defaultReplaced = false;
    for (const BgmArea& area : m_areas)
    {
        // An area without an effect file does not replace the default effect, even if its keep is
        // set.
        if (area.Contains(position.x, position.z) && !area.effectFile.empty())
        {
            m_effects.Add(area.effectFile);
            defaultReplaced |= area.keep;
        }
    }
    if (!defaultReplaced && !m_defaultEffectFile.empty())
        m_effects.Add(m_defaultEffectFile);
}

void CBgmMgr::Tick()
{
    // Nothing is lost by deleting a paused default, as it starts anew anyway, and its place among
    // the manager's limited sounds becomes free.
    if (!m_defaultMusic.IsPlaying())
        m_defaultMusic.Stop();
    m_effects.Tick();
}

void CBgmMgr::SilenceAreas()
{
    for (BgmArea& area : m_areas)
    {
        // The first call finds the music playing and only pauses it. A later call finds it paused
        // and deletes it if its sound has ended meanwhile.
        area.music.StopIfEnded();
        area.music.Pause();
    }
    // The default music is not paused here; PauseDefaultMusic does that.
    m_defaultMusic.StopIfEnded();
}
