/*
 * Text helpers that the messenger's windows share: names cut to a byte limit, rows of text laid
 * out over an area, and the wheel's turn counted in lines.
 */
#include "windows/messenger/MessengerText.h"

#include "base/CodePage.h"
#include "base/Log.h"
#include "input/LocalInput.h"
#include "ui/J8UIString.h"

std::string ShortenName(std::string_view name, size_t most, size_t kept)
{
    // The limits count bytes, not characters. With `most` 9 and `kept` 6, "ABCDEFGHIJ" becomes
    // "ABCDEF...", while a name of exactly 9 bytes stays whole.
    return name.size() <= most ? std::string(name) : std::string(cp949::Cut(name, kept)) + "...";
}

std::string BracketName(std::string_view name, size_t most, size_t kept)
{
    return "[" + ShortenName(name, most, kept) + "]";
}

std::string TipText(const std::string& text)
{
    return text.empty() ? " " : text;
}

std::vector<CJ8UIString*> CreateTextRows(CJ8UIBase& window, const CJ8UIString& area, int gap, int filled)
{
    static const std::string kSample = cp949::FromUtf8("가");
    Size size{};
    if (!area.GetFont().GetTextExtent(kSample, kSample.size(), size) || size.height <= 0)
    {
        WriteLog("3DFont의 글씨 사이즈를 얻는데 실패했습니다");
        return {};
    }

    // With a font 12 pixels high and a gap of 8, rows start 20 apart, so an area 100 high gets
    // five. With `filled` 4 each row is 16 high, which leaves 4 pixels between rows that belong to
    // none.
    const int step = size.height + gap;
    const int count = area.GetHeight() / step;
    if (count <= 0)
        WriteLog("채팅 라인 카운트가 0이거나 폰트 이름이 없습니다");

    std::vector<CJ8UIString*> rows;
    for (int i = 0; i < count; ++i)
    {
        CJ8UIString& row = window.CreateChild<CJ8UIString>();
        const Rect& region = area.GetRegion();
        const int top = region.top + i * step;
        row.SetRegion({region.left, top, region.right, top + size.height + filled});
        row.SetStyle(area.GetStyle());
        row.SetFont(area.GetFont());
        rows.push_back(&row);
    }
    return rows;
}

int TakeWheelLines()
{
    constexpr float kWheelPerLine = 10;
    // A turn of 10 or less is not taken from the input. A turn of 120 gives -12 lines, as turning
    // the wheel up scrolls towards the start.
    const float wheel = std::abs(g_pLocalInput->Wheel()) > kWheelPerLine ? g_pLocalInput->TakeWheel() : 0;
    return -static_cast<int>(wheel / kWheelPerLine);
}
