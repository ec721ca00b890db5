/*
 * Moves, scales and draws two effects on the ground, one for the target and one for a skill. Init
 * drops the target's effect, so LoadCursor has to follow it, and SetKind has to follow LoadCursor,
 * because textures are put only on an effect that exists. The setters mostly store values, which
 * Tick hands to the effects.
 */
#include "engine/world/J8PickDecal.h"

#include "base/Clock.h"
#include "base/CodePage.h"
#include "engine/core/J8Mng.h"
#include "engine/core/J8Texture.h"
#include "engine/fx/J8FXBundle.h"
#include "engine/fx/J8FXVtxAniMeshPart.h"
#include "platform/Desktop.h"

#include <fmt/format.h>

namespace
{
// All three parts are scaled, but SetKind gives textures to the first two only.
constexpr size_t kMarkerParts = 3;
constexpr int64_t kMarkerLifeMs = 10000;

// By kind and part.
constexpr const char* kRingTextures[][2] = {
    {"re_no", "re_st"}, {"gr_no", "gr_st"}, {"wh_no", "wh_st"}, {"bl_st", "bl_no"}, {"gy_no", "gy_st"},
};

// It is renewed only by an expiry, whichever zone's marker that was.
std::optional<int64_t> g_lastExpiryMs;

template <class Action>
void ForEachMarkerPart(const CJ8FXBundle* bundle, Action action)
{
    // A null bundle ends the loop at once, so callers need not check for one.
    for (size_t index = 0; bundle && index < kMarkerParts; ++index)
    {
        if (CJ8FXVtxAniMeshPart* part = bundle->GetMeshPart(index))
            action(*part);
    }
}

void ScaleMarker(const CJ8FXBundle* bundle, float scale)
{
    ForEachMarkerPart(bundle, [scale](CJ8FXVtxAniMeshPart& part) { part.SetScale({scale, scale, scale}); });
}

bool ExpireMarker()
{
    const int64_t now = Clock::Milliseconds();
    // The time runs from the last expiry, not from when the ring was shown. After an expiry at
    // 1000 ms, a ring shown at 9000 goes just after 11000. The absolute value lets a clock that
    // was set far back expire the ring too.
    if (g_lastExpiryMs && std::abs(now - *g_lastExpiryMs) <= kMarkerLifeMs)
        return false;
    g_lastExpiryMs = now;
    return true;
}
}  // namespace

CJ8PickDecal::CJ8PickDecal()
{
    g_pPickDecal = this;
}

CJ8PickDecal::~CJ8PickDecal()
{
    if (g_pPickDecal == this)
        g_pPickDecal = nullptr;
}

void CJ8PickDecal::Init()
{
    m_cursor.reset();
    m_targetInactive = false;
    for (size_t kind = 0; kind < kKindCount; ++kind)
    {
        for (size_t part = 0; part < kTexturedParts; ++part)
            m_textures[kind][part] =
                CJ8Mng<J8Texture>::Of(GetResourceSet())
                    .GetOrLoad(fmt::format("fx\\shape\\txtr\\pick_01_{}.dxt", kRingTextures[kind][part]));
    }
}

void CJ8PickDecal::Release()
{
    m_textures = {};
}

void CJ8PickDecal::LoadCursor(std::string_view fileName)
{
    m_cursor = std::make_unique<CJ8FXBundle>();
    if (!m_cursor->LoadFromFile(fileName))
        platform::ShowSystemMessage(cp949::FromUtf8("Cursor 를 다시 받으세요!"),
                                    cp949::FromUtf8("Cursor 파일을 찾을 수 없습니다."));
    m_cursor->Restart();
}

void CJ8PickDecal::LoadSkillDecal(std::string_view fileName)
{
    m_skillDecal = std::make_unique<CJ8FXBundle>();
    if (!m_skillDecal->LoadFromFile(fileName))
        platform::ShowSystemMessage("skill decal", "error");
    m_skillDecal->Restart();
    // Each load makes a new bundle, so its parts need the flag again.
    ForEachMarkerPart(m_skillDecal.get(), [](CJ8FXVtxAniMeshPart& part) { part.SetFollowShapes(true); });
}

void CJ8PickDecal::SetKind(Kind kind)
{
    m_kind = kind;
    const auto row = static_cast<size_t>(kind);
    for (size_t index = 0; m_cursor && index < kTexturedParts; ++index)
    {
        // A kind outside the table clears the texture instead of reading past the last row.
        if (CJ8FXVtxAniMeshPart* part = m_cursor->GetMeshPart(index))
            part->SetTexture(row < kKindCount ? m_textures[row][index] : nullptr);
    }
}

void CJ8PickDecal::SetSkillScale(float scale)
{
    // The scale goes straight to the present parts and is not kept, so it has to be set again
    // after LoadSkillDecal. The target's scale is stored and applied at each tick.
    ScaleMarker(m_skillDecal.get(), scale);
}

void CJ8PickDecal::Tick(float)
{
    if (m_cursor && !m_targetInactive)
    {
        m_cursor->SetPosition(m_targetPosition);
        ScaleMarker(m_cursor.get(), m_targetScale);
        m_cursor->Tick();
        m_targetInactive = ExpireMarker();
    }
    // A hidden skill marker is not ticked, so its effect stands still until it is shown again.
    if (m_skillDecal && m_skillShown)
    {
        m_skillDecal->SetPosition(m_skillPosition);
        m_skillDecal->Tick();
    }
}

void CJ8PickDecal::Render()
{
    if (m_cursor)
        m_cursor->Render();
    if (m_skillDecal && m_skillShown)
        m_skillDecal->Render();
}
