/*
 * Takes the finished frame from the device, writes the server's time into it and saves it as a
 * JPEG file. TakeScreenShot holds the sequence; Stamp blends the text into the picture's pixels
 * before they are encoded, so the time is part of the image itself.
 */
#include "procedures/GameProcMain.h"

#include "base/ByteWriter.h"
#include "base/Clock.h"
#include "engine/core/Device.h"
#include "platform/Files.h"
#include "platform/FontFace.h"
#include "platform/gfx/Device.h"
#include "windows/shell/UIHandler.h"
#include "world/ServerClock.h"

#include <fmt/chrono.h>

namespace
{
constexpr std::string_view kTrailer = "Quorbelstan~!!";

void Stamp(platform::Image& picture, Point pen, std::string_view text)
{
    const platform::FontFace face({.face = "SimSun", .pixelHeight = 16, .bold = true});
    for (const char character : text)
    {
        const platform::Glyph glyph = face.Rasterize(character);
        // Coverage is stored row by row: with a width of 8, index 19 is column 3 of row 2.
        for (int i = 0; i < glyph.width * glyph.height; ++i)
        {
            const Point p = pen + Point{glyph.left + i % glyph.width, glyph.top + i / glyph.width};
            // Parts of a glyph beyond the picture's edge are dropped, so long text is cut off
            // there.
            if (!Rect{0, 0, picture.width, picture.height}.Contains(p))
                continue;
            Color& pixel = picture.At(p.x, p.y);
            pixel = Lerp(ColorF::From(pixel), ColorF::From(kWhite), glyph.coverage[i] / 255.0f).ToColor();
        }
        pen.x += glyph.advance;
    }
}
}  // namespace

void CGameProcMain::TakeScreenShot()
{
    platform::Image picture = g_pD3DDevice->ReadBackBuffer();
    const ServerTime time = g_ServerClock.Now();
    // The pen marks where the text begins, so it runs to the right from the middle.
    Stamp(picture, {picture.width / 2, 5},
          fmt::format("{}/{}/{}/{}/{}", time.year, time.month, time.day, time.hour, time.minute));

    const Bytes jpeg = platform::EncodeJpeg(picture);
    if (!jpeg.empty())
    {
        platform::SaveFile(fmt::format("ScreenShot\\{:%y%m%d%H%M%S}.jpg", Clock::LocalTime()),
                           ByteWriter().Append(jpeg).U8(0).Text(kTrailer).Data());
    }
}
