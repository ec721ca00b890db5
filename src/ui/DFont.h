#pragma once

#include "base/Geometry.h"
#include "ui/TextStyle.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

class AntiFont;

// The face of every text that is made by code.
inline std::string g_strUIFontFace = "SimSun";

// A face at one height. There is one of each for the whole run, so a reference stays good and two fonts
// are equal when their addresses are. Measuring needs neither window nor device.
class DFont
{
public:
    static constexpr uint32_t kBold = 0x1;
    static constexpr uint32_t kItalic = 0x2;

    // In points.
    static constexpr int kMaxHeight = 96;

    // An empty face means g_strUIFontFace. The height is brought into 1..kMaxHeight.
    static const DFont& Get(std::string_view face, int height, uint32_t flags = 0);
    // The font of a new text control, and the one that windows measure sample characters with.
    static const DFont& Shared() { return Get({}, text_style::kDefaultPoints); }
    ~DFont();

    const std::string& GetFace() const { return m_face; }
    int GetHeight() const { return m_height; }
    uint32_t GetFlags() const { return m_flags; }

    // In pixels. A text is taken as one line, in which control characters take no room.
    int GetLineHeight() const;
    int GetTextWidth(std::string_view text) const;
    // Measures the first `bytes` bytes. False when the machine has no usable font.
    bool GetTextExtent(std::string_view text, size_t bytes, Size& size) const;

    AntiFont& Glyphs() const { return *m_glyphs; }

private:
    DFont(std::string_view face, int height, uint32_t flags);

    std::string m_face;
    int m_height;
    uint32_t m_flags;
    std::unique_ptr<AntiFont> m_glyphs;
};
