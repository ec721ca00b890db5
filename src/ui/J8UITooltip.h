#pragma once

#include "ui/J8UIString.h"

#include <array>

// A box beside the pointer with one text, or with numbered lines and an icon. Filling it shows it and
// fits it to its contents. It hides when the pointer leaves its owner; one without an owner lasts until
// the next mouse event, so whoever shows it fills it again on each.
class CJ8UITooltip : public CJ8UIBase
{
public:
    static constexpr int kMaxLines = 60;
    static constexpr Color kDefaultBackground = 0xE0000000;

    // Makes g_pUITooltip. It has no parent: the UI manager serves it before all windows, and draws it in
    // front of the others of its layer.
    static UIPtr<CJ8UITooltip> CreateShared();

    CJ8UITooltip();
    ~CJ8UITooltip() override;

    void Release() override;
    bool Load(LoadContext& file) override;

    // Empties it and puts its colours and the lines' fonts back. The owner stays.
    void Clear();
    // An empty text hides it.
    void SetText(std::string_view text);
    // With `isIcon`, the text names the layout file of the icon. An index out of range is ignored.
    void SetLine(int index, std::string_view text, Color color = kWhite, bool isIcon = false);
    // Null out of range. The font of a line may be chosen before the line is set, and the texts among its
    // children widen it.
    CJ8UIString* GetLine(int index);
    int GetLineCount() const { return m_lineCount; }

    // The colour of SetText's text.
    void SetTextColor(Color color) { m_text.SetColor(color); }
    // The style that SetLine gives its line.
    uint32_t GetTextStyle() const { return m_textStyle; }
    void SetTextStyle(uint32_t style) { m_textStyle = style; }
    void SetBackgroundColor(Color color) { m_background = color; }
    // How far the icon pushes the lines to the right.
    int GetTextOffset() const;

    // The control that it speaks of, and in front of which it lies; hiding forgets it.
    CJ8UIBase* GetOwner() const { return m_subject; }
    void SetOwner(CJ8UIBase* owner);
    // SetOwner and SetText.
    void ShowFor(CJ8UIBase& owner, std::string_view text);

    // A pinned tooltip stays, can be dragged and has a close button. Hiding unpins it.
    bool IsPinned() const { return m_pinned; }
    void SetPinned(bool pinned);

    void SetVisible(bool visible) override;
    // Ignores the event unless it is pinned.
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Render() override;

private:
    void LoadIcon(std::string_view fileName);
    void Present();
    Size ContentSize() const;
    Point PlaceFor(Size size) const;
    void Arrange(const Rect& region);

    CJ8UIString m_text;
    std::array<UIPtr<CJ8UIString>, kMaxLines> m_lines;  // made on first use
    int m_lineCount = 0;
    CJ8UIBase m_icon;
    std::string m_iconFile;  // what m_icon holds, shown or not
    UIRef<> m_closeButton;

    UIRef<> m_subject;
    uint32_t m_textStyle = text_style::kLineCentre;
    Color m_background = kDefaultBackground;
    bool m_pinned = false;
};

inline CJ8UITooltip* g_pUITooltip = nullptr;
