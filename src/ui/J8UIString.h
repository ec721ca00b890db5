#pragma once

#include "ui/DFont.h"
#include "ui/J8UIBase.h"
#include "ui/TextLayout.h"
#include "ui/TextStyle.h"

// A text. Its style word holds text_style bits. It is not cut at its region: only a clip rectangle does that.
class CJ8UIString : public CJ8UIBase
{
public:
    CJ8UIString() : CJ8UIString(UIType::String) {}

    void Release() override;
    bool Load(LoadContext& file) override;
    void CopyTo(CJ8UIBase& target) const override;

    const std::string& GetString() const { return m_text; }
    virtual void SetString(std::string_view text);
    void SetNumber(int64_t number);

    // A colour whose alpha is 0 is not drawn.
    Color GetColor() const { return m_color; }
    void SetColor(Color color) { m_color = color; }
    void SetAlpha(uint8_t alpha) override;

    const DFont& GetFont() const { return *m_pDFont; }
    void SetFont(const DFont& font) { m_pDFont = &font; }
    void SetFont(std::string_view face, int height, bool bold = false, bool italic = false);
    void SetFontHeight(int height);

    // In pixels: the font's line, and the way from one line to the next.
    int GetLineHeight() const { return m_pDFont->GetLineHeight(); }
    int GetLinePitch() const { return Layout().LinePitch(); }
    // The room left between two lines.
    void SetLineGap(int gap);
    // Of the text as it is wrapped; 0 for an empty one.
    int GetLineCount() const { return Layout().GetLineCount(); }
    Size GetTextSize() const { return Layout().GetSize(); }

    // A clickable text sends TextLeftPress and TextRightPress.
    void SetClickable(bool clickable) { m_clickable = clickable; }
    void SetTextAsTooltip(bool on) { m_textAsTooltip = on; }
    const std::string& GetTooltipText() const override;

    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Render() override;

protected:
    explicit CJ8UIString(UIType type);

    // What is drawn, and the box that it is wrapped and aligned in.
    virtual std::string_view ShownText() const { return m_text; }
    virtual Rect TextBox() const { return GetRegion(); }
    void OnShownTextChanged() { m_textChanged = true; }

    TextLayout& Layout() const;
    // Where the layout's corner lies on the screen.
    Point TextCorner() const;

private:
    std::string m_text;
    const DFont* m_pDFont = &DFont::Shared();
    Color m_color = kWhite;
    int m_lineGap = 0;
    bool m_clickable = false;
    bool m_textAsTooltip = false;

    mutable TextLayout m_layout;
    mutable bool m_textChanged = false;
};
