#pragma once

#include "engine/core/BoundingBox.h"
#include "engine/core/J8Transform.h"

#include <memory>
#include <optional>
#include <vector>

class CJ8Chr;
class CJ8FXPlugList;
class CJ8Light;
class CJ8ShapePart;

// Scenery made of parts, lights, characters and effects that move together (".j8shape"). It fades in
// during its first second.
class CJ8Shape : public CJ8Transform
{
public:
    CJ8Shape();
    ~CJ8Shape() override;

    void Release() override;
    // A part or character that cannot be loaded leaves a null entry.
    bool Load(LoadContext& file) override;

    // The shape keeps its own frame and ignores the one given.
    void Tick(float frame = kAdvanceFrame) override;
    // Whoever moves the shape calls this; a tick does so only for keys and sway.
    void ReCalcMatrix() override;
    void RenderAlpha();

    // An index out of range goes back to the shape's whole range of frames.
    void SetClip(int index);
    // Goes to the last frame and stays there.
    void FinishClip();
    bool IsClipFinished() const { return m_clipFinished; }

    int GetPartCount() const { return static_cast<int>(m_parts.size()); }
    // Null also for an index out of range.
    CJ8ShapePart* GetPart(int index) const;
    CJ8FXPlugList* GetFXPlugList() const { return m_fxPlugs.get(); }

    // Of the tallest part, unscaled.
    float GetPartHeight() const { return m_partHeight; }
    void CalcWorldBox();
    const BoundingBox& GetWorldBox() const { return m_worldBox; }

    float GetAlpha() const { return m_alpha; }
    void SetAlpha(float alpha) { m_alpha = alpha; }
    // These two are the zone's.
    bool IsInView() const { return m_inView; }
    void SetInView(bool inView) { m_inView = inView; }
    bool IsAlwaysDrawn() const { return m_alwaysDrawn; }
    void SetAlwaysDrawn(bool always) { m_alwaysDrawn = always; }

private:
    struct Clip
    {
        bool loops = true;
        float startFrame = 0;
        float endFrame = 1000;
    };

    void LoadParts(LoadContext& file);
    void LoadClips(LoadContext& file);
    void LoadLights(LoadContext& file);
    void LoadFXPlugs(LoadContext& file);
    void LoadCharacters(LoadContext& file);
    void AdvanceFrame();

    Clip m_wholeRange;
    std::vector<Clip> m_clips;
    std::optional<Clip> m_clip;
    bool m_clipFinished = false;
    float m_frameRate = 10;

    std::vector<std::unique_ptr<CJ8ShapePart>> m_parts;
    std::vector<std::unique_ptr<CJ8Light>> m_lights;
    std::vector<std::unique_ptr<CJ8Chr>> m_characters;
    std::unique_ptr<CJ8FXPlugList> m_fxPlugs;

    float m_partHeight = 0;
    BoundingBox m_worldBox;
    float m_alpha = 0;
    bool m_inView = false;
    bool m_alwaysDrawn = false;
};
